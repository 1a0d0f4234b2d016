/*
 * Shows the pages of a guide step as speech beside a portrait and reports when the dialogue is
 * over. begin() leads to speak(), which picks the speaker, portrait and first page; onEnter() then
 * calls enter(), which slides them in and finally sets the tap callback. Each tap runs
 * clickAction(), which turns the page or, after the last, calls read() for the next speaker or
 * GUIDE_END. begin() serves the constructor and replaceInit() alike, so whatever belongs to a
 * single opening has to be set from there.
 */
#include "src/app/config/guideConfig.h"
#include "src/app/config/uiConfig.h"
#include "src/app/data/BattleDataMgr.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/HandOver.h"
#include "src/app/layers/guide/Screens.h"
#include "src/app/layers/guide/Speech.h"
#include "src/app/util/Guide.h"

using namespace guideConfig;

/// The advisor explains, and sometimes the commander answers. A tap turns the page.
class GuideGirlLayer : public BasicLayer {
public:
  GuideGirlLayer(int guide, int step, const Callback<>& ended) {
    initUI("ui/Layer/tutorial_girl.xml");
    layerOrder = 1005;
    noScaleAnim = cached = true;
    mask.visible = false;
    // Made once, after initUI() and before begin(), because a Speaker records where its parts rest
    // in the layout, before anything has moved them.
    _advisor.emplace(ui("Panel_girl"));
    _commander.emplace(ui("Panel_user"));
    begin(guide, step, ended);
  }
  // The std::any must hold exactly this screen's Args tuple, otherwise any_cast throws.
  void replaceInit(const std::any& args) override {
    std::apply([this](const auto&... a) { begin(a...); }, std::any_cast<ScreenOf<GuideGirlLayer>::Args>(args));
  }

private:
  // The widgets of one side of the dialogue and their resting positions, from which the animations
  // are worked out. The order of the members matters: text_bg is found in panel, and text_des and
  // posstart2 need text_bg.
  struct Speaker {
    explicit Speaker(Widget& panel) : panel(panel) {}
    Widget& panel;
    Widget& text_bg = utils::find(panel, "text_bg");
    RichText& text_des = utils::find<RichText>(text_bg, "text_des");
    Vec2 place = panel.pos, posstart2 = text_bg.pos;
    std::map<std::string, Vec2> portraits;
  };

  void begin(int guide, int step, const Callback<>& ended) {
    _guide = guide;
    _endcb = ended;
    speak(stepOf(guide, step));
  }
  void onEnter() override {
    if (_step->waitBuiled == "Radar_END") battleDataMgr->GuideAttack(false);
    utils::showMaskSprite();
    _mask = handOver.guideMask;
    enter();
  }
  void onExit() override {
    // Removes the mask only if it is still the one noted in onEnter(); another that has replaced
    // it since stays.
    if (auto mine = _mask.lock(); mine && mine == handOver.guideMask.lock()) utils::hideMaskSprite();
    // Emptied before it is called, so a callback that leads to begin() again can store a new one
    // without losing it.
    std::exchange(_endcb, {})();
  }

  /// The first page of a step, before it comes in.
  void speak(const Step& step) {
    callback = nullptr;
    _step = &step;
    _textIndex = 0;
    _advisor->panel.visible = !step.talkMan;
    _commander->panel.visible = step.talkMan;
    _speaker = &*(step.talkMan ? _commander : _advisor);
    bool boy = player().nGender == 1;
    ui(_commander->panel, "Image_boy").visible = boy;
    ui(_commander->panel, "Image_girl").visible = !boy;
    _portrait = &ui(_speaker->panel, step.talkMan && boy ? "Image_boy" : "Image_girl");
    // try_emplace keeps the position from the first time a portrait is used; later it may be found
    // in the middle of a move.
    _speaker->portraits.try_emplace(_portrait->name, _portrait->pos);
    // Counted from the resting place, so the offsets of successive steps don't add up.
    _speaker->panel.pos = _speaker->place + Vec2{0, step.offset};
    showPage();
  }
  void showPage() {
    auto& pages = _step->strArray;
    speech::show(_speaker->text_des, _textIndex < pages.size() ? speech::page(pages[_textIndex]) : "");
  }
  void enter() {
    stopActions();
    auto& box = _speaker->text_bg;
    for (Widget* part : {_portrait, &box}) part->stopActions();
    Vec2 place = _speaker->portraits.at(_portrait->name);
    _portrait->pos = place + Vec2{_step->talkMan ? girl_img_moveOffset : -girl_img_moveOffset, 0};
    _portrait->run(moveTo(girl_img_moveTime, place));
    box.opacity = 0;
    after(girl_text_delay_appear, [this, &box] {
      speech::playSound();
      speech::dropIn(box, _speaker->posstart2, Ease::circOut);
    });
    // Taps count only when the text has dropped in and faded in, whichever takes longer, and a
    // fifth of a second has passed.
    after(std::max(girl_text_delay_appear + girl_text_moveTime, girl_text_alphaTime) + .2f, [this] {
      _endFlag = true;
      callback = [this] { clickAction(); };
    });
  }

  void clickAction() {
    if (!_endFlag) return;
    // Written with + 1 because size() is unsigned and size() - 1 would wrap round for a step
    // without pages. With three pages, taps at index 0 and 1 turn the page, and the one at 2 calls
    // read().
    if (_textIndex + 1 >= _step->strArray.size()) return read();
    // Ignores taps until the new page is there, or quick ones would skip pages.
    _endFlag = false;
    ++_textIndex;
    auto& box = _speaker->text_bg;
    box.run(fadeOut(girl_FadeOut_time));
    after(girl_FadeOut_time, [this, &box] {
      speech::playSound();
      showPage();
      speech::dropIn(box, _speaker->posstart2);
    });
    after(girl_FadeOut_time + std::max(girl_text_moveTime, girl_text_alphaTime), [this] { _endFlag = true; });
  }
  /// Somebody else goes on in the same dialogue, or the tour does.
  void read() {
    // _endFlag is still true here, so clearing the callback is what keeps a second tap from
    // sending GUIDE_END twice.
    callback = nullptr;
    auto* next = _step->notClosed ? guideManager->nextInDialogue(_guide) : nullptr;
    if (!next) return eventMgr->sendMessage(GUIDE_END, clickDialogEnd);
    speak(*next);
    enter();
  }

  std::optional<Speaker> _advisor, _commander;
  Speaker* _speaker = nullptr;
  Widget* _portrait = nullptr;
  const Step* _step = nullptr;
  int _guide = 0;
  size_t _textIndex = 0;
  bool _endFlag = false;  // the page is there
  Callback<> _endcb;
  std::weak_ptr<Node> _mask;
};
OPENS(GuideGirlLayer);

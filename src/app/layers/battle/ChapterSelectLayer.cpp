/*
 * Shows the campaign's chapters as a carousel with three places, and opens the levels of the one
 * in the middle. One picture for each chapter is cloned from the layout, and most of them are
 * hidden at a time in a long campaign. Swipes and taps on a neighbour go through turnTo, which
 * animates the pictures and then calls settle. As settle sets everything anew from _current, it
 * can also cut a turn short, which show relies on.
 */
#include "gen/Texts.h"
#include "src/app/config/uiBattle.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/layers/battle/Screens.h"
#include "src/app/layers/guide/GuidedLayer.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Toast.h"

using namespace uiConfig;

/// The campaign's chapters: one in the middle with what it is about, its neighbours above and below. A swipe turns to
/// the next.
class ChapterSelectLayer : public GuidedLayer {
public:
  explicit ChapterSelectLayer(int chapter) : GuidedLayer(guideConfig::cheapterSelectArray), _jumpChapterID(chapter) {
    initUI("res/ui/Layer/chapter_selection.xml");
    onRelease("Panel_top/Button_back", [this] {
      guideManager->endGuideManager(guideConfig::cheapterSelectEnd);
      close();
    });
    for (auto* arrow : {"Image_arrowup", "Image_arrowdown"}) ui(arrow).run(forever(seq({fadeOut(.5f), fadeIn(.5f)})));
    makePictures();
    needSimpleGesture();
    listen(REFRESH_LEVEL_LIST, [this] { show(); });
  }

private:
  enum Slot { previous, middle, next, slots };
  struct Place {
    Vec2 pos;
    float scale = 1;
  };

  Widget& carousel() { return ui("Panel_chapters"); }
  static std::string iconName(int slot) { return "Image_icon" + std::to_string(slot + 1); }
  void makePictures() {
    for (int slot = previous; slot < slots; slot++) {
      auto& icon = ui(carousel(), iconName(slot));
      // The layout's three icons give the places, so they are read before the icons are removed.
      _places[size_t(slot)] = {icon.pos, icon.scale.x};
    }
    // Taken out first, so that clearing the carousel leaves the pattern to clone from.
    auto pattern = utils::takeOut(ui(carousel(), iconName(middle)));
    carousel().removeChildren();
    for (auto* chapter : _chapters) {
      auto& picture = carousel().add(pattern->clone());
      for (auto* part : {"Image_nebula", "Image_glow"}) ui<Image>(picture, part).setFrame(chapter->UI_icon + ".png");
      _pictures.push_back(&picture);
      // Read after the push, so the first picture gets 1, the way tap and _current count chapters.
      onRelease(picture, [this, place = int(_pictures.size())] { tap(place); });
    }
  }

  void onEnter() override {
    show();
    guide();
  }
  void show() {
    // Also runs when the level list is refreshed, so the view then returns to the chapter asked
    // for, or else to that of the current level.
    int chapter = _jumpChapterID ? _jumpChapterID : LevelMgr::chapterOf(levelMgr->_curDunID);
    _current = std::clamp(chapter, 1, int(_chapters.size()));
    settle();
  }

  // The carousel

  int slotOf(size_t picture, int current) const { return int(picture) + 1 - current + middle; }
  static bool isShown(int slot) { return slot >= previous && slot < slots; }

  /// Everything stands where the current chapter wants it.
  void settle() {
    // Drops a turn that is still waiting to end, which would otherwise change _current later.
    carousel().stopActions();
    _moving = false;
    for (size_t i = 0; i < _pictures.size(); i++) {
      auto& picture = *_pictures[i];
      // With chapter 3 current, picture 2, which is chapter 3, gets 2 + 1 - 3 + 1 = 1, the middle;
      // chapter 4 gets 2, and chapter 6 gets 4 and is hidden.
      int slot = slotOf(i, _current);
      picture.stopActions();
      // A picture that left in the last turn has faded out and needs its opacity back for its next
      // entry.
      picture.opacity = 255;
      picture.visible = isShown(slot);
      picture.touchable = true;
      picture.setZ(slot == middle);
      // The layout's names belong to the places, not to the chapters: whichever picture stands in
      // a place answers to its name, and hidden ones to none.
      picture.name = isShown(slot) ? iconName(slot) : "";
      if (isShown(slot)) put(picture, slot);
      bool open = levelMgr->isChapterUnlock(int(i) + 1);
      ui(picture, "Image_lock").visible = !open;
      glow(ui(picture, "Image_glow"), open && slot == middle);
    }
    tell();
  }
  void put(Widget& picture, int slot) {
    auto& place = _places[size_t(slot)];
    picture.pos = place.pos;
    picture.scale = {place.scale, place.scale};
    auto& nebula = ui(picture, "Image_nebula");
    nebula.stopActions();
    nebula.opacity = slot == middle ? 255 : chapterOpacity;
  }
  static void glow(Widget& light, bool on) {
    light.stopActions();
    // Without a running effect the light stays unseen.
    light.opacity = 0;
    if (!on) return;
    constexpr float half = chapterEffectScaleTime / 2;
    // Each round first takes back the size, angle and colour that the last one left. The light
    // brightens for the first half of the scale time, then fades and darkens in the second.
    light.run(forever(seq({
        call([&light, turned = light.rotation] {
          light.scale = {1, 1};
          light.rotation = turned;
          light.color = colors::white;
        }),
        together({scaleTo(chapterEffectScaleTime, chapterEffectScale),
                  rotateTo(chapterEffectRotateTime, chapterEffectRotateValue),
                  seq({fadeTo(half, chapterEffectOpacity), together({fadeOut(half), tintTo(half, colors::black)})})}),
    })));
  }

  void moveUp() override {
    // Set even if turnTo refuses, so that the lift of this finger does not count as a tap.
    _swiped = true;
    turnTo(_current + 1);
  }
  void moveDown() override {
    _swiped = true;
    turnTo(_current - 1);
  }
  void turnTo(int chapter) {
    if (_moving || _still || chapter < 1 || chapter > int(_chapters.size())) return;
    _moving = true;
    // _current keeps its old value until the turn is over. From chapter 3 to 4, chapter 2 goes
    // from slot 0 to -1 and leaves, 3 and 4 move one place, and 5 comes from 3 to 2 and appears.
    for (size_t i = 0; i < _pictures.size(); i++) turn(*_pictures[i], slotOf(i, _current), slotOf(i, chapter));
    for (auto* text : {"Image_title", "text_title", "Panel_des/text_des"}) ui(text).run(fadeOut(chapterMoveToTime));
    // Waits on the carousel itself, where settle can stop it, for as long as the pictures move.
    carousel().run(seq({delay(chapterMoveToTime), call([this, chapter] {
                          _current = chapter;
                          settle();
                        })}));
  }
  void turn(Widget& picture, int from, int to) {
    // No taps on a moving picture; settle allows them again.
    picture.touchable = false;
    glow(ui(picture, "Image_glow"), false);
    if (isShown(from) && isShown(to)) {
      auto& place = _places[size_t(to)];
      picture.run(together({moveTo(chapterMoveToTime, place.pos), scaleTo(chapterMoveToTime, place.scale)}));
      ui(picture, "Image_nebula").run(fadeTo(chapterMoveToTime, to == middle ? 255 : chapterOpacity));
    } else if (isShown(from)) {
      picture.run(together({scaleTo(chapterOutScaleTime, chapterOutScale), fadeOut(chapterOutScaleTime)}));
    } else if (isShown(to)) {
      // Gives it place and dimming at once; the size is then replaced by the one it grows from.
      put(picture, to);
      picture.visible = true;
      picture.scale = {chapterOutScale, chapterOutScale};
      picture.run(scaleTo(chapterOutScaleTime, _places[size_t(to)].scale));
    }
  }

  // The chapter in the middle

  void tell() {
    // Chapter ids must run from 1 in the order of the list: settle asks for the lock by position,
    // this method by id.
    auto& chapter = *_chapters[size_t(_current - 1)];
    auto done = levelMgr->getChapterTotalStar(chapter.id);
    bool open = levelMgr->isChapterUnlock(chapter.id), cleared = done.won == done.total;
    ui<Text>("text_title").setText(utils::capitals(chapter.Des));
    auto& story = ui<Text>("Panel_des/text_des");
    story.setText(chapter.Story);
    story.stopActions();
    story.opacity = 0;
    story.run(fadeIn(chapterMoveToTime));
    char progress[16];
    // Seven of thirty stars read 07/30. The count gives way to the clear text once all are won.
    std::snprintf(progress, sizeof progress, "%02d/%d", done.won, done.total);
    ui<Text>("Panel_des/num_progress").setText(progress);
    ui("Panel_des/num_progress").visible = open && !cleared;
    ui("Panel_des/text_clear").visible = cleared;
    ui("Panel_des/text_lock").visible = !open;
    // The arrows match the swipes: down leads to the chapter before, up to the one after, and each
    // hides at its end of the list.
    ui("Image_arrowdown").visible = _current > 1;
    ui("Image_arrowup").visible = _current < int(_chapters.size());
    // Ends the fade-out that turnTo began, which could otherwise work against the animation that
    // brings the name in.
    for (auto* text : {"Image_title", "text_title"}) ui(text).stopActions();
    widget().play("name_show");
  }

  void onTouchBegan() override { _swiped = false; }
  void tap(int chapter) {
    if (_swiped || _moving) return;
    // A neighbour is first brought to the middle; it takes another tap there to open it.
    if (chapter != _current) return turnTo(chapter);
    if (!levelMgr->isChapterUnlock(_current))
      return utils::toast(texts::chapterlock_NoticeText(), dungeonNoticeIcon, NoticeKind::ChapterNotice);
    guideManager->endGuideManager(guideConfig::cheapterSelectEnd);
    utils::pushLayer<LevelSelectLayer>(_current);
  }
  // Holds back turns alone: a tap on the middle chapter still opens it.
  void keepStill(bool still) override { _still = still; }

  const int _jumpChapterID;  // shown whenever the screen is, 0: the current one
  // Filled before the constructor's body runs, as makePictures goes through it there.
  const std::vector<const LevelMgr::Chapter*> _chapters = levelMgr->getChapterList();
  // In the order of _chapters, so one index serves both; the nodes hang in the carousel.
  std::vector<Widget*> _pictures;  // one a chapter
  std::array<Place, slots> _places;
  int _current = 1;      // the chapter in the middle
  bool _moving = false;  // to the next one
  bool _swiped = false;  // the finger that is down has not tapped
  bool _still = false;   // the guided tour points at the chapter
};
OPENS(ChapterSelectLayer);

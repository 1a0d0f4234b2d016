/*
 * Plays the script in cinemaData.dialog on top of a moving picture. onEnter() shows the opening
 * timeline, and at its end advance() takes over: it finds the current entry and hands it to say(),
 * goOnBehind(), ask() or play(). Taps, answers and finished timelines all lead back to advance(),
 * until the entries run out and end() is called. _endFlag holds taps off while something moves,
 * and _notClickButton does the same for the buttons of a question. Name and sex are stored here at
 * once and sent to the server, whose replies may come while the story goes on.
 */
#include "engine/core/Clock.h"
#include "engine/draw/Shader.h"
#include "engine/scene/Armature.h"
#include "gen/protocol/commander.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "src/app/config/battleConfig.h"
#include "src/app/config/guideConfig.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/GlobalVar.h"
#include "src/app/layers/guide/Screens.h"
#include "src/app/layers/guide/Speech.h"
#include "src/app/layers/guide/TutorialBattle.h"
#include "src/app/layers/guide/TutorialStory.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Names.h"
#include "src/app/util/PoolManager.h"

using namespace tutorialConfig;

/// A step of the opening story in which people talk. A tap goes on, and twice the player is asked for something.
class TutorialStoryLayer : public TutorialStory {
public:
  explicit TutorialStoryLayer(int step) : TutorialStory(step, tutorialConfig::Step::TutorialStoryLayer) {
    _talk.visible = false;
    ui(_talk, "Panel_talk").visible = true;
    for (auto* speaker : {&_left, &_right}) prepare(*speaker);
    onRelease(ui(_talk, "Panel_gender/Button_boy"), [this] { choose(1); });
    onRelease(ui(_talk, "Panel_gender/Button_girl"), [this] { choose(2); });
    onRelease(ui(_talk, "Panel_name/Image_bg/Button_info"), [this] { enterName(); });
    _editBox.setText(player().strName);
    // Works together with onEnd: the suggested name vanishes when typing begins and comes back if
    // the box is left empty.
    _editBox.onBegin = [this] {
      if (_editBox.text() == player().strName) _editBox.setText("");  // the server's own idea is in nobody's way
    };
    _editBox.onEnd = [this] {
      if (_editBox.text().empty()) _editBox.setText(player().strName);
    };
    listen(onSCRepairIconResp, [this](const SCRepairIconResp& r) {
      store().foretell(&PlayerBasicInfo::strName, r.strName);
      _editBox.setText(r.strName);
    });
    // A refusal can arrive as this error or as a reply whose nOK isn't 1. nameRefused() acts on
    // the first of them and ignores the other.
    listen(onSCErrorMsg, [this] {
      if (networkManager->refused<CSChangeNameReq>()) nameRefused();
    });
    listen(onSCWeakLoginData, [this] {  // a broken line may have lost his answers
      // The login data may hold older values than the player's answers. Whatever differs is sent
      // again, the name only while its reply is still awaited.
      if (_chosen && player().nGender != GlobalVar->playerSex) tellSex();
      if (_asked && player().strName != _name) tellName();
    });
    listen(onSCChangeNameResp, [this](const SCChangeNameResp& r) {
      // Has to come before _asked is cleared, because nameRefused() does nothing without that
      // flag.
      if (r.nOK != 1) nameRefused();
      _asked = false;
    });
    // A step that asks something starts with the unborn child, in place of the picture the base
    // constructor chose; choose() shows the boy or girl.
    if (std::ranges::any_of(cinemaData.dialog, [](auto& entry) { return !entry.animNode.empty(); })) showChild(false);
  }

private:
  struct Speaker {
    Widget& panel;
    Image& icon = utils::find<Image>(panel, "Image_icon");
    Widget& bubble = utils::find(panel, "Image_bubble");
    RichText& text = utils::find<RichText>(panel, "Text_dialogue");
    // The places from the layout are kept because dropIn() moves the boxes away from them and
    // needs the same goal each time.
    Vec2 bubblePlace = bubble.pos, textPlace = text.pos;
    std::string portrait, key;  // who stands there, and what he says
    Entry::Leaving endDispear = Entry::stays;
  };

  void onEnter() override {
    playMusic();
    _battle.prepare(*this, widget().child("Panel_gamelayer"));
    // The talk panel stays hidden and taps have no callback from here until this timeline is over.
    show(cinemaData.anim, [this] {
      _talk.visible = true;
      listenToTaps();
      advance();
    });
  }

  void listenToTaps() {
    callback = [this] { advance(); };
  }
  /// While something comes or goes, taps do nothing.
  void busyFor(float seconds) {
    _endFlag = false;
    after(seconds, [this] { _endFlag = true; });
  }

  // The script
  void advance() {
    if (!_endFlag) return;
    auto& all = cinemaData.dialog;
    // An entry with two texts is left on the third call, when _textIndex is 2. One without texts
    // is left on the second, as 0 >= 0. Entries that don't speak must therefore have no texts:
    // nothing would count them, and the script would never get past that entry.
    if (_shown && _textIndex >= _shown->strArray.size()) {
      ++_dialogIndex;
      _textIndex = 0;
    }
    if (_dialogIndex >= all.size()) {
      _endFlag = false;
      // The first step ends without telling the server that the story was played.
      return end(storyStep >= 2);
    }
    auto& entry = all[_dialogIndex];
    if (&entry != _shown) enter(entry);
    if (!entry.icon.empty()) say(entry);
    else if (!entry.loopAnim.empty()) goOnBehind(entry);
    else if (!entry.animNode.empty()) ask(entry);
    else play(entry);
  }
  void enter(const Entry& entry) {
    // Reads who spoke last, so it has to run before say() or one of the others changes _speaking.
    if (_speaking && _speaking->endDispear != Entry::stays) {
      for (auto* speaker : {&_left, &_right})
        if (speaker == _speaking || _speaking->endDispear == Entry::both) leave(*speaker);
      _speaking = nullptr;
    }
    // The backdrop darkens only at the start of the script or after an entry with an animName.
    // Between two spoken entries it stays as it is.
    if ((!_shown || !_shown->animName.empty()) && entry.animName.empty()) {
      ui(_talk, "Panel_talk/Image_bg").opacity = 0;
      darken(bg_alpha);
    }
    _shown = &entry;
  }
  void darken(float share) {
    auto& backdrop = ui(_talk, "Panel_talk/Image_bg");
    backdrop.stopActions();
    backdrop.run(fadeTo(headIconFadeInTime, 255 * share));
  }
  static void leave(Speaker& speaker) {
    // With the portrait forgotten, the next say() treats him as somebody who comes anew and fades
    // his picture in.
    speaker.portrait.clear();
    speaker.panel.run(seq({delay(headIconDelayTime), fadeOut(headIconFadeInTime)}));
  }

  void goOnBehind(const Entry& entry) {
    // Needs no tap: the loop runs on behind the following entries until another timeline takes its
    // place.
    showForEver(entry.loopAnim);
    _speaking = nullptr;
    advance();
  }
  void play(const Entry& entry) {
    _endFlag = false;
    _speaking = nullptr;
    darken(0);
    // The end of the timeline goes on by itself. The flag has to be set first, or advance() would
    // return at once.
    show(entry.animName, [this] {
      _endFlag = true;
      advance();
    });
  }

  // Who speaks
  void prepare(Speaker& speaker) {
    speaker.panel.visible = false;
    flicker(utils::find(speaker.icon, "Panel_scan/Panel_mask"));
  }
  void flicker(Widget& bar) {
    auto pause = float(gameRandom().whole(randomRange[0], randomRange[1]));
    // Calls itself at the end, so that each round gets a new random pause; a repeated sequence
    // would keep the first one.
    bar.run(seq({delay(pause), fadeOut(maskFadeOut), fadeIn(maskFadeIn), call([this, &bar] { flicker(bar); })}));
  }
  void scan(Widget& bar) {
    constexpr float height = 392;
    constexpr int scanning = 1;
    // Stops only the earlier scan, as the flicker on the same bar has to go on. Two scans at once
    // would move it twice as fast.
    bar.stopActions(scanning);
    bar.run(forever(seq({moveBy(1, {0, maskMoveSpeed}), call([&bar] {
                           // Going back by the height and not to 0 keeps what the bar has
                           // overshot: 400 becomes 8.
                           if (bar.pos.y > height) bar.pos.y -= height;
                         })})),
            scanning);
  }

  void say(const Entry& entry) {
    auto& speaker = entry.rightflag ? _right : _left;
    _speaking = &speaker;
    speaker.endDispear = entry.endDispear;
    // He may still be on his way out from leave(). Without this he would fade away while he
    // speaks.
    speaker.panel.stopActions();
    speaker.panel.opacity = 255;
    speaker.panel.run(tintTo(headIconFadeInTime, colors::white));
    (entry.rightflag ? _left : _right).panel.run(tintTo(headIconFadeInTime, listening));
    speaker.panel.visible = true;
    eventMgr->sendMessage(TUTORIAL_BUTTON_SHOW);

    // Each call takes one text. The key is kept with the speaker, because the text is shown only
    // after the pause and may have to be shown again if a name is refused.
    speaker.key = entry.strArray[_textIndex++];
    // True if another portrait, or none, was there before. A newcomer's bubble is hidden at once,
    // while the bubble of one who goes on speaking fades out during the pause.
    bool comes = std::exchange(speaker.portrait, entry.icon) != entry.icon;
    float pause = guideConfig::girl_FadeOut_time;
    if (comes) {
      pause = headIconDelayTime + headIconFadeInTime;
      speaker.icon.setFrame(entry.icon + ".png", true);
      speaker.icon.opacity = 0;
      speaker.icon.run(fadeIn(headIconFadeInTime));
      scan(utils::find(speaker.icon, "Panel_scan/Panel_mask"));
    }
    for (Widget* part : {&speaker.bubble, static_cast<Widget*>(&speaker.text)}) {
      if (comes) part->opacity = 0;
      else part->run(fadeOut(pause));
    }
    after(pause, [this, &speaker] {
      showText(speaker);
      speech::playSound();
      speech::dropIn(speaker.bubble, speaker.bubblePlace);
      speech::dropIn(speaker.text, speaker.textPlace);
    });
    // Covers the pause and the longer of the two movements: a pause of 0.3 s with 0.2 and 0.4 s
    // gives 0.7 s.
    busyFor(pause + std::max(guideConfig::girl_text_moveTime, guideConfig::girl_text_alphaTime));
  }
  void showText(Speaker& speaker) {
    auto key = speaker.key;
    // A trailing "#" stands for the player's sex: "talk#" becomes "talk_boy" for 1 and "talk_girl"
    // for anything else.
    if (key.ends_with('#')) key.replace(key.size() - 1, 1, GlobalVar->playerSex == 1 ? "_boy" : "_girl");
    speech::show(speaker.text, speech::page(key));
  }

  // What the player is asked for
  void ask(const Entry& entry) {
    // A tap beside the question only takes the focus from the name box. The script waits until a
    // button leads to answered().
    callback = [this] { _editBox.focus(false); };
    _speaking = nullptr;
    _notClickButton = true;
    _talk.play(entry.animName, [this] { _notClickButton = false; });
  }
  void answered() {
    _notClickButton = true;  // of two taps the first one counts
    listenToTaps();
    _endFlag = true;
    advance();
  }
  void choose(int sex) {
    if (_notClickButton) return;
    // Set before answered(), since the next entry may already need it for its text.
    GlobalVar->playerSex = sex;
    _chosen = true;
    ui(_talk, "Panel_gender").visible = false;
    showChild(true);
    answered();
    tellSex();
  }
  static void tellSex() {
    store().foretell(&PlayerBasicInfo::nGender, GlobalVar->playerSex);
    networkManager->send2Socket(CSRepairIconReq{.nIcon = GlobalVar->playerSex, .nFirst = 1});
  }
  void enterName() {
    if (_notClickButton) return;
    _editBox.focus(false);
    auto name = utils::trimmed(_editBox.text());
    // The panel stays open and the buttons stay active, so he can try another name. An empty one
    // skips the check and keeps the name he has.
    if (!name.empty() && utils::checkStr(name) != utils::validName) return;  // another one is as free
    if (!name.empty() && name != player().strName) {  // while he keeps his first one, another is free
      _name = name;
      tellName();
    }
    ui(_talk, "Panel_name").visible = false;
    // Both speakers count as newcomers after the question, even with the portrait they had before.
    _left.portrait.clear();
    _right.portrait.clear();
    answered();
  }
  void tellName() {
    _asked = true;
    // Has to be saved before the new name is foretold, as nameRefused() puts it back. After a new
    // login it is the name that login brought.
    _serverName = player().strName;
    store().foretell(&PlayerBasicInfo::strName, _name);
    networkManager->send2Socket(CSChangeNameReq{.strName = _name});
  }
  void nameRefused() {
    if (!std::exchange(_asked, false)) return;
    store().foretell(&PlayerBasicInfo::strName, _serverName);
    // The text on the screen may contain the refused name, so it is built again with the old one.
    if (_speaking) showText(*_speaking);
  }

  // What widgets do while the picture moves
  void obey(Node& who, const Command& command) override {
    auto& what = command[0];
    auto field = [&](size_t i) { return i < command.size() ? command[i] : ""; };
    if (what == "shake") {
      who.stopActions(shaking);
      who.run(shake(battleConfig::deadShakeTime, {battleConfig::deadShakeX, battleConfig::deadShakeY}), shaking);
    } else if (what == "disort") {
      dissolve(who);
    } else if (what == "second" || what == "msecond") {
      auto runDown = what == "second" ? utils::updateSendond : utils::updateMSendond;
      // The "0" in front makes a missing field count as 0, where stof would throw on an empty
      // string; "5" becomes "05" and stays 5.
      if (auto* label = dynamic_cast<Text*>(&who)) runDown(*label, std::stof("0" + field(1)));
    } else if (what == "anim") {
      // A fourth part, whatever it says, makes the figure go on for ever: "anim@a@b@1".
      playFigure(who, field(1), field(2), command.size() > 3);
    } else if (what == "animstop") {
      if (auto* figure = std::exchange(_arm1, nullptr)) figure->remove();
    } else if (what == "playpar") {
      if (auto* particles = dynamic_cast<Particles*>(&who)) particles->restart();
    } else if (what == "fire") {
      _battle.fire(who, field(1), field(2) == "enemy");
    } else {
      TutorialStory::obey(who, command);
    }
  }
  static void dissolve(Node& who) {
    constexpr float tick = .03f;
    // 75 ticks of 0.03 s take about 2.25 s, while u_Alpha falls from 1 to about 0.
    constexpr int ticks = 75;
    auto state = std::make_shared<ShaderState>("shader/position_texture_color.vert", "shader/dissolve.frag");
    state->setPicture("u_mask_texture", "png/qipanMask.png");
    state->set("u_Alpha", 1);
    who.shader = state;
    who.run(seq({repeat(ticks, seq({delay(tick),
                                    call([state] { state->set("u_Alpha", state->get("u_Alpha") - 1.f / ticks); })})),
                 hide(), call([&who] { who.shader = nullptr; })}));
  }
  void playFigure(Node& who, const std::string& armature, const std::string& movement, bool forEver) {
    auto& figure = poolManager->figure(who, armature, movement);
    _arm1 = &figure;
    figure.play(movement, forEver ? 1 : 0);
    if (forEver) return;
    figure.onMovement = [this, &figure](Movement now, auto&) {
      if (now == Movement::start) return;
      // A later command may have started another figure meanwhile, and "animstop" must still find
      // that one.
      if (_arm1 == &figure) _arm1 = nullptr;
      figure.remove();
    };
  }

  // The same tag as in TutorialBattle, so on the ship a commanded shake and that of a missile
  // replace each other.
  static constexpr int shaking = 1000005;
  static constexpr Color listening{150, 160, 190};  // whoever does not speak now is darker
  // Has to stay above the speakers and the edit box, which are looked up inside it when they are
  // initialised.
  Widget& _talk = ui("FileNode_talk");
  Speaker _left{ui(_talk, "Panel_talk/Panel_talk_l")}, _right{ui(_talk, "Panel_talk/Panel_talk_r")};
  Speaker* _speaking = nullptr;  // last
  Edit& _editBox = ui<Edit>(_talk, "Panel_name/Image_bg/Image_bg/TextField_1");
  TutorialBattle _battle;

  size_t _dialogIndex = 0, _textIndex = 0;  // what comes next
  const Entry* _shown = nullptr;
  bool _endFlag = true;         // false: something moves, and taps do nothing
  bool _notClickButton = true;  // nothing is asked, or the question is still coming
  bool _asked = false;          // the server looks at the new name
  bool _chosen = false;         // boy or girl
  std::string _name;            // which he wants
  std::string _serverName;      // the old one
  Armature* _arm1 = nullptr;    // started last by a command
};
OPENS(TutorialStoryLayer);

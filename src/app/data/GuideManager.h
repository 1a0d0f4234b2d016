#pragma once
#include <memory>
#include <set>

#include "src/app/config/guideConfig.h"

class BasicLayer;

/// Leads a new player from step to step. A screen asks at its moments whether one starts there, and tells what the
/// player has done. What opens and closes the steps' overlays is in layers/guide/Overlays.cpp.
class GuideManager : public Owner {
public:
  /// What the asking screen does meanwhile.
  struct Host {
    Callback<> before, ended;                                // the step is about to start; its overlay has gone
    Callback<const uiConfig::Menu&, int /*slot*/> openMenu;  // the ring menu there, with these buttons pulsing
    Callback<> later;                                        // .2 s after the overlay has opened
  };
  /// The step that one of these triggers starts now, or null. The screen looks there, then calls `popCb`.
  const guideConfig::Step* judgeGuideManager(const GuideTriggers&, Host = {});
  void popCb();          // opens the overlay
  Callback<> endCamera;  // set before popCb by a screen whose camera follows something

  struct Ended {
    bool matched = false, returnFlag = false;
    explicit operator bool() const { return matched; }
  };
  /// The player has done this. True when it ended the open step; the screen then asks for the next one.
  Ended endGuideManager(const GuideTriggers&, bool keepOpen = false);
  /// How long a screen waits before it passes these triggers on.
  float getGuideWait(const GuideTriggers&) const;

  /// The step cannot be done any more. Its guide ends, and is told as done; of a reward only that step. On the star map
  /// it still shows the way home.
  void giveUp();
  /// The server has refused what the guide led to at that place of the base. The guide begins anew, once.
  void refused(int place);
  /// The player is on the base again. A guide that he has left elsewhere begins anew, unless its deed is done.
  void comeBack();

  int seqCount(int guide) const;                       // its current step, from 1
  const guideConfig::Step* nextInDialogue(int guide);  // which the open dialogue shows too; the server isn't told
  void clearGuid() { _seq.clear(); }
  bool isFirstGuide() const;
  bool GuideOver() const;
  bool guideIsEnd() const { return GuideOver(); }
  bool GuideOverFree() const;  // short timers may be finished free, and allies asked for help
  bool guideIsStart() const;

  // The server counts a guide as done as soon as its deed is, so that a new start doesn't ask for it again.
  void endLevelGuideManager();
  void endBuiledGuideManager();
  void endLevelGuideManagerTroopout();

private:
  struct Start {
    int guide = 0, step = 0;
    Host host;
  };
  const GuideTrigger* matching(const GuideTriggers&, int guide) const;
  Ended endStep(const GuideTriggers&);
  void toServer(int guide);
  void finish();  // the current guide
  void closeOverlay();
  void passWhatIsDone();    // guides whose deed needs no asking
  std::map<int, int> _seq;  // by guide
  std::set<int> _refused;   // guides that have begun anew
  int _told = 0;            // where the server lets the player begin next time
  Start _start;             // the one that waits for popCb
  std::optional<Start> _open;
  BasicLayer* _view = nullptr;  // the overlay, as long as its life lasts
  std::weak_ptr<const Owner> _viewLife;
};

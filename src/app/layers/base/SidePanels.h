#pragma once
#include "src/framework/BasicLayer.h"

/// What the bars around the base and the star map tell and open: mails, the bag, the alliance, the last word in the
/// chat, an attack, an offer. The screen's layout has them by the names that `ui/Layer/main.xml` gives.
class SidePanels : public Node {
public:
  explicit SidePanels(BasicLayer& screen);

private:
  void onEnter() override;
  void update();  // what can change at any time
  void refreshTalk();
  void refreshUI();    // unread mails
  void refreshHelp();  // allies who ask for it
  void refreshOffer();
  void alarm(bool attacked);
  BasicLayer& _screen;
  Widget& _hud;
  Widget* _card = nullptr;  // the chat line that shows
  std::string _said;        // in it
  int _notices = -1, _offerLeft = -1;
  bool _attacked = false;
};

/// The red number on a button; none for 0.
void showBadge(Widget&, int count);

#pragma once
#include "src/app/layers/base/MainCity.h"

/// What the bars around the base tell: the recommended quest, the last word in the chat, badges, an attack, an offer.
class SidePanels {
public:
  explicit SidePanels(MainCityLayer&);
  void enter();
  void update();  // what can change at any time
  void refreshTask();
  void refreshTalk();
  void refreshUI();    // unread mails
  void refreshHelp();  // allies who ask for it
  void refreshOffer();

private:
  void badge(const char* path, int count);
  void alarm(bool attacked);
  Widget& _hud;
  Widget* _card = nullptr;  // the chat line that shows
  int _notices = -1, _offerLeft = -1;
  bool _attacked = false;
};

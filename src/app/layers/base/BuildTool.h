#pragma once
#include "gen/protocol/player.h"
#include "src/app/layers/base/MainCity.h"

/// The button of a build queue: its robot rests, builds, offers to finish for nothing, or is for hire.
class BuildTool {
public:
  BuildTool(MainCityLayer&, Widget& button, bool second);
  void update();
  void tap();
  void displayLeftTime();  // how long the second robot stays, for a moment
  void rest(bool);         // while the camera is close to a building

private:
  enum class Face { none, idle, forHire, busy, free };
  void show(Face);
  const BuildPos& queue() const;
  MainCityLayer& _city;
  Widget& _button;
  bool _second;
  Face _face = Face::none;
  int _leftTime = -1;  // seconds shown
  Particles *robot_par = nullptr, *free_par = nullptr;
};

#pragma once
#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "engine/core/Geometry.h"

struct WindowOptions {
  std::string title = "Client";
  std::filesystem::path icon;
  int width = 640, height = 1136;  // pixels
  bool headless = false;           // draws offscreen
  std::string beside;              // a picture for the bars beside the design; its lower edge lies at the stage
  std::string cantDraw;            // said in a small window where there is no driver for ours
};

/// The window, its GL context, and the events that it brings to the director. The design is fitted into it, with bars
/// beside.
class Window {
public:
  explicit Window(WindowOptions);  // without a display: offscreen, said once
  ~Window();
  bool good() const;
  /// Brings events to the director, draws its scene and shows it. False: the person has closed the window.
  bool frame();
  bool save(const std::filesystem::path& png);  // the last frame
  float framesPerSecond = 60;                   // at most; 0, as when headless: as many as there can be
  std::function<void()> toBackground, toForeground;

private:
  struct Screen;
  std::unique_ptr<Screen> _screen;
};

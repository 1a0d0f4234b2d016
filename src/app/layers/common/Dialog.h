#pragma once
#include "src/app/util/Navigation.h"

/// A dialog that is as high as its text needs. What lies on it keeps its distance to the sides that its `pin` names.
class DialogLayer : public BasicLayer {
protected:
  void say(Widget& panel, Text& text, const std::string& what) {
    text.setText(what);
    panel.resize(panel.size + Vec2{0, std::max(0.f, text.measured().y - text.size.y)});
  }
};

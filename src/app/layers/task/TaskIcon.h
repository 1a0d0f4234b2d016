#pragma once
#include "src/framework/Widgets.h"

/// An Include of Node/task_icon.xml shows the panel for a kind of quest. `marked`: what is to be done, too.
inline void showTaskIcon(Node& cell, std::string_view panel, const std::string& picture, bool marked = true) {
  for (auto& kind : cell.children()) {
    if (!(kind->visible = kind->name == panel)) continue;
    if (auto* icon = dynamic_cast<Image*>(kind->child("icon"))) icon->setFrame(picture);
    if (auto* usual = kind->child("Image_usual")) usual->visible = picture.empty();
    if (auto* mark = kind->child("Image_type")) mark->visible = marked;
  }
}

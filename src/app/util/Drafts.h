#pragma once
#include <functional>

#include "src/app/HandOver.h"
#include "src/framework/Widgets.h"

namespace utils {

/// A field whose lines go to a place of their own: a chat, a board. What has not arrived there is written again, one
/// line after the other, also when the player is sent back to the login meanwhile.
class Lines {
public:
  using Place = HandOver::Place;
  using Is = std::function<bool(const std::string& line)>;

  void open(Edit& field, Place);  // the next ones go there
  void leave();                   // the stage
  void sent();                    // what is in the field
  void arrived(const Is&);
  void lost(const Is& = [](auto&) { return true; });

private:
  struct Line {
    Place place;
    std::string text;
    bool lost = false;
  };
  void writeAgain();
  Edit* _field = nullptr;
  Place _place;
  std::vector<Line> _lines;  // that are under way, or have to be written again
};

}  // namespace utils

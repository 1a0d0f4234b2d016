#pragma once
#include <functional>

#include "src/app/HandOver.h"
#include "src/framework/Widgets.h"

namespace utils {

// What was written in a form before the player was sent back to the login, or a name that was sent.
inline constexpr HandOver::Place commanderName{-2, 0}, allianceName{-2, 1}, allianceSlogan{-2, 2},
    allianceNewName{-2, 3}, allianceTag{-2, 4};
void leaveDraft(const Edit&, HandOver::Place);  // when the stage is left
bool resumeDraft(Edit&, HandOver::Place);       // true: there is one
void keepRefused();                             // while a refusal is told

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

#pragma once
#include "engine/ui/Widget.h"

namespace utils {

/// A whole number that the player chooses by a slider, by typing or in steps. All of them show the same one, but nobody
/// writes into the field while the player does. Where nothing can be chosen they are grey.
class CountPicker {
public:
  struct Widgets {
    Slider* slider = nullptr;
    Edit* field = nullptr;
    Widget *less = nullptr, *more = nullptr;
  };
  void bind(Widgets, std::function<void()> changed = {});  // by the player; `set` calls nobody
  void setRange(int least, int most);  // the number stays as far as it can; what is being typed is cut when it is done
  void set(int count);
  int count() const { return _count; }

private:
  void choose(int count);
  Widgets _widgets;
  std::function<void()> _changed;
  int _count = 0, _least = 0, _most = 0;
};

}  // namespace utils

/*
 * Keeps one number between two bounds and shows it in whichever of the four widgets are there.
 * What the player does goes through `choose`, which tells the owner of a change; the owner's own
 * calls go through `set`, which tells nobody. Call `bind` before `setRange`, which also greys the
 * widgets.
 */
#include "src/app/util/CountPicker.h"

#include <charconv>
#include <cmath>

#include "src/app/util/Format.h"
#include "src/framework/Widgets.h"

namespace utils {

void CountPicker::bind(Widgets widgets, std::function<void()> changed) {
  _widgets = widgets;
  _changed = std::move(changed);
  if (auto* slider = _widgets.slider)
    slider->onChange = [this](float percent) {
      float share = percent / 100 * float(_most);
      // With 5 at most, a pull to 1 % is 0.05 and becomes 1 where none is allowed. With a least of
      // 1, half way is 2.5 and becomes 2.
      choose(int(_least > 0 ? share : std::ceil(share)));  // where none is allowed, the first pull takes one
    };
  if (auto* field = _widgets.field) {
    field->numeric = true;
    field->onBegin = [this] { _widgets.field->setText(""); };  // what is typed replaces it; left empty, it stays
    field->onEnd = [this] {
      auto& text = _widgets.field->text();
      int typed = _count;  // stays when that is no number
      auto read = std::from_chars(text.data(), text.data() + text.size(), typed);
      // Text without a leading number leaves `typed` as it was. A number too long for an int
      // counts as the most, and "7x" is read as 7.
      choose(read.ec == std::errc::result_out_of_range ? _most : typed);
    };
  }
  if (_widgets.less) registerButtonCallBack(*_widgets.less, [this] { choose(_count - 1); });
  if (_widgets.more) registerButtonCallBack(*_widgets.more, [this] { choose(_count + 1); });
}

void CountPicker::setRange(int least, int most) {
  _least = least;
  _most = most;
  for (Widget* part : std::initializer_list<Widget*>{_widgets.slider, _widgets.field, _widgets.less, _widgets.more})
    if (part) part->enable(_most > 0);
  set(_count);
}

void CountPicker::set(int count) {
  // The upper bound must not lie below the lower one, which clamp does not allow. A range of 1 to
  // 0 therefore gives 1.
  _count = std::clamp(count, _least, std::max(_least, _most));
  if (_widgets.slider) _widgets.slider->setPercent(_most > 0 ? 100.f * float(_count) / float(_most) : 0);
  if (_widgets.field && !_widgets.field->focused()) _widgets.field->setText(toDiamondChar(_count));
}

void CountPicker::choose(int count) {
  int before = _count;
  set(count);
  // Compared after clamping, so a step beyond either end calls nobody.
  if (_count != before && _changed) _changed();
}

}  // namespace utils

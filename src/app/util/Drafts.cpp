#include "src/app/util/Drafts.h"

#include "src/app/net/NetworkManager.h"

namespace utils {

void Lines::open(Edit& field, Place place) {
  _field = &field;
  _place = place;
  if (auto draft = handOver.drafts.extract(place)) _lines.push_back({place, draft.mapped(), true});
  writeAgain();
}

void Lines::leave() {
  if (networkManager->isConnected()) return;
  if (!_field->text().empty()) _lines.push_back({_place, _field->text()});
  _field->setText("");
  for (auto& line : std::exchange(_lines, {})) {
    auto& draft = handOver.drafts[line.place];
    draft += (draft.empty() ? "" : " ") + line.text;
  }
}

void Lines::sent() {
  _lines.push_back({_place, _field->text()});
  _field->setText("");
  writeAgain();
}

void Lines::arrived(const Is& is) {
  auto found = std::ranges::find_if(_lines, [&](auto& line) { return !line.lost && is(line.text); });
  if (found != _lines.end()) _lines.erase(found);
}

void Lines::lost(const Is& is) {
  for (auto& line : _lines) line.lost |= is(line.text);
  writeAgain();
}

void Lines::writeAgain() {
  auto next = std::ranges::find_if(_lines, [this](auto& line) { return line.lost && line.place == _place; });
  if (next == _lines.end() || !_field->text().empty()) return;
  _field->setText(next->text);
  _lines.erase(next);
}

}  // namespace utils

/*
 * Finds sections by name and carries their changes through a turn: `changed` writes out those in
 * use, then `keep` accepts the new text or `undo` drops the values.
 */
#include "server/Sections.h"

namespace server {

Sections::Section& Sections::find(std::string_view name, int number) {
  if (number != none) return _all[std::string(name) + " " + std::to_string(number)];
  auto found = _all.find(name);
  return found == _all.end() ? _all[std::string(name)] : found->second;
}

void Sections::changed(const std::function<void(const std::string&, const std::string&)>& tell) {
  for (auto& [name, section] : _all) {
    if (!section.used) continue;
    section.next = section.write(section.value);
    if (section.next != section.text) tell(name, section.next);
  }
}

// Needs `changed` first, which fills the `next` that becomes `text` here.
void Sections::keep() {
  for (auto& [name, section] : _all)
    if (std::exchange(section.used, false)) section.text = std::move(section.next);
}

void Sections::undo() {
  for (auto& [name, section] : _all)
    if (std::exchange(section.used, false)) section.value.reset();
}

}  // namespace server

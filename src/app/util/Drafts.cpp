/*
 * Saves what the player wrote when the connection goes or a request is refused, and puts it back
 * into a field later. Drafts wait in handOver by place; single forms use the free functions.
 * `Lines` also follows lines under way, and needs `open` before its other calls, since they use
 * the field.
 */
#include "src/app/util/Drafts.h"

#include "gen/protocol/allianceWork.h"
#include "gen/protocol/chat.h"
#include "src/app/net/NetworkManager.h"

namespace utils {

static void keep(HandOver::Place place, const std::string& text) {
  auto& draft = handOver.drafts[place];
  // Several texts for one place become one draft, with a space between them.
  draft += (draft.empty() ? "" : " ") + text;
}

void leaveDraft(const Edit& field, HandOver::Place place) {
  if (!networkManager->isConnected() && !field.text().empty()) handOver.drafts[place] = field.text();
}

bool resumeDraft(Edit& field, HandOver::Place place) {
  // Taken out of the map, so a draft is resumed once.
  auto draft = handOver.drafts.extract(place);
  if (draft) field.setText(draft.mapped());
  return !draft.empty();
}

void keepRefused() {
  auto& net = *networkManager;
  if (auto* said = net.refused<CSSendChatReq>())
    keep({said->nSendType, said->nChatID}, said->strText.substr(0, said->strText.find("\n (To All)")));
  if (auto* post = net.refused<CSSetGangLeavContentReq>()) keep({0, post->nGangId}, post->text);
}

void Lines::open(Edit& field, Place place) {
  _field = &field;
  _place = place;
  // It enters as lost, which lets writeAgain put it into the field.
  if (auto draft = handOver.drafts.extract(place)) _lines.push_back({place, draft.mapped(), true});
  writeAgain();
}

void Lines::leave() {
  if (networkManager->isConnected()) return;
  if (!_field->text().empty()) _lines.push_back({_place, _field->text()});
  _field->setText("");
  // Lines still under way are kept too, as nothing has confirmed them. The unsent text was added
  // last and ends the draft.
  for (auto& line : std::exchange(_lines, {})) keep(line.place, line.text);
}

void Lines::sent() {
  _lines.push_back({_place, _field->text()});
  _field->setText("");
  writeAgain();
}

void Lines::arrived(const Is& is) {
  // One arrival strikes out one line, so of two equal ones the second still waits.
  auto found = std::ranges::find_if(_lines, [&](auto& line) { return !line.lost && is(line.text); });
  if (found != _lines.end()) _lines.erase(found);
}

void Lines::lost(const Is& is) {
  for (auto& line : _lines) line.lost |= is(line.text);
  writeAgain();
}

void Lines::writeAgain() {
  auto next = std::ranges::find_if(_lines, [this](auto& line) { return line.lost && line.place == _place; });
  // What the player is typing is not overwritten. If "a" and "b" are lost, "a" fills the field,
  // and "b" follows once "a" is sent.
  if (next == _lines.end() || !_field->text().empty()) return;
  _field->setText(next->text);
  _lines.erase(next);
}

}  // namespace utils

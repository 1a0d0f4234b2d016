#pragma once
#include "src/app/HandOver.h"
#include "src/app/net/NetworkManager.h"
#include "src/framework/Widgets.h"

namespace utils {

/// Whoever is sent back to the login finds again what he was writing there. For a screen that leaves the stage.
inline void keepDraft(const HandOver::Place& place, const std::string& text) {
  if (!networkManager->isConnected()) handOver.drafts[place] = text;
}
inline void writeOn(const HandOver::Place& place, Edit& field) {
  auto draft = handOver.drafts.extract(place);
  if (draft && field.text().empty()) field.setText(draft.mapped());
}

}  // namespace utils

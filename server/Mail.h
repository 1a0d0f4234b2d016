#pragma once
#include "server/Player.h"

namespace server {

/// Puts a mail into a player's box, and tells him if he is there. Its number and time are given here; `text` is a record as JSON.
void sendMail(Player&, EMail);

}  // namespace server

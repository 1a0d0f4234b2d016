#pragma once
#include <functional>

#include "common/Texts.h"
#include "gen/protocol/chat.h"
#include "gen/protocol/mail.h"
#include "server/Player.h"
#include "server/Rewards.h"

namespace server {

/// The head of Fleet Command, who signs for the server itself. No player can have it, nor a name that looks like his.
constexpr int headOfFleetCommand = 20000;
bool isOurs(const std::string& name);  // also that of anybody else who writes the letters of the server

/// Puts a mail into a player's box, and tells him if he is there. Its number and time are given here; `text` is a
/// record as JSON. It comes from Fleet Command unless it names a sender.
void sendMail(Player&, EMail);
/// Letters that are always the same, by their `mail_type` in mail_data_rights_display. What a letter brings stands
/// there. From NebulaWon on they go on with the story: each nebula has one, and others come in between.
enum class SystemLetter {
  SentAway = 103,
  JoinedAlliance,
  SiegeBegun = 301,
  FoundedAlliance = 503,
  StationsFull = 505,
  BoxesKept = 509,
  NebulaWon = 601,
  WelcomeBack = 700,
  SiegeNears,
  Wormholes,
  Scouts,
  Vaults,
  StrongerAliens,
  Merchant,
  AllianceStore,
  Antimatter,
  Rallies,
  Boosts,
  InnerMines,
  Boards,
  Guests,
  BaseBuffs,
  Trade,
  Donations,
  PeaceShield,
  StarZones,
  Inventory,
  Calls,
  Cranes,
  FullMines
};
std::string hourOf(const World&, int64_t time);  // as a letter tells it: "07:05"
EMail letterOf(SystemLetter, std::initializer_list<texts::Value> = {}, const Gains& gift = {});
void sendLetter(Player&, SystemLetter, std::initializer_list<texts::Value> = {}, const Gains& gift = {});
int64_t lastStory(const Player&);  // when the latest letter came that goes on with it, of those that are still there
/// From Fleet Command, with what is attached.
void sendLetter(Player&, int kind, const std::string& title, EmailAttachments);
void removeMails(Player&, const std::function<bool(const EMail&)>&);
EMail* findMail(Player&, int id);                 // to be changed; null when it has gone
bool hasInvitation(const Player&, int alliance);  // one that he has not answered
/// What another commander has written to him: each conversation is one mail, with its last words.
void mailWords(Player& to, const ChatLog&);

}  // namespace server

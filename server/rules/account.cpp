/*
 * Answers what a player asks about his own account: name, portrait, country, rating, guide steps,
 * story position and a fresh start. Each handler checks the request first, then takes the price if
 * there is one, and changes the player last, so a refusal leaves him as he was. The first name and
 * the first portrait are free; the name is recognised by comparing it with the one made from his
 * pid, the portrait by a flag in Story.
 */
#include "common/Items.h"
#include "common/Names.h"
#include "gen/protocol/commander.h"
#include "gen/protocol/session.h"
#include "gen/tables/nation_flags.h"
#include "gen/tables/player_protrait_potrait.h"
#include "gen/texts/fleetCommand.h"
#include "server/Accounts.h"
#include "server/Alliances.h"
#include "server/Chat.h"
#include "server/Mail.h"
#include "server/Parameters.h"
#include "server/Prices.h"
#include "server/Rules.h"
#include "server/StarMap.h"
#include "server/Warnings.h"

namespace server {

/// Names, pictures and settings.

namespace {
// portrayed guards the free portrait. The four numbers are stored just as the client sends them,
// without a check.
struct Story {  // what is free once, while it is told
  static constexpr auto name = "story";
  bool portrayed = false;
  int seq = 0, startSeq = 0, guide = 0, startGuide = 0;
  void fields(Fields& f) {
    f("portrayed", portrayed), f("seq", seq), f("startSeq", startSeq), f("guide", guide), f("startGuide", startGuide);
  }
};
}  // namespace

// Compares what looksOf makes of the names, so different spellings with the same looks clash. The
// player himself is left out, which lets him change his own name to one that looks alike.
// Neighbours and the names that isOurs claims count as taken too.
static bool isTaken(const Player& player, const std::string& name) {
  auto looks = utils::looksOf(name);
  for (auto& other : player.world.players())
    if (&other != &player && utils::looksOf(other.basic().strName) == looks) return true;
  auto& here = sky(player.world);
  return isOurs(name) || std::ranges::any_of(here.neighbours(player.now()),
                                             [&](auto& n) { return utils::looksOf(nameOf(here, n)) == looks; });
}

static const Rules rules{
    answers([](Player& player, const CSChangeNameReq& request) {
      if (utils::judgeName(request.strName) != utils::validName) return BadName;
      if (isTaken(player, request.strName)) return NameTaken;
      // isTaken skips the player himself, so his present name gets this far and must be stopped
      // here, before he pays for it.
      if (request.strName == player.basic().strName) return DoneAlready;
      // Must be read before takeName replaces the name. It decides both whether the change is free
      // and whether he is welcomed.
      bool isFirst = player.basic().strName == utils::firstName(player.pid);
      if (!isFirst)
        if (auto refusal = takeOrPay(player, items::NewName, parameter(NamePrice))) return refusal;
      takeName(player, request.strName);
      warnAnew(player);
      if (isFirst) welcome(player);
      player.say(SCChangeNameResp{.nOK = 1, .strName = request.strName});
      return Fine;
    }),
    answers([](Player& player, const CSRepairIconReq& request) {
      auto* portrait = tables::player_protrait_potrait.find(request.nIcon);
      // A negative price in the table means that the portrait can't be chosen, not even as the
      // first.
      if (!portrait || portrait->protrait_price < 0) return BadInput;
      constexpr int freeOnes = 2;  // in the story: a boy and a girl
      // nFirst is the client's word and makes the change free, so it is limited to the icons up to
      // 2, and portrayed below limits it to one time.
      if (request.nFirst && request.nIcon > freeOnes) return BadInput;
      auto& portrayed = player.own<Story>().portrayed;
      if (!request.nFirst) {
        if (request.nIcon == player.basic().nIconID) return DoneAlready;
        if (auto refusal = takeOrPay(player, items::NewPortrait, portrait->protrait_price)) return refusal;
      } else if (portrayed) return DoneAlready;
      // A bought portrait sets this too, so the free choice is gone after either.
      portrayed = true;
      player.basic().nIconID = request.nIcon;
      // The numbers of the two free icons serve as nGender as well: icon 2 gives gender 2.
      if (request.nFirst) player.basic().nGender = request.nIcon;
      warnAnew(player);
      player.say(SCRepairIconResp{.nOk = 1, .strName = player.basic().strName});
      return Fine;
    }),
    answers([](Player& player, const CSSetCountryReq& request) {
      if (!tables::nation_flags.find(request.country)) return BadInput;
      player.basic().country = request.country;
      player.say(SCSetCountryResp{.country = request.country});
      return Fine;
    }),
    answers([](Player& player, const CSSetRateValueReq&) {
      player.basic().nRate = 1;
      player.say(SCSetRateValueResp{.nOk = 1});
      return Fine;
    }),
    answers([](Player& player, const CSSetGuideReq1& request) {
      // The step never goes back: at step 5, a late request for step 3 leaves 5.
      player.basic().nGuideID1 = std::max(player.basic().nGuideID1, request.nGuideID);
      return Fine;
    }),
    answers([](Player& player, const CSSaveSeqReq& request) {
      auto& story = player.own<Story>();
      story.seq = request.nSeq, story.startSeq = request.nStartSeq;
      story.guide = request.nGuideID3, story.startGuide = request.nStartGuideID3;
      return Fine;
    }),

    answers([](Player& player, const CSDelDeviceIDReq& request) {
      // Starting anew is possible in this server's own zone alone, and beginAnew may still refuse.
      if (request.nServerID != ownZone) return NoNewcomers;
      if (auto refusal = beginAnew(player)) return refusal;
      player.say(SCDelDeviceIDResp{.nOk = 1});
      return Fine;
    }),
    // A channel's token can only be checked by the channel, and none is asked from here.
    answers([](Player& player, const CSBindChannelReq& request) {
      // The refusal travels as text inside a regular answer, with the type and force of the
      // request repeated, and so the handler itself ends with Fine.
      player.say(SCBindChannelResp{
          .nType = request.nType, .nForce = request.nForce, .strErr = texts::fleetCommand::noLinks()});
      return Fine;
    }),
};

}  // namespace server

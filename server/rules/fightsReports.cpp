/*
 * Builds the mail that each reader of a fight gets, and holds it back until the fight has been
 * shown. reportOf joins a headline, from the verdict, the lesson or an ally's part, with a JSON
 * body made by summary and formations. tellLater stores that mail with its gains as News under a
 * FightShown countdown. When the countdown ends, the rule at the bottom takes the news out again,
 * and tellNow gives the gains, counts the deeds and sends the mail.
 */
#include "common/Deeds.h"
#include "gen/protocol/mail.h"
#include "gen/texts/fights.h"
#include "server/Fights.h"
#include "server/Mail.h"
#include "server/Rules.h"

namespace server {

/// Who reads what about a fight, when clients have shown it.

static BattleSideInfo summary(const Fighter& fighter) {
  BattleSideInfo info{.name = fighter.name,
                      .nPos = fighter.tile.position(),
                      .nIcon = fighter.icon,
                      .killNum = int32_t(count(fighter.kills)),
                      .hurtNum = int32_t(count(fighter.hurt)),
                      .powerLoss = int32_t(fighter.powerLost)};
  // The fallen include the hurt, who come back. Of 100 ships with 30 fallen and 10 of those hurt,
  // surviveNum gets 70 and lossNum first 30, then 20 once hurtNum is taken off below. Traps count
  // in lossTrapNum alone and never as survivors.
  for (auto& [id, number] : fighter.side.ships) {
    auto fallen = fighter.fallen.find(id);
    int lost = fallen == fighter.fallen.end() ? 0 : fallen->second;
    (isTrap(id) ? info.lossTrapNum : info.lossNum) += lost;
    if (!isTrap(id)) info.surviveNum += number - lost;
  }
  info.lossNum -= info.hurtNum;
  return info;
}

/// Fleet by fleet, ship by ship.
static AllFightFormations formations(const Fighter& fighter) {
  AllFightFormations all;
  // The last three maps are copies on purpose: operator[] adds a zero for an id that is missing,
  // which must not reach the fighter.
  auto add = [&](const std::string& name, int pid, const Ships& ships, Ships fallen, Ships hurt, Ships kills) {
    auto& fleet = all.vFormation.emplace_back(FightFormation{.name = name, .nPid = pid});
    for (auto& [id, number] : ships) {
      if (!number) continue;
      int lost = fallen[id];
      // The parts add up to the whole: of t = 100 with 30 fallen, 10 of them hurt, s is 70, h is
      // 10 and l is 20.
      fleet.vFormationUnit.push_back(
          {.id = id, .t = number, .h = hurt[id], .k = kills[id], .s = number - lost, .l = lost - hurt[id]});
    }
  };
  auto ships = ownShips(fighter), kills = withoutAllies(fighter.kills, fighter, &Ally::kills);
  // The fighter's own fleet comes first, and is listed even without ships if he has turrets or
  // nobody stands with him. The turrets below go into vFormation[0], so that entry has to be his
  // and not an ally's.
  if (!ships.empty() || !fighter.turrets.empty() || fighter.allies.empty())
    add(fighter.name, fighter.pid, ships, withoutAllies(fighter.fallen, fighter, &Ally::fallen),
        withoutAllies(fighter.hurt, fighter, &Ally::hurt), kills);
  for (auto& ally : fighter.allies) add(ally.name, ally.pid, ally.brought, ally.fallen, ally.hurt, ally.kills);

  constexpr int turrets[] = {90000009, 90000019};
  // There are ids for two turrets, so a third would not be listed.
  int there = int(std::min(std::size(turrets), fighter.turrets.size()));
  for (int i = 0; i < there; i++) {
    // Shares out the kills under id 0 without losing the remainder: 7 kills and two turrets give 7
    // / 2 = 3, then 4 / 1 = 4.
    int killed = kills[0] / (there - i);
    kills[0] -= killed;
    all.vFormation[0].vFormationUnit.push_back({.id = turrets[i], .k = killed, .l = fighter.turrets[size_t(i)]});
  }
  return all;
}

/// What an ally's fleets there have come to; empty for everybody else.
static std::string partOf(const Fighter& side, int ally) {
  int64_t ships = 0, fallen = 0, hurt = 0;
  // One ally may have several fleets here; they are told as one sum. reportOf takes an empty
  // answer as a sign that the reader has no part of his own.
  for (auto& fleet : side.allies)
    if (fleet.pid == ally) ships += count(fleet.brought), fallen += count(fleet.fallen), hurt += count(fleet.hurt);
  if (!ships) return "";
  return texts::fights::yourPart(ships, fallen - hurt, hurt) + " ";
}

/// Ships that the reader lost for want of room.
static int64_t scrapped(const Fighter& side, int ally) {
  // Ally 0 stands for the side's owner: what fell or was hurt in allied fleets is taken off first,
  // so that he does not hear of their losses as his.
  if (!ally)
    return scrapped(side, withoutAllies(side.fallen, side, &Ally::fallen), withoutAllies(side.hurt, side, &Ally::hurt));
  int64_t all = 0;
  for (auto& fleet : side.allies)
    if (fleet.pid == ally) all += scrapped(side, fleet.fallen, fleet.hurt);
  return all;
}

/// Who has helped to win.
static std::string thanks(const Fighter& side) {
  // A set, since one ally may have sent several fleets: three fleets of two allies thank the first
  // by name and "1" other.
  std::set<int> helpers;
  for (auto& ally : side.allies) helpers.insert(ally.pid);
  if (helpers.empty()) return "";
  auto& name = side.allies[0].name;
  return (helpers.size() > 1 ? texts::fights::alliesHelped(name, helpers.size() - 1)
                             : texts::fights::allyHelped(name)) +
         " ";
}

// The pid in ally picks the reader: 0 for the side's owner, otherwise one of its allies, who reads
// the same fight with his own part in front.
EMail reportOf(const Fighter& reader, const Fighter& other, bool defends, bool won, const Gains& gains, int ally) {
  auto first = partOf(reader, ally);
  if (won && first.empty()) first = thanks(reader);
  auto verdict = verdictOf(reader.side, other.side, won);
  auto lost = scrapped(reader, ally);
  // Ships lost for want of room matter most and push the lesson out. The lesson is for a reader
  // with no opening words; with them, the bare verdict follows. The openings end in a space and
  // the verdict does not, hence the one added here.
  auto lesson = lost            ? (first.empty() ? verdict + " " : first) + texts::fights::stationsFull(lost)
                : first.empty() ? lessonOf(reader.side, other.side, defends, won, !reader.troop)
                                : first + verdict;
  if (defends && !won && !reader.troop && !ally) lesson += " " + texts::fights::shieldIsUp(peaceAfterwards);
  // mineInfo and enemyInfo follow the reader, but battleDetail is the attacker's and defenseDetail
  // the defender's, whoever reads.
  CFightResultInfo info{.subType = EMAIL_SUB_TYPE_FIGHT,
                        .isWin = won,
                        .isDefense = defends,
                        .mineInfo = summary(reader),
                        .enemyInfo = summary(other),
                        .mineForcesAttr = {.vAttr = reader.bonuses},
                        .enemyForcesAttr = {.vAttr = other.bonuses},
                        .battleDetail = formations(defends ? other : reader),
                        .defenseDetail = formations(defends ? reader : other)};
  // The largest amount goes with each gain as bNum, whatever its sign: +500 and -1200 both carry
  // 1200. It starts at 1, so it is never zero.
  int64_t most = 1;
  for (auto& gain : gains) most = std::max<int64_t>(most, std::abs(gain.nCnt));
  for (auto& gain : gains)
    if (gain.nCnt)
      info.mineResInfo.vGainInfo.push_back({.id = gain.nItemID, .plunderNum = gain.nCnt, .bNum = int32_t(most)});
  return {.nType = EMAIL_TYPE_FIGHT,
          .sender = other.name,
          .title = std::move(lesson),
          .text = toJson(info),
          .nIconID = other.icon};
}

// A victory over aliens is known by news.aliens, a defeat only by the kind of mail, so the mail's
// nType has to be right even where nothing is won.
void tellNow(Player& player, const News& news) {
  give(player, news.gains);
  if (news.aliens) {
    player.own<Fleets>().wins[news.aliens]++;
    player.did(Deed::BeatAliens, news.aliens);
  } else if (news.mail.nType == EMAIL_TYPE_MonsterReport) {
    player.did(Deed::LostToAliens, 0);
  }
  tellDeeds(player);
  sendMail(player, news.mail);
}

void tellLater(Player& player, News news) {
  // The countdown's id is the only link between it and the news, so it is set before the news
  // moves into the list.
  news.id = player.start(FightShown, 0, fightSeconds).id;
  player.own<Fleets>().news.push_back(std::move(news));
}

void tellDefenders(Player& player, const Fighter& defender, const Fighter& attacker, bool held, const Gains& lost) {
  tellLater(player, {.mail = reportOf(defender, attacker, true, held, lost)});
  showGuests(player);  // as many as are left
  // A guest with several fleets gets one mail, since insert succeeds only the first time; partOf
  // sums his fleets in it. Allies without a player behind them get none, and guests see no gains
  // or losses of goods.
  std::set<Player*> guests;
  for (auto& ally : defender.allies)
    if (ally.player && guests.insert(ally.player).second)
      tellLater(*ally.player, {.mail = reportOf(defender, attacker, true, held, {}, ally.pid)});
}

static const Rules rules{
    ends(FightShown,
         [](Player& player, const Countdown& shown) {
           player.stop(shown.id);
           auto& all = player.own<Fleets>().news;
           auto found = std::ranges::find(all, shown.id, &News::id);
           if (found == all.end()) return;
           // Moved out and erased before it is told: the iterator is void after the erase, and
           // whatever tellNow sets off finds a list without this news.
           auto news = std::move(*found);
           all.erase(found);
           tellNow(player, news);
         }),
};

}  // namespace server

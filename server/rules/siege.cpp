/*
 * Runs a siege that returns in rounds, and fights its waves for each player who takes part. The
 * SiegeOpens countdown starts two others: SiegeBegins sets off alliances led by a neighbour, and
 * SiegeCloses ends what still runs, pays and schedules the next opening. begin() gives members a
 * fresh Stand and a SiegeWave countdown, and meetWave() starts another until a wave gets through
 * or the last is met. Calendar holds the times of the round and Stand a player's own tally, while
 * Neighbours computes the damage of members who are not players in the world.
 */
#include "gen/texts/siege.h"
#include "server/Siege.h"

#include "common/Sums.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/mail.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/activity_Main.h"
#include "server/Fights.h"
#include "server/Mail.h"
#include "server/Power.h"
#include "server/Rules.h"

namespace server {

/// The alien siege: its calendar, and the waves.

using namespace siege;

static constexpr int alienSiege = 1;  // of activity_Main
// Waves count from 1, so wave 7 is 20007.
static constexpr int firstWave = 20001;

static const auto& plan() { return *tables::activity_Main.find(alienSiege); }
int64_t siege::lasts() { return plan().periodTime * hour; }

static const Calendar& calendar(const World& world) { return world.own<Calendar>(); }
// Closing moves opens into the future, which is what makes this false again.
bool siege::isOpen(const World& world) { return world.now() >= calendar(world).opens; }

/// When the round has opened that is open, or was last.
static int64_t round(const World& world) { return isOpen(world) ? calendar(world).opens : calendar(world).last; }

// Returns 0 for an alliance that has not begun. One led by a neighbour needs no entry: once
// neighboursWait has passed since the opening, that moment counts as its beginning, even if none
// of its members is a player here.
int64_t siege::begunAt(const World& world, const Alliance& alliance) {
  auto& begun = calendar(world).begun;
  if (auto found = begun.find(alliance.id); found != begun.end()) return found->second;
  int64_t byItself = round(world) + neighboursWait;
  return round(world) && isLedByNeighbour(world, alliance) && world.now() >= byItself ? byItself : 0;
}

int64_t siege::damageOf(const Player& player) {
  auto& stand = player.own<Stand>();
  // A tally from an earlier round counts as nothing, and so does a round of 0, which means he has
  // never taken part.
  return stand.round && stand.round == round(player.world) ? stand.damage : 0;
}

// Plays all waves once for each level and keeps running totals: sums[n] is what has fallen after n
// waves. The first wave comes one pause after the beginning, so two and a half pauses give
// sums[2], and less than one pause gives sums[0], which is 0.
int64_t siege::Neighbours::damageOf(int level, int64_t seconds) {
  auto& sums = _byWave[level];
  if (sums.empty()) {
    auto home = homeOf(level, 1);
    sums = {0};
    bool holds = true;
    for (int wave = 0; wave < waves; wave++) {
      auto enemy = aliens(firstWave + wave);
      int64_t fell = 0;
      if (holds) {
        auto outcome = fight(strength(enemy, home), strength(home, enemy));
        // The aliens are the attacker here: if they win, only their fallen count, otherwise the
        // whole wave does. meetWave() counts the same way for players.
        fell = outcome.won ? count(fallen(enemy.ships, outcome.attacker)) : count(enemy.ships);
        // Losses carry over into the next wave. After the first defeat nothing more is added, but
        // the totals still get an entry for each wave.
        for (auto& [id, number] : fallen(home.ships, outcome.defender)) home.ships[id] -= number;
        holds = !outcome.won;
      }
      sums.push_back(sums.back() + fell);
    }
  }
  return sums[size_t(std::clamp<int64_t>(seconds / wavePause, 0, waves))];
}

int64_t siege::damageOf(const World& world, const Alliance& alliance, Neighbours& neighbours) {
  int64_t begun = begunAt(world, alliance), all = 0;
  if (!begun) return 0;
  // Time stops at the end of the round, so the damage no longer grows once the siege has closed.
  int64_t seconds = std::min(world.now(), round(world) + lasts()) - begun;
  for (auto& member : alliance.members) {
    if (auto* player = world.find(member.pid)) all += damageOf(*player);
    else if (auto person = personOf(world, member.pid)) all += neighbours.damageOf(person->level, seconds);
  }
  return all;
}

/// It is over for him. Most ships can be patched up at once: all of them together would cost more than a siege pays.
static void patchUp(Player& player) {
  constexpr int patched = 900;  // of 1000
  auto& stand = player.own<Stand>();
  // Power is measured before and after, so that what the patched ships bring back comes off the
  // loss: 500 lost and 450 regained leave 50.
  int64_t before = power(player).all();
  // The list is emptied as it is read, so a second call gives nothing back twice.
  for (auto [id, number] : std::exchange(stand.down, {})) {
    auto& force = player.force(id);
    // Of 100 ships down, 90 come back, or 60 if just 60 are still injured. Fractions are dropped:
    // of 5 ships 4 return.
    int back = std::min(force.nInjured, int(int64_t(number) * patched / 1000));  // he may have repaired some himself
    force.nInjured -= back;
    force.nAlive += back;
    stand.hurt -= back;
  }
  stand.power -= power(player).all() - before;
}

/// Whoever has left his ships elsewhere has no use for another lesson.
static std::string lessonOf(const Player& player, const Side& base, const Side& enemy, bool held) {
  int64_t out = 0;
  for (auto& troop : player.data.stData.stTroop.vTroop) out += count(shipsOf(troop));
  if (out && !held) return texts::siege::shipsWereOut(out);
  return server::lessonOf(base, enemy, true, held);
}

/// The last wave has come, or the first that got through.
static void report(Player& player, const Side& base, int wave, bool held) {
  // Must come first, since the hurt ships and lost power reported below are those that remain
  // after patching.
  patchUp(player);
  auto& stand = player.own<Stand>();
  auto enemy = aliens(firstWave + wave - 1);
  Tile home(player.basic().nBasePos);
  AlienInvadeReport report{.nWin = held,
                           .nTimeStamp = int32_t(player.now()),
                           .MonsterID = firstWave + wave - 1,
                           .x = home.x,
                           .y = home.y,
                           .nTotalAliens = int32_t(stand.faced),
                           .nKills = int32_t(stand.damage),
                           .nKillRate = int32_t(stand.damage * 100 / std::max<int64_t>(1, stand.faced)),
                           .nHurt = int32_t(stand.damage),
                           .nPoints = held ? wave : wave - 1,
                           .nPower = int32_t(-stand.power),
                           .nDamage = int32_t(stand.hurt)};
  sendMail(player,
           {.nType = EMAIL_TYPE_AlienInvade,
            .title = texts::siege::wavesHeld(held ? wave : wave - 1, waves) + " " + lessonOf(player, base, enemy, held),
            .text = toJson(report)});
}

static void meetWave(Player& player) {
  auto& stand = player.own<Stand>();
  // Counted up before the fight, so a wave of 0 in Stand means that none has come yet.
  int wave = ++stand.wave;
  Fighter enemy{.side = aliens(firstWave + wave - 1)};
  auto base = garrisonOf(player);  // what stands by an ally is out, and does not fight
  base.damaged = 1000;             // no ship is lost
  bool lost = clash(enemy, base);
  int64_t came = count(enemy.side.ships);
  stand.faced += came;
  stand.damage += lost ? count(enemy.fallen) : came;
  stand.hurt += count(base.hurt);
  stand.power += base.powerLost;
  // Gathered over all waves, because patchUp() runs only once the siege is over for him.
  for (auto& [id, number] : base.hurt) stand.down[id] += number;
  // A wave that is held starts the countdown for the next, so each player has his own chain of
  // waves.
  if (lost || wave == waves) report(player, base.side, wave, !lost);
  else player.start(SiegeWave, 0, wavePause);
}

/// Still one of those with whom he has begun.
static bool isMember(const Player& player) { return player.basic().nGangID == player.own<Stand>().alliance; }

/// Nobody counts on him any more. Whoever comes back after a year would wait for fifty sieges.
static bool isLongGone(const Player& player) {
  constexpr int64_t month = 30 * day;
  int64_t last = lastSeen(player.world, *personOf(player.world, player.pid));
  // A last visit of 0 does not count as long gone.
  return last && last < player.now() - month;
}

static void begin(World& world, const Alliance& alliance) {
  // This entry makes begunAt() answer with a time, so a second attempt to open is turned down with
  // DoneAlready.
  world.own<Calendar>().begun[alliance.id] = world.now();
  for (auto& member : alliance.members)
    if (auto* known = std::as_const(world).find(member.pid); known && !isLongGone(*known)) {
      auto* player = world.find(member.pid);
      patchUp(*player);  // he may have left others in the middle of theirs
      // Replacing the whole Stand sets wave and tallies back and forgets the ships still down,
      // hence patchUp() before it. The round must equal the calendar's opens, or damageOf() would
      // ignore it.
      player->own<Stand>() = {.round = calendar(world).opens, .alliance = alliance.id};
      if (auto* wave = player->countdown(SiegeWave, 0)) player->stop(wave->id);  // with those he has left
      player->start(SiegeWave, 0, wavePause);
    }
}

/// The others may not be there to see it.
static void call(const Player& opener, const Alliance& alliance) {
  // The same delay with which begin() starts the first wave.
  auto time = hourOf(opener.world, opener.now() + wavePause);
  for (auto& member : alliance.members)
    if (auto* ally = member.pid == opener.pid ? nullptr : opener.world.find(member.pid))
      sendLetter(*ally, SystemLetter::SiegeBegun, {opener.basic().strName, time});
}

/// Everybody is told, and what he can do about it.
static void announce(Player& player) {
  int id = player.basic().nGangID;
  auto yours = !id                                                          ? texts::siege::comesToNobody()
               : isLedByNeighbour(player.world, alliance(player.world, id)) ? texts::siege::comesInAnHour()
                                                                            : texts::siege::comesWhenOpened();
  sendLetter(player, EMAIL_TYPE_EVENT, texts::siege::comesTitle(),
             {.content = texts::siege::comesLetter(plan().periodTime, yours)});
}

/// How long it is open before it begins for him: whoever may not begin it himself waits for a neighbour who leads.
static int64_t waitOf(const Player& player) {
  auto& world = player.world;
  int id = player.basic().nGangID;
  // No wait for those without an alliance, those who may open it themselves, and those whose
  // leader is no neighbour.
  if (!id || may(player, &Rights::activitystart) == Fine || !isLedByNeighbour(world, alliance(world, id))) return 0;
  return isOpen(world) && begunAt(world, alliance(world, id)) ? 0 : neighboursWait;
}

// The ids are copied first, so that loops which fetch and change players do not run over
// world.players() itself.
static std::vector<int> pids(const World& world) {
  std::vector<int> all;
  for (auto& player : world.players()) all.push_back(player.pid);
  return all;
}

static const Rules rules{
    begins("siege",
           [](World& world) {
             // Calendar and countdown must name the same moment: isOpen() goes by the one, the
             // events by the other.
             world.own<Calendar>().opens = world.now() + plan().openTime * hour;
             world.start(SiegeOpens, 0, plan().openTime * hour);
           }),
    happens(SiegeOpens,
            [](World& world, const Countdown&) {
              // Cleared at the opening and not at the close, so that the last round's damage can
              // still be worked out in between.
              world.own<Calendar>().begun.clear();
              // The same wait that begunAt() adds for alliances without an entry.
              world.start(SiegeBegins, 0, neighboursWait);
              world.start(SiegeCloses, 0, lasts());
              for (int pid : pids(world)) announce(*world.find(pid));
            }),
    happens(SiegeBegins,
            [](World& world, const Countdown&) {
              // A set, so that each alliance is begun once however many players belong to it.
              std::set<int> theirs;
              for (auto& player : std::as_const(world).players()) theirs.insert(player.basic().nGangID);
              for (int id : theirs)
                if (id && !calendar(world).begun.contains(id) && isLedByNeighbour(world, alliance(world, id)))
                  begin(world, alliance(world, id));
            }),
    happens(SiegeCloses,
            [](World& world, const Countdown&) {
              for (int pid : pids(world))
                if (auto* wave = std::as_const(world).find(pid)->countdown(SiegeWave, 0)) {
                  auto& player = *world.find(pid);
                  player.stop(wave->id);
                  auto& stand = player.own<Stand>();
                  if (stand.wave && isMember(player)) report(player, garrisonOf(player).side, stand.wave, true);
                  else patchUp(player);
                }
              pay(world);
              auto& siege = world.own<Calendar>();
              // Takes the old opening before it is moved on, so round() keeps naming the round
              // just closed until the next one opens.
              siege.last = siege.opens;
              siege.opens += plan().CD * hour;
              // CD runs from opening to opening: with a CD of 48 hours and a siege of 24, the next
              // opens 24 hours after the close.
              world.start(SiegeOpens, 0, siege.opens - world.now());
            }),
    ends(SiegeWave,
         [](Player& player, const Countdown& wave) {
           // The spent countdown goes before meetWave() may start the next one of the same kind
           // and place.
           player.stop(wave.id);
           if (isMember(player)) meetWave(player);
           else patchUp(player);
         }),

    answers([](Player& player, const CSGetGActivtyInfoReq&) {
      auto& siege = calendar(player.world);
      // Say it opens at hour 100 with a wait of 1 and a CD of 48: nNextTime is 101 until it begins
      // for him. From then on waitOf() gives 0, and nNextTime is 148.
      int64_t begins = siege.opens + waitOf(player);
      bool runs = player.now() >= begins;
      GActivtyItem event{.nExcelId = alienSiege,
                         .nEndTime = int32_t(siege.opens + lasts()),
                         .nNextTime = int32_t(begins + (runs ? plan().CD * hour : 0)),
                         .nState = runs};
      player.say(SCGetGActivtyInfoResp{.gactivtyInfo = {.vGActivty = {event}}});
      return Fine;
    }),
    answers([](Player& player, const CSAliensInvadeInfoReq&) {
      SCAliensInvadeInfoResp info{.nPlayerDmg = int32_t(damageOf(player))};
      if (int id = player.basic().nGangID) {
        auto& all = alliance(player.world, id);
        // Lives for this one answer, in which members of the same level share one computed set of
        // waves.
        Neighbours neighbours;
        info.nOpened = begunAt(player.world, all) > 0;
        info.nGangDmg = onWire(damageOf(player.world, all, neighbours));
      }
      player.say(info);
      return Fine;
    }),
    answers([](Player& player, const CSOpenActivtyReq& request) {
      if (request.nID != alienSiege) return BadInput;
      if (auto refusal = may(player, &Rights::activitystart)) return refusal;
      if (!isOpen(player.world)) return NotNow;
      auto& all = alliance(player.world, player.basic().nGangID);
      // Also true for an alliance led by a neighbour whose wait has run out.
      if (begunAt(player.world, all)) return DoneAlready;
      begin(player.world, all);
      call(player, all);
      player.say(SCOpenActivtyResp{.nOK = 1});
      return Fine;
    }),
};

}  // namespace server

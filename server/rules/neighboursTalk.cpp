/*
 * Lets neighbours speak to everybody at moments fixed by dice, and whisper to a player after
 * letters, threats and invitations. Time is cut into slots, and goOn speaks for those that have
 * passed since the last one handled, then sets a countdown to the next. It runs when a player
 * comes and, while somebody is here, when that countdown ends. A letter takes another way: hear()
 * keeps its text and starts a wait, at whose end the answer is chosen by the words in it.
 */
#include <algorithm>

#include "gen/protocol/chat.h"
#include "gen/tables/map_monster_map_monster_appearence.h"
#include "gen/tables/talk_invited.h"
#include "gen/tables/talk_replies.h"
#include "gen/tables/talk_threats.h"
#include "gen/tables/talk_world.h"
#include "server/Chat.h"
#include "server/Rules.h"
#include "server/StarMap.h"

namespace server {

/// Neighbours talk: now and then to all, and when somebody writes to them.

static constexpr int slot = 600;  // seconds: each has a line in one of two cases, at some moment
namespace {
// Each purpose has its own number, so one slot gives separate throws for who speaks, what and
// when. Putting a new one in between would change the throws of those after it.
enum Throw { Speaks = 300, Speaker, Sentence, Detail, Wait };  // what the dice are thrown for
}

static ChatLog lineOf(const Sky& sky, const Neighbour& n, std::string text, int64_t time) {
  return {.chatID = -1,
          .sender = nameOf(sky, n),
          .nIconID = portraitOf(sky, n),
          .text = std::move(text),
          .nCreateTime = int32_t(time),
          .nType = CHAT_TYPE_WORLD,
          .pid = n.pid};
}

/// Somebody, always the same for the same values.
static Neighbour somebody(const Sky& sky, Throw what, int64_t when, int64_t now) {
  // Both coordinates run from 8 to 31. A throw of 50 gives 8 + 50 % 24 = 10 and 8 + 50 / 24 % 24 =
  // 10.
  constexpr int first = 8, count = 24;  // blocks where all lots have bases
  for (int i = 0;; i++) {
    // Counting i into the throw leads from an empty block to another one; the loop ends only when
    // a block has neighbours.
    uint64_t r = sky.dice(what, when, i);
    int block = (first + int(r % count)) * Sky::blocks + first + int(r / count % count);
    if (auto all = sky.neighbours(block, now); !all.empty()) return all[r / 1000 % all.size()];
  }
}

// Replaces the first place of each name and passes over names the text does not have. A later name
// is also sought in values already put in.
static std::string fill(std::string text, std::initializer_list<std::pair<const char*, std::string>> values) {
  for (auto& [name, value] : values)
    if (auto at = text.find(name); at != text.npos) text.replace(at, std::string_view(name).size(), value);
  return text;
}

namespace {
// Belongs to the world, not to a player. The sentences are row numbers in talk_world, the oldest
// first.
struct Chatter {
  static constexpr auto name = "chatter";
  int64_t last = 0;       // slot
  std::vector<int> said;  // sentences that everybody still remembers
  void fields(Fields& f) { f("last", last), f("said", said); }
};
}  // namespace

/// The drawn one, or the next that has not been heard lately.
static std::string freshSentence(World& world, uint64_t drawn) {
  // At most half of the sentences are barred, so the search below finds a free one: of 10, no more
  // than 5 are.
  const size_t all = tables::talk_world.size(), remembered = all / 2;
  if (!all) return "";
  auto& said = world.own<Chatter>().said;
  while (said.size() > remembered) said.erase(said.begin());  // the table may have had more
  // A throw of 23 among 10 sentences begins at 3; if 3 and 4 were heard lately, it becomes 5.
  int chosen = int(drawn % all);
  while (std::ranges::count(said, chosen)) chosen = (chosen + 1) % int(all);
  said.push_back(chosen);
  return tables::talk_world.begin()[chosen].Text;
}

// Slot 3 begins at 1800 and its moment lies between 1800 and 2399. Moments thus rise with the
// slots, on which the loop in goOn depends.
static int64_t momentOf(const World& world, int64_t when) {
  return when * slot + int64_t(sky(world).dice(Wait, when) % slot);
}

static void speak(World& world, int64_t when) {
  auto& here = sky(world);
  if (here.dice(Speaks, when) % 2) return;
  auto speaker = somebody(here, Speaker, when, world.now()), other = somebody(here, Detail, when, world.now());
  // One throw serves the sentence, the alien and whose level is named.
  uint64_t r = here.dice(Sentence, when);
  auto* aliens = tables::map_monster_map_monster_appearence.find(10001 + int(r / 100 % 10));
  Tile place(other.tile.x - 3, other.tile.y - 3);
  auto text =
      fill(freshSentence(world, r), {{"{alien}", aliens ? aliens->map_monstername : "aliens"},
                                     {"{place}", "X:" + std::to_string(place.x) + " Y:" + std::to_string(place.y)},
                                     {"{name}", nameOf(here, other)},
                                     {"{level}", std::to_string(r % 2 ? other.level : speaker.level)}});
  // The line bears the moment of its slot, so what is caught up on later still shows when it was
  // due.
  sayToAll(world, lineOf(here, speaker, text, momentOf(world, when)));
}

namespace {
// The text and the limit are shared by all neighbours the player writes to. The times are those
// when a letter was accepted, not when its answer came.
struct Letters {  // of a player to neighbours
  static constexpr auto name = "letters";
  std::vector<int64_t> answered;  // Unix time
  std::string text;               // the last one
  void fields(Fields& f) { f("answered", answered), f("text", text); }
};
}  // namespace

/// What was said since, also while nobody was there to hear it. The next line comes by itself while somebody is.
static void goOn(World& world) {
  // Looks back 40 slots of ten minutes, 6 hours and 40 minutes; older ones are skipped for good.
  constexpr int most = 40;
  auto& last = world.own<Chatter>().last;
  int64_t next = std::max(last + 1, world.now() / slot - most);
  for (; momentOf(world, next) <= world.now(); next++) speak(world, next);
  // Silent slots count as handled too, so no slot is thrown for twice.
  last = next - 1;
  if (!world.countdown(TalkPause, 0)) world.start(TalkPause, 0, momentOf(world, next) - world.now());
}

bool isNeighbour(const World& world, int pid) { return bool(sky(world).neighbour(pid, world.now())); }

void hear(Player& player, int neighbour, const std::string& text) {
  constexpr size_t mostAnswers = 5;  // an hour
  auto& letters = player.own<Letters>();
  // Kept before the limits are checked: an answer still waiting goes by the newest text.
  letters.text = text;
  std::erase_if(letters.answered, [&](auto time) { return time < player.now() - hour; });
  if (letters.answered.size() >= mostAnswers || player.countdown(Letter, neighbour)) return;
  letters.answered.push_back(player.now());
  // The wait is between 20 and 89 seconds.
  player.start(Letter, neighbour, 20 + int64_t(sky(player.world).dice(Wait, neighbour, player.now()) % 70));
}

static std::string answerTo(std::string text, uint64_t drawn) {
  std::ranges::transform(text, text.begin(),
                         [](unsigned char c) { return std::isalpha(c) ? char(std::tolower(c)) : ' '; });
  text = " " + text + " ";
  // A word needs a space before it but none after it, so "attack" is found in "attacked" but not
  // in "counterattack".
  auto occurs = [&](auto& word) { return text.find(" " + word) != text.npos; };
  // The first fitting row wins. One without words fits every letter, so rows that follow it are
  // not reached if it has answers.
  for (auto& reply : tables::talk_replies)
    if ((reply.Words.empty() || std::ranges::any_of(reply.Words, occurs)) && !reply.Answers.empty())
      return reply.Answers[drawn % reply.Answers.size()];
  return "";
}

void threaten(Player& player, const Neighbour& n) {
  auto& here = sky(player.world);
  if (auto* threat = tables::talk_threats.drawn(here.dice(Detail, n.pid, player.now())))
    whisper(player, lineOf(here, n, threat->Text, player.now()));
}

void replyToInvitation(Player& player, const Neighbour& n, bool comes) {
  auto& here = sky(player.world);
  if (auto* answer = tables::talk_invited.drawn(here.dice(Detail, n.pid, player.now())))
    whisper(player, lineOf(here, n, comes ? answer->Yes : answer->No, player.now()));
}

static const Rules rules{
    comes([](Player& player) { goOn(player.world); }),
    happens(TalkPause,
            [](World& world, const Countdown&) {
              // With nobody here goOn is not called and sets no new countdown; the next player who
              // comes gets the talk going again.
              for (auto& player : world.players())
                if (world.isHere(player.pid)) return goOn(world);
            }),
    ends(Letter,
         [](Player& player, const Countdown& letter) {
           player.stop(letter.id);
           auto& here = sky(player.world);
           auto n = here.neighbour(letter.pos, player.now());
           // The neighbour may be gone by the time the wait is over; then no answer comes.
           if (!n) return;
           auto text = answerTo(player.own<Letters>().text, here.dice(Detail, letter.id));
           whisper(player, lineOf(here, *n, text, player.now()));
         }),
};

}  // namespace server

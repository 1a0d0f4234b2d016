#include <algorithm>

#include "gen/protocol/chat.h"
#include "gen/tables/map_monster_map_monster_appearence.h"
#include "server/Chat.h"
#include "server/Rules.h"
#include "server/StarMap.h"

namespace server {

/// Neighbours talk: now and then to all, and when somebody writes to them.

static constexpr int slot = 600;  // seconds: each has a line in one of two cases
namespace {

enum Throw { Speaks = 300, Speaker, Sentence, Detail, Wait };  // what the dice are thrown for

/// {alien}, {place}, {name} and {level} are filled in.
constexpr const char* sentences[] = {
    "Anybody else fighting the {alien} today?",
    "The {alien} took my paint job. I liked that paint job.",
    "Beat the {alien} this morning. They were very surprised.",
    "Do not send fewer ships than the {alien} have. Ask me how I know.",
    "Frigates. Against aliens, always frigates.",
    "The {alien} are back. They brought friends.",
    "My captain says he saw a wormhole near {place}. My captain also sees mermaids.",
    "Free Crystal at {place}. First come, first served.",
    "Whoever gathers at {place}: we are coming. Politely.",
    "Leaving {place} now. It is all yours.",
    "Quiet night around {place}.",
    "Is it me, or is the Gas getting further away every week?",
    "Antimatter prices are a joke. I am not laughing.",
    "Who buys all the Electricity? Asking for an empty Depot.",
    "Selling one slightly used asteroid. Buyer collects.",
    "The merchant smiled at me today. I checked my pockets.",
    "Never go to the merchant hungry.",
    "Base level {level}! The robots want cake.",
    "Level {level} at last. It only took everything I had.",
    "{name} has reached level {level}. I am not jealous.",
    "Congratulations, {name}! Now please stop looking at my Depot.",
    "{name}, your fleet is parked on my moon.",
    "Has anybody heard from {name}? He owes me a Pike.",
    "Thank you for last night, {name}. Good flying.",
    "{name} raids at tea time. Set your clocks.",
    "When is the next siege? I have to wash my flagship first.",
    "We held nineteen waves last time. The twentieth held us.",
    "Bring everything home before the siege. Everything.",
    "The siege bell rang, and my cook is still on leave.",
    "Put the damaged ships into repair. You will miss them.",
    "Scout first. It costs nothing and saves a fleet.",
    "My scout came back with a postcard.",
    "Peace Shield on. Good night, everybody.",
    "Slept eight hours. Woke up with four mines fewer. Shield next time.",
    "Turrets do not sleep. Mine snores, though.",
    "A wall is cheaper than a fleet. A fleet is more fun.",
    "Anyone awake?",
    "No.",
    "Good morning, stars.",
    "Does anybody know what the big red button does?",
    "Update: it was the alarm.",
    "I counted my ships again. Still not enough.",
    "Two robots, one wrench. You can imagine the noise.",
    "My Academy has discovered that research takes time.",
    "Somebody painted a smile on my Destroyers.",
    "Cruisers hit everyone at the same time. It is only fair.",
    "Beginners: the last minutes of any upgrade are free.",
    "Beginners: crates do not open themselves. Look at the end of your bag.",
    "Beginners: upgrade the Supply Depot, then wonder how you lived before.",
    "Beginners: your neighbors are easy while their fleets are out.",
    "An Alliance that helps is worth a hundred speed-ups.",
    "Looking for an Alliance that does not mind puns.",
    "I have seen things near {place} that I cannot explain. Mostly because it was dark.",
    "The stars look closer tonight.",
    "Somebody left the Star Gate open. There is a draft.",
    "My fleet gets lost at {place} every single time.",
    "Whoever shot my mail drone: it had cookies.",
    "Three crates, and all of them speed-ups. I am in a hurry now.",
    "Opened a Commander Crate. Found a smaller crate.",
    "If you can read this, you are in range.",
    "One more upgrade, then I go to bed.",
};

struct Reply {
  const char* words;  // one of them must occur
  const char* texts[2];
};
constexpr Reply replies[] = {
    {"help", {"I would, but my fleet is at the hairdresser.", "Ask your Alliance. Mine asks me all day."}},
    {"attack raid war", {"Bring a lunch. The wall is thick.", "My turrets have read your message. They are excited."}},
    {"sorry", {"Apology accepted. The Crystal stays with you, I suppose?", "We all have such days."}},
    {"alliance join", {"My Alliance has a chair free. It wobbles.", "Look us up. We have the better badge."}},
    {"trade sell buy crystal gas",
     {"I have rocks. You have rocks. Where is the deal?", "Talk to the merchant. He has a desk."}},
    {"hello hi hey morning", {"Hello yourself, Commander.", "Good to hear a voice out here."}},
    {"", {"The signal is bad. I heard every second word, and liked it.", "Interesting. Tell that to my mechanics."}},
};

}  // namespace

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
  constexpr int first = 8, count = 24;  // blocks where all lots have bases
  for (int i = 0;; i++) {
    uint64_t r = sky.dice(what, when, i);
    int block = (first + int(r % count)) * Sky::blocks + first + int(r / count % count);
    if (auto all = sky.neighbours(block, now); !all.empty()) return all[r / 1000 % all.size()];
  }
}

static std::string fill(std::string text, std::initializer_list<std::pair<const char*, std::string>> values) {
  for (auto& [name, value] : values)
    if (auto at = text.find(name); at != text.npos) text.replace(at, std::string_view(name).size(), value);
  return text;
}

namespace {
struct Chatter {
  static constexpr auto name = "chatter";
  int64_t last = 0;       // slot
  std::vector<int> said;  // sentences that everybody still remembers
  void fields(Fields& f) { f("last", last), f("said", said); }
};
}  // namespace

/// The drawn one, or the next that has not been heard lately.
static const char* freshSentence(World& world, uint64_t drawn) {
  constexpr size_t all = std::size(sentences), remembered = all / 2;
  auto& said = world.own<Chatter>().said;
  int chosen = int(drawn % all);
  while (std::ranges::count(said, chosen)) chosen = (chosen + 1) % int(all);
  said.push_back(chosen);
  if (said.size() > remembered) said.erase(said.begin());
  return sentences[chosen];
}

static void speak(World& world, int64_t when) {
  auto& here = sky(world);
  if (here.dice(Speaks, when) % 2) return;
  auto speaker = somebody(here, Speaker, when, world.now()), other = somebody(here, Detail, when, world.now());
  uint64_t r = here.dice(Sentence, when);
  auto* aliens = tables::map_monster_map_monster_appearence.find(10001 + int(r / 100 % 10));
  Tile place(other.tile.x - 3, other.tile.y - 3);
  auto text =
      fill(freshSentence(world, r), {{"{alien}", aliens ? aliens->map_monstername : "aliens"},
                                     {"{place}", "X:" + std::to_string(place.x) + " Y:" + std::to_string(place.y)},
                                     {"{name}", nameOf(here, other)},
                                     {"{level}", std::to_string(r % 2 ? other.level : speaker.level)}});
  sayToAll(world, lineOf(here, speaker, text, when * slot));
}

namespace {
struct Letters {  // of a player to neighbours
  static constexpr auto name = "letters";
  std::vector<int64_t> answered;  // Unix time
  std::string text;               // the last one
  void fields(Fields& f) { f("answered", answered), f("text", text); }
};
}  // namespace

/// What was said since, also while nobody was there to hear it. The next line comes by itself while somebody is.
static void goOn(World& world) {
  constexpr int most = 40;
  auto& last = world.own<Chatter>().last;
  int64_t now = world.now() / slot;
  for (int64_t when = std::max(last + 1, now - most); when <= now; when++) speak(world, when);
  last = std::max(last, now);
  if (!world.countdown(TalkPause, 0)) world.start(TalkPause, 0, (now + 1) * slot - world.now());
}

bool isNeighbour(const World& world, int pid) { return bool(sky(world).neighbour(pid, world.now())); }

void hear(Player& player, int neighbour, const std::string& text) {
  constexpr size_t mostAnswers = 5;  // an hour
  auto& letters = player.own<Letters>();
  letters.text = text;
  std::erase_if(letters.answered, [&](auto time) { return time < player.now() - hour; });
  if (letters.answered.size() >= mostAnswers || player.countdown(Letter, neighbour)) return;
  letters.answered.push_back(player.now());
  player.start(Letter, neighbour, 20 + int64_t(sky(player.world).dice(Wait, neighbour, player.now()) % 70));
}

static std::string answerTo(std::string text, uint64_t drawn) {
  std::ranges::transform(text, text.begin(),
                         [](unsigned char c) { return std::isalpha(c) ? char(std::tolower(c)) : ' '; });
  text = " " + text + " ";
  for (auto& reply : replies) {
    std::string_view words = reply.words;
    for (size_t from = 0; from <= words.size();) {
      size_t to = std::min(words.find(' ', from), words.size());
      if (words.empty() || text.find(" " + std::string(words.substr(from, to - from))) != text.npos)
        return reply.texts[drawn % 2];
      from = to + 1;
    }
  }
  return "";
}

void threaten(Player& player, const Neighbour& n) {
  static constexpr const char* texts[] = {"You have been in my Depot. I shall have a look at yours.",
                                          "My captains have asked for your address. I gave it to them.",
                                          "That was not polite, Commander. Expect visitors."};
  auto& here = sky(player.world);
  auto* text = texts[here.dice(Detail, n.pid, player.now()) % std::size(texts)];
  whisper(player, lineOf(here, n, text, player.now()));
}

static const Rules rules{
    comes([](Player& player) { goOn(player.world); }),
    happens(TalkPause,
            [](World& world, const Countdown&) {
              for (auto& player : world.players())
                if (world.isHere(player.pid)) return goOn(world);
            }),
    ends(Letter,
         [](Player& player, const Countdown& letter) {
           player.stop(letter.id);
           auto& here = sky(player.world);
           auto n = here.neighbour(letter.pos, player.now());
           if (!n) return;
           auto text = answerTo(player.own<Letters>().text, here.dice(Detail, letter.id));
           whisper(player, lineOf(here, *n, text, player.now()));
         }),
};

}  // namespace server

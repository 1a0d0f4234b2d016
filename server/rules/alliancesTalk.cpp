#include "gen/protocol/allianceWork.h"
#include "server/Alliances.h"
#include "server/Chat.h"
#include "server/Measure.h"
#include "server/Rules.h"

namespace server {

/// What members can read: the log, the message board, and what neighbours among them say.

static constexpr int slot = 1200;  // seconds: each has a line in one of two cases
static constexpr size_t mostAtOnce = 20;

namespace {

enum Throw { Speaks = 700, Speaker, Posts };  // what the dice are thrown for

constexpr const char* lines[] = {
    "Who has forgotten to donate? I am not looking at anybody. I am looking at everybody.",
    "Thank you for the help with my Depot. It is now full of thank-you notes.",
    "Please ask for help before you start to cry. It is the same button.",
    "Our research is nearly done. Our researchers are nearly awake.",
    "Reinforcements welcome. Bring your own cups.",
    "I have sent you Crystal. Do not spend it all on cushions.",
    "The rally went well. We lost the map, but found a nice place.",
    "Could somebody water the plants on my Base?",
    "New members get the chair by the airlock. It is tradition.",
    "Whoever stocked the store: bless you.",
    "My turn to make tea. Who still has a kettle in orbit?",
    "Three of us together beat anything within fifty tiles.",
    "Keep a few ships at home tonight. Just a feeling.",
    "I have helped everyone today. Twice, it seems. You are welcome.",
    "The next siege is ours. The last one was theirs.",
    "If you leave for long, put a shield up. And the bins out.",
};
constexpr const char* posts[] = {
    "Good people here. One of them still has my ladder.",
    "Looking for members who donate, help, and laugh at my jokes.",
    "Passed by. Nice view.",
    "Your patrol waved at mine. We waved back. It got out of hand.",
    "Peace between our rocks!",
    "Found a glove near your Bases. Left hand, size Destroyer.",
    "Best neighbors this side of the core.",
    "Please turn the beacon down at night.",
};

struct Chatter {
  static constexpr auto name = "ally chatter";
  std::map<int, int64_t> last;  // slot, by alliance
  void fields(Fields& f) { f("last", last); }
};

/// One of its neighbours, always the same for the same values. None when he was no member yet.
std::optional<Person> somebodyOf(const World& world, const Alliance& all, Throw what, int64_t time) {
  auto& member = all.members[world.own<Sky>().dice(what, all.id, time) % all.members.size()];
  return world.find(member.pid) || member.since > time ? std::nullopt : personOf(world, member.pid);
}

void speak(World& world, int id, int64_t when) {
  uint64_t r = world.own<Sky>().dice(Speaks, id, when);
  auto speaker = r % 2 ? std::nullopt : somebodyOf(world, alliance(world, id), Speaker, when * slot);
  if (!speaker) return;
  sayToAlliance(world, id,
                {.chatID = -1,
                 .sender = speaker->name,
                 .nIconID = speaker->icon,
                 .text = lines[r / 2 % std::size(lines)],
                 .nCreateTime = int32_t(when * slot),
                 .pid = speaker->pid});
}

/// What was said since, also while nobody was there to hear it. The next line comes by itself while somebody is.
void goOn(World& world, int id) {
  constexpr int64_t most = 20;
  int64_t now = world.now() / slot;
  auto& last = world.own<Chatter>().last[id];
  for (int64_t when = std::max(last + 1, now - most); when <= now; when++) speak(world, id, when);
  last = now;
  if (!world.countdown(AllyTalk, id)) world.start(AllyTalk, id, (now + 1) * slot - world.now());
}

/// Players' posts and those of neighbours, the newest first. No neighbour repeats what can still be read.
std::vector<GangLeaveTextItem> boardOf(const World& world, const Alliance& all) {
  constexpr int64_t remembered = std::size(posts), each = 4 * day;
  auto board = all.board;
  int64_t now = world.now() / each;
  for (int64_t when = now - remembered; when < now; when++) {
    int64_t time = when * each + int64_t(world.own<Sky>().dice(Posts, all.id, when) % each);
    if (auto writer = somebodyOf(world, all, Posts, time))
      board.push_back({.text = posts[size_t(when + all.id) % std::size(posts)],
                       .nTime = int32_t(time),
                       .nIcon = writer->icon,
                       .nIconType = 1,
                       .nGangMember = 1,
                       .sname = writer->name});
  }
  std::ranges::stable_sort(board, std::greater(), &GangLeaveTextItem::nTime);
  return board;
}

template <class T>
std::vector<T> page(const std::vector<T>& all, int skip, int count) {
  auto begin = all.begin() + std::min(ptrdiff_t(skip), std::ssize(all));
  return {begin, begin + std::min(ptrdiff_t(count), all.end() - begin)};
}

Refusal checkPage(const World& world, int alliance, int skip, int count) {
  if (!isAlliance(world, alliance)) return NoAlliance;
  return skip < 0 || count < 1 || count > int(mostAtOnce) ? InputOutOfRange : Fine;
}

}  // namespace

static const Rules rules{
    answers([](Player& player, const CSGetGangOptLogReq& request) {
      if (auto refusal = checkPage(player.world, request.nGangId, request.nSkip, request.nCnt)) return refusal;
      if (request.nGangId != player.basic().nGangID) return NoAlliance;  // it is for members
      auto log = alliance(player.world, request.nGangId).log;
      std::ranges::reverse(log);
      player.say(SCGetGangOptLogResp{.log = {.vInfo = page(log, request.nSkip, request.nCnt)}});
      return Fine;
    }),
    answers([](Player& player, const CSGetGangLeavContentReq& request) {
      if (auto refusal = checkPage(player.world, request.nGangId, request.nSkip, request.nCnt)) return refusal;
      auto board = boardOf(player.world, alliance(player.world, request.nGangId));
      player.say(SCGetGangLeavContentResp{.textInfo = {.vInfo = page(board, request.nSkip, request.nCnt)}});
      return Fine;
    }),
    answers([](Player& player, const CSSetGangLeavContentReq& request) {  // visitors may write as well
      if (!isAlliance(player.world, request.nGangId)) return NoAlliance;
      auto text = request.text;
      if (auto refusal = listen(player, text)) return refusal;
      auto& basic = player.basic();
      change(player.world, request.nGangId, [&](Alliance& all) {
        all.board.push_back({.text = text,
                             .nTime = int32_t(player.now()),
                             .nIcon = basic.nIconID,
                             .nIconType = 1,
                             .nGangMember = basic.nGangID == all.id,
                             .sname = basic.strName});
        int isMember = all.board.back().nGangMember;
        auto isOfHis = [&](auto& post) { return post.nGangMember == isMember; };
        if (std::ranges::count_if(all.board, isOfHis) > (isMember ? postsOfMembers : postsOfVisitors))
          all.board.erase(std::ranges::find_if(all.board, isOfHis));
      });
      player.say(SCSetGangLeavContentResp{.nOk = 1});
      return Fine;
    }),

    derives([](Player& player) {
      int id = player.basic().nGangID;
      if (id && player.world.isHere(player.pid) && !player.world.countdown(AllyTalk, id)) goOn(player.world, id);
    }),
    happens(AllyTalk,
            [](World& world, Countdown talk) {
              if (isSomebodyHere(world, talk.pos)) goOn(world, talk.pos);
            }),
};

}  // namespace server

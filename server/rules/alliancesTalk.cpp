#include "gen/protocol/allianceWork.h"
#include "gen/tables/talk_alliance.h"
#include "gen/tables/talk_board.h"
#include "server/Alliances.h"
#include "server/Chat.h"
#include "server/Measure.h"
#include "server/Rules.h"

namespace server {

/// What members can read: the log, the message board, and what neighbours among them say.

static constexpr int slot = 1200;  // seconds: each has a line in one of four cases
static constexpr size_t mostAtOnce = 20;

namespace {

enum Throw { Speaks = 700, Speaker, Posts };  // what the dice are thrown for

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
  bool isQuiet = world.own<Sky>().dice(Speaks, id, when) % 4;
  auto speaker = isQuiet ? std::nullopt : somebodyOf(world, alliance(world, id), Speaker, when * slot);
  auto* line = tables::talk_alliance.drawn(uint64_t(when + id));  // nobody repeats what the others have just said
  if (!speaker || !line) return;
  sayToAlliance(world, id,
                {.chatID = -1,
                 .sender = speaker->name,
                 .nIconID = speaker->icon,
                 .text = line->Text,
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
  constexpr int64_t each = 4 * day;
  const auto remembered = int64_t(tables::talk_board.size());
  auto board = all.board;
  int64_t now = world.now() / each;
  for (int64_t when = now - remembered; when < now; when++) {
    int64_t time = when * each + int64_t(world.own<Sky>().dice(Posts, all.id, when) % each);
    if (auto writer = somebodyOf(world, all, Posts, time))
      board.push_back({.text = tables::talk_board.drawn(uint64_t(when + all.id))->Text,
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
  auto part = all | std::views::drop(skip) | std::views::take(count);
  return {part.begin(), part.end()};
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
      auto posts = page(boardOf(player.world, alliance(player.world, request.nGangId)), request.nSkip, request.nCnt);
      std::ranges::reverse(posts);  // a page is read downwards
      player.say(SCGetGangLeavContentResp{.textInfo = {.vInfo = std::move(posts)}});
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

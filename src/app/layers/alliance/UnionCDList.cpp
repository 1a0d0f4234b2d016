/*
 * Lists the members' requests for help and sends help for one or for all. The requests stay in
 * unionMgr's map; the screen keeps only their ids, in the order shown. Three of the events rebuild
 * that order, the fourth only refreshes the rows. Helping sends a request and changes nothing in
 * the map here: the rows follow when the events arrive.
 */
#include "gen/protocol/allianceWork.h"
#include "gen/Texts.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Alliance.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Toast.h"
#include "src/app/util/WorkTexts.h"
#include "src/framework/audio.h"

/// Whose work could be done sooner. The player's own requests come first.
class UnionCDList : public BasicLayer {
public:
  UnionCDList() {
    initUI("res/ui/Layer/alliance_help.xml");
    onRelease("Panel_top/Button_back", [this] { close(); });
    onRelease("Panel_bottom/Button_creatalliance", [] {
      help(0);
      utils::toast(texts::unionCDHelpALLText());
    });
    listen(GET_UNION_CD, [this] { show(); });
    listen(ADD_UNION_CD, [this] { show(); });
    listen(DEL_UNION_CD, [this] { show(); });
    listen(CHANGE_UNION_COUNT, [this] { list().refresh(); });
    networkManager->send2Socket(CSPushGangCDListReq{.nOK = 1});
  }

private:
  List& list() { return ui<List>("ScrollView_menu"); }
  // Requests are matched to the player by name. The order, the panels and the help button depend
  // on it.
  static bool isMine(const GangCDListItem& request) { return request.strName == player().strName; }
  void show() {
    auto& all = unionMgr->_gangCDLIst;
    _requests.clear();
    for (auto& [id, request] : all) _requests.push_back(id);
    // The sort puts true before false and keeps the map's order among equals. With 5 and 9 being
    // the player's own, 3, 5, 8, 9 become 5, 9, 3, 8.
    std::ranges::stable_sort(_requests, std::greater(), [&](int id) { return isMine(all[id]); });
    ui("Text_emptymessage").visible = all.empty();
    // The panel with the button for all appears only if somebody else asks, since the player's own
    // requests cannot be helped from here.
    ui("Panel_bottom").visible = std::ranges::any_of(all, [](auto& one) { return !isMine(one.second); });
    list().setRows(_requests.size(), [this](Widget& row, size_t index) { fill(row, _requests[index]); });
  }
  void fill(Widget& row, int id) {
    // _requests may still name a request that has left the map. find() leaves the map as it is,
    // where [] could add an empty entry.
    auto found = unionMgr->_gangCDLIst.find(id);
    if (found == unionMgr->_gangCDLIst.end()) return;
    auto& request = found->second;
    bool mine = isMine(request);
    ui(row, "Panel_self").visible = mine;
    ui(row, "Panel_other").visible = ui(row, "Button_help").visible = !mine;
    utils::loadPlayerIcon(ui<Image>(row, "Panel_head/Image_head"), request.nIcon);
    ui<Text>(row, "Text_alliancename").setText(request.strName);
    ui<Text>(row, "Text_commander").setText(about(request));
    auto& bar = ui(row, "Image_countingbar_bg");
    ui<Text>(bar, "Text_count").setText(texts::HelpCountTips(request.nHelpNum, request.nHelpMax));
    // A maximum of 0 gives an empty bar instead of a division by zero. 3 of 12 fills 25 percent,
    // and 15 of 12 stops at 100.
    ui<Bar>(bar, "Image_bar").percent =
        request.nHelpMax > 0 ? std::clamp(100 * float(request.nHelpNum) / float(request.nHelpMax), 0.f, 100.f) : 0;
    // The handler holds a copy of the request, because the one in the map may be gone by the time
    // of the click. It plays its own sound, so the click itself is silent.
    onRelease(
        ui(row, "Button_help"),
        [request] {
          help(request.cdid);
          audio::playSound("sound/city_collectship.mp3");
          utils::toast(thanks(request).value_or(""), "", NoticeKind::helpedTips);
        },
        Click::silent);
  }

  /// 0: all of them.
  static void help(int id) { networkManager->send2Socket(CSGangCDDoHelpReq{.nCDID = id}); }
  // Hands over a text for each kind of work; a kind that fits none of them gives "error".
  static std::string about(const GangCDListItem& request) {
    return utils::tellWork(request.nCDType, request.nPos,
                           {.building = texts::unionCDUpgradBuildingText,
                            .technology = texts::unionCDUpgradTechText,
                            .ship = texts::unionCDProduceText,
                            .repair = [&] { return texts::unionCDRepairText(request.strName); }})
        .value_or("error");
  }
  // Chooses like about(), but leaves it to the caller what to show when there is no text.
  static std::optional<std::string> thanks(const GangCDListItem& request) {
    auto& who = request.strName;
    return utils::tellWork(
        request.nCDType, request.nPos,
        {.building = [&](auto& what, int level) { return texts::unionCDHelpBuildingText(who, what, level); },
         .technology = [&](auto& what, int level) { return texts::unionCDHelpTechText(who, what, level); },
         .ship = [&](auto& what) { return texts::unionCDHelpProduceText(who, what); },
         .repair = [&] { return texts::unionCDHelpRepairText(who, who); }});
  }

  std::vector<int> _requests;  // countdowns, as they are shown
};
OPENS(UnionCDList);

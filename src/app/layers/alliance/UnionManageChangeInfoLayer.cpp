#include "common/Parameters.h"
#include "gen/protocol/alliance.h"
#include "gen/Texts.h"
#include "gen/texts/alliance.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Alliance.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/CountPicker.h"
#include "src/app/util/Toast.h"

/// What the alliance says and asks for, what it and its ranks are called: as much of it as the player may change.
class UnionManageChangeInfoLayer : public BasicLayer {
public:
  explicit UnionManageChangeInfoLayer(int alliance) : _alliance(alliance) {
    initUI("res/ui/Layer/alliance_manage_changeinfo.xml");
    onRelease("Panel_top/Button_back", [this] { close(); });
    _sections.bind(ui<Scroll>("ScrollView_menu"), {.gap = 6});
    using Rights = UnionMgr::Rights;
    auto* rights = unionMgr->rights();
    for (auto& [head, content, right] :
         {std::tuple{"Panel_changeslogan", "Panel_changeslogan_content", &Rights::editannouncement},
          {"Panel_changeopenrecruitment", "Panel_changeopen_content", &Rights::changeopenrecruitment},
          {"Panel_changename", "Panel_changename_content", &Rights::changename},
          {"Panel_changenick", "Panel_changenick_content", &Rights::changenickname},
          {"Panel_changerankname", "Panel_changerankname_content", &Rights::changeranktitle}}) {
      bool may = rights && rights->*right == 1;
      section(head).visible = section(content).visible = may;
      if (may) _sections.add(section(head), {&section(content)});
    }
    _sections.arrange();

    onRelease(announcement("Button_edit"), [this] {
      writeAnnouncement(true);
      announcementField().focus(true);
    });
    onRelease(announcement("Button_save"),
              [this] { change(GangMgrModifyNotice_TYPE_Announcement, announcementField().text()); });
    onRelease(conditions("Image_switch/Image_open"), [this] { showSwitch(true); });
    onRelease(conditions("Image_switch/Image_close"), [this] { showSwitch(false); });
    onRelease(conditions("Button_save"), [this] { saveConditions(); });
    auto& asked = section("Panel_changeopen_content");
    _level.bind({.field = &ui<Edit>(asked, "input_baselevel")});
    _level.setRange(0, 99);
    _power.bind({.field = &ui<Edit>(asked, "input_power")});
    _power.setRange(0, INT32_MAX);
    auto& name = section("Panel_changename_content");
    _name.bind(name, UnionMgr::Name::alliance);
    ui<Text>(name, "Button_change/num_gold").setText(std::to_string(utils::getParaValue(para::AllianceNamePrice)));
    onRelease(ui(name, "Button_change"), [this] { rename(); });
    auto& tag = section("Panel_changenick_content");
    _tag.bind(tag, UnionMgr::Name::tag);
    ui<Text>(tag, "Button_change/num_gold").setText(std::to_string(utils::getParaValue(para::AllianceTagPrice)));
    onRelease(ui(tag, "Button_change"),
              [this] { _tag.take([](const std::string& tag) { change(GangMgrModifyNotice_TYPE_GNickname, tag); }); });
    onRelease(ui(section("Panel_changerankname_content"), "Button_save"), [this] { saveTitles(); });

    listen(onSCGangCheckDunNameResp, [this](const SCGangCheckDunNameResp& r) { _name.answered(r), _tag.answered(r); });
    listen(onSCGangMgrModifyNoticeResp, [this](const SCGangMgrModifyNoticeResp& r) { changed(r.nType); });
    listen(onSCModifyGangJoinConResp, [] { utils::toast(texts::alliance::conditionsChanged()); });
    listen(onSCModifyRNameResp, [] { utils::toast(texts::unionResultText5()); });
    listen(onSCGetGangInfoResp, [this] { show(); });
    listen(REFRESH_UNION_BASIC_INFO, [this] {
      auto* rights = unionMgr->rights();
      if (!rights || rights->editannouncement != 1) close();  // it went while he was writing
      else show();
    });
  }

private:
  Widget& section(const char* name) { return ui(ui("ScrollView_menu"), name); }
  Widget& announcement(const char* part) { return ui(section("Panel_changeslogan_content"), part); }
  Edit& announcementField() { return ui<Edit>(section("Panel_changeslogan_content"), "TextField_1"); }
  Widget& conditions(const char* part) { return ui(section("Panel_changeopen_content"), part); }
  Widget& title(int rank) { return ui(section("Panel_changerankname_content"), "Panel_r" + std::to_string(rank)); }

  void onEnter() override { show(); }
  /// Only what has changed: the player may be writing into the rest.
  void show() {
    bool hasPrice = unionMgr->_ganginfo.nModifyShotNameNum >= 1;
    auto& button = ui(section("Panel_changenick_content"), "Button_change");
    ui(button, "Image_gold").visible = ui(button, "num_gold").visible = hasPrice;
    ui(button, "Text_free").visible = !hasPrice;

    auto* now = unionMgr->getUnionBasicData(_alliance);
    if (!now) return;
    if (!_shown || _shown->strDeclare != now->strDeclare) {
      ui<Text>(section("Panel_changeslogan_content"), "label_content").setText(now->strDeclare);
      announcementField().setText(now->strDeclare);
      writeAnnouncement(false);
    }
    auto asks = [](const AlianceMainInfo& a) { return std::tuple(a.nJoinLevel, a.nJoinFP, a.bTurnOnJoinCond); };
    if (!_shown || asks(*_shown) != asks(*now)) {
      _level.set(now->nJoinLevel);
      _power.set(now->nJoinFP);
      showSwitch(now->bTurnOnJoinCond == 1);
    }
    if (!_shown || _shown->stGangName != now->stGangName) {
      auto& titles = now->stGangName.vRame;
      for (int rank = 1; rank <= std::min(GANG_RLEVEL_NUM, int(titles.size())); rank++) {
        auto& name = titles[size_t(rank - 1)].strName;
        ui<Text>(title(rank), "text_old").setText(name);
        ui<Edit>(title(rank), "TextField_1").setText(name);
      }
    }
    _shown = *now;
  }
  void writeAnnouncement(bool writing) {
    announcement("label_content").visible = !writing;
    announcementField().visible = writing;
  }
  void showSwitch(bool on) {
    _asks = on;
    conditions("Image_switch/Image_open").visible = !on;
    conditions("Image_switch/Image_close").visible = on;
  }

  static void change(int what, const std::string& text) {
    networkManager->send2Socket(CSGangMgrModifyNoticeReq{.sNotice = text, .nType = what});
  }
  void saveConditions() {
    networkManager->send2Socket(CSModifyGangJoinConReq{
        .nFp = _power.count(), .nCommandLevel = _level.count(), .bTurnOnJoinCond = _asks, .nType = 2});
  }
  void rename() {
    _name.take([this](const std::string& name) {
      utils::createView<BuyConfirmCommonView>(texts::unionConfirmText8(), texts::unionConfirmText9(),
                                              utils::getParaValue(para::AllianceNamePrice),
                                              own([name] { change(GangMgrModifyNotice_TYPE_GName, name); }));
    });
  }
  void saveTitles() {
    CSModifyRNameReq request;
    for (int rank = 1; rank <= GANG_RLEVEL_NUM; rank++)
      request.grnames.vRame.push_back({ui<Edit>(title(rank), "TextField_1").text()});
    networkManager->send2Socket(request);
  }
  void changed(int what) {
    if (what == GangMgrModifyNotice_TYPE_Announcement) {
      utils::toast(texts::unionResultText5());
      writeAnnouncement(false);
    }
    if (what == GangMgrModifyNotice_TYPE_GName) utils::toast(texts::unionResultText3()), _name.clear();
    if (what == GangMgrModifyNotice_TYPE_GNickname) utils::toast(texts::unionResultText4()), _tag.clear();
    unionMgr->getUnion(_alliance);  // the next tag may have a price
  }

  const int _alliance;
  utils::FoldingList _sections;
  alliance::NameField _name, _tag;
  std::optional<AlianceMainInfo> _shown;
  utils::CountPicker _level, _power;
  bool _asks = false;  // for these two; not saved yet
};
OPENS(UnionManageChangeInfoLayer);

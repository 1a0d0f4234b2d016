/*
 * Lets the announcement, the conditions for joining, the name, the tag and the titles of the ranks
 * be changed in folding sections. show() writes the server's data into the fields but passes over
 * a section in which something has been typed since; _settled holds what to compare with. Saving
 * only sends a request. When the confirmation comes, show() is told which section was saved and
 * may overwrite it. Name and tag are not part of this: they have a NameField each, and their
 * drafts.
 */
#include "common/Parameters.h"
#include "engine/core/Numbers.h"
#include "gen/protocol/alliance.h"
#include "gen/Texts.h"
#include "gen/texts/alliance.h"
#include "gen/texts/common.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Alliance.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Drafts.h"
#include "src/app/util/Format.h"
#include "src/app/util/Toast.h"

/// What the alliance says and asks for, what it and its ranks are called.
class UnionManageChangeInfoLayer : public BasicLayer {
public:
  explicit UnionManageChangeInfoLayer(int alliance) : _alliance(alliance) {
    initUI("res/ui/Layer/alliance_manage_changeinfo.xml");
    onRelease("Panel_top/Button_back", [this] { close(); });
    _sections.bind(ui<Scroll>("ScrollView_menu"), {.gap = 5, .gapBelowContent = 0});
    for (auto& [head, content] : {std::pair{"Panel_changeslogan", "Panel_changeslogan_content"},
                                  {"Panel_changeopenrecruitment", "Panel_changeopen_content"},
                                  {"Panel_changename", "Panel_changename_content"},
                                  {"Panel_changenick", "Panel_changenick_content"},
                                  {"Panel_changerankname", "Panel_changerankname_content"}})
      _sections.add(section(head), {&section(content)});
    _sections.arrange();

    onRelease(announcement("Button_edit"), [this] {
      writeAnnouncement(true);
      announcementField().focus(true);
    });
    onRelease(announcement("Button_save"),
              [this] { change(GangMgrModifyNotice_TYPE_Announcement, announcementField().text()); });
    onRelease(conditions("Image_switch/Image_open"), [this] { showSwitch(true); });
    onRelease(conditions("Image_switch/Image_close"), [this] { showSwitch(false); });
    // When the typing ends, a readable number is written back in the usual format. Anything else
    // stays as it was typed.
    asked("input_power").onEnd = [this] {
      if (auto typed = power()) showPower(*typed);
    };
    onRelease(conditions("Button_save"), [this] { saveConditions(); });
    auto& name = section("Panel_changename_content");
    _name.bind(name, UnionMgr::Name::alliance);
    ui<Text>(name, "Button_change/num_gold").setText(std::to_string(utils::getParaValue(para::AllianceNamePrice)));
    onRelease(ui(name, "Button_change"), [this] { rename(); });
    auto& tag = section("Panel_changenick_content");
    _tag.bind(tag, UnionMgr::Name::tag);
    ui<Text>(tag, "Button_change/num_gold").setText(std::to_string(utils::getParaValue(para::AllianceTagPrice)));
    onRelease(ui(tag, "Button_change"), [this] { changeTag(); });
    // The names are checked when the typing ends, not at each letter. The handlers hold pointers
    // to members of this screen, not to the loop's variable.
    for (auto* field : {&_name, &_tag}) field->field().onEnd = [field] { field->check(); };
    onRelease(ui(section("Panel_changerankname_content"), "Button_save"), [this] { saveTitles(); });

    listen(onSCGangCheckDunNameResp, [this](const SCGangCheckDunNameResp& r) {
      _name.answered(r), _tag.answered(r);
      show();
    });
    listen(onSCGangMgrModifyNoticeResp, [this](const SCGangMgrModifyNoticeResp& r) { changed(r.nType); });
    listen(onSCModifyGangJoinConResp, [this] {
      utils::toast(texts::alliance::conditionsChanged());
      show(Section::conditions);
    });
    listen(onSCModifyRNameResp, [this] { show(Section::titles); });
    listen(REFRESH_UNION_BASIC_INFO, [this] { show(); });
  }

private:
  // The sections that show() guards against overwriting. With none, no section counts as saved;
  // name and tag are missing because _settled does not track them.
  enum class Section { none, announcement, conditions, titles };

  Widget& section(const char* name) { return ui(ui("ScrollView_menu"), name); }
  Widget& announcement(const char* part) { return ui(section("Panel_changeslogan_content"), part); }
  Edit& announcementField() { return ui<Edit>(section("Panel_changeslogan_content"), "TextField_1"); }
  Widget& conditions(const char* part) { return ui(section("Panel_changeopen_content"), part); }
  Edit& asked(const char* field) { return ui<Edit>(section("Panel_changeopen_content"), field); }
  Widget& title(int rank) { return ui(section("Panel_changerankname_content"), "Panel_r" + std::to_string(rank)); }
  Edit& titleField(int rank) { return ui<Edit>(title(rank), "TextField_1"); }

  void onEnter() override {
    // show() has to come first. It fills the fields and closes the announcement's, so a draft
    // resumed before it would be overwritten. Resumed afterwards, the draft differs from _settled,
    // and later calls leave it alone.
    show();
    if (utils::resumeDraft(announcementField(), {-1, _alliance})) writeAnnouncement(true);
    utils::resumeDraft(_name.field(), utils::allianceNewName);
    utils::resumeDraft(_tag.field(), utils::allianceTag);
  }
  void onExit() override {  // whoever is sent back to the login finds it again
    // A hidden field holds only the server's text, which is no draft. The -1 in the key keeps this
    // draft apart from the one of the alliance's board, which uses 0 with the same id.
    if (announcementField().visible) utils::leaveDraft(announcementField(), {-1, _alliance});
    utils::leaveDraft(_name.field(), utils::allianceNewName);
    utils::leaveDraft(_tag.field(), utils::allianceTag);
  }
  /// What he still writes in another section than the saved one stays.
  void show(Section saved = Section::none) {
    // With a count of 0 the change of the tag is shown as free, from 1 on with its price. This
    // needs no data of the alliance and so comes before the check for null.
    bool hasPrice = unionMgr->_ganginfo.nModifyShotNameNum >= 1;
    auto& button = ui(section("Panel_changenick_content"), "Button_change");
    ui(button, "Image_gold").visible = ui(button, "num_gold").visible = hasPrice;
    ui(button, "Text_free").visible = !hasPrice;

    auto* now = unionMgr->getUnionBasicData(_alliance);
    // Without data the fields stay as they are; REFRESH_UNION_BASIC_INFO calls this again.
    if (!now) return;
    for (auto section : {Section::announcement, Section::conditions, Section::titles}) {
      auto settled = _settled.find(section);
      // Say the level was shown as 10 and the player has typed 12: a refresh finds the difference
      // and skips the section. Once it is saved, the call names it and the server's value goes in.
      // A section that was never shown has no entry yet and is filled.
      if (section != saved && settled != _settled.end() && settled->second != written(section)) continue;
      show(section, *now);
      // Read back from the fields, not taken from the data, so that both sides of the comparison
      // have passed through the same fields and formats.
      _settled[section] = written(section);
    }
  }
  void show(Section section, const AlianceMainInfo& now) {
    if (section == Section::announcement) {
      // The parameter hides the method of the same name, hence this->.
      ui<Text>(this->section("Panel_changeslogan_content"), "label_content").setText(now.strDeclare);
      writeAnnouncement(false);
      announcementField().setText(now.strDeclare);
    } else if (section == Section::conditions) {
      asked("input_baselevel").setText(std::to_string(now.nJoinLevel));
      showPower(now.nJoinFP);
      showSwitch(now.bTurnOnJoinCond == 1);
    } else {
      auto& titles = now.stGangName.vRame;
      // The server may send fewer titles than there are ranks; the fields beyond them are not
      // touched. Ranks count from 1, so rank 1 is titles[0].
      for (int rank = 1; rank <= std::min(GANG_RLEVEL_NUM, int(titles.size())); rank++) {
        auto& name = titles[size_t(rank - 1)].strName;
        ui<Text>(title(rank), "text_old").setText(name);
        titleField(rank).setText(name);
      }
    }
  }
  /// What the fields of a section hold.
  std::string written(Section section) {
    // Whether the field is open counts as well. As soon as writing begins, '0' in front turns into
    // '1', so a refresh does not close the field even before the first letter is typed.
    if (section == Section::announcement) return char('0' + announcementField().visible) + announcementField().text();
    // The line break keeps the two numbers apart: level 1 with power 23 must not look like level
    // 12 with power 3.
    if (section == Section::conditions)
      return char('0' + _asks) + asked("input_baselevel").text() + '\n' + asked("input_power").text();
    std::string all;
    for (int rank = 1; rank <= GANG_RLEVEL_NUM; rank++) all += titleField(rank).text() + '\n';
    return all;
  }
  void writeAnnouncement(bool writing) {
    if (!writing) announcementField().focus(false);
    // Label and field take the same role in turn: one for reading, the other for writing.
    announcement("label_content").visible = !writing;
    announcementField().visible = writing;
  }
  // Each picture is the button for the other state: Image_open is there while the switch is off
  // and turns it on. Nothing is sent before saveConditions().
  void showSwitch(bool on) {
    _asks = on;
    conditions("Image_switch/Image_open").visible = !on;
    conditions("Image_switch/Image_close").visible = on;
  }

  static void change(int what, const std::string& text) {
    networkManager->send2Socket(CSGangMgrModifyNoticeReq{.sNotice = text, .nType = what});
  }
  void showPower(int power) { asked("input_power").setText(utils::toDiamondChar(power)); }
  std::optional<int> power() {
    auto text = asked("input_power").text();
    // Commas are taken out before the number is read, so 1,200 counts as 1200. A text that is no
    // whole number gives nullopt.
    std::erase(text, ',');
    return wholeNumber(text);
  }
  void saveConditions() {
    // 0 is a valid value for both, so an unreadable number becomes -1. It is enough for one of
    // them to fail, and nothing is sent.
    int level = wholeNumber(asked("input_baselevel").text()).value_or(-1), power = this->power().value_or(-1);
    if (level >= 0 && power >= 0)
      networkManager->send2Socket(
          CSModifyGangJoinConReq{.nFp = power, .nCommandLevel = level, .bTurnOnJoinCond = _asks, .nType = 2});
  }
  void rename() {
    // Runs when the purchase is confirmed and reads the name only then. An empty name sends
    // nothing.
    auto pay = own([this] {
      if (!_name.text().empty()) change(GangMgrModifyNotice_TYPE_GName, _name.text());
    });
    utils::createView1<BuyConfirmCommonView>(texts::unionConfirmText8(), texts::unionConfirmText9(),
                                             utils::getParaValue(para::AllianceNamePrice), pay);
  }
  void changeTag() {
    auto& tag = _tag.text();
    if (tag.empty()) return;
    // Only ASCII letters and digits pass: AB1 is sent, A-1 is not. The parameter is unsigned
    // because isalnum() must not get negative values, and the limit of 0x80 keeps out the bytes of
    // other characters in UTF-8, whatever the locale says.
    if (std::ranges::all_of(tag, [](unsigned char c) { return c < 0x80 && std::isalnum(c); }))
      return change(GangMgrModifyNotice_TYPE_GNickname, tag);
    utils::toast(texts::common::noSuchCharacters());
    _tag.clear();
  }
  void saveTitles() {
    CSModifyRNameReq request;
    // All titles go out together, the unchanged ones too, because the position in the list tells
    // the rank, just as in show().
    for (int rank = 1; rank <= GANG_RLEVEL_NUM; rank++) request.grnames.vRame.push_back({titleField(rank).text()});
    networkManager->send2Socket(request);
  }
  void changed(int what) {
    if (what == GangMgrModifyNotice_TYPE_Announcement) utils::toast(texts::unionResultText5());
    if (what == GangMgrModifyNotice_TYPE_GName) utils::toast(texts::unionResultText3());
    if (what == GangMgrModifyNotice_TYPE_GNickname) utils::toast(texts::unionResultText4());
    unionMgr->getUnion(_alliance);  // the next tag may have a price
    // Only the announcement is named as saved. After a new name or tag, whatever is being written
    // in the tracked sections has to stay.
    show(what == GangMgrModifyNotice_TYPE_Announcement ? Section::announcement : Section::none);
  }

  const int _alliance;
  utils::FoldingList _sections;
  alliance::NameField _name, _tag;
  bool _asks = false;                       // for a level and a power; not saved yet
  std::map<Section, std::string> _settled;  // what they held when they were shown last
};
OPENS(UnionManageChangeInfoLayer);

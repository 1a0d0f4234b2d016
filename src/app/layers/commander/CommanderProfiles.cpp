/*
 * Shows what the server tells about a commander, on three pages: the player's own details, another
 * player's page and that player's details. Profile fills in the shared head, level, totals and
 * attribute list, and OtherProfile adds mail and the way to the alliance. The own page differs in
 * that it stays current: level and head come from the player's store, and pushed changes are
 * written into its copy of the attributes, which is then drawn again.
 */
#include <charconv>

#include "common/Changes.h"
#include "common/Zones.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/commander.h"
#include "gen/tables/characterInfo_characterInfo.h"
#include "gen/Texts.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/chat/Screens.h"
#include "src/app/layers/commander/Commander.h"
#include "src/app/layers/commander/Screens.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Navigation.h"

namespace {

/// "+%d" as "+12". "%d%" is in thousandths, and shown without a sign: "15.5%".
std::string written(std::string format, int value) {
  // Two percent signs mean a percentage: 155 is shown as "15.5%" and 150 as "15%". The buffer has
  // room for any int, since the longest, "-214748364.8", takes 12 characters.
  if (std::ranges::count(format, '%') > 1) {
    char text[16];
    auto end = std::to_chars(text, std::end(text), value / 10., std::chars_format::fixed).ptr;
    return std::string(text, end) + "%";
  }
  if (auto at = format.find("%d"); at != format.npos) format.replace(at, 2, utils::toDiamondChar(value));
  return format;
}

/// What the server tells about a commander.
class Profile : public BasicLayer {
protected:
  Profile(const char* layout, const SCOtherCommanderInfoResp& r, const std::string& levelSign) {
    initUI(layout);
    auto& zones = store().serverList;
    // For a far player the zone is the pid divided by zoneIds, for others it is the player's own.
    // A zone missing from the server list leaves the text blank.
    auto zone = std::ranges::find(zones.vItem, isFar(r.pid) ? r.pid / zoneIds : zones.nMyID, &ServerItem::ID);
    ui<Text>(info(), "Text_zonenum").setText(zone == zones.vItem.end() ? "" : zone->sName);
    ui<Text>(info(), "Text_id").setText(r.strName);
    showLevel(levelSign, r.nLevel, r.nExp, r.nExpMax);
    showTotals(r.attrs.vAttr);
    showHead(r.nIconID);
  }
  Widget& info() { return ui("Panel_commanderinfo"); }
  void showLevel(const std::string& sign, int level, int experience, int needed) {
    ui<Text>(info(), "Text_lv").setText(sign + std::to_string(level));
    commander::showProgress(ui(info(), "Panel_exp"), experience, needed);
  }
  void showHead(int portrait) { utils::loadPlayerIcon(ui<Image>(info(), "Panel_headimg/Image_headicon"), portrait); }

  void showTotals(const std::vector<CommanderAttrItem>& attributes) {
    for (auto& [panel, id] : {std::pair{"Panel_power", 6001}, {"Panel_aliens", 6008}, {"Panel_kills", 7008}}) {
      // The answer need not hold every attribute; a missing one counts as 0.
      auto found = std::ranges::find(attributes, id, &CommanderAttrItem::nExclID);
      ui<Text>(ui(info(), panel), "Text_num")
          .setText(utils::toDiamondChar(found == attributes.end() ? 0 : found->nValue));
    }
  }

  /// The values by kind, the first digit of their number.
  void list(const std::vector<CommanderAttrItem>& attributes,
            std::initializer_list<std::pair<int, std::string>> sections) {
    // The own page calls this again after a change, and the old rows would otherwise stay above
    // the new ones.
    _rows.clear();
    for (auto& [section, title] : sections) {
      // The title is added before its attributes are looked for, so it stands even over an empty
      // section.
      _rows.push_back({.caption = title, .title = true});
      for (auto& [id, value] : attributes) {
        // The kind is the id divided by 1000: 7008 belongs to section 7. Attributes of other kinds
        // or without a table row are skipped.
        auto* row = id / 1000 == section ? tables::characterInfo_characterInfo.find(id) : nullptr;
        if (!row) continue;
        // Caption and format are parted by '&': "Kills&+%d" gives "Kills" and "+%d". Without '&'
        // the format is empty, and the std::min calls keep substr from being asked for a position
        // past the end, where it throws.
        auto cut = std::min(row->EN.find('&'), row->EN.size());
        _rows.push_back({.caption = row->EN.substr(0, cut),
                         .value = written(row->EN.substr(std::min(cut + 1, row->EN.size())), value)});
      }
    }
    // The callback reads _rows by index whenever a row is filled, so _rows must keep the length
    // given here until the next setRows.
    ui<List>("ScrollView").setRows(_rows.size(), [this](Widget& row, size_t index) {
      auto& [caption, value, title] = _rows[index];
      ui(row, "Panel_title").visible = title;
      ui(row, "Panel_attr").visible = !title;
      ui<Text>(row, title ? "Panel_title/Text_title" : "Panel_attr/Text_name")
          .setText(title ? utils::capitals(caption) : caption);
      ui<Text>(row, "Panel_attr/Text_num").setText(value);
    });
  }

private:
  struct Row {
    std::string caption, value;
    bool title = false;
  };
  // Belongs to the layer because the list's callback goes on using it after list() has returned.
  std::vector<Row> _rows;
};

/// Somebody else can be written to, and leads to an alliance.
class OtherProfile : public Profile {
protected:
  OtherProfile(const char* layout, const SCOtherCommanderInfoResp& r) : Profile(layout, r, texts::AttkLevelTips()) {
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    // Pid and name are copied into the handler, since the answer is only a reference and may be
    // gone by the time of the tap.
    onRelease("Panel_bottom/Button_sendmail",
              [pid = r.pid, name = r.strName] { utils::createView1<ChatUserLayer>(pid, name); });
    // An id of 0 or less means no alliance, and the button is hidden.
    ui(info(), "Button_alliance").visible = r.nGangId > 0;
    onRelease(ui(info(), "Button_alliance"), [id = r.nGangId] { utils::createView1<ViewUnionLayer>(id, true); });
  }
};

}  // namespace

class CommanderInfoLayer : public Profile {
public:
  explicit CommanderInfoLayer(const SCOtherCommanderInfoResp& r)
      : Profile("res/ui/Layer/commander_info_details.xml", r, ""), _attributes(r.attrs.vAttr) {
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    ui(info(), "Panel_headimg/Button_changeicon").visible = true;
    for (auto* path : {"Panel_headimg", "Panel_headimg/Button_changeicon"})
      onRelease(ui(info(), path), [] { utils::createView1<ChangeCommanderIconLayer>(); });
    for (auto event : {REFRESH_PLAYER_ICON, UPDATE_RES}) listen(event, [this] { showMine(); });
    listenAsleep(onSCPlayerInfoChange, [this](const SCPlayerInfoChange& push) { change(push); });
    showAll();
  }

private:
  // Replaces the level and head that the base constructor took from the answer with the player's
  // current ones.
  void onEnter() override { showMine(); }
  void showMine() {
    auto& level = store().getLevelInfo(LEVEUP_TYPE_LEVEL);
    showLevel("", level.nLevel, level.nValue, level.nMax);
    showHead(player().nIconID);
  }
  // Draws the totals and the list from _attributes, so both show the same values after a change.
  // The order of the sections is that on the screen, and a kind not named here, such as 5, gets no
  // rows.
  void showAll() {
    showTotals(_attributes);
    list(_attributes, {{6, texts::commanderInfoTitle6()},
                       {7, texts::commanderInfoTitle7()},
                       {1, texts::commanderInfoTitle1()},
                       {2, texts::commanderInfoTitle2()},
                       {3, texts::commanderInfoTitle3()},
                       {4, texts::commanderInfoTitle4()}});
  }
  /// A battle has ended while the player reads.
  void change(const SCPlayerInfoChange& push) {
    // One push can touch several attributes; the flag lets the page be redrawn once, after all of
    // them.
    bool changed = false;
    changes::each(push, [&](const ItemChangeItem& item) {
      for (auto& [type, id] : changes::statistics) {
        // Finds the attribute that shows this statistic. One that the page does not hold is passed
        // over, not added.
        auto line = std::ranges::find(_attributes, id, &CommanderAttrItem::nExclID);
        if (type != item.nType || line == _attributes.end()) continue;
        // The push carries the new total and not the difference, so it is assigned.
        line->nValue = item.nChangeTo;
        changed = true;
      }
    });
    if (changed) showAll();
  }
  // The page's own copy, which change() may overwrite.
  std::vector<CommanderAttrItem> _attributes;
};
OPENS(CommanderInfoLayer);

/// Another player's page.
class CommanderOtherLayer : public OtherProfile {
public:
  explicit CommanderOtherLayer(const SCOtherCommanderInfoResp& r)
      : OtherProfile("res/ui/Layer/commander_otheruser.xml", r) {
    utils::loadPlayerPortrait(ui<Image>("Panel_portrait/Image_portrait"), r.nIconID);
    // Hands on a copy of the same answer, so the details open without another request.
    onRelease("Panel_bottom/Button_info", [r] { utils::pushLayer<CommanderOtherInfoLayer>(r); });
  }
};
OPENS(CommanderOtherLayer);

/// How another player fights.
class CommanderOtherInfoLayer : public OtherProfile {
public:
  explicit CommanderOtherInfoLayer(const SCOtherCommanderInfoResp& r)
      : OtherProfile("res/ui/Layer/commander_info_details_otheruser.xml", r) {
    // Of another player only the attributes with ids from 7000 to 7999 are listed.
    list(r.attrs.vAttr, {{7, texts::commanderInfoTitle7()}});
  }
};
OPENS(CommanderOtherInfoLayer);

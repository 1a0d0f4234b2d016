/*
 * Shows the details of a commander from the server's answer: zone, name, level, totals and a list
 * of attributes under section titles. The constructor fills in all of it once, and list() turns
 * the attributes into _rows, from which the list widget draws. Only the head icon is taken from
 * the player's own data instead, on entering and again on REFRESH_PLAYER_ICON.
 */
#include <charconv>

#include "gen/Texts.h"
#include "src/app/data/EventMgr.h"
#include "src/app/data/GlobalMgr.h"
#include "src/app/layers/commander/Commander.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Format.h"
#include "src/app/util/ScreenStack.h"

/// "+%d" as "+12". "%d%" is in thousandths, and shown without a sign: "15.5%".
static std::string written(const std::string& format, int value) {
  // A second percent sign marks the form with a percentage. A value of 155 becomes 15.5 and
  // "15.5%", while 150 gives "15%", because to_chars without a precision writes no needless
  // decimals.
  if (std::ranges::count(format, '%') > 1) {
    char text[16];
    auto end = std::to_chars(text, std::end(text), value / 10., std::chars_format::fixed).ptr;
    return std::string(text, end) + "%";
  }
  std::string text = format;
  if (auto at = text.find("%d"); at != text.npos) text.replace(at, 2, std::to_string(value));
  return text;
}

/// What the player is made of, by kind.
class CommanderInfoLayer : public BasicLayer {
public:
  explicit CommanderInfoLayer(const SCOtherCommanderInfoResp& r) {
    initUI("res/ui/Layer/commander_info_details.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    auto& info = ui("Panel_commanderinfo");
    auto* server = globalManager->playerinfoMgr->myServer();
    ui<Text>(info, "Text_zonenum").setText(server ? server->sName : "");
    ui<Text>(info, "Text_id").setText(r.strName);
    ui<Text>(info, "Text_lv").setText(std::to_string(r.nLevel));
    commander::showProgress(ui(info, "Panel_exp"), r.nExp, r.nExpMax);
    // An attribute that the answer lacks is shown as 0.
    for (auto& [panel, id] : {std::pair{"Panel_power", 6001}, {"Panel_aliens", 6008}, {"Panel_kills", 7008}}) {
      auto found = std::ranges::find(r.attrs.vAttr, id, &CommanderAttrItem::nExclID);
      ui<Text>(ui(info, panel), "Text_num").setText(utils::toDiamondChar(found == r.attrs.vAttr.end() ? 0 : found->nValue));
    }
    for (auto* path : {"Panel_headimg", "Panel_headimg/Button_changeicon"})
      onRelease(ui(info, path), [] { utils::createView1<ChangeCommanderIconLayer>(); });
    listen(*eventMgr, REFRESH_PLAYER_ICON, [this] { showHead(); });
    list(r.attrs.vAttr);
  }

private:
  struct Row { std::string caption, value; bool title = false; };
  void onEnter() override { showHead(); }
  void showHead() {
    utils::loadPlayerIcon(ui<Image>("Panel_commanderinfo/Panel_headimg/Image_headicon"), globalManager->playerinfoMgr->_playerData.stBasic.nIconID);
  }
  void list(const std::vector<CommanderAttrItem>& attributes) {
    // The number is the thousands digit of the attribute ids, and the order here is the order on
    // the screen.
    const std::pair<int, std::string> sections[] = {{6, texts::commanderInfoTitle6()}, {7, texts::commanderInfoTitle7()}, {1, texts::commanderInfoTitle1()},
                                                    {2, texts::commanderInfoTitle2()}, {3, texts::commanderInfoTitle3()}, {4, texts::commanderInfoTitle4()}};
    for (auto& [section, title] : sections) {
      _rows.push_back({.caption = title, .title = true});
      for (auto& [id, value] : attributes) {
        // 6001 / 1000 is 6, so that attribute falls under the first title. Ids of another section,
        // or without a table row, are left out.
        auto* row = id / 1000 == section ? tables::characterInfo_characterInfo.find(id) : nullptr;
        if (!row) continue;
        // The text holds caption and format, parted by '&': "Attack&+%d" with 12 gives "Attack"
        // and "+12". Without '&' all of it is caption. Both std::min calls keep the positions
        // within the string, as substr throws beyond its end.
        auto cut = std::min(row->EN.find('&'), row->EN.size());
        _rows.push_back({.caption = row->EN.substr(0, cut), .value = written(row->EN.substr(std::min(cut + 1, row->EN.size())), value)});
      }
    }
    ui<List>("ScrollView").setRows(_rows.size(), [this](Widget& row, size_t index) {
      auto& [caption, value, title] = _rows[index];
      ui(row, "Panel_title").visible = title;
      ui(row, "Panel_attr").visible = !title;
      ui<Text>(row, title ? "Panel_title/Text_title" : "Panel_attr/Text_name").setText(caption);
      ui<Text>(row, "Panel_attr/Text_num").setText(value);
    });
  }

  std::vector<Row> _rows;
};
OPENS(CommanderInfoLayer);

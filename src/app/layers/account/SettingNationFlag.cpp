/*
 * Lists every row of the flag table as a cell with picture, id and name. A tap on a cell asks for
 * confirmation, and only then is the country sent to the server; nothing is changed locally here.
 */
#include "gen/protocol/session.h"
#include "gen/tables/nation_flags.h"
#include "gen/Texts.h"
#include "src/app/layers/account/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Lists.h"
#include "src/app/util/Navigation.h"

/// All flags, four a row.
class SettingNationFlag : public BasicLayer {
public:
  SettingNationFlag() {
    initUI("res/ui/Layer/main_commander_setting_flag.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    // The cells are filled by index, so the rows are gathered as pointers in table order.
    for (auto& flag : tables::nation_flags) _flags.push_back(&flag);
    utils::setCells(ui<List>("Panel_flag/ScrollView"), {"Panel_flag", "Panel_flag_0", "Panel_flag_1", "Panel_flag_2"},
                    _flags.size(), [this](Widget& cell, size_t index) { show(cell, *_flags[index]); });
  }

private:
  void show(Widget& cell, const tables::nation_flagsRow& flag) {
    ui<Image>(cell, "Image_flag").setFrame(flag.res + ".png");
    ui<Text>(cell, "Text_title").setText(flag.id);
    ui<Text>(cell, "Text_country").setText(flag.name);
    // The reference leads to the table's row, not to the cell, so it still means the same flag if
    // the cell is filled anew.
    onRelease(cell, [this, &flag] {
      utils::createView<MessageBoxView>(texts::changeNationFlag(), own([&flag] {
                                          networkManager->send2Socket(CSSetCountryReq{.country = flag.id});
                                        }));
    });
  }

  std::vector<const tables::nation_flagsRow*> _flags;
};
OPENS(SettingNationFlag);

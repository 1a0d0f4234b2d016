#include "gen/protocol/session.h"
#include "gen/tables/nation_flags.h"
#include "gen/Texts.h"
#include "src/app/layers/account/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Navigation.h"

/// All flags, four a row.
class SettingNationFlag : public BasicLayer {
public:
  SettingNationFlag() {
    initUI("res/ui/Layer/main_commander_setting_flag.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    for (auto& flag : tables::nation_flags) _flags.push_back(&flag);
    ui<List>("Panel_flag/ScrollView")
        .setRows((_flags.size() + columns.size() - 1) / columns.size(), [this](Widget& row, size_t index) {
          for (size_t i = 0; i < columns.size(); i++) show(ui(row, columns[i]), index * columns.size() + i);
        });
  }

private:
  void show(Widget& cell, size_t index) {
    cell.visible = index < _flags.size();
    if (!cell.visible) return;
    auto& flag = *_flags[index];
    ui<Image>(cell, "Image_flag").setFrame(flag.res + ".png");
    ui<Text>(cell, "Text_title").setText(flag.id);
    ui<Text>(cell, "Text_country").setText(flag.name);
    onRelease(cell, [this, &flag] {
      utils::createView<MessageBoxView>(texts::changeNationFlag(), own([&flag] {
                                          networkManager->send2Socket(CSSetCountryReq{.country = flag.id});
                                        }));
    });
  }

  static constexpr std::array columns{"Panel_flag", "Panel_flag_0", "Panel_flag_1", "Panel_flag_2"};
  std::vector<const tables::nation_flagsRow*> _flags;
};
OPENS(SettingNationFlag);

/*
 * Builds a popup of instructions in its constructor: the type it is given picks the layout, the
 * title and the body text, and a release on the root panel closes it.
 */
#include "common/Texts.h"
#include "gen/ProtocolConst.h"
#include "gen/Texts.h"
#include "src/app/config/mapConfig.h"
#include "src/app/layers/common/Dialog.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/util/Labels.h"

/// How a fleet gathers at a kind of resource point.
class ResInstrictLayer : public DialogLayer {
public:
  explicit ResInstrictLayer(int type) {
    bool wormhole = type == wormholeType;
    initUI(wormhole ? "ui/Layer/worldmap_relic_info.xml" : "ui/Layer/worldmap_res_instruction.xml");
    auto& panel = ui("Panel_instruction/Panel_info");
    if (!wormhole) {
      // The text key ends in the type's own number, except that GAME_RESOURCE_TYPE_ANTIMASTER
      // reads ResTextArray5 whatever its number is.
      auto kind = getText("ResTextArray" + std::to_string(type == GAME_RESOURCE_TYPE_ANTIMASTER ? 5 : type));
      ui<Text>(panel, "Image_top/Text_title")
          .setText(utils::capitals(texts::fill(mapConfig::Res_instruction_title, {kind})));
    }
    say(panel, ui<Text>(panel, "Text_info"),
        type == GAME_RESOURCE_TYPE_RMB ? std::string(mapConfig::Res_credit_instruction)
                                       : std::string(mapConfig::Res_normal_instruction));
    onRelease("Panel_instruction", [this] { close(); });
  }
};
OPENS(ResInstrictLayer);

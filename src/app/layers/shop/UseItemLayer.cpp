/*
 * Lets the player pick a count from 1 up to what is owned, with prices::mostAtOnce as the ceiling,
 * and hands it to itemMgr before closing. The constructor does all the setting up and reads the
 * owned number once, so the range does not follow later changes.
 */
#include "common/Prices.h"
#include "gen/Texts.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/util/Cells.h"
#include "src/app/util/CountPicker.h"
#include "src/app/util/Format.h"

/// Asks how many of an owned item to use. What it brings is told when the server has answered.
class UseItemLayer : public BasicLayer {
public:
  explicit UseItemLayer(int item) {
    initUI("res/ui/Layer/use_item.xml");
    callback = [this] { close(); };
    onRelease("Panel_use/Button_close", callback);
    auto& name = ui<Text>("Panel_use/Text_question");
    utils::fillItemWidgets(ui("Panel_use/FileNode_item/Panel_item"), item, &name);
    // Must come after fillItemWidgets(), which writes into this label: its text is read back here
    // to build the question.
    name.setText(texts::UseItemTips() + name.text() + "?");
    _count.bind({&ui<Slider>("Panel_use/Panel_count/Slider_useitem"), &ui<Edit>("Panel_use/Panel_count/TextField_num"),
                 &ui("Panel_use/Panel_count/Button_-"), &ui("Panel_use/Panel_count/Button_+")});
    int owned = itemMgr->getItemCountByID(item);
    ui("Panel_use/Panel_count").visible = owned > 1;
    ui<Text>("Panel_use/Panel_count/Text_total").setText("/" + utils::toDiamondChar(owned));
    _count.setRange(1, std::min(prices::mostAtOnce, owned));
    onRelease("Panel_use/Button_use", [this, item] {
      itemMgr->useItem(item, _count.count());
      close(true);
    });
  }

private:
  utils::CountPicker _count;
};
OPENS(UseItemLayer);

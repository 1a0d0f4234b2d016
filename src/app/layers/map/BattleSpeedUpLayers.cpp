#include <algorithm>
#include <cmath>

#include "common/Items.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/map.h"
#include "gen/tables/items_Item.h"
#include "src/app/data/BattleDataMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Rows.h"
#include "src/framework/GlobalTools.h"

/// Items for a fleet on its way. They are offered as long as it flies as it did at first; on the way to a rally until
/// the player leaves.
class MarchItems : public BasicLayer {
protected:
  struct Flight {
    bool outbound;
    double all, left;  // seconds
  };

  /// `least`: seconds that the flight must still take.
  MarchItems(const char* layout, int itemType, const MarchLine& march, double least) : _march(march), _least(least) {
    initUI(layout);
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    for (auto& item : tables::items_Item)
      if (item.item_paratype == itemType) _items.push_back(&item);
    listen(CHECK_BAG_INFO, [this] { show(); });
    setUpdate([this](float) { tick(); });
  }
  virtual std::optional<Flight> flight() const {
    auto* troop = ownFleets().troop(_march.troop ? _march.troop : ownFleets().findTrapByLineID(_march.line));
    if (!troop || (troop->nState != TROOP_STATE_MOVE && troop->nState != TROOP_STATE_BACK)) return {};
    return Flight{troop->nState == TROOP_STATE_MOVE, double(troop->nAllTime), troop->leftTime};
  }
  virtual void use(int item) = 0;

  const MarchLine _march;

private:
  const double _least;
  void onEnter() override { show(), tick(); }
  void show() {
    ui<List>("ScrollView_shop").setRows(_items.size(), [this](Widget& row, size_t index) {
      auto& item = *_items[index];
      int owned = itemMgr->getItemCountByID(item.id);
      utils::showUseOrBuy(row, item.id, owned);
      auto use = [this, id = item.id] {
        this->use(id);
        close();
      };
      onRelease(ui(row, "Button_buy"), use);
      onRelease(ui(row, "Button_use"), [use, owned] {  // when others have taken the last one, the server would sell it
        if (owned > networkManager->ordered<CSTroopSpeedToolReq>() + networkManager->ordered<CSTroopCallBackReq>())
          use();
      });
    });
  }
  void tick() {
    utils::fillCredits(ui("Panel_topbar"));
    auto now = flight();
    if (!_march.rally && (!now || now->outbound != _march.outbound || now->left <= _least)) return close();
    if (!now) return;
    double left = std::max(0., now->left);
    auto& bar = ui("Panel_tips/Image_countingbar_bg");
    ui<Bar>(bar, "Image_bar").percent = float(100 * (1 - left / std::max(1., now->all)));
    ui<Text>(bar, "Text_count").setText(GetTime(_march.rally ? left : std::ceil(left)));  // as the rally's list has it
  }
  std::vector<const ItemMgr::Row*> _items;
};

/// Turns a fleet around that has not arrived yet.
class BattleRecallLayer : public MarchItems {
public:
  explicit BattleRecallLayer(const MarchLine& march)
      : MarchItems("res/ui/Layer/item_use_menu_recall.xml", items::Recall, march, 0) {}

private:
  void use(int) override { networkManager->send2Socket(CSTroopCallBackReq{.nType = 1, .nID = _march.line}); }
};
OPENS(BattleRecallLayer);

/// Lets a fleet arrive sooner, also one on its way to a rally.
class BattleSpeedUpLayer : public MarchItems {
public:
  explicit BattleSpeedUpLayer(const MarchLine& march)
      : MarchItems("res/ui/Layer/item_use_menu_speedup.xml", items::MarchSpeedUp, march, 1) {}

private:
  std::optional<Flight> flight() const override {
    if (!_march.rally) return MarchItems::flight();
    auto* rally = battleDataMgr->rally(_march.rally);
    if (!rally) return {};
    for (auto* side : {&rally->stAttk, &rally->stDef}) {
      auto unit = std::ranges::find(side->vUnit, _march.troop, &RallyIngUnit::nTpID);
      if (unit != side->vUnit.end())
        return Flight{true, double(unit->nMoveEndTime - unit->nMoveStartTime), unit->nMoveEndTime - serverNow()};
    }
    return {};
  }
  void use(int item) override {
    CSTroopSpeedToolReq request{.nLineID = _march.line, .nTpID = -1, .nRallyID = -1, .nExlID = item};
    if (_march.rally) request.nLineID = -1, request.nTpID = _march.troop, request.nRallyID = _march.rally;
    networkManager->send2Socket(request);
  }
};
OPENS(BattleSpeedUpLayer);

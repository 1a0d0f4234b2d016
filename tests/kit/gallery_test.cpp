/*
 * Puts cells, rewards, masks, shaders and item screens on a stage and takes pictures of them at
 * chosen moments. SetUp() lays the base under everything, and the tests then add their widgets to
 * the stage or open views above it. Nothing is compared here: the pictures are the result. Moving
 * things are played for a fixed time before each picture, so those times decide which moment is
 * seen.
 */
#include "tests/Gallery.h"
#include "gen/protocol/player.h"
#include "gen/tables/ship_ship.h"
#include "src/app/layers/base/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Guide.h"
#include "src/app/util/PoolManager.h"
#include "src/app/util/ShaderMgr.h"

class Kit : public Gallery {
protected:
  void SetUp() override {
    Gallery::SetUp();
    // A skip in the base class only ends that SetUp(), not this one, so it has to be asked for
    // before the base is built.
    if (IsSkipped()) return;
    utils::screens().createLayer(utils::makeScreen<MainCityLayer>());
    play(1);
  }
};

TEST_F(Kit, cells) {
  auto& page = stage().add(std::make_shared<Panel>(), 300);
  page.setFrame("ui_page.png");
  page.pos = display::centre;
  page.resize(display::size);
  // Loads a layout, hangs it on the page and returns it for filling; the page keeps it alive.
  auto put = [&](const std::string& file, Vec2 at) -> Widget& {
    auto& cell = page.add(loadLayout(file));
    cell.pos = at;
    return cell;
  };
  // fillTopBar() is given the page and not the bar, so the bar has to be there under this name
  // first.
  put("res/ui/Node/property_bar.xml", {320, 1000}).name = "Panel_property_bar";
  utils::fillTopBar(page);
  float x = 60;
  for (int item : {11101, 11506, 14001, 11301, 0, 100}) {
    auto& cell = put("res/ui/Node/item.xml", {x, 900});
    utils::fillItemWidgets(*cell.child("Panel_item"), item);
    utils::find<Text>(cell, "Panel_item/item_num").setText("250");
    x += 100;
  }
  x = 80;
  for (int item : {11101, 11506, 14001, 3})
    utils::doItemIconWidget(put("res/ui/Node/item_named.xml", {std::exchange(x, x + 150), 750}), item, 1234567);
  x = 90;
  int count = 7;
  for (auto& ship : tables::ship_ship) {
    // Gives numbers of different lengths: 161, 3703, 85169 and 1958887. After the fourth ship x is
    // 690, and the loop ends.
    utils::doShipUI(put("res/ui/Node/ship.xml", {x, 580}), ship, count *= 23);
    if ((x += 150) > 600) break;
  }
  play(.1f);
  shot("cells");
}

TEST_F(Kit, award) {
  utils::createView<AwardView>(1200, 400, 1000, 12, 5150);
  // The comma puts both calls into the loop: pictures after .4, .8 and 1.2 s of the same run.
  for (auto* name : {"award1", "award2", "award3"}) play(.4f), shot(name);
  utils::clearViews();
  utils::createView<AwardView>(0, 0, 0, 0, 12345678);
  play(1);
  shot("award4");
}

TEST_F(Kit, questRewards) {
  utils::createView<TaskResult>(std::vector<itemData>{{1, 50000}, {2, 50000}, {102, 300}, {11101, 3}, {14001, 1}});
  // Six pictures, from .4 to 2.4 s.
  for (int i = 1; i < 7; i++) play(.4f), shot("quest" + std::to_string(i));
}

TEST_F(Kit, flyingResources) {
  stage().add(utils::makeScreen<ItemAnimationView>(Vec2{320, 300}, 1, 25), 300);
  play(1);
  shot("fly1");
  play(.8f);
  shot("fly2");
}

TEST_F(Kit, rewardBox) {
  std::vector<itemData> items{{11101, 3}, {14001, 1}, {100, 12345678}, {11506, 20}, {11301, 5}, {1, 50000}};
  utils::createView<RewardBoxLayer>(items);
  play(.9f);
  shot("box1");
  utils::clearViews();
  utils::createView<RewardBoxLayer>(items, Callback<>([] {}), [] { return false; });
  play(.5f);
  shot("box2");
}

TEST_F(Kit, claimedItem) {
  utils::createView<GetRewardAnimationLayer>(std::make_shared<Sprite>("item_icon_energy6.png"), Vec2{100, 300});
  play(.6f);
  shot("claim1");
  play(1.3f);
  shot("claim2");
}

TEST_F(Kit, masks) {
  auto& step = stage().make<Node>(0);
  auto& mark = step.make<Widget>(0);
  // The place to be left open is given by a child of this name, so it is set up before the call.
  mark.name = "Image_mask";
  mark.pos = {561, 183};
  mark.size = {170, 90};
  utils::showMaskSprite(&step);
  play(.1f);
  shot("mask");
}

TEST_F(Kit, shaders) {
  stage().make<ColorLayer>(300, Color{20, 30, 60}, display::size);
  auto sprite = [&](float y, std::shared_ptr<ShaderState> shader) {
    auto& building = poolManager->getFromContainer<Sprite>(stage(), "building_6_1.png", 300);
    building.pos = {320, y};
    building.shader = shader;
  };
  // The same building three times; the one without a shader is there to compare the others with.
  sprite(950, nullptr);
  sprite(700, shaderMgr->getShaderGL(ShaderMgr::move_city));
  shaderMgr->getShaderGL(ShaderMgr::move_city)->set("SpriteOpacity", 1);
  auto tint = shaderMgr->getShaderGL(ShaderMgr::rgba_actor);
  ShaderMgr::tint(*tint, 5, 5, 5);
  sprite(450, tint);
  play(.1f);
  shot("shaders");
}

TEST_F(Kit, items) {
  utils::pushLayer<ResStationLayer>();
  play(.3f);
  shot("station");
  utils::createView1<UseItemLayer>(11105);
  play(.3f);
  shot("use");
  utils::clearViews();
  utils::createView<UseSuccessLayer>(std::vector<itemData>{{1, 50000}, {14001, 12345678}});
  play(.3f);
  shot("received");
}

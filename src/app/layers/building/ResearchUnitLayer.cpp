/*
 * Shows one group of technologies as a tree and opens the dialog that fits the state of the one
 * tapped. The constructor picks the layout and draws the lines once. show() then fills the names,
 * levels and locks, and showWork() runs on each update to mark the technology under research and
 * tell its time. _running remembers which one is marked, so the glow is restarted only when that
 * changes.
 */
#include <numbers>

#include "engine/scene/Director.h"
#include "src/app/data/Research.h"
#include "src/app/layers/building/ResearchLayer.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/util/Labels.h"
#include "src/framework/GlobalTools.h"

/// The technologies of one group, each joined to those that it needs.
class ResearchUnitLayer : public ResearchLayer {
public:
  explicit ResearchUnitLayer(int group) : _group(group) {
    initUI(group == 2   ? "res/ui/Layer/city_build_tech_1_basedevelop.xml"
           : group == 3 ? "res/ui/Layer/city_build_tech_1_military.xml"
           : group == 6 ? "res/ui/Layer/city_build_tech_1_basedef.xml"
                        : "res/ui/Layer/city_build_tech_1_res.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    auto& shown = ownResearch().groupTable[group];
    if (shown.groupdata) ui<Text>("Panel_topbar/Text_title").setText(utils::capitals(shown.groupdata->Name));
    for (auto& unit : shown.unitArray) {
      for (int former : unit.formerArray)
        if (auto* known = unitOf(former)) join(node(unit), node(*known));
      onRelease(ui(node(unit), "Panel_tech1"), [this, id = unit.row->id] { open(id); });
    }
    listen(CHANGE_TECH_STATE, [this](const TechnologyChange& change) { celebrate(change); });
    follow(*this, [this] { show(); });
    setUpdate([this](float) { showWork(); });
  }

private:
  void onEnter() override { show(); }
  Widget& tree() { return ui("Panel_tech_tree/ScrollView_res/Panel_group"); }
  Widget& node(const TechUnit& unit) { return ui(tree(), unit.row->Display_node); }

  // Stretches one picture from node to node. For a way of 300 across and 400 up the length is 500,
  // so the scale is 500 / 272, about 1.84, and the rotation about -53 degrees. The minus is there
  // because atan2 and rotation count in opposite directions.
  void join(const Node& from, const Node& to) {
    constexpr float length = 272;  // of the picture
    Vec2 way = to.pos - from.pos;
    auto& line = tree().make<Image>(-1);
    line.setFrame("science_bjx03.png");
    // The line turns and stretches about its left end, which stays on the first node.
    line.anchor = {0, .5f};
    line.pos = from.pos;
    line.rotation = -std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;
    line.scale.x = std::hypot(way.x, way.y) / length;
  }

  void show() {
    for (auto& unit : ownResearch().groupTable[_group].unitArray) {
      auto& panel = ui(node(unit), "Panel_tech1");
      ui<Text>(panel, "Panel_title/Text_title").setText(unit.row->Name);
      ui<Text>(panel, "Panel_title/Text_persent_0")
          .setText(std::to_string(unit.nowLevel) + "/" + std::to_string(unit.row->MaxLevel));
      ui<Image>(panel, "Image_icon").setFrame(unit.row->icon + ".png");
      ui(panel, "Image_icon").visible = !unit.locked();
      ui(panel, "Image_lock").visible = unit.locked();
    }
    showWork();
  }

  /// The one under research glows and tells its time.
  void showWork() {
    auto* unit = running();
    // showRunning() starts the glow afresh, so calling it on each update would never let the fade
    // get anywhere. _running begins at -1, which differs from 0, so the first call sets the panels
    // even when nothing is under research.
    if (int id = unit ? unit->row->id : 0; id != _running) {
      _running = id;
      for (auto& other : ownResearch().groupTable[_group].unitArray)
        showRunning(ui(node(other), "Panel_tech1"), other.row->id == id);
    }
    // The Academy may be busy with another group, whose node is not in this tree: technology 305
    // is passed over on the page of group 2.
    if (!unit || unit->row->id / 100 != _group) return;
    auto* research = work();
    ui<Text>(node(*unit), "Panel_tech1/Image_cdbg/Text_cd").setText(GetTime(research ? research->nLeftTime : 0));
  }
  void showRunning(Widget& panel, bool runs) {
    for (auto* part : {"Image_bglight", "Image_researchingbg", "Image_cdbg"}) ui(panel, part).visible = runs;
    auto& glow = ui(panel, "Image_bglight");
    glow.stopActions();
    // A fade that is stopped halfway leaves the opacity where it was, so it is put back to full.
    glow.opacity = 255;
    using namespace uiConfig;
    if (runs)
      glow.run(forever(seq({ease(Ease::circOut, fadeTo(techChoiceEffectFadeIn, techChoiceEffectFadeOutOpacity)),
                            ease(Ease::circIn, fadeTo(techChoiceEffectFadeOut, 255))})));
  }

  void open(int id) {
    constexpr float scrolls = 10;  // points that a finger has gone up or down
    // The tree scrolls, and a release at the end of a drag is no tap: a finger that went from 200
    // to 212 has moved 12 points and opens nothing.
    if (auto* tap = director->handled(); tap && std::abs(tap->at.y - tap->start.y) >= scrolls) return;
    auto *unit = unitOf(id), *now = running();
    if (!unit) return;
    // The one under research comes first. Its level has not risen yet, so the last branch would
    // otherwise offer to start it.
    if (now && now->row->id == id) utils::createView<ResearchDataLayerUping>(id);
    else if (unit->nowLevel >= unit->row->MaxLevel) utils::createView<ResearchDataLayerMax>(id);
    else utils::createView<ResearchDataLayer>(id);
  }

  const int _group;
  int _running = -1;  // the technology that is shown so, 0: none
};
OPENS(ResearchUnitLayer);

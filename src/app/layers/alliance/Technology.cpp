/*
 * Answers what an alliance's technologies have reached and what they still need, from the table of
 * levels and the state held by unionMgr. nextLevel() is the base: a null from it means there is no
 * further level, and both isReady() and showStars() build on that.
 */
#include "src/app/layers/alliance/Technology.h"

#include "gen/tables/alliance_technology_group.h"
#include "src/app/config/uiConfig.h"
#include "src/app/util/Effects.h"
#include "src/framework/Widgets.h"

namespace alliance {

const tables::alliance_technology_dataRow* nextLevel(const Technology& technology) {
  // Level rows are keyed by technology and level: technology 3 at level 4 looks for 3 * 100 + 4 +
  // 1 = 305.
  return tables::alliance_technology_data.find(technology.row->id * 100 + technology.netdata.nLevel + 1);
}

bool isReady(const Technology& technology) {
  auto* next = nextLevel(technology);
  return next && technology.netdata.nCurGongxian >= next->Points && technology.netdata.nStar >= technology.row->Star;
}

bool isStudied(const Technology& technology) { return unionMgr->_ganginfo.nTechLeveupDataID == technology.row->id; }

int allLevels() {
  int all = 0;
  for (auto& [id, technology] : unionMgr->_stTechInfo) all += technology.netdata.nLevel;
  return all;
}

// Groups open by the sum of all levels, not by one technology; an unknown group stays closed.
bool isOpen(int group) {
  auto* row = tables::alliance_technology_group.find(group);
  return row && allLevels() >= row->Unlock;
}

void showStars(Widget& panel, const Technology& technology) {
  auto& first = utils::find(panel, "Panel_singlestar");
  // Adds only the missing stars: with 1 present and 5 needed it clones 4, and a second call adds
  // none. Each child of the panel has to be a star, as both loops rely on it.
  for (int i = int(panel.children().size()); i < technology.row->Star; i++)
    panel.add(first.clone()).pos.x = first.pos.x + starStep * float(i);
  auto* next = nextLevel(technology);
  bool mastered = !next, fills = next && technology.netdata.nCurGongxian < next->Points;
  int filled = mastered ? technology.row->Star : technology.netdata.nStar;
  for (int i = 1; auto& star : panel.children()) {
    auto& image = utils::find<Image>(*star, "Image_star");
    image.setFrame(i <= filled ? "ic_star.png" : "ic_star_off.png");
    // The last filled star blinks while points are lacking for the next level; with none filled,
    // none blinks.
    bool blinks = fills && i == filled;
    if (blinks && !image.running(0)) utils::pulse(image, uiConfig::itemRmbShop);
    if (!blinks) {
      image.stopActions();
      // A pulse may be stopped halfway, so full opacity is restored.
      image.opacity = 255;
    }
    i++;
  }
}

}  // namespace alliance

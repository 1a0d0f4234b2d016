/*
 * Lays out a table of rights against ranks, once and for all in the constructor: each row of
 * alliance_rank_rights_rights_display becomes a clone of the pattern line, with a title and a mark
 * for each rank that has the right.
 */
#include "gen/tables/alliance_rank_rights_rights_display.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/framework/Widgets.h"

/// Which rank may do what.
class UnionMemberRankInfoLayer : public BasicLayer {
public:
  UnionMemberRankInfoLayer() {
    initUI("res/ui/Layer/alliance_member_rankinfo.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    using Right = tables::alliance_rank_rights_rights_displayRow;
    auto& list = ui<Scroll>("Panel_details/ScrollView");
    auto pattern = utils::takeOut(ui(list, "Panel_build_info"));
    for (auto& right : tables::alliance_rank_rights_rights_display) {
      auto& line = list.inner().add(pattern->clone());
      ui<Text>(line, "Text_title").setText(right.rights);
      // Pairs each mark with a pointer to its column. A mark shows only where the column is
      // exactly 1, so a right with 0, 0, 0, 1, 1 in r1 to r5 shows Image_4 and Image_5.
      for (auto& [mark, rank] : {std::pair{"Image_1", &Right::r1},
                                 {"Image_2", &Right::r2},
                                 {"Image_3", &Right::r3},
                                 {"Image_4", &Right::r4},
                                 {"Image_5", &Right::r5}})
        ui(line, mark).visible = right.*rank == 1;
    }
    list.stack(2);
  }
};
OPENS(UnionMemberRankInfoLayer);

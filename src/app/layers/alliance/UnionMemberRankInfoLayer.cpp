#include "gen/tables/alliance_rank_rights_rights_display.h"
#include "src/app/layers/alliance/Screens.h"

/// Which rank may do what.
class UnionMemberRankInfoLayer : public BasicLayer {
public:
  UnionMemberRankInfoLayer() {
    initUI("res/ui/Layer/alliance_member_rankinfo.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    using Right = tables::alliance_rank_rights_rights_displayRow;
    std::vector<const Right*> rights;
    for (auto& row : tables::alliance_rank_rights_rights_display) rights.push_back(&row);
    ui<List>("Panel_details/ScrollView").setRows(rights.size(), [this, rights](Widget& line, size_t index) {
      auto& right = *rights[index];
      ui<Text>(line, "Text_title").setText(right.rights);
      for (auto& [mark, rank] : {std::pair{"Image_1", &Right::r1},
                                 {"Image_2", &Right::r2},
                                 {"Image_3", &Right::r3},
                                 {"Image_4", &Right::r4},
                                 {"Image_5", &Right::r5}})
        ui(line, mark).visible = right.*rank == 1;
    });
  }
};
OPENS(UnionMemberRankInfoLayer);

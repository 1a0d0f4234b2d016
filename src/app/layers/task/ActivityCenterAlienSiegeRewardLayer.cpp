/*
 * Lists the siege's rewards on three tabs that share one list of mixed rows. choose() turns a tab
 * into _rows, a flat series of descriptions; the list then takes each height from the row's kind
 * and lets show() fill the widget. Event and damage are copies from the moment of opening, and
 * nothing is asked of the server here, so only the countdown moves by itself.
 */
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/activity_Alien_Defense.h"
#include "gen/tables/reward_reward.h"
#include "gen/Texts.h"
#include "src/app/layers/task/Screens.h"
#include "src/app/layers/task/Siege.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Navigation.h"

/// What the siege pays: for damage, and to the first ten of the alliances and of the commanders.
class ActivityCenterAlienSiegeRewardLayer : public BasicLayer {
public:
  ActivityCenterAlienSiegeRewardLayer(const GActivtyItem& event, const SCAliensInvadeInfoResp& siege)
      : _event(event), _siege(siege) {
    initUI("res/ui/Layer/activitycenter_alien_siege_defense_viewrewards.xml");
    for (auto* way : {"Button_close", "Panel_bg"}) onRelease(way, [this] { close(); });
    onRelease("Panel_title/Button_info", [] { utils::createView1<ActivityRewardHelpInfoLayer>(); });
    for (auto& [tab, button] : tabs) onRelease(ui(ui("Panel_lable"), button), [this, tab] { choose(tab); });
    every(1, [this] { showTime(); });
    choose(Damage);
  }

private:
  enum Tab { Damage, Alliances, Commanders };
  static constexpr std::pair<Tab, const char*> tabs[] = {{Damage, "Button_Alliance_damagereward"},
                                                         {Alliances, "Button_Alliance_damageranking"},
                                                         {Commanders, "Button_individual_damageranking"}};
  // The kind tells which other fields count: title for Rank, item and count for Reward, tier for
  // Condition. Mine and Views use none of them. The tier points into the table and is not owned.
  struct Row {
    enum Kind { Mine, Condition, Rank, Reward, Views } kind;
    std::string title = "";
    int item = 0, count = 0;
    const tables::activity_Alien_DefenseRow* tier = nullptr;
  };
  // Indexed by Row::Kind, so the order must match the enum: Reward is 3, and panels[3] is
  // Panel_reward with a height of 68.
  static constexpr std::pair<const char*, float> panels[] = {
      {"Panel_mine", 88}, {"Panel_condition", 128}, {"Panel_rank", 48}, {"Panel_reward", 68}, {"Panel_views", 68}};

  void onEnter() override { showTime(); }
  void showTime() {
    ui<Text>("Image_bgpic/Image_timebg/Text_time").setText(siege::timeLeft(_event, texts::BeginInTips()));
  }

  void choose(Tab chosen) {
    for (auto& [tab, button] : tabs)
      ui<Button>(ui("Panel_lable"), button)
          .setFrame(tab == chosen ? "Allianceactivites_an01b.png" : "Allianceactivites_an01a.png");
    _rows = {{.kind = Row::Mine}};
    if (chosen == Damage) {
      for (auto& tier : tables::activity_Alien_Defense) {
        _rows.push_back({.kind = Row::Condition, .tier = &tier});
        // Reward numbers are a base plus the level or rank: level 3 is 811003, and rank 7 is
        // 812007 for alliances and 813007 for commanders.
        addReward(811000 + tier.rewardlevel);
      }
    } else {
      bool alliances = chosen == Alliances;
      for (int rank = 1; rank <= 10; rank++) {
        auto title = alliances ? texts::ActMyAllianceDamageRank() : texts::ActMyDamageRank();
        _rows.push_back({.kind = Row::Rank, .title = title + std::to_string(rank)});
        addReward((alliances ? 812000 : 813000) + rank);
      }
      _rows.push_back({.kind = Row::Views});
    }
    auto& list = ui<List>("ScrollView_alliancedamagereward");
    // Both callbacks read _rows when they are called, not now. The rows must be complete before
    // this, and whoever changes them later has to call setRows() again.
    list.setRows(
        _rows.size(), [this](Widget& row, size_t i) { show(row, _rows[i]); },
        [this](size_t i) { return panels[_rows[i].kind].second; });
    list.scrollTo({0, 0});
  }
  void addReward(int id) {
    auto* reward = tables::reward_reward.find(id);
    // An unknown reward adds no rows, and the pointer is tested before its lists are read. If the
    // lists differ in length, the shorter one decides: 3 items with 2 counts give 2 rows.
    for (size_t i = 0; reward && i < std::min(reward->dis.size(), reward->num.size()); i++)
      _rows.push_back({.kind = Row::Reward, .item = reward->dis[i], .count = reward->num[i]});
  }

  void show(Widget& row, const Row& what) {
    // A row widget holds the panels of every kind. Each one is switched on or off here, so the
    // result does not depend on what the widget showed before.
    for (size_t kind = 0; kind < std::size(panels); kind++) ui(row, panels[kind].first).visible = kind == what.kind;
    auto& panel = ui(row, panels[what.kind].first);
    switch (what.kind) {
      case Row::Mine: return showMine(panel);
      case Row::Condition: return showTier(panel, *what.tier);
      case Row::Rank: return ui<Text>(panel, "Text_title").setText(utils::capitals(what.title));
      case Row::Reward: return showReward(panel, what.item, what.count);
      case Row::Views: return bindViews(panel);
    }
  }
  void showMine(Widget& panel) {
    ui<Text>(panel, "Text_damage").setText(texts::ActMyDamage() + utils::toDiamondChar(_siege.nPlayerDmg));
    ui<Text>(panel, "Text_alliancedamage")
        .setText(texts::ActMyAllianceDamage() + utils::toDiamondChar(_siege.nGangDmg));
  }
  void showReward(Widget& panel, int item, int count) {
    utils::fillItemWidgets(ui(panel, "FileNode_item/Panel_item"), item, &ui<Text>(panel, "Text_name"));
    ui<Text>(panel, "Text_num").setText("X " + utils::toDiamondChar(count));
  }
  // These buttons open no other screen: they switch the tab of this one, just as those at the top
  // do.
  void bindViews(Widget& panel) {
    for (auto [tab, button] : {std::pair{Damage, "Button_viewall"},
                               {Alliances, "Button_viewallianceranking"},
                               {Commanders, "Button_viewindividualranking"}})
      onRelease(ui(panel, button), [this, tab = tab] { choose(tab); });
  }
  void showTier(Widget& panel, const tables::activity_Alien_DefenseRow& tier) {
    ui<Text>(panel, "Text_title")
        .setText(utils::capitals(texts::ActMyAllianceDamageLv()) + std::to_string(tier.rewardlevel));
    // Both needs are worked out before they are combined. Joined directly with &&, a missed first
    // one would leave the second line unfilled.
    bool mine =
        showNeed(ui(panel, "Panel_commander"), texts::ActMyDamageReq(), tier.commandordamage, _siege.nPlayerDmg);
    bool all =
        showNeed(ui(panel, "Panel_alliance"), texts::ActMyAllianceDamageReq(), tier.alliancedamage, _siege.nGangDmg);
    ui(panel, "Text_archieve").visible = mine && all;
    ui(panel, "Text_unarchieve").visible = !(mine && all);
  }
  bool showNeed(Widget& line, const std::string& caption, int needed, int reached) {
    // Reaching the number exactly is enough: 5000 of 5000 is met.
    bool met = reached >= needed;
    auto& text = ui<Text>(line, "Text_need");
    text.setText(caption + utils::toDiamondChar(needed));
    text.setColor(met ? Color{0, 255, 0} : themeText("body").color);
    ui(line, "Image_ok").visible = met;
    ui(line, "Image_notok").visible = !met;
    return met;
  }

  const GActivtyItem _event;
  const SCAliensInvadeInfoResp _siege;
  std::vector<Row> _rows;
};
OPENS(ActivityCenterAlienSiegeRewardLayer);

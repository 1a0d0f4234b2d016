/*
 * Checks how tables and texts are read, and how the checker finds faults in packaged data, layouts
 * and code. The fixture puts a temporary directory in front of the packaged files, so a test can
 * download() a table and see it used, refused or completed from the package. Tables are read when
 * first used and then kept, so a test that replaces one already read calls tables::unload().
 * Warnings from the log are collected for tests that expect a refusal. The last tests turn the
 * temporary directory into the package itself.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/core/Core.h"
#include "engine/core/Files.h"
#include "engine/draw/Bidi.h"
#include "gen/Tables.h"
#include "gen/texts/login.h"
#include "src/app/check/Check.h"

/// The packaged tables, and a directory into which an update may have put others.
class Tables : public testing::Test {
protected:
  // The order matters: leftovers go first, then the roots are set, and at last the tables kept
  // from an earlier test are dropped, so that the next use reads from here.
  void SetUp() override {
    logSink = [this](bool warning, const std::string& line) {
      if (warning) warnings += line + "\n";
    };
    std::filesystem::remove_all(downloads);
    files().setRoots(downloads, ".");
    tables::unload();
  }
  void TearDown() override {
    std::filesystem::remove_all(downloads);
    tables::unload();
    // The sink refers to this fixture and must not outlive it.
    logSink = nullptr;
  }
  // Only writes the file. A table that has been read already stays as it is until
  // tables::unload(). A failed ASSERT leaves this helper, not the test that called it.
  void download(const std::string& table, const std::string& text) {
    ASSERT_TRUE(writeFile(downloads / "bin" / (table + ".csv"), text));
    files().purge();
  }
  // The process id keeps tests that run at the same time out of each other's directories.
  const std::filesystem::path downloads =
      std::filesystem::temp_directory_path() / ("tables-" + std::to_string(getpid()));
  std::string warnings;
};

TEST_F(Tables, findsRowsByKeyAndKeepsTheOrderOfTheFile) {
  // Row 7 stands before row 3, so a table sorted by key would begin with 3.
  download("alliance_store_Store", "id:int,store_item_id:int,store_item_price:int\n7,12,1\n3,13,2\n");
  EXPECT_EQ(tables::alliance_store_Store.find(3)->store_item_id, 13);
  EXPECT_EQ(tables::alliance_store_Store.find(4), nullptr);
  EXPECT_EQ(tables::alliance_store_Store.begin()->id, 7);
}

TEST_F(Tables, columnsOfADownloadedTableAreFoundByName) {
  // The columns come in another order, behind a byte order mark and with Windows line ends. A cell
  // in quotes may hold commas, and a doubled quote in it stands for one.
  download("para_client_client",
           "\xEF\xBB\xBFVector:ints,New:text,String:key,Value:int,id:int\r\n"
           "\"3,-150\",\"a \"\"b\"\", c\",7.0,-1,14\r\n");
  auto* row = tables::para_client_client.find(14);
  ASSERT_TRUE(row) << warnings;
  EXPECT_EQ(row->Vector, (std::vector{3, -150}));
  EXPECT_EQ(row->String, "Reinforcements");  // a column of the kind `key` holds keys of the table of texts
  // Looks a column up by its name at run time. A name that the table lacks gives a null pointer.
  EXPECT_EQ(*tables::getCellValue<int>(row, "Value"), -1);
  EXPECT_EQ(tables::getCellValue<int>(row, "Worth"), nullptr);
}

TEST_F(Tables, aFaultyDownloadIsRefusedAndTheLogSaysWhere) {
  const std::string head = "id:int,store_item_id:int,store_item_price:int\n";
  for (auto& [text, where] : std::map<std::string, std::string>{
           {"id:int,store_item_id:int\n1,2\n", ":1:1: there is no column store_item_price"},
           {head + "1,2,3\n2,3\n", ":3:3: the row has 2 cells"},
           {head + "1,2,3\n2,\"x\ny\",3\n", ":3:3: store_item_id is \"x\ny\", not a whole number"},
           {head + "1,2,99999999999\n", ":2:5: store_item_price"},
           {head + "1,,3\n", ":2:3: store_item_id"},
           {head + "1,2,3\n1,5,6\n", ":3:1: there is a row 1 already"},
       }) {
    download("alliance_store_Store", text);
    tables::unload();
    // The table is read only by size() below, so what is collected from here on belongs to this
    // case.
    warnings.clear();
    EXPECT_EQ(tables::alliance_store_Store.size(), 19u) << text;  // the packaged one is read instead
    EXPECT_NE(warnings.find("alliance_store_Store.csv" + where), std::string::npos) << warnings;
  }
}

TEST_F(Tables, textsTakeWhatTheirPlaceholdersAskFor) {
  // A percent sign that begins no placeholder stays as it is, as in "50% of" and in the sign right
  // after %d.
  EXPECT_EQ(texts::fill("%s +%d%, 50% of %02d:%02d and %.2f%", {"Wall", 7, 3, 12, 0.5}),
            "Wall +7%, 50% of 03:12 and 0.50%");
  EXPECT_EQ(texts::fill("%s and %s", {"%d"}), "%d and ");  // a value is never a format, and a missing one is nothing
  // Numbered placeholders may take the values in any order, and the apostrophe groups the
  // thousands.
  EXPECT_EQ(texts::fill("%2$s has %1$'d", {12345, "Nova"}), "Nova has 12,345");
  // The first strong letter usually decides the direction of a line, and here it belongs to a
  // Hebrew name. Level 0 means that the line still runs from left to right.
  EXPECT_EQ(levels(texts::fill("%s has joined", {"שלום"})).line, 0) << "a name turns no sentence around";
  EXPECT_EQ(getText("7.0"), "Reinforcements");
  EXPECT_EQ(getText("no such text"), "");
}

TEST_F(Tables, textsHaveAFormForOneAndAFormForMore) {
  const std::string text = "{A ship|%'d ships} of %s {is|are} {here|there}, and %d {wave|waves} {are} | left";
  // A group follows the number it holds or the last one before it: {is|are} goes by the 1 although
  // %s stands between. "A ship" shows no number but uses it up, so %s still gets the name. Braces
  // without a bar and a bar outside braces are plain text.
  EXPECT_EQ(texts::fill(text, {1, "Nova", 2}), "A ship of Nova is here, and 2 waves {are} | left");
  EXPECT_EQ(texts::fill(text, {1000, "Nova", 1}), "1,000 ships of Nova are there, and 1 wave {are} | left");
  EXPECT_EQ(texts::placeholders(text), "%'d%s%d");
  // Numbered placeholders are listed by their number, not by where they stand: 1 is %'d, 2 is %s
  // and 3 is %d.
  EXPECT_EQ(texts::placeholders("%2$s: {%1$'d}, %3$d"), "%'d%s%d");
}

TEST_F(Tables, whatADownloadedTableOfTextsLacksIsReadFromThePackage) {
  download("texts_login", "id:text,Txt:text\nsaidOnceOrLater,Hello\n");
  EXPECT_EQ(texts::login::downloading(3, 4), "Downloading 3kb/4kb");
  // This text asks for three numbers and gets two, so the last stays empty and a space ends the
  // line.
  download("texts_login", "id:text,Txt:text\ndownloading,At %d: %d %d\n");
  tables::unload();
  EXPECT_EQ(texts::login::downloading(3, 4), "At 3: 4 ");
}

TEST_F(Tables, levelsTellWhatOpensNext) {
  // Looks only above the given level: level 0 finds the first ship, level 1 already the one after
  // it, and level 30 nothing more.
  EXPECT_EQ(buildings::nextUnlock(8, 0)->building_para1, 90000001);
  EXPECT_EQ(buildings::nextUnlock(8, 1)->building_para1, 90000011);
  EXPECT_EQ(buildings::nextUnlock(8, 30), nullptr);
  EXPECT_EQ(buildings::unlockOf(90000011)->building_type, 8);
  EXPECT_EQ(buildings::unlockOf(90000009), nullptr);  // a turret comes with its building
}

TEST_F(Tables, thePackagedDataHoldTogether) {
  auto found = inspectData();
  // Comparing with an empty list, rather than asking whether it is empty, prints the faults when
  // there are some.
  EXPECT_EQ(found.faults, std::vector<std::string>{});
}

TEST_F(Tables, whatDanglesIsNamedWithItsPlace) {
  // Each case replaces was by is in a copy of a packaged table and expects says among the faults.
  // A table may occur only once, as a second download would overwrite the first. The fault can
  // show elsewhere: a row renamed in technology_data is reported where technology_index refers to
  // it.
  struct {
    const char *table, *was, *is, *says;
  } cases[] = {
      {"alliance_store_Store", "1,12101,", "1,12191,",
       "alliance_store_Store.csv:2:3: 12191 is no row of items_Item; did you mean 12101?"},
      {"reward_reward", "100101,\"1,2\"", "100101,\"1,77777777\"",
       "reward_reward.csv:2:8: 77777777 is no row of items_Item"},
      {"technology_data", "10401,1,", "10491,1,", "technology_index.csv:5:19: 10401 is no row of technology_data"},
      {"technology_index", "103,Space Compression I,5,1,101,", "103,Space Compression I,5,1,106,",
       "needs 103, which needs it"},
      {"building_data_building_data", "60,0,0,90000001,", "60,0,0,90000091,", "90000091 is no row of ship_ship"},
      {"items_Item", "64,310001,", "64,390001,", "390001 is no row of drop_data"},
      {"task_task", "Begin with that.,2,", "Begin with that.,6,", "is recommended, and GO leads nowhere"},
      {"dailymission_dailymission", "Defeat 5 aliens.,10,", "Defeat 5 aliens.,20,", "nobody counts what it asks for"},
      {"text_cn", "buildUpgrade_build_Info,-1", "buildUpgrade_build_Info,%d",
       "buildUpgrade_build_Info has other placeholders"},
  };
  for (auto& [table, was, is, says] : cases) {
    auto text = *readFile("res/bin/" + std::string(table) + ".csv");
    auto at = text.find(was);
    // Stops when the packaged table has changed and no longer holds this text. Otherwise nothing
    // would be damaged, and the missing fault would be hard to explain.
    ASSERT_NE(at, text.npos) << was;
    download(table, text.replace(at, std::string(was).size(), is));
  }
  // All damage is inspected in one go, so no fault may hide another.
  std::string all;
  for (auto& fault : inspectData().faults) all += fault + "\n";
  for (auto& [table, was, is, says] : cases) EXPECT_NE(all.find(says), all.npos) << says << "\n" << all;
}

TEST_F(Tables, aFrameStandsInOneSheet) {
  for (std::string sheet : {"a", "b"})
    writeFile(downloads / "res/ui/Texture" / (sheet + ".plist"),
              "<Sheet>\n<Frame name=\"own_" + sheet + ".png\"/>\n<Frame name=\"ship.png\"/>\n</Sheet>");
  // With the temporary directory as the package, only the files written here are inspected.
  files().setRoots({}, downloads);
  EXPECT_EQ(Findings().faults, std::vector<std::string>{"res/ui/Texture/b.plist:3:1: ship.png stands in "
                                                        "res/ui/Texture/a.plist too, and one of them is never shown"});
}

TEST_F(Tables, whatTheCodeNamesMustBeInItsLayouts) {
  writeFile(downloads / "res/ui/theme.xml", "<Theme/>");
  writeFile(downloads / "res/ui/Layer/wall.xml",
            R"(<Layout><Panel name="Panel_a"><Text name="Text_b" style="body"/></Panel></Layout>)");
  writeFile(downloads / "src/app/layers/base/Wall.cpp", R"(
    // ui("Panel_comment") is none
    initUI("res/ui/Layer/wall.xml");
    ui<Text>("Panel_a/Text_b"); ui("Panel_" + name + "/x"); ui(row, "Text_b");
    ui<Text>("Panel_a/Text_c"); ui(row, "Text_d");
    ui(cell, "Panel_a/Text_b"); ui(cell, "Text_b");
    onRelease("Panel_e" + n, [this] { loadWidget("ui/Layer/wal.xml"); play("wall.wav"); });
  )");
  files().setRoots({}, downloads);
  Findings found;
  checkLayouts(found);
  const std::string code = "src/app/layers/base/Wall.cpp:";
  EXPECT_EQ(found.faults, (std::vector<std::string>{
                              "res/ui/Layer/wall.xml:1: the theme has no style body",
                              code + "7:50: res/ui/Layer/wal.xml is no layout; did you mean res/ui/Layer/wall.xml?",
                              code + "5:14: no widget Panel_a/Text_c in res/ui/Layer/wall.xml",
                              code + "7:15: no widget Panel_e in res/ui/Layer/wall.xml",
                              code + "6:42: no widget Text_b in res/ui/Layer/wall.xml",
                              code + "5:41: no widget Text_d in res/ui/Layer/wall.xml",
                          }));
  // A missing sound is no fault. It is noted under the directory of the layer that plays it.
  EXPECT_EQ(found.missing["base"], (std::set<std::string>{"wall.wav"}));
}

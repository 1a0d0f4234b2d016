/*
 * Builds particles, armatures, tile maps and sheets from small files written by the tests, and
 * lets time run through play() instead of waiting. The figures are checked by where their parts
 * stand and by the order of what they report. Broken files must leave something usable in the
 * scene and be reported once, so expected() is read after each try.
 */
#include <zlib.h>

#include "engine/draw/Canvas.h"
#include "engine/scene/Armature.h"
#include "engine/scene/TileMap.h"
#include "tests/ui/Stage.h"

TEST_F(Stage, particlesLiveAndEnd) {
  // 50 a second for 0.2 seconds makes about 10 particles, and the last of them dies near 0.2 + 0.5
  // = 0.7 seconds. So some are alive after 0.3, and none after 0.9.
  auto& burst = root->make<Particles>(
      0, file("burst.plist", R"(<Particles image="bar_back.png" max="20" seconds="0.2" rate="50" life="0.5"/>)"));
  burst.removeWhenDone = true;
  // The scene lets the node go when it is done; this hold keeps it alive for the lines after that.
  auto held = burst.hold();
  play(.3f);
  EXPECT_TRUE(burst.active());  // it emits no more, but some are alive
  play(.6f);
  EXPECT_FALSE(burst.active());
  EXPECT_FALSE(burst.parent());
  burst.restart();
  EXPECT_TRUE(burst.active());
}

static const char* ship = R"(<Armatures><Armature name="ship">
  <Part name="hull" image="btn_blue.png"/>
  <Movement name="attack" seconds="1">
    <Part name="hull"><Key at="0" pos="0 0"/><Key at="1" pos="10 0"/></Part>
    <Part name="muzzle" parent="hull" pos="0 20"/>
    <Event at="0.5" name="effect"/>
  </Movement>
  <Movement name="idle" seconds="0.5" loop="1"/>
</Armature></Armatures>)";

TEST_F(Stage, armaturesPlayAndTell) {
  auto& figure = root->make<Armature>(0, "ship", file("ship.skel.xml", ship));
  std::string heard;
  figure.onEvent = [&](const std::string& name) { heard += name + " "; };
  figure.onMovement = [&](Movement what, const std::string& movement) {
    heard += movement + std::to_string(int(what)) + " ";
    // Starts the next movement from within the report of the last one's end, which the armature
    // must bear.
    if (what == Movement::complete) figure.play("idle");
  };
  figure.setBlend(Blend::additive);
  figure.play("attack");
  figure.pause();
  // Two seconds in pause must not count. Only the half second after resume() does, which brings
  // the hull to 10 * 0.5 = 5 and the muzzle to 20 above it.
  play(2);
  figure.resume();
  play(.5f);
  EXPECT_NEAR(figure.bone("muzzle")->toWorld({}).x, 5, .01f);  // it follows the hull
  EXPECT_NEAR(figure.bone("muzzle")->toWorld({}).y, 20, .01f);
  play(1.2f);
  // The numbers are the values of Movement: 0 at the start, 1 at the end, 2 when a loop comes
  // round. After 1.7 seconds attack has ended at 1 and idle has come round once, at 1.5.
  EXPECT_EQ(heard, "attack0 effect attack1 idle0 idle2 ");
  // Idle plays by now, and the muzzle is a part of attack alone. The blend was set before any
  // movement began and must still hold.
  ASSERT_EQ(figure.bones().size(), 1u);
  EXPECT_EQ(dynamic_cast<Sprite&>(*figure.bones()[0]).blend, Blend::additive);
  EXPECT_FALSE(figure.has("die"));
  figure.onMovement = [&](Movement what, auto&) { heard = what == Movement::complete ? "over" : ""; };
  figure.play("die", 0);
  play(.6f);
  EXPECT_EQ(heard, "over");  // nobody waits for ever for what is missing
  EXPECT_EQ(expected(), "armatures: ship has no movement die\n");
}

// Packs tile numbers as a map file holds them: zlib first, then base64. compress() sets size to
// the bytes really used, so only those are written out.
static std::string packed(const std::vector<uint32_t>& tiles) {
  std::string out(compressBound(tiles.size() * 4), '\0'), text;
  uLongf size = out.size();
  compress(reinterpret_cast<Bytef*>(out.data()), &size, reinterpret_cast<const Bytef*>(tiles.data()), tiles.size() * 4);
  for (size_t i = 0; i < size; i += 3) {
    uint32_t bits = 0;
    // Three bytes become 24 bits and then four letters of 6 bits. A last group that is too short
    // is filled with zeros and written as letters, without the usual "=".
    for (size_t j = 0; j < 3; j++) bits = bits << 8 | (i + j < size ? uint8_t(out[i + j]) : 0);
    for (int j = 3; j >= 0; j--)
      text += "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/"[bits >> (6 * j) & 63];
  }
  return text;
}

TEST_F(Stage, mapsPlaceTheirTiles) {
  std::string head = R"(<map orientation="isometric" width="1000" height="1000" tilewidth="256" tileheight="128">
    <tileset firstgid="1" source="sky.tsx"/><layer name="layerMap"><data encoding="base64" compression="zlib">)";
  file("map/sky.tsx",
       R"(<tileset tilewidth="48" tileheight="36" columns="1"><image source="../bar_back.png"/></tileset>)");
  auto& map = root->make<TileMap>(
      0, file("map/star.tmx", head + packed(std::vector<uint32_t>(1000000, 1)) + "</data></layer></map>"));
  // Half a tile is 128 by 64. Tile 0, 0 is the top corner; 999 steps of the first index go 128 to
  // the right and 64 down each, to 128 * 1998 and 64 * 999.
  EXPECT_EQ(map.tilePosition(0, 0), (Vec2{128 * 999, 64 * 1998}));
  EXPECT_EQ(map.tilePosition(999, 0), (Vec2{128 * 1998, 64 * 999}));
}

TEST_F(Stage, brokenFilesAreSaidOnce) {
  struct Case {
    const char *name, *text, *warning;
  };
  for (auto& [name, text, warning] : std::vector<Case>{
           {"a.plist", "<Particles>", "particles: a.plist:1: Start-end tags mismatch\n"},
           {"b.plist", "<Particles image=\"bar_back.png\" life=\"long\"/>",
            "particles: b.plist:1: life=\"long\" should be 1 to 2 numbers\n"},
           {"a.skel.xml", "<Armatures/>", "armatures: there is no armature ship in a.skel.xml\n"},
           {"a.tmx",
            "<map orientation=\"isometric\" width=\"2\" height=\"2\" tilewidth=\"2\" tileheight=\"2\">\n<layer><data "
            "encoding=\"csv\">1,2,3</data></layer></map>",
            "map: a.tmx:2: holds 3 tiles, not 4\n"},
           {"b.tmx", "<map orientation=\"isometric\" width=\"99999\" height=\"99999\"/>",
            "map: b.tmx:1: a map of no or impossible size\n"},
           {"a.png", "no picture", "a.png can't be read: Unsupported image format\n"},
           {"a.fnt", "info face=\"x\"", "fonts: a.fnt:1: a bitmap font needs common, page and char lines\n"},
       }) {
    std::string path = file(name, text);
    // The first round must give the warning, the second, with the same file, must give none.
    for (int i = 0; i < 2; i++) {
      if (path.ends_with(".tmx")) root->make<TileMap>(0, path);
      else if (path.ends_with(".plist")) root->make<Particles>(0, path);
      else if (path.ends_with(".png")) EXPECT_GT(root->make<Sprite>(0, path).size.x, 0);
      else if (path.ends_with(".fnt")) EXPECT_GT(root->make<Label>(0, "7", TextStyle{.font = path}).size.x, 0);
      else root->make<Armature>(0, "ship", path).play("idle");
      play(.1f);
      auto said = expected();
      EXPECT_TRUE(i ? said.empty() : said.ends_with(warning)) << said;
    }
  }
}

TEST_F(Stage, brokenSheetsKeepTheirSoundFrames) {
  // out.png begins at 6 and is 4 wide, so it would reach 10 in a sheet of 8. It is dropped, and
  // in.png beside it stays.
  file("res/x/a.plist", R"(<Sheet image="../../a.png" size="8 8">
    <Frame name="in.png" box="0 0 4 4"/>
    <Frame name="out.png" box="6 0 4 4"/></Sheet>)");
  file("res/x/b.plist", "<Sheet image=\"b.png\" size=\"8 8\"/>");
  file("res/x/c.plist", "<Sheet>\n<Frame");
  file("res/x/d.plist", "<x><Sheet/></x>");
  // Empty is enough: index() asks whether the picture is there, and does not report that it cannot
  // be read.
  file("a.png", "");
  pictures::index();
  EXPECT_EQ(expected(),
            "pictures: res/x/a.plist:3: the frame lies outside of its sheet\n"
            "pictures: res/x/b.plist:1: there is no res/x/b.png\n"
            "pictures: res/x/c.plist:2: Error parsing start element tag\n"
            "pictures: res/x/d.plist:1: a sheet begins with <Sheet>\n");
  EXPECT_TRUE(pictures::has("in.png"));
  EXPECT_FALSE(pictures::has("out.png"));
  files().setRoots({}, ".");
  pictures::index();
}

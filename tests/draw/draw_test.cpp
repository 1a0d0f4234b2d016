// What the GPU is told, by what it draws: on the software rasteriser where there is none.
#include <SDL_image.h>

#include "engine/core/Utf8.h"
#include "engine/draw/Fonts.h"
#include "engine/draw/Shader.h"
#include "engine/scene/Window.h"
#include "tests/ui/Hebrew.h"
#include "tests/ui/Stage.h"

/// What newer drivers never free is no leak of ours.
extern "C" const char* __lsan_default_suppressions() { return "leak:libgallium\nleak:libEGL"; }

// Paints the scene, saves it as a PNG and reads single points from that. The picture is kept
// between calls of at(), so a test that changes the scene must call again() first, or it sees the
// old frame.
struct Drawing : Stage {
  Drawing() { window(); }  // pictures of its own are painted before the first frame

  /// The colour of a point, as RRGGBB.
  uint32_t at(Vec2 point) {
    if (!_picture) {
      window().frame();
      window().save(folder / "shot.png");
      _picture.reset(IMG_Load((folder / "shot.png").c_str()), SDL_FreeSurface);
    }
    // The scene counts y from the bottom, the picture its rows from the top: y 100 is row 1135 -
    // 100 = 1035. Rows are stepped by pitch, since they may be longer than their pixels.
    auto* pixel = static_cast<uint8_t*>(_picture->pixels) + (1135 - int(point.y)) * _picture->pitch +
                  int(point.x) * _picture->format->BytesPerPixel;
    return uint32_t(pixel[0] << 16 | pixel[1] << 8 | pixel[2]);
  }
  void again() { _picture.reset(); }

  /// Never closed: drivers that are unloaded leave leaks behind.
  static Window& window() {
    static Window* one = new Window({.headless = true});
    return *one;
  }

private:
  std::shared_ptr<SDL_Surface> _picture;
};

constexpr Color red{255, 0, 0}, blue{0, 0, 255};

TEST_F(Drawing, laysOneOnTheOther) {
  root->make<ColorLayer>(0, red, Vec2{200, 200});
  auto& veil = root->make<ColorLayer>(1, blue, Vec2{100, 200});
  // Half of 255, so where blue covers red, each gives about 128.
  veil.opacity = 127.5f;
  // The white layer is as large as the screen, and the clip leaves 50 by 50 of it: {25, 25} is
  // white, {150, 25} still red.
  auto& clip = root->make<ClipNode>(2);
  clip.size = {50, 50};
  clip.make<ColorLayer>(0, colors::white, Vec2{640, 1136});
  EXPECT_EQ(at({150, 100}), 0xFF0000u);
  EXPECT_NEAR(int(at({75, 100}) & 255), 128, 1);
  EXPECT_EQ(at({25, 25}), 0xFFFFFFu);
  EXPECT_EQ(at({150, 25}), 0xFF0000u);
  EXPECT_EQ(at({300, 300}), 0u);
}

TEST_F(Drawing, blursOnlyWhatLiesBelow) {
  root->make<ColorLayer>(0, red, Vec2{320, 1136});
  auto& mask = root->make<ColorLayer>(1, Color{0, 0, 0, 125}, Vec2{640, 1136});
  root->make<ColorLayer>(2, blue, Vec2{320, 100});
  auto edge = [&] {  // how red it is on both sides of where the red ends
    again();
    return std::pair(at({317, 600}) >> 16, at({323, 600}) >> 16);
  };
  // Black with an alpha of 125 leaves 255 - 125 = 130 of the red, and nothing has run over the
  // edge at 320 yet.
  EXPECT_EQ(edge(), std::pair(130u, 0u));
  mask.blurs = true;
  for (int frame = 0; frame < 3; frame++) {  // every second one shows what the one before has blurred
    auto [in, out] = edge();
    EXPECT_LT(in, 120u);
    EXPECT_GT(out, 10u);
    // Far from the edge, blurring mixes red with red, so it stays 130, which is 0x82.
    EXPECT_EQ(at({100, 600}), 0x820000u);
    // The blue layer lies above the mask and keeps its sharp edge: full blue at 317, none at 323.
    EXPECT_EQ(at({317, 50}), 0x0000FFu);
    EXPECT_EQ(at({323, 50}) & 255, 0u);
  }
}

TEST_F(Drawing, paintsIntoPicturesOfItsOwn) {
  auto& target = root->make<RenderTexture>(0, Vec2{100, 100});
  target.anchor = {0, 0};
  ColorLayer low(red, {100, 50});
  // The layer fills the lower 50 of the 100 points, so {50, 75} stays empty until clear() fills
  // the whole target.
  target.paint(low);
  EXPECT_EQ(at({50, 25}), 0xFF0000u);
  EXPECT_EQ(at({50, 75}), 0u);
  target.clear(blue);
  again();
  EXPECT_EQ(at({50, 75}), 0x0000FFu);
}

TEST_F(Drawing, shiftsARepeatedPicture) {
  auto& tiles = root->make<TiledSprite>(0, "res/map/png/starmap_tile.png");
  tiles.anchor = {};
  tiles.size = {640, 1136};
  float wide = tiles.frame()->size.x;
  auto shifted = file("shifted.frag",
                      "uniform float u_StartX;\n"
                      "void main() { gl_FragColor = texel(v_texCoord + vec2(u_StartX, 0.0)) * v_color; }");
  tiles.shader = std::make_shared<ShaderState>("shader/position_texture_color.vert", shifted);
  // The colours along one tile's width at y 100, a point every 4, starting at from.
  auto colours = [&](float from) {
    again();
    std::vector<uint32_t> row;
    for (float x = 0; x < wide; x += 4) row.push_back(at({from + x, 100}));
    return row;
  };
  // Taken before u_StartX is set, while it is still 0. A shift by 1 is a whole tile and must give
  // still again; a shift by .5 must look like the row that starts half a tile further right.
  auto still = colours(0), right = colours(wide / 2);
  tiles.shader->set("u_StartX", 1);
  EXPECT_EQ(colours(0), still);
  tiles.shader->set("u_StartX", .5f);
  EXPECT_EQ(colours(0), right);
  // On a picture of one colour the shifts above would prove nothing.
  EXPECT_NE(still, right);
  tiles.shader = std::make_shared<ShaderState>("shader/position_texture_color.vert", "shader/rgba.frag");
  tiles.shader->set("u_greenAdj", 1);
  tiles.shader->set("u_alphaAdj", 1);
  for (uint32_t colour : colours(0)) EXPECT_EQ(colour & 0xFF00FF, 0u) << "only green is left";
}

TEST_F(Drawing, hasAGlyphForWhateverPeopleWrite) {
  for (std::string text :
       {"Привет", "你好", "ok 😀 👍🏽 ❤️ ok", "Γιώργος", "Բարեւ", "გამარჯობა", "שלום", "السلام، ٣؟",
        "ہیں۔ ٹھیک", "กำพล", "हैं।", "কেমন", "អ្នក", "ເຈົ້າ", "မင်္ဂလာ", "தமிழ்", "₪ ₸", "★ ♡ ♪ ☾ ✿"}) {
    std::vector<fonts::Placed> glyphs;
    fonts::shape(fonts::named("text"), text, 0, glyphs);
    // Glyph 0 is what a font gives for a character it lacks, usually an empty box.
    for (auto& glyph : glyphs) EXPECT_NE(glyph.glyph, 0u) << text << ", byte " << glyph.at;
  }
}

// Capitals in the cases stand for letters that run to the left. Their words turn around, while
// numbers keep their order: "ABC 12" is seen as "12 CBA".
TEST_F(Drawing, turnsAroundWhatRunsToTheLeft) {
  struct {
    const char* text;
    float width;
    const char* seen;
  } cases[] = {{"rigel: ABC 12", 0, "rigel: 12 CBA"},
               {"ABC 12 (DEF) rigel!", 0, "!rigel )FED( 12 CBA"},
               {"rigel ABC DEF GHI JKL", 130, "rigel FED CBA LKJ IHG"},  // each line for itself
               {"ABC\u202Erigel", 0, "rigelCBA"}};                       // an override turns nobody's words
  for (auto& c : cases) {
    Label label(hebrew(c.text), {.size = 20, .width = c.width});
    std::string seen;
    // Cells come from left to right as they are seen, and each knows the byte where its character
    // begins. nextCharacter moves end past the whole character, which may be several bytes long.
    for (auto& cell : label.cells()) {
      size_t end = cell.at;
      nextCharacter(label.text(), end);
      // This is the character of the text, whichever way its glyph is drawn, so "(DEF)" comes out
      // as ")FED(".
      seen += label.text().substr(cell.at, end - cell.at);
    }
    EXPECT_EQ(capitals(seen), c.seen);
  }
}

TEST_F(Drawing, keepsSmallPicturesSmooth) {
  constexpr int side = 256, stripes = 8;  // two columns of each are red
  std::shared_ptr<SDL_Surface> striped(SDL_CreateRGBSurfaceWithFormat(0, side, side, 32, SDL_PIXELFORMAT_ABGR8888),
                                       SDL_FreeSurface);
  // In this format a colour reads as alpha, blue, green, red from the top byte down: this is
  // opaque black, and 0xFF0000FF is opaque red.
  SDL_FillRect(striped.get(), nullptr, 0xFF000000);
  for (int x = 0; x < side; x += stripes) {
    SDL_Rect stripe{x, 0, 2, side};
    SDL_FillRect(striped.get(), &stripe, 0xFF0000FF);
  }
  file("res/small.plist",
       "<Sheet image=\"small.png\" size=\"256 256\" shrinks=\"1\"><Frame name=\"small\" box=\"0 0 256 256\"/></Sheet>");
  ASSERT_EQ(IMG_SavePNG(striped.get(), (folder / "res/small.png").c_str()), 0);
  ::pictures::index();
  auto& sprite = root->make<Sprite>(0, "small");
  sprite.pos = {320, 568};
  sprite.scale = {1.f / stripes, 1.f / stripes};
  // Two red columns in eight are a quarter, 255 / 4 = 63. At an eighth of its size, eight columns
  // fall on one point, and taking just one of them would give 255 or 0.
  for (float x : {310.f, 320.f, 330.f}) EXPECT_NEAR(int(at({x, 568}) >> 16), 255 / 4, 8) << x;
  // Roots and index outlive the test, so both go back to the package alone. The index comes
  // second, as it is built from what the roots show.
  files().setRoots({}, ".");
  ::pictures::index();
}

TEST_F(Drawing, forgetsWhatIsNotShownForLong) {
  // 2048 * 2048 * 4 bytes are 16 MB, and 14 of them 224 MB. That is above the 220 MB allowed at
  // the end, so at least one must have been let go.
  constexpr int side = 2048, pictures = 14;  // 16 MB each
  std::shared_ptr<SDL_Surface> plain(SDL_CreateRGBSurfaceWithFormat(0, side, side, 32, SDL_PIXELFORMAT_ABGR8888),
                                     SDL_FreeSurface);
  SDL_FillRect(plain.get(), nullptr, 0xFF0000FF);
  ASSERT_EQ(IMG_SavePNG(plain.get(), (folder / "0.png").c_str()), 0);
  auto& sprite = root->make<Sprite>(0);
  sprite.pos = {320, 568};
  for (int i = 0; i <= pictures; i++) {
    // The last round, 14 % 14 = 0, shows the first picture again, which must come out right even
    // if it has been forgotten meanwhile.
    auto name = std::to_string(i % pictures) + ".png";
    if (i > 0 && i < pictures) std::filesystem::copy_file(folder / "0.png", folder / name);
    files().purge();
    sprite.setFrame(name);
    again();
    EXPECT_EQ(at({320, 568}), 0xFF0000u) << i;
  }
  EXPECT_LT(::pictures::memory(), 220u << 20);
}

/// Also on the pages that several sheets share, which lie on the GPU already.
TEST_F(Drawing, showsSheetsAnewThatAnUpdateHasBrought) {
  // Writes a sheet and its picture, then indexes them. The picture must be there before index()
  // runs, and both sheets name the same page, so they meet on it.
  auto bring = [&](const std::string& name, uint32_t colour) {
    file("res/" + name + ".plist", "<Sheet image=\"" + name + ".png\" size=\"8 8\" page=\"tested\"><Frame name=\"" +
                                       name + " frame\" box=\"0 0 8 8\"/></Sheet>");
    std::shared_ptr<SDL_Surface> plain(SDL_CreateRGBSurfaceWithFormat(0, 8, 8, 32, SDL_PIXELFORMAT_ABGR8888),
                                       SDL_FreeSurface);
    SDL_FillRect(plain.get(), nullptr, colour);
    ASSERT_EQ(IMG_SavePNG(plain.get(), (folder / "res" / (name + ".png")).c_str()), 0);
    ::pictures::index();
  };
  auto shown = [&](const std::string& name) {
    // A new scene each time, so that a new sprite looks its frame up and none of an earlier one is
    // left.
    root = std::make_shared<Node>();
    director->replaceScene(root);
    auto& sprite = root->make<Sprite>(0, name + " frame");
    sprite.pos = {320, 568};
    again();
    return at({320, 568});
  };
  bring("b", 0xFF0000FF);
  EXPECT_EQ(shown("b"), 0xFF0000u);
  bring("a", 0xFFFF0000);
  EXPECT_EQ(shown("a"), 0x0000FFu);
  // The arrival of a on the shared page must not have painted over b.
  EXPECT_EQ(shown("b"), 0xFF0000u);
  bring("b", 0xFFFF0000);
  EXPECT_EQ(shown("b"), 0x0000FFu);
  files().setRoots({}, ".");
  ::pictures::index();
}

TEST_F(Drawing, centresAHint) {
  auto& field = root->make<Edit>(0);
  field.anchor = {};
  field.size = {600, 100};
  field.hint = "MMMM";
  field.setStyle({.size = 60, .align = Align::centre});
  // Counts the points at y 50 that are not black, taking every second one: 100 to 300 gives at
  // most 100. The field is 600 wide, so its middle is 300 and the two spans compared below mirror
  // each other.
  auto ink = [&](float from, float to) {
    again();
    int points = 0;
    for (float x = from; x < to; x += 2) points += at({x, 50}) != 0;
    return points;
  };
  // Without this, a hint that is not drawn at all would pass as centred.
  EXPECT_GT(ink(200, 300), 0);
  EXPECT_NEAR(ink(100, 300), ink(300, 500), 6);
}

TEST_F(Drawing, goesOnWithoutWhatIsBroken) {
  auto& layer = root->make<ColorLayer>(0, red, Vec2{100, 100});
  layer.shader = std::make_shared<ShaderState>(file("a.vert", "attribute vec2 a_position;\nvoid main() { oops }"),
                                               file("a.frag", "void main() {}"));
  auto& other = root->make<ColorLayer>(0, red, Vec2{100, 100});
  other.shader = std::make_shared<ShaderState>("shader/position_texture_color.vert",
                                               file("b.frag", "uniform float u_Good;\nvoid main() { oops }"));
  auto whole = *readFile("res/ui/Texture/offer_signs.png");
  auto& half = root->make<Sprite>(0, file("half.png", whole.substr(0, whole.size() / 2)));
  half.size = {100, 100};
  half.pos = {320, 568};
  EXPECT_EQ(at({50, 50}), 0xFF0000u);
  auto said = expected();
  EXPECT_NE(said.find("shader: a.vert:2: "), said.npos) << said;
  EXPECT_NE(said.find("shader: b.frag:2: "), said.npos) << said;
  EXPECT_NE(said.find("half.png can't be read: "), said.npos) << said;
  again();
  // again() only drops the picture; it is this call that paints a second frame, in which nothing
  // may be reported again.
  at({50, 50});
  EXPECT_EQ(expected(), "");
}

/// The SDL 2 that runs on SDL 3, from 2.32.50 on, crashes when a program pushes a text. Those of a keyboard do arrive.
static bool takesTexts() {
  SDL_version linked;
  // Asks the library that is running, which may be another than the one whose headers were
  // compiled in.
  SDL_GetVersion(&linked);
  return linked.patch < 50;
}

TEST_F(Drawing, selectsAllOnKeyboardsOfOtherLetters) {
  if (!takesTexts()) GTEST_SKIP();
  auto& edit = Stage::at<Edit>(show(R"(<Edit name="e" box="100 100 400 40"/>)"), "e");
  edit.focus(true);
  director->typing->typed("суп");
  SDL_Event key{SDL_KEYDOWN}, letter{SDL_TEXTINPUT};
  // The key in the place of A, with Ctrl held, on a keyboard where it gives another letter: the
  // place has to count, not the letter.
  key.key.keysym = {SDL_SCANCODE_A, 0x444, KMOD_LCTRL};
  SDL_strlcpy(letter.text.text, "ф", sizeof letter.text.text);  // some systems tell it all the same
  SDL_PushEvent(&key);
  SDL_PushEvent(&letter);
  window().frame();
  EXPECT_EQ(edit.text(), "суп");
  // Backspace shows what was selected: with everything selected the field is empty, otherwise "су"
  // would be left.
  director->typing->pressed(Typing::Key::backspace, false);
  EXPECT_EQ(edit.text(), "");
}

TEST_F(Drawing, writesAnInputMethodsWordBeforeTheBlankThatEndsIt) {
  if (!takesTexts()) GTEST_SKIP();
  auto& edit = Stage::at<Edit>(show(R"(<Edit name="e" box="100 100 400 40"/>)"), "e");
  edit.focus(true);
  window().frame();
  SDL_Event draft{SDL_TEXTEDITING}, key{SDL_KEYDOWN}, blank{SDL_TEXTINPUT}, word{SDL_TEXTINPUT};
  SDL_strlcpy(draft.edit.text, "việt", sizeof draft.edit.text);
  SDL_strlcpy(blank.text.text, " ", sizeof blank.text.text);
  SDL_strlcpy(word.text.text, "việt", sizeof word.text.text);
  key.key.keysym = {SDL_SCANCODE_SPACE, SDLK_SPACE};
  // The blank comes before the finished word, while the draft is still open. Taken as they come,
  // they would give " việt"; the field must hold the word first.
  for (auto* event : {&draft, &key, &blank, &word}) SDL_PushEvent(event);
  window().frame();
  EXPECT_EQ(edit.text(), "việt ");
}

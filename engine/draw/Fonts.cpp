/*
 * Turns text into placed glyphs, and glyphs into pictures on shared texture pages. named() opens a
 * typeface and remembers it; shape() cuts a line into runs of one typeface and one direction and
 * gets their glyphs from HarfBuzz, from remembered pairs or from a bitmap font's table. For
 * drawing, cut() finds the store for one size and outline, and picture() fills it glyph by glyph,
 * with FreeType where the font has outlines. All this shares one Library without a lock, so it
 * belongs to one thread. newFrame() has to run between frames, because it can drop all pages and
 * cuts.
 */
#include "engine/draw/Fonts.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include FT_TRUETYPE_TABLES_H
#include <hb-ot.h>

#include <cstring>
#include <map>
#include <memory>
#include <unordered_map>

#include "engine/core/Core.h"
#include "engine/core/Files.h"
#include "engine/core/Numbers.h"
#include "engine/core/Utf8.h"
#include "engine/draw/Bidi.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Textures.h"

namespace fonts {
class Font {
public:
  virtual ~Font() = default;
  // An outline font gives these for a text of size 1, a bitmap font in the points of its design.
  Metrics metrics{.9f, 1.2f};
  uint16_t number = 0;  // for the keys of cuts
  // Has to match the derived class, since outlines() and bitmaps() cast by it alone.
  enum { none, outline, bitmap } kind = none;
};

// The range covers spacing, enclosing and non-spacing marks, which are neighbours in HarfBuzz's
// list. Format characters such as the zero width joiner count too, as they can change how the
// letters beside them are shaped.
bool isMark(char32_t c) {
  auto kind = hb_unicode_general_category(hb_unicode_funcs_get_default(), c);
  return kind == HB_UNICODE_GENERAL_CATEGORY_FORMAT ||
         (kind >= HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK && kind <= HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK);
}

struct Cut {
  const Font* font = nullptr;
  uint16_t pixels = 0, outline = 0;                // pixels in quarters, the outline in eighths
  std::unordered_map<uint32_t, Picture> pictures;  // by glyph and quarter
};

namespace {
// Neither library copies the bytes, so `file` must not change while `face` and `shaper` live. The
// destructor ends both in its body, before the members go.
struct OutlineFont : Font {
  std::string file;  // FreeType and HarfBuzz read it here
  FT_Face face = nullptr;
  hb_font_t* shaper = nullptr;
  float unit = 1;   // of its design, for a text of size 1
  float digit = 0;  // the widest one
  bool onlyKerns = false;
  // The second letter is 0 at the end of a run. An entry without a font marks a pair that
  // kernRun() can't do.
  mutable std::unordered_map<uint64_t, Placed> pairs;  // the first of two letters, beside the second
  OutlineFont() { kind = outline; }
  ~OutlineFont() override {
    if (shaper) hb_font_destroy(shaper);
    if (face) FT_Done_Face(face);
  }
  bool has(char32_t c) const { return FT_Get_Char_Index(face, c) != 0; }
};

struct BitmapFont : Font {
  struct Glyph {
    Picture picture;
    float advance = 0;
  };
  // By character code, which also serves as the glyph number in Placed.
  std::unordered_map<uint32_t, Glyph> glyphs;
  std::map<std::pair<uint32_t, uint32_t>, float> kerning;
  std::shared_ptr<const Frame> page;
  BitmapFont() { kind = bitmap; }
};
// Null for null, so the answer of a failed open() can be passed straight in.
const OutlineFont* outlines(const Font* f) {
  return f && f->kind == Font::outline ? static_cast<const OutlineFont*>(f) : nullptr;
}
const BitmapFont* bitmaps(const Font* f) {
  return f && f->kind == Font::bitmap ? static_cast<const BitmapFont*>(f) : nullptr;
}

constexpr int side = 1024;  // of a texture
constexpr size_t mostPages = 6;

// `byFile` owns the opened typefaces, while `byName` and the cuts hold plain pointers, so those
// have to go before a typeface does. Pages fill up in rows: `x` and `y` say where free room
// begins, `row` how tall the present row is.
struct Library {
  FT_Library freetype = nullptr;
  FT_Stroker stroker = nullptr;
  hb_buffer_t* buffer = hb_buffer_create();
  std::map<std::string, std::unique_ptr<Font>, std::less<>> byFile;
  std::unordered_map<std::string, const Font*> byName;
  std::unordered_map<uint64_t, Cut> cuts;
  std::vector<uint32_t> pages;
  int x = 0, y = 0, row = 0;  // where the next one goes on the last page
  uint16_t last = 0;          // number of a font
  uint32_t generation = 1;
  bool full = false;
  Library() {
    FT_Init_FreeType(&freetype);
    FT_Stroker_New(freetype, &stroker);
  }
};
Library& library() {
  static Library* one = new Library;  // never ends: labels may be drawn until the very last
  return *one;
}

std::unique_ptr<Font> openOutline(const std::string& name, std::string bytes) {
  auto font = std::make_unique<OutlineFont>();
  // Moved in first, because both libraries are given the address of these bytes.
  font->file = std::move(bytes);
  auto& l = library();
  if (FT_New_Memory_Face(l.freetype, reinterpret_cast<const FT_Byte*>(font->file.data()), FT_Long(font->file.size()), 0,
                         &font->face) != 0 ||
      !FT_IS_SCALABLE(font->face)) {
    warn("fonts", name + " is no typeface");
    return nullptr;
  }
  auto* blob =
      hb_blob_create(font->file.data(), unsigned(font->file.size()), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
  auto* face = hb_face_create(blob, 0);
  font->shaper = hb_font_create(face);
  hb_ot_font_set_funcs(font->shaper);
  // Without substitutions there are no ligatures or joined forms, which is what lets kernRun()
  // work by pairs.
  font->onlyKerns = !hb_ot_layout_has_substitution(face);
  // Gives up only this function's hold: the shaper keeps the face, and the face keeps the blob.
  hb_face_destroy(face);
  hb_blob_destroy(blob);
  float em = float(font->face->units_per_EM);
  // At this scale HarfBuzz answers in design units, and `unit` turns them into parts of the text
  // size: 500 of 1000 is .5.
  hb_font_set_scale(font->shaper, int(em), int(em));
  font->unit = 1 / em;
  // Capitals stand in the middle of their line, so that captions sit well in buttons.
  auto* os2 = static_cast<TT_OS2*>(FT_Get_Sfnt_Table(font->face, FT_SFNT_OS2));
  // FreeType marks a missing table with version 0xFFFF, and older tables have no height of
  // capitals; .7 is taken then.
  float capitals = os2 && os2->version != 0xFFFF && os2->sCapHeight > 0 ? float(os2->sCapHeight) / em : .7f;
  float height = std::clamp(float(font->face->height) / em, 1.f, 1.6f);
  // With a height of 1.2 and capitals of .7 the baseline lies .95 below the top, which leaves .25
  // above the capitals and .25 below them.
  font->metrics = {(height + capitals) / 2, height};
  for (char c = '0'; c <= '9'; c++)
    if (FT_Load_Glyph(font->face, FT_Get_Char_Index(font->face, FT_ULong(c)), FT_LOAD_NO_SCALE) == 0)
      font->digit = std::max(font->digit, float(font->face->glyph->advance.x) / em);
  return font;
}

/// Of a bitmap font's text form: a word, then pairs like x=12.
struct FontLine {
  std::string_view all;

  // The blank has to follow, or "chars count=" would pass for a "char" line.
  bool begins(std::string_view word) const { return all.starts_with(word) && all.substr(word.size()).starts_with(' '); }
  std::string_view value(std::string_view key) const {
    for (size_t at = 0; (at = all.find(key, at)) != all.npos; at++) {
      // A key counts only between a blank and "=", so "x" is not found in "xoffset=".
      if (at == 0 || all[at - 1] != ' ' || at + key.size() >= all.size() || all[at + key.size()] != '=') continue;
      auto rest = all.substr(at + key.size() + 1);
      return rest.starts_with('"') ? rest.substr(1, rest.find('"', 1) - 1) : rest.substr(0, rest.find_first_of(" \r"));
    }
    return {};
  }
  float number(std::string_view key) const {
    float n = 0;
    auto v = value(key);
    readNumber(v.data(), v.data() + v.size(), n);
    return n;
  }
};

// The order of lines matters: common gives the size of the sheet, page the scale, and each char is
// worked out from both at once. A char line that comes before them ends the reading, and the
// warning then names that line.
std::unique_ptr<Font> openBitmap(const std::string& name, const std::string& text) {
  auto font = std::make_unique<BitmapFont>();
  float scale = 1, width = 0, height = 0;
  size_t lines = 0;
  for (size_t from = 0; from < text.size();) {
    lines++;
    size_t end = std::min(text.find('\n', from), text.size());
    FontLine line{std::string_view(text).substr(from, end - from)};
    from = end + 1;
    if (line.begins("common")) {
      width = line.number("scaleW");
      height = line.number("scaleH");
      font->metrics = {line.number("base"), line.number("lineHeight")};
    } else if (line.begins("page") && !font->page) {
      std::string file(line.value("file")), beside = (std::filesystem::path(name).parent_path() / file).string();
      font->page = pictures::find(pictures::has(beside) || files().find(beside) ? beside : file);
      // A sheet of 512 whose picture is 256 points wide gives 2, and the measures are halved.
      if (font->page->size.x > 0 && width > 0) scale = width / font->page->size.x;  // a sharper picture than the design
      font->metrics.ascent /= scale;
      font->metrics.height /= scale;
    } else if (line.begins("char")) {
      if (!font->page || width <= 0 || height <= 0) break;
      const Frame& f = *font->page;
      // The file counts y down from the top of the sheet, and f.v1 is the top edge, so `v` leads
      // from there to f.v0.
      float x = line.number("x"), y = line.number("y"), w = line.number("width"), h = line.number("height"),
            u = f.u1 - f.u0, v = f.v0 - f.v1;
      BitmapFont::Glyph g;
      g.advance = line.number("xadvance") / scale;
      // A blank keeps its advance but gets no picture. With an ascent of 26, a yoffset of 6, a
      // height of 20 and scale 1, the lower edge is at 0, on the baseline.
      if (w > 0 && h > 0)
        g.picture = {f.texture,
                     line.number("xoffset") / scale,
                     font->metrics.ascent - (line.number("yoffset") + h) / scale,
                     w / scale,
                     h / scale,
                     f.u0 + u * x / width,
                     f.v1 + v * (y + h) / height,
                     f.u0 + u * (x + w) / width,
                     f.v1 + v * y / height};
      font->glyphs[uint32_t(line.number("id"))] = g;
    } else if (line.begins("kerning")) {
      font->kerning[{uint32_t(line.number("first")), uint32_t(line.number("second"))}] = line.number("amount") / scale;
    }
  }
  if (!font->glyphs.empty()) return font;
  warn("fonts", name + ":" + std::to_string(lines) + ": a bitmap font needs common, page and char lines");
  return nullptr;
}

const Font* open(const std::string& name) {
  auto& l = library();
  for (auto& file : {name, "Font/" + name, "Font/" + name + ".ttf"}) {
    auto path = files().find(file);
    if (!path) continue;
    std::error_code ignored;
    // The time of writing is part of the key, so a changed file is opened as a new typeface and
    // pointers to the old one stay valid.
    auto written = std::filesystem::last_write_time(*path, ignored).time_since_epoch().count();
    // A file that fails leaves a null here, so it isn't read again at each call.
    auto [at, isNew] = l.byFile.try_emplace(path->string() + " " + std::to_string(int64_t(written)));
    if (isNew) {
      auto bytes = readFile(*path).value_or("");
      at->second = file.ends_with(".fnt") ? openBitmap(file, bytes) : openOutline(file, std::move(bytes));
      if (at->second) at->second->number = ++l.last;
      else if (files().passOver(file)) return open(name);
    }
    return at->second.get();
  }
  warn("fonts", "there is no " + name);
  return nullptr;
}

// The pointer may be kept for good, since forget() drops only bitmap fonts.
const OutlineFont* fallback() {
  static const OutlineFont* one = outlines(open("fallback"));
  return one;
}

/// The letters of one script, read when the first of them appears.
const OutlineFont* ofScript(char32_t c) {
  auto script = hb_unicode_script(hb_unicode_funcs_get_default(), c);
  if (script == HB_SCRIPT_COMMON || script == HB_SCRIPT_INHERITED) {  // digits and stops that several of them share
    if (c >= 0x600 && c < 0x700) script = HB_SCRIPT_ARABIC;
    if (c == 0x964 || c == 0x965) script = HB_SCRIPT_DEVANAGARI;
  }
  static std::unordered_map<uint32_t, const OutlineFont*> all;
  // A script without a typeface keeps its null entry, so files are searched once for each script.
  auto [at, isNew] = all.try_emplace(script);
  if (!isNew) return at->second;
  char name[] = "scripts/????";
  // Writes four letters over the question marks, as in "scripts/Hebr", and no terminator; the
  // literal's own remains.
  hb_tag_to_string(hb_script_to_iso15924_tag(script), std::strchr(name, '?'));
  if (files().find("Font/" + std::string(name) + ".ttf")) at->second = outlines(open(name));
  return at->second;
}

/// Where a character is that the text's own typeface lacks.
const OutlineFont* other(char32_t c) {
  // The typeface of the script comes first, then the general ones. The last two are opened only
  // when a character gets that far.
  if (auto* script = ofScript(c); script && script->has(c)) return script;
  if (fallback() && fallback()->has(c)) return fallback();
  static const OutlineFont* emoji = outlines(open("emoji"));
  if (emoji && emoji->has(c)) return emoji;
  static const OutlineFont* symbols = outlines(open("scripts/Zsym"));
  return symbols && symbols->has(c) ? symbols : nullptr;
}

/// A stretch of a line in one typeface that runs to one side.
struct Run {
  std::string_view line;
  size_t begin, end;
  uint32_t from;  // where the line begins in its text
  uint8_t level, whole;
};

void shapeRun(const OutlineFont& font, const Run& run, std::vector<Placed>& to) {
  auto* buffer = library().buffer;
  hb_buffer_clear_contents(buffer);
  // HarfBuzz gets the whole line along with the bounds of the run, so that letters at its edges
  // can still join with what lies beyond. Its clusters are byte places in the line.
  hb_buffer_add_utf8(buffer, run.line.data(), int(run.line.size()), unsigned(run.begin), int(run.end - run.begin));
  // Set before the guess, which fills in only what is still unset.
  hb_buffer_set_direction(buffer, run.level % 2 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  hb_buffer_guess_segment_properties(buffer);
  hb_shape(font.shaper, buffer, nullptr, 0);
  if (run.level % 2) hb_buffer_reverse(buffer);  // it answers as it is seen
  unsigned count = 0;
  auto* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
  auto* places = hb_buffer_get_glyph_positions(buffer, nullptr);
  for (unsigned i = 0; i < count; i++)
    to.push_back({&font, glyphs[i].codepoint, run.from + glyphs[i].cluster, float(places[i].x_advance) * font.unit,
                  float(places[i].x_offset) * font.unit, float(places[i].y_offset) * font.unit, run.level, run.whole});
}

/// Where a typeface does no more than kern, a letter depends on the next one alone: each pair is shaped once. False
/// when there are marks, which need more.
bool kernRun(const OutlineFont& font, const Run& run, std::vector<Placed>& to) {
  // `at` is where this letter begins, `after` the next one and `end` what follows that. "AVA"
  // takes the pairs AV, VA and A with 0.
  size_t first = to.size(), at = run.begin, after = at;
  char32_t c = nextCharacter(run.line, after), next = 0;
  for (; at < run.end; c = next) {
    size_t end = after;
    next = after < run.end ? nextCharacter(run.line, end) : 0;
    auto [pair, isNew] = font.pairs.try_emplace(uint64_t(c) << 32 | next);
    if (isNew && !isMark(c) && !isMark(next)) {
      std::vector<Placed> both;
      shapeRun(font, {run.line.substr(at, end - at), 0, end - at, 0, 0, 0}, both);
      // The first glyph's advance now holds the kerning towards the second, so the second one
      // itself isn't needed.
      if (both.size() == (next ? 2 : 1)) pair->second = both[0];  // else it is put together of several
    }
    if (!pair->second.font) {
      // Takes back the letters added so far, because finish() then has the whole run shaped by
      // shapeRun().
      to.resize(first);
      return false;
    }
    auto& placed = to.emplace_back(pair->second);
    // The remembered glyph carries the place and line of the pair it was shaped in, so both are
    // set anew.
    placed.at = run.from + uint32_t(at);
    placed.line = run.whole;
    at = std::exchange(after, end);
  }
  return true;
}

void shapeBitmap(const BitmapFont& font, std::string_view line, uint32_t from, std::vector<Placed>& to) {
  uint32_t before = 0;
  for (size_t at = 0; at < line.size();) {
    auto start = uint32_t(at);
    uint32_t c = nextCharacter(line, at);
    auto glyph = font.glyphs.find(c);
    // A character without a glyph is left out, and `before` still names the last one placed, so
    // kerning reaches across the gap.
    if (glyph == font.glyphs.end()) continue;
    auto kern = font.kerning.find({before, c});
    if (kern != font.kerning.end() && !to.empty()) to.back().advance += kern->second;
    to.push_back({&font, c, from + start, glyph->second.advance, 0, 0});
    before = c;
  }
}

/// Room on a page, with a clear pixel around.
std::pair<int, int> place(int width, int height) {
  auto& l = library();
  // After a glyph of 20 by 30 on an empty page, `x` is 21 and `row` 31; when the width runs out,
  // the next row begins at y = 31.
  if (l.x + width + 1 > side) {
    l.x = 0;
    l.y += l.row;
    l.row = 0;
  }
  if (l.pages.empty() || l.y + height + 1 > side) {
    // True from the seventh page on. The page is added all the same, as letters of this frame
    // still use the others; newFrame() clears up.
    l.full = l.pages.size() >= mostPages;  // goes on for this frame
    l.pages.push_back(textures::blank(side, side));
    l.x = l.y = l.row = 0;
  }
  std::pair at{l.x + 1, l.y + 1};
  l.x += width + 1;
  l.row = std::max(l.row, height + 1);
  return at;
}

Picture rasterise(const OutlineFont& font, const Cut& cut, uint32_t index, int quarter) {
  auto& l = library();
  // FreeType counts in 64ths: 12 pixels are 48 quarters, and times 16 that is 768. At 72 dots an
  // inch a point is a pixel.
  FT_Set_Char_Size(font.face, 0, FT_F26Dot6(cut.pixels) * 16, 72, 72);
  constexpr int small = 12 * 4;  // below it hints would make letters of one height differ by a whole pixel
  auto hints = cut.pixels < small ? FT_LOAD_NO_HINTING : FT_LOAD_TARGET_LIGHT;
  if (FT_Load_Glyph(font.face, index, FT_LOAD_NO_BITMAP | hints) != 0) return {};
  FT_Glyph glyph = nullptr;
  if (FT_Get_Glyph(font.face->glyph, &glyph) != 0) return {};
  if (cut.outline > 0) {
    // Eighths times 8 are 64ths again. This is the radius of the pen, so the outline reaches that
    // far beyond the edge of the letter.
    FT_Stroker_Set(l.stroker, cut.outline * 8, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph_Stroke(&glyph, l.stroker, 1);
  }
  FT_Vector shift{quarter * 16, 0};
  Picture picture;
  // On success the bitmap takes the place of the outline, which is freed, so the one
  // FT_Done_Glyph() below serves both cases.
  if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, &shift, 1) == 0) {
    auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
    int w = int(drawn->bitmap.width), h = int(drawn->bitmap.rows);
    // A glyph too large for a page keeps an empty picture.
    if (w > 0 && h > 0 && w < side - 2 && h < side - 2) {
      std::vector<uint32_t> white(size_t(w) * size_t(h));
      for (int y = 0; y < h; y++)
        for (int x = 0; x < w; x++)
          white[size_t(y * w + x)] = drawn->bitmap.buffer[y * drawn->bitmap.pitch + x] * 0x01010101u;
      auto [x, y] = place(w, h);
      textures::write(l.pages.back(), x, y, w, h, white.data());
      // The rows were written from the top down, so the lower edge lies at y + h and comes first.
      picture = {l.pages.back(),  float(drawn->left),  float(drawn->top - h), float(w),       float(h),
                 float(x) / side, float(y + h) / side, float(x + w) / side,   float(y) / side};
    }
  }
  FT_Done_Glyph(glyph);
  return picture;
}
}  // namespace

const Font& named(const std::string& name) {
  auto& l = library();
  auto [at, isNew] = l.byName.try_emplace(name);
  if (!isNew && at->second) return *at->second;
  // Tries the name, then "text", then the fallback. The outcome is remembered under the name asked
  // for, so a missing one is looked for only once until forget().
  const Font* font = open(name);
  if (!font) font = open("text");
  if (!font) font = fallback();
  static const Font nothing;  // without any typeface nothing is written, and nothing breaks
  return *(l.byName[name] = font ? font : &nothing);
}
bool isBitmap(const Font& f) { return bitmaps(&f); }
Metrics metrics(const Font& f) { return f.metrics; }

void shape(const Font& font, std::string_view line, uint32_t from, std::vector<Placed>& to) {
  if (auto* bitmap = bitmaps(&font)) return shapeBitmap(*bitmap, line, from, to);
  auto* main = outlines(&font);
  if (!main) return;
  size_t first = to.size(), begin = 0;
  const OutlineFont* now = main;
  const auto [depths, whole] = levels(line);
  uint8_t level = depths.empty() ? 0 : depths[0];
  bool clock = false;
  auto finish = [&](size_t end) {
    // `begin` moves on to `end`, so one call after the other covers the line without a gap.
    Run run{line, std::exchange(begin, end), end, from, level, whole};
    // Remembered pairs were shaped from left to right, so they serve only level 0.
    if (run.begin == end || (now->onlyKerns && level == 0 && kernRun(*now, run, to))) return;
    shapeRun(*now, run, to);
  };
  for (size_t at = 0; at < line.size();) {
    size_t start = at;
    char32_t c = nextCharacter(line, at);
    clock = clock || c == ':';
    if (!depths.empty() && depths[start] != level) {
      // finish() reads `level` and `now`, so it has to come before either of them changes.
      finish(start);
      level = depths[start];
    }
    if (c < 0x80) {
      if (now == main || (c == ' ' && now == fallback())) continue;  // a blank goes with what stands before it
    } else if (now->has(c) && (now == main || !main->has(c))) {
      // Another typeface goes on only while the text's own lacks the letter, so the text returns
      // to its own as soon as it can.
      continue;
    }
    const OutlineFont* wanted = main->has(c) ? main : other(c);
    // Nobody has it, so the text's own typeface shows its sign for a missing glyph.
    if (!wanted) wanted = main;
    if (wanted == now) continue;
    finish(start);
    now = wanted;
  }
  finish(line.size());
  // Digits beside a colon are equally wide, so that a countdown stands still.
  if (clock)
    for (size_t i = first; i < to.size(); i++)
      if (char c = line[to[i].at - from]; c >= '0' && c <= '9' && to[i].font == main) {
        // Where the widest digit is .6, a 1 of .4 moves by .1 and then takes .6. The shift reads
        // the old advance, so it comes first.
        to[i].dx += (main->digit - to[i].advance) / 2;
        to[i].advance = main->digit;
      }
}

Cut& cut(const Font& font, float pixels, float outline) {
  // 15.9 pixels become 64 quarters, which is 16, so sizes close together share a cut. The limits
  // give at most 3200 and 800, which fit the 16 bits that each has in the key.
  auto size = uint16_t(std::clamp(pixels, 1.f, 800.f) * 4 + .5f),
       edge = uint16_t(std::clamp(outline, 0.f, 100.f) * 8 + .5f);
  auto& cut = library().cuts[uint64_t(font.number) << 32 | uint64_t(size) << 16 | edge];
  if (!cut.font) cut = {&font, size, edge, {}};
  return cut;
}
const Picture& picture(Cut& cut, uint32_t glyph, uint8_t quarter) {
  // The quarter, from 0 to 4, takes the three lowest bits. An empty picture is remembered too, so
  // a blank or failed glyph isn't tried again.
  auto [at, isNew] = cut.pictures.try_emplace(glyph << 3 | quarter);  // 4 where rounding makes the rest a whole one
  if (isNew) {
    if (auto* font = outlines(cut.font)) at->second = rasterise(*font, cut, glyph, quarter);
    else if (auto* bitmap = bitmaps(cut.font)) at->second = bitmap->glyphs.at(glyph).picture;
  }
  return at->second;
}

void forget() {
  auto& l = library();
  l.byName.clear();
  // Has to come before the typefaces go, as bitmaps() reads the font of each cut. A reference to a
  // bitmap font ends here and must be fetched again with named(); those to outline fonts stay
  // good.
  std::erase_if(l.cuts, [](auto& cut) { return bitmaps(cut.second.font); });
  std::erase_if(l.byFile, [](auto& font) { return bitmaps(font.second.get()); });  // their pictures lie elsewhere now
}
uint32_t generation() { return library().generation; }
// Once the pages are dropped, each Cut and Picture obtained earlier is void. The raised generation
// tells their holders to fetch them anew.
void newFrame() {
  auto& l = library();
  if (!l.full) return;
  for (auto page : l.pages) textures::release(page);
  l.pages.clear();
  l.cuts.clear();
  l.x = l.y = l.row = 0;
  l.full = false;
  l.generation++;
}
}  // namespace fonts

#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Geometry.h"

/// Typefaces, and the pictures of their glyphs in a few shared textures.
namespace fonts {
class Font;

/// A glyph where shaping has put it, in points for a text of size 1, or in points for a bitmap font.
struct Placed {
  const Font* font;
  uint32_t glyph;
  uint32_t at;  // byte in the text
  float advance, dx, dy;
  uint8_t level = 0, line = 0;  // see Bidi.h
};
struct Metrics {  // of a line, as above
  float ascent, height;
};

const Font& named(const std::string&);  // unknown: said once, and the text font
bool isBitmap(const Font&);
Metrics metrics(const Font&);
/// One line, in the order of its text: what runs to the left is turned around when it is known where lines end. What
/// the font lacks comes from those that have the letters of other scripts, and emoji.
void shape(const Font&, std::string_view line, uint32_t from, std::vector<Placed>& to);

/// What is drawn of a glyph. `at`: from the pen's whole pixel, y up.
struct Picture {
  uint32_t texture = 0;                            // none: nothing to be seen
  float left = 0, low = 0, width = 0, height = 0;  // pixels; of a bitmap font: points
  float u0 = 0, v0 = 0, u1 = 0, v1 = 0;
};
/// A typeface in one size, or the outlines of its glyphs; it holds until all pictures are thrown away.
struct Cut;
Cut& cut(const Font&, float pixels, float outline);
/// `quarter`: how many quarters of a pixel the pen stands right of a whole one.
const Picture& picture(Cut&, uint32_t glyph, uint8_t quarter);

bool isMark(char32_t);  // belongs to the letter before it
void forget();          // the files may have changed; nobody shows a text now
uint32_t generation();  // changes when all pictures were thrown away, because there were too many
void newFrame();        // the only moment at which that happens
}  // namespace fonts

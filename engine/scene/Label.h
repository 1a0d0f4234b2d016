#pragma once
#include "engine/scene/Node.h"

enum class Align { left, centre, right };

struct TextStyle {
  std::string font = "text";  // "text", "strong", "title": res/Font; or a .fnt file
  float size = 20;
  Color color;
  float outline = 0;  // points
  Color outlineColor{6, 11, 24};
  float rim = 0;  // points of black around the outline
  Vec2 shadow;    // offset of a black copy
  Align align = Align::left;
  Align vertical = Align::centre;  // left: top, right: bottom
  float width = 0;                 // wraps at it; 0: never
  bool shrink = false;             // smaller glyphs rather than more than fit
};

/// Text in one font. As large as its glyphs, until somebody gives it a size: then it is aligned in that. Lines that
/// run to the left begin at the right of the others.
class Label : public Node {
public:
  Label();
  Label(std::string text, TextStyle);
  ~Label() override;
  void setText(std::string_view);  // costs nothing when it is the same
  const std::string& text() const { return _text; }
  void setStyle(TextStyle);
  const TextStyle& style() const { return _style; }
  Vec2 measured() const;  // what the glyphs take
  /// A letter of a text in one line, with its marks: where it stands, from the label's left edge when it is aligned to
  /// the left.
  struct Cell {
    size_t at;  // its first byte
    float left, right;
    bool leftwards;
  };
  std::vector<Cell> cells() const;  // as they are seen, from the left

protected:
  void draw(Canvas&) override;

private:
  friend Vec2 measureText(std::string_view, const TextStyle&);
  struct Layout;
  void changed();
  std::string _text;
  TextStyle _style;
  std::unique_ptr<Layout> _layout;
};
Vec2 measureText(std::string_view, const TextStyle&);

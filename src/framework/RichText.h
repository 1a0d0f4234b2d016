#pragma once
#include "engine/ui/Widget.h"

/// Text with colours, pictures and links in it. It lies within its size; a height of 0 follows the lines.
///   <color=R,G,B,A>words</color>  <outline=R,G,B,A,WIDTH>words</outline>  <tag=NUMBER>for getNodesByTag</tag>
///   <img=FRAME>  <scale=2><img=FRAME></scale>  <link=words|URL>
/// What stays open holds for the next text too. Other tags do nothing, and a < that begins none is shown.
class RichText : public Widget {
public:
  explicit RichText(TextStyle style = themeText("body"), Vec2 area = {300, 0});
  /// Each "%s" shows the next value as it stands: what players wrote is never markup.
  void setString(const std::string& markup, const std::vector<std::string>& values = {});
  void setTextAlignStyle(Align);
  void adapterRenderSize();  // shrinks to the text, until the next one
  void setFlippedX(bool);
  std::vector<Node*> getNodesByTag(int) const;
  size_t getLineNum() const { return _lines.size(); }
  float getMaxWidth() const;
  float getTotalHeight() const;

protected:
  std::shared_ptr<Widget> blank() const override;
  void resized(Vec2 before) override;

private:
  struct Outline {
    Color color;
    float width = 0;
  };
  struct Part {
    Node* node;
    float x;
  };
  struct Line {
    std::vector<Part> parts;
    float pen = 0, height = 0;  // pen: where the next part stands
    float width() const;
  };
  void tag(const std::string& body);
  void text(const std::string&);
  void words(const std::string&);
  void block(const std::string&);
  void write(std::string text, bool whole);
  void image(const std::string& frame);
  void link(const std::string& words, const std::string& url);
  std::shared_ptr<Label> label(const std::string& text) const;
  void put(std::shared_ptr<Node>);
  void breakLine() { _lines.emplace_back(); }
  float room() const { return size.x - _lines.back().pen; }
  void place();

  TextStyle _style;  // of a word
  Align _align;
  Vec2 _area;  // for the lines; a height of 0 follows them
  std::vector<Line> _lines{1};
  std::vector<Color> _color;  // of open tags, the last one holds
  std::vector<Outline> _outline;
  std::vector<float> _scale;
  std::vector<int> _tag;
};

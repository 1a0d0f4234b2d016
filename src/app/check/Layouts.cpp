#include <algorithm>
#include <array>
#include <filesystem>
#include <functional>
#include <pugixml.hpp>
#include <utility>

#include "engine/core/Core.h"
#include "engine/core/Files.h"
#include "engine/ui/Widget.h"
#include "gen/tables/building_data_building_order.h"
#include "gen/tables/technology_index.h"
#include "src/app/check/Check.h"

namespace {

// A layout that is still to come is no fault here: it is one where the code names it.

/// A text in the source, and what is done with it.
struct Literal {
  std::string text;
  int line = 0, column = 0;
  std::string call;  // the function that takes it
  int argument = 0;  // as its first, second, ...
  std::string from;  // what stands before it, when it is the second: `row` in ui(row, "Text_name")
  int function = 0;  // the how-manyth of the file
  bool goesOn = false, continues = false;  // a "+" stands behind it, before it
};

/// Enough of C++ to find its texts.
std::vector<Literal> literals(const std::string& source) {
  struct Call {
    std::string name;
    int argument = 0;
    size_t begin = 0;
    std::string first;
  };
  std::vector<Literal> all;
  std::vector<Call> calls{{}};
  std::string word, beforeAngle;  // `ui<Text>(` is a call of ui
  int line = 1, function = 0;
  size_t lineStart = 0;
  char last = ' ';  // that is no blank
  auto isWord = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; };
  auto skipTo = [&](size_t at, const char* end) { return std::min(source.find(end, at), source.size() - 1); };
  for (size_t i = 0; i < source.size(); ++i) {
    char c = source[i];
    if (c == '\n') ++line, lineStart = i + 1;
    if (std::isspace(static_cast<unsigned char>(c))) continue;
    if (source.compare(i, 2, "//") == 0) {
      i = skipTo(i, "\n") - 1;
      continue;
    }
    if (isWord(c)) {
      size_t end = i;
      while (end < source.size() &&
             (isWord(source[end]) || (source[end] == '\'' && std::isdigit(static_cast<unsigned char>(c)))))
        ++end;
      word = source.substr(i, end - i);
      i = end - 1;
    } else if (c == '\'') {
      i = skipTo(i + (source[i + 1] == '\\' ? 3 : 2), "'");
    } else if (c == '"') {
      auto& call = calls.back();
      Literal literal{"", line, int(i - lineStart) + 1, call.name, call.argument, call.first, function};
      while (++i < source.size() && source[i] != '"') literal.text += source[i] == '\\' ? source[++i] : source[i];
      literal.continues = last == '+';
      literal.goesOn = source.find_first_not_of(" \n", i + 1) == source.find('+', i + 1);
      all.push_back(std::move(literal));
    } else if (c == '<') {
      beforeAngle = word;
    } else if (c == '>') {
      word = beforeAngle;
    } else if (c == '(' || c == '{' || c == '[') {
      calls.push_back({std::exchange(word, ""), 0, i + 1, ""});
    } else if ((c == ')' || c == '}' || c == ']') && calls.size() > 1) {
      calls.pop_back();
      if (c == '}' && i - lineStart <= 2) function++;  // it ends where its own indentation does
    } else if (c == ',') {
      auto& call = calls.back();
      if (!call.argument++) call.first = source.substr(call.begin, i - call.begin);
    }
    last = c;
  }
  return all;
}

bool anyNode(Node& from, const std::function<bool(Node&)>& good) {
  return good(from) || std::ranges::any_of(from.children(), [&](auto& child) { return anyNode(*child, good); });
}

/// A path may be the beginning of names that the code completes: "Panel_slot" + number.
bool leads(Node& from, const Literal& path) {
  if (!path.goesOn) return findByPath(from, path.text);
  auto slash = path.text.rfind('/');
  auto* parent = slash == path.text.npos ? &from : findByPath(from, path.text.substr(0, slash));
  auto begun = path.text.substr(slash + 1);
  if (begun.ends_with('#')) begun.pop_back();  // the how-manyth of them
  return parent && anyNode(*parent, [&](Node& node) { return node.name.starts_with(begun); });
}

/// A list keeps its row aside until it has something to show.
void showRows(Node& from) {
  if (auto* list = dynamic_cast<List*>(&from)) list->setRows(1, [](Widget&, size_t) {});
  for (auto& child : std::vector(from.children())) showRows(*child);
}

class Layouts {
public:
  explicit Layouts(Findings& findings) : _findings(findings) {
    for (auto& file : files().list("res/ui", ".xml"))
      if (!file.ends_with("theme.xml") && !file.ends_with(".skel.xml")) _names.insert(file);
  }

  /// What the loader finds wrong, and the pictures that are named.
  void load() {
    auto log = std::exchange(logSink, [&](bool warning, const std::string& line) {
      bool templateFromCode = line.ends_with("has no template for its rows");
      if (warning && line.starts_with("ui: ") && !templateFromCode) _findings.faults.push_back(line.substr(4));
    });
    for (auto& name : _names) showRows(*(_trees[name] = loadLayout(name)));
    logSink = log;
    for (auto* ending : {".xml", ".plist"})
      for (auto& name : files().list("res", ending)) art(name);
  }

  /// The layouts, widgets and files that the code names. The files of a folder share what any of them loads.
  void code() {
    std::map<std::string, std::set<std::string>> layouts;  // by folder
    std::map<std::string, std::vector<Literal>> sources;
    for (auto* ending : {".h", ".cpp"})
      for (auto& source : files().list("src", ending)) {
        auto& texts = sources[source] = literals(files().read(source).value_or(""));
        for (auto& text : texts) checkFile(source, text, layouts[std::filesystem::path(source).parent_path()]);
      }
    for (auto& [source, texts] : sources) {
      auto known = layouts[std::filesystem::path(source).parent_path()];
      if (known.empty()) continue;
      for (auto& text : texts)  // a screen may build on one of another folder
        if (text.text.ends_with("Layer.h"))
          known.merge(std::set(layouts[std::filesystem::path(text.text).parent_path()]));
      checkPaths(source, texts, known);
    }
  }

  /// The nodes that tables name.
  void tables() {
    for (auto& slot : tables::building_data_building_order)
      needsNode("Scene/citymap", slot.Node_mark, "building_data_building_order", slot.id, "Node_mark");
    for (auto& unit : tables::technology_index)
      for (auto& [group, tree] : {std::pair{1, "res"}, {2, "basedevelop"}, {3, "military"}, {6, "basedef"}})
        if (unit.Group == group)
          needsNode("Layer/city_build_tech_1_" + std::string(tree), unit.Display_node, "technology_index", unit.id,
                    "Display_node");
  }

private:
  /// A text that names a layout, which its folder then `loads`, or art.
  void checkFile(const std::string& source, const Literal& literal, std::set<std::string>& loads) {
    Place at{source, literal.line, literal.column};
    auto& text = literal.text;
    if (text.starts_with("res/ui/"))  // a name, or the beginning of several
      for (auto& name : _names)
        if (name.starts_with(text)) loads.insert(name);
    if (literal.goesOn || literal.continues || text[0] == '.' || literal.call == "ends_with") return;
    if (text.ends_with(".xml") && !text.ends_with(".skel.xml")) {
      auto name = text.starts_with("res/") ? text : "res/" + text;
      _findings.mustBe(at, name, _names, "layout");
      if (_names.contains(name)) loads.insert(name);
    } else if (isArt(text)) {
      _findings.needsArt(std::filesystem::path(source).parent_path().filename(), text.substr(text[0] == '#'));
    }
  }
  /// The widgets that a file names, in the layouts that may be meant.
  void checkPaths(const std::string& source, const std::vector<Literal>& texts, const std::set<std::string>& layouts) {
    const auto where = *layouts.begin() + (layouts.size() > 1 ? " and others" : "");
    auto fault = [&](const Literal& path) {
      _findings.fault({source, path.line, path.column}, "no widget " + path.text + " in " + where);
    };
    std::map<std::pair<int, std::string>, std::vector<const Literal*>> rows;  // by what the paths begin at
    for (auto& text : texts) {
      if (!isPath(text)) continue;
      // What a pointer leads to may be another widget from line to line.
      bool named = text.from.find_first_of("*.(") == text.from.npos;
      if (text.argument) rows[{named ? text.function : -text.line, text.from}].push_back(&text);
      else if (std::ranges::none_of(layouts, [&](auto& layout) { return leads(*_trees.at(layout), text); }))
        fault(text);
    }
    for (auto& [from, paths] : rows)
      for (auto* path : missing(layouts, paths)) fault(*path);
  }

  void needsNode(const std::string& layout, const std::string& name, const std::string& table, int key,
                 std::string_view column) {
    auto tree = _trees.find("res/ui/" + layout + ".xml");
    if (tree != _trees.end() && !anyNode(*tree->second, [&](Node& node) { return node.name == name; }))
      _findings.fault(placeOf(table, key, column), "no node " + name + " in " + tree->first);
  }
  static bool isArt(std::string_view text) {
    constexpr std::array endings{".png", ".plist", ".skel.xml", ".fnt", ".tmx", ".wav", ".mp3", ".ogg"};
    return std::ranges::any_of(endings, [&](auto* ending) { return text.ends_with(ending); });
  }
  static bool isPath(const Literal& text) {
    return !text.continues &&
           ((text.call == "ui" && text.argument < 2) || (text.call == "onRelease" && text.argument == 0));
  }
  /// Paths that begin at one widget, such as the rows of a list, have to lead on from one and the same. Answers those
  /// that the best one lacks.
  std::vector<const Literal*> missing(const std::set<std::string>& layouts, const std::vector<const Literal*>& paths) {
    auto least = paths;
    for (auto& layout : layouts)
      anyNode(*_trees.at(layout), [&](Node& node) {
        std::vector<const Literal*> lacks;
        for (auto* path : paths)
          if (!leads(node, *path)) lacks.push_back(path);
        if (lacks.size() < least.size()) least = lacks;
        return least.empty();
      });
    return least;
  }
  void art(const std::string& file) {
    pugi::xml_document content;
    content.load_string(files().read(file).value_or("").c_str());
    if (content.child("Sheet")) return;
    std::function<void(pugi::xml_node)> visit = [&](pugi::xml_node node) {
      for (auto attribute : node.attributes()) {
        std::string text = attribute.value();
        constexpr std::string_view plays = "sfx@";  // what a timeline's event lets a widget do
        if (auto at = text.find(plays); at != text.npos) text = "sound/" + text.substr(at + plays.size());
        if (isArt(text)) _findings.needsArt("ui", text);
      }
      for (auto child : node.children()) visit(child);
    };
    visit(content);
  }

  Findings& _findings;
  std::set<std::string> _names;
  std::map<std::string, std::shared_ptr<Widget>> _trees;
};

}  // namespace

void checkLayouts(Findings& findings) {
  Layouts layouts(findings);
  layouts.load();
  layouts.code();
  layouts.tables();
}

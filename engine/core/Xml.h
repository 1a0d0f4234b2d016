#pragma once
#include <optional>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Geometry.h"

/// A warning that is given once, however often its cause comes back.
void warnOnce(const std::string& domain, const std::string& what);

/// An XML file found through the search paths. What is wrong with it is said once, with file and line.
class XmlFile {
public:
  XmlFile(std::string domain, std::string name);  // missing or broken: said, and without content
  pugi::xml_node root() const { return _content.document_element(); }
  const std::string& name() const { return _name; }
  void fault(pugi::xml_node at, const std::string& what) const;

private:
  size_t line(ptrdiff_t offset) const;
  std::string _domain, _name, _text;
  pugi::xml_document _content;
};

/// What an element says, read by type. A value of another form is said with its line, and counts as absent.
class Attributes {
public:
  Attributes(const XmlFile& file, pugi::xml_node element) { inherit(file, element); }
  /// Asked where the earlier ones are silent.
  void inherit(const XmlFile& file, pugi::xml_node from) { _sources.push_back({&file, from}); }

  bool has(const char* name) const { return find(name).value; }
  std::string word(const char* name, std::string otherwise = {}) const;
  float number(const char* name, float otherwise = 0) const;
  int whole(const char* name, int otherwise = 0) const;
  bool flag(const char* name, bool otherwise = false) const;
  Vec2 pair(const char* name, Vec2 otherwise = {}) const;  // one number stands for both
  Color color(const char* name, Color otherwise = {}) const;
  size_t choice(const char* name,
                std::initializer_list<std::string_view> words) const;             // which one; the first is the default
  std::vector<float> numbers(const char* name, size_t least, size_t most) const;  // empty: absent
  void fault(const std::string& what) const { _sources[0].file->fault(_sources[0].element, what); }
  void reportUnknown() const;  // attributes that nobody has asked for

private:
  struct Source {
    const XmlFile* file;
    pugi::xml_node element;
  };
  struct Found {
    pugi::xml_attribute value;
    const Source* in = nullptr;
  };
  Found find(const char* name) const;
  std::vector<Source> _sources;
  mutable std::vector<std::string_view> _asked;
};

std::optional<std::vector<float>> readNumbers(std::string_view);  // parted by blanks; none: something else stands there
std::optional<Color> readColor(std::string_view);                 // #RRGGBB or #RRGGBBAA

#pragma once
#include <array>
#include <map>
#include <set>

#include "engine/net/Record.h"

namespace server {

/// Carries what the file keeps to text and back. A struct lists its fields once:
///   struct Quests {
///     static constexpr auto name = "quests";
///     std::vector<Open> open;
///     std::set<int> rewarded;
///     void fields(Fields& f) { f("open", open), f("rewarded", rewarded); }
///   };
/// Fields are numbers, texts, wire records, such structs, and lists, arrays, sets, pairs and maps of all these. What an
/// older text lacks keeps its default.
class Fields {
public:
  template <class T>
  static std::string write(const T& value) {
    Fields fields;
    fields.value(const_cast<T&>(value));
    return std::move(fields._text);
  }
  /// False when the text is none of ours: the value is then what it was.
  template <class T>
  static bool read(const std::string& text, T& value) {
    Fields fields(text);
    if (!fields._at) return false;
    fields.value(value);
    return true;
  }

  template <class T>
  void operator()(const char* name, T& field) {
    if (!enter(name)) return;
    value(field);
    leave();
  }

private:
  struct Tree;  // of a text that is read
  Fields() = default;
  explicit Fields(const std::string& text);

  void value(std::string&);
  void value(bool&);
  void value(double&);
  template <class T>
  requires(std::integral<T> || std::is_enum_v<T>) void value(T& number) { number = T(whole(int64_t(number))); }
  template <class T>
  requires requires { T::type.fields; }
  void value(T& record) { wire(T::type, &record); }
  template <class T>
  requires requires(T& t, Fields& f) { t.fields(f); }
  void value(T& all) {
    begin('{');
    all.fields(*this);
    end('}');
  }
  template <class A, class B>
  void value(std::pair<A, B>& pair) {
    begin('[');
    item(0, pair.first), item(1, pair.second);
    end(']');
  }
  template <class T, size_t n>
  void value(std::array<T, n>& all) {
    items(all);
  }
  template <class T>
  void value(std::vector<T>& all) {
    if (reads()) all = std::vector<T>(size());
    items(all);
  }
  template <class T>
  void value(std::set<T>& all) {
    std::vector<T> list(all.begin(), all.end());
    value(list);
    if (reads()) all = {list.begin(), list.end()};
  }
  template <class K, class T>
  void value(std::map<K, T>& all) {
    if (!reads()) return items(all);
    all.clear();
    for (size_t i = 0, count = size(); i < count; i++) {
      std::pair<K, T> entry;
      item(i, entry);
      all.insert(std::move(entry));
    }
  }
  template <class List>
  void items(List& all) {
    begin('[');
    size_t i = 0;
    for (auto& one : all) item(i++, one);
    end(']');
  }
  template <class T>
  void item(size_t i, T& one) {
    if (!enter(i)) return;
    if constexpr (std::is_const_v<T>) value(const_cast<std::remove_const_t<T>&>(one));  // a map's key, to be written
    else value(one);
    leave();
  }

  bool reads() const { return bool(_tree); }
  bool enter(const char* name);  // false when it is not there to be read
  bool enter(size_t item);
  void leave();
  void begin(char bracket);
  void end(char bracket);
  size_t size() const;  // of the list that is read
  int64_t whole(int64_t);
  void wire(const RecordType&, void* record);

  std::string _text;  // what is written
  std::shared_ptr<Tree> _tree;
  const void* _at = nullptr;  // where it is read
  std::vector<const void*> _above;
};

}  // namespace server

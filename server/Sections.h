#pragma once
#include <any>

#include "server/Fields.h"

namespace server {

/// What features keep beside the snapshot's records: structs with a name and fields. `player.own<Quests>().open`
class Sections {
public:
  static constexpr int none = -1;  // of a section that there is only once
  template <class T>
  T& get(bool toChange, int number = none) {
    auto& section = find(T::name, number);
    section.used |= toChange;
    if (!section.value.has_value()) {
      T value;
      Fields::read(section.text, value);
      section.value = std::move(value);
      section.write = [](const std::any& value) { return Fields::write(*std::any_cast<T>(&value)); };
    }
    return *std::any_cast<T>(&section.value);
  }
  void load(const std::string& name, std::string text) { _all[name].text = std::move(text); }

  /// Each that has become another since it was kept last.
  void changed(const std::function<void(const std::string& name, const std::string& text)>&);
  void keep();  // what `changed` told stands in the file now
  void undo();  // back to what was kept

private:
  struct Section {
    std::any value;  // empty until somebody asks
    std::string (*write)(const std::any&) = nullptr;
    std::string text, next;  // as it stands in the file, and as it is to stand there
    bool used = false;       // since it was kept
  };
  Section& find(std::string_view name, int number);
  std::map<std::string, Section, std::less<>> _all;
};

}  // namespace server

#pragma once
#include "engine/core/Core.h"
#include "src/app/Services.h"

/// Figures, sheets and sounds, held for as long as somebody who asked for them stands. A tag is the one who asks.
class ResLoader : public Owner {
public:
  // Queued until loadExcute, unless wanted now. `loaded` is told then, or at once when the tag already holds the file.
  void addAnimRes(const std::string& file, const std::string& tag, Callback<> loaded = {}, bool now = false) {
    add({anim, file, loaded}, tag, now);
  }
  void addPlistRes(const std::string& file, const std::string& tag, Callback<> loaded = {}, bool now = false) {
    add({plist, file, loaded}, tag, now);
  }
  void addSoundRes(const std::string& file, const std::string& tag, Callback<> loaded = {}, bool now = false) {
    add({sound, file, loaded}, tag, now);
  }
  void loadExcute(const std::string& tag);
  void releaseExcute(const std::string& tag);  // but what another tag holds or waits for

private:
  enum Kind { anim, plist, sound };
  struct Entry {
    Kind kind;
    std::string file;
    Callback<> loaded;
  };
  struct Tag {
    std::vector<Entry> waiting, held;
  };
  void add(Entry, const std::string& tag, bool now);
  static void load(const Entry&);
  static void release(const Entry&);
  std::map<std::string, Tag> _tags;
};

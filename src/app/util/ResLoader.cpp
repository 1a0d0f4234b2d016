/*
 * Loads armatures, pictures and sounds in groups, each under a tag. A file is loaded by `add` at
 * once or waits for loadExcute, and is then held by its tag. releaseExcute lets go of what a tag
 * holds, except for files that another tag still lists.
 */
#include "src/app/util/ResLoader.h"

#include "engine/scene/Armature.h"
#include "src/framework/audio.h"

void ResLoader::add(Entry entry, const std::string& tag, bool now) {
  if (entry.kind == sound && entry.file.find("-1") != entry.file.npos) return;  // how the tables say that there is none
  auto& [waiting, held] = _tags[tag];
  // A file that this tag holds is not loaded again, but its `loaded` is called all the same.
  if (std::ranges::find(held, entry.file, &Entry::file) != held.end()) return entry.loaded();
  if (!now) return waiting.push_back(std::move(entry));
  load(entry);
  held.push_back(entry);
  entry.loaded();
}

void ResLoader::loadExcute(const std::string& tag) {
  // The waiting list is taken out first and the tag looked up anew each time, so `loaded` can add
  // further entries during the loop.
  for (auto& entry : std::exchange(_tags[tag].waiting, {})) {
    load(entry);
    _tags[tag].held.push_back(entry);
    entry.loaded();
  }
}

void ResLoader::releaseExcute(const std::string& tag) {
  auto wanted = [&](const std::string& file) {
    return std::ranges::any_of(_tags, [&](auto& other) {
      auto has = [&](auto& list) { return std::ranges::find(list, file, &Entry::file) != list.end(); };
      // What another tag is still waiting for counts too, so it need not be read again soon after.
      return other.first != tag && (has(other.second.waiting) || has(other.second.held));
    });
  };
  for (auto& entry : std::exchange(_tags[tag].held, {}))
    if (!wanted(entry.file)) release(entry);
}

void ResLoader::load(const Entry& entry) {
  if (entry.kind == anim) armatures::load(entry.file);
  else if (entry.kind == plist) pictures::load(entry.file);
  else audio::preloadSound(entry.file);
}

void ResLoader::release(const Entry& entry) {
  if (entry.kind == anim) armatures::release(entry.file);
  else if (entry.kind == plist) pictures::release(entry.file);
  else audio::unloadSound(entry.file);
}

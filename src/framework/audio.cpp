/*
 * Passes music and effects on to the engine's sounds, unless the player's switches forbid it or
 * the file name is empty. `played` collects the effects begun since clearTable, which must run
 * each frame, or an effect could not start a second time.
 */
#include "src/framework/audio.h"

#include <set>

#include "engine/audio/Audio.h"
#include "engine/core/Core.h"
#include "engine/device/Device.h"

namespace audio {
namespace {
std::set<std::string> played;  // since the frame began
std::string music;

bool named(const std::string& file) {
  if (file.empty()) warn("sound", "no file name");
  return !file.empty();
}
}  // namespace

void playMusic(const std::string& file, bool loop) {
  if (!musicFlag || !named(file)) return;
  stopMusic();
  music = file;
  sounds().playMusic(file, loop);
}

void stopMusic() {
  music.clear();
  sounds().stopMusic();
}

const std::string& musicFileName() { return music; }

int playSound(const std::string& file, bool loop) {
  // The insertion is tested last, so a muted or nameless request does not enter the file in
  // `played`.
  if (!sfxFlag || !named(file) || !played.insert(file).second) return 0;
  return sounds().playEffect(file, loop && !device().android());
}

void clearTable() { played.clear(); }

void preloadSound(const std::string& file) {
  if (named(file)) sounds().preload(file);
}

void unloadSound(const std::string& file) {
  if (named(file)) sounds().unload(file);
}
}  // namespace audio

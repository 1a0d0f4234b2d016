#pragma once
#include <string>

/// The rules of sound: a file starts at most once a frame, however many screens ask for it, and effects never loop on
/// Android.
namespace audio {
inline constexpr const char* clickSound = "sound/common_click_feedback.mp3";

void playMusic(const std::string& file, bool loop = true);
void stopMusic();
const std::string& musicFileName();                         // what plays now; empty when nothing does
int playSound(const std::string& file, bool loop = false);  // a handle; 0 when it did not start
void clearTable();                                          // a new frame begins
void preloadSound(const std::string& file);
void unloadSound(const std::string& file);
inline bool musicFlag = true, sfxFlag = true;  // the player's switches
}  // namespace audio

/*
 * Plays one piece of music at a time and up to 32 effects through SDL_mixer. A request for music
 * only fills `next`; update starts it once the former piece is silent, so update has to run each
 * frame. Effects are loaded at their first use and kept by file name until unload, forget or the
 * destructor frees them. `open` and `paused` are shared by both kinds: without the first nothing
 * is loaded, and during the second nothing new starts.
 */
#include "engine/audio/Audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <array>
#include <map>
#include <optional>
#include <utility>

#include "engine/core/Files.h"
#include "engine/core/Xml.h"

static constexpr int channels = 32;
// In whole numbers 128 * 6 / 10 is 76. With 6 / 10 in brackets it would be 0, and every effect
// silent.
static constexpr int effectVolume = MIX_MAX_VOLUME * 6 / 10;  // several at once, and the music, have to fit in
static constexpr int fadeInTime = 300, fadeOutTime = 250;     // milliseconds

/// Asked before SDL is: the system's sound library writes a page of complaints where there is nothing to play on.
static bool mayHaveDevice() {
#if defined(__linux__) && !defined(__ANDROID__)
  std::error_code ignored;
  auto there = [&](const std::filesystem::path& path) { return std::filesystem::exists(path, ignored); };
  const char* own = std::getenv("XDG_RUNTIME_DIR");
  return std::getenv("SDL_AUDIODRIVER") || std::getenv("PULSE_SERVER") || there("/dev/snd") ||
         (own && (there(std::filesystem::path(own) / "pulse") || there(std::filesystem::path(own) / "pipewire-0")));
#else
  return true;
#endif
}

struct Audio::Mixer {
  bool open = false;                          // else there is no device, and all is silent
  // A name stays with a null chunk after a failed load, so that later plays neither search for nor
  // load the file again until unload takes the entry out.
  std::map<std::string, Mix_Chunk*> effects;  // none: it can't be played, which was said
  Mix_Music* music = nullptr;
  struct Piece {
    std::string file;
    bool loop;
  };
  std::optional<Piece> next;
  // An entry outlives its sound, until the channel is used again. `last` is raised before it is
  // handed out, so handles begin at 1 and 0 stays free for failure.
  std::array<int, channels> handles{};  // what each channel plays
  int last = 0;
  bool paused = false;

  Mixer() {
    if (!mayHaveDevice() || SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return;
    open = Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, 1024) == 0;
    if (!open) {
      SDL_QuitSubSystem(SDL_INIT_AUDIO);
      return;
    }
    Mix_AllocateChannels(channels);
    Mix_Volume(-1, effectVolume);
  }
  ~Mixer() {
    if (!open || !SDL_WasInit(SDL_INIT_AUDIO)) return;  // whoever ended SDL has ended the sound too
    // Chunks and music go before Mix_CloseAudio, while the mixer that they belong to is still
    // there.
    for (auto& [name, chunk] : effects) Mix_FreeChunk(chunk);
    dropMusic();
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  void dropMusic() {
    Mix_HaltMusic();  // else freeing waits until it has faded out
    if (auto* old = std::exchange(music, nullptr)) Mix_FreeMusic(old);
  }
  static std::string find(const std::string& file) {
    auto path = files().find(file);
    if (!path) warnOnce("sound", file + " is missing");
    return path ? path->string() : "";
  }
  Mix_Chunk* effect(const std::string& file) {
    auto [at, isNew] = effects.try_emplace(file);
    if (!isNew) return at->second;
    auto path = find(file);
    // Three cases end here: no device, a missing file, which find has reported, and a chunk that
    // loaded. Only a file that SDL_mixer refuses goes on to the package's copy.
    if (!open || path.empty() || (at->second = Mix_LoadWAV(path.c_str()))) return at->second;
    warnOnce("sound", file + ": " + Mix_GetError());
    if (files().passOver(file)) at->second = Mix_LoadWAV(find(file).c_str());
    return at->second;
  }
};

Audio& sounds() {
  static Audio all;
  return all;
}

Audio::Audio() : _mixer(std::make_unique<Mixer>()) {}
Audio::~Audio() = default;

void Audio::playMusic(const std::string& file, bool loop) {
  stopMusic();
  if (!_mixer->open || Mixer::find(file).empty()) return;
  _mixer->next = {file, loop};
  update();
}

void Audio::stopMusic() {
  _mixer->next.reset();
  // `music` stays set, since it is still being read while it fades. dropMusic frees it when the
  // next piece begins.
  if (_mixer->music) Mix_FadeOutMusic(fadeOutTime);
}

void Audio::update() {
  if (!_mixer->next || _mixer->paused || Mix_PlayingMusic()) return;
  // Emptied before loading, so that a piece that fails is not tried again each frame.
  auto piece = *std::exchange(_mixer->next, std::nullopt);
  _mixer->dropMusic();
  _mixer->music = Mix_LoadMUS(Mixer::find(piece.file).c_str());
  if (!_mixer->music && files().passOver(piece.file)) _mixer->music = Mix_LoadMUS(Mixer::find(piece.file).c_str());
  // Here 1 plays the piece once. For Mix_PlayChannel the number counts repeats, so once is 0
  // there.
  if (!_mixer->music || Mix_FadeInMusic(_mixer->music, piece.loop ? -1 : 1, fadeInTime) != 0)
    warnOnce("sound", piece.file + ": " + Mix_GetError());
}

int Audio::playEffect(const std::string& file, bool loop) {
  auto* chunk = _mixer->paused ? nullptr : _mixer->effect(file);
  int channel = chunk ? Mix_PlayChannel(-1, chunk, loop ? -1 : 0) : -1;
  if (channel < 0 || channel >= channels) return 0;  // as many as that at once: one more would not be heard
  return _mixer->handles[size_t(channel)] = ++_mixer->last;
}

void Audio::stopEffect(int handle) {
  // Handle 0 is left out, because channels that were never used hold 0 and would all match.
  for (int i = 0; i < channels && handle; i++)
    if (_mixer->handles[size_t(i)] == handle) Mix_HaltChannel(i);
}

void Audio::preload(const std::string& file) { _mixer->effect(file); }

void Audio::unload(const std::string& file) {
  auto found = _mixer->effects.find(file);
  if (found == _mixer->effects.end()) return;
  if (found->second) Mix_FreeChunk(found->second);  // falls silent where it plays
  _mixer->effects.erase(found);
}

void Audio::forget() {
  while (!_mixer->effects.empty()) unload(std::string(_mixer->effects.begin()->first));
}

void Audio::pause() {
  // Set even without a device. Music asked for meanwhile waits in `next` for an update after
  // resume; effects asked for meanwhile are dropped.
  _mixer->paused = true;
  if (!_mixer->open) return;
  Mix_Pause(-1);
  Mix_PauseMusic();
}
void Audio::resume() {
  _mixer->paused = false;
  if (!_mixer->open) return;
  Mix_Resume(-1);
  Mix_ResumeMusic();
}

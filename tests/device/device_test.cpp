/*
 * Plays generated sounds through SDL's disk driver, which writes the mix to a file, so that a test
 * can look for sound without a loudspeaker. The driver is chosen by environment variables, which
 * must be set before an Audio is made. Music is followed by asking SDL_mixer for its state, and
 * the last test reads the device's key from a folder several times over.
 */
#include <SDL.h>
#include <SDL_mixer.h>

#include <cmath>

#include "engine/audio/Audio.h"
#include "engine/device/Device.h"
#include "tests/ui/Stage.h"

// A WAV file in memory: one channel of 16 bits at 44100 samples a second, hence 88200 bytes a
// second, and tone(44100) lasts one second. The 36 counts what follows the size field besides the
// samples: 4 for WAVE, 24 for the fmt chunk, 8 for the head of the data chunk.
static std::string tone(int samples) {
  // Lowest byte first, as RIFF wants it: number(16, 4) gives the bytes 16, 0, 0, 0.
  auto number = [](uint32_t v, int bytes) {
    std::string s;
    for (int i = 0; i < bytes; i++) s += char(v >> (8 * i));
    return s;
  };
  std::string data;
  for (int i = 0; i < samples; i++) data += number(uint32_t(int(20000 * std::sin(i * .1))), 2);
  return "RIFF" + number(uint32_t(36 + data.size()), 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) +
         number(44100, 4) + number(88200, 4) + number(2, 2) + number(16, 2) + "data" +
         number(uint32_t(data.size()), 4) + data;
}

TEST_F(Stage, soundIsHeard) {
  auto mix = folder / "mix.raw";  // what would go to the loudspeaker
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", mix.c_str(), 1);
  setenv("SDL_DISKAUDIODELAY", "1", 1);
  {
    Audio audio;
    int beep = audio.playEffect(file("beep.wav", tone(44100)), true);
    EXPECT_NE(beep, 0);
    bool heard = false;
    for (int i = 0; i < 5000 && !heard; i++) {
      SDL_Delay(1);
      auto bytes = readFile(mix).value_or("");
      heard = std::ranges::any_of(bytes, [](char c) { return c != 0; });
    }
    EXPECT_TRUE(heard);
    audio.stopEffect(beep);
    audio.pause();
    EXPECT_EQ(audio.playEffect("beep.wav"), 0);
    audio.resume();
    EXPECT_NE(audio.playEffect("beep.wav"), 0);
    audio.unload("beep.wav");
    file("broken.wav", "RIFFnothing");
    for (int i = 0; i < 2; i++) {
      EXPECT_EQ(audio.playEffect("broken.wav"), 0);
      EXPECT_EQ(audio.playEffect("none.wav"), 0);
      audio.playMusic("none.mp3");
    }
    auto said = expected();
    // Six calls fail and three lines are said: one for each file, not one for each try.
    EXPECT_EQ(std::ranges::count(said, '\n'), 3) << said;
    EXPECT_NE(said.find("sound: broken.wav: "), said.npos) << said;
  }
  setenv("SDL_AUDIODRIVER", "none at all", 1);  // without a device all goes on
  Audio silent;
  EXPECT_EQ(silent.playEffect("beep.wav"), 0);
  silent.playMusic("beep.wav");
  silent.pause();
}

TEST_F(Stage, musicFadesOutBeforeTheNextBegins) {
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", (folder / "mix.raw").c_str(), 1);
  setenv("SDL_DISKAUDIODELAY", "1", 1);
  file("long.wav", tone(441000));
  Audio audio;
  auto until = [&](Mix_Fading fading, int playing) {
    auto there = [&] { return Mix_FadingMusic() == fading && Mix_PlayingMusic() == playing; };
    // Waits on the mixer's own thread, for 5000 rounds at most, so a fade that never ends fails
    // the test and does not hang it.
    for (int i = 0; i < 5000 && !there(); i++) SDL_Delay(1);
    return there();
  };
  audio.playMusic("long.wav");
  EXPECT_TRUE(until(MIX_NO_FADING, 1));
  audio.playMusic("long.wav");
  EXPECT_EQ(Mix_FadingMusic(), MIX_FADING_OUT);
  EXPECT_TRUE(until(MIX_NO_FADING, 0));
  // The next piece waits for update(): when the fade has ended, nothing plays until it is called.
  audio.update();
  EXPECT_EQ(Mix_FadingMusic(), MIX_FADING_IN);
  audio.playMusic("long.wav");
  audio.stopMusic();  // also what has not begun yet
  EXPECT_TRUE(until(MIX_NO_FADING, 0));
  audio.update();
  EXPECT_EQ(Mix_PlayingMusic(), 0);
}

TEST_F(Stage, deviceKeepsItsSecret) {
  readDevice(folder, "android");
  EXPECT_EQ(device().platform, "android");
  auto secret = device().secret;
  EXPECT_EQ(secret.size(), 32u);
  readDevice(folder, "");
  EXPECT_EQ(device().secret, secret);
  std::filesystem::remove(folder / "device-key");
  std::filesystem::create_directory(folder / "device-key");  // opens, and cannot be read: it may be another day
  readDevice(folder, "");
  // No new key is made up in place of one that cannot be read now; the secret stays empty and what
  // lies there is left alone.
  EXPECT_EQ(device().secret, "");
  EXPECT_TRUE(std::filesystem::is_directory(folder / "device-key"));
  EXPECT_EQ(device().platform, "linux");
}

#pragma once
#include <memory>
#include <string>

/// Music and effects. Without a sound device everything goes on silently.
class Audio {
public:
  Audio();
  ~Audio();
  void playMusic(const std::string& file, bool loop = true);  // as soon as the last piece has faded out
  void stopMusic();
  void update();                                               // each frame
  int playEffect(const std::string& file, bool loop = false);  // a handle; 0: could not be played
  void stopEffect(int handle);
  void preload(const std::string& file);
  void unload(const std::string& file);
  void forget();  // all effects: their files may have changed
  void pause();   // the app goes to the background: nothing is heard from there
  void resume();

private:
  struct Mixer;
  std::unique_ptr<Mixer> _mixer;
};
Audio& sounds();

#pragma once
#include "engine/scene/Director.h"
#include "src/app/Services.h"
#include "src/app/util/Navigation.h"

/// The application: begins with the login, and switches scenes.
class MyApp : public Owner {
public:
  void run();  // once all services stand

  template <class Scene, class... A>
  void enterScene(A&&... args) {
    enter(make<Scene>(std::forward<A>(args)...));
  }
  template <class Scene, class... A>
  void fadeToScene(float seconds, Color through, A&&... args) {
    enter(make<Scene>(std::forward<A>(args)...), seconds, through);
  }
  /// As the player sees it when a session ends.
  template <class Scene, class... A>
  void GotoScene(A&&... args) {
    fadeToScene<Scene>(.6f, colors::white, std::forward<A>(args)...);
  }
  /// Over the running scene, which sleeps until this one is popped.
  template <class Scene, class... A>
  void PushScene(A&&... args) {
    push(make<Scene>(std::forward<A>(args)...));
  }
  void PopScene();
  /// For a scene whose name somebody handed over.
  void fadeToNamed(const std::string& scene, float seconds, Color through);

  void onEnterBackground();
  void onEnterForeground();
  bool interrupted = false;  // the phone's interrupt flag: lost connections are not mended silently

private:
  template <class Scene, class... A>
  std::shared_ptr<BaseScene> make(A&&... args) {
    finishClosing();
    return utils::makeScreen<Scene>(std::forward<A>(args)...);
  }
  void finishClosing();
  void enter(std::shared_ptr<BaseScene>);
  void enter(std::shared_ptr<BaseScene>, float seconds, Color through);
  void push(std::shared_ptr<BaseScene>);
};

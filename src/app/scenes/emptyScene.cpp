#include "src/app/MyApp.h"
#include "src/app/scenes/Scenes.h"
#include "src/framework/Widgets.h"

/// Black, with the loading layout, while the next scene is being made.
class emptyScene : public BaseScene {
public:
  emptyScene(std::string next, bool) : BaseScene("emptyScene"), _next(std::move(next)) {
    make<ColorLayer>(0, colors::black, display::size);
    add(utils::loadWidget("res/ui/Layer/main_loading.xml")).loop("turn");
  }

private:
  void onShown() override {
    after(.6f, [this] { gApp->fadeToNamed(_next, .6f, colors::black); });
  }
  void onCleanup() override { pictures::release("ui/Texture/loading.png"); }
  std::string _next;
};
OPENS(emptyScene);

#pragma once
#include <gtest/gtest.h>

#include <fstream>

#include "engine/core/Files.h"
#include "engine/scene/Director.h"
#include "engine/ui/Widget.h"

/// A stage without a window, and a folder for the files that a test writes. What is warned of stands in `warnings`, and
/// must be expected.
struct Stage : ::testing::Test {
  Stage() {
    logSink = [this](bool warning, const std::string& line) {
      if (warning) warnings += line + "\n";
    };
    std::filesystem::create_directories(folder);
    files().setRoots(folder, ".");
    director = std::make_unique<Director>();
    director->replaceScene(root = std::make_shared<Node>());
  }
  ~Stage() override {
    EXPECT_EQ(warnings, "");
    root.reset();
    director.reset();
    std::filesystem::remove_all(folder);
    logSink = nullptr;
  }

  std::string file(const std::string& name, const std::string& text) {
    std::filesystem::create_directories((folder / name).parent_path());
    std::ofstream(folder / name) << text;
    files().purge();
    return name;
  }
  /// What lies in a layout of the whole stage.
  Widget& show(const std::string& inside) {
    auto layout = loadLayout(file("screen.xml", "<Layout size=\"640 1136\">\n" + inside + "\n</Layout>"));
    layout->pos = {320, 568};
    return root->add(layout);
  }
  template <class T = Widget>
  T& at(Node& from, std::string_view path) {
    auto* found = dynamic_cast<T*>(findByPath(from, path));
    if (!found) throw std::runtime_error("no " + std::string(path));
    return *found;
  }
  void play(float seconds) {
    for (; seconds > .001f; seconds -= .05f) director->step(.05f);
  }
  /// A finger that goes from one point to the other in `steps` frames, and lifts.
  void swipe(Vec2 from, Vec2 to, int steps = 5) {
    director->touchBegan(1, from);
    for (int i = 1; i <= steps; i++) {
      director->touchMoved({{1, mix(from, to, float(i) / float(steps))}});
      director->step(1 / 60.f);
    }
    director->touchEnded(1, to);
  }
  std::string expected() { return std::exchange(warnings, {}); }

  std::filesystem::path folder = std::filesystem::temp_directory_path() / ("stage-" + std::to_string(getpid()));
  std::shared_ptr<Node> root;
  std::string warnings;
};

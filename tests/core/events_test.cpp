/*
 * Sends one message whose handlers pull down what they stand on: the first destroys the second's
 * owner, so the second must be skipped, and the last destroys the source while it is still
 * sending.
 */
#include <gtest/gtest.h>
#include "engine/core/Core.h"

struct Listener : Owner {
  int heard = 0;
};
constexpr Event<int> changed{"changed"};

TEST(Events, survivesWhatHandlersDo) {
  auto source = std::make_unique<EventSource>();
  auto gone = std::make_unique<Listener>();
  Listener stays;
  source->addEventListener(changed, &stays, [&] { gone.reset(); });
  source->addEventListener(changed, gone.get(), [&](int) { ADD_FAILURE() << "its owner is gone"; });
  source->addEventListener(changed, &stays, [&](int by) {
    stays.heard += by;
    source.reset();
  });
  source->sendMessage(changed, 3);
  EXPECT_EQ(stays.heard, 3);
}

#pragma once
#include <functional>

/// From now on the player is told of what happens by itself, whichever screen is open: lines that go away, pages that
/// open.
void listenForNotices();
/// What the player should read waits until he is home: a battle goes on by itself, and a screen would cover it.
void atHome(std::function<void()> tell);

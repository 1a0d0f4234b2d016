#pragma once
/// From now on the player is told of what happens by itself, whichever screen is open: lines that go away, pages that
/// open.
void listenForNotices();

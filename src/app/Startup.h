#pragma once
#include <functional>
// For whoever runs the client: main, and tests.

void initMgr();   // makes all services, once `director` stands
void endMgr();    // the scene first, then the services in reverse
void endFrame();  // the main loop calls it after each step
/// For a clock that runs as fast as it can: it stands still while requests or a worker are under way, and the local
/// server answers them.
void settle(const std::function<void()>& server);

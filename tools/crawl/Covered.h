#pragma once
#include "tools/crawl/Walker.h"

/// Whether a screen that another one has covered says afterwards what it says when it is opened anew.
void compare(Walker&, const Notebook::Uncovered&);

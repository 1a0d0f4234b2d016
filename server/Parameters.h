#pragma once
#include "common/Parameters.h"

namespace server {
using namespace para;
}

/*
 * Supplies the layout check with an empty body, which adds no findings.
 */
#include "src/app/data/Check.h"
void checkLayouts(Findings&) {}

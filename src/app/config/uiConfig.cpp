/*
 * Sorts resource types and reward ids into kinds numbered from 1, so type 0 becomes 4.
 */
#include "src/app/config/uiConfig.h"

#include "common/Items.h"

int uiConfig::itemMapRes(int item) {
  switch (item) {
    case 0: return 4;
    case 1:
    case 2:
    case 3: return item;
    case rewards::Credits: return 7;
    case rewards::OldExperience:
    case rewards::Experience: return 6;
    default: return 0;
  }
}

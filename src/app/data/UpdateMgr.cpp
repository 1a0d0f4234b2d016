#include "src/app/data/UpdateMgr.h"

#include "engine/core/Files.h"
#include "src/app/Services.h"

void UpdateMgr::traverseDir() {
  std::error_code failed;
  std::filesystem::remove_all(files().writable() / "res", failed);
  if (failed) return warn("update", "old downloads stay: " + failed.message());
  files().purge();
  restart();
}

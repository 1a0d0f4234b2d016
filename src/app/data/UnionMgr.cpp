#include "src/app/data/UnionMgr.h"

#include "src/app/net/NetworkManager.h"
#include "src/app/Services.h"

void UnionMgr::loginSuccess() { networkManager->send2Socket(CSPlayerLoginEndReq{.nOk = 1}); }

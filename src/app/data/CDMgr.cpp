/*
 * Keeps the server's countdowns by id and moves them on locally between messages, with every
 * change of time going through setDone so that the time left always fits the time run.
 */
#include "src/app/data/CDMgr.h"

// Of 60 seconds, 75 run count as 60 with 0 left. A skipped countdown shows 0 but keeps its done,
// so skip(id, false) can bring back the true rest.
static void setDone(Countdown& cd, double seconds) {
  cd.done = std::min<double>(seconds, cd.nAllTime);
  cd.nLeftTime = cd.skipped ? 0 : std::max(0., cd.nAllTime - cd.done);
}

const Countdown* CDMgr::getCDByID(int id) const {
  auto found = cdList.find(id);
  return found == cdList.end() ? nullptr : &found->second;
}

void CDMgr::add(const CDList& list) {
  for (auto& item : list.vCDs) {
    auto& cd = cdList[item._id] = Countdown{item};
    setDone(cd, item.nCurFinTime);
  }
}

bool CDMgr::infoChange(const CDChangeItem& change) {
  if (change.nType == CD_CHANGE_DEL) return cdList.erase(change.nID), false;
  auto found = cdList.find(change.nID);
  if (found == cdList.end()) return false;
  auto& cd = found->second;
  switch (change.nType) {
    case CD_CHANGE_CRUTIME:
      // The server's time replaces the local estimate. Only a training that it sets to exactly its
      // full length is reported as ended.
      setDone(cd, cd.nCurFinTime = change.nChangeTo);
      return change.nChangeTo == cd.nAllTime && cd.function() == CDFUN_TYPE_TRAIN;
    case CD_CHANGE_FINTIME:
      cd.nAllTime = change.nChangeTo;
      setDone(cd, cd.done);
      break;
    case CD_CHANGE_AskedHelpE: cd.nAskedHelp = change.nChangeTo; break;
  }
  return false;
}

void CDMgr::skip(int id, bool over) {
  auto found = cdList.find(id);
  if (found == cdList.end()) return;
  found->second.skipped = over;
  setDone(found->second, found->second.done);
}

void CDMgr::update(double seconds) {
  for (auto& [id, cd] : cdList) setDone(cd, cd.done + seconds);
}

#pragma once

namespace server {

/// Why a request is refused: rows of the table of errors, whose text the player sees. Nothing changes then.
enum Refusal {
  Fine = 0,
  OutOfRange = 1,
  UnknownUser = 3,
  DataFailed = 4,
  NoData = 5,
  BagFull = 6,
  LoggedInElsewhere = 29,
  NameTaken = 34,
  BadMessage = 133,
  NoResources = 134,
  NoCredits = 135,
  NoEnergy = 136,
  NoItem = 137,
  FleetsOut = 10000,
  BadRequest = 10001,
  NeedsOtherLevel = 10002,
  NoRobotFree = 10003,
  NoSpeedUp = 10004,
  BadResource = 20002,
  NotOnMap = 20003,
  BadBuildingType = 20004,
  BadDays = 20005,
  BadPosition = 20006,
  NotNow = 20007,
  NoSuchTask = 20009,
  TaskNotDone = 20010,
  TaskNotOpen = 20011,
  BadInput = 20013,
  InputOutOfRange = 20014,
  NoSuchShip = 20015,
  NoSuchCountdown = 20016,
  NoSuchLevel = 20017,
  NotEnoughShips = 20019,
  NothingToCollect = 20020,
  NotFound = 20026,
  DoneAlready = 20027,
  RobotLeavesEarlier = 20030,
};

}  // namespace server

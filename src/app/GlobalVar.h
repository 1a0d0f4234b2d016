#pragma once
#include <map>
#include <memory>
#include <string>

#include "src/app/Services.h"

struct PushGuideKillMos;

/// Settings, and what the session has learned since the client started. A full restart begins with the defaults again.
class Settings {
public:
  Settings();  // reads res/client.json
  std::string getLanguageCode() const;
  void initParamsClient();  // the tuning values that a table holds
  /// HOST:PORT in place of those of the file, and what the player calls it: nothing when it plays the world in his own
  /// folder. main sets both before the services are made.
  static inline std::string dispatcher, visited;
  static std::string plainAddress(std::string server);  // in small letters, without a dot behind the name
  /// Another spelling for the same server, by which a player may have begun there: this machine has a name and a
  /// number, and older versions took a dot behind a name for a part of it.
  static std::string otherAddress(const std::string& server);

  // Deployment
  std::string Version;                 // of this client; an update of the data may raise it
  std::string phpServer, spareServer;  // the dispatcher's two hosts
  std::string server;  // their common name, as the player spelled it first: tokens and keys are for one server each
  std::string whitelistServer;  // another dispatcher, for whom those two send there
  /// The query. Filled with the host, then token, device, version, model, inner address, country, language, update.
  std::string httpGetServer =
      "http://%s/cgi-bin/"
      "dispatcher?fun=getserip&token=%s&devid=%s&version=%s&deviceModel=%s&innerip=%s&cc=%s&ln=%s&av=%s";
  std::string updateHttp = "http://%s/update/";  // filled with an update host
  std::string updateKey;                         // the public half of the key that signs updates, hexadecimal
  std::string saveKey, signingWord;              // of the save file
  std::string storePage, helpDesk;               // web pages: newer builds; questions and answers
  std::string analyticsKey;                      // names this application to the analytics service

  // Texts
  std::string netWorkErrorText =
      "Oops! It seems our enemy has disrupted the communication as it was linking up between our fleets. "
      "Please wait a few minutes and try re-launching the game.";
  std::string productbuySuccess = "Product bought successfully!!!";

  // Switches
  bool checkGuideFlag = false;                       // no guided tour
  bool checkTutorialFlag = false;                    // no opening story
  bool needFaceBook = false, needGoogleIAP = false;  // on Android: social login; store billing and reviews

  // Learned at login
  std::string CountryCode, LanguageCode, innerip;
  std::string userToken, serverIp, sGameServer, sTKEventName;
  int GamePort = 0;
  int ConnectServerID = 1;     // the game server that the player is on
  int NowDay = 0;              // of the month
  int mcCol = 0, mcRow = 0;    // the player's cell in the grid of servers
  bool needReconncet = false;  // lost connections are mended silently
  int bindType = -1;           // what a social login does: 1 binds, 2 changes the account, -1 nothing

  // As the client runs
  bool showNetErrorBox = false;       // the box about a lost connection is open
  bool MainCityFormUI = false;        // the star map was left: the base looks once a day for an offer
  std::string strFormat;              // the analytics mission under way
  int playerSex = 1;                  // chosen in the story
  std::map<int, int> guideMapObject;  // for the tour: nearest position by kind of map item
  std::shared_ptr<const PushGuideKillMos> guideTrigerData;
  std::string testUsrToken;  // when set, it stands in for the saved token

  // Of the table para_client_client
  int moveCityNeedDiamond = 0;
  int rateLevel = 0;  // of the command centre, at which a rating is asked for
};

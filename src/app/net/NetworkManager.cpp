#include "src/app/net/NetworkManager.h"

#include "engine/core/Clock.h"

static constexpr double heartbeatSeconds = 5;
static constexpr double silentSeconds =
    20;                           // a server that says nothing for so long is lost, also one that does not open
static constexpr int losses = 3;  // in a row, until the player is told

/// The requests that block the screen, and the answers that free it. SCErrorMsg frees it too.
static int answerOf(int request) {
  switch (request) {
    case CSUseGoldspeedToolReq::method: return SCUseGoldspeedToolResp::method;
    case CSUseSpeedToolReq::method: return SCUseSpeedToolResp::method;
    case CSTechGongxianReq::method: return SCTechGongxianResp::method;
    case CSOnlineRewardGetReq::method: return SCOnlineRewardGetResp::method;
    case CSRecommendPlayerToGangReq::method: return SCRecommendPlayerToGangResp::method;
    case CSGangMgrModifyNoticeReq::method: return SCGangMgrModifyNoticeResp::method;
    case CSGetGBattleHistoryInfoReq::method: return SCGetGBattleHistoryInfoResp::method;
    case CSGetGActivtyInfoReq::method: return SCGetGActivtyInfoResp::method;
    case CSGangCDAddHelpReq::method: return SCGangCDAddHelpResp::method;
    case CSTroopGoOutReq::method: return SCTroopGoOutResp::method;
    case CSPlayerGetRewardRep::method: return SCPlayerGetRewardResp::method;
    case CSGetEMailAttachmentsRewardReq::method: return SCGetEMailAttachmentsRewardResp::method;
    case CSShoppingReq::method: return SCShoppingResp::method;
    case CSSetCountryReq::method: return SCSetCountryResp::method;
    case CSRepairIconReq::method: return SCRepairIconResp::method;
    case CSSevenDayRewardReq::method: return SCSevenDayRewardResp::method;
    case CSTechLevelupReq::method: return SCTechLevelupResp::method;
    case CSSMShopBuyReq::method: return SCSMShopBuyResp::method;
    case CSDelDeviceIDReq::method: return SCDelDeviceIDResp::method;
    case CSWeakLoginReq::method: return SCWeakLoginData::method;
    case CSJoinGangReq::method: return SCJoinGangResp::method;
    case CSAliensInvadeInfoReq::method: return SCAliensInvadeInfoResp::method;
    default: return 0;
  }
}

void NetworkManager::onSocketConnectClicked(const std::string& host, int port, std::optional<Callback<>> onConnected) {
  close();
  if (onConnected) _onConnected = std::move(*onConnected);
  _buf.init();
  _socket = connect(host, port);
  _state = Connecting;
  _lastHeard = gameClock().seconds();
}

void NetworkManager::close() {
  endWait();
  _connection++;
  _socket.reset();
  _state = Closed;
}

void NetworkManager::update() {
  if (!_socket) return;
  std::string bytes;
  auto socket = _socket->poll(bytes);
  double now = gameClock().seconds();
  if (!bytes.empty()) _lastHeard = now, _retryCounter = 0;

  auto replaced = [this, connection = _connection, alive = life()] {
    return alive.expired() || _connection != connection;
  };
  if (_state == Connecting && (socket == Connection::Open || socket == Connection::Closed)) {
    _state = Connected;
    _lastHeard = now;
    _lastHeartTime = now - heartbeatSeconds;  // the first one goes out below
    _onConnected();
    if (replaced()) return;
  }
  for (auto& packet : _buf.parsePackets(bytes)) {
    receive(packet);
    if (replaced()) return;
  }
  if (socket == Connection::Closed || socket == Connection::Failed || now - _lastHeard > silentSeconds) return lose();
  if (_state != Connected || now - _lastHeartTime < heartbeatSeconds) return;
  _lastHeartTime = now;
  send2Socket(CS_HEARTBEAT{.m_iHeartBeat = int32_t(gameClock().unixTime())});
}

void NetworkManager::receive(const Packet& packet) {
  int method = packet.type->method;
  if (_waitID && (method == answerOf(_waitID) || method == SCErrorMsg::method)) endWait();
  if (!packet.body) return;
  if (auto* beat = packet.as<SC_HEARTBEAT>()) {
    _lastHeartTime = gameClock().seconds();
    hooks.serverTime(beat->nTimeStamp);
  } else packet.type->sendMessage(*this, packet.body.get());
}

bool NetworkManager::send(const RecordType& type, const void* request) {
  if (_state == Lost) {
    if (hooks.facts().interrupted) hooks.connectionLost();
    else mend(false);
  }
  if (_state != Connected || (_waitID && _waitID == type.method)) return false;  // a double tap asks once
  auto packet = PacketBuffer::createPacket(type, request);
  if (packet.empty()) return false;
  if (answerOf(type.method)) {
    if (!_waitID) hooks.showWaiting(true);
    _waitID = type.method;
  }
  _socket->send(packet);
  return true;
}

void NetworkManager::endWait() {
  if (std::exchange(_waitID, 0)) hooks.showWaiting(false);
}

void NetworkManager::lose() {
  bool wasConnected = _state == Connected;
  close();
  _state = Lost;
  _retryCounter++;
  hooks.missionFailed();
  auto facts = hooks.facts();
  if (facts.interrupted || !facts.needReconncet || _retryCounter >= losses) hooks.connectionLost();
  else mend(wasConnected);
}

void NetworkManager::mend(bool afterLoss) {
  connectAgain([this, afterLoss] {
    auto facts = hooks.facts();
    if (afterLoss ? !facts.userToken.empty() : facts.hasSnapshot) shortLogin(facts.userToken);
    if (auto held = std::exchange(needSendMsg, std::nullopt)) send(*held->type, held->body.get());
  });
}

void NetworkManager::reconnect(const Callback<>& then) {
  if (_state == Connected) return;
  connectAgain([this, then] {
    if (auto token = hooks.facts().userToken; !token.empty()) shortLogin(token);
    then();
  });
}

void NetworkManager::connectAgain(std::function<void()> onConnected) {
  auto facts = hooks.facts();
  onSocketConnectClicked(facts.serverIp, facts.GamePort, Callback<>(this, std::move(onConnected)));
}

void NetworkManager::shortLogin(const std::string& token) {
  send2Socket(CSWeakLoginReq{.nProtoVer = SERVER_PROTO_VERSION, .sToken = token});
}

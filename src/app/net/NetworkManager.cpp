#include "src/app/net/NetworkManager.h"

#include "engine/core/Clock.h"
#include "gen/protocol/session.h"
#include "src/framework/EventMgr.h"

static constexpr double heartbeatSeconds = 5;
static constexpr double silentSeconds =
    20;                                  // a server that says nothing for so long is lost, also one that does not open
static constexpr int losses = 3;         // in a row, until the player is told
static constexpr int64_t patience = 10;  // seconds between an order and a beat that overtakes its answer

void NetworkManager::onSocketConnectClicked(const std::string& host, int port, std::optional<Callback<>> onConnected) {
  close();
  if (onConnected) _onConnected = std::move(*onConnected);
  _buf.init();
  _socket = connect(host, port);
  _state = Connecting;
  _lastHeard = gameClock().seconds();
}

void NetworkManager::close() {
  _ordered.clear();
  showWaiting();
  _connection++;
  _socket.reset();
  _state = Closed;
}

void NetworkManager::update() {
  if (std::exchange(_untold, false) && _state == Lost) hooks.connectionLost();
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
  if (method == SCErrorMsg::method) _ordered.clear();
  else if (auto it = std::ranges::find(_ordered, method, [](auto& o) { return o.type->answer; }); it != _ordered.end())
    _ordered.erase(it);
  showWaiting();
  if (!packet.body) return;
  if (auto* beat = packet.as<SC_HEARTBEAT>()) {
    _lastHeartTime = gameClock().seconds();
    hooks.serverTime(beat->nTimeStamp);
    giveUp(beat->m_iHeartBeat - patience);
  } else packet.type->sendMessage(*eventMgr, packet.body.get());
}

/// The server takes one after the other: what was ordered long before a beat that it has answered gets no answer any
/// more. On a line that is only slow the beat is late too.
void NetworkManager::giveUp(int64_t orderedBefore) {
  auto lost = std::erase_if(_ordered, [&](auto& order) {
    if (order.time < orderedBefore) warn("net", std::string("no answer to ") + order.type->name);
    return order.time < orderedBefore;
  });
  showWaiting();
  if (lost) eventMgr->sendMessage(onSCErrorMsg, {.nErrorCode = noAnswer, .sError = "The server has not answered."});
}

bool NetworkManager::send(const RecordType& type, const void* request) {
  if (_state == Lost) {
    if (hooks.facts().interrupted) _untold = true;  // scenes may be changing: a box that opens now could get lost
    else mend(false);
  }
  if (_state != Connected) return false;
  auto packet = PacketBuffer::createPacket(type, request);
  if (packet.empty()) return false;
  for (auto& order : _ordered)
    if (order.type == &type && (type.blocks || order.packet == packet)) return false;  // a double tap orders once
  if (type.answer) _ordered.push_back({&type, packet, gameClock().unixTime()});
  showWaiting();
  _socket->send(packet);
  return true;
}

void NetworkManager::showWaiting() {
  bool waits = std::ranges::any_of(_ordered, [](auto& order) { return order.type->blocks; });
  if (std::exchange(_waiting, waits) != waits) hooks.showWaiting(waits);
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

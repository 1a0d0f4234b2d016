#include "src/app/net/NetworkManager.h"

#include <ranges>

#include "common/protocolConst/Again.h"
#include "engine/core/Clock.h"
#include "gen/protocol/session.h"
#include "gen/texts/login.h"
#include "src/framework/EventMgr.h"

static constexpr double heartbeatSeconds = 5;
static constexpr double silentSeconds = 20;  // then a server that says nothing, or does not open, is lost
static constexpr double standstill = 5;      // seconds between two frames in which the program did not run
static constexpr double refusedSeconds = 2;  // the shortest until a connection counts as refused
static constexpr int losses = 3;             // in a row, until the player is told
static constexpr double patience = 10;       // seconds between an order and a beat that overtakes its answer
static constexpr double doubleTap = .25;     // seconds between the two taps

void NetworkManager::onSocketConnectClicked(const std::string& host, int port, std::optional<Callback<>> onConnected) {
  close();
  if (onConnected) _onConnected = std::move(*onConnected);
  _buf.init();
  _socket = connect(host, port);
  _state = Connecting;
  _lastHeard = _updated = gameClock().seconds();
}

void NetworkManager::close() {
  _ordered.clear();
  _done = {};
  _beats.clear();
  waitFor(nullptr);
  _connection++;
  _socket.reset();
  _state = Closed;
}

void NetworkManager::update() {
  if (std::exchange(_untold, false) && _state == Lost) hooks.connectionLost();
  if (!_socket) return;
  std::string bytes;
  auto socket = _socket->poll(bytes);
  double now = gameClock().seconds(), passed = now - std::exchange(_updated, now);
  if (passed > standstill) _lastHeard += passed;  // a phone has frozen it: the server could say nothing
  if (!bytes.empty()) _lastHeard = now, _retryCounter = 0;
  if (socket == Connection::Failed && now - _lastHeard < refusedSeconds) return;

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
  _beats.push_back(now);
  send2Socket(CS_HEARTBEAT{.m_iHeartBeat = int32_t(gameClock().unixTime())});
}

void NetworkManager::receive(const Packet& packet) {
  auto& type = *packet.type;
  if (type.method == SCErrorMsg::method) {  // the server takes one after the other
    std::optional<Order> first;
    if (!_ordered.empty()) first = std::move(_ordered.front()), _ordered.erase(_ordered.begin());
    auto* error = packet.as<SCErrorMsg>();
    return refuse(error ? *error : SCErrorMsg(), first ? &*first : nullptr);
  }
  bool wanted = true;
  auto answered = [&](auto& order) { return order.type->answer == type.method; };
  auto order = std::ranges::find_if(_ordered, answered);
  bool isAnswer = order != _ordered.end();
  if (!isAnswer) order = _ordered.begin();  // what an order has changed comes before its answer
  _askedElsewhere = order != _ordered.end() && order->place.lock() != hooks.place().lock();
  if (isAnswer) {
    wanted = againOf(order->type->method) != Again::instead || std::none_of(order + 1, _ordered.end(), answered);
    _done = std::move(*order);
    _ordered.erase(order);
  }
  if (_waitsFor && _waitsFor->answer == type.method) waitFor(nullptr);
  if (auto* beat = packet.as<SC_HEARTBEAT>()) {
    double now = _lastHeartTime = gameClock().seconds();
    if (_beats.empty()) return hooks.serverTime(beat->nTimeStamp, 0);
    double sent = _beats.front();  // the n-th answer belongs to the n-th beat
    _beats.pop_front();
    hooks.serverTime(beat->nTimeStamp, now - sent);
    giveUp(sent - patience);
  } else if (packet.body && wanted) type.sendMessage(*eventMgr, packet.body.get());
}

void NetworkManager::refuse(const SCErrorMsg& error, const Order* order) {
  _refused.reset();
  if (order) _refused = PacketBuffer().parsePackets(order->packet).at(0);
  waitFor(nullptr);  // whichever was refused
  eventMgr->sendMessage(onSCErrorMsg, error);
}

/// What was ordered long before a beat that the server has answered gets no answer any more. On a line that is only
/// slow the beat is late too. The player hears of it when he waits for it, or has asked something: what else was done
/// is told by its effects.
void NetworkManager::giveUp(double orderedBefore) {
  auto kept = std::ranges::find_if(_ordered, [&](auto& order) { return order.time >= orderedBefore; });
  std::vector<Order> lost(std::move_iterator(_ordered.begin()), std::move_iterator(kept));
  _ordered.erase(_ordered.begin(), kept);
  bool told = false;
  for (auto& order : lost) {
    bool missed = order.type->blocks || againOf(order.type->method) == Again::instead;
    if (missed) warn("net", std::string("no answer to ") + order.type->name);
    auto alive = life();
    bool tells = missed && !std::exchange(told, true);
    refuse({.nErrorCode = noAnswer, .sError = tells ? texts::login::noAnswer() : ""}, &order);
    if (alive.expired()) return;
  }
}

bool NetworkManager::send(const RecordType& type, const void* request) {
  if (_state == Lost) {
    if (hooks.facts().interrupted) _untold = true;  // scenes may be changing: a box that opens now could get lost
    else mend(false);
  }
  if (_state != Connected) return false;
  auto packet = PacketBuffer::createPacket(type, request);
  if (packet.empty()) return false;
  auto again = againOf(type.method);
  bool wasQuick = packet == _done.packet && gameClock().seconds() - _done.time < doubleTap;
  if (wasQuick && again == Again::paid) return false;  // the server has answered between the two taps
  for (auto& order : std::views::reverse(_ordered)) {
    if (order.type != &type) continue;
    if (type.blocks || order.packet == packet) return false;  // a double tap orders once
    if (again == Again::anew || again == Again::instead) break;
  }
  if (type.answer) _ordered.push_back({&type, packet, gameClock().seconds(), hooks.place()});
  if (type.blocks) waitFor(&type);
  _socket->send(packet);
  return true;
}

void NetworkManager::waitFor(const RecordType* request) {
  if (!std::exchange(_waitsFor, request) != !request) hooks.showWaiting(request);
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

#include "server/LocalServer.h"

#include <sstream>

#include "common/Keys.h"
#include "common/Texts.h"
#include "engine/core/Files.h"
#include "engine/net/Bytes.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "gen/tables/error_error.h"
#include "server/Measure.h"
#include "server/Rules.h"

namespace server {

static constexpr double silentSeconds = 60;  // a client beats every five
static constexpr size_t longestWord = 128;   // of a question to the dispatcher
static constexpr int servedAtOnce = 10;      // requests of one client, before the next frame

LocalServer::LocalServer(Clock& clock, Options options)
    : world(clock, options.data / "world.sqlite"),
      _clock(clock),
      _options(std::move(options)),
      _web(_options.port, _options.fromOutside, [this](auto& request) { return answer(request); }),
      _game(_options.port ? _options.port + 1 : 0, _options.fromOutside) {
  world.givesProducts = _options.givesProducts;
  world.isHere = [this](int pid) {
    return !_slept && std::ranges::any_of(_sessions, [&](auto& session) { return session->pid == pid; });
  };
  world.tell = [this](const Player& player, const std::vector<Packet>& packets) {
    for (auto& session : _sessions)
      if (session->pid == player.pid)
        for (auto& packet : packets) session->socket->send(PacketBuffer::createPacket(*packet.type, packet.body.get()));
  };
}

LocalServer::~LocalServer() {
  for (auto& session : _sessions) leave(*session);
}

/// Whose client has gone, or plays somebody else now.
void LocalServer::leave(Session& session) {
  session.since = _clock.seconds();
  if (int pid = std::exchange(session.pid, 0))
    world.turn([&] {
      world.look(*world.find(pid), {});
      world.go(pid);
      return Fine;
    });
}

/// This machine has slept, or the program stood still. The players had gone, and come back now.
void LocalServer::wake() {
  auto each = [&](auto run) {
    world.turn([&] {
      for (auto& session : _sessions)
        if (session->pid) run(session->pid);
      return Fine;
    });
  };
  each([&](int pid) { world.go(pid); });
  _slept = true;
  world.advance();
  _slept = false;
  each([&](int pid) { world.come(*world.find(pid)); });
  for (auto& session : _sessions) session->lastHeard = _clock.seconds();  // its client could say nothing either
}

void LocalServer::turnStrangersAway(double now) {
  size_t strangers = 0;
  for (auto session = _sessions.rbegin(); session != _sessions.rend(); ++session)  // the newest first
    if (!(*session)->pid && (++strangers > mostStrangers || now - (*session)->since > strangerSeconds))
      (*session)->gone = true, (*session)->waiting.clear();
}

std::string LocalServer::address() const { return _options.host + ":" + std::to_string(port()); }

void LocalServer::poll() {
  int64_t time = _clock.unixTime(), before = std::exchange(_polled, time);
  int64_t told = world.now();
  if (before && double(time - before) > silentSeconds) wake();
  world.advance();
  if (double(world.now() - told) > silentSeconds)  // what came due was told as it was then, and the clients' time stood
    for (auto& session : _sessions)                // still: they have slept as well, or nothing could be written
      if (session->pid) tellAgain(*session);
  double now = _clock.seconds();
  _web.poll(now);
  while (auto socket = _game.accept()) {
    auto from = socket->peer();
    _sessions.push_back(
        std::make_unique<Session>(Session{.socket = std::move(socket), .lastHeard = now, .from = from, .since = now}));
  }
  for (auto& session : _sessions) hear(*session, now);
  turnStrangersAway(now);
  for (int round = 0; round < servedAtOnce; round++)  // each in turn, so that nobody waits for one who floods
    for (auto& session : _sessions) {
      if (session->waiting.empty()) continue;
      auto packet = session->waiting.front();
      session->waiting.pop_front();
      serve(*session, packet);
    }
  for (auto& session : _sessions)
    if (session->gone && session->waiting.empty()) leave(*session);
  std::erase_if(_sessions, [](auto& s) { return s->gone && s->waiting.empty(); });
  world.settle();
}

/// Takes no more from a client who has not been served: his network then holds him back.
void LocalServer::hear(Session& session, double now) {
  if (!session.waiting.empty()) {
    session.socket->send({});
    if (session.socket->takesNoMore()) session.waiting.clear(), session.gone = true;
    return;
  }
  std::string bytes;
  auto state = session.socket->poll(bytes);
  if (!bytes.empty()) session.lastHeard = now;
  for (auto& packet : session.buf.parsePackets(bytes)) session.waiting.push_back(packet);
  if (!session.pid && session.buf.metUnknown())
    session.waiting.clear(), state = Connection::Closed;  // no client of ours
  session.gone = state == Connection::Closed || state == Connection::Failed || now - session.lastHeard > silentSeconds;
}

static std::string textOf(Refusal refusal) {
  auto* row = tables::error_error.find(refusal);
  return row ? row->Einglish : "error";
}

void LocalServer::refuse(Session& session, Refusal refusal) {
  send(session, SCErrorMsg{.nErrorCode = refusal, .sError = textOf(refusal)});
}

void LocalServer::serve(Session& session, const Packet& packet) {
  if (auto* beat = packet.as<CS_HEARTBEAT>())
    return send(session, SC_HEARTBEAT{.m_iHeartBeat = beat->m_iHeartBeat, .nTimeStamp = int32_t(world.now())});
  if (!packet.body) return refuse(session, BadMessage);
  if (auto* request = packet.as<CSAccountLoginReq>())
    return request->nProtoVer == SERVER_PROTO_VERSION ? login(session, request->sToken, request->info.ver, false)
                                                      : refuse(session, OtherVersion);
  if (auto* request = packet.as<CSWeakLoginReq>())
    return request->nProtoVer == SERVER_PROTO_VERSION ? login(session, request->sToken, "", true)
                                                      : refuse(session, OtherVersion);
  if (!session.pid) return refuse(session, LoggedInElsewhere);
  auto& answers = RuleBook::all().answers;
  auto answer = answers.find(packet.type->method);
  if (answer == answers.end()) {  // of a feature that has no rules here yet
    info("server", std::string("nobody answers ") + packet.type->name);
    return refuse(session, BadRequest);
  }
  auto refusal = world.turn([&] { return answer->second(*world.find(session.pid), packet.body.get()); });
  if (refusal) refuse(session, refusal);
}

void LocalServer::login(Session& session, const std::string& token, const std::string& version, bool shortly) {
  leave(session);
  Player* player = nullptr;
  auto refusal = world.turn([&] {
    if (auto unknown = playerOf(world, token, session.from, player)) return unknown;
    if (!version.empty()) player->own<Account>().version = version;
    world.come(*player);
    return Fine;
  });
  if (refusal) {  // back to the dispatcher, which gives a token that holds
    refuse(session, refusal);
    return send(session, NotifyCloseClient());
  }
  for (auto& other : _sessions)
    if (other->pid == player->pid && other.get() != &session) {
      refuse(*other, LoggedInElsewhere);
      send(*other, NotifyCloseClient());  // it leads out of a base that is dead
      other->pid = 0, other->since = _clock.seconds();
    }
  session.pid = player->pid;
  shortly ? tellAgain(session) : send(session, player->snapshot());
}

/// Everything, to a client that knows an older state.
void LocalServer::tellAgain(Session& session) {
  auto& player = *std::as_const(world).find(session.pid);
  auto all = player.snapshot();
  send(session, SCWeakLoginData{std::move(all.stData), std::move(all.stCD), std::move(all.stItem),
                                std::move(all.stEquip), player.own<Account>().version});
}

/// What the update host has for clients of that version: an archive called FROM_TO_COUNTER.zip, the last one in the
/// version file.
static std::pair<std::string, int> updateFor(const std::string& version, const std::filesystem::path& versionFile) {
  std::pair<std::string, int> update{version, 0};
  std::istringstream lines(readFile(versionFile).value_or(""));
  for (std::string line; std::getline(lines, line);) {
    auto to = version.size() + 1, counter = line.find('_', to) + 1;
    if (line.starts_with(version + "_") && counter)
      update = {line.substr(to, counter - 1 - to), std::atoi(&line[counter])};
  }
  return update;
}

/// By which players may know this server. Whoever plays the world in his own folder gives it none.
std::vector<std::string> LocalServer::names() const {
  auto host = _options.host, port = ":" + std::to_string(_web.port());
  std::ranges::transform(host, host.begin(), [](unsigned char c) { return char(std::tolower(c)); });
  return {"", "127.0.0.1" + port, "localhost" + port, "[::1]" + port, host + port};
}

/// An older client tells its id; a newer one a key, a proof of the id that it had before, and its key for another
/// spelling of this server's address.
Caller LocalServer::callerOf(const std::string& token, const std::string& device) const {
  auto mark = device.find('_');
  if (mark == device.npos) return {.token = token, .device = device};
  auto proof = device.substr(mark + 1), other = std::string();
  if (auto end = proof.find('_'); end != proof.npos) other = proof.substr(end + 1), proof.resize(end);
  Caller caller{.token = token, .key = device.substr(0, mark), .otherKey = other};
  caller.proves = [proof, names = names()](const std::string& id) {
    return std::ranges::any_of(names, [&](auto& name) { return keys::proofFor(id, name) == proof; });
  };
  // The world in a player's own folder, which he has opened for others: he is the same whatever he calls it now.
  if (auto secret = readFile(_options.data / "../device-key").value_or("").substr(0, 32); !secret.empty())
    for (auto& name : names())
      if (int64_t now = _clock.unixTime(); caller.key == keys::keyFor(secret, name, now))
        caller.isHome = true, caller.key = keys::keyFor(secret, "", now);
  return caller;
}

/// That a damaged world lies aside. Clients ask more than once before they show what they are told.
std::string LocalServer::tellAside() {
  constexpr double toldSeconds = 3;
  if (world.aside.empty()) return "";
  if (!_toldAside) _toldAside = _clock.seconds();
  if (_clock.seconds() - _toldAside <= toldSeconds) return texts::fill(textOf(PutAside), {world.aside.string()});
  world.aside.clear();
  return "";
}

/// Leads a client to the game, and tells of an update.
WebServer::Reply LocalServer::dispatch(const WebServer::Request& request) {
  auto value = [&](const char* name) {
    auto found = request.query.find(name);
    return found == request.query.end() ? std::string() : repairUtf8(found->second.substr(0, longestWord));
  };
  if (!value("connectSuccess").empty()) return {.body = "{}"};
  std::string token;
  auto caller = callerOf(value("token"), value("devid"));
  caller.from = request.from;
  auto refusal = world.turn([&] { return tokenFor(world, caller, token); });
  if (auto why = refusal ? textOf(refusal) : tellAside(); !why.empty())
    return {.body = nlohmann::json{{"result", "false"}, {"msg", why}}.dump()};
  auto [newest, counter] = updateFor(value("version"), _options.data / "update/version.html");
  nlohmann::json all = {{"UserToken", token},         {"ServerIP", _options.host}, {"ServerIP2", _options.host},
                        {"ServerPort", _game.port()}, {"GameVer", newest},         {"GameVerCounter", counter},
                        {"CheckIP", address()},       {"FileIP", address()},       {"FileIP2", address()},
                        {"FileIP3", address()}};
  all.update(dispatcher);
  return {.body = all.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace)};
}

WebServer::Reply LocalServer::answer(const WebServer::Request& request) {
  if (request.path == "/cgi-bin/dispatcher") return dispatch(request);
  // A file of an update, and nothing outside its folder.
  auto file = std::filesystem::path(request.path.substr(std::min<size_t>(1, request.path.size()))).lexically_normal();
  if (file.empty() || file.is_absolute() || *file.begin() != "update") return {.status = 404};
  std::error_code error;
  auto found = _options.data / file;
  return std::filesystem::is_regular_file(found, error) ? WebServer::Reply{.file = found}
                                                        : WebServer::Reply{.status = 404};
}

}  // namespace server

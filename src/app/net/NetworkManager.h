#pragma once
#include <deque>

#include "common/protocolConst/PacketBuffer.h"
#include "engine/net/Tcp.h"
#include "src/app/Services.h"

struct SCErrorMsg;

/// What the session asks and tells the client around it, so that it needs to know no screen. The frame fills it in.
struct SessionHooks {
  struct Facts {
    std::string serverIp;  // the game server, for reconnects
    int GamePort = 0;
    std::string userToken;       // of the account; empty before the login
    bool hasSnapshot = false;    // the player's data have come
    bool needReconncet = false;  // losses may be mended silently: not while the login is shown
    bool interrupted = false;    // nor while the shell's interrupt flag is set
  };
  std::function<Facts()> facts = [] { return Facts(); };
  /// The overlay, on and off in turn: take down the very one that was put up.
  std::function<void(bool)> showWaiting = [](bool) {};
  std::function<void()> connectionLost = [] {};  // tell the player, and lead back to the login
  /// Unix time of the server at some moment of the last `late` seconds, with each heartbeat.
  std::function<void(int32_t, double late)> serverTime = [](int32_t, double) {};
  std::function<std::weak_ptr<const Owner>()> place = [] { return std::weak_ptr<const Owner>(); };  // where he is
  std::function<void()> missionFailed = [] {};  // analytics: a loss ends the mission under way
};

/// The one connection to the game server. What it brings is an event, such as onSCUserData.
class NetworkManager : public Owner {
public:
  using Connect = std::function<std::unique_ptr<Connection>(const std::string& host, int port)>;

  SessionHooks hooks;
  /// A test puts its own in.
  Connect connect = [](auto& host, int port) { return std::make_unique<TcpSocket>(host, port); };

  /// Whatever was connected is dropped. Without a callback the one given before runs.
  void onSocketConnectClicked(const std::string& host, int port, std::optional<Callback<>> onConnected = {});
  /// False when it was dropped: requests are never queued. What has been ordered is not ordered again until the answer,
  /// a refusal or the loss of the connection, nor, where the player pays, by the second tap of a double tap after a
  /// quick answer; the schema says what answers a request, which ones he waits or pays for, and which ones count again.
  /// So no screen needs a guard against a second tap. An answer that never comes is a refusal by `noAnswer`, without
  /// words when nobody has waited for it.
  template <class R>
  bool send2Socket(const R& request) {
    return send(R::type, &request);
  }
  static constexpr int noAnswer = INT32_MIN;  // an nErrorCode that no server sends
  /// How many such requests are under way: for what looks different until the answer.
  template <class R>
  int ordered() const {
    return int(std::ranges::count(_ordered, &R::type, &Order::type));
  }
  /// While onSCErrorMsg is told: the request that is refused, or null when it is another one.
  template <class R>
  const R* refused() const {
    return _refused ? _refused->as<R>() : nullptr;
  }
  /// While an answer is told, or what an order has changed: whether the player is still where he was when he gave it,
  /// so that a screen may open.
  bool askedHere() const { return !_askedElsewhere; }
  /// For whom a loss must not wait for the next request. Does nothing while connected.
  void reconnect(const Callback<>& then = {});
  /// The player was told of a loss, and could not read it: he is told again if it still stands.
  void remind() { _untold = true; }
  /// The client's own doing: no message, no reconnect, and requests are dropped until the next connection.
  void close();
  void update();                // the main loop calls it once a frame
  void receive(const Packet&);  // also for a test that stands in for the server

  bool isConnected() const { return _state == Connected; }
  std::optional<Packet> needSendMsg;  // sent once more after the next silent reconnect
  bool firstLogin = true;             // kept for the login scene

private:
  enum State { Closed, Connecting, Connected, Lost };
  bool send(const RecordType&, const void* request);
  void waitFor(const RecordType*);
  struct Order {
    const RecordType* type;
    std::string packet;
    double time;                       // of the steady clock
    std::weak_ptr<const Owner> place;  // where it was given
  };
  void refuse(const SCErrorMsg&, const Order*);
  void giveUp(double orderedBefore);
  void lose();
  void mend(bool afterLoss);
  void connectAgain(std::function<void()> onConnected);
  void shortLogin(const std::string& token);

  std::unique_ptr<Connection> _socket;
  int _connection = 0;  // counts them: a handler may have made a new one
  State _state = Closed;
  PacketBuffer _buf;
  Callback<> _onConnected;
  bool _untold = false;                       // the player has yet to hear that the connection is lost
  int _retryCounter = 0;                      // losses and failures since the server last said something
  std::vector<Order> _ordered;                // requests under way that have an answer, the oldest first
  Order _done{};                              // the last one that was answered
  std::optional<Packet> _refused;             // while its refusal is told
  bool _askedElsewhere = false;               // what is being told
  std::deque<double> _beats;                  // when those were sent that have no answer yet
  const RecordType* _waitsFor = nullptr;      // while the overlay is up: the last request that asked for it
  double _lastHeartTime = 0, _lastHeard = 0;  // heartbeat sent or answered; anything heard
  double _updated = 0;
};

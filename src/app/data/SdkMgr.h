#pragma once
#include <functional>
#include <set>
#include <string>
#include <vector>

#include "engine/core/Core.h"
#include "gen/protocol/items.h"
#include "gen/protocol/session.h"
#include "src/app/Services.h"

/// Outside services: the phone's store, social login, reviews, the help desk. What was bought or logged into there goes
/// to the game server, which delivers and binds.
class SdkMgr : public Owner {
public:
  void initalize();  // once all services stand

  /// What the phone's store has sold, and how it proves that.
  struct Product {
    std::string id, receipt, receiptCipheredPayload;
  };
  void purchase(const std::string& product);
  void onSuccess(const Product&);  // the store says: paid, now or earlier
  void onFailure() { refreshPurchase(); }
  void refreshPurchase();

  void loginFaceBook();         // binds the account, or goes to the one that is bound: see GlobalVar->bindType
  void onLogin(bool loggedIn);  // the social login says: that is who it is, or it may now be told
  void bindChannel(int type, int force);  // type 1 binds, else changes the game; force 1: also if one gets lost

  void rateForGame();
  void showFAQ(const std::string& section = {});
  void showConversation();

  /// The kits behind. Those that come with the client do what a phone without such an account shows.
  struct Billing {
    std::function<void(const std::string& product)> purchase;
    std::function<void()> restore = [] {}, refresh = [] {};
  } billing;
  struct Social {
    std::function<void()> login, logout = [] {};
    std::function<bool()> isLoggedIn = [] { return false; };
    std::function<std::string()> getAccessToken = [] { return ""; }, getUserID = [] { return ""; };
  } social;
  std::function<void()> rate;
  /// Messages for whoever has that account may come to this device.
  std::function<void(const std::string& token)> push = [](auto&) {};
  /// The crash reporter: whose client it is, and what has gone wrong in it.
  std::function<void(const std::string& player)> crashUser = [](auto&) {};
  std::function<void(const std::string& error)> crashError = [](auto&) {};

private:
  struct Paid : Product {
    int pid = 0;
  };
  void keep() const;
  void deliver(const Product&);
  void deliverAgain();
  void consumeProduct(const std::string& product);
  void clearpurchase();
  std::vector<Paid> _myPurchaseProduct;  // and not delivered as far as we know: they survive the run
  std::set<std::string> _delivered;      // receipts, which the store may show again
};

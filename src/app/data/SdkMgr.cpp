/*
 * Carries a purchase from the store to the game server, and also handles social login, rating and
 * help pages. `onSuccess` notes a purchase in `_myPurchaseProduct`, saves the list and sends the
 * receipt; the server's answer leads to `consumeProduct`, which strikes it off. Whatever is still
 * open is sent again after each login or reconnect. `initalize` has to come first, as it reads the
 * saved list and registers for the answers.
 */
#include "src/app/data/SdkMgr.h"

#include <nlohmann/json.hpp>

#include "engine/core/Errors.h"
#include "engine/device/Device.h"
#include "engine/net/Http.h"
#include "gen/protocol/player.h"
#include "src/app/data/Player.h"
#include "src/app/data/SavedTable.h"
#include "src/app/Events.h"
#include "src/app/GlobalVar.h"
#include "src/app/net/NetworkManager.h"

static constexpr const char* saved = "purchases";  // where the save table keeps them

void SdkMgr::initalize() {
  rate = [] { openUrl(GlobalVar->storePage); };
  errorSink = Callback<const std::string&>(this, [this](const std::string& error) {
    if (GlobalVar->needGoogleIAP) crashError(error);
  });

  // An absent or unreadable entry yields nothing with four parts, so the list starts empty.
  auto all = nlohmann::json::parse(GameData->more[saved], nullptr, false);
  // The order is the one that `keep` writes: id, receipt, payload, pid.
  for (auto& p : all)
    if (p.size() == 4 && p[3].is_number()) _myPurchaseProduct.push_back({{p[0], p[1], p[2]}, p[3]});

  eventMgr->addEventListener(onSCUserData, this, [this](const SCUserData& data) {
    if (GlobalVar->needGoogleIAP) crashUser(std::to_string(data.stData.stBasic.pid));
    deliverAgain();
  });
  eventMgr->addEventListener(onSCWeakLoginData, this, [this] { deliverAgain(); });
  eventMgr->addEventListener(onSCGooglePlayFahuoResp, this, [this](const SCGooglePlayFahuoResp& r) {
    // With any other code the purchase stays in the list and is sent again after the next login.
    if (r.nOk == 1 || r.nOk == 2) consumeProduct(r.productID);  // 2: it was, before
  });
}

// Purchases

void SdkMgr::purchase(const std::string& product) {
  // Without the store, the request goes out with an empty receipt and is not noted, so it is not
  // repeated either.
  if (GlobalVar->needGoogleIAP) billing.purchase(product);
  else deliver({.id = product});
}

/// The store tells of a purchase until it is used up, so the same one may come several times.
void SdkMgr::onSuccess(const Product& product) {
  // Compared by receipt and not by product, since the same product may be bought twice.
  bool known = std::ranges::find(_myPurchaseProduct, product.receipt, &Paid::receipt) != _myPurchaseProduct.end();
  if (known || _delivered.contains(product.receipt)) return;
  // The pid ties the purchase to its buyer: under another account on this device it is not sent.
  _myPurchaseProduct.push_back({product, player().pid});
  // Saved before it is sent, so that a crash in between does not lose what has been paid.
  keep();
  deliver(product);
}

void SdkMgr::keep() const {
  auto all = nlohmann::json::array();
  for (auto& p : _myPurchaseProduct) all.push_back({p.id, p.receipt, p.receiptCipheredPayload, p.pid});
  GameData->more[saved] = all.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
  GameData->save();
}

void SdkMgr::deliver(const Product& product) {
  networkManager->send2Socket(CSGooglePlayFahuoReq{.INAPP_DATA_SIGNATURE = product.receiptCipheredPayload,
                                                   .INAPP_PURCHASE_DATA = product.receipt,
                                                   .productID = product.id});
}

/// The request, or its answer, was lost. A repeated one does no harm: the server knows the receipt.
void SdkMgr::deliverAgain() {
  for (auto& paid : _myPurchaseProduct)
    if (paid.pid == player().pid) deliver(paid);
}

void SdkMgr::consumeProduct(const std::string& product) {
  if (!GlobalVar->needGoogleIAP) return;
  auto paid = std::ranges::find(_myPurchaseProduct, product, &Paid::id);
  if (paid != _myPurchaseProduct.end()) {
    // Noted before the erase, which makes `paid` invalid. From then on `onSuccess` ignores this
    // receipt if the store tells of it again.
    _delivered.insert(paid->receipt);
    _myPurchaseProduct.erase(paid);
    keep();
  }
  clearpurchase();
}

void SdkMgr::clearpurchase() {
  // Waits until nothing is open: with two purchases under way, only the second answer gets here.
  if (GlobalVar->needGoogleIAP && _myPurchaseProduct.empty()) billing.restore();
}

void SdkMgr::refreshPurchase() {
  if (GlobalVar->needGoogleIAP) billing.refresh();
}

// Social accounts

void SdkMgr::loginFaceBook() {
  if (GlobalVar->needFaceBook && social.isLoggedIn()) social.logout();
  social.login();
}

void SdkMgr::onLogin(bool loggedIn) {
  // A `bindType` of -1 means that no binding was asked for.
  if (loggedIn && GlobalVar->bindType != -1) bindChannel(GlobalVar->bindType, 0);
}

void SdkMgr::bindChannel(int type, int force) {
  networkManager->send2Socket(CSBindChannelReq{.nSP = SPCHANNL_FACEBOOK,
                                               .nType = type,
                                               .nForce = force,
                                               .token = social.getAccessToken(),
                                               .channelID = social.getUserID()});
}

// The rest

void SdkMgr::rateForGame() {
  if (GlobalVar->needGoogleIAP) rate();
}

void SdkMgr::showFAQ(const std::string& section) {
  // No section opens "/faq", the section "pay" opens "/faq/pay".
  openUrl(GlobalVar->helpDesk + (section.empty() ? "/faq" : "/faq/" + section));
}

void SdkMgr::showConversation() {
  // The name is escaped, as a character such as "&" in it would end the parameter early.
  openUrl(GlobalVar->helpDesk + "/contact?player=" + std::to_string(player().pid) +
          "&name=" + urlEscape(player().strName));
}

#pragma once
#include "src/app/util/Format.h"
#include "src/app/util/Offer.h"
#include "src/app/util/Premium.h"
#include "src/framework/BasicLayer.h"

/// Asks before premium currency is spent. It shows the offer as it is now, and goes when there is none any more. While
/// the balance is short the store is offered, and the dialog stays.
class PayLayer : public BasicLayer {
protected:
  PayLayer(const std::string& layout, const std::string& button, Offer offer)
      : _offer(std::move(offer)), _button("Panel_buy_confirm/" + button) {
    initUI(layout);
    for (auto* path : {"panel_bg", "Panel_buy_confirm/Button_close"}) onRelease(path, [this] { close(); });
    onRelease(_button, [this] {
      ask(0);  // what has come in this very frame counts as well
      if (_terms && _unread <= 0) utils::costDiamond(_terms->credits, own([this] { paid(); }));
    });
    setUpdate([this](float dt) { ask(dt); });
  }
  template <class T>
  T& part(const std::string& name) {
    return ui<T>("Panel_buy_confirm/" + name);
  }
  virtual void show(const Terms& terms) {
    ui<Text>(_button + "/num_gold").setText(utils::toDiamondChar(terms.credits));
  }
  virtual void paid() = 0;  // the balance covers the price: closes, and acts

private:
  void onEnter() override { ask(0); }
  void ask(float dt) {
    auto before = std::exchange(_terms, _offer());
    if (!_terms) return close();
    _unread = before && _terms->credits > before->credits ? readingSeconds : _unread - dt;
    ui(_button).enable(_unread <= 0);
    if (_terms != before) show(*_terms);
  }
  const Offer _offer;
  const std::string _button;
  std::optional<Terms> _terms;  // as they are shown
  float _unread = 0;
};

#pragma once
#include "src/app/util/Premium.h"

/// Asks before premium currency is spent. While the balance is short the store is offered, and the dialog stays.
class PayLayer : public BasicLayer {
protected:
  PayLayer(const std::string& layout, const std::string& button) : _button("Panel_buy_confirm/" + button) {
    initUI(layout);
    for (auto* path : {"panel_bg", "Panel_buy_confirm/Button_close"}) onRelease(path, [this] { close(); });
    onRelease(_button, [this] { utils::costDiamond(_price, own([this] { paid(); })); });
  }
  template <class T>
  T& part(const std::string& name) {
    return ui<T>("Panel_buy_confirm/" + name);
  }
  void setPrice(int price) { setPrice(price, utils::toDiamondChar(price)); }
  void setPrice(int price, const std::string& shown) {
    _price = price;
    ui<Text>(_button + "/num_gold").setText(shown);
  }
  virtual void paid() = 0;  // the balance covers the price: closes, and acts

private:
  const std::string _button;
  int _price = 0;
};

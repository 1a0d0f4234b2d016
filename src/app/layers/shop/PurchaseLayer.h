#pragma once
#include "src/app/util/CountPicker.h"
#include "src/app/util/Navigation.h"

/// An item of a shop: how many of it, for how much; and what is seen once it is bought.
class PurchaseLayer : public BasicLayer {
protected:
  PurchaseLayer(int item, int price);
  virtual int balance() const = 0;  // as many as it covers can be chosen
  int count() const { return _picker.count(); }
  int total() const { return _price * count(); }
  virtual void buy() = 0;
  void show();  // when the balance has changed
  /// The item comes to the middle, then flies into the bag or is used up; then the dialog closes.
  void celebrate(int bought, std::optional<Vec2> bag);

private:
  void onEnter() override { show(); }
  const int _item, _price;
  utils::CountPicker _picker;
};

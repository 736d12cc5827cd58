#pragma once

#include <functional>

#include "engine/scene/routine.h"

namespace quav {

class Label;
class Offer;
class PurchasableItem;
class SpriteWidget;

// Runs what leads to a purchase, once a child has been told that it costs money. Where there is no shop it
// costs none.
void whenMoneyPermitted(std::function<void()> feature);

// Buys it for real money, or for patience where there is no shop, which is asked before. Without an offer it
// is the one that gives most. The store answers later: see IAPHandler.
Routine<> buyForMoney(const PurchasableItem& item, const Offer* offer = nullptr, bool deepLinked = false);

// On its button: the price, or how long the player has to wait until it is paid for.
void showPrice(const PurchasableItem& item, SpriteWidget& button, Label& price);

}  // namespace quav

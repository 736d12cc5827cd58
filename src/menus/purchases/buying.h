#pragma once

#include "engine/scene/routine.h"

namespace quav {

class Offer;
class PurchasableItem;

// Buys it for real money, or for patience where there is no shop, which is asked before. Without an offer it
// is the one that gives most. The store answers later: see IAPHandler.
Routine<> buyForMoney(const PurchasableItem& item, const Offer* offer = nullptr, bool deepLinked = false);

}  // namespace quav

#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

namespace quav {

class InventoryEntity;
class Offer;
class ServerCommand;
class TokenStatic;
enum class CouponType : std::int32_t;
using InventoryEntityList = std::vector<std::shared_ptr<InventoryEntity>>;

// The offers that the server has granted, which change what commands cost and yield. Whether one holds for a
// command is asked of the active player.

const Offer* findCoupon(std::int32_t couponId);  // none when the server has not granted it
// The default one instead of one that is not there; and before the server has sent any, one that changes
// nothing.
const Offer& getCoupon(std::int32_t couponId);
// The same for what is done: it keeps its offer, also when the server has taken that back meanwhile.
const Offer& getGivenCoupon(std::int32_t couponId);
const Offer& defaultOffer();
std::int32_t getCouponsVersionId();

// --- what the server says of them
void setCoupons(std::int32_t newVersionId, std::map<std::int32_t, std::shared_ptr<Offer>> coupons);
void addCoupon(std::shared_ptr<Offer> coupon);  // throws when there is one with its id
void removeCoupon(std::int32_t couponId);

std::vector<const Offer*> findOffers(const ServerCommand& command);            // that hold for it, by id
std::vector<const Offer*> findActiveOffersForToken(const TokenStatic& token);  // that it pays for, by id
// The one that would be lost first; the default one when there is none.
const Offer& findBestOffer(const ServerCommand& command, bool preferTokens);
const Offer& findStrongestOffer(const ServerCommand& command, CouponType type, bool preferTokens);

// --- what it changes
InventoryEntityList rewardApplyCoupon(const InventoryEntityList& rewards, const Offer& coupon);  // raised
InventoryEntityList costApplyCoupon(const InventoryEntityList& cost, const Offer& coupon);       // lowered
// For doing something worth so many coins; never nothing.
std::int64_t xpForValue(std::int64_t coins, const Offer& coupon);
std::int64_t xpHundredthsForValue(std::int64_t coins, const Offer& coupon);  // as metrics count it

}  // namespace quav

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/time_stamp_static.h"
#include "model/catalogue/token_static.h"
#include "model/player/coupon_list.h"
#include "model/player/inventory_entity.h"
#include "model/rules/replies/vyk_server_master_text.h"

namespace quav {

const std::map<std::int32_t, std::shared_ptr<Offer>>* GameServerStateBase::getCoupons() const {
  return couponList ? &couponList->coupons : nullptr;
}

const std::map<std::int32_t, std::shared_ptr<TokenStatic>>* GameServerStateBase::getTokens() const {
  return couponList ? &couponList->tokens : nullptr;
}

const std::map<std::int32_t, std::shared_ptr<TimeStampStatic>>* GameServerStateBase::getTimeStamps() const {
  return couponList ? &couponList->timeStamps : nullptr;
}

std::int32_t GameServerStateBase::getCouponsVersionId() const {
  return couponList ? couponList->couponsVersionId : 0;
}
std::int32_t GameServerStateBase::getMTFTimestamp() const { return serverMTF ? serverMTF->timestamp : 0; }
const Offer* GameServerStateBase::defaultOffer() { return tuning() ? tuning()->getDefaultOffer() : nullptr; }

// --- choosing

std::vector<const Offer*> GameServerStateBase::findOffers(const ServerCommand& command) const {
  std::vector<const Offer*> found;
  if (!couponList) return found;
  for (const auto& [id, offer] : couponList->coupons) {
    if (!offer->disabled && offer->applies(command)) found.push_back(offer.get());
  }
  return found;
}

namespace {

bool isPaidByToken(const Offer* offer) { return offer && offer->getRepresentativeEntity(); }

}  // namespace

const Offer* GameServerStateBase::findBestOffer(const ServerCommand& command, bool preferTokens) const {
  const Offer* best = defaultOffer();
  ServerTime bestEnd;
  for (const Offer* offer : findOffers(command)) {
    if (offer->manual || offer->isDefaultOffer()) continue;
    const ServerTime end = offer->PersonalValidTime().endTime();
    const bool isFirstToken = preferTokens && isPaidByToken(offer) && !isPaidByToken(best);
    if (!isFirstToken) {
      const bool endsSooner = end.isValid() && end.elapsedSeconds(bestEnd) >= 1;
      if (bestEnd.isValid() && !endsSooner) continue;
      if (preferTokens && !isPaidByToken(offer) && isPaidByToken(best)) continue;
    }
    best = offer;
    bestEnd = end;
  }
  return best;
}

const Offer* GameServerStateBase::findStrongestOffer(const ServerCommand& command, CouponType type,
                                                     bool preferTokens) const {
  const auto strengthOf = [type](const Offer& offer) -> std::int64_t {
    switch (type) {
      case CouponType::GOLD_MULTIPLIER:
        return offer.applyModGoldUp(100);
      case CouponType::DIAMOND_MULTIPLIER:
        return offer.applyModDiamondUp(100);
      case CouponType::XP_MULTIPLIER:
        return offer.applyModXpUp(100);
      case CouponType::TIME_MULTIPLIER:
        return offer.applyModTimeUp(100);
      default:
        return 0;
    }
  };
  const Offer* best = defaultOffer();
  std::int64_t bestStrength = 100;
  ServerTime bestEnd;
  for (const Offer* offer : findOffers(command)) {
    if (offer->isDefaultOffer()) continue;
    const std::int64_t strength = strengthOf(*offer);
    const bool isFirstToken = preferTokens && isPaidByToken(offer) && !isPaidByToken(best);
    if (!isFirstToken) {
      // One without an end gives way to whatever comes next, weaker or not. The server does the same.
      if (strength <= bestStrength && bestEnd.isValid()) continue;
      if (preferTokens && !isPaidByToken(offer) && isPaidByToken(best)) continue;
    }
    best = offer;
    bestStrength = strength;
    bestEnd = offer->PersonalValidTime().endTime();
  }
  return best;
}

InventoryEntityList GameServerStateBase::rewardApplyCoupon(const InventoryEntityList& rewards,
                                                           const Offer* coupon) {
  if (!coupon) return rewards;
  InventoryEntityList raised;
  for (const InventoryEntityPtr& reward : rewards) {
    const std::int32_t count = cut32(reward->getCount());
    const auto add = [&](std::int64_t newCount) {
      raised.push_back(std::make_shared<InventoryEntity>(reward->getDatabaseID(), newCount));
    };
    if (isDiamonds(*reward)) {
      add(coupon->applyModDiamondUp(count));
    } else if (isCoins(*reward)) {
      add(coupon->applyModGoldUp(count));
    } else if (isXP(*reward)) {
      add(coupon->applyModXpUp(count));
    } else {
      raised.push_back(reward);
    }
  }
  return raised;
}

}  // namespace quav

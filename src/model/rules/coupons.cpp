/*
 * Finds the offers in the game's shared coupon list, chooses among them for a command, and applies
 * a given one to rewards, costs and XP. Readers take a missing list for an empty one; the writers
 * make it on first use. Both choosers start from defaultOffer() and go once through what
 * findOffers returns, so they have something to return even when no offer holds.
 */
#include "model/rules/coupons.h"

#include <algorithm>
#include <optional>

#include "base/numbers.h"
#include "model/catalogue/entities/token_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/game_server_state_base.h"
#include "model/player/coupon_list.h"
#include "model/player/entities/inventory_entity.h"
#include "model/rules/roles.h"

namespace quav {

// The pointer is borrowed from the list's shared_ptr. Keep the id rather than the pointer across a
// change of the list.
const Offer* findCoupon(std::int32_t couponId) {
  const auto& list = GameServerStateBase::Instance().couponList;
  if (!list) return nullptr;
  const auto found = list->coupons.find(couponId);
  return found == list->coupons.end() ? nullptr : found->second.get();
}

const Offer& getCoupon(std::int32_t couponId) {
  const Offer* found = findCoupon(couponId);
  return found ? *found : defaultOffer();
}

const Offer& getGivenCoupon(std::int32_t couponId) {
  const auto& list = GameServerStateBase::Instance().couponList;
  const Offer* former = list && !findCoupon(couponId) ? list->findFormer(couponId) : nullptr;
  return former ? *former : getCoupon(couponId);
}

// A player signs in before the first coupons come, and does so by command.
const Offer& defaultOffer() {
  // One object serves all calls that find no default in the list. Its id is set anew each time, so
  // it follows what tuning() names at that moment.
  static Offer neutral;
  const std::int32_t id = tuning().defaultOffer.Id();
  if (const Offer* found = findCoupon(id)) return *found;
  neutral.databaseId = id;
  return neutral;
}

std::int32_t getCouponsVersionId() {
  const auto& list = GameServerStateBase::Instance().couponList;
  return list ? list->couponsVersionId : 0;
}

namespace {

// The one in use, which a client may not have had from a server yet.
CouponList& couponList() {
  // This must be a reference to the member itself, or the new list would not land in the game
  // state.
  std::shared_ptr<CouponList>& list = GameServerStateBase::Instance().couponList;
  if (!list) list = std::make_shared<CouponList>();
  return *list;
}

}  // namespace

void setCoupons(std::int32_t newVersionId, std::map<std::int32_t, std::shared_ptr<Offer>> coupons) {
  couponList().setCoupons(newVersionId, std::move(coupons));
}
void addCoupon(std::shared_ptr<Offer> coupon) { couponList().addCoupon(std::move(coupon)); }
void removeCoupon(std::int32_t couponId) { couponList().removeCoupon(couponId); }

// --- choosing

std::vector<const Offer*> findOffers(const ServerCommand& command) {
  std::vector<const Offer*> found;
  const auto& list = GameServerStateBase::Instance().couponList;
  if (!list) return found;
  // The map runs by rising id, and the choosers below rely on that order for ties.
  for (const auto& [id, offer] : list->coupons) {
    if (!offer->disabled && offer->applies(command)) found.push_back(offer.get());
  }
  return found;
}

std::vector<const Offer*> findActiveOffersForToken(const TokenStatic& token) {
  std::vector<const Offer*> found;
  const GameServerStateBase& game = GameServerStateBase::Instance();
  if (!game.couponList) return found;
  for (const auto& [id, offer] : game.couponList->coupons) {
    const EntityStatic* payment = offer->getRepresentativeEntity();
    const bool isForIt = payment && payment->getDatabaseID() == token.getDatabaseID();
    if (isForIt && !offer->disabled && offer->PersonalValidTime().isActiveAt(game.getTime()))
      found.push_back(offer.get());
  }
  return found;
}

namespace {

bool isPaidByToken(const Offer* offer) { return offer->getRepresentativeEntity(); }

}  // namespace

// Keeps the offer that ends soonest. With preferTokens, the first one paid by token replaces one
// that is not, whatever their ends, and after that only others paid by token can replace it.
// Manual offers are left out here, but findStrongestOffer considers them.
const Offer& findBestOffer(const ServerCommand& command, bool preferTokens) {
  const Offer* best = &defaultOffer();
  ServerTime bestEnd;
  for (const Offer* offer : findOffers(command)) {
    if (offer->manual || offer->isDefaultOffer()) continue;
    const ServerTime end = offer->PersonalValidTime().end;
    const bool isFirstToken = preferTokens && isPaidByToken(offer) && !isPaidByToken(best);
    if (!isFirstToken) {
      // The seconds count from `end` to `bestEnd`. Against a best that ends at 1000 s, an offer
      // ending at 990 s gives 10 and wins; one ending at 1000 s gives 0, so the lower id stays.
      // While the best has no valid end, the next offer replaces it without this comparison.
      const bool endsSooner = end.isValid() && end.elapsedSeconds(bestEnd) >= 1;
      if (bestEnd.isValid() && !endsSooner) continue;
      if (preferTokens && !isPaidByToken(offer) && isPaidByToken(best)) continue;
    }
    best = offer;
    bestEnd = end;
  }
  return *best;
}

const Offer& findStrongestOffer(const ServerCommand& command, CouponType type, bool preferTokens) {
  // Strength is what 100 becomes under the offer's modifier: 100 is no change, 150 is half as much
  // again.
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
  const Offer* best = &defaultOffer();
  std::int64_t bestStrength = 100;
  ServerTime bestEnd;
  for (const Offer* offer : findOffers(command)) {
    if (offer->isDefaultOffer()) continue;
    const std::int64_t strength = strengthOf(*offer);
    const bool isFirstToken = preferTokens && isPaidByToken(offer) && !isPaidByToken(best);
    // Say A has strength 200 and no end, B has 120 and an end, and C has 110. B replaces A, and C
    // then loses to B. Equal strength does not replace an offer that has an end.
    if (!isFirstToken) {
      // One without an end gives way to whatever comes next, weaker or not. The server does the same.
      if (strength <= bestStrength && bestEnd.isValid()) continue;
      if (preferTokens && !isPaidByToken(offer) && isPaidByToken(best)) continue;
    }
    best = offer;
    bestStrength = strength;
    bestEnd = offer->PersonalValidTime().end;
  }
  return *best;
}

// --- what it changes

namespace {

// Each entry as `change` wants it; those that it leaves alone stay the same objects.
template <class Change>
InventoryEntityList changed(const InventoryEntityList& items, Change change) {
  InventoryEntityList result;
  result.reserve(items.size());
  for (const InventoryEntityPtr& item : items) {
    const std::optional<std::int64_t> count = change(*item, cut32(item->count));
    // The entities are shared, so a new count goes into a new one; writing to the old one would
    // show wherever else it is held.
    result.push_back(count ? std::make_shared<InventoryEntity>(item->getDatabaseID(), *count) : item);
  }
  return result;
}

}  // namespace

InventoryEntityList rewardApplyCoupon(const InventoryEntityList& rewards, const Offer& coupon) {
  return changed(rewards,
                 [&](const InventoryEntity& item, std::int32_t count) -> std::optional<std::int64_t> {
                   if (isDiamonds(item)) return coupon.applyModDiamondUp(count);
                   if (isCoins(item)) return coupon.applyModGoldUp(count);
                   if (isXP(item)) return coupon.applyModXpUp(count);
                   return {};
                 });
}

InventoryEntityList costApplyCoupon(const InventoryEntityList& cost, const Offer& coupon) {
  // The default offer lowers no price, whatever its modifiers are. rewardApplyCoupon makes no such
  // exception.
  if (coupon.isDefaultOffer()) return cost;
  return changed(cost, [&](const InventoryEntity& item, std::int32_t count) -> std::optional<std::int64_t> {
    if (isCoins(item)) return coupon.applyModGoldDown(count);
    if (isDiamonds(item)) return coupon.applyModDiamondDown(count);
    return {};
  });
}

// The division comes last, so that the offer works on hundredths: 150 coins with half as much XP
// again make 225, which is cut to 2 XP.
std::int64_t xpForValue(std::int64_t coins, const Offer& coupon) {
  return xpHundredthsForValue(coins, coupon) / 100;
}

// The floor comes before the offer: 40 coins count as 100, which is 1 XP when the offer changes
// nothing.
std::int64_t xpHundredthsForValue(std::int64_t coins, const Offer& coupon) {
  return coupon.applyModXpUp(std::max<std::int64_t>(100, coins));
}

}  // namespace quav

#include "client/neighbours/made_up_market.h"

#include <algorithm>
#include <string>
#include <vector>

#include "base/numbers.h"
#include "base/value.h"
#include "client/game_server_state.h"
#include "client/neighbours/neighbours.h"
#include "commands/market/buying_at_the_market.h"
#include "commands/market/stall.h"
#include "engine/engine.h"
#include "engine/platform/platform.h"
#include "engine/platform/preferences.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/rng.h"
#include "model/rules/market/news_paper.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

constexpr std::int32_t slots = 6;
constexpr std::int64_t restocking = 600'000;  // milliseconds

// What was bought from them: for each slot, when the last listing came there that is gone. It outlives the
// program: nobody buys the same twice because of a new start.
class Sales {
 public:
  bool contains(const Neighbour& seller, std::int32_t slot, std::int64_t period) const {
    const Value* sold = sold_.find(nameOf(seller, slot));
    return sold && sold->isNumber() && sold->integer() == period;
  }
  void add(const Neighbour& seller, std::int32_t slot, std::int64_t period) {
    sold_[nameOf(seller, slot)] = period;
    kept_.set(name, sold_);
  }
  void forget() { kept_.erase(name); }

 private:
  static constexpr const char* name = "sold at stalls";
  static std::string nameOf(const Neighbour& seller, std::int32_t slot) {
    return fmt::format("{} {}", seller.userId, slot);
  }

  Preferences& kept_ = Engine::current().platform().preferences();
  Table sold_ = kept_.get(name, Table()).table();
};

std::vector<const EntityStatic*> goods() {
  std::vector<const EntityStatic*> found;
  for (const auto& [id, entry] : GameServerState::Instance().staticData->itemList()) {
    const bool isSold = entry->marketVisible && entry->getType() == EntityType::GENERIC && !entry->isLocked;
    if (isSold && GameMarketSell::minPrice(id, 1) > 0) found.push_back(entry.get());
  }
  return found;
}

// Not all slots change at once.
std::int64_t periodOf(std::int32_t slot, ServerTime now) {
  return (now.getLong() + slot * restocking / slots) / restocking;
}

// Some of it is what castles grow with, so that nobody with a full purse has to wait for planks.
std::vector<const EntityStatic*> choiceOf(std::int32_t slot) {
  static constexpr std::int32_t forBuilders = 2;
  const auto* castle = dynamic_cast<const StructureStatic*>(tuning().castle.Object());
  return castle && slot < forBuilders ? castle->structureUpgradeItems() : goods();
}

// Few and dear: a monster pays more for what it wishes for, and who could buy all of that would never cook.
MarketListing listingOf(std::int32_t neighbour, std::int32_t slot, std::int64_t period) {
  static constexpr std::int32_t most = 5;
  const std::vector<const EntityStatic*> choice = choiceOf(slot);
  if (choice.empty()) return {};
  RNG random = RNG::create(cut32((period * 100 + neighbour * slots + slot) * 2'654'435'761));
  const std::int32_t item =
      choice[static_cast<std::size_t>(random.rand(cut32(std::ssize(choice))))]->databaseId;
  const std::int32_t count = random.rand(1, most + 1);
  const std::int32_t dearest = GameMarketSell::maxPrice(item, count),
                     middle = (GameMarketSell::minPrice(item, count) + dearest) / 2;
  return {slot, item, count, random.rand(middle, dearest + 1), 0};
}

}  // namespace

std::shared_ptr<PlayerMarket> stallOf(const Neighbour& neighbour, ServerTime now) {
  const auto stall = std::make_shared<PlayerMarket>(slots);
  stall->owner = {neighbour.userId, neighbour.name};
  const auto index = cut32(&neighbour - neighbours().data());
  const Sales sales;
  for (std::int32_t slot = 0; slot < slots; ++slot) {
    const std::int64_t period = periodOf(slot, now);
    const MarketListing listing = listingOf(index, slot, period);
    if (listing.itemId == 0) continue;
    stall->listings[slot] = listing;
    if (sales.contains(neighbour, slot, period)) stall->soldItems[slot] = {"", slot, {}};
  }
  return stall;
}

std::shared_ptr<NewsPaper> makeNewsPaper(ServerTime now) {
  const auto paper = std::make_shared<NewsPaper>();
  for (const Neighbour& neighbour : neighbours()) {
    const auto stall = stallOf(neighbour, now);
    for (const auto& [slot, listing] : stall->listings) {
      if (!stall->isSold(slot)) paper->ads.push_back({listing, *stall->owner});
    }
  }
  return paper;
}

bool takeFromStall(const MarketBuyCommand& purchase, ServerTime now) {
  const Neighbour* seller = findNeighbour(purchase.user);
  if (!seller) return false;
  const auto stall = stallOf(*seller, now);
  const auto found = stall->listings.find(purchase.slot);
  const bool isThere = found != stall->listings.end() && !stall->isSold(purchase.slot) &&
                       found->second.itemId == purchase.item && found->second.count == purchase.count &&
                       found->second.price == purchase.price;
  if (isThere) Sales().add(*seller, purchase.slot, periodOf(purchase.slot, now));
  return isThere;
}

void refillStalls() { Sales().forget(); }

}  // namespace quav

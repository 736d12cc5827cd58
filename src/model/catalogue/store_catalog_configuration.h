#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "foundation/content/object_ref.h"
#include "model/json_keys.h"
#include "model/player/entities/inventory_entity.h"

namespace quav {

enum class PurchaseType : std::int32_t { Consumable, NonConsumable, Subscription };
constexpr auto enumNames(PurchaseType) { return std::array{"Consumable", "NonConsumable", "Subscription"}; }

enum class BillingPlatform : std::int32_t {
  GooglePlay,
  AmazonAppstore,
  AppleAppStore,
  SamsungApps,
  MacAppStore,
  WindowsPhone8,
  Windows8_1,
  Editor
};

// Something that is sold for real money. Its name is the key of the text that players read.
class PurchasableItem : public Asset {
 public:
  static std::shared_ptr<PurchasableItem> Create(int dataFormat, const JsonObject& json) {
    return createFromJson<PurchasableItem>(dataFormat, json);
  }
  void jsonKeys(JsonKeys& json);
  static void describe(TypeBuilder<PurchasableItem>& type);

  // Whether the id has that word in it, in whatever case: those of Shells have "coins", those of Star Pearls
  // "diamonds", and those of bundles "bundlepack".
  bool isCalled(std::string_view word) const;
  int getPriceInCentsUSD() const;      // the last part of the id; 0 when that is no number
  InventoryEntityPtr goods() const;    // none when all that it gives comes with an offer
  const std::string& LocalId() const;  // as its platform calls it

  bool AvailableToPurchase = true;
  std::string Id;  // at the store
  PurchaseType type = PurchaseType::Consumable;
  std::int32_t entity = 0, amount = 0;
  SpriteRef display;
  std::string description;  // for who designs it

  BillingPlatform platform = BillingPlatform::GooglePlay;
  std::map<BillingPlatform, std::string> LocalIds;                          // where they differ from `Id`
  std::map<BillingPlatform, std::map<std::string, Value>> platformBundles;  // what else one wants to know
};

// All of them, in the order in which they are listed.
struct StoreCatalogConfiguration {
  using Items = std::vector<const PurchasableItem*>;

  static const StoreCatalogConfiguration& Instance();  // that of the content; empty before it is loaded

  const PurchasableItem* getItemById(std::string_view id) const;  // none, and a warning, when there is none
  Items getItemsById(std::int32_t databaseId) const;              // that give this entry
  // Whose id the regular expression is found in, and that are on sale; without one it is all there are.
  Items getItems(std::string_view filter) const;

  Items AllPurchasableItems() const;
  Items AllConsumablePurchasableItems() const;
  Items AllNonConsumablePurchasableItems() const;
  Items AllSubscriptions() const;
  Items AllNonSubscriptionPurchasableItems() const;

  static std::shared_ptr<PurchasableItem> AddItem();  // a new one, to be filled in and put into the list
  JsonObject toJson() const;

  std::vector<std::shared_ptr<PurchasableItem>> inventory;
};

}  // namespace quav

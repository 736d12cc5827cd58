#include "model/catalogue/store_catalog_configuration.h"

#include <algorithm>
#include <charconv>
#include <random>

#include "base/enum_names.h"
#include "base/log.h"
#include "base/text.h"
#include "foundation/util/regular_expression.h"
#include "foundation/util/utils.h"
#include "model/catalogue/all_data.h"

namespace quav {

void PurchasableItem::jsonKeys(JsonKeys& json) {
  std::string title = name(), typeName = nameOf(type);
  json.key("available", AvailableToPurchase);
  json.key("id", Id);
  json.key("type", typeName);
  json.key("entity", entity);
  json.key("amount", amount);
  json.key("name", title);
  if (!json.reading()) return;
  type = Utils::GetEnumFromString<PurchaseType>(typeName);
  setName(std::move(title));
}

void PurchasableItem::describe(TypeBuilder<PurchasableItem>& type) {
  type.fields<&PurchasableItem::display>();
}

bool PurchasableItem::isCalled(std::string_view word) const {
  return toLower(Id).find(toLower(word)) != std::string::npos;
}

int PurchasableItem::getPriceInCentsUSD() const {
  const std::string_view price = std::string_view(Id).substr(Id.rfind('.') + 1);
  int cents = 0;
  const auto [end, error] = std::from_chars(price.data(), price.data() + price.size(), cents);
  return error == std::errc() && end == price.data() + price.size() ? cents : 0;
}

InventoryEntityPtr PurchasableItem::goods() const {
  return entity == 0 ? nullptr : std::make_shared<InventoryEntity>(entity, amount);
}

const std::string& PurchasableItem::LocalId() const {
  const auto local = LocalIds.find(platform);
  return local != LocalIds.end() && !local->second.empty() ? local->second : Id;
}

// --- StoreCatalogConfiguration

const StoreCatalogConfiguration& StoreCatalogConfiguration::Instance() {
  static const StoreCatalogConfiguration empty;
  return AllData::Instance() ? AllData::Instance()->IAPConfiguration : empty;
}

const PurchasableItem* StoreCatalogConfiguration::getItemById(std::string_view id) const {
  const auto found = std::ranges::find(inventory, id, &PurchasableItem::Id);
  if (found != inventory.end()) return found->get();
  Log::warning("Nothing is sold as {}", id);
  return nullptr;
}

namespace {

template <class Condition>
StoreCatalogConfiguration::Items thoseThat(const StoreCatalogConfiguration& all, Condition fits) {
  StoreCatalogConfiguration::Items found;
  for (const auto& item : all.inventory) {
    if (fits(*item)) found.push_back(item.get());
  }
  return found;
}

}  // namespace

StoreCatalogConfiguration::Items StoreCatalogConfiguration::getItemsById(std::int32_t databaseId) const {
  return thoseThat(*this, [&](const PurchasableItem& item) { return item.entity == databaseId; });
}

StoreCatalogConfiguration::Items StoreCatalogConfiguration::getItems(std::string_view filter) const {
  if (filter.empty()) return AllPurchasableItems();
  const RegularExpression pattern(toLower(filter));
  return thoseThat(*this, [&](const PurchasableItem& item) {
    return item.AvailableToPurchase && pattern.in(item.Id) == RegularExpression::Found::yes;
  });
}

// --- by their type

StoreCatalogConfiguration::Items StoreCatalogConfiguration::AllPurchasableItems() const {
  return thoseThat(*this, [](const PurchasableItem&) { return true; });
}
StoreCatalogConfiguration::Items StoreCatalogConfiguration::AllConsumablePurchasableItems() const {
  return thoseThat(*this, [](const PurchasableItem& item) { return item.type == PurchaseType::Consumable; });
}
StoreCatalogConfiguration::Items StoreCatalogConfiguration::AllNonConsumablePurchasableItems() const {
  return thoseThat(*this,
                   [](const PurchasableItem& item) { return item.type == PurchaseType::NonConsumable; });
}
StoreCatalogConfiguration::Items StoreCatalogConfiguration::AllSubscriptions() const {
  return thoseThat(*this,
                   [](const PurchasableItem& item) { return item.type == PurchaseType::Subscription; });
}
StoreCatalogConfiguration::Items StoreCatalogConfiguration::AllNonSubscriptionPurchasableItems() const {
  return thoseThat(*this,
                   [](const PurchasableItem& item) { return item.type != PurchaseType::Subscription; });
}

// --- for who designs them

std::shared_ptr<PurchasableItem> StoreCatalogConfiguration::AddItem() {
  auto item = std::make_shared<PurchasableItem>();
  std::random_device random;
  item->Id = std::to_string(std::uniform_int_distribution<std::int32_t>(0)(random));
  item->description = "Describe me";
  for (const auto platform :
       {BillingPlatform::GooglePlay, BillingPlatform::AmazonAppstore, BillingPlatform::AppleAppStore,
        BillingPlatform::SamsungApps, BillingPlatform::MacAppStore, BillingPlatform::WindowsPhone8,
        BillingPlatform::Windows8_1, BillingPlatform::Editor}) {
    item->LocalIds[platform];
    item->platformBundles[platform];
  }
  return item;
}

JsonObject StoreCatalogConfiguration::toJson() const {
  return JsonObjectBuilder().add("inventory", asJson(inventory)).build();
}

}  // namespace quav

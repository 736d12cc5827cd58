#include "model/catalogue/recipes/loot_bag_static.h"

#include <algorithm>

#include "base/containers.h"
#include "base/log.h"
#include "base/numbers.h"
#include "model/rng.h"

namespace quav {
namespace {

// Deeper than content nests bags.
constexpr int deepestBag = 50;

// One of the bags that are being written inside each other.
class BagBeingWritten {
 public:
  explicit BagBeingWritten(const EntityStatic* bag) { bags_.push_back(bag); }
  ~BagBeingWritten() { bags_.pop_back(); }
  static bool contains(const EntityStatic* bag) { return quav::contains(bags_, bag); }

 private:
  static inline std::vector<const EntityStatic*> bags_;
};

}  // namespace

// --- items

void LootBagItem::jsonKeys(JsonKeys& json) {
  std::int32_t id = getDatabaseID();
  json.key("entity", id);
  json.key("count", count);
  json.key("level", level);
  json.key("slots", slots);
  json.key("island", island);
  json.key("flags", flags, 8);
  if (json.reading()) {
    setEntity(id);
    if (json.reading()->containsKey("contents")) {
      setEntity(LootBagStatic::Create(json.dataFormat(), json.reading()->getJsonObject("contents")));
    }
    return;
  }
  // Bags are written whole, those of the catalogue too; but a bag inside itself only by its id.
  const EntityStatic* entity = getStaticData();
  if (!entity || entity->getType() != EntityType::LOOT_BAG || BagBeingWritten::contains(entity)) return;
  const BagBeingWritten writing(entity);
  json.writing()->add("contents", entity->toJson());
}

void LootBagItemStatic::jsonKeys(JsonKeys& json) {
  LootBagItem::jsonKeys(json);
  json.key("probability", probability);
  json.key("maxCount", maxCount);
}

const EntityStatic* LootBagItem::getStaticData() const {
  if (entityValue || entityIdValue == 0) return entityValue.get();
  return findDefinition<EntityStatic>(entityIdValue);
}

std::int32_t LootBagItem::getDatabaseID() const {
  return entityValue ? entityValue->getDatabaseID() : entityIdValue;
}

void LootBagItem::setEntity(std::shared_ptr<LootBagStatic> bag) {
  entityValue = std::move(bag);
  entityIdValue = 0;
}

void LootBagItem::setEntity(std::int32_t id) {
  entityValue = nullptr;
  entityIdValue = id;
}

void LootBagItem::mergeItem(std::vector<LootBagItem>& list, const LootBagItem& item) {
  const std::int32_t id = item.getDatabaseID();
  const auto twin = std::ranges::find_if(list, [&](const LootBagItem& one) {
    return one.level == item.level && one.slots == item.slots && one.island == item.island &&
           one.flags == item.flags && one.getDatabaseID() == id;
  });
  if (twin != list.end()) {
    twin->count = wrappingAdd(twin->count, item.count);
  } else {
    list.emplace_back(id, item.count, item.level, item.slots, item.island, item.flags);
  }
}

void LootBagItem::mergeItems(std::vector<LootBagItem>& list, const std::vector<LootBagItem>& items) {
  for (const LootBagItem& item : items) mergeItem(list, item);
}

// --- bags

void LootBagStatic::jsonKeys(JsonKeys& json) {
  EntityStatic::jsonKeys(json);
  json.key("items", fixedItems);
  json.key("table", tableItems);
  std::string assetName = name();
  json.key("assetName", assetName, "");
  if (json.reading()) setName(assetName);
}

void LootBagStatic::appendItemList(RNG& rng, std::int32_t count, std::vector<LootBagItem>& out) const {
  const std::size_t before = out.size();
  if (append(rng, count, out, 0)) return;
  Log::error("the loot bag {} leads back to itself", databaseId);
  out.resize(before);
}

std::vector<LootBagItem> LootBagStatic::calculateItemList(RNG& rng, std::int32_t count) const {
  std::vector<LootBagItem> items;
  appendItemList(rng, count, items);
  return items;
}

// False once bags nest too deeply, and then everything above ends at once.
bool LootBagStatic::append(RNG& rng, std::int32_t count, std::vector<LootBagItem>& out, int depth) const {
  if (depth > deepestBag) return false;
  for (const LootBagItem& item : fixedItems) {
    if (!appendItem(item, rng, wrappingMultiply(count, item.count), out, depth)) return false;
  }
  if (tableItems.empty()) return true;

  if (!random_) {
    std::vector<double> weights;
    for (const LootBagItemStatic& item : tableItems) weights.push_back(item.probability);
    random_.emplace(weights);
  }
  const LootBagItemStatic& item = tableItems[random_->next(rng)];
  const std::int32_t each =
      item.count < item.maxCount ? rng.rand(item.count, wrappingAdd(item.maxCount, 1)) : item.count;
  return appendItem(item, rng, wrappingMultiply(count, each), out, depth);
}

bool LootBagStatic::appendItem(const LootBagItem& item, RNG& rng, std::int32_t count,
                               std::vector<LootBagItem>& out, int depth) {
  const EntityStatic* entity = item.getStaticData();
  if (!entity)
    throw NotFoundError(fmt::format("a loot bag gives {}, which the catalogue lacks", item.getDatabaseID()));
  if (entity->getType() == EntityType::LOOT_BAG) {
    return static_cast<const LootBagStatic*>(entity)->append(rng, count, out, depth + 1);
  }
  const std::int32_t id = entity->getDatabaseID(rng);  // a loot table may draw none
  if (id != 0) out.emplace_back(id, count, item.level, item.slots, item.island, item.flags);
  return true;
}

}  // namespace quav

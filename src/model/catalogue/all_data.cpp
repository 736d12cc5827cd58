#include "model/catalogue/all_data.h"

#include "base/containers.h"
#include "engine/assets/asset_kinds.h"
#include "engine/assets/plain_assets.h"
#include "foundation/content/alpha_sprite_loader.h"
#include "foundation/content/obj_load_request.h"
#include "model/catalogue/context_static.h"
#include "model/catalogue/daily_quest_static_state.h"
#include "model/catalogue/entities/chromatic_fragment_static.h"
#include "model/catalogue/entities/decoration_static.h"
#include "model/catalogue/entities/hidden_object_static.h"
#include "model/catalogue/entities/monster_data_container.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/entities/portrait_static.h"
#include "model/catalogue/entities/seasonal_cheer_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/entities/time_stamp_static.h"
#include "model/catalogue/entities/token_static.h"
#include "model/catalogue/islands/island_data_container.h"
#include "model/catalogue/loading_screen_tips.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/loot_bag_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/catalogue/selection_context_static.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/catalogue/xp_table.h"
#include "model/game/game_server_state_base.h"
#include "model/player/coupon_list.h"
#include "model/rules/quests/quest_static.h"

namespace quav {
namespace {

constexpr int ownFormat = GameServerStateBase::DATA_FORMAT_VERSION;

// Sets the fields that content adds to a definition. They stand beside its keys.
template <class T>
void readPresentation(T& definition, const JsonObject& json, ContentContext& content) {
  for (const Type* type = &typeOf<T>(); type; type = type->base()) {
    for (const Type::Field& field : type->fields()) {
      if (json.containsKey(field.name)) field.set(field, &definition, json.get(field.name), content);
    }
  }
}

// Says which definition is wrong.
template <class Read>
auto within(const std::string& where, const Read& read) {
  try {
    return read();
  } catch (const Error& error) {
    throw FormatError(where + ": " + error.what());
  }
}

// The index names the files of each kind: one, or a list of them.
class DefinitionFiles {
 public:
  DefinitionFiles(const Value& index, ContentContext& content) : index_(index), content_(content) {}

  template <class T, class Store>
  void readAll(const char* kind, const Store& store) const {
    const JsonObject index(index_);
    const Value files = index.get(kind), shared = index.get("shared");
    const Value* usual = shared.isTable() ? shared.table().find(kind) : nullptr;
    for (const Value& file : files.isList() ? files.list() : List{files}) {
      const Value definitions = data(file);
      int number = 0;
      for (const Value& written : definitions.list()) {
        ++number;
        const Value* name = written.table().find("name");
        const std::string which = name && name->isText() ? name->text() : fmt::format("number {}", number);
        within(fmt::format("{}, {}", file.text(), which), [&] {
          const JsonObject json(usual ? withShared(*usual, written) : written);
          const std::shared_ptr<T> definition = T::Create(ownFormat, json);
          readPresentation(*definition, json, content_);
          store(definition, json);
        });
      }
    }
  }
  template <class T>
  std::shared_ptr<T> readOne(const char* kind) const {
    const Value file = JsonObject(index_).get(kind);
    return within(file.text(), [&] {
      const JsonObject json(data(file));
      const std::shared_ptr<T> record = createFromJson<T>(ownFormat, json);
      readPresentation(*record, json, content_);
      return record;
    });
  }

 private:
  Value data(const Value& file) const {
    return std::dynamic_pointer_cast<DataAsset>(content_.asset(file.text(), typeOf<DataAsset>()))->value();
  }

  const Value& index_;
  ContentContext& content_;
};

std::vector<MonsterDataContainer::IslandEntry> readIslandData(const JsonObject& monster,
                                                              ContentContext& content) {
  std::vector<MonsterDataContainer::IslandEntry> entries;
  const JsonArray islands = monster.getJsonArray("islands");
  for (const JsonObject& json : islands.objects()) {
    auto& entry = entries.emplace_back();
    entry.island = IslandStaticDbRef(json.getInt("island"));
    readRecord(entry.data, ownFormat, json);
    readPresentation(entry.data, json, content);
  }
  return entries;
}

}  // namespace

Value withShared(const Value& shared, const Value& definition) {
  Table all;
  for (const auto& [key, value] : definition.table()) all[key] = value;
  for (const auto& [key, value] : shared.table()) {
    if (!all.contains(key)) all[key] = value;
  }
  return all;
}

std::shared_ptr<AllData> AllData::read(const Value& index, ContentContext& content) {
  auto all = std::make_shared<AllData>();
  const DefinitionFiles files(index, content);

  const auto into = [](auto& list) {
    return [&](const auto& definition, const JsonObject&) { list.Items.push_back(definition); };
  };
  const auto entity = [&](const auto& entry, const JsonObject&) {
    if (entry->name().empty()) entry->setName(entry->entityName);
    all->Entities.Items.push_back(entry);
  };
  const auto entityAnd = [&](auto& list) {
    return [&](const auto& entry, const JsonObject& json) {
      list.Items.push_back(entry);
      entity(entry, json);
    };
  };

  files.readAll<XPTable>("xpTables", into(all->xpTables));
  files.readAll<MonsterGene>("monster_genes", entityAnd(all->monsterGenes));
  files.readAll<EntityStatic>("items", entity);
  files.readAll<HiddenObjectStatic>("hidden_objects", entity);
  files.readAll<SeasonalCheerStatic>("seasonal_cheers", entity);
  files.readAll<LootBagStatic>("loot_bags", entity);
  files.readAll<DecorationStatic>("decorations", entityAnd(all->Decorations));
  files.readAll<SpinnerBoardStatic>("spinnerBoards", entity);
  files.readAll<MonsterStatic>("monsters", [&](const auto& monster, const JsonObject& json) {
    auto container = std::make_shared<MonsterDataContainer>();
    container->MonsterInfo = monster;
    container->IslandData = readIslandData(json, content);
    all->Monsters.Items.push_back(std::move(container));
    entity(monster, json);
  });
  files.readAll<LootTableStatic>("loot_tables", entityAnd(all->lootTables));
  files.readAll<RecipeStatic>("recipes", entityAnd(all->Recipes));
  files.readAll<ChromaticFragmentStatic>("fragments", entityAnd(all->fragments));
  files.readAll<StructureStatic>("structures", entityAnd(all->Structures));
  files.readAll<IslandStatic>("islands", [&](const auto& island, const JsonObject& json) {
    auto container = std::make_shared<IslandDataContainer>();
    container->IslandInfo = island;
    readPresentation(*container, json, content);
    all->Islands.Items.push_back(std::move(container));
  });
  files.readAll<QuestStatic>("quests", into(all->Quests));
  files.readAll<QuestStatic>("achievements", into(all->Achievements));
  files.readAll<PortraitStatic>("portraits", entityAnd(all->Portraits));
  all->PlayerStateStaticData = files.readOne<PlayerStateStatic>("playerStatic");
  all->DailyQuestStatic = files.readOne<DailyQuestStaticState>("dailyQuests");

  all->Coupons = std::make_shared<CouponList>();
  const auto byId = [](auto& map) {
    return [&](const auto& definition, const JsonObject&) {
      addNew(map, "definitions", definition->getDatabaseID(), definition);
    };
  };
  files.readAll<Offer>("offers", byId(all->Coupons->coupons));
  files.readAll<TokenStatic>("tokens", byId(all->Coupons->tokens));
  files.readAll<TimeStampStatic>("timestamps", byId(all->Coupons->timeStamps));

  files.readAll<PurchasableItem>("products", [&](const auto& item, const JsonObject&) {
    all->IAPConfiguration.inventory.push_back(item);
  });

  const JsonObject settings(index);
  FieldTraits<MenuData>::read(all->menuData, settings.get("menu"), content);
  FieldTraits<std::vector<SpriteRef>>::read(all->CachedSprites, settings.get("cachedSprites"), content);
  return all;
}

Routine<> AllData::PerformLoad(ObjectRef<AllData> reference) {
  const std::shared_ptr<AllData> loaded = co_await WaitForObjLoadRequest(reference);
  const Ref<GlobalLookupManager> manager = GlobalLookupManager::Instance();
  if (!loaded) {
    manager->setError(GlobalLookupManager::DLCError::RemoteBundle1, "The static data cannot be loaded.",
                      reference.guid);
    co_return;
  }
  SetInstance(loaded);
  std::vector<std::string> pictures;
  for (const SpriteRef& sprite : loaded->CachedSprites) {
    if (sprite.isNotNull()) pictures.push_back(sprite.splitGuid().first);
  }
  AlphaSpriteLoader::AddCachableGuids(pictures);
  GameServerStateBase::Instance().AllDataReady(manager->serverVersion);
}

void MenuData::describe(TypeBuilder<MenuData>& type) {
  type.fields<&MenuData::SoundButtonClick, &MenuData::SoundTapItem, &MenuData::SoundDropItem,
              &MenuData::SoundPurchase, &MenuData::SoundNewMessage, &MenuData::SoundNewQuest,
              &MenuData::SoundQuestComplete, &MenuData::SoundQuestProgress, &MenuData::SoundLevelUp,
              &MenuData::SoundGainXP, &MenuData::SoundGainCoins, &MenuData::SoundGainDiamonds,
              &MenuData::SoundSpeedUpButton, &MenuData::SoundProgressBarStarts,
              &MenuData::SoundStorageItemAdded, &MenuData::SoundStorageFull, &MenuData::SoundItemEntersVault,
              &MenuData::SoundError>();
}

void registerCatalogueKinds(AssetKinds& kinds) {
  const auto readAll = [](const Value& index, const AssetSource& source) {
    return AllData::read(index, source.content);
  };
  kinds.addJson<AllData>("all_data", readAll, AssetKind::Thread::main);
  kinds.addDescribed<ContextButtonStatic>("context_button");
  kinds.addDescribed<ContextStatic>("context");
  kinds.addDescribed<SelectionContextStatic>("selection_context");
  kinds.addDescribed<LoadingScreenTips>("tips");
}

}  // namespace quav

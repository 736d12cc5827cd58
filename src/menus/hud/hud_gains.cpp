#include <algorithm>

#include "base/ordered_map.h"
#include "client/game_server_state.h"
#include "client/local/player_options.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderers/particle_system.h"
#include "engine/scene/template.h"
#include "foundation/content/obj_load_request.h"
#include "media/sounds/audio_manager.h"
#include "menus/hud/collected_item.h"
#include "menus/hud/counter_label.h"
#include "menus/hud/hud_script.h"
#include "menus/hud/level_display.h"
#include "menus/hud/vault_status_script.h"
#include "model/catalogue/all_data.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/player/player_state.h"
#include "model/rules/prices.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

using SoundContext = AudioManager::SoundContext;

void play(std::shared_ptr<AudioClip> MenuData::* sound, SoundContext context, bool isSilent) {
  const auto& data = AllData::Instance();
  if (data && !isSilent) AudioManager::PlaySound(data->menuData.*sound, context);
}

std::int64_t owned(std::int32_t item) {
  return GameServerState::Instance().activePlayer->inventory.count(item);
}

}  // namespace

// --- counters

void HUDScript::SetCoins(std::int64_t value) { coinsLabel_->countTo(value); }
void HUDScript::SetDiamonds(std::int64_t value) { diamondLabel_->countTo(value); }
void HUDScript::TweenXp() { level->TweenXp(); }

void HUDScript::RefreshHUD() {
  SetDiamonds(owned(DiamondsID()));
  SetCoins(owned(CoinsID()));
}

void HUDScript::SyncXPAndCurrencies() {
  RefreshHUD();
  level->SetXpImmediate();
}

void HUDScript::ResetHud() {
  SetCoins(0);
  SetDiamonds(0);
  level->reset();
}

// --- gains

std::vector<SceneObject*> HUDScript::ItemGained(SceneObject* source, const InventoryEntityList& items,
                                                bool displayQuantity, SceneObject* alternateRoot,
                                                SceneObject* target, bool silentCollect) {
  std::vector<SceneObject*> flying;
  for (const auto& item : items) {
    flying.push_back(gain(source, item, displayQuantity, alternateRoot, target, silentCollect));
  }
  ItemQuantityModified(items);
  return flying;
}

SceneObject* HUDScript::gain(SceneObject* source, const InventoryEntityPtr& item, bool displayQuantity,
                             SceneObject* root, SceneObject* target, bool isSilent) {
  if (isXP(*item)) return TweenXp(), nullptr;

  const bool areCoins = isCoins(*item);
  if (areCoins || isDiamonds(*item)) {
    if (areCoins) {
      play(&MenuData::SoundGainCoins, SoundContext::ANY, isSilent);
    } else {
      play(&MenuData::SoundGainDiamonds, SoundContext::MENU, isSilent);
    }
    if (!source) return sync(*item), nullptr;
    const auto& counter = areCoins ? coinsLabel_ : diamondLabel_;
    const auto& trail = areCoins ? coinTrailParticles_ : diamondTrailParticles_;
    CollectedItem& flying = fly(*source, counter->object(), *item, displayQuantity, root, trail.get());
    flying.TweenCompleted.subscribe(this, [this](CollectedItem& landed) { sync(landed.inventoryEntity()); });
    return &flying.object();
  }

  const EntityStatic* entry = item->entity;
  // A decoration waits in the shop to be put up, where its badge leads.
  const GameServerState& game = GameServerState::Instance();
  if (entry && entry->getType() == EntityType::DECORATION && isInStock(*game.activePlayer, *entry)) {
    playerOptions().SetEntityNew(*entry, true);
  }
  const bool hasOwnTarget = target && entry && !entry->IconRef.isNull();
  if (!source || (!hasOwnTarget && !item->getInventoryVisible())) return nullptr;
  if (!hasOwnTarget) play(&MenuData::SoundStorageItemAdded, SoundContext::ANY, isSilent);
  CollectedItem& flying =
      fly(*source, hasOwnTarget ? *target : vaultStatus_->object(), *item, displayQuantity, root, nullptr);
  vaultStatus_->expect(flying);
  return &flying.object();
}

void HUDScript::sync(const InventoryEntity& currency) {
  const std::int64_t count =
      GameServerState::Instance().activePlayer->inventory.count(currency.getDatabaseID());
  if (isCoins(currency)) SetCoins(count);
  if (isDiamonds(currency)) SetDiamonds(count);
}

CollectedItem& HUDScript::fly(SceneObject& source, SceneObject& target, const InventoryEntity& item,
                              bool displayQuantity, SceneObject* root, const Template* trail) {
  SceneObject& parent = root ? *root : *collectedItemRoot_;
  auto& flying = collectedItemTemplate_->copy(scene(), &parent).require<CollectedItem>();
  flying.Init(source, target, item, trail);
  if (displayQuantity && item.count >= 2) flying.DisplayQuantity();
  return flying;
}

// --- sparks

void HUDScript::TriggerFavoriteParticles(const SceneObject& source) {
  startRoutine(sprinkle(favoriteParticles_, source.transform().worldPosition(), {}));
}
void HUDScript::TriggerCostumeParticles(const SceneObject& source, const EntityStatic& costume) {
  startRoutine(sprinkle(costumeParticles_, source.transform().worldPosition(), costume.IconRef));
}

Routine<> HUDScript::sprinkle(std::shared_ptr<Template> particles, Vec3 place, SpriteRef picture) {
  std::shared_ptr<Sprite> sprite;
  if (!picture.isNull()) sprite = co_await WaitForObjLoadRequest(picture);
  const Camera* there = Camera::main(scene());
  const Camera* here = Camera::showing(*collectedItemRoot_);
  if (!there || !here) co_return;
  SceneObject& sparks = particles->copy(scene(), collectedItemRoot_.get());
  if (sprite) sparks.require<ParticleSystem>().sprite = sprite;
  const Vec2 point(there->worldToViewport(place));
  sparks.transform().setWorldPosition(here->viewportToWorld(Vec3(point, 0)));
}

// --- from several places

void HUDScript::ItemsGained(std::vector<ItemGain> gains) { startRoutine(playGains(std::move(gains))); }

Routine<> HUDScript::playGains(std::vector<ItemGain> gains) {
  constexpr double delay = 0.5;
  struct Flight {
    InventoryEntityPtr item;
    Ref<SceneObject> source;
  };
  OrderedMap<std::int32_t, std::vector<Flight>> flights;  // by item
  InventoryEntityList changed;
  for (const ItemGain& gain : gains) {
    OrderedMap<std::int32_t, std::int64_t> counts;
    for (const auto& item : gain.items) counts[item->getDatabaseID()] += item->count;
    for (const auto& [id, count] : counts) {
      changed.push_back(std::make_shared<InventoryEntity>(id, count));
      flights[id].push_back({changed.back(), gain.source});
    }
  }
  ItemQuantityModified(changed);
  for (const auto& [id, group] : flights) {
    for (const Flight& flight : group) {
      gain(flight.source.get(), flight.item, true, nullptr, nullptr, &flight != &group.front());
    }
    co_await seconds(delay);
  }
}

void HUDScript::ItemRemoved(const InventoryEntityList& items) {
  for (const auto& item : items) sync(*item);
  ItemQuantityModified(items);
}

}  // namespace quav

#include "base/enum_names.h"
#include "client/game_server_state.h"
#include "client/local/player_options.h"
#include "client/saves/save_files.h"
#include "commands/entities/buying_entities.h"
#include "commands/entities/collecting.h"
#include "commands/entities/favorites.h"
#include "commands/entities/moving.h"
#include "commands/entities/selling.h"
#include "engine/scene/scene.h"
#include "island/entities/ui_entity_manager.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/structures/ui_hotel.h"
#include "localization/vyk_localization.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/all_data.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "model/ports/interface_port.h"
#include "model/rules/entities.h"
#include "model/rules/roles.h"
#include "model/rules/space.h"
#include "ui/actions/player_action.h"
#include "ui/core/hud_port.h"
#include "ui/core/menu_script.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/guiding_notice.h"

namespace quav {
namespace {

GameServerState& game() { return GameServerState::Instance(); }
void refreshFavorites(std::int32_t instanceId = 0) {
  game().tryCommand(game().command<GameEntityRefreshFavorite>(instanceId));
}

}  // namespace

// --- buying

void Grid::PurchaseNewEntity(const ObjectPlacementArgs& placed,
                             const std::shared_ptr<const ServerCommand>& promised) {
  if (!placed.Confirmed || !placed.Ent || placed.Ent != MovingEntity) return;
  // Whenever the program ends, who likes the new thing knows of it, or it was not bought.
  game().saves->recordTogether([&] {
    const ActionOptions options{.promised = promised,
                                .refused = [this](ValidationCode code) { return explainsRefusal(code); }};
    const ActionResult bought =
        act<GameEntityBuy>(options, placed.Ent->EntityId(), GameStateManager::Instance().GetCurrentIslandId(),
                           placed.Chunk->chunkId(), placed.cell.x, placed.cell.y, placed.Flipped);
    if (!bought) return CancelPlaceGameEntity();
    placed.Ent->setInstanceItem(bought.command->placed);
    PlaceGameEntity();
    if (const auto& data = AllData::Instance()) {
      AudioManager::PlaySound(data->menuData.SoundPurchase, AudioManager::SoundContext::ANY);
    }
    HudPort::current().TweenXp();
    playerOptions().SetEntityNew(*placed.EntityStatic, false);
    refreshFavorites();
    tellLikes(placed.Ent->InstanceId(), true);
  });
}

// Missing beds are to be had in the castle, and once that is as large as can be, in the inn. That may have to
// be bought first, or to grow.
bool Grid::explainsRefusal(ValidationCode code) const {
  const auto manager = UIManager::Instance();
  if (code != ValidationCode::INSUFFICIENT_BEDS || !manager) return false;
  const UIGameEntity* castle = Castle();
  const auto* entry = castle ? dynamic_cast<const StructureStatic*>(castle->staticData) : nullptr;
  if (entry && castle->InstanceItem()->getLevel() >= entry->maxLevel) {
    const Ref inn(first<UIHotel>());
    const PlayerState& player = *game().activePlayer;
    const std::int32_t home = coreIslandId();
    const bool isFull = inn && usedStorageBeds(player, home) >= storageBedCount(player, home);
    const char* text = isFull ? "ERROR_NO_BEDS_INN_FULL" : "ERROR_NO_BEDS_CASTLE_MAX_LEVEL";
    GuidingNotice::show("menu_popup_inn", text, [inn, isFull, sold = tuning().getHotel(home)] {
      if (inn && inn->grid->AttemptSelectEntity(inn.get()) && !isFull) inn->BeginStoring();
      if (!inn && sold) showInShop(sold->getDatabaseID());
    });
  } else if (auto* menu =
                 manager->PushMenu<MenuScript>("menu_insufficient_beds", manager->frontPopupRoot.get())) {
    menu->Init();
  }
  playErrorSound();
  return true;
}

// Each monster knows how many it likes live near it. Those of a new kind it finds by itself.
void Grid::tellLikes(std::int32_t instanceId, bool isNear) const {
  const PlayerState& player = *game().activePlayer;
  const WorldEntityPtr neighbour = player.findItemInstance(instanceId);
  if (!neighbour) return;
  for (const auto& [id, view] : islandEntityMap_) {
    const MonsterPtr monster = findMonster(player, id);
    if (monster && monster->likedItemCount(neighbour->staticData.Id()) > 0)
      game().tryCommand(game().command<GameEntityUpdateLikedItem>(id, instanceId, isNear));
  }
}

// --- storing

void Grid::PlaceFromStorage(const ObjectPlacementArgs& placed) {
  const Ref<UIGameEntity> view = placed.Ent;
  bool isPlaced =
      placed.Confirmed && view && view == MovingEntity &&
      act<GameEntityRestore>({}, view->InstanceId(), GameStateManager::Instance().GetCurrentIslandId(),
                             placed.Chunk->chunkId(), placed.cell.x, placed.cell.y, placed.Flipped);
  isPlaced = isPlaced && PlaceGameEntity();
  if (isPlaced) {
    refreshFavorites();
  } else if (view && view == MovingEntity) {
    CancelPlaceGameEntity();
  }
  ObjectPlacementSuccessful(*this, view.get(), isPlaced);
}

// A monster gives up its coins before it goes.
bool Grid::store(UIGameEntity& view, InventoryEntityList& gains) {
  if (SelectedEntity.get() == &view) DeselectEntity();
  const std::int32_t id = view.InstanceId();
  const bool isFavorite = view.InstanceItem() && view.InstanceItem()->getFavorite();
  const auto storing = game().command<GameEntityStorage>(id);
  game().applyBestOffer(*storing);
  const ValidationCode code = game().commandValidate(*storing);
  if (code != ValidationCode::SUCCESS) {
    std::string text = VykLocalization::getString(std::string("ERROR_") + nameOf(code));
    const EntityStatic* hotel = tuning().getHotel(GameStateManager::Instance().GetCurrentIslandId());
    if (hotel) text = filled(text, {{"{LEVEL}", std::to_string(hotel->level)}});
    InterfacePort::current().DisplayNotification(text);
    return false;
  }
  tellLikes(id, false);
  gains = storing->reward(*game().activePlayer);
  const ActionResult coins = act<GameEntityCollect>({.showsError = false, .showsGains = false}, id);
  gains.insert(gains.end(), coins.rewards.begin(), coins.rewards.end());
  game().commandExecute(storing);
  DestroyGameEntity(view);
  if (isFavorite) refreshFavorites(id);
  return true;
}

void Grid::StoreGameEntity(const std::vector<UIGameEntity*>& views) {
  std::vector<HudPort::Gain> gains;
  for (UIGameEntity* view : views) {
    HudPort::Gain gain{.items = {}, .source = &view->object()};
    // Until it has left they go on liking it.
    game().saves->recordTogether([&] {
      if (store(*view, gain.items)) gains.push_back(std::move(gain));
    });
  }
  if (!gains.empty()) HudPort::current().ItemsGained(gains);
}

void Grid::StoreGameEntityOnce(UIGameEntity& view) {
  CancelPlaceObject();
  HudPort::current().ShowDefault();
  StoreGameEntity({&view});
}

void Grid::StoreEntity(UIGameEntity& view) {
  if (act<GameEntityStorage>({.showsError = false, .showsGains = false}, view.InstanceId())) {
    DestroyGameEntity(view);
  }
}

// --- selling

void Grid::SellGameEntity(UIGameEntity& view, const std::shared_ptr<ServerCommand>& sale) {
  if (SelectedEntity.get() == &view) DeselectEntity();
  sale->when = game().getTime();
  if (act(sale, {.source = &view.object(), .promised = sale})) DestroyGameEntity(view);
}

void Grid::DestroyGameEntity(UIGameEntity& view) {
  if (view.object().isLeaving()) return;
  if (const auto manager = UIEntityManager::Instance()) manager->Remove(view);
  const auto menus = UIManager::Instance();
  if (menus && view.ActiveMenu) menus->PopSpecificMenu(view.ActiveMenu.get());
  view.CleanUp();
  if (const auto known = islandEntityMap_.find(view.InstanceId());
      known != islandEntityMap_.end() && known->second.get() == &view) {
    islandEntityMap_.erase(known);
  }
  GridObject* place = view.GridObj();
  (place ? place->object() : view.object()).destroy();
}

}  // namespace quav

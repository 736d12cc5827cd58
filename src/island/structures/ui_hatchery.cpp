#include "island/structures/ui_hatchery.h"

#include <set>

#include "client/game_server_state.h"
#include "client/local/player_options.h"
#include "commands/breeding/breeding.h"
#include "commands/crafting/selling.h"
#include "commands/entities/favorites.h"
#include "engine/scene/template.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/popups/hatch_monster_menu_script.h"
#include "island/structures/item_result_slot.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/entities/monster_data_island.h"
#include "model/catalogue/entities/monster_island_data_static.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/player/entities/structure.h"
#include "model/rules/work.h"
#include "ui/actions/player_action.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

// Whether the egg may be opened. Where the monster will stand is still to be decided.
ValidationCode mayHatch(GameHatcherCollect& command) {
  GameServerState& game = GameServerState::Instance();
  game.applyBestOffer(command);
  const ValidationCode code = game.commandValidate(command);
  return code == ValidationCode::INVALID_LOCATION ? ValidationCode::SUCCESS : code;
}

}  // namespace

void UIHatchery::describe(TypeBuilder<UIHatchery>& type) {
  type.base<UIStructure>();
  type.fields<&UIHatchery::SoundTapEgg_>();
}

// --- the eggs

void UIHatchery::Tick() {
  UIStructure::Tick();
  if (structure()) prepareLooks();
}

void UIHatchery::prepareLooks() {
  std::set<const MonsterStatic*> wanted;
  for (std::int32_t i = 0; i < structure()->craftingQueue.internalQueueCount(); ++i) {
    if (const auto* kind = dynamic_cast<const MonsterStatic*>(queued(i))) wanted.insert(kind);
  }
  std::erase_if(looks_, [&](const auto& look) { return !wanted.contains(look.first); });
  for (const MonsterStatic* kind : wanted) {
    const auto* here = kind->getMonsterIslandData(GameStateManager::Instance().GetCurrentIslandId());
    if (!here || !looks_.emplace(kind, nullptr).second) continue;
    GlobalLookupManager::Instance()
        ->LoadObjectAsync(here->IslandMonsterData)
        ->ManagedWait(this, [this, kind](const auto&, const auto& loaded) {
          if (const auto look = looks_.find(kind); look != looks_.end()) look->second = loaded;
        });
  }
}

// --- hatching

void UIHatchery::CollectAtIndex(std::int32_t index) {
  GameServerState& game = GameServerState::Instance();
  const auto command = game.command<GameHatcherCollect>(InstanceId(), 0, -1, -1, false, index);
  const ValidationCode code = mayHatch(*command);
  // Without a bed it can still be sold.
  if (code != ValidationCode::SUCCESS && code != ValidationCode::INSUFFICIENT_BEDS) {
    return tellRefusal(code, *command);
  }
  const auto* kind = dynamic_cast<const MonsterStatic*>(finished(index));
  const auto manager = UIManager::Instance();
  if (!kind || !manager) return;
  AudioManager::PlaySound(SoundTapEgg_, AudioManager::SoundContext::ANY);
  manager->PopAll();
  grid->DeselectEntity();
  auto* menu = manager->PushMenu<HatchMonsterMenuScript>("menu_hatch_monster", manager->frontPopupRoot.get());
  if (!menu) return;
  ActiveMenu = menu->object();
  menu->target = object();
  menu->Init(*kind, index);
}

void UIHatchery::HatchCompletedMonster(std::int32_t index) {
  const auto* kind = dynamic_cast<const MonsterStatic*>(finished(index));
  if (!kind) return;
  const auto command =
      GameServerState::Instance().command<GameHatcherCollect>(InstanceId(), 0, -1, -1, false, index);
  const ValidationCode code = mayHatch(*command);
  if (code == ValidationCode::SUCCESS) {
    startRoutine(hatch(*kind, index));
  } else if (!grid->explainsRefusal(code)) {
    tellRefusal(code, *command);
  }
}

Routine<> UIHatchery::hatch(const MonsterStatic& kind, std::int32_t index) {
  const GridObject* here = GridObj();
  if (!here) co_return;
  const Ref<Grid> island = grid;
  // Who is in the player's hand lies in the nest no more.
  const auto isNest = [&](const Ref<ItemResultSlot>& slot) {
    return slot->Entity() && slot->queueIndex == index;
  };
  const auto nest = std::ranges::find_if(resultSlots(), isNest);
  const Ref<SceneObject> egg = nest == resultSlots().end() ? nullptr : &(*nest)->object();
  if (egg) egg->setActive(false);
  const ObjectPlacementArgs placed = co_await island->letPlace(kind, here->gridChunk.get(), here->cell);
  if (egg) egg->setActive(true);
  if (!placed.Confirmed) co_return;
  const ActionOptions options{.refused = [&](ValidationCode code) { return island->explainsRefusal(code); }};
  const ActionResult hatched = act<GameHatcherCollect>(options, InstanceId(), placed.Chunk->chunkId(),
                                                       placed.cell.x, placed.cell.y, placed.Flipped, index);
  if (!hatched || !hatched.command->placed) co_return island->CancelPlaceGameEntity();
  placed.Ent->setInstanceItem(hatched.command->placed);
  island->PlaceGameEntity();
  GameServerState& game = GameServerState::Instance();
  playerOptions().SetEntityNew(kind, false);
  game.tryCommand(game.command<GameEntityRefreshFavorite>(0));
  collected(index, {std::make_shared<InventoryEntity>(kind.getDatabaseID(), 1)});
}

void UIHatchery::SellCompletedMonster(const std::shared_ptr<GameCraftQueueSell>& sale) {
  sale->when = GameServerState::Instance().getTime();
  if (act(sale, {.source = &object(), .promised = sale, .showsQuantities = false}))
    collected(sale->index, {});
}

}  // namespace quav

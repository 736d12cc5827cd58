#include "island/popups/notification_no_space.h"

#include "engine/scene/template.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/structures/ui_vault.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/all_data.h"
#include "model/catalogue/entities/structure_static.h"
#include "ui/core/island_camera.h"
#include "ui/core/menu_surroundings.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

UIVault* vault() {
  const auto& grid = GameStateManager::Instance().grid;
  return grid ? grid->first<UIVault>() : nullptr;
}

}  // namespace

void NotificationNoSpace::describe(TypeBuilder<NotificationNoSpace>& type) {
  type.base<NotificationScript>();
  type.operation("SelectTarget", &NotificationNoSpace::SelectTarget);
  type.operation("UpgradeVault", &NotificationNoSpace::UpgradeVault);
}

std::string NotificationNoSpace::SoundVaultFull() {
  if (const auto& data = AllData::Instance())
    AudioManager::PlaySound(data->menuData.SoundStorageFull, AudioManager::SoundContext::ANY);
  const UIVault* vault = quav::vault();
  const auto* definition = vault ? dynamic_cast<const StructureStatic*>(vault->staticData) : nullptr;
  const bool isLargest =
      definition && vault->InstanceItem() && vault->InstanceItem()->getLevel() >= definition->maxLevel;
  return isLargest ? "ERROR_INSUFFICIENT_INVENTORY_VAULT_MAX_LEVEL" : "ERROR_INSUFFICIENT_INVENTORY_SPACE";
}

void NotificationNoSpace::DisplayVaultFull(SceneObject& structure) {
  const std::string text = SoundVaultFull();
  const auto manager = UIManager::Instance();
  auto* popup =
      manager ? manager->PushMenu<NotificationNoSpace>("menu_popup_no_space", manager->frontPopupRoot.get())
              : nullptr;
  if (!popup) return;
  popup->target = structure;
  popup->Init(text);
}

// With the question that led here, which would lie over what opens now.
void NotificationNoSpace::leave() {
  PopQuietly();
  if (const auto manager = UIManager::Instance()) manager->PopAll();
}

void NotificationNoSpace::SelectTarget() {
  auto* structure = target ? target->get<UIStructure>() : nullptr;
  leave();
  const auto& grid = GameStateManager::Instance().grid;
  if (!structure || !grid) return;
  grid->DeselectEntity();
  grid->AttemptSelectEntity(structure, true, false);
  structure->PushCraftMenu();
}

void NotificationNoSpace::UpgradeVault() {
  leave();
  UIVault* view = vault();
  if (!view) return;
  if (IslandCamera* camera = IslandCamera::main(scene())) camera->FocusOn(view->object(), Vec2(0), 0.65f, 1);
  GameStateManager::Instance().grid->AttemptSelectEntity(view);
}

}  // namespace quav

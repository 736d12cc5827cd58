#include "island/entities/ui_hidden_object.h"

#include <limits>

#include "base/enum_names.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "commands/exploring/hidden_objects.h"
#include "engine/graphics/camera.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "foundation/content/obj_load_request.h"
#include "foundation/input/input_manager.h"
#include "island/grid/grid.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/all_data.h"
#include "model/catalogue/entities/hidden_object_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/game/validation_code.h"
#include "model/player/entities/hidden_object_state.h"
#include "model/player/player_state.h"
#include "model/ports/interface_port.h"
#include "ui/actions/player_action.h"

namespace quav {

void UIHiddenObject::describe(TypeBuilder<UIHiddenObject>& type) {
  type.base<UIGameEntity>();
  type.fields<&UIHiddenObject::collectionParticleTemplate_, &UIHiddenObject::SoundCollect_>();
}

void UIHiddenObject::OnStarted() {
  UpdateAnimSortOrder();
  startRoutine(loadAnimation());
}

Routine<> UIHiddenObject::loadAnimation() {
  const auto crystal = HiddenObjInstance.lock();
  if (!crystal || !crystal->staticData->Animation) co_return;
  const auto animation = co_await WaitForObjLoadRequest(crystal->staticData->Animation);
  if (AnimRenderer2D* renderer = GetAnimRenderer(); renderer && animation) renderer->SetAnimData(animation);
}

// It lies on no cell, but among the things that do: in the order that the island's template keeps for all.
void UIHiddenObject::UpdateAnimSortOrder() {
  const Vec3 place = object().transform().worldPosition();
  if (AnimRenderer2D* renderer = GetAnimRenderer()) {
    renderer->setSortingLayerOrder(truncateTo<int>(70.7 * (30 - place.x - place.z)));
  }
}

void UIHiddenObject::OnFrame() {
  if (HiddenObjInstance.expired()) return object().destroy();
  if (!InputManager::IsNewTouchUp(0) || GameServerState::Instance().isVisiting()) return;
  const Vec2 point = InputManager::GetTouchUp(0);
  if (isOnHud(point) || !isUnder(point) || !grid || !grid->AllowTouch(*this) || !CollectCrystal()) return;
  AudioManager::PlaySound(SoundCollect_, AudioManager::SoundContext::ANY);
  burst();
  object().destroy();
}

bool UIHiddenObject::isUnder(Vec2 point) const {
  const Camera* camera = Camera::main(scene());
  const Collider* shape = object().get<Collider>();
  return camera && shape &&
         shape->distanceAlong(camera->screenToRay(point), std::numeric_limits<float>::infinity());
}

bool UIHiddenObject::CollectCrystal() {
  const auto crystal = HiddenObjInstance.lock();
  const auto refused = [](ValidationCode code) {
    if (code != ValidationCode::INSUFFICIENT_INVENTORY_SPACE) return false;
    if (const auto& data = AllData::Instance()) {
      AudioManager::PlaySound(data->menuData.SoundStorageFull, AudioManager::SoundContext::ANY);
    }
    InterfacePort::current().DisplayNotification(std::string("ERROR_") + nameOf(code));
    return true;
  };
  if (!act<GameHiddenObjCollect>({.source = &object(), .refused = refused},
                                 crystal->staticData->getDatabaseID(), crystal->island->getDatabaseID(),
                                 crystal->spawnerId)) {
    return false;
  }
  GameServerState::Instance().activePlayer->hiddenObjectState.RemoveCrystal(*crystal);
  return true;
}

void UIHiddenObject::burst() {
  if (!collectionParticleTemplate_) return;
  SceneObject& sparks = collectionParticleTemplate_->copy(scene(), object().parent());
  sparks.transform().setWorldPosition(object().transform().worldPosition());
}

}  // namespace quav

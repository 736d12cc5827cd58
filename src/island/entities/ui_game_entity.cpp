#include "island/entities/ui_game_entity.h"

#include <cmath>

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "engine/engine.h"
#include "engine/graphics/renderers/mesh_renderer.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/tween/curve.h"
#include "island/entities/ui_entity_manager.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "localization/vyk_localization.h"
#include "media/anim2d/anim_2d_constants.h"
#include "model/catalogue/context_static.h"
#include "model/catalogue/entities/world_entity_static.h"
#include "model/catalogue/islands/grid_static.h"
#include "ui/core/hud_port.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void UIGameEntity::describe(TypeBuilder<UIGameEntity>& type) {
  type.base<Component>();
  type.fields<&UIGameEntity::selectedContext, &UIGameEntity::activeContext, &UIGameEntity::movingContext,
              &UIGameEntity::placeholderTemplate, &UIGameEntity::collectedItemTemplate,
              &UIGameEntity::statEntries>();
}

// --- its life

void UIGameEntity::OnCreated() {
  lastPoll_ = GameServerState::Instance().getTime();
  if (AnimRenderer2D* renderer = GetAnimRenderer()) {
    renderer->OnAfterAnimChange.subscribe(this, &UIGameEntity::OnAnimChange);
  }
}

void UIGameEntity::OnStarted() {
  UIEntityManager::Instance()->Add(*this);
  if (!isShown_) {  // until it is
    fullScale_ = object().transform().scale();
    object().transform().setScale(Vec3(0));
  }
  UpdateAnimSortOrder();
}

void UIGameEntity::OnDestroyed() {
  DestroyNotification();
  DestroyProgressBar();
  if (UIEntityManager::Exists()) UIEntityManager::Instance()->Remove(*this);
}

void UIGameEntity::CleanUp() { DestroyProgressBar(); }

// --- what it shows

void UIGameEntity::Init(const EntityStatic& entry) {
  if (!staticData) staticData = dynamic_cast<const WorldEntityStatic*>(&entry);
}

void UIGameEntity::setInstanceItem(WorldEntityPtr item) {
  if (item == instanceItem_) return;
  instanceItem_ = std::move(item);
  UpdateAnimScale();
  UpdateAnimFlip();
  UpdateAnimSortOrder();
  RefreshMidiState();
  Show();
}

std::int32_t UIGameEntity::EntityId() const { return staticData ? staticData->getDatabaseID() : 0; }
std::int32_t UIGameEntity::InstanceId() const { return instanceItem_ ? instanceItem_->instanceId : 0; }
std::string UIGameEntity::EntityName() const {
  return staticData ? VykLocalization::getString(staticData->entityName) : "";
}

// --- where it stands

GridObject* UIGameEntity::GridObj() const {
  const SceneObject* parent = object().parent();
  return parent ? parent->get<GridObject>() : nullptr;
}

void UIGameEntity::InitOnGrid(GridObject& place) {
  grid = place.gridChunk->Owner();
  Draggable = false;
  InitializedOnGrid = true;
  standOnGround();
  UpdateAnimFlip();
  UpdateAnimSortOrder();
  if (AnimationsLoaded) CreateNotificationObject();
}

std::int32_t UIGameEntity::width() const {
  return staticData ? staticData->getWidth(GameStateManager::Instance().GetCurrentIslandId()) : 1;
}
std::int32_t UIGameEntity::height() const {
  return staticData ? staticData->getHeight(GameStateManager::Instance().GetCurrentIslandId()) : 1;
}
IVec2 UIGameEntity::flippedSize() const {
  return Flipped() ? IVec2(height(), width()) : IVec2(width(), height());
}

bool UIGameEntity::Flipped() const {
  return !Draggable && instanceItem_ ? instanceItem_->getFlip() : localFlip_;
}

void UIGameEntity::FlipLocally() {
  localFlip_ = !localFlip_;
  onEntityFlipped(*this);
  UpdateAnimFlip();
}

float UIGameEntity::getGridObjDistance(const GridObject& place) {
  constexpr float diagonal = 0.70710677f;
  const GridChunk& chunk = *place.gridChunk;
  const Grid* grid = chunk.Owner();
  const Vec3 corner = chunk.object().transform().worldPosition();
  const bool isPlain = grid && grid->ignorePositionalGridSorting;
  const float position = isPlain ? 0 : std::abs(corner.x + corner.z) * diagonal;
  const IVec2 middle = place.cell + place.size / 2;
  return chunk.sortingMod + position +
         (static_cast<float>(std::abs(chunk.gridWidth() + chunk.gridHeight())) * diagonal -
          static_cast<float>(std::abs(middle.x + middle.y)) * diagonal);
}

int UIGameEntity::GetAnimSortOrder() const {
  const GridObject* place = GridObj();
  if (!place || !place->gridChunk) return 0;
  return wrappingSubtract(truncateInfinityToSmallest(getGridObjDistance(*place) * 100), place->cell.y);
}

// --- how it looks

AnimRenderer2D* UIGameEntity::GetAnimRenderer() const { return object().get<AnimRenderer2D>(); }

void UIGameEntity::SetAnimSortingLayer(SortingLayer layer) {
  if (AnimRenderer2D* renderer = GetAnimRenderer()) renderer->setSortingLayerName(layer);
}

void UIGameEntity::UpdateAnimSortOrder() {
  if (!GridObj()) return;
  const int order = GetAnimSortOrder();
  if (AnimRenderer2D* renderer = GetAnimRenderer()) renderer->setSortingLayerOrder(order);
  HudPort::current().setOrderOfAttached(*this, order);
}

void UIGameEntity::UpdateAnimFlip() {
  if (AnimRenderer2D* renderer = GetAnimRenderer()) renderer->setFlipped(Flipped());
}

void UIGameEntity::UpdateAnimScale() {
  AnimRenderer2D* renderer = GetAnimRenderer();
  if (!renderer) return;
  const Vec2 own =
      instanceItem_ ? Vec2(instanceItem_->getFloatScaleX(), instanceItem_->getFloatScaleY()) : Vec2(1);
  renderer->object().transform().setScale(Vec3(own * VisualExtraScale, 1));
}

void UIGameEntity::RefreshMaterialProperties() {
  const AnimRenderer2D* renderer = GetAnimRenderer();
  MeshRenderer* mesh = renderer ? renderer->MeshRenderer() : nullptr;
  if (mesh && staticData) ReplaceMaterialProperties(*mesh, *staticData);
}

void UIGameEntity::Tint(Color color) {
  if (AnimRenderer2D* renderer = GetAnimRenderer()) renderer->setTintColor(color);
}

void UIGameEntity::Show() {
  if (std::exchange(isShown_, true)) return;
  if (object().transform().scale() == Vec3(0)) object().transform().setScale(fullScale_);
  startRoutine(IntroScale(object()));
}

// A little too big before it settles.
Routine<> UIGameEntity::IntroScale(SceneObject& grows) {
  constexpr float duration = 0.6f, longestStep = 0.16f;
  const Ref<SceneObject> target = grows;
  const Vec3 full = grows.transform().scale();
  const Curve curve(Ease::backOut);
  grows.transform().setScale(Vec3(0));
  for (float time = 0; time < duration;) {
    time += std::min(static_cast<float>(engine().delta()), longestStep);
    target->transform().setScale(full * static_cast<float>(curve.at(std::min(time / duration, 1.0f))));
    co_await nextFrame();
  }
  OnIntroScaleComplete(*this);
}

// --- its animation

void UIGameEntity::OnAnimChange(AnimRenderer2D&, const std::shared_ptr<AnimData2D>&,
                                const std::shared_ptr<AnimData2D>& now) {
  if (!now) return;
  if (!AnimationsLoaded) standOnGround();
  RefreshMaterialProperties();
}

void UIGameEntity::readControlPoints(const AnimRenderer2D& renderer) {
  const AnimController2D& controller = *renderer.AnimController();
  const auto point = [&](std::string_view name) {
    const int node = controller.FindNodeIDByName(name);
    return node < 0 ? Vec2(0) : Vec2(controller.GetNodePosition(node));
  };
  notificationOffset_ = point("controlpoint_effectcenter");
  cameraCenterOffset_ = point("controlpoint_cameracenter");
  progressBarOffset_ = point("controlpoint_statusbar");
  standOnGround();
  AnimationsLoaded = true;
  if (InitializedOnGrid) CreateNotificationObject();
  OnAnimationsLoaded(*this);
}

float UIGameEntity::GetLocalPosY() const {
  const AnimRenderer2D* renderer = GetAnimRenderer();
  return renderer && renderer->AnimController() ? -renderer->AnimController()->Baseline().y : 0;
}

void UIGameEntity::standOnGround() {
  const GridObject* place = GridObj();
  if (!place || !place->gridChunk) return;
  const Vec3 middle = place->gridChunk->middleOf({0, 0}, flippedSize());
  object().transform().setPosition(middle + Vec3(0, GetLocalPosY(), 0));
}

Vec3 UIGameEntity::CameraCenterOffset() const { return facingCamera(scene()) * Vec3(cameraCenterOffset_, 0); }

// --- time

void UIGameEntity::Tick() {
  const ServerTime now = GameServerState::Instance().getTime();
  if (lastPoll_.isValid() && lastPoll_.elapsedTime(now) >= millisPerSecond) {
    lastPoll_.addTime(millisPerSecond);  // one at a time, until it has caught up
    Poll();
  }
  const AnimRenderer2D* renderer = AnimationsLoaded ? nullptr : GetAnimRenderer();
  if (renderer && renderer->AnimController()) readControlPoints(*renderer);
  if (dragging) drag();
  onTickEvent();
}

// --- what floats above it

void UIGameEntity::RegisterNotification(SceneObject& icon) {
  icon.setParent(&WorldHUDRoot(), Keep::localPlace);
  Transform& place = icon.transform();
  place.setPosition(NotificationOffset());
  place.setRotation(Quat(1, 0, 0, 0));
  place.setScale(NotificationLocalScale());
  notificationIcon_ = icon;
  HudPort::current().RegisterNotificationIcon(*this, icon);
  HudPort::current().setOrderOfAttached(*this, GetAnimSortOrder());
}

void UIGameEntity::DestroyNotification() {
  HudPort::current().removeNotificationIcon(*this);
  if (notificationIcon_) notificationIcon_->destroy();
  notificationIcon_ = nullptr;
}

SceneObject* UIGameEntity::CreateProgressBar(Vec2 offset, UIGameEntity* target) {
  if (!progressBar_) {
    progressBar_ =
        HudPort::current().CreateProgressBar(*this, offset, ProgressBarRoot(), target ? *target : *this);
  }
  return progressBar_.get();
}

void UIGameEntity::DestroyProgressBar() {
  if (!progressBar_) return;
  HudPort::current().removeProgressBar(*this);
  if (progressBar_) progressBar_->destroy();
  progressBar_ = nullptr;
}

void UIGameEntity::OnPlaceholderDestroyed() {
  ActivePlaceholder = nullptr;
  CreateNotificationObject();
}

}  // namespace quav

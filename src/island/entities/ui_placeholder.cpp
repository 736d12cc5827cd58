#include "island/entities/ui_placeholder.h"

#include "engine/scene/scene_object.h"
#include "island/grid/grid_chunk.h"

namespace quav {

void UIPlaceholder::Init(UIGameEntity& replacing) {
  replacingEntity_ = replacing;
  object().setParent(replacing.object().parent(), Keep::localPlace);
  object().transform().setPosition(Vec3(0));
  object().transform().setScale(Vec3(1));
  if (GridObject* place = replacing.GridObj()) InitOnGrid(*place);
}

std::shared_ptr<AnimData2D> UIPlaceholder::GetDefaultAnim() const {
  return replacingEntity_ ? replacingEntity_->GetDefaultAnim() : nullptr;
}

void UIPlaceholder::OnStarted() {
  Show();
  UIGameEntity::OnStarted();
}

void UIPlaceholder::Dismiss() {
  std::exchange(OnPlaceholderDestroyed, {})(*this);
  object().destroy();
  if (replacingEntity_) replacingEntity_->OnPlaceholderDestroyed();
}

void UIPlaceholder::OnDestroyed() {
  std::exchange(OnPlaceholderDestroyed, {})(*this);
  UIGameEntity::OnDestroyed();
}

}  // namespace quav

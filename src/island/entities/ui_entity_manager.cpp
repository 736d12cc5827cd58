#include "island/entities/ui_entity_manager.h"

#include "base/log.h"
#include "base/numbers.h"
#include "island/entities/ui_game_entity.h"

namespace quav {

void UIEntityManager::Remove(const UIGameEntity& view) {
  const auto found = std::ranges::find(entities_, view.liveness(), [](const Ref<UIGameEntity>& one) {
    return one ? one->liveness() : Liveness();
  });
  if (found != entities_.end()) entities_.erase(found);
}

// What is selected or follows the finger ticks in each frame. A view that ticks may add or remove others.
void UIEntityManager::OnLateFrame() {
  const auto tick = [this](std::size_t index, bool isInFocus) {
    UIGameEntity* view = entities_[index].get();
    if (!view || !view->isActive() || (view->IsSelected() || view->isMoving()) != isInFocus) return;
    try {
      view->Tick();
    } catch (...) {
      Log::currentException("a view failed to tick");
    }
  };
  for (std::size_t i = 0; i < entities_.size(); ++i) tick(i, true);
  const double share = static_cast<double>(entities_.size()) * engine().delta();
  if (currentIdx_ >= entities_.size()) currentIdx_ = 0;
  for (int left = std::max(truncateTo<int>(share), 1); left > 0 && currentIdx_ < entities_.size(); --left) {
    tick(currentIdx_, false);
    ++currentIdx_;
  }
}

}  // namespace quav

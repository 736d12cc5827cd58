#include "island/entities/ui_entity_touchable.h"

#include <cmath>

#include "base/log.h"
#include "engine/engine.h"
#include "engine/graphics/renderers/particle_system.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/scene/template.h"
#include "island/entities/ui_game_entity.h"

namespace quav {
namespace {

TweenOptions pokeOptions() { return {.duration = 0.6}; }
constexpr Punch poke(float depth) {
  return {.strength = {0.065f, -0.1f, depth}, .vibrato = 8, .elasticity = 0.8};
}

float pulseAt(double time) { return static_cast<float>(1.125 + 0.375 * std::sin(4 * time)); }

}  // namespace

void UIEntityTouchable::describe(TypeBuilder<UIEntityTouchable>& type) {
  type.base<Component>();
  type.fields<&UIEntityTouchable::selectShaderMap_, &UIEntityTouchable::movingShaderMap_>();
}

void UIEntityTouchable::OnCreated() {
  ent_ = object().getInParents<UIGameEntity>();
  if (!ent_) {
    Log::error("UIEntityTouchable requires a UIEntity");
    return destroy();
  }
  ent_->onSelectEvent.subscribe(this, [this] {
    setSelected(true);
    Poke();
  });
  ent_->onDeselectEvent.subscribe(this, [this] { setSelected(false); });
  ent_->onStartMovingEvent.subscribe(this, [this] { setMoving(true); });
  ent_->onStopMovingEvent.subscribe(this, [this] { setMoving(false); });
}

void UIEntityTouchable::OnStarted() {
  if (!object().getInChildren<AnimRenderer2D>(Inactive::include))
    Log::routineWarning("No AnimRenderer on {}", object().name());
}

// Another animation brings materials of its own.
void UIEntityTouchable::OnActivated() {
  auto* renderer = object().getInChildren<AnimRenderer2D>(Inactive::include);
  if (!renderer) return;
  renderer->OnBeforeAnimChange.unsubscribeAll(this);
  renderer->OnAfterAnimChange.unsubscribeAll(this);
  renderer->OnBeforeAnimChange.subscribe(this, [this](auto&, const auto&, const auto&) { takeOff(); });
  renderer->OnAfterAnimChange.subscribe(this, [this](auto&, const auto&, const auto&) {
    show(moving_ ? Look::moving : selected_ ? Look::selected : Look::own);
  });
}

void UIEntityTouchable::OnDeactivated() {
  selected_ = moving_ = false;
  takeOff();
}

void UIEntityTouchable::Poke() {
  poke_.kill();
  poke_ = DoPokeAnim();
}

void UIEntityTouchable::setSelected(bool selected) {
  if (std::exchange(selected_, selected) != selected) show(selected ? Look::selected : Look::own);
}
void UIEntityTouchable::setMoving(bool moving) {
  if (std::exchange(moving_, moving) != moving) show(moving ? Look::moving : Look::own);
}

std::vector<Renderer*> UIEntityTouchable::GetRenderers() const { return object().allInChildren<Renderer>(); }

void UIEntityTouchable::takeOff() {
  for (const Changed& change : std::exchange(changed_, {})) {
    if (change.isOn()) change.renderer->setSharedMaterials(change.original);
  }
}

void UIEntityTouchable::show(Look look) {
  takeOff();
  const bool isMoving = look == Look::moving;
  const auto& shaders = isMoving ? movingShaderMap_ : selectShaderMap_;
  if (shaders && look != Look::own && isActive()) {
    for (Renderer* renderer : GetRenderers()) {
      const bool isSprite = dynamic_cast<const SpriteRenderer*>(renderer);
      if (dynamic_cast<const ParticleSystem*>(renderer) || (isSprite && !isMoving)) continue;
      Changed change{renderer, renderer->sharedMaterials(), {}};
      for (const auto& material : change.original) {
        change.shown.push_back(material ? material->copy() : nullptr);
        const auto shader = material ? shaders->Get(*material->shader()) : nullptr;
        if (!shader) continue;
        change.shown.back()->setShader(shader);
        change.shown.back()->set("_Fade", pulseAt(engine().time()));
        change.shown.back()->set("_TimeOffset", static_cast<float>(engine().time()));
      }
      renderer->setSharedMaterials(change.shown);
      changed_.push_back(std::move(change));
    }
    if (!pulse_.running()) pulse_ = startRoutine(UpdateFade());
  }
  if (ent_) ent_->RefreshMaterialProperties();
}

Routine<> UIEntityTouchable::UpdateFade() {
  while (!changed_.empty()) {
    for (const Changed& change : changed_) {
      if (!change.isOn()) continue;
      for (const auto& material : change.renderer->ownMaterials()) {  // which may have textures of the entity
        if (material) material->set("_Fade", pulseAt(engine().time()));
      }
    }
    co_await nextFrame();
  }
}

TweenHandle UIEntityTouchable::DoPokeAnim() {
  UIGameEntity& view = *ent_;
  view.VisualExtraScale = Vec2(1);
  const auto set = [&view](Vec3 scale) {
    view.VisualExtraScale = Vec2(scale);
    view.UpdateAnimScale();
  };
  return engine().tweens().punch({view, [&view] { return Vec3(view.VisualExtraScale, 0); }, set}, poke(0),
                                 pokeOptions());
}

// --- UIMeshRendererTouchable

void UIMeshRendererTouchable::describe(TypeBuilder<UIMeshRendererTouchable>& type) {
  type.base<UIEntityTouchable>();
  type.fields<&UIMeshRendererTouchable::modelRoot_, &UIMeshRendererTouchable::meshRenderer_>();
}

std::vector<Renderer*> UIMeshRendererTouchable::GetRenderers() const {
  return meshRenderer_ ? std::vector<Renderer*>{meshRenderer_.get()} : std::vector<Renderer*>();
}

TweenHandle UIMeshRendererTouchable::DoPokeAnim() {
  if (!modelRoot_) return {};
  modelRoot_->transform().setScale(Vec3(1));
  return engine().tweens().punch(scaleOf(*modelRoot_), poke(0.065f), pokeOptions());
}

}  // namespace quav

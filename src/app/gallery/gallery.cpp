#include "app/gallery/gallery.h"

#include <cmath>

#include "app/gallery/shop_menu.h"
#include "app/gallery/workshop_menu.h"
#include "engine/audio/audio_source.h"
#include "engine/engine.h"
#include "engine/graphics/renderers/particle_system.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/scene/scene.h"
#include "engine/text/label.h"
#include "engine/tween/tweens.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/sprite_widget.h"

namespace quav {

// --- Flag

namespace {
constexpr int flagColumns = 12;
}

void Flag::describe(TypeBuilder<Flag>& type) {
  type.base<MeshRenderer>();
  type.fields<&Flag::size_, &Flag::light_, &Flag::dark_>();
}

void Flag::OnCreated() {
  mesh = std::make_shared<Mesh>();
  mesh->vertices.resize(2 * (flagColumns + 1));
  mesh->submeshes.resize(1);
  for (std::uint32_t i = 0; i < flagColumns; ++i) {
    const std::uint32_t a = 2 * i;
    mesh->submeshes[0].insert(mesh->submeshes[0].end(), {a, a + 2, a + 1, a + 1, a + 2, a + 3});
  }
  OnFrame();
}

void Flag::OnFrame() {
  const auto time = static_cast<float>(engine().time());
  for (int i = 0; i <= flagColumns; ++i) {
    const float along = static_cast<float>(i) / flagColumns;
    const float phase = time * 5 - along * 7;
    const float lift = std::sin(phase) * 0.12f * along;
    const Color32 color = toColor32(mix(dark_, light_, 0.5f + 0.5f * std::cos(phase)));
    const float x = along * size_.x;
    mesh->vertices[2 * i] = {{x, lift + size_.y * 0.15f * along, 0}, {along, 0}, color};
    mesh->vertices[2 * i + 1] = {{x, lift + size_.y * (1 - 0.15f * along), 0}, {along, 1}, color};
  }
}

// --- Prop

void Prop::describe(TypeBuilder<Prop>& type) {
  type.base<Component>();
  type.fields<&Prop::touched>();
  type.operation("Jump", &Prop::jump);
}

void Prop::jump() {
  Tweens& tweens = engine().tweens();
  tweens.completeAll(object());
  tweens.punch(scaleOf(object()), {.strength = {0.12f, -0.2f, 0}, .vibrato = 4, .elasticity = 0.6},
               {.duration = 0.6});
  if (auto* source = object().get<AudioSource>()) source->play();
  if (auto* sparkles = object().getInChildren<ParticleSystem>()) sparkles->play();
  touched();
}

// --- Gallery

void Gallery::describe(TypeBuilder<Gallery>& type) {
  type.base<Component>();
  type.fields<&Gallery::row_, &Gallery::names_, &Gallery::icons_, &Gallery::list_, &Gallery::shelf_,
              &Gallery::counter_, &Gallery::value_, &Gallery::greeting_, &Gallery::snow_>();
  type.operation("Count", &Gallery::count);
  type.operation("ShowValue", &Gallery::showValue);
  type.operation("Greet", &Gallery::greet);
  type.operation("Shuffle", &Gallery::shuffle);
  type.operation("LetSnow", &Gallery::letSnow);
}

void Gallery::OnCreated() {
  for (std::size_t i = 0; i < names_.size(); ++i) {
    SceneObject& row = row_->copy(scene(), &list_->object());
    if (auto* name = row.getInChildren<Label>()) name->setText(names_[i]);
    if (const SceneObject* icon = row.find("Icon"); icon && !icons_.empty()) {
      icon->require<SpriteWidget>().setSprite(icons_[i % icons_.size()]);
    }
  }
}

void Gallery::count() { counter_->setText(++clicks_ == 1 ? "1 click" : fmt::format("{} clicks", clicks_)); }
void Gallery::showValue(float value) { value_->setText(fmt::format("{:.0f}%", value * 100)); }
void Gallery::greet(std::string name) {
  greeting_->setText(name.empty() ? "Who are you?" : "Hello, " + name + "!");
}

void Gallery::shuffle() {
  // Another order each time, and the same orders in every run.
  const auto children = shelf_->children();
  const std::size_t step = ++shuffles_ % children.size();
  for (std::size_t i = 0; i < children.size(); ++i) {
    children[i]->setSiblingIndex(static_cast<int>((i * 5 + step) % children.size()));
  }
  shelf_->reposition();
}

void Gallery::letSnow(bool snow) { snow ? snow_->play() : snow_->stop(); }

void registerGalleryTypes(ComponentTypes& types) {
  types.add<MenuOpener>();
  types.add<ShopOfferRow>();
  types.add<ShopMenu>();
  types.add<Flag>();
  types.add<Gallery>();
  types.add<Prop>();
  types.add<WorkshopMenu>();
}

}  // namespace quav

#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/graphics/renderers/mesh_renderer.h"
#include "engine/scene/template.h"
#include "engine/ui/pointer_listener.h"

namespace quav {

class ComponentTypes;
class Label;
class Layout;
class ParticleSystem;
class Sprite;

// What the gallery's scene does besides what the engine's own components do by themselves.

// A cloth that waves: a mesh that changes every frame.
class Flag : public MeshRenderer {
 public:
  static void describe(TypeBuilder<Flag>& type);
  void OnCreated() override;
  void OnFrame() override;

 private:
  Vec2 size_{1, 0.6f};
  Color light_, dark_{0.85f, 0.85f, 0.9f, 1};
};

// Jumps, rings and sparkles when it is touched.
class Prop : public Component, public PointerListener {
 public:
  static void describe(TypeBuilder<Prop>& type);
  void OnPressed(const PointerEvent&) override { jump(); }
  void jump();

  Event<> touched;
};

// The list on the right, and what the switches do.
class Gallery : public Component {
 public:
  static void describe(TypeBuilder<Gallery>& type);
  void OnCreated() override;

 private:
  void count();
  void showValue(float value);
  void greet(std::string name);
  void shuffle();
  void letSnow(bool snow);

  std::shared_ptr<Template> row_;
  std::vector<std::string> names_;
  std::vector<std::shared_ptr<Sprite>> icons_;
  Ref<Layout> list_, shelf_;
  Ref<Label> counter_, value_, greeting_;
  Ref<ParticleSystem> snow_;
  int clicks_ = 0, shuffles_ = 0;
};

void registerGalleryTypes(ComponentTypes& types);

}  // namespace quav

#pragma once

#include <string>

#include "engine/scene/component.h"

namespace quav {

class ComponentTypes;

// Components that write what belongs to a localization key into what stands beside them, once, before their
// first frame, and then leave.
class MTFLocalizeBase : public Component {
 public:
  static void describe(TypeBuilder<MTFLocalizeBase>& type) { type.base<Component>(); }
  void OnStarted() override {
    Localize();
    destroy();
  }
  virtual void Localize() = 0;
};

// For the label or the picture of a widget. A label that belongs to a text input gets its default text.
class UILocalizeVyk final : public MTFLocalizeBase {
 public:
  static void describe(TypeBuilder<UILocalizeVyk>& type);
  void Localize() override;
  void OnCreated() override;

 private:
  bool localize_ = true;          // without it, and without a key, the label's own text is the key
  std::string key_;               // of a picture: its path in the content, or a text that is one
  std::string ownKey_, ownText_;  // what the label had at first, and what it shows since
};

class MTFLocalizeText final : public MTFLocalizeBase {
 public:
  static void describe(TypeBuilder<MTFLocalizeText>& type);
  void Localize() override;

 private:
  std::string text_;
};

// For labels.
class MTFLocalizeFont final : public MTFLocalizeBase {
 public:
  static void describe(TypeBuilder<MTFLocalizeFont>& type);
  void Localize() override;

 private:
  std::string font_;
};

// For widgets and for things in the world.
class MTFLocalizeSprite final : public MTFLocalizeBase {
 public:
  static void describe(TypeBuilder<MTFLocalizeSprite>& type);
  void Localize() override;

 private:
  std::string sprite_;
};

class MTFLocalizeTexture final : public MTFLocalizeBase {
 public:
  static void describe(TypeBuilder<MTFLocalizeTexture>& type);
  void Localize() override;

 private:
  std::string texture_;
};

void registerLocalizationTypes(ComponentTypes& types);

}  // namespace quav

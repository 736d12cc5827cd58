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

// Those below write what the key says into all that they find beside them.
class MTFLocalizeByKey : public MTFLocalizeBase {
 public:
  static void describe(TypeBuilder<MTFLocalizeByKey>& type) { type.base<MTFLocalizeBase>(); }
  void Localize() final { write(key_); }
  void Sanitize(bool clean) { write(clean ? "" : key_); }  // empties it instead

 protected:
  virtual void write(const std::string& key) = 0;

  std::string key_;
};

class MTFLocalizeText final : public MTFLocalizeByKey {
 public:
  static void describe(TypeBuilder<MTFLocalizeText>& type);

 private:
  void write(const std::string& key) override;
};

// For labels.
class MTFLocalizeFont final : public MTFLocalizeByKey {
 public:
  static void describe(TypeBuilder<MTFLocalizeFont>& type);

 private:
  void write(const std::string& key) override;
};

// For widgets and for things in the world.
class MTFLocalizeSprite final : public MTFLocalizeByKey {
 public:
  static void describe(TypeBuilder<MTFLocalizeSprite>& type);

 private:
  void write(const std::string& key) override;
};

class MTFLocalizeTexture final : public MTFLocalizeByKey {
 public:
  static void describe(TypeBuilder<MTFLocalizeTexture>& type);

 private:
  void write(const std::string& key) override;
};

void registerLocalizationTypes(ComponentTypes& types);

}  // namespace quav

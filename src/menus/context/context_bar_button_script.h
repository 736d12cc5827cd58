#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/scene_object.h"
#include "model/catalogue/context_static.h"

namespace quav {

class ContextBarButtonScript;
class ContextBarScript;
class Label;
class SpriteWidget;

// A small widget on a button of the context bar that says something about its action: a price, a count, that
// it is switched on.
class ContextButtonAttachment : public Component {
 public:
  static void describe(TypeBuilder<ContextButtonAttachment>& type) { type.base<Component>(); }
  virtual void Init(ContextBarScript& contextBar, ContextBarButtonScript& button) = 0;

 protected:
  void placeInCorner(const ContextBarButtonScript& button);  // the upper left one
};

class ContextBarButtonScript : public Component {
 public:
  static void describe(TypeBuilder<ContextBarButtonScript>& type);

  void Init(ContextBarScript& bar, std::shared_ptr<const ContextButtonStatic> definition, bool showLabel);
  const std::shared_ptr<const ContextButtonStatic>& ButtonStatic() const { return buttonStatic_; }

  bool Enabled() const { return isEnabled_; }
  void SetEnabled(bool enabled);
  void setLocked(bool locked);  // by a tutorial, whatever the button itself would do
  void OnClick();

  // For attachments that make it a switch.
  void setLooks(const std::string& labelKey, const std::shared_ptr<Sprite>& icon);

  void OnDestroyed() override;

 private:
  void refresh();

  Ref<ContextBarScript> bar_;
  std::shared_ptr<const ContextButtonStatic> buttonStatic_;
  std::vector<Ref<ContextButtonAttachment>> attachments_;  // some stand elsewhere
  bool isEnabled_ = true, isLocked_ = false;
  Ref<Label> label_;
  Ref<SpriteWidget> icon_;
};

}  // namespace quav

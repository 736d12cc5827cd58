#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/scene_object.h"
#include "model/catalogue/context_static.h"

namespace quav {

class ContextBarButtonScript;
class GridLayout;
class Panel;
class Template;
class TweenPosition;
class TweenRotation;
class Widget;

// The strip of buttons at the edge of the screen that offers what can be done with whatever is in focus: a
// view, the thing in the player's hand, a menu, the island. Who takes the focus queues its context, and who
// gives it back calls `ShowDefault`. The bar slides out, gets the new buttons, and slides in again.
class ContextBarScript : public Component {
 public:
  using Context = std::shared_ptr<const ContextStatic>;

  static void describe(TypeBuilder<ContextBarScript>& type);

  // --- what it offers
  // Nothing when that is what comes next anyway.
  void QueueContext(Context context);
  void ShowDefault() { QueueContext(DefaultContext()); }
  Context DefaultContext() const;  // of the island, the player's own or a friend's
  const Context& ActiveContext() const { return activeContext_; }
  const Context& QueuedContext() const { return queuedContext_; }

  // --- coming and going
  void Show();  // not while it is disabled
  void Hide();
  void Enable();
  void Disable();  // hidden, until it is enabled again
  bool IsDisabled() const { return disabled_ || (allowedButtons_ && allowedButtons_->empty()); }
  bool Tweening() const;  // presses are lost meanwhile

  // Wide enough for the hidden buttons too. The player's choice is kept when asked.
  void Expand(bool saveState);
  void Contract(bool saveState);
  void ResizeButtonPressed();

  // --- single buttons, by name. Until the queued context is there, changes wait for it.
  void SetButtonEnabled(std::string_view buttonName, bool enabled);
  void SetButtonVisible(std::string_view buttonName, bool visible);  // follow it with `RefreshButtons`
  void RefreshButtons();
  SceneObject* GetButtonObject(std::string_view buttonName) const;
  // Until all are allowed again, no other buttons answer, whatever context comes. The bar hides when none is
  // allowed.
  void AllowOnly(std::optional<std::vector<std::string>> buttonNames);
  void AllowAllButtons() { AllowOnly(std::nullopt); }
  bool isAllowed(std::string_view buttonName) const;

  void ButtonPressed(const ContextButtonStatic& button);
  Event<const ContextButtonStatic&> ContextButtonClicked;  // its action has run

  void OnCreated() override;

 private:
  using Buttons = std::vector<Ref<ContextBarButtonScript>>;
  using Changes = std::map<std::string, bool, std::less<>>;

  void follow(bool wasDisabled);
  void OffscreenTransitionComplete();
  void populate(const Context& context);
  void build(const ContextStatic::Buttons& definitions, Buttons& buttons);
  void destroyButtons();
  void applyLocks();
  ContextBarButtonScript* find(std::string_view buttonName) const;
  int CalculateContextBarWidth() const;
  void setExpanded(bool expanded, bool saveState);

  Context activeContext_, queuedContext_;
  bool isReady_ = true;   // the buttons are those of the last context that was asked for
  bool disabled_ = true;  // until there is an island
  bool expanded_ = false;
  Buttons visibleButtons_, hiddenButtons_;
  Changes delayedEnabled_, delayedVisible_;
  std::optional<std::vector<std::string>> allowedButtons_;  // all unless set

  // --- from the template
  Context defaultContext_, friendDefaultContext_, satelliteContext_;  // away from home
  std::shared_ptr<Template> buttonTemplate_;
  bool showLabels_ = true;
  float resizeTime_ = 0.3f;
  Ref<Widget> widget_;
  Ref<Panel> clippingPanel_;
  Ref<GridLayout> buttonGrid_;
  Ref<SceneObject> backing_;
  Ref<TweenPosition> positionTween_;
  Ref<SceneObject> expandButton_;
  Ref<TweenRotation> arrow_;  // on it
  std::shared_ptr<AudioClip> contextBarExpand_, contextBarContract_;
};

}  // namespace quav

#include "menus/context/context_bar_script.h"

#include <ranges>

#include "base/containers.h"
#include "base/log.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "client/local/player_options.h"
#include "engine/engine.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/template.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/button.h"
#include "engine/ui/layout/grid_layout.h"
#include "engine/ui/panel.h"
#include "engine/ui/pointer.h"
#include "island/game_state_manager.h"
#include "media/sounds/audio_manager.h"
#include "menus/context/context_bar_button_script.h"
#include "menus/context/contextbar_functions.h"
#include "model/catalogue/islands/island_data_container.h"
#include "model/rules/roles.h"
#include "ui/core/menu_script.h"
#include "ui/core/ui_manager.h"

namespace quav {

void ContextBarScript::describe(TypeBuilder<ContextBarScript>& type) {
  type.base<Component>();
  type.fields<&ContextBarScript::defaultContext_, &ContextBarScript::friendDefaultContext_,
              &ContextBarScript::satelliteContext_, &ContextBarScript::showLabels_,
              &ContextBarScript::resizeTime_, &ContextBarScript::contextBarExpand_,
              &ContextBarScript::contextBarContract_>();
  type.needs<&ContextBarScript::clippingPanel_, &ContextBarScript::buttonGrid_, &ContextBarScript::backing_,
             &ContextBarScript::expandButton_, &ContextBarScript::arrow_,
             &ContextBarScript::buttonTemplate_>();
  type.operation("ResizeButtonPressed", &ContextBarScript::ResizeButtonPressed);
}

void ContextBarScript::OnCreated() {
  widget_ = object().require<Widget>();
  positionTween_ = object().require<TweenPosition>();
  const auto manager = UIManager::Instance();
  const Widget* screen = manager ? manager->object().get<Widget>() : nullptr;
  positionTween_->from = {screen ? screen->width() : 2000, 0, 0};
  positionTween_->to = Vec3(0);
  positionTween_->resetToStart();
  positionTween_->setEnabled(false);
  arrow_->setEnabled(false);
  expandButton_->setActive(false);
}

// --- what it offers

void ContextBarScript::QueueContext(Context context) {
  if (!context) return Log::error("ContextBarScript: Attempting to queue null context.  Aborting.");
  if (context == queuedContext_ || (context == activeContext_ && !queuedContext_)) return;
  isReady_ = false;
  delayedEnabled_.clear();
  delayedVisible_.clear();
  queuedContext_ = std::move(context);
  // The active one is on its way out, or out already, when another was queued before.
  if (queuedContext_ != activeContext_ || !positionTween_->enabled()) {
    positionTween_->onFinishedOnce.unsubscribeAll(this);
    positionTween_->onFinishedOnce.subscribe(this, &ContextBarScript::OffscreenTransitionComplete);
    Hide();
  }
  if (IsDisabled()) populate(queuedContext_);
}

void ContextBarScript::OffscreenTransitionComplete() {
  if (queuedContext_) populate(queuedContext_);
}

ContextBarScript::Context ContextBarScript::DefaultContext() const {
  // A menu that fills the scene, such as that of the star chart, takes the island's place.
  const auto manager = UIManager::Instance();
  const SceneObject* bottom = manager ? manager->GetBottomMenu() : nullptr;
  const auto* menu = bottom ? bottom->get<MenuScript>() : nullptr;
  if (menu && menu->sceneRequired && menu->context) return menu->context;
  if (GameServerState::Instance().isVisiting()) return friendDefaultContext_;
  const auto& island = GameStateManager::Instance().GetCurrentIsland();
  if (island && island->defaultContext) return island->defaultContext;
  const bool isAway = island && island->getDatabaseID() != coreIslandId();
  return isAway && satelliteContext_ ? satelliteContext_ : defaultContext_;
}

void ContextBarScript::populate(const Context& wanted) {
  const Context context = wanted;
  if (context->RequiresSelection && !SelectedEntity()) return;
  destroyButtons();
  build(context->HiddenButtons, hiddenButtons_);
  build(context->VisibleButtons, visibleButtons_);
  applyLocks();
  buttonGrid_->repositionAtOnce();
  engine().tweens().killAll(*widget_);
  widget_->setWidth(CalculateContextBarWidth());
  backing_->setActive(!hiddenButtons_.empty() || !visibleButtons_.empty());
  queuedContext_ = nullptr;
  activeContext_ = context;
  isReady_ = true;
  Show();
  // Attachments may have taken them all away.
  expandButton_->setActive(
      std::ranges::any_of(hiddenButtons_, [](const auto& button) { return button->object().activeSelf(); }));
}

// The row begins at the right edge, and its first button stands there.
void ContextBarScript::build(const ContextStatic::Buttons& definitions, Buttons& buttons) {
  for (const auto& definition : std::views::reverse(definitions)) {
    if (find(definition->name())) {
      Log::info("ERROR. Trying to add duplicate contextbar button.");
      continue;
    }
    auto& button = buttonTemplate_->copy(scene(), &buttonGrid_->object()).require<ContextBarButtonScript>();
    buttons.emplace_back(button);
    button.Init(*this, definition, showLabels_);
  }
}

void ContextBarScript::destroyButtons() {
  if (expanded_) setExpanded(false, false);
  for (Buttons* buttons : {&visibleButtons_, &hiddenButtons_}) {
    for (const auto& button : std::exchange(*buttons, {})) {
      if (button) button->object().destroy();
    }
  }
}

// --- coming and going

void ContextBarScript::Show() {
  if (IsDisabled()) return;
  positionTween_->playForward();
  if (!isReady_) return;  // changes are for the buttons to come
  for (const auto& [name, enabled] : std::exchange(delayedEnabled_, {})) {
    if (find(name)) SetButtonEnabled(name, enabled);
  }
  const Changes visible = std::exchange(delayedVisible_, {});
  for (const auto& [name, isVisible] : visible) {
    if (find(name)) SetButtonVisible(name, isVisible);
  }
  if (!visible.empty()) RefreshButtons();
  if (playerOptions().contextBarOpen && !expanded_) Expand(true);
}

void ContextBarScript::Hide() {
  if (expanded_) Contract(true);
  positionTween_->playBackward();
}

void ContextBarScript::Enable() {
  const bool wasDisabled = IsDisabled();
  disabled_ = false;
  follow(wasDisabled);
}

void ContextBarScript::Disable() {
  const bool wasDisabled = IsDisabled();
  disabled_ = true;
  follow(wasDisabled);
}

void ContextBarScript::follow(bool wasDisabled) {
  if (IsDisabled() != wasDisabled) wasDisabled ? Show() : Hide();
}

bool ContextBarScript::Tweening() const {
  return positionTween_->enabled() || (arrow_->enabled() && expandButton_->isActive());
}

// --- its width

int ContextBarScript::CalculateContextBarWidth() const {
  const auto count = [](const Buttons& buttons) {
    return std::ranges::count_if(buttons,
                                 [](const auto& button) { return button && button->object().activeSelf(); });
  };
  const auto shown = count(visibleButtons_) + (expanded_ ? count(hiddenButtons_) : 0);
  return truncateTo<int>(buttonGrid_->cellSize.x * static_cast<float>(shown)) +
         clippingPanel_->anchors().left.absolute;
}

void ContextBarScript::RefreshButtons() {
  buttonGrid_->reposition();
  engine().tweens().killAll(*widget_);
  engine().tweens().between(*widget_, widget_->width(), CalculateContextBarWidth(),
                            [this](int width) { widget_->setWidth(width); },
                            {.duration = resizeTime_, .curve = Ease::quadOut});
}

void ContextBarScript::Expand(bool saveState) {
  AudioManager::PlaySound(contextBarExpand_, AudioManager::SoundContext::ANY);
  setExpanded(true, saveState);
}

void ContextBarScript::Contract(bool saveState) {
  AudioManager::PlaySound(contextBarContract_, AudioManager::SoundContext::ANY);
  setExpanded(false, saveState);
}

void ContextBarScript::setExpanded(bool expanded, bool saveState) {
  expanded_ = expanded;
  RefreshButtons();
  arrow_->play(expanded);
  if (saveState) playerOptions().SetContextBarState(expanded);
}

void ContextBarScript::ResizeButtonPressed() {
  if (Tweening()) return;
  expanded_ ? Contract(true) : Expand(true);
}

// --- single buttons

ContextBarButtonScript* ContextBarScript::find(std::string_view buttonName) const {
  for (const Buttons* buttons : {&visibleButtons_, &hiddenButtons_}) {
    for (const auto& button : *buttons) {
      if (button && button->object().name() == buttonName) return button.get();
    }
  }
  return nullptr;
}

SceneObject* ContextBarScript::GetButtonObject(std::string_view buttonName) const {
  const ContextBarButtonScript* button = find(buttonName);
  return button ? &button->object() : nullptr;
}

void ContextBarScript::SetButtonEnabled(std::string_view buttonName, bool enabled) {
  ContextBarButtonScript* button = isReady_ ? find(buttonName) : nullptr;
  if (!button) {
    delayedEnabled_.insert_or_assign(std::string(buttonName), enabled);
  } else if (button->Enabled() != enabled) {
    button->SetEnabled(enabled);
  }
}

void ContextBarScript::SetButtonVisible(std::string_view buttonName, bool visible) {
  if (ContextBarButtonScript* button = isReady_ ? find(buttonName) : nullptr) {
    button->object().setActive(visible);
  } else {
    delayedVisible_.insert_or_assign(std::string(buttonName), visible);
  }
}

void ContextBarScript::AllowOnly(std::optional<std::vector<std::string>> buttonNames) {
  const bool wasDisabled = IsDisabled();
  allowedButtons_ = std::move(buttonNames);
  applyLocks();
  follow(wasDisabled);
}

bool ContextBarScript::isAllowed(std::string_view buttonName) const {
  return !allowedButtons_ || contains(*allowedButtons_, buttonName);
}

void ContextBarScript::applyLocks() {
  for (const Buttons* buttons : {&visibleButtons_, &hiddenButtons_}) {
    for (const auto& button : *buttons) {
      if (button) button->setLocked(!isAllowed(button->object().name()));
    }
  }
}

void ContextBarScript::ButtonPressed(const ContextButtonStatic& button) {
  if (Tweening()) return;
  engine().pointer().endClick();  // another button may come into its place
  if (!button.LuaFunction.empty()) runContextAction(button.LuaFunction);
  ContextButtonClicked(button);
}

}  // namespace quav

#include "island/popups/speedup_confirmation_script.h"

#include "client/game_server_state.h"
#include "commands/structures/speedups.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "foundation/util/utils.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/roles.h"
#include "model/rules/work.h"
#include "ui/core/menu_surroundings.h"

namespace quav {

void SpeedupConfirmationScript::describe(TypeBuilder<SpeedupConfirmationScript>& type) {
  type.base<MenuScript>();
  type.needs<&SpeedupConfirmationScript::confirmationText, &SpeedupConfirmationScript::price>();
  type.fields<&SpeedupConfirmationScript::timeLabel_, &SpeedupConfirmationScript::watchVideoBtn_>();
  type.operation("UseDiamonds", &SpeedupConfirmationScript::UseDiamonds);
  type.operation("WatchVideo", &SpeedupConfirmationScript::WatchVideo);
}

void SpeedupConfirmationScript::Init(std::int32_t instanceId, const std::string& text,
                                     ServerTime completionTime, std::int32_t index) {
  ScaleToScreen();
  MenuScript::Init();
  instanceId_ = instanceId;
  index_ = index;
  completionTime_ = completionTime;
  confirmationText->setText(text);
  UpdateAdSpeedupButton();
}

void SpeedupConfirmationScript::UpdateAdSpeedupButton() {
  if (!watchVideoBtn_) return;
  GameServerState& game = GameServerState::Instance();
  constexpr std::int32_t oneAd = 1;
  adSpeedupCommand_ = game.command<GameStructureSpeedupAd>(instanceId_, AdCoinID(), oneAd, index_);
  game.applyBestOffer(*adSpeedupCommand_);
  watchVideoBtn_->setUsable(game.activePlayer->info.tutorialComplete &&
                                MenuSurroundings::current().hasAd(adPlacement) &&
                                game.isValidCommand(*adSpeedupCommand_, false),
                            Change::atOnce);
}

// --- the time

void SpeedupConfirmationScript::OnFrame() {
  if (instanceId_ != 0 && !isClosing() && isOver()) CloseMenu();
}

bool SpeedupConfirmationScript::isOver() {
  const ServerTime now = GameServerState::Instance().getTime();
  if (index_ == allItems) {
    const auto structure = std::dynamic_pointer_cast<Structure>(findItemInstance(instanceId_));
    return !structure ||
           craftingProgress(*structure, now).complete >= structure->craftingQueue.internalQueueCount();
  }
  if (!completionTime_.isValid()) return false;
  const std::int64_t left = now.elapsedTime(completionTime_) / millisPerSecond;
  if (timeLabel_) timeLabel_->setText(Utils::FormatTimePXNFormat(left));
  return left < 1;
}

// --- the answer

void SpeedupConfirmationScript::UseDiamonds() {
  choose(SpeedupOption::DIAMONDS,
         GameServerState::Instance().command<GameStructureSpeedup>(instanceId_, index_));
}

void SpeedupConfirmationScript::WatchVideo() { choose(SpeedupOption::VIDEO, adSpeedupCommand_); }

void SpeedupConfirmationScript::choose(SpeedupOption option, std::shared_ptr<ServerCommand> command) {
  if (isClosing()) return;
  args_ = {true, option, std::move(command)};
  CloseMenu();
}

void SpeedupConfirmationScript::Pop() {
  MenuScript::Pop();
  std::exchange(SpeedupConfirmationSubmitted, {})(*this, args_);
  TransitionComplete();
}

// --- SpeedupOptionsPopup

void SpeedupOptionsPopup::describe(TypeBuilder<SpeedupOptionsPopup>& type) {
  type.base<MenuScript>();
  type.operation("DiamondOptionSelected", &SpeedupOptionsPopup::DiamondOptionSelected);
  type.operation("VideoOptionSelected", &SpeedupOptionsPopup::VideoOptionSelected);
}

void SpeedupOptionsPopup::Init(Callback callback, std::shared_ptr<ServerCommand> command) {
  MenuScript::Init();
  callback_ = std::move(callback);
  command_ = std::move(command);
}

void SpeedupOptionsPopup::choose(SpeedupOption option) {
  if (isClosing()) return;
  if (callback_) callback_(option, command_);
  CloseMenu();
}

void SpeedupOptionsPopup::Pop() {
  MenuScript::Pop();
  TransitionComplete();
}

}  // namespace quav

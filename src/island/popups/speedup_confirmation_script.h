#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "model/player/server_time.h"
#include "ui/core/menu_script.h"

namespace quav {

class Button;
class Label;
class ServerCommand;

// Asks how work shall be done sooner: for diamonds, or for an advertisement that is watched. It counts the
// time down, and closes by itself when the work is done. Whoever opened it does what the player has chosen.
class SpeedupConfirmationScript final : public MenuScript {
 public:
  enum class SpeedupOption { DIAMONDS, VIDEO };
  struct SpeedupConfirmationEventArgs {
    bool confirmed = false;
    SpeedupOption speedupOption = SpeedupOption::DIAMONDS;
    std::shared_ptr<ServerCommand> command;  // none unless confirmed
  };
  static constexpr std::int32_t allItems = -1;
  static constexpr const char* adPlacement = "speed_up_video";

  static void describe(TypeBuilder<SpeedupConfirmationScript>& type);

  using MenuScript::Init;
  // What the structure or monster works on: one item of its queue, or all of them.
  void Init(std::int32_t instanceId, const std::string& text, ServerTime completionTime, std::int32_t index);

  void UseDiamonds();
  void WatchVideo();

  // Once, however it closes.
  Event<SpeedupConfirmationScript&, const SpeedupConfirmationEventArgs&> SpeedupConfirmationSubmitted;

  Ref<Label> confirmationText, price;

  void OnFrame() override;

 protected:
  void Pop() override;

 private:
  void choose(SpeedupOption option, std::shared_ptr<ServerCommand> command);
  void UpdateAdSpeedupButton();
  bool isOver();  // and shows how long it still takes

  std::int32_t instanceId_ = 0, index_ = 0;
  ServerTime completionTime_;
  std::shared_ptr<ServerCommand> adSpeedupCommand_;
  SpeedupConfirmationEventArgs args_;
  Ref<Label> timeLabel_;       // none for all items
  Ref<Button> watchVideoBtn_;  // the same
};

// Offers the same two ways for a command of the opener's, which is called back with what the player takes.
class SpeedupOptionsPopup final : public MenuScript {
 public:
  enum class SpeedupOption { DIAMONDS, WATCH_VIDEO };
  using Callback = std::function<void(SpeedupOption, const std::shared_ptr<ServerCommand>&)>;

  static void describe(TypeBuilder<SpeedupOptionsPopup>& type);

  using MenuScript::Init;
  void Init(Callback callback, std::shared_ptr<ServerCommand> command);

  void DiamondOptionSelected() { choose(SpeedupOption::DIAMONDS); }
  void VideoOptionSelected() { choose(SpeedupOption::WATCH_VIDEO); }

 protected:
  void Pop() override;

 private:
  void choose(SpeedupOption option);

  Callback callback_;
  std::shared_ptr<ServerCommand> command_;
};

}  // namespace quav

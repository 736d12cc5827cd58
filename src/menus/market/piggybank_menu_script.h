#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/routine.h"
#include "ui/core/menu_script.h"

namespace quav {

class Button;
class PurchasableItem;
class ServerCommand;

// What is in the piggy bank, and one button: it breaks the bank, or buys the hammer that this takes.
class PiggybankMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<PiggybankMenuScript>& type);
  void Init() override;

  void PurchasePiggybank();

 private:
  struct Choice {
    const char* button;  // keys of what it says, and of what is said above it
    const char* hint;
    std::vector<std::shared_ptr<ServerCommand>> commands{};  // that the button runs, in this order
    const PurchasableItem* product = nullptr;                // or that it buys
  };
  Choice choice() const;
  std::shared_ptr<ServerCommand> hammerInMail() const;  // none when there is none
  void populate();
  Routine<> buyHammer();

  std::string mailId_, attachmentId_;
  std::vector<std::shared_ptr<ServerCommand>> commandsToRun_;
  const PurchasableItem* product_ = nullptr;
  Ref<Label> diamondAmount_, hint_;
  Ref<Button> buy_;
  Ref<Label> buyLabel_;
};

}  // namespace quav

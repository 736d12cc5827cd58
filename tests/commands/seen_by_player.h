#pragma once

#include <fmt/format.h>

#include <string>
#include <utility>

#include "model/player/entities/inventory_entity.h"
#include "model/ports/interface_port.h"

namespace quav {

// What commands show the player, for as long as this lives: "+5 of 4; -2 of 50; menu_popup_logging_out".
class SeenByPlayer {
 public:
  SeenByPlayer() { InterfacePort::install(screen_); }
  ~SeenByPlayer() { InterfacePort::install(nullptr); }
  std::string take() { return std::exchange(screen_->text, ""); }

 private:
  struct Screen : InterfacePort {
    void add(const std::string& what) { text += (text.empty() ? "" : "; ") + what; }
    void showGained(const InventoryEntity& item) override {
      add(fmt::format("+{} of {}", item.count, item.getDatabaseID()));
    }
    void showRemoved(const InventoryEntity& item) override {
      add(fmt::format("-{} of {}", item.count, item.getDatabaseID()));
    }
    void showInFront(const std::string& menu) override { add(menu); }
    std::string text;
  };
  std::shared_ptr<Screen> screen_ = std::make_shared<Screen>();
};

}  // namespace quav

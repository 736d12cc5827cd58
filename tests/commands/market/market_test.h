#pragma once

#include "commands/command_test.h"
#include "model/rules/market/player_market.h"

namespace quav {

// A player who has come far enough for the market, and offers two mangos in slot 0 for 40 coins.
struct MarketTest : CommandTest {
  static constexpr MarketListing twoMangos{0, mango, 2, 40, 0};

  static PlayerMarket& market() { return *player().market; }
  static void open() {
    player().info.level = 5;
    player().info.userId = "me";
    market().listings[0] = twoMangos;
  }
  static void openSold() {
    open();
    market().soldItems[0] = {"Ann", 0, {}};
  }
  static void openJustModified() {
    open();
    market().lastModified = game().getTime();
  }
  // ... and `more`.
  static auto openAnd(std::function<void()> more) {
    return [=] { open(), more(); };
  }
};

}  // namespace quav

#pragma once

#include <memory>
#include <string>

#include "model/game/server_command.h"

namespace quav {

class NewsPaper;
class PlayerMarket;

// What others offer: the player asks the server for somebody's stall, or for the newspaper, which has
// listings of many.

struct GameMarketView : Command<310, "market_view", ServerRequestCommand> {
  bool isAwaited() const override { return true; }
  bool worksOnVisits() const override { return true; }
  auto fields() { return std::tie(user); }
  void ownKeys(JsonKeys& json) override { json.key("user", user); }
  ValidationCode checkValidity(PlayerState& player) override;

  std::string user;  // whose stall
};

struct GameMarketPaper : Command<312, "market_paper_view", ServerRequestCommand> {
  bool isAwaited() const override { return true; }
  ValidationCode checkValidity(PlayerState& player) override;  // not while the last one is new
};

struct ResponseMarketView : Command<311, "market_view_response", ServerCommandResponse> {
  auto fields() { return std::tie(market); }
  void ownKeys(JsonKeys& json) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::shared_ptr<PlayerMarket> market;

 private:
  void markSoldAds(NewsPaper& paper) const;
};

struct ResponseMarketPaper : Command<313, "market_paper_view_response", ServerCommandResponse> {
  auto fields() { return std::tie(paper); }
  void ownKeys(JsonKeys& json) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::shared_ptr<NewsPaper> paper;
};

}  // namespace quav

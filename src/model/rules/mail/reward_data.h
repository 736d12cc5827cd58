#pragma once

#include <cstdint>
#include <string>

#include "model/json_keys.h"

namespace quav {

// What somebody outside the game has granted the player, and how much of it has been claimed.
class RewardData {
 public:
  RewardData() = default;
  RewardData(int dataFormat, const JsonObject& json) { readRecord(*this, dataFormat, json); }
  RewardData(std::string rewardId, std::string source, std::string transaction, std::int32_t dbid,
             std::int32_t amount, std::int64_t createdOn)
      : rewardId(std::move(rewardId)),
        source(std::move(source)),
        transaction_id(std::move(transaction)),
        dbid(dbid),
        amount(amount),
        created_on(createdOn) {}
  void jsonKeys(JsonKeys& json) {
    json.key("id", rewardId);
    json.key("source", source);
    json.key("dbid", dbid);
    json.key("transaction", transaction_id);
    json.key("amount", amount);
    json.key("created", created_on);
    json.key("claimed", claimed_on);
    json.key("amount_claimed", amount_claimed, claimed() ? amount : 0);
  }
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  bool claimed() const { return claimed_on != 0; }
  void claim(std::int32_t claimedAmount, std::int64_t timestamp) {
    amount_claimed = claimedAmount;
    if (amount_claimed >= amount) claimed_on = timestamp;
  }

  std::string rewardId;
  std::string source;
  std::string transaction_id;
  std::int32_t dbid = 0;  // of the currency or item
  std::int32_t amount = 0;
  std::int32_t amount_claimed = 0;
  std::int64_t created_on = 0;
  std::int64_t claimed_on = 0;  // 0 until all of it has been claimed
};

}  // namespace quav

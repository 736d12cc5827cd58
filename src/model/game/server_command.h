#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "model/game/validation_code.h"
#include "model/player/entities/inventory_entity.h"
#include "model/player/server_time.h"
#include "model/rng.h"

namespace quav {

class CommandAttributes;
class MetricsData;
class Offer;
class PlayerState;
class QuestEvent;
class WorldEntity;
using QuestEventBatch = std::vector<QuestEvent>;

// Something that the player does, or that the server decides: the one way in which the game changes. The
// client runs it at once and sends it later; the server runs the same command on its own copy of the game. It
// travels as an object of JSON, in which its number tells what it is.
class ServerCommand {
 public:
  using ValidationCode = quav::ValidationCode;

  ServerCommand() = default;
  explicit ServerCommand(ServerTime when) : when(when) {}
  virtual ~ServerCommand() = default;

  // --- what it is
  virtual std::int32_t commandType() const = 0;  // its number on the wire
  virtual std::string commandName() const = 0;   // in log lines only
  const CommandAttributes& getAttributes() const;
  virtual const ServerCommand& inner() const { return *this; }  // what it does, for one that wraps another
  virtual bool isAwaited() const { return false; }  // somebody waits for the answer, so it is sent at once
  virtual bool worksOnVisits() const { return false; }  // the player can do it on a friend's island

  // --- JSON: what every command has, then what its kind has, then its own
  void jsonKeys(JsonKeys& json);
  virtual void kindKeys(JsonKeys& /*json*/) {}
  virtual void ownKeys(JsonKeys& /*json*/) {}
  void fromJson(const JsonObject& json) { readRecord(*this, 0, json); }
  JsonObject toJson() const { return recordBuilder(*this).build(); }
  virtual JsonObject toMetrics() const { return toJson(); }  // without what is too much to report

  // --- may the player do it, and for what
  ValidationCode valid(PlayerState& player);  // also looks at the offer
  virtual ValidationCode checkValidity(PlayerState& /*player*/) { return ValidationCode::UNKNOWN_FAILURE; }
  virtual InventoryEntityList reward(PlayerState& /*player*/) { return {}; }
  virtual InventoryEntityList cost(PlayerState& /*player*/) { return {}; }
  virtual std::int32_t diamondCost(PlayerState& /*player*/) { return 0; }
  virtual InventoryEntityList missingItems(PlayerState& /*player*/) { return {}; }

  // --- do it. Nobody asks again whether the player may, so what has to be there is looked up with `require`.
  virtual void internalProcess(PlayerState& player, MetricsData& metrics) = 0;

  // --- the offer that changes what it costs and yields; the default one when none was chosen
  const Offer& offer() const;
  void setOffer(const Offer& offer);
  void setOfferOf(const ServerCommand& other) { offerId = other.offerId; }  // which may have gone meanwhile
  std::int32_t OfferId() const { return offerId; }

  // --- what it is about, for the offers that are limited to some of that
  virtual std::vector<std::string> getTargetStrings() const { return {}; }     // purchases; "" for any
  virtual std::vector<std::int32_t> getTargetEntityIDs() const { return {}; }  // catalogue ids
  virtual std::int32_t getTargetIslandId() const { return -1; }

  ServerTime when;
  std::shared_ptr<WorldEntity> placed;  // what it has put into the world, for those who show that
  bool validated = false;
  bool executed = false;

  // How the player stood afterwards; recorded only while somebody looks for differences from the server.
  std::int32_t playerLevelAfter = 0;  // 0 when it was not
  std::int64_t playerXpAfter = 0;
  std::optional<RNG> rngAfter;

 protected:
  // Tells the player's quests what happens, as one batch.
  void triggerEvent(PlayerState& player, const QuestEventBatch& events) const;

 private:
  std::int32_t offerId = -1;
};

// Something that only the server does, such as sending what the player wants to see.
class ServerRequestCommand : public ServerCommand {
 public:
  using ServerCommand::ServerCommand;
  ValidationCode checkValidity(PlayerState&) override { return ValidationCode::SUCCESS; }
  void internalProcess(PlayerState&, MetricsData&) override {}
};

// A command of the server, which the client only runs.
class ServerCommandResponse : public ServerCommand {
 public:
  using ServerCommand::ServerCommand;
  ValidationCode checkValidity(PlayerState&) override { return ValidationCode::IS_RESPONSE; }
};

// A command about one placed entity.
class ServerEntityCommand : public ServerCommand {
 public:
  using ServerCommand::ServerCommand;
  void kindKeys(JsonKeys& json) override;
  std::vector<std::int32_t> getTargetEntityIDs() const override;  // 0 when the player has no such entity

  std::int32_t instanceId = 0;
};

class ServerEntityCommandPair : public ServerEntityCommand {
 public:
  using ServerEntityCommand::ServerEntityCommand;
  void kindKeys(JsonKeys& json) override;

  std::int32_t ent1 = 0;
  std::int32_t ent2 = 0;
};

// A command about a spot on an island.
class ServerLocationCommand : public ServerCommand {
 public:
  using ServerCommand::ServerCommand;
  void kindKeys(JsonKeys& json) override;

  std::int32_t islandId = -1;
  std::int32_t gridId = 0;
  std::int32_t x = 0;
  std::int32_t y = 0;
};

// The name of a command in log lines, as a template argument.
template <std::size_t size>
struct CommandName {
  consteval CommandName(const char (&name)[size]) { std::copy_n(name, size, text); }
  char text[size];
};

// One kind of command, with its number on the wire and its name in log lines. It names its fields in the
// order in which it is made, and the keys of those that its kind lacks:
//
//   struct GameEntityFavorite : Command<1110, "entity_favorite", ServerEntityCommand> {
//     bool favorite = false;
//     auto fields() { return std::tie(instanceId, favorite); }
//     void ownKeys(JsonKeys& json) override { json.key("monster_favorite", favorite); }
//     ...
//   };
//   game.command<GameEntityFavorite>(monster.instanceId, true);
template <std::int32_t number, CommandName name, class Kind = ServerCommand>
struct Command : Kind {
  static constexpr std::int32_t commandCode = number;
  std::int32_t commandType() const override { return number; }
  std::string commandName() const override { return name.text; }
};

}  // namespace quav

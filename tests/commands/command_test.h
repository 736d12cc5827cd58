#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <initializer_list>
#include <map>
#include <optional>

#include "json/json_serializer.h"
#include "model/game/played_game.h"

namespace quav {

// A player as lines, so that what has changed can be told: "item 4" is how many coins there are, "monster 7
// name" how that one is called, "order 7" what it wants. A generator is one line, whose numbers don't matter.
class PlayerFacts {
 public:
  explicit PlayerFacts(const PlayerState& player) {
    walk("", player.toJson());
    for (const auto& [id, order] : player.orderMap) facts_[fmt::format("order {}", id)] = textOf(*order);
  }

  // "item 4: 250 -> 275; monster 7 name: "" -> "Pip"", in the order of the names. Empty when all is the same.
  // Of what comes or goes, its own line says enough: "monster 12: none -> on island 1".
  std::string changesTo(const PlayerFacts& after) const {
    std::map<std::string, std::pair<std::string, std::string>> changes;
    for (const auto& [name, value] : facts_) changes[name].first = value;
    for (const auto& [name, value] : after.facts_) changes[name].second = value;
    std::string text;
    for (const auto& [name, change] : changes) {
      if (change.first == change.second || isPartOfNews(name, after)) continue;
      if (!text.empty()) text += "; ";
      const bool isGenerator = name.ends_with("RNG") || name.ends_with("rng");
      text += isGenerator ? name + " drawn"
                          : fmt::format("{}: {} -> {}", name, orNone(change.first), orNone(change.second));
    }
    return text;
  }

 private:
  // Whether something of its own line stands above the name, and has just come or gone.
  bool isPartOfNews(const std::string& name, const PlayerFacts& after) const {
    const std::string whole = name.substr(0, name.find(' ', name.find(' ') + 1));
    return whole != name && facts_.contains(whole) != after.facts_.contains(whole);
  }

  // "3 of 50 for 5 of 3, 30 of 4"
  static std::string textOf(const Quest& order) {
    std::string text;
    const auto add = [&](const char* before, std::int64_t count, std::int64_t item) {
      text += fmt::format("{}{} of {}", before, count, item);
    };
    if (!order.data) return "unknown";
    for (const QuestGoal& goal : order.data->goals.goals)
      add(text.empty() ? "" : ", ", goal.count.count, goal.value);
    const std::size_t goals = text.size();
    for (const InventoryEntityPtr& reward : order.data->rewards)
      add(text.size() == goals ? " for " : ", ", reward->count, reward->getDatabaseID());
    return text;
  }

  static std::string_view orNone(const std::string& value) {
    return value.empty() ? "none" : std::string_view(value);
  }

  void walk(const std::string& name, const Value& value) {
    static const std::map<std::string, std::string> shortNames = {
        {"islands islands", "island"},     {"inventory inv_items contents", "item"},
        {"quests orders", "order"},        {"inventory escrow_items contents", "escrow"},
        {"quests active_quests", "quest"}, {"quests active_achievements", "achievement"},
        {"market market", "market"},       {"mail mail mail", "mail"},
        {"voterBox voterBox", "voterBox"}, {"spinners data", "board"}};
    if (const auto shortName = shortNames.find(name); shortName != shortNames.end()) {
      walk(shortName->second, value);
    } else if (name.ends_with("RNG") || name.ends_with("rng")) {
      facts_[name] = JsonObject(value).ToString();
    } else if (value.isTable() && value.table().contains("total")) {  // work in a structure's queue
      const auto number = [&](const char* key) { return value.table().find(key)->integer(); };
      facts_[name] = fmt::format("{} for {} s since {}", number("recipe"), number("total"), number("start"));
    } else if (value.isTable()) {
      for (const auto& [key, member] : value.table()) {
        // Every command leaves its time, which nobody cares for.
        const bool isInText = key == "questdata" && name.starts_with("order ");
        if (key != "last_batch" && !isInText) walk(name.empty() ? key : name + " " + key, member);
      }
    } else if (value.isList()) {
      walkList(name, value.list());
    } else if (!value.isNull()) {
      facts_[name] = value.isText()     ? '"' + value.text() + '"'
                     : value.isNumber() ? std::to_string(value.integer())
                     : value.boolean()  ? "true"
                                        : "false";
    }
  }

  // Entries go by their ids where they have some. Monsters and the like keep theirs wherever they are.
  void walkList(const std::string& name, const List& list) {
    if (name.ends_with("specialized")) {  // what a structure keeps beside its queue
      for (const Value& number : list)
        facts_[name] += (facts_[name].empty() ? "" : ", ") + std::to_string(number.integer());
      return;
    }
    for (std::size_t i = 0; i < list.size(); ++i) {
      const Value& entry = list[i];
      const List* row = entry.isList() ? &entry.list() : nullptr;
      if (row && row->size() == 2) {
        const Value &id = (*row)[0], &held = (*row)[1];
        // To hold none of something is not to have it.
        if (held.isNumber() && held.integer() == 0) continue;
        walk(name + " " + (id.isText() ? id.text() : std::to_string(id.integer())), held);
      } else if (row && row->size() > 2) {  // a listing of the market
        const List rest(row->begin() + 1, row->end());
        facts_[fmt::format("{} {}", name, (*row)[0].integer())] = JsonSerializer::Encode(rest).value_or("");
      } else if (entry.isTable() && entry.table().contains("instance_id")) {
        const std::size_t kindAt = name.rfind(' ') + 1;  // "island 1 monsters"
        const std::string entity = fmt::format("{} {}", name.substr(kindAt, name.size() - kindAt - 1),
                                               entry.table().find("instance_id")->integer());
        facts_[entity] = "on " + name.substr(0, kindAt - 1);
        walk(entity, entry);
      } else {
        const std::string id = fmt::format("{} {}", name, idOf(entry).value_or(static_cast<std::int64_t>(i)));
        if (name == "quest" || name == "achievement") facts_[id] = "active";
        walk(id, entry);
      }
    }
  }

  static std::optional<std::int64_t> idOf(const Value& entry) {
    if (!entry.isTable()) return {};
    for (const char* id : {"monster", "quest_id", "id", "database_id"}) {
      const Value* found = entry.table().find(id);
      if (found && found->isNumber()) return found->integer();
    }
    const Value* definition = entry.table().find("questdata");  // of a quest that no catalogue has
    return definition ? idOf(*definition) : std::nullopt;
  }

  std::map<std::string, std::string> facts_;
};

// Why a command may not run; or, when it may, what is different afterwards, as PlayerFacts tells it.
struct Outcome {
  Outcome(ValidationCode refusal) : code(refusal) {}
  Outcome(std::string changes) : changes(std::move(changes)) {}
  Outcome(const char* changes) : changes(changes) {}

  ValidationCode code = ValidationCode::SUCCESS;
  std::string changes;
};

// What one command does to a player. One of the server is never the player's to give, and runs all the same.
struct CommandCase {
  const char* what;
  std::function<void()> given;  // changes a new player, or the versions; may be none
  std::function<std::shared_ptr<ServerCommand>()> command;
  Outcome outcome;
};

// Runs cases as the client and the server do. For each it also proves that asking changes nothing, that the
// command survives its journey as JSON, and that the server's player ends as the client's.
// The cases tell prices, times and levels, so they have a catalogue of their own: who balances the game
// changes none of them.
struct CommandTest : testing::Test, PlayedGame {
  CommandTest() : PlayedGame({}, "tests/commands/numbers") {}

  // Whom a new player has, by instance id. Pipfrond likes the tree.
  static constexpr std::int32_t breeder = 2, nursery = 3, farm = 4;
  static constexpr std::int32_t pipfrond = 7, bombu = 8, tree = 9, driftwood = 10, nobody = -1;

  // A command of the moment in which the case runs.
  template <class Kind, class... Fields>
  static std::function<std::shared_ptr<ServerCommand>()> command(Fields... fields) {
    return [=] { return game().command<Kind>(fields...); };
  }
  // From now on, what quests hear of an event shows as "quest -E log count", where E is the event's number.
  static void listen(QuestEventName event, std::int64_t value) {
    const auto definition = QuestStatic::Create();
    definition->databaseId = -static_cast<std::int32_t>(event);
    definition->goals = {
        event, QuestGoal::OperatorType::OpEqual, value, {QuestGoal::CounterType::Count, 1000}};
    player().activeQuests.push_back(Quest::Create(std::shared_ptr<const QuestStatic>(definition)));
  }
  // One more structure on the home island, by its instance id. It always draws the same.
  static std::int32_t build(std::int32_t kind, std::int32_t seed = 1) {
    const auto made =
        improvedCreateEntityInstanceFromStatic(player(), *catalogue().getItemByID(kind), 0, 1, 1);
    made->internalSetPosition(homeIsland, 1, 0, 0, false);
    player().addInstanceItem(made);
    queueOf(made->instanceId).useSeed(seed);
    return made->instanceId;
  }
  static CraftingQueue& queueOf(std::int32_t structure) {
    return entity<Structure>(structure)->craftingQueue;
  }
  // From now on, only what `listen` names.
  static void forgetQuests() {
    player().activeQuests.clear();
    player().activeAchievements.clear();
  }
  template <class Kind = WorldEntity>
  static std::shared_ptr<Kind> entity(std::int32_t instanceId) {
    return std::dynamic_pointer_cast<Kind>(player().findItemInstance(instanceId));
  }

  // For what no case can tell: the player is confirmed as it is, and the command runs on client and server.
  static void runOnBoth(const std::shared_ptr<ServerCommand>& command) {
    game().resetPlayerState(game().clientVersion, player().toJson());
    game().processGameCommand(*command);
    game().currentQueue->Add(command);
    send();
    confirm();
    EXPECT_EQ(difference(player().toJson().ToString(), game().expectedServerState().ToString()), "");
  }

  void run(std::initializer_list<CommandCase> cases) {
    const JsonObject start = player().toJson();
    const int clientVersion = game().clientVersion, staticDataVersion = game().staticDataVersion;
    const ManualClock now = clock;
    for (const CommandCase& one : cases) {
      SCOPED_TRACE(one.what);
      game().clientVersion = clientVersion;
      game().staticDataVersion = staticDataVersion;
      clock = now;
      game().setClock(clock);
      game().resetPlayerState(clientVersion, start);
      if (one.given) one.given();
      run(one);
    }
  }

 private:
  static void run(const CommandCase& one) {
    const PlayerFacts before(player());
    const auto command = one.command();
    // What the server answers is for nobody to ask for, and runs all the same.
    const bool isResponse = dynamic_cast<ServerCommandResponse*>(command.get());
    EXPECT_EQ(command->valid(player()), isResponse ? ValidationCode::IS_RESPONSE : one.outcome.code);
    if (one.outcome.code == ValidationCode::SUCCESS) command->reward(player()), command->cost(player());
    EXPECT_EQ(before.changesTo(PlayerFacts(player())), "") << "by asking";
    if (one.outcome.code != ValidationCode::SUCCESS) return;
    runOnBoth(command);
    EXPECT_EQ(before.changesTo(PlayerFacts(player())), one.outcome.changes);
  }
};

}  // namespace quav

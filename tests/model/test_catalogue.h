#pragma once

#include <memory>
#include <string_view>

#include "client/game_server_state.h"
#include "json/json_reader.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/game_static_state.h"

namespace quav {

inline JsonObject readJson(std::string_view text) { return JsonReader(std::string(text)).readObject(); }

// The game with an empty catalogue, for as long as this lives.
struct TestCatalogue {
  TestCatalogue() {
    GameServerState::Initialize();
    GameServerState::Instance().staticData = catalogue;
  }
  ~TestCatalogue() { GameServerState::Initialize(); }
  GameStaticState* operator->() const { return catalogue.get(); }

  template <class T = EntityStatic>
  T& add(std::int32_t id) const {
    auto entry = std::make_shared<T>();
    entry->databaseId = id;
    catalogue->addEntity(entry);
    return *entry;
  }

  std::shared_ptr<GameStaticState> catalogue = std::make_shared<GameStaticState>();
};

// Whatever every entry must have, to begin the JSON of one.
inline constexpr const char* entryKeys =
    R"({"database_id":7, "level":3, "cost":[[4, 100]], "inventory":true, )"
    R"("store":false, "market":true, "locked":false, "name":"N", )"
    R"("description":"D", "orders":false, "stackSize":0, "isSeparateTimer":false, )"
    R"("fixed_sell_price":false)";

}  // namespace quav

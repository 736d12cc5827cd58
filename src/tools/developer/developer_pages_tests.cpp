#include <fmt/chrono.h>

#include "base/log.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "client/server/command_sender.h"
#include "client/support/support_report.h"
#include "engine/assets/files.h"
#include "engine/assets/json_text.h"
#include "engine/engine.h"
#include "engine/platform/links.h"
#include "engine/platform/platform.h"
#include "engine/platform/storage.h"
#include "engine/platform/support.h"
#include "engine/scene/scene.h"
#include "json/json_array.h"
#include "localization/vyk_localization.h"
#include "menus/store/blade_menu_script.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/game/server_command_queue.h"
#include "services/support_desk.h"
#include "tools/developer/cheats.h"
#include "tools/developer/developer_pages.h"
#include "tools/developer/device_trials.h"
#include "ui/core/ui_manager.h"

// What is hard to bring about by playing: things that come from outside, or happen once in a while.

namespace quav {
namespace {

constexpr const char* testAddress = "tester@quav.example";

// As whoever tests at this moment, so that the support finds the very report.
std::string sendReport() {
  const std::string now =
      fmt::format("{:%Y-%m-%d %H:%M:%S}",
                  fmt::gmtime(static_cast<std::time_t>(Engine::current().clock().calendarMillis() / 1000)));
  CSRReport report;
  report.name = "Tester " + now;
  report.subject = "Testing " + now;
  report.message = "Testing";
  report.loginType = "Editor";
  report.os = "Windows";
  report.email = testAddress;
  SendCSRData(std::move(report));
  return "Sent: Testing " + now;
}

// Always the same one.
std::string sendZephrine() {
  CSRReport report;
  report.name = report.subject = "Zephrine";
  report.category = report.displayName = report.deviceModel = "Unknown";
  report.level = "0";
  report.loginType = "GC";
  report.userGameId = "TEST";
  report.email = testAddress;
  report.message = "This message";
  report.clientVersion = "12345";
  report.os = "PC";
  SendCSRData(std::move(report));
  return "Sent: Zephrine";
}

std::string countUnread() {
  Engine::current().platform().support().countUnread(
      nullptr, [](int count) { Log::info("The support has {} unread answers", count); });
  return "Their number is in the log";
}

Routine<> sendBatches(JsonArray batches) {
  for (const JsonObject& batch : batches.objects()) {
    CommandSender& sender = *GameServerState::Instance().sender;
    sender.overrideCommandQueue(std::make_shared<ServerCommandQueue>(batch));
    co_await until([] { return !GameServerState::Instance().sender->overrideCommandQueueBusy(); });
    co_await seconds(1);
  }
  Log::info("All {} recorded batches are sent", batches.size());
}

// Those of a player whose trouble is to be seen here, one after the other.
std::string startUserBatches() {
  if (GameServerState::disableServer) throw Error("batches go to a server, and there is none");
  const auto file = Engine::current().platform().storage().persistent() / "user_batches.json";
  Engine::current().routines().start(sendBatches(JsonArray(parseJson(readFile(file)))));
  return file.string();
}

std::string follow(const std::string& link) {
  Engine::current().platform().links().arrive("vyk://game/" + link);
  return link;
}

}  // namespace

std::vector<DeveloperRow> listTests(std::string_view filter) {
  std::vector<DeveloperRow> rows{
      {"Five test letters", [] { return giveLetters(5), std::string("They are in the mailbox"); }},
      {"Report to the support", sendReport},
      {"The same report every time", sendZephrine},
      {"Recorded batches of commands", startUserBatches},
      {"Ask for a rating", [] {
         UIManager::Instance()->QueueMenu("menu_rategame", UIManager::Instance()->frontPopupRoot.get());
         return std::string("menu_rategame");
       }}};
  for (const char* link :
       {"purchase?id=com.vellumfen.quav2.coins.2499", "store?id=com.vellumfen.quav2.coins.2499",
        "store?id=com.vellumfen.quav2.diamonds.2499", "store?id=monster", "island?islandid=2",
        "island?islandid=2&tab=monster", "island?islandid=2&tab=structure",
        "island?islandid=2&tab=decoration"}) {
    rows.push_back({std::string("Link: ") + link, [link] { return follow(link); }});
  }
  const auto addSwitch = [&rows](const char* name, bool (*get)(), void (*set)(bool)) {
    rows.push_back({name, [=] {
                      set(!get());
                      return fmt::format("{} {}", name, get() ? "is on" : "is off");
                    }});
  };
  addSwitch("serverEnabled", ServerSettings::serverEnabled, ServerSettings::setServerEnabled);
  addSwitch("fakeGameCenter", ServerSettings::fakeGameCenter, ServerSettings::setFakeGameCenter);
  rows.push_back({"Unread answers of the support", countUnread});
  rows.push_back({"Call the native library", [] {
                    Engine::current().scene().create("Native test").add<VykNativeTest>();
                    return std::string("Its answer is in the log");
                  }});
  if (filter.empty()) return rows;

  // What is typed says which one.
  rows.clear();
  if (const auto id = readNumber<std::int32_t>(filter, NumberStyle::integer)) {
    rows.push_back({fmt::format("Question {} and its answer", *id),
                    [id] { return showQuestion(*id), fmt::format("Question {}", *id); }});
  }
  try {
    const EntityStatic& entry = findThing(filter);
    const std::string name = VykLocalization::getString(entry.entityName);
    rows.push_back({"In the shop: " + name, [&entry, name] {
                      UIManager::Instance()->PopAll();
                      auto* shop = UIManager::Instance()->PushMenu<BladeMenuScript>("menu_blade");
                      if (shop) shop->FocusEntity(entry.getDatabaseID());
                      return name;
                    }});
  } catch (const NotFoundError&) {  // not a whole name yet
  }
  return rows;
}

}  // namespace quav

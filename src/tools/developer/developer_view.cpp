#include "tools/developer/developer_view.h"

#include "client/game_server_state.h"
#include "client/local/player_options.h"
#include "client/server/server_session.h"
#include "client/support/csr_log_monitor.h"
#include "engine/assets/assets.h"
#include "engine/assets/files.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/platform/platform.h"
#include "engine/platform/storage.h"
#include "engine/play/onlooker.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/ui_root.h"
#include "menus/hud/hud_script.h"
#include "tools/developer/graphic_toggle.h"
#include "tools/toolbox/s3_logging.h"
#include "ui/choosing/long_list.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

struct GamePage {
  std::string_view name;
  std::vector<DeveloperRow> (*list)(std::string_view filter);
};
constexpr GamePage gamePages[] = {
    {"offers", listOffers}, {"rifts", listRifts}, {"gifts", listCheats}, {"tests", listTests}};

}  // namespace

void DeveloperView::describe(TypeBuilder<DeveloperView>& type) {
  type.base<Component>();
  type.needs<&DeveloperView::list_, &DeveloperView::rate_, &DeveloperView::message_>();
  type.fields<&DeveloperView::page_>();
  type.operation("Close", &DeveloperView::close);
  type.operation("Show", &DeveloperView::show);
  type.operation("Search", &DeveloperView::search);
  type.operation("LetTimePass", &DeveloperView::letTimePass);
  type.operation("WriteTextures", &DeveloperView::writeTextures);
  type.operation("SendLog", &DeveloperView::sendLog);
  type.operation("LoadPreset", &DeveloperView::loadPreset);
}

void DeveloperView::toggle(Engine& engine) {
  if (const auto* open = engine.scene().first<DeveloperView>(Inactive::include))
    return open->object().destroy();
  if (const auto view = engine.assets().find<Template>("developer/view")) view->copy(engine.scene());
}

void DeveloperView::OnStarted() {
  constexpr float aboveAllMenus = 100;
  object().require<UiRoot>().camera().depth = aboveAllMenus;
  playerOptions().offersCheats = true;
  refresh();
}

void DeveloperView::OnFrame() {
  constexpr double updateInterval = 0.5;
  ++frames_;
  time_ += engine().unscaledDelta();
  if (time_ < updateInterval) return;
  rate_->setText(fmt::format("{:.0f} fps, {} objects", frames_ / time_, scene().objectCount()));
  frames_ = 0, time_ = 0;
}

void DeveloperView::tell(const std::string& text) { message_->setText(text); }

// --- what there is

void DeveloperView::show(std::string page) {
  page_ = std::move(page);
  refresh();
}

void DeveloperView::search(std::string filter) {
  filter_ = std::move(filter);
  for (const GamePage& page : gamePages) {
    if (page.name == page_) return list(page.list(filter_));
  }
  if (page_ == "sets") return list(sets());
  FieldContext context;
  Subject subject{};
  FieldTraits<Subject>::read(subject, page_, context);
  std::vector<DeveloperRow> rows;
  for (const Found& found : searchScene(scene(), subject, filter_, &object())) {
    rows.push_back(
        {fmt::format("{}  {}", found.users.size(), found.name), [this, found] { return inspect(found); }});
  }
  list(std::move(rows));
}

void DeveloperView::list(std::vector<DeveloperRow> rows) {
  rows_ = std::move(rows);
  tell(fmt::format("{} {}", rows_.size(), page_));
  list_->show(static_cast<int>(rows_.size()), [this](SceneObject& row, int index) {
    const DeveloperRow& shown = rows_[static_cast<std::size_t>(index)];
    row.getInChildren<Label>()->setText(shown.text);
    auto& clicked = row.require<Button>().clicked;
    clicked.unsubscribeAll(this);
    // What a click does may fill the list anew.
    if (shown.act) clicked.subscribe(this, [this, row = shown] { act(row); });
  });
}

void DeveloperView::act(const DeveloperRow& row) {
  try {
    tell(row.act());
  } catch (const Error& error) {
    tell(std::string("It did not work: ") + error.what());
  }
}

std::vector<DeveloperRow> DeveloperView::sets() {
  std::vector<DeveloperRow> rows;
  for (Toggler& set : object().require<GraphicToggle>().toggles) {
    rows.push_back({fmt::format("{}: {}", set.name, set.isOn ? "on" : "off"), [this, &set] {
                      set.isOn = !set.isOn;
                      set.set(engine());
                      refresh();
                      return set.name;
                    }});
  }
  return rows;
}

// Where something is used, and why it cannot be seen there.
std::string DeveloperView::inspect(const Found& found) {
  std::vector<DeveloperRow> rows{{"Back", [this] { return refresh(), page_; }}};
  if (found.users.size() > 1) {
    rows.push_back({"All of them on or off", [this, found] { return flip(found.users), inspect(found); }});
  }
  for (const Ref<SceneObject>& user : found.users) {
    if (!user) continue;
    const std::string hidden = Onlooker(engine()).look(*user).hidden;
    rows.push_back({pathOf(*user) + (hidden.empty() ? "" : "  " + hidden),
                    [this, found, user] { return flip({user}), inspect(found); }});
  }
  list(std::move(rows));
  return found.name;
}

// Those that the game itself has switched off stay so when others come back.
void DeveloperView::flip(const std::vector<Ref<SceneObject>>& objects) {
  bool isAnyOn = false;
  for (const Ref<SceneObject>& object : objects) {
    if (!object || !object->activeSelf()) continue;
    isAnyOn = true;
    object->setActive(false);
    switchedOff_.push_back(object);
  }
  if (isAnyOn) return;
  for (const Ref<SceneObject>& object : objects) {
    if (object && (std::erase(switchedOff_, object) > 0 || objects.size() == 1)) object->setActive(true);
  }
}

// --- what can be done

// What lies below must not take the finger that does it for its own.
void DeveloperView::close() {
  startRoutine([](DeveloperView& view) -> Routine<> {
    co_await nextFrame();
    view.object().destroy();
  }(*this));
}

void DeveloperView::letTimePass() {
  engine().passTime(millisPerHour);
  tell("An hour has passed");
}

void DeveloperView::writeTextures() {
  const auto& folder = engine().platform().storage().persistent();
  if (folder.empty()) return tell("This game keeps no files");
  const std::string lines = listTextures(scene());
  writeFile(folder / "loaded_textures.csv", std::as_bytes(std::span(lines)));
  tell((folder / "loaded_textures.csv").string());
}

void DeveloperView::sendLog() {
  const auto send = [](DeveloperView& view) -> Routine<> {
    const std::int64_t now = view.engine().clock().calendarMillis();
    try {
      const bool isSent =
          co_await S3Logging::PostObject(fmt::format("log_{}.json", now), CSRLogMonitor::toJson().ToString());
      view.tell(isSent ? "The log is sent" : "The log could not be sent");
    } catch (const Error& error) {
      view.tell(error.what());
    }
  };
  tell("Sending the log...");
  startRoutine(send(*this));
}

// Where the server has one of that name, the player becomes a copy of it.
void DeveloperView::loadPreset(std::string name) {
  if (GameServerState::disableServer) return tell("Presets are with the server, and there is none");
  const auto load = [](std::string name) -> Routine<> {
    const auto menus = UIManager::Instance();
    const Ref<HUDScript> hud = menus ? menus->hud : Ref<HUDScript>();
    if (hud) hud->ResetHud();
    GameServerState::Instance().session->LoadPreset(name);
    co_await until([] { return !GameServerState::Instance().session->isAsking(); });
    if (hud) hud->SyncXPAndCurrencies();  // the server may have refused
  };
  engine().routines().start(load(name));
  tell("Asked for " + name);
}

}  // namespace quav

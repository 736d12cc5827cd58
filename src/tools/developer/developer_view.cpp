#include "tools/developer/developer_view.h"

#include <fmt/chrono.h>

#include "base/text.h"
#include "client/game_server_state.h"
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
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/offer.h"
#include "tools/toolbox/s3_logging.h"
#include "ui/choosing/long_list.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

std::string timeText(const char* what, ServerTime time) {
  if (!time.isValid()) return "";
  return fmt::format("  {}: {:%Y-%m-%d %H:%M}", what,
                     fmt::gmtime(static_cast<std::time_t>(time.getLong() / 1000)));
}

}  // namespace

void DeveloperView::describe(TypeBuilder<DeveloperView>& type) {
  type.base<Component>();
  type.needs<&DeveloperView::list_, &DeveloperView::rate_, &DeveloperView::message_>();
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
  show(enumNames(Subject{}).front());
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
  if (page_ == "offers") return list(offers());
  FieldContext context;
  Subject subject{};
  FieldTraits<Subject>::read(subject, page_, context);
  std::vector<Row> rows;
  for (const Found& found : searchScene(scene(), subject, filter_, &object())) {
    rows.push_back(
        {fmt::format("{}  {}", found.users.size(), found.name), [this, found] { inspect(found); }});
  }
  list(std::move(rows));
}

void DeveloperView::list(std::vector<Row> rows) {
  rows_ = std::move(rows);
  tell(fmt::format("{} {}", rows_.size(), page_));
  list_->show(static_cast<int>(rows_.size()), [this](SceneObject& row, int index) {
    const Row& shown = rows_[static_cast<std::size_t>(index)];
    row.getInChildren<Label>()->setText(shown.text);
    auto& clicked = row.require<Button>().clicked;
    clicked.unsubscribeAll(this);
    // What a click does may fill the list anew.
    if (shown.clicked) clicked.subscribe(this, [call = shown.clicked] { call(); });
  });
}

// Where something is used, and why it cannot be seen there.
void DeveloperView::inspect(const Found& found) {
  std::vector<Row> rows{{"Back", [this] { refresh(); }}};
  if (found.users.size() > 1) {
    rows.push_back({"All of them on or off", [this, found] { flip(found.users), inspect(found); }});
  }
  for (const Ref<SceneObject>& user : found.users) {
    if (!user) continue;
    const std::string hidden = Onlooker(engine()).look(*user).hidden;
    rows.push_back({pathOf(*user) + (hidden.empty() ? "" : "  " + hidden),
                    [this, found, user] { flip({user}), inspect(found); }});
  }
  list(std::move(rows));
  tell(found.name);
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

std::vector<DeveloperView::Row> DeveloperView::offers() const {
  std::vector<Row> rows;
  const GameServerState& game = GameServerState::Instance();
  if (!game.staticData || !game.activePlayer) return rows;
  for (const auto& [id, offer] : game.getStaticData()->offers) {
    if (toLower(offer->name()).find(toLower(filter_)) == std::string::npos) continue;
    const EventTimer window = offer->PersonalValidTime();
    rows.push_back({fmt::format("{} {}{}{}  Status: {}", id, offer->name(), timeText("Start", window.start),
                                timeText("End", window.end),
                                window.isActiveAt(game.getTime()) ? "[00FF00]Active" : "[FF0000]Inactive"),
                    {}});
  }
  return rows;
}

// --- what can be done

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
  if (UIManager::Exists()) UIManager::Instance()->hud->ResetHud();
  GameServerState::Instance().session->LoadPreset(name);
  tell("Asked for " + name);
}

}  // namespace quav

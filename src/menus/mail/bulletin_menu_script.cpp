#include "menus/mail/bulletin_menu_script.h"

#include <algorithm>

#include "client/local/local_data.h"
#include "commands/quests/progress.h"
#include "engine/engine.h"
#include "engine/platform/ads.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "engine/ui/toggle.h"
#include "menus/mail/bulletin_entry_script.h"
#include "model/rules/quests/quest_event_name.h"
#include "services/ads/ad_network_manager.h"
#include "services/ads/newsflash_manager.h"
#include "ui/actions/player_action.h"
#include "ui/core/hud_port.h"

namespace quav {
namespace {

LocalData& local() { return *GameServerState::Instance().local; }

bool hasUnread(const BulletinList& list) {
  return std::ranges::any_of(list.entryList(),
                             [&list](const NewsEntry& entry) { return !list.hasNewsBeenViewed(entry.id); });
}

}  // namespace

void BulletinMenuScript::describe(TypeBuilder<BulletinMenuScript>& type) {
  using Menu = BulletinMenuScript;
  type.base<MenuScript>();
  type.needs<&Menu::newsTab_, &Menu::socialTab_, &Menu::newsNotification_, &Menu::socialNotification_,
             &Menu::loadingSpinner_, &Menu::scrollView_, &Menu::grid_, &Menu::emptyLabel_,
             &Menu::listEntryTemplate_>();
}

void BulletinMenuScript::Init() {
  MenuScript::Init();
  ScaleToScreen();
  HudPort::current().Disable();
  emptyLabel_->object().setActive(false);
  ResetNotification();
  newsTab_->changed.subscribe(this, [this](bool) { populateList(); });
  startRoutine(fetchNews());
}

Routine<> BulletinMenuScript::fetchNews() {
  const auto news = NewsflashManager::Instance();
  if (!news->IsNewsLoaded()) news->LoadNewsflash();
  constexpr double patience = 8;
  const double latest = engine().time() + patience;
  co_await until([&] { return !news || !news->isLoading() || engine().time() > latest; });
  GameServerState::Instance().BulletinUpdated.subscribe(this, &BulletinMenuScript::populateList);
  populateList();
}

void BulletinMenuScript::populateList() {
  populateRoutine_.stop();
  populateRoutine_ =
      startRoutine(DisplayNewsList(newsTab_->value() ? local().bulletinNews : local().socialLinks));
}

Routine<> BulletinMenuScript::DisplayNewsList(BulletinList& list) {
  grid_->clear();
  emptyLabel_->object().setActive(list.entryList().empty());
  loadingSpinner_->setActive(true);
  WorkBudget budget;
  const std::vector<NewsEntry> entries = list.entryList();
  for (const NewsEntry& news : entries) {
    auto& entry = listEntryTemplate_->copy(scene(), &grid_->object()).require<BulletinEntryScript>();
    entry.Init(news, !list.hasNewsBeenViewed(news.id));
    entry.pressed.subscribe(this, [this, &list, &entry, news] {
      list.addSeenNewsId(news.id);
      entry.ResetNotification(false);
      ResetNotification();
      AdNetworkManager::ads().showNews(NewsflashManager::placementOf(list), news.nativeAd.id);
    });
    co_await budget;
  }
  loadingSpinner_->setActive(false);
  grid_->reposition();
  scrollView_->resetPosition();
  ResetNotification();
}

void BulletinMenuScript::ResetNotification() {
  newsNotification_->setActive(hasUnread(local().bulletinNews));
  socialNotification_->setActive(hasUnread(local().socialLinks));
}

void BulletinMenuScript::Pop() {
  MenuScript::Pop();
  HudPort::current().Enable();
  act<GameFreeQuestEvent>({.showsError = false}, QuestEventName::USE_BULLETIN_BOARD);
}

}  // namespace quav

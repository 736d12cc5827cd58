#include "services/ads/film_screen.h"

#include "engine/engine.h"
#include "engine/platform/ads.h"
#include "engine/ui/progress_bar.h"
#include "services/ads/ad_network_manager.h"
#include "ui/core/ui_manager.h"

namespace quav {

void FilmScreen::describe(TypeBuilder<FilmScreen>& type) {
  type.base<MenuScript>();
  type.needs<&FilmScreen::progress_>();
}

void FilmScreen::show(const AdReport& film) {
  const auto menus = UIManager::Instance();
  const double length = AdNetworkManager::ads().secondsOf(film.placement);
  auto* screen =
      menus && length > 0 ? menus->PushMenu<FilmScreen>("menu_film", menus->frontPopupRoot.get()) : nullptr;
  if (!screen) return;
  screen->Init();
  screen->begin_ = screen->engine().time();
  screen->seconds_ = length;
  screen->allowPop = false;
  AdNetworkManager::Instance()->onAdDidDismiss.subscribe(screen, [screen](const AdReport&) {
    screen->allowPop = true;
    screen->CloseMenu();
  });
}

void FilmScreen::OnFrame() { progress_->setValue(static_cast<float>((engine().time() - begin_) / seconds_)); }

}  // namespace quav

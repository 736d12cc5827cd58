#include "menus/social/portrait_select_menu.h"

#include <algorithm>
#include <vector>

#include "base/culture.h"
#include "base/merge_sort.h"
#include "client/game_server_state.h"
#include "commands/account/profile.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "menus/social/player_names.h"
#include "menus/social/player_portrait.h"
#include "menus/social/portrait_entry.h"
#include "model/catalogue/entities/portrait_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/player/friend.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "ui/actions/player_action.h"
#include "ui/core/hud_port.h"

namespace quav {
namespace {

std::string imageOf(const EntityStatic& portrait) { return "db:" + std::to_string(portrait.databaseId); }

std::string_view sortKey(const PortraitStatic& portrait) {
  const std::string_view name = portrait.name();
  const auto from = name.find('_');
  if (from == name.npos) return name;
  return name.substr(from + 1, name.find('_', from + 1) - from - 1);
}

}  // namespace

void PortraitSelectMenu::describe(TypeBuilder<PortraitSelectMenu>& type) {
  type.base<MenuScript>();
  type.fields<&PortraitSelectMenu::defaultPortrait_, &PortraitSelectMenu::facebookPortrait_>();
  type.needs<&PortraitSelectMenu::playerName_, &PortraitSelectMenu::playerPortrait_,
             &PortraitSelectMenu::scrollView_, &PortraitSelectMenu::grid_,
             &PortraitSelectMenu::portraitEntryTemplate_>();
  type.operation("Confirm", &PortraitSelectMenu::Confirm);
}

void PortraitSelectMenu::Init(const Friend& player) {
  ScaleToScreen();
  MenuScript::Init();
  playerName_->setText(playerName(player.displayName));
  HudPort::current().Disable();
  Populate();
}

void PortraitSelectMenu::Pop() {
  MenuScript::Pop();
  HudPort::current().Enable();
}

// --- which there are

int PortraitSelectMenu::PortraitSort(const PortraitStatic* a, const PortraitStatic* b) {
  const std::string_view first = sortKey(*a), second = sortKey(*b);
  const auto isMarked = [](std::string_view key) { return key.find_first_of("PSz") != key.npos; };
  if (isMarked(first) != isMarked(second)) return isMarked(first) ? 1 : -1;
  if (first.size() != second.size()) return first.size() < second.size() ? -1 : 1;
  return Culture::current().compare(first, second);
}

// A monster counts wherever it is.
bool PortraitSelectMenu::isPortraitUnlocked(const PortraitStatic& portrait) {
  const PlayerState& player = *GameServerState::Instance().activePlayer;
  const auto& needed = portrait.RequiredEntity;
  if (needed.Id() == EntityStatic::NULL_ITEM) return player.inventory.count(portrait.databaseId) > 0;
  return player.inventory.count(needed.Id()) > 0 || (needed && countEntities(player, *needed) > 0);
}

void PortraitSelectMenu::Populate() {
  const GameServerState& game = GameServerState::Instance();
  std::vector<const PortraitStatic*> portraits;
  for (const auto& portrait : game.getStaticData()->portraits.GetList()) {
    const std::int32_t id = portrait->databaseId;
    const bool isChoice = id != defaultPortrait_.Id() && id != facebookPortrait_.Id();
    if (isChoice && isPortraitUnlocked(*portrait)) portraits.push_back(&*portrait);
  }
  mergeSort(portraits, PortraitSort);
  if (const auto* everybodys = game.getStaticData()->portrait(defaultPortrait_.Id())) {
    portraits.insert(portraits.begin(), everybodys);
  }
  std::erase_if(portraits, [](const PortraitStatic* portrait) { return portrait->Image.isNull(); });

  const std::string& current = game.activePlayer->info.displayImage;
  PortraitEntry* initial = nullptr;
  for (const PortraitStatic* portrait : portraits) {
    auto& entry = portraitEntryTemplate_->copy(scene(), &grid_->object()).require<PortraitEntry>();
    entry.PortraitEntrySelected.subscribe(this, &PortraitSelectMenu::SelectEntry);
    if (!initial && (current.empty() || current == imageOf(*portrait))) {
      initial = &entry;
      entry.PortraitEntryLoaded.subscribe(this, [this](PortraitEntry& loaded) {
        if (!selectedEntry_) SelectEntry(loaded);  // the player may have been faster
      });
    } else {
      entry.Toggle(false);
    }
    entry.Init(*portrait);
  }
  grid_->reposition();
  scrollView_->resetPosition();
  if (!initial && !portraits.empty()) SelectEntry(grid_->children().front()->require<PortraitEntry>());
}

// --- the choice

void PortraitSelectMenu::SelectEntry(PortraitEntry& entry) {
  if (selectedEntry_.get() == &entry) return;
  selectedEntry_ = entry;
  for (PortraitEntry* one : grid_->object().allInChildren<PortraitEntry>()) one->Toggle(one == &entry);
  playerPortrait_->SetPortrait(entry.portraitStatic->databaseId);
}

void PortraitSelectMenu::Confirm() {
  if (selectedEntry_ && !isClosing()) {
    const PortraitStatic& chosen = *selectedEntry_->portraitStatic;
    if (act<ServerPlayerImage>({.showsError = false}, imageOf(chosen))) PortraitChanged(chosen);
  }
  CloseMenu();
}

}  // namespace quav

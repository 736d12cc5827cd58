#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/routine.h"
#include "model/rules/market/player_market.h"
#include "ui/core/menu_script.h"

namespace quav {

class ContextButtonStatic;
class FriendsList;
class Layout;
class MarketEntryUser;
class Template;

// A stall with all slots that one can ever have. At their own the player lists things, changes what is
// listed, collects what was paid and has more slots; at somebody else's they buy.
class MarketMenuUser final : public MenuScript {
 public:
  static void describe(TypeBuilder<MarketMenuUser>& type);

  void Init() override;

  // --- for the opener, after that
  void FetchMarket(const std::string& userId);
  // The same for who has come from the newspaper, and goes back there: shows where that is.
  void FetchMarket(const std::string& userId, const MarketListing& sought);
  std::vector<std::int32_t> soughtItems;  // for who has come from those who sell them instead

  void GoBack();  // by one step
  void CloseMenu() override;
  void AndroidBackPressed() override { GoBack(); }
  void VisitOwnersIsland();

 protected:
  void Pop() override;

 private:
  void showCurrencies(bool visible);
  Routine<> showOwn();
  Routine<> fetch(std::string userId);
  const PlayerMarket& stall() const;
  void populate();
  void addTile(std::int32_t slot);
  void focusOn(const MarketListing& listing);

  void use(MarketEntryUser& entry);
  Routine<> beginAt(Ref<MarketEntryUser> entry);
  void collect(MarketEntryUser& entry);
  Routine<> unlockSlot();
  void buy(MarketEntryUser& entry);

  // A listing that the player makes or changes takes the place of the slots until it is done.
  template <class Flow>
  Flow& beginFlow(const std::shared_ptr<Template>& flow);
  void endFlow();
  void clearFlow();
  void showList(bool visible);

  // Friends stand beside the stall, and show theirs in it.
  void showFriends();
  void closeFriends();
  void resizeFrame(bool contracted);

  std::shared_ptr<Template> entryTemplate_, sellItemProcess_, modifyListing_, friendsListTemplate_;
  std::shared_ptr<ContextButtonStatic> friendsContextButton_;  // of the context bar
  Ref<SceneObject> frame_, friendsListRoot_;
  Ref<FriendsList> friendsList_;  // while it is open
  Ref<Label> titleLabel_;
  Ref<SceneObject> list_, loadingSpinner_, unreachable_, own_;
  Ref<Layout> grid_;
  Ref<SceneObject> flowRoot_, back_, close_, visitIsland_;

  bool isOwn_ = false, liesOverOthers_ = false;
  std::shared_ptr<PlayerMarket> others_;  // as the server has sent it
  RoutineHandle fetching_, beginning_;
  std::optional<MarketListing> sought_;
  bool returnToPaper_ = false, showsFriend_ = false;
};

}  // namespace quav

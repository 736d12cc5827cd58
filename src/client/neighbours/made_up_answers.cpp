#include "client/neighbours/made_up_answers.h"

#include <algorithm>
#include <chrono>
#include <random>
#include <set>

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "client/neighbours/made_up_airships.h"
#include "client/neighbours/made_up_letters.h"
#include "client/neighbours/made_up_market.h"
#include "client/neighbours/made_up_purchases.h"
#include "client/neighbours/made_up_quests.h"
#include "client/neighbours/neighbours.h"
#include "commands/account/sessions.h"
#include "commands/friends/friends.h"
#include "commands/friends/leaderboards.h"
#include "commands/friends/visiting.h"
#include "commands/inventory/items.h"
#include "commands/mail/mail.h"
#include "commands/market/buying_at_the_market.h"
#include "commands/market/stall.h"
#include "commands/market/views.h"
#include "commands/orders/helping.h"
#include "commands/orders/ordering.h"
#include "commands/purchases/advertisements.h"
#include "commands/purchases/purchases.h"
#include "commands/quests/collecting.h"
#include "commands/quests/daily.h"
#include "commands/quests/progress.h"
#include "commands/star_chart/star_chart.h"
#include "model/catalogue/daily_quest_static_state.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/game/server_command_queue.h"
#include "model/player/entities/structure.h"
#include "model/player/friend.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/mail/gifts.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/market/news_paper.h"
#include "model/rules/market/player_market.h"
#include "model/rules/orders.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

std::chrono::year_month monthOf(ServerTime time) {
  using namespace std::chrono;
  const year_month_day date(floor<days>(sys_time<milliseconds>(milliseconds(time.getLong()))));
  return date.year() / date.month();
}

// Speaks for the server with one player.
class Server {
 public:
  explicit Server(const PlayerState& player) : player_(player) {}

  std::shared_ptr<ServerCommandQueue> said = std::make_shared<ServerCommandQueue>();
  // The mailbox comes first, so that what other answers put into it stays there.
  std::shared_ptr<ServerCommandQueue> all() {
    if (!mailbox_) return said;
    const auto all = std::make_shared<ServerCommandQueue>();
    all->Add(make<ResponseMailRefresh>(mailbox_));
    for (const auto& command : said->commands()) all->Add(command);
    return all;
  }

  template <class... Commands>
  void answerOneOf(const ServerCommand& command) {
    const auto answerIf = [&]<class Command>(const Command*) {
      if (command.commandType() == Command::commandCode) answer(static_cast<const Command&>(command));
    };
    (answerIf(static_cast<const Commands*>(nullptr)), ...);
  }

  void answer(const GameLogout&) { say<ResponseGameLogout>(); }

  // --- the market: the neighbours sell, and buy what the player advertises, or what they happen to pass
  // What has just been put there nobody has seen yet.
  void noteChange(const MarketSlotCommand& change) { changedSlots_.insert(change.slot); }
  // In each hour another quarter of the places.
  bool isPassed(std::int32_t slot) const {
    constexpr std::int64_t turns = 4;
    return (now().getLong() / millisPerHour + slot) % turns == turns - 1;
  }
  void answer(const GameMarketView& view) {
    if (const Neighbour* host = findNeighbour(view.user)) {
      const auto theirs = stallOf(*host, now());
      askForHelp(*host, *theirs, now());
      return say<ResponseMarketView>(theirs);
    }
    const auto shown = std::make_shared<PlayerMarket>(stall());
    shown->owner = MarketOwner{view.user, player_.info.displayName};
    for (const auto& [slot, listing] : shown->listings) {
      const bool isSeen = listing.advertise >= 0 || isPassed(slot);
      if (isSeen && !changedSlots_.contains(slot) && !shown->isSold(slot))
        shown->soldItems[slot] = {neighbours().front().name, slot, {}};
    }
    helpWithAirship(player_, *shown, now());
    say<ResponseMarketView>(shown);
  }
  void answer(const GameMarketPaper&) { say<ResponseMarketPaper>(makeNewsPaper(now())); }
  void answer(const GameMarketBuy& buy) {
    if (takeFromStall(buy, now())) say<ResponseMarketBuy>(buy.item, buy.count, buy.price);
  }
  void answer(const GameMarketBuy_v2& buy) {
    const bool isThere = takeFromStall(buy, now());
    say<ResponseMarketBuy_v2>(isThere ? buy.item : CoinsID(), isThere ? buy.count : buy.price, !isThere);
  }
  void answer(const GameMarketDelist& delist) {
    const auto listing = stall().listings.find(delist.slot);
    if (listing == stall().listings.end()) return;
    const auto fee = static_cast<std::int32_t>(GameMarketDelist::buybackCoinCost(listing->second));
    say<ResponseMarketDelist>(listing->second.itemId, listing->second.count, fee);
    stall().listings.erase(listing);
    const auto left = std::make_shared<PlayerMarket>(stall());
    left->owner = MarketOwner{player_.info.userId, player_.info.displayName};
    say<ResponseMarketView>(left);
  }

  // --- mail; all answers see what the ones before have changed
  // A gift that has left the catalogue can never be taken, and would keep its letter for good.
  void answer(const GameMailRefresh&) {
    for (const auto& [id, mail] : player_.mailbox->mail()) {
      if (hasGifts(mail) || !mailbox().containsMailWithID(id)) continue;
      for (auto& [key, gift] : mailbox()[id].entities) gift.collect(gift.uncollected());
    }
    mailbox();
  }
  void answer(const GameMailDelete& gone) { mailbox().removeMail(gone.mailId); }
  void answer(const GameMailView& seen) {
    for (const auto& [id, mail] : player_.mailbox->mail()) {
      const bool isSeen = ("," + seen.viewedMail).find("," + id + ",") != std::string::npos;
      if (isSeen && mailbox().containsMailWithID(id)) mailbox()[id].viewed = true;
    }
  }

  // --- purchases and advertisements
  void answer(const GameVerifyPurchase& purchase) { said->Add(answerToReceipt(purchase, player_)); }
  void answer(const GameCheckForRewards&) { say<ResponseInventoryAdd>(AdCoinID(), 1); }

  // --- friends. Who has none keeps company with themselves
  void answer(const GameGetFriends&) {
    std::vector<std::shared_ptr<Friend>> friends;
    for (const auto& [userId, one] : player_.friendMap) friends.push_back(one);
    friends.insert(friends.end(), newFriends_.begin(), newFriends_.end());
    if (friends.empty()) friends.push_back(Friend::makeFake(player_));
    say<ResponseGetFriends>(friends);
  }
  void answer(const GameAddFriend& wish) {
    const auto found = std::ranges::find(neighbours(), wish.friendCode, &Neighbour::friendCode);
    if (found != neighbours().end()) newFriends_.push_back(friendOf(*found));
    say<ResponseAddFriend>(found == neighbours().end() ? nullptr : newFriends_.back());
  }
  void answer(const GameAddFacebookFriends&) {
    say<ResponseAddFacebookFriends>(std::vector<std::shared_ptr<Friend>>());
  }
  // Without a name it is somebody else each time.
  void answer(const GameVisitFriend& visit) {
    static std::size_t surprises = 0;
    const Neighbour* host = visit.friendUserId.empty() ? &neighbours()[++surprises % neighbours().size()]
                                                       : findNeighbour(visit.friendUserId);
    const std::int32_t islandId = visit.islandId == 0 ? coreIslandId() : std::abs(visit.islandId);
    const auto home = host ? homeOf(*host) : nullptr;
    if (!home || !home->hasIsland(islandId)) {
      return say<ResponseVisitFriend>(nullptr, islandId, ResponseVisitFriend::RESULT_NOT_AVAILABLE);
    }
    say<ResponseVisitFriend>(std::make_shared<PlayerState>(getClientVersion(), home->toVisitJson()), islandId,
                             ResponseVisitFriend::RESULT_SUCCESS);
  }
  // Who comes too late gets it back.
  void answer(const GameOrderHelpFriend& help) {
    say<ResponseOrderHelpFriend>(help.item, help.count, takeHelp(help, now()) ? help.price : 0);
  }
  void answer(const GameLeaderboardView&) {
    const auto boards = make<ResponseLeaderboardView_v2>();
    const PlayerStateStatic& roles = tuning();
    boards->shipping = boardOf("shipping", &PlayerInfo::airshipShippingTickets, roles.airshipShippingTicket);
    boards->monthlyShipping =
        boardOf("monthly_shipping", &PlayerInfo::monthlyShippingTickets, roles.airshipShippingTicketMonthly);
    boards->assist = boardOf("assist", &PlayerInfo::airshipAssistTickets, roles.airshipAssistTicket);
    boards->monthlyAssist =
        boardOf("monthly_assist", &PlayerInfo::monthlyAssistTickets, roles.airshipAssistTicketMonthly);
    said->Add(boards);
  }
  void answer(const GameIslandLeaderboardView& view) {
    const auto answer = make<ResponseIslandLeaderboardView>();
    answer->leaderboard = islandBoard(view.islandId);
    said->Add(answer);
  }
  void answer(const GameIslandVote&) {
    say<ResponseResetVoteBox>(ServerTime(now().startOfWeek().getLong() + millisPerWeek));
  }

  // --- quests and boards
  void answer(const GameQuestCollect& reached) { hasReachedDailyGoal_ |= reached.instanceId < 0; }
  void answer(const GameRequestQuests&) {
    // What takes the place of one that was reached leaves time for other things.
    const std::int64_t pause = hasReachedDailyGoal_ ? millisPerHour / millisPerSecond : 0;
    const std::int32_t missing = missingDailyGoals();
    if (missing > 0) say<ResponseRequestQuests>(newDailyGoals(missing, pause));
  }
  void answer(const GameReplaceDailyQuest&) {
    const auto quests = newDailyGoals(std::min(missingDailyGoals(), 1));
    if (!quests.empty()) say<ResponseReplaceDailyQuest>(quests.front());
  }
  void answer(const GameBonusNewBoard& wish) {
    const auto* definition =
        wish.databaseId != 0 ? findDefinition<SpinnerBoardStatic>(wish.databaseId) : nextBoard();
    if (!definition) return;
    const auto board =
        std::make_shared<SpinnerBoardProgress>(RNG::create(RNG::createSeed()), definition->getDatabaseID());
    const EventTimer* window = definition->getBoardTimer(now());
    if (window && window->end.isValid()) {
      board->boardExpiry = window->end;
    } else {
      board->boardExpiry = now();
      board->boardExpiry.addDays(daysOfBoard);
    }
    say<ResponseBonusNewBoard>(board);
  }

  // --- what nobody asked for
  // What the player has done in its time stays until it is collected. From afar it would come back to who has
  // collected it meanwhile.
  void keepDoneGoals() {
    const bool isFromAfar = !GameServerState::disableServer || !GameServerState::isForFrontEnd;
    if (isFromAfar) return;
    std::vector<QuestPtr> kept;
    for (const QuestPtr& quest : player_.activeQuests) {
      if (!quest->isGenerated() || !quest->IsDone() || !quest->timer.end.isValid()) continue;
      kept.push_back(std::make_shared<Quest>(*quest));
      kept.back()->timer.end = {};
    }
    if (!kept.empty()) say<ResponseRequestQuests>(kept);
  }
  // What is fully grown can never do what a goal still waits for, nor what has all been cleared away.
  void reachGoalsInVain() {
    std::vector<std::int32_t> reached;
    for (const QuestPtr& quest : player_.activeQuests) {
      if (quest->data && isInVain(quest->data->goals, quest->log.value_or(QuestLog())))
        reached.push_back(quest->getDatabaseID());
    }
    if (!reached.empty()) say<ResponseQuestComplete>(reached);
  }
  void sendStarterPack() {
    if (const auto tokens = offerStarterPack(player_)) said->Add(tokens);
  }
  void sendLetter() {
    const auto letter = makeNextLetter(player_, now());
    if (!letter) return;
    // There is one each day, so a month begins with a letter.
    if (monthOf(player_.mailbox->lastCheckedAutoCollect) != monthOf(now())) beginMonth();
    mailbox().addMail(*letter);
    mailbox().lastCheckedAutoCollect = ServerTime(letter->startTime);
  }
  // The board of this month begins with nothing; that of all time goes on.
  void beginMonth() {
    for (const EntityStaticDbRef& ticket :
         {tuning().airshipShippingTicketMonthly, tuning().airshipAssistTicketMonthly}) {
      const std::int64_t held = ticket ? player_.inventory.count(ticket.Id()) : 0;
      if (held > 0) say<ResponseInventoryAdd>(ticket.Id(), cut32(-held));
    }
  }
  // There is always another film to be watched.
  void sendAdCoin() {
    if (player_.inventory.count(AdCoinID()) < 1) say<ResponseInventoryAdd>(AdCoinID(), 1);
  }
  void sendAirshipOrder() {
    for (const WorldEntityPtr& entity : player_.getIslandItems(coreIslandId())) {
      const auto airship = std::dynamic_pointer_cast<Structure>(entity);
      if (!airship || !isBoat(*airship) || getOrder(player_, airship->instanceId)) continue;
      const std::vector<std::int32_t>& phase = airship->craftingQueue.specializedData;
      if (!phase.empty() && phase[0] == airshipAway) {
        const auto made = make<ResponseOrderCreation>();
        // It waits until the airship's level is reached, and is to be worth that.
        const std::int32_t level = std::max(player_.info.level, airship->staticData->level);
        made->quests = makeAirshipOrder(level, airship->instanceId, now(), dice_);
        said->Add(made);
      }
    }
  }

 private:
  static constexpr std::int32_t daysOfBoard = 14;  // unless the catalogue sets an end

  static ServerTime now() { return GameServerState::Instance().getTime(); }

  // Whether what is still to be done for a goal can never come: one part of it, or, where one would do, all.
  bool isInVain(const QuestGoal& goal, QuestLog log) const {
    if (log.result) return false;
    if (goal.isEvent()) return isOver(goal);
    std::size_t inVain = 0;
    for (std::size_t i = 0; i < goal.goals.size(); ++i) inVain += isInVain(goal.goals[i], log.get(i));
    const bool isChoice =
        goal.goalType == QuestGoal::GoalType::CompleteAny || goal.goalType == QuestGoal::GoalType::BooleanOR;
    return inVain > 0 && (!isChoice || inVain == goal.goals.size());
  }
  bool isOver(const QuestGoal& event) const {
    const bool isClearing = event.eventName == QuestEventName::OBSTACLE_REMOVE;
    // The growth of monsters, and of what grows by an order.
    const bool isGrowing = event.eventName == QuestEventName::STRUCTURE_STATIC ||
                           event.eventName == QuestEventName::MONSTER_STATIC;
    const EntityStatic* kind = isClearing || isGrowing ? event.countable() : nullptr;
    if (!kind) return false;
    const auto all = findEntities(player_, *kind, coreIslandId());
    if (isClearing) return all.empty();
    const auto* structure = dynamic_cast<const StructureStatic*>(kind);
    const std::int32_t highest = structure ? structure->maxLevel : tuning().maxMonsterLevel;
    return highest != 0 && !all.empty() &&
           std::ranges::all_of(all, [&](const auto& one) { return one->getLevel() >= highest; });
  }

  template <class Command, class... Fields>
  std::shared_ptr<Command> make(const Fields&... fields) {
    return GameServerState::Instance().command<Command>(fields...);
  }
  template <class Command, class... Fields>
  void say(const Fields&... fields) {
    said->Add(make<Command>(fields...));
  }

  Mailbox& mailbox() {
    if (!mailbox_) mailbox_ = std::make_shared<Mailbox>(*player_.mailbox);
    return *mailbox_;
  }

  // One too many would find a place only with a player who has collected another meanwhile.
  std::int32_t missingDailyGoals() const {
    const std::int32_t most = GameServerState::Instance().staticData->dailyStaticState->maxDailyQuests;
    const auto has = std::ranges::count_if(player_.activeQuests,
                                           [](const QuestPtr& quest) { return quest->isGenerated(); });
    return most - cut32(has) - newDailyGoals_;
  }
  std::vector<QuestPtr> newDailyGoals(std::int32_t count, std::int64_t pause = 0) {
    const auto quests = makeDailyQuests(player_, count, now(), dice_, pause);
    newDailyGoals_ += cut32(std::ssize(quests));
    return quests;
  }

  // What the player has earned are things in the vault.
  LeaderboardData boardOf(const std::string& name, std::int64_t PlayerInfo::* tickets,
                          const EntityStaticDbRef& ticket) const {
    LeaderboardData board(name, 100);
    for (const Neighbour& neighbour : neighbours()) {
      const auto profile = profileOf(neighbour);
      board.entries.push_back({neighbour.userId, "", cut32((*profile).*tickets), profile});
    }
    PlayerInfo own = player_.info;
    own.*tickets = ticket ? player_.inventory.count(ticket.Id()) : 0;
    rank(board, "", cut32(own.*tickets), own);
    return board;
  }

  // Takes the player in, who may be the last.
  static void rank(LeaderboardData& board, const std::string& meta, std::int32_t score,
                   const PlayerInfo& own) {
    board.entries.push_back({own.userId, meta, score, std::make_shared<PlayerInfo>(own)});
    std::ranges::stable_sort(board.entries, std::greater(), &LeaderboardData::Entry::score);
    const auto found = std::ranges::find(board.entries, own.userId, &LeaderboardData::Entry::userId);
    board.playerRank = cut32(found - board.entries.begin());
    board.playerScore = score;
  }

  // This week's, with what the player has said.
  LeaderboardData islandBoard(std::int32_t islandId) const {
    const std::string island = std::to_string(islandId);
    LeaderboardData board(fmt::format("islands_{}_{}", island, now().startOfWeek().getLong()), 100);
    for (const Neighbour& neighbour : neighbours()) {
      const bool isLiked = !player_.voterBox.canVote(neighbour.userId, islandId);
      board.entries.push_back({neighbour.userId, island, neighbour.likes + isLiked, profileOf(neighbour)});
    }
    rank(board, island, 0, player_.info);
    return board;
  }

  // The player's own, as the answers so far leave it.
  PlayerMarket& stall() {
    if (!stall_) stall_ = std::make_unique<PlayerMarket>(*player_.market);
    return *stall_;
  }

  // Those that are open take turns, from the present one on.
  const SpinnerBoardStatic* nextBoard() const {
    const auto& all = GameServerState::Instance().getStaticData()->spinnerBoards.GetList();
    const auto isOpen = [](const auto& board) { return board->getBoardTimer(now()) != nullptr; };
    const auto present = std::ranges::find(all, player_.spinnerData.dailyBoardId,
                                           [](const auto& board) { return board->getDatabaseID(); });
    auto next = std::find_if(present == all.end() ? all.begin() : present + 1, all.end(), isOpen);
    if (next == all.end()) next = std::ranges::find_if(all, isOpen);
    return next == all.end() ? nullptr : &**next;
  }

  const PlayerState& player_;
  RNG dice_ = diceFor(player_, now());
  std::unique_ptr<PlayerMarket> stall_;
  std::set<std::int32_t> changedSlots_;
  bool hasReachedDailyGoal_ = false;
  std::int32_t newDailyGoals_ = 0;  // in the answers so far
  std::vector<std::shared_ptr<Friend>> newFriends_;
  std::shared_ptr<Mailbox> mailbox_;  // once something is to be said of it
};

}  // namespace

std::shared_ptr<ServerCommandQueue> answerTo(ServerCommandQueue& batch, const PlayerState& player) {
  Server server(player);
  const auto commands = batch.commands();
  for (const std::shared_ptr<ServerCommand>& command : commands) {
    if (!command) continue;
    if (const auto* change = dynamic_cast<const MarketSlotCommand*>(&command->inner()))
      server.noteChange(*change);
    server.answerOneOf<GameLogout, GameMarketView, GameMarketPaper, GameMarketBuy, GameMarketBuy_v2,
                       GameMarketDelist, GameMailRefresh, GameMailDelete, GameMailView, GameVerifyPurchase,
                       GameCheckForRewards, GameGetFriends, GameAddFriend, GameAddFacebookFriends,
                       GameVisitFriend, GameOrderHelpFriend, GameLeaderboardView, GameIslandLeaderboardView,
                       GameIslandVote, GameQuestCollect, GameRequestQuests, GameReplaceDailyQuest,
                       GameBonusNewBoard>(*command);
  }
  server.keepDoneGoals();
  server.reachGoalsInVain();
  server.sendStarterPack();
  server.sendLetter();
  server.sendAdCoin();
  server.sendAirshipOrder();
  return server.all();
}

}  // namespace quav

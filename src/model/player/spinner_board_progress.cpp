#include "model/player/spinner_board_progress.h"

#include "base/containers.h"
#include "base/numbers.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/recipes/loot_bag_static.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/game/game_server_state_base.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

constexpr int dice = 3;

}  // namespace

void SpinnerBoardProgress::jsonKeys(JsonKeys& json) {
  json.key("rng", spinnerRng);
  json.key("position", position);
  json.key("lastCollected", lastCollected);
  json.key("activeBoard", currentBoardId);
  json.keyUnless("expiry", boardExpiry, {});
}

const SpinnerBoardStatic* SpinnerBoardProgress::getStaticData() const {
  const GameStaticState* catalogue = GameServerStateBase::Instance().getStaticData();
  return catalogue ? catalogue->spinnerBoard(currentBoardId) : nullptr;
}

void SpinnerBoardProgress::advanceToken(std::int32_t spinValue) {
  position = wrappingAdd(position, spinValue);
  if (const SpinnerBoardStatic* board = getStaticData())
    position = std::min(position, board->boardLength - 1);
}

std::vector<LootBagItem> SpinnerBoardProgress::getSpinValue() { return spinValue(spinnerRng); }

std::vector<LootBagItem> SpinnerBoardProgress::peekSpinValue() const {
  RNG copy = spinnerRng;
  return spinValue(copy);
}

std::vector<LootBagItem> SpinnerBoardProgress::spinValue(RNG& rng) const {
  std::vector<LootBagItem> thrown;
  const SpinnerBoardStatic* board = getStaticData();
  if (!board || !board->rollValues) return thrown;
  const std::vector<LootBagItemStatic>& faces = board->rollValues->tableItems;
  const bool isSure =
      position == 0 && GameServerStateBase::Instance().getClientVersion() >= clientSince::sureFirstSpin;
  for (std::size_t i = 0; i < dice; ++i) {
    if (!isSure) {
      board->rollValues->appendItemList(rng, 1, thrown);
    } else if (!faces.empty()) {
      thrown.push_back(faces[i % faces.size()]);
    }
  }
  return thrown;
}

void SpinnerBoardProgress::resetProgress(ServerTime when) {
  if (boardExpiry.isValid() && boardExpiry.isAfter(when)) position = lastCollected = 0;
}

void SpinnerBoardProgressHeader::jsonKeys(JsonKeys& json) {
  json.key("freeSpin", lastDailySpin);
  json.key("days", consecutiveDays);
  json.keyUnless("dailyBoard", dailyBoardId, 0);
  std::vector<SpinnerBoardProgress> boards;
  for (const auto& [id, board] : spinnerBoardProgress) boards.push_back(*board);
  json.key("data", boards);
  if (json.writing()) return;
  for (SpinnerBoardProgress& board : boards) {
    const std::int32_t id = board.currentBoardId;
    addNew(spinnerBoardProgress, "boards", id, std::make_shared<SpinnerBoardProgress>(std::move(board)));
  }
}

}  // namespace quav

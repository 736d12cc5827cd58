#pragma once

#include "model/catalogue/entities/entity_static.h"
#include "model/player/entities/event_timer.h"

namespace quav {

class LootBagStatic;

struct PrizeLocation {
  std::int32_t location = 0;  // the step, counted from 1
  std::int32_t prizeId = 0;
  std::int32_t count = 0;

  void jsonKeys(JsonKeys& json) {
    json.key("location", location);
    json.key("prizeId", prizeId);
    json.key("count", count);
  }
};

// A board of the star chart: a track of steps with prizes, along which a player moves by dice.
class SpinnerBoardStatic : public EntityStatic {
 public:
  SpinnerBoardStatic() : EntityStatic(EntityType::SPINNERBOARD) {}
  static std::shared_ptr<SpinnerBoardStatic> Create(int dataFormat, const JsonObject& json) {
    return createFromJson<SpinnerBoardStatic>(dataFormat, json);
  }
  void jsonKeys(JsonKeys& json) override;
  static void describe(TypeBuilder<SpinnerBoardStatic>& type);

  InventoryEntityPtr locationPrize(std::int32_t slotId) const;  // slots count from 0; none without a prize

  // The board that everybody may play at that time: the window that is open, and the first board
  // that has one.
  const EventTimer* getBoardTimer(ServerTime when) const;
  static std::int32_t GetAssociatedFreeBoard(ServerTime when);  // its id, 0 for none

  std::int32_t boardLength = 0;
  std::vector<PrizeLocation> prizes;
  std::shared_ptr<LootBagStatic> rollValues;  // what the dice can show
  std::vector<EventTimer> activeTimes;

  TemplateRef InstanceTemplate;
};

}  // namespace quav

#include "commands/command_table.h"
#include "commands/purchases/advertisements.h"
#include "commands/purchases/coupons.h"
#include "commands/purchases/purchases.h"
#include "model/game/command_registry.h"

namespace quav {

void addPurchaseCommands(CommandRegistry& registry) {
  registry.add<GameAdSegmentData>();
  registry.add<GameCheckForRewards>();
  registry.add<GameCouponView>();
  registry.add<GameMakePurchase>();
  registry.add<GameVerifyPurchase>();
  registry.add<ResponseAdSegmentData>();
  registry.add<ResponseCouponAdd>();
  registry.add<ResponseCouponExpire>();
  registry.add<ResponseCouponView>();
  registry.add<ResponseVerifyPurchase>();
}

}  // namespace quav

#include "model/player/coupon_list.h"

#include "base/containers.h"
#include "model/catalogue/entities/time_stamp_static.h"
#include "model/catalogue/entities/token_static.h"
#include "model/catalogue/offer.h"

namespace quav {
namespace {

constexpr int currentDataFormat = 1;
constexpr const char* formerKey = "formerCoupons";  // only on the device

template <class T>
void add(std::map<std::int32_t, std::shared_ptr<T>>& table, std::shared_ptr<T> definition) {
  const std::int32_t id = definition->getDatabaseID();
  addNew(table, "coupons", id, std::move(definition));
}

template <class T>
void remove(std::map<std::int32_t, std::shared_ptr<T>>& table, std::int32_t id) {
  if (auto removed = table.extract(id)) keepForEver(std::move(removed.mapped()));
}

template <class T>
void readTable(std::map<std::int32_t, std::shared_ptr<T>>& table, int dataFormat, const JsonObject& json,
               const char* name) {
  if (!json.containsKey(name)) return;
  for (auto& one : fromJson<std::vector<std::shared_ptr<T>>>(json.get(name), dataFormat)) add(table, one);
}

template <class T>
JsonArrayBuilder writeTable(const std::map<std::int32_t, std::shared_ptr<T>>& table) {
  JsonArrayBuilder array;
  for (const auto& [id, definition] : table) array.add(recordBuilder(*definition));
  return array;
}

}  // namespace

CouponList::CouponList(int dataFormat, const JsonObject& json)
    : couponsVersionId(json.getInt("couponsVersionId")) {
  if (json.containsKey("dataFormat")) dataFormat = json.getInt("dataFormat");
  coupons = Offer::jsonArrayToDict(dataFormat, json.getJsonArray("coupons"));
  readTable(timeStamps, dataFormat, json, "timestamps");
  readTable(tokens, dataFormat, json, "tokens");
  std::map<std::int32_t, std::shared_ptr<Offer>> retired;
  readTable(retired, dataFormat, json, formerKey);
  for (const auto& [id, coupon] : retired) retire(coupon);
}

CouponList::~CouponList() {
  for (const auto& [id, coupon] : coupons) keepForEver(coupon);
  for (const auto& [id, timeStamp] : timeStamps) keepForEver(timeStamp);
  for (const auto& [id, token] : tokens) keepForEver(token);
}

JsonObject CouponList::toJson() const {
  JsonObjectBuilder json;
  json.add("dataFormat", currentDataFormat).add("couponsVersionId", couponsVersionId);
  json.add("coupons", Offer::dictToJsonArray(coupons));
  json.add("timestamps", writeTable(timeStamps)).add("tokens", writeTable(tokens));
  if (!former.empty()) json.add(formerKey, writeTable(former));
  return json.build();
}

void CouponList::setCoupons(std::int32_t newVersionId,
                            std::map<std::int32_t, std::shared_ptr<Offer>> newCoupons) {
  for (const auto& [id, coupon] : coupons) retire(coupon);
  coupons = std::move(newCoupons);
  couponsVersionId = newVersionId;
}
void CouponList::addCoupon(std::shared_ptr<Offer> coupon) { add(coupons, std::move(coupon)); }
void CouponList::addTimeStamp(std::shared_ptr<TimeStampStatic> timeStamp) {
  add(timeStamps, std::move(timeStamp));
}
void CouponList::addToken(std::shared_ptr<TokenStatic> token) { add(tokens, std::move(token)); }
void CouponList::removeCoupon(std::int32_t couponId) {
  if (const auto removed = coupons.extract(couponId)) retire(removed.mapped());
}
void CouponList::removeTimeStamp(std::int32_t timeStampId) { remove(timeStamps, timeStampId); }
void CouponList::removeToken(std::int32_t tokenId) { remove(tokens, tokenId); }

std::vector<const Offer*> CouponList::getValidToasts() const {
  std::vector<const Offer*> toasts;
  for (const auto& [id, coupon] : coupons) {
    if (coupon->canShowToast) toasts.push_back(coupon.get());
  }
  return toasts;
}

void CouponList::retire(const std::shared_ptr<Offer>& coupon) {
  keepForEver(coupon);
  former.insert_or_assign(coupon->databaseId, coupon);
}

const Offer* CouponList::findFormer(std::int32_t couponId) const {
  const auto found = former.find(couponId);
  return found == former.end() ? nullptr : found->second.get();
}

void CouponList::succeed(const CouponList& before) {
  former = before.former;
  for (const auto& [id, coupon] : before.coupons) retire(coupon);
}

}  // namespace quav

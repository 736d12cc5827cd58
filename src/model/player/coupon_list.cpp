#include "model/player/coupon_list.h"

#include "model/catalogue/offer.h"
#include "model/catalogue/time_stamp_static.h"
#include "model/catalogue/token_static.h"

namespace quav {
namespace {

constexpr std::int32_t writtenFormat = 1;

template <class T>
using Map = std::map<std::int32_t, std::shared_ptr<T>>;

template <class T>
void add(Map<T>& map, std::shared_ptr<T> definition) {
  const std::int32_t id = definition->getDatabaseID();
  if (!map.try_emplace(id, std::move(definition)).second) {
    throw ArgumentError(fmt::format("the player's coupons have an entry {} already", id));
  }
}

template <class T>
void remove(Map<T>& map, std::int32_t id) {
  if (auto removed = map.extract(id)) keepForEver(std::move(removed.mapped()));
}

template <class T>
void keepAll(const Map<T>& map) {
  for (const auto& [id, definition] : map) keepForEver(definition);
}

template <class T>
Map<T> readAll(int dataFormat, const JsonObject& json, const char* key) {
  Map<T> map;
  if (!json.containsKey(key)) return map;
  const JsonArray array = json.getJsonArray(key);
  for (std::int32_t i = 0, count = array.size(); i < count; ++i) {
    add(map, T::Create(dataFormat, array.getJsonObject(i)));
  }
  return map;
}

template <class T>
JsonArray writeAll(const Map<T>& map) {
  JsonArrayBuilder array;
  for (const auto& [id, definition] : map) array.add(definition->toJson());
  return array.build();
}

}  // namespace

CouponList::CouponList(int dataFormat, const JsonObject& json) {
  if (json.containsKey("dataFormat")) dataFormat = json.getInt("dataFormat");
  couponsVersionId = json.getInt("couponsVersionId");
  coupons = Offer::jsonArrayToDict(dataFormat, json.getJsonArray("coupons"));
  timeStamps = readAll<TimeStampStatic>(dataFormat, json, "timestamps");
  tokens = readAll<TokenStatic>(dataFormat, json, "tokens");
}

CouponList::~CouponList() {
  keepAll(coupons);
  keepAll(timeStamps);
  keepAll(tokens);
}

JsonObjectBuilder CouponList::toJson() const {
  return JsonObjectBuilder()
      .add("dataFormat", writtenFormat)
      .add("couponsVersionId", couponsVersionId)
      .add("coupons", Offer::dictToJsonArray(coupons))
      .add("timestamps", writeAll(timeStamps))
      .add("tokens", writeAll(tokens));
}

void CouponList::addCoupon(std::shared_ptr<Offer> coupon) { add(coupons, std::move(coupon)); }
void CouponList::addTimeStamp(std::shared_ptr<TimeStampStatic> timeStamp) {
  add(timeStamps, std::move(timeStamp));
}
void CouponList::addToken(std::shared_ptr<TokenStatic> token) { add(tokens, std::move(token)); }
void CouponList::removeCoupon(std::int32_t couponId) { remove(coupons, couponId); }
void CouponList::removeTimeStamp(std::int32_t timeStampId) { remove(timeStamps, timeStampId); }
void CouponList::removeToken(std::int32_t tokenId) { remove(tokens, tokenId); }

std::vector<std::shared_ptr<Offer>> CouponList::getValidToasts() const {
  std::vector<std::shared_ptr<Offer>> toasts;
  for (const auto& [id, coupon] : coupons) {
    if (coupon->canShowToast) toasts.push_back(coupon);
  }
  return toasts;
}

}  // namespace quav

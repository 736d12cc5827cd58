#include "engine/platform/store.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>

#include "base/clock.h"
#include "base/log.h"
#include "base/numbers.h"
#include "engine/platform/secure_store.h"
#include "json/json_serializer.h"

namespace quav {
namespace {

const std::string receiptsName = "store receipts", patienceName = "store patience";
constexpr std::int64_t millisPerDay = 86'400'000;

std::int64_t patienceFor(const Product& product) {
  return truncateTo<std::int64_t>(product.price * millisPerDay);
}

std::string payloadOf(const std::string& receipt) {
  const Value facts = JsonSerializer::Decode(receipt);
  const Value* payload = facts.table().find("payload");
  return payload ? payload->text() : "";
}

}  // namespace

Store::Store(ServiceDesk& desk, SecureStore& secrets, const Clock& clock)
    : desk_(desk), secrets_(secrets), clock_(clock) {
  const auto patience = secrets_.get(patienceName);
  std::from_chars(patience.text.data(), patience.text.data() + patience.text.size(), waitingSince_);
  const auto kept = secrets_.get(receiptsName);
  if (kept.state != SecureStore::State::found) return;
  try {
    const Value receipts = JsonSerializer::Decode(kept.text);
    for (const auto& [id, receipt] : receipts.table()) receipts_[id] = receipt.text();
  } catch (const Error&) {
    Log::error("The store's receipts cannot be read");
  }
}

void Store::open(std::vector<Product> products) {
  desk_.note("store.open");
  const auto [failure, delivery] = openings.take("");
  desk_.answer(
      [this, failure = failure, products = std::move(products)] {
        if (!failure.empty()) return onOpenFailed(failure);
        products_ = products;
        for (Product& product : products_) {
          if (product.storeId.empty()) product.storeId = product.id;
          if (product.title.empty()) product.title = product.id;
          const auto receipt = receipts_.find(product.id);
          if (receipt != receipts_.end()) product.receipt = receipt->second;
        }
        isOpen_ = true;
        if (waitingSince_ == 0) setWaitingSince(clock_.calendarMillis() - millisPerDay);
        onOpened();
        for (const Product& product : products_) {
          if (!product.receipt.empty()) tellBought(product, {});
        }
      },
      delivery);
}

const Product* Store::find(std::string_view id) const {
  const auto found = std::ranges::find(products_, id, &Product::id);
  return found == products_.end() ? nullptr : &*found;
}

void Store::buy(const std::string& id, const std::string& payload) {
  desk_.note("store.buy " + id);
  const Product* product = find(id);
  auto [outcome, delivery] = purchases.take({});
  if (!isOpen_) {
    outcome.failure = PurchaseFailure::unavailable;
  } else if (!product || !product->isAvailable) {
    outcome.failure = PurchaseFailure::productUnavailable;
  } else if (receipts_.contains(id)) {
    outcome.failure = PurchaseFailure::alreadyPending;
  } else if (millisToWait(*product) > 0) {
    outcome.failure = PurchaseFailure::declined;
  }
  Product asked = product ? *product : Product{.id = id, .storeId = id, .isAvailable = false};
  if (outcome.failure) {
    desk_.answer([this, asked, failure = *outcome.failure] { onFailed(asked, failure); }, delivery);
    return;
  }
  if (takesPatience) setWaitingSince(waitingSince_ + patienceFor(asked));
  asked.receipt = takeMoney(id, payload);
  if (!outcome.afterRestart) tellBought(asked, delivery);
}

void Store::deliver(const std::string& id, Delivery delivery) {
  const Product* product = find(id);
  Product bought = product ? *product : Product{.id = id, .storeId = id};
  bought.receipt = takeMoney(id, "");
  tellBought(bought, delivery);
}

void Store::confirm(const std::string& id) {
  desk_.note("store.confirm " + id);
  if (receipts_.erase(id) == 0) return;
  keepReceipts();
  for (Product& product : products_) {
    if (product.id == id) product.receipt.clear();
  }
}

// The receipt is kept before anybody hears of it, so that a crash cannot lose what was paid for.
std::string Store::takeMoney(const std::string& id, const std::string& payload) {
  Table receipt;
  receipt.add("transaction", fmt::format("{}-{}", clock_.calendarMillis(), ++sold_));
  receipt.add("product", id);
  receipt.add("payload", payload);
  const std::string text = JsonSerializer::Encode(receipt).value();
  receipts_[id] = text;
  keepReceipts();
  for (Product& product : products_) {
    if (product.id == id) product.receipt = text;
  }
  return text;
}

std::int64_t Store::millisToWait(const Product& product) const {
  if (!takesPatience) return 0;
  return std::max<std::int64_t>(0, waitingSince_ + patienceFor(product) - clock_.calendarMillis());
}

void Store::setWaitingSince(std::int64_t millis) {
  waitingSince_ = millis;
  secrets_.set(patienceName, std::to_string(millis));
}

void Store::tellBought(Product product, Delivery delivery) {
  product.payload = payloadOf(product.receipt);
  desk_.answer([this, product = std::move(product)] { onBought(product); }, delivery);
}

void Store::keepReceipts() {
  Table table;
  for (const auto& [id, receipt] : receipts_) table.add(id, receipt);
  secrets_.set(receiptsName, JsonSerializer::Encode(table).value());
}

}  // namespace quav

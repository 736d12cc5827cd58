#include "menus/purchases/receipt_book.h"

#include <algorithm>

#include "base/enum_names.h"
#include "base/log.h"
#include "client/game_server_state.h"
#include "commands/purchases/purchases.h"
#include "engine/assets/files.h"
#include "foundation/files/vfs.h"
#include "foundation/util/utils.h"
#include "json/json_builders.h"
#include "json/json_reader.h"
#include "model/rules/coupons.h"
#include "services/vyk_social.h"

namespace quav {
namespace {

constexpr const char* packName = "vykStoreBilling";
constexpr const char* fileName = "unverified_receipts";

// Whoever has a receipt can ask for what it paid for, so nobody else on the device may look into the folder.
void openPack() {
  const std::string folder = Utils::GetSavePath(packName, false, false);
  if (!folder.empty() && !makePrivateFolder(folder)) Log::error("{} cannot be closed to others", folder);
  VykSocial::setupFileSystem(packName);
}

template <class Command>
std::shared_ptr<Command> readCommand(const JsonObject& json) {
  const auto command =
      std::dynamic_pointer_cast<Command>(GameServerState::Instance().internalCreateCommand(json));
  if (!command) throw FormatError("another command");
  return command;
}

// The next change writes over the file, and somebody may have paid for what could not be read.
void keepDamaged() {
  const std::string file = VFS::CreateFilePath(packName, "", fileName);
  std::string place = file + ".damaged";
  while (VFS::Exists(place, false)) place += '+';
  if (const auto bytes = VFS::ReadFile(file)) VFS::WriteFile(place, *bytes);
}

}  // namespace

// What cannot be read is left out, and never told: the log is no place for a receipt.
ReceiptBook::ReceiptBook() {
  openPack();
  if (!VFS::Exists(VFS::CreateFilePath(packName, "", fileName), false)) return;
  bool isWhole = false;
  try {
    isWhole = load(JsonReader(VykSocial::LoadFile(packName, fileName)).readObject());
  } catch (const std::exception&) {
    Log::error("The file of the receipts is damaged");
  }
  try {
    if (!isWhole) {
      keepDamaged();
      save();
    }
  } catch (const std::exception&) {
    Log::error("The damaged file of the receipts cannot be kept");
  }
}

// --- reading

// Says whether all of it could be read. One receipt that cannot costs none of the others.
bool ReceiptBook::load(const JsonObject& json) {
  bool isWhole = true;
  const auto attempt = [&isWhole](const auto& read) {
    try {
      read();
    } catch (const std::exception&) {
      Log::error("A receipt is damaged");
      isWhole = false;
    }
  };
  attempt([&] {
    const JsonObject closed = json.containsKey("cc") ? json.getJsonObject("cc") : JsonObject(Table());
    for (const std::string& receipt : closed.keySet()) {
      attempt([&] {
        std::vector<Reason> reasons;
        const JsonArray names = closed.getJsonObject(receipt).getJsonArray("r");
        for (std::int32_t i = 0; i < names.size(); ++i) {
          reasons.push_back(Utils::GetEnumFromString<Reason>(names.getString(i).value_or("")));
        }
        closed_[receipt] = std::move(reasons);
      });
    }
  });
  if (json.containsKey("mp")) {
    attempt([&] { last_ = readCommand<GameMakePurchase>(json.getJsonObject("mp")); });
  }
  const bool isFormer = !json.containsKey("ac") && json.containsKey("rs");
  if (!isFormer && !json.containsKey("ac")) return isWhole;
  attempt([&] {
    for (const Value& entry : json.getJsonArray(isFormer ? "rs" : "ac").elements()) {
      attempt([&] {
        if (isFormer) return addFormer(JsonObject(entry).getJsonObject("obj"));
        const auto verify = readCommand<GameVerifyPurchase>(JsonObject(entry));
        if (!verify->receipt) throw FormatError("without a receipt");
        pending_.push_back(verify);
      });
    }
  });
  if (isFormer && isWhole) save();
  return isWhole;
}

// Once the receipts stood in records of their own.
void ReceiptBook::addFormer(const JsonObject& record) {
  std::shared_ptr<GameMakePurchase> purchase;
  if (record.containsKey("p_c")) {
    purchase = std::make_shared<GameMakePurchase>();
    purchase->fromJson(record.getJsonObject("p_c"));
  } else if (record.containsKey("p_id")) {
    purchase = std::make_shared<GameMakePurchase>();
    purchase->purchaseId = record.getString("p_id").value_or("");
    if (record.containsKey("o_id")) purchase->setOffer(getCoupon(record.getInt("o_id")));
  }
  const std::string receipt = record.containsKey("r") ? record.getString("r").value_or("") : "";
  if (!purchase || receipt.empty()) throw FormatError("without a receipt");
  pending_.push_back(std::make_shared<GameVerifyPurchase>(receipt, purchase, "android"));
}

// --- writing

void ReceiptBook::save() const {
  JsonArrayBuilder pending;
  for (const auto& verify : pending_) pending.add(verify->toJson());
  JsonObjectBuilder closed;
  for (const auto& [receipt, reasons] : closed_) {
    JsonArrayBuilder names;
    for (const Reason reason : reasons) names.add(nameOf(reason));
    closed.add(receipt, JsonObjectBuilder().add("r", names));
  }
  JsonObjectBuilder json;
  json.add("ac", pending);
  if (last_) json.add("mp", last_->toJson());
  json.add("cc", closed);
  VykSocial::SaveFile(packName, fileName, json.build().ToString());
}

// --- receipts

const GameVerifyPurchase* ReceiptBook::findPending(const std::string& receipt) const {
  const auto found = std::ranges::find(pending_, receipt, [](const auto& verify) { return verify->receipt; });
  return found == pending_.end() ? nullptr : found->get();
}

std::optional<ReceiptBook::Reason> ReceiptBook::ending(const std::string& receipt) const {
  if (receipt.empty()) return std::nullopt;  // stands for no purchase, and so for none that has ended
  const auto found = closed_.find(receipt);
  if (found == closed_.end() || found->second.empty()) return std::nullopt;
  return found->second.back();
}

void ReceiptBook::add(const std::string& receipt, const std::shared_ptr<GameMakePurchase>& purchase) {
  if (findPending(receipt)) return;
  pending_.push_back(std::make_shared<GameVerifyPurchase>(receipt, purchase, "android"));
  save();
}

void ReceiptBook::close(const std::string& receipt, Reason reason) {
  std::erase_if(pending_, [&](const auto& verify) { return verify->receipt == receipt; });
  closed_[receipt].push_back(reason);
  save();
}

void ReceiptBook::setLast(std::shared_ptr<GameMakePurchase> purchase) {
  last_ = std::move(purchase);
  save();
}

}  // namespace quav

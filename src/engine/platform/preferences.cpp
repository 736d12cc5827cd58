#include "engine/platform/preferences.h"

#include <span>

#include "base/log.h"
#include "engine/assets/files.h"
#include "json/json_serializer.h"

namespace quav {
namespace {

bool readsAs(const Value& value, const Value& wanted) {
  // Any number reads as a fraction, but only a whole one as a whole one.
  const auto isWhole = [](const Value& v) {
    return v.kind() == Value::Kind::int32 || v.kind() == Value::Kind::int64;
  };
  return wanted.isNumber() ? isWhole(value) || (value.isNumber() && !isWhole(wanted))
                           : value.kind() == wanted.kind();
}

}  // namespace

Preferences::Preferences(std::filesystem::path file) : file_(std::move(file)) {
  std::error_code failure;
  if (file_.empty() || !std::filesystem::exists(file_, failure)) return;
  try {
    settings_ = JsonSerializer::Decode(readFile(file_)).table();
  } catch (const Error& error) {
    Log::error("The preferences start anew: {}", error.what());
  }
}

Value Preferences::get(std::string_view name, const Value& fallback) const {
  const Value* found = settings_.find(name);
  return found && (fallback.isNull() || readsAs(*found, fallback)) ? *found : fallback;
}

void Preferences::set(std::string_view name, Value value) {
  settings_[name] = std::move(value);
  isChanged_ = true;
}

void Preferences::erase(std::string_view name) { isChanged_ |= settings_.erase(name); }

void Preferences::step() {
  if (framesToWait_ > 0)
    --framesToWait_;
  else
    save();
}

void Preferences::save() {
  if (!isChanged_ || file_.empty()) return;
  try {
    const auto text = JsonSerializer::Encode(settings_);
    if (!text) throw Error("they are nested too deeply");
    writeFile(file_, std::as_bytes(std::span(*text)));
    isChanged_ = false;
  } catch (const Error& error) {
    Log::error("The preferences are not kept yet: {}", error.what());
    framesToWait_ = 600;
  }
}

}  // namespace quav

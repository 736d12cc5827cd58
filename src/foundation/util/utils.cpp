#include "foundation/util/utils.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <algorithm>
#include <array>
#include <filesystem>
#include <random>

#include "base/error.h"
#include "base/format.h"
#include "base/numbers.h"
#include "base/text.h"
#include "engine/platform/platform.h"
#include "engine/platform/storage.h"
#include "foundation/singletons/per_engine.h"

namespace quav {
namespace {

struct Span {
  explicit Span(std::int64_t total)
      : days(total / 86400), hours(total / 3600 % 24), minutes(total / 60 % 60), seconds(total % 60) {}
  std::int64_t days, hours, minutes, seconds;  // all with the sign of the whole
};

std::string folderText(const std::filesystem::path& folder) {
  return folder.empty() ? "" : folder.string() + "/";
}

// Another row of numbers each time the program starts.
struct Random {
  std::minstd_rand numbers{std::random_device()()};
};

}  // namespace

std::int32_t Utils::RandomInt(std::int32_t min, std::int32_t max) {
  static auto& random = *new PerEngine<Random>;
  const float part = static_cast<float>(random->numbers() >> 7) / static_cast<float>(1 << 24);
  const float reach = static_cast<float>(std::int64_t{max} - min);
  return cut32(min + truncateTo<std::int64_t>(roundHalfEven(part * reach)));
}

std::string Utils::RandomFile(std::string_view base, std::int32_t min, std::int32_t max) {
  return fmt::format("{}{}", base, RandomInt(min, max));
}

std::string Utils::FormatTimeHours(std::int64_t seconds) {
  const Span time(seconds);
  return time.days < 1
             ? formatText("{0:00}:{1:00}:{2:00}", time.hours, time.minutes, time.seconds)
             : formatText("{0}d {1:00}:{2:00}:{3:00}", time.days, time.hours, time.minutes, time.seconds);
}
std::string Utils::FormatTimePXNFormat(std::int64_t seconds) {
  const Span time(seconds);
  return time.days < 1 ? formatText("{0}h {1}m {2}s", time.hours, time.minutes, time.seconds)
                       : formatText("{0}d {1}h {2}m", time.days, time.hours, time.minutes);
}

std::string Utils::ToBase64(std::span<const std::byte> bytes) {
  std::string text((bytes.size() + 2) / 3 * 4, '=');
  EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                  reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size()));
  return text;
}

std::vector<std::byte> Utils::ToBytesFromBase64(std::string_view coded) {
  std::string text(coded);
  std::erase_if(
      text, [](char letter) { return std::string_view(" \t\r\n").find(letter) != std::string_view::npos; });
  std::vector<std::byte> bytes(text.size() / 4 * 3);
  EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                  reinterpret_cast<const unsigned char*>(text.data()), static_cast<int>(text.size()));
  bytes.resize(bytes.size() - std::min<std::size_t>(bytes.size(), std::ranges::count(text, '=')));
  if (ToBase64(bytes) != text) throw FormatError("the text is not in Base64");  // OpenSSL overlooks mistakes
  return bytes;
}
std::string Utils::ToStringFromBase64(std::string_view text) { return decodeUtf8(ToBytesFromBase64(text)); }

Vec2 Utils::IntersectionWithRayFromCenter(const Rect& rect, Vec2 pointOnRay) {
  const Vec2 center = rect.center(), direction = pointOnRay - center;
  if (direction == Vec2(0)) return center;  // leads nowhere
  const float throughSide = rect.width / 2 / std::abs(direction.x),
              throughEnd = rect.height / 2 / std::abs(direction.y);
  if (throughSide < throughEnd)
    return {direction.x > 0 ? rect.right() : rect.x, center.y + direction.y * throughSide};
  return {center.x + direction.x * throughEnd, direction.y > 0 ? rect.top() : rect.y};
}

std::string_view Utils::StripExtension(std::string_view filename) {
  return filename.substr(0, filename.rfind('.'));
}

std::string Utils::GetResourceDir() {
  return Engine::exists() ? folderText(Engine::current().platform().storage().packaged()) : "";
}

std::string Utils::GetSavePath(std::string_view file, bool createDirs, bool legacy) {
  if (!Engine::exists()) return "";
  const Storage& storage = Engine::current().platform().storage();
  const std::string folder = folderText(legacy ? storage.persistent() : storage.saves());
  if (folder.empty()) return "";
  const std::string path = folder + std::string(file);
  std::error_code failure;
  if (createDirs) std::filesystem::create_directories(path.substr(0, path.rfind('/')), failure);
  if (failure) throw Error(path + " cannot be made: " + failure.message());
  return path;
}

}  // namespace quav

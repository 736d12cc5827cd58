#include "foundation/log/output.h"

#include "foundation/settings/settings_file.h"

namespace quav {
namespace {

TagSettings& current() {
  static auto* settings = new TagSettings;  // outlives whatever logs at the very end
  return *settings;
}

}  // namespace

void Output::LogException(std::string_view tag, const std::exception& exception, std::string_view text) {
  const std::string_view what = exception.what();
  const std::string_view lineBreak = text.empty() ? "" : "\n";
  write(LogKind::error, TagSettings::Exception, tag, "{}{}{}", fmt::make_format_args(text, lineBreak, what));
}

void Output::LoadTagSettings() {
  auto settings = readSettingsFile<TagSettings>("TaggedLogger_User");
  if (!settings) settings = readSettingsFile<TagSettings>("TaggedLogger_Default");
  SetSettings(std::move(settings).value_or(TagSettings()));
}

const TagSettings& Output::Settings() { return current(); }
void Output::SetSettings(TagSettings settings) { current() = std::move(settings); }

TagSettings::Level Output::levelOf(LogKind kind) {
  switch (kind) {
    case LogKind::warning:
      return TagSettings::Warning;
    case LogKind::error:
      return TagSettings::Error;
    case LogKind::assertion:
    case LogKind::exception:
      return TagSettings::Exception;
    case LogKind::log:
      break;
  }
  return TagSettings::Info;
}

void Output::write(LogKind kind, TagSettings::Level level, std::string_view tag, fmt::string_view format,
                   fmt::format_args args) {
  bool showLabel = true;
  if (!current().canLog(tag, level, showLabel)) return;
  std::string line;
  if (showLabel) line.append(tag.empty() ? DEFAULT_TAG : tag).append(": ");
  fmt::vformat_to(std::back_inserter(line), format, args);
  quav::Log::write(kind, std::move(line));
}

}  // namespace quav

#include "engine/assets/bundle_writer.h"

#include <fmt/format.h>
#include <zip.h>

#include <memory>

#include "base/error.h"
#include "engine/assets/json_text.h"

namespace quav {
namespace {

constexpr std::uint16_t noTime = 0, firstDay = 1 << 5 | 1;  // 1 January 1980

void addFile(zip_t* zip, const std::string& name, std::span<const std::byte> bytes) {
  zip_source_t* source = zip_source_buffer(zip, bytes.data(), bytes.size(), 0);
  const zip_int64_t index = source ? zip_file_add(zip, name.c_str(), source, ZIP_FL_ENC_UTF_8) : -1;
  if (index < 0) {
    zip_source_free(source);
    throw Error(fmt::format("{} cannot be added: {}", name, zip_strerror(zip)));
  }
  zip_file_set_dostime(zip, index, noTime, firstDay, 0);
  const bool isPacked = name.ends_with(".texture") || name.ends_with(".sound");
  if (isPacked) zip_set_file_compression(zip, index, ZIP_CM_STORE, 0);
}

}  // namespace

void BundleWriter::add(std::string path, std::string kind, std::vector<std::byte> bytes, Table settings,
                       const std::vector<Sprite>& sprites) {
  Table entry;
  std::string file = path + "." + kind;
  entry["path"] = std::move(path);
  entry["kind"] = std::move(kind);
  entry["file"] = file;
  if (!settings.empty()) entry["settings"] = std::move(settings);
  if (!sprites.empty()) {
    List parts;
    for (const Sprite& sprite : sprites) {
      Table part;
      part["path"] = sprite.path;
      part["settings"] = sprite.settings;
      parts.push_back(std::move(part));
    }
    entry["sprites"] = std::move(parts);
  }
  index_.push_back(std::move(entry));
  files_.push_back({std::move(file), std::move(bytes)});
}

std::vector<std::byte> BundleWriter::write() const {
  Table index;
  index["name"] = name_;
  if (!main_.empty()) index["main"] = main_;
  index["assets"] = index_;
  const std::string text = writeJson(std::move(index));
  const auto bytes = std::as_bytes(std::span(text));
  std::vector<File> files{{"index.json", {bytes.begin(), bytes.end()}}};
  files.insert(files.end(), files_.begin(), files_.end());
  return pack(files);
}

std::vector<std::byte> BundleWriter::pack(const std::vector<File>& files) {
  zip_error_t error;
  zip_error_init(&error);
  const std::unique_ptr<zip_source_t, decltype([](zip_source_t* source) { zip_source_free(source); })> target(
      zip_source_buffer_create(nullptr, 0, 0, &error));
  zip_t* zip = target ? zip_open_from_source(target.get(), ZIP_TRUNCATE, &error) : nullptr;
  if (!zip) throw Error(zip_error_strerror(&error));
  zip_source_keep(target.get());  // closing the file takes one hold away
  try {
    for (const File& file : files) addFile(zip, file.name, file.bytes);
    if (zip_close(zip) != 0) throw Error(zip_strerror(zip));
  } catch (...) {
    zip_discard(zip);
    throw;
  }

  zip_stat_t stat;
  if (zip_source_stat(target.get(), &stat) != 0 || zip_source_open(target.get()) != 0)
    throw Error("no zip file came");
  std::vector<std::byte> bytes(stat.size);
  const zip_int64_t read = zip_source_read(target.get(), bytes.data(), bytes.size());
  zip_source_close(target.get());
  if (read != static_cast<zip_int64_t>(bytes.size())) throw Error("the zip file is incomplete");
  return bytes;
}

}  // namespace quav

#include "engine/assets/archive.h"

#include "base/error.h"

namespace quav {
namespace {

constexpr std::uint64_t largestFile = 256 << 20;
// No deflated byte unpacks to more; a greater claim is a trap, and would only cost memory.
constexpr std::uint64_t largestRatio = 1032;

}  // namespace

Archive::Archive(std::vector<std::byte> bytes) : bytes_(std::move(bytes)), size_(bytes_.size()) {
  zip_error_t error;
  zip_error_init(&error);
  open(zip_source_buffer_create(bytes_.data(), bytes_.size(), 0, &error), error);
}

Archive::Archive(const std::filesystem::path& file) : size_(std::filesystem::file_size(file)) {
  zip_error_t error;
  zip_error_init(&error);
  constexpr int toItsEnd = -1;
  open(zip_source_file_create(file.c_str(), 0, toItsEnd, &error), error);
}

void Archive::open(zip_source_t* source, zip_error_t& error) {
  if (source) {
    zip_.reset(zip_open_from_source(source, ZIP_RDONLY, &error));
    if (!zip_) zip_source_free(source);
  }
  const std::string text = zip_ ? "" : zip_error_strerror(&error);
  zip_error_fini(&error);
  if (!zip_) throw FormatError(text);
}

std::vector<std::byte> Archive::read(const std::string& name) {
  const std::scoped_lock lock(mutex_);
  zip_stat_t stat;
  constexpr auto needed = ZIP_STAT_INDEX | ZIP_STAT_SIZE | ZIP_STAT_COMP_SIZE;
  if (zip_stat(zip_.get(), name.c_str(), 0, &stat) != 0 || (stat.valid & needed) != needed) {
    throw FormatError(name + " is not in the file");
  }
  if (stat.size > largestFile || stat.comp_size > size_ || stat.size > stat.comp_size * largestRatio) {
    throw FormatError(name + " claims an impossible size");
  }
  const std::unique_ptr<zip_file_t, decltype([](zip_file_t* file) { zip_fclose(file); })> file(
      zip_fopen_index(zip_.get(), stat.index, 0));
  std::vector<std::byte> content(stat.size);
  // The read past the end makes libzip compare the checksum.
  std::byte past;
  if (!file ||
      zip_fread(file.get(), content.data(), content.size()) != static_cast<zip_int64_t>(content.size()) ||
      zip_fread(file.get(), &past, 1) != 0) {
    throw FormatError(name + " is damaged");
  }
  return content;
}

std::size_t Archive::packedSize(const std::string& name) {
  const std::scoped_lock lock(mutex_);
  zip_stat_t stat;
  const bool isKnown = zip_stat(zip_.get(), name.c_str(), 0, &stat) == 0 && (stat.valid & ZIP_STAT_COMP_SIZE);
  return isKnown ? stat.comp_size : 0;
}

}  // namespace quav

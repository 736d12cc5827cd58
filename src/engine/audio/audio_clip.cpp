#include "engine/audio/audio_clip.h"

#include <sndfile.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <string_view>

#include "base/log.h"

namespace quav {
namespace {

constexpr std::size_t longestClip = 48000 * 60 * 15;  // small files can claim to hold days of silence

// Bytes in memory, as libsndfile reads a file.
struct Reader {
  std::span<const std::byte> bytes;
  sf_count_t position = 0;

  static sf_count_t size(void* self) {
    return static_cast<sf_count_t>(static_cast<Reader*>(self)->bytes.size());
  }
  static sf_count_t tell(void* self) { return static_cast<Reader*>(self)->position; }
  static sf_count_t seek(sf_count_t offset, int whence, void* self) {
    sf_count_t& position = static_cast<Reader*>(self)->position;
    const sf_count_t from = whence == SEEK_CUR ? position : whence == SEEK_END ? size(self) : 0;
    // Offsets come from the file's own header.
    if (offset < -from || offset > size(self) - from) return -1;
    return position = from + offset;
  }
  static sf_count_t read(void* to, sf_count_t count, void* self) {
    auto& [bytes, position] = *static_cast<Reader*>(self);
    count = std::clamp<sf_count_t>(count, 0, size(self) - position);
    if (count > 0) std::memcpy(to, bytes.data() + position, static_cast<std::size_t>(count));
    position += count;
    return count;
  }
};

// What is wrong with the bytes before anybody decodes them. libsndfile would guess at dozens of rare formats,
// which only gives broken bytes more ways in, and would play what is left of half a WAV file.
std::string faultOf(std::span<const std::byte> bytes) {
  constexpr std::size_t headerSize = 8;
  const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  if (text.starts_with("OggS") || text.starts_with("fLaC")) return "";
  if (!text.starts_with("RIFF") || text.size() < headerSize) return "neither WAV nor OGG nor FLAC";
  std::size_t claimed = 0;
  for (int i = 7; i >= 4; --i) claimed = claimed << 8 | std::to_integer<std::size_t>(bytes[i]);
  // Some writers count a filling byte that they never write.
  return claimed + headerSize > text.size() + 1 ? "cut short" : "";
}

// The samples, or what is wrong with the bytes.
std::string decode(std::span<const std::byte> bytes, ClipSamples& samples) {
  if (std::string fault = faultOf(bytes); !fault.empty()) return fault;
  SF_VIRTUAL_IO io{Reader::size, Reader::seek, Reader::read, nullptr, Reader::tell};
  Reader reader{bytes};
  SF_INFO info{};
  const std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> file(sf_open_virtual(&io, SFM_READ, &info, &reader),
                                                         sf_close);
  if (!file) return sf_strerror(nullptr);
  if (info.channels < 1 || info.channels > 2) return "more than two channels";
  if (info.samplerate < 1000 || info.samplerate > 384000) return "no usable sample rate";

  samples.rate = info.samplerate;
  const bool stereo = info.channels == 2;
  std::array<float, 8192> part;
  for (;;) {
    const sf_count_t count = sf_readf_float(file.get(), part.data(), part.size() / 2);
    if (count <= 0) break;
    if (samples.left.size() + count > longestClip) return "longer than 15 minutes";
    for (sf_count_t i = 0; i < count * info.channels; ++i) {
      // Files of floating-point samples may hold anything.
      const float sample = std::isfinite(part[i]) ? std::clamp(part[i], -4.0f, 4.0f) : 0;
      (stereo && i % 2 == 1 ? samples.right : samples.left).push_back(sample);
    }
  }
  if (sf_error(file.get()) != SF_ERR_NO_ERROR) return sf_strerror(file.get());
  if (samples.left.empty()) return "no samples";
  if (static_cast<sf_count_t>(samples.left.size()) != info.frames) return "cut short";
  return "";
}

}  // namespace

std::shared_ptr<AudioClip> readAudioClip(std::span<const std::byte> bytes, const std::string& name) {
  ClipSamples samples;
  if (const std::string fault = decode(bytes, samples); !fault.empty()) {
    Log::error("The sound {} cannot be read: {}", name, fault);
    return nullptr;
  }
  samples.left.shrink_to_fit();
  samples.right.shrink_to_fit();
  const auto clip = std::make_shared<AudioClip>(std::move(samples));
  clip->setName(name);
  return clip;
}

}  // namespace quav

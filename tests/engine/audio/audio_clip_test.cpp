/*
 * Writes short stereo sounds with libsndfile, reads them back with readAudioClip() and compares
 * rate, length and samples. The same bytes are then cut or damaged, to see that they are refused
 * with a log line or still give sane samples. One table of formats drives both tests.
 */
#include "engine/audio/audio_clip.h"

#include <sndfile.h>

#include <cmath>
#include <filesystem>
#include <fstream>

#include "base/log.h"
#include "engine/platform/temporary_folder.h"

namespace quav {
namespace {

// Counted for each channel, so a file holds 6000 floats.
constexpr int sampleCount = 3000;

// A small stereo file, written by libsndfile in that format.
std::vector<std::byte> soundFile(int format) {
  const TemporaryFolder folder;
  const std::string path = folder.path / "sound";
  SF_INFO info{};
  info.samplerate = 22050;
  info.channels = 2;
  info.format = format;
  SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
  std::vector<float> samples;
  for (int i = 0; i < sampleCount; ++i) {
    // A wave on the left and a constant on the right, so that swapped channels would show.
    samples.push_back(0.5f * std::sin(0.05f * static_cast<float>(i)));
    samples.push_back(0.25f);
  }
  sf_writef_float(file, samples.data(), sampleCount);
  // Closing finishes the file, so it must come before reading it back.
  sf_close(file);
  std::ifstream stream(path, std::ios::binary);
  const std::string text{std::istreambuf_iterator<char>(stream), {}};
  const auto bytes = std::as_bytes(std::span(text));
  return {bytes.begin(), bytes.end()};
}

// The tolerance follows the format: a 16-bit step is 1/32768, about 0.00003, floats come back
// exactly, and Vorbis is lossy.
const struct {
  const char* name;
  int format;
  float tolerance;
} formats[] = {
    {"16-bit WAV", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 1e-4f},
    {"float WAV", SF_FORMAT_WAV | SF_FORMAT_FLOAT, 0},
    {"FLAC", SF_FORMAT_FLAC | SF_FORMAT_PCM_16, 1e-4f},
    {"OGG", SF_FORMAT_OGG | SF_FORMAT_VORBIS, 0.05f},
};

TEST(AudioClipTest, ReadsEachFormat) {
  for (const auto& [name, format, tolerance] : formats) {
    const auto clip = readAudioClip(soundFile(format), name);
    ASSERT_TRUE(clip) << name;
    EXPECT_EQ(clip->sampleRate(), 22050);
    EXPECT_EQ(clip->channels(), 2);
    ASSERT_EQ(clip->sampleCount(), sampleCount) << name;
    // Sample 1000 of the wave is at 0.05 * 1000 = 50.
    EXPECT_NEAR(clip->samples()->left[1000], 0.5f * std::sin(50.0f), tolerance) << name;
    EXPECT_NEAR(clip->samples()->right[1000], 0.25f, tolerance) << name;
  }
}

TEST(AudioClipTest, RefusesBrokenBytesWithALine) {
  int lines = 0;
  Tracked listener;
  Log::onLog().subscribe(&listener, [&](const LogRecord&) { ++lines; });
  // Refused means null and exactly one line in the log, no more.
  const auto refused = [&](std::span<const std::byte> bytes) {
    const int before = lines;
    return !readAudioClip(bytes, "broken") && lines == before + 1;
  };
  EXPECT_TRUE(refused({}));
  // Begins with the letters of a WAV file, but nothing valid follows.
  const std::string text = "RIFF is no sound at all, whatever it says";
  EXPECT_TRUE(refused(std::as_bytes(std::span(text))));

  Log::setPrinted(false);
  for (const auto& [name, format, tolerance] : formats) {
    const std::vector<std::byte> whole = soundFile(format);
    EXPECT_TRUE(refused(std::span(whole).first(20))) << name;
    EXPECT_TRUE(refused(std::span(whole).first(whole.size() / 2))) << name << " cut in half";
    // Whatever a damaged byte makes of it, it is either refused or holds sane samples.
    for (std::size_t i = 0; i < whole.size(); i += i < 200 ? 1 : 211) {
      // Every one of the first 200 bytes is tried, then one in 211. The masks flip all bits, the
      // highest or the lowest.
      for (const auto damage : {std::byte{0xFF}, std::byte{0x80}, std::byte{0x01}}) {
        std::vector<std::byte> damaged = whole;
        damaged[i] ^= damage;
        const auto clip = readAudioClip(damaged, "damaged");
        if (!clip) continue;
        // A damaged length may not grow the clip beyond 300000 samples.
        EXPECT_LE(clip->sampleCount(), 100 * sampleCount);
        // This fails for NaN too, since no comparison with it is true.
        EXPECT_TRUE(std::ranges::all_of(clip->samples()->left, [](float s) { return std::abs(s) <= 4; }));
      }
    }
  }
  Log::setPrinted(true);
}

TEST(AudioClipTest, AReleasedClipIsEmpty) {
  const auto clip = readAudioClip(soundFile(formats[0].format), "released");
  // Taken before the release, which empties the clip but not samples that are held elsewhere.
  const auto heard = clip->samples();
  clip->release();
  EXPECT_EQ(clip->sampleCount(), 0);
  EXPECT_EQ(heard->left.size(), sampleCount) << "voices that sing it hold on to its samples";
}

}  // namespace
}  // namespace quav

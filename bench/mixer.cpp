#include "engine/audio/mixer.h"

#include <random>

#include "compare.h"

// Mixing 64 voices, against the bare multiply-add of the same samples into the same two channels.
namespace quav {
namespace {

constexpr int voiceCount = 64;
constexpr int length = 10 * Mixer::rate;
constexpr int blockSize = 512;  // what a sound card asks for

struct Choir {
  std::vector<std::shared_ptr<ClipSamples>> clips;
  std::vector<float> output = std::vector<float>(2 * blockSize);

  Choir() {
    std::minstd_rand random(1);
    std::uniform_real_distribution<float> noise(-0.1f, 0.1f);
    for (int i = 0; i < voiceCount; ++i) {
      clips.push_back(std::make_shared<ClipSamples>());
      clips.back()->rate = Mixer::rate;
      for (int j = 0; j < length; ++j) clips.back()->left.push_back(noise(random));
    }
  }

  void mixed(float pitch) {
    Mixer mixer;
    std::vector<VoiceState> voices(voiceCount);
    for (int i = 0; i < voiceCount; ++i) {
      voices[i].clip = clips[i];
      voices[i].pitch = pitch;
      voices[i].loop = true;
      voices[i].left = 0.5f;
      mixer.add(voices[i]);
    }
    for (int done = 0; done < length; done += blockSize) mixer.mix(output);
  }

  void added() {
    const float left = 0.5f, right = 1;
    for (int done = 0; done + blockSize <= length; done += blockSize) {
      std::ranges::fill(output, 0.0f);
      for (const auto& clip : clips) {
        const float* samples = &clip->left[done];
        for (int i = 0; i < blockSize; ++i) {
          output[2 * i] += samples[i] * left;
          output[2 * i + 1] += samples[i] * right;
        }
      }
    }
  }
};

}  // namespace
}  // namespace quav

int main() {
  quav::Choir choir;
  quav::compare("64 voices", 9, [&] { choir.mixed(1); }, [&] { choir.added(); });
  quav::compare("64 voices at other pitches", 9, [&] { choir.mixed(0.9f); }, [&] { choir.added(); });
}

#include "engine/audio/audio.h"

#include <SDL.h>
#include <sndfile.h>

#include <algorithm>

#include "base/error.h"
#include "base/log.h"
#include "engine/audio/audio_listener.h"
#include "engine/audio/audio_source.h"
#include "engine/audio/mixer.h"
#include "engine/engine.h"
#include "engine/scene/scene_object.h"

namespace quav {

// The sound card, which asks the mixer for samples from a thread of its own.
struct Audio::Device {
  explicit Device(Mixer& mixer) {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return;
    SDL_AudioSpec wanted{};
    wanted.freq = Mixer::rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 512;
    wanted.userdata = &mixer;
    wanted.callback = [](void* mixer, Uint8* bytes, int size) {
      static_cast<Mixer*>(mixer)->mix({reinterpret_cast<float*>(bytes), size / sizeof(float)});
    };
    id = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (id != 0) SDL_PauseAudioDevice(id, 0);
  }
  Device(const Device&) = delete;
  ~Device() {
    if (id != 0) SDL_CloseAudioDevice(id);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  SDL_AudioDeviceID id = 0;
};

Audio::Audio(Engine& engine) : mixer_(std::make_unique<Mixer>()) {
  if (engine.options().sound != EngineOptions::Sound::device) return;
  device_ = std::make_unique<Device>(*mixer_);
  if (device_->id != 0) return;
  Log::warning("There is no sound: {}", SDL_GetError());
  device_.reset();
}

Audio::~Audio() = default;

double Audio::time() const { return static_cast<double>(mixer_->clock()) / Mixer::rate; }
bool Audio::isPaused() const { return mixer_->isPaused(); }
void Audio::setPaused(bool paused) { mixer_->setPaused(paused); }

Voice Audio::play(const VoiceSettings& settings) {
  if (!settings.clip || settings.firstSample >= settings.clip->sampleCount()) return {};
  const auto state = std::make_shared<VoiceState>();
  state->clip = settings.clip->samples();
  state->startAt = Mixer::sampleAt(settings.startAt);
  state->position = static_cast<std::int64_t>(settings.firstSample) << 32;
  state->samplePosition = static_cast<std::int64_t>(settings.firstSample);
  Voice voice(state);
  voice.setGain(settings.gain);
  voice.setPitch(settings.pitch);
  voice.setLoop(settings.loop);
  voice.endAt(settings.endAt);
  voices_.push_back(state);
  mixer_->add(*state);
  return voice;
}

StereoGain Audio::gainAt(const Vec3& place, float minDistance, float maxDistance) const {
  if (listeners_.empty()) return {};
  const Transform& ear = listeners_.back()->object().transform();
  const Vec3 way = place - ear.worldPosition();
  const float distance = glm::length(way);
  if (!(distance > 0)) return {};
  const float loudness = minDistance / std::clamp(distance, minDistance, std::max(minDistance, maxDistance));
  // The far ear still hears something, as it does outside of headphones.
  const float side = 0.6f * glm::dot(way / distance, ear.right());
  return StereoGain{std::min(1.0f, 1 - side), std::min(1.0f, 1 + side)} * loudness;
}

void Audio::recordTo(const std::filesystem::path& file) {
  SF_INFO format{};
  format.samplerate = Mixer::rate;
  format.channels = 2;
  format.format = SF_FORMAT_WAV | SF_FORMAT_PCM_24;
  const std::shared_ptr<SNDFILE> wav(sf_open(file.c_str(), SFM_WRITE, &format), [](SNDFILE* opened) {
    if (opened) sf_close(opened);
  });
  if (!wav) throw Error("cannot write " + file.string() + ": " + sf_strerror(nullptr));
  sf_command(wav.get(), SFC_SET_CLIPPING, nullptr, SF_TRUE);
  record([wav, file](std::span<const float> samples) {
    const auto count = static_cast<sf_count_t>(samples.size());
    if (sf_write_float(wav.get(), samples.data(), count) != count)
      throw Error("cannot write " + file.string() + ": " + sf_strerror(wav.get()));
  });
}

void Audio::step(double delta) {
  for (AudioSource* source : sources_) source->update();
  std::erase_if(voices_, [](const auto& voice) {
    if (!voice->ended.load(std::memory_order_acquire)) return false;
    voice->clip.reset();  // a handle may be kept for long
    return true;
  });
  if (device_) return;

  // Worked out from the whole time, so that no rounding adds up.
  elapsed_ += std::max(0.0, delta);
  const std::int64_t due = Mixer::sampleAt(elapsed_);
  std::array<float, 2048> pairs;
  while (elapsedSamples_ < due) {
    const std::int64_t count = std::min<std::int64_t>(due - elapsedSamples_, pairs.size() / 2);
    const std::span mixed(pairs.data(), 2 * count);
    mixer_->mix(mixed);
    if (recorder_) recorder_(mixed);
    elapsedSamples_ += count;
  }
}

}  // namespace quav

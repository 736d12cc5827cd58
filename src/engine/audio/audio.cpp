#include "engine/audio/audio.h"

#include <SDL.h>
#include <pulse/error.h>
#include <pulse/simple.h>
#include <sndfile.h>

#include <algorithm>
#include <chrono>
#include <thread>
#include <utility>

#include "base/error.h"
#include "base/log.h"
#include "engine/audio/audio_listener.h"
#include "engine/audio/audio_source.h"
#include "engine/audio/mixer.h"
#include "engine/engine.h"
#include "engine/scene/scene_object.h"

namespace quav {
namespace {

bool isServerWithoutCard() {
  const pa_sample_spec samples{PA_SAMPLE_FLOAT32NE, Mixer::rate, 2};
  int error = PA_OK;
  pa_simple* stream =
      pa_simple_new(nullptr, "Quav", PA_STREAM_PLAYBACK, nullptr, "Quav", &samples, nullptr, nullptr, &error);
  if (stream) pa_simple_free(stream);
  return error == PA_ERR_NOENTITY;
}

}  // namespace

// The sound card, which asks the mixer for samples from a thread of its own.
struct Audio::Device {
  explicit Device(Mixer& mixer) {
    if (isServerWithoutCard()) {  // with which SDL would crash
      SDL_SetError("the sound server has nothing to play on");
      return;
    }
    // Not as one of SDL's subsystems: these are counted, and by the main thread alone.
    if (SDL_AudioInit(nullptr) != 0) return;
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
  }
  Device(const Device&) = delete;
  ~Device() {
    if (id != 0) SDL_CloseAudioDevice(id);
    SDL_AudioQuit();
  }

  // It asks for nothing before it plays, nor afterwards.
  void play(bool plays) { SDL_PauseAudioDevice(id, plays ? 0 : 1); }
  bool isGone() const { return SDL_GetAudioDeviceStatus(id) == SDL_AUDIO_STOPPED; }

  SDL_AudioDeviceID id = 0;
};

Audio::Audio(Engine& engine)
    : mixer_(std::make_unique<Mixer>()),
      wantsDevice_(engine.options().sound == EngineOptions::Sound::device) {
  if (wantsDevice_) lookForDevice(0);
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

// Headphones and sound servers come and go. A server that is not ready may take half a minute to say so: no
// frame waits for it, and they drive the clock meanwhile.
void Audio::lookForDevice(double delta) {
  if (coming_.valid()) {
    if (coming_.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    device_ = coming_.get();
    if (device_) {
      device_->play(true);
      untilLook_ = pause_ = 1;
    }
  }
  if (device_ && !device_->isGone()) return;
  untilLook_ -= delta;
  if (untilLook_ > 0) return;

  const bool isNews = pause_ == 1;
  untilLook_ = std::exchange(pause_, std::min(2 * pause_, 30.0));
  if (device_) device_->play(false);
  std::promise<std::unique_ptr<Device>> found;
  coming_ = found.get_future();
  std::thread([&mixer = *mixer_, isNews, found = std::move(found), gone = std::move(device_)]() mutable {
    gone.reset();
    auto device = std::make_unique<Device>(mixer);
    if (device->id == 0) {
      if (isNews) Log::warning("There is no sound: {}", SDL_GetError());
      device.reset();
    }
    SDL_TLSCleanup();  // as the thread ends
    found.set_value(std::move(device));
  }).detach();
}

void Audio::step(double delta) {
  if (wantsDevice_) lookForDevice(delta);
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

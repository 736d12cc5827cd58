#include "tools/content_builder/synthesiser.h"

#include <sndfile.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <memory>
#include <numbers>
#include <random>
#include <sstream>
#include <string>

#include "base/type.h"
#include "tools/content_builder/score.h"

namespace quav {
namespace {

constexpr int rate = 48000;  // that of the mixer, which then need not convert
constexpr double tau = 2 * std::numbers::pi;

// --- what a patch says; seconds, hertz and cents throughout

struct Vibrato {
  static void describe(TypeBuilder<Vibrato>& type) {
    type.fields<&Vibrato::cents, &Vibrato::rate, &Vibrato::delay>();
  }
  float cents = 0, rate = 5, delay = 0.3f;
};

// The mouth at one moment: a vowel, and how wide it opens.
struct Mouth {
  static void describe(TypeBuilder<Mouth>& type) { type.fields<&Mouth::at, &Mouth::vowel, &Mouth::open>(); }
  float at = 0;
  std::string vowel = "u";
  float open = 1;
};

// A flutter of the throat, from a croak (half the note's pitch) to a rolled r (some 25 hertz).
struct Purr {
  static void describe(TypeBuilder<Purr>& type) {
    type.fields<&Purr::depth, &Purr::ratio, &Purr::hertz, &Purr::seconds>();
  }
  float depth = 0;             // 1 closes it altogether each time
  float ratio = 0, hertz = 0;  // how fast: a part of the note's pitch, plus a fixed part
  float seconds = 0;           // until it has died away; 0 lasts as long as the note
};

// A throat: all harmonics of the note, shaped by the mouth.
struct Throat {
  static void describe(TypeBuilder<Throat>& type) {
    type.fields<&Throat::level, &Throat::tilt, &Throat::size, &Throat::spread, &Throat::odd, &Throat::purr,
                &Throat::mouth>();
  }
  float level = 0;
  float tilt = 9;    // decibels that each octave of harmonics is quieter than the one below
  float size = 1;    // of the singer: twice as large has a mouth that sounds an octave lower
  float spread = 0;  // cents between two throats that sing together
  float odd = 0;     // how far the even harmonics are missing, as in a closed pipe
  Purr purr;
  std::vector<Mouth> mouth;
};

// Something struck or plucked: one tone of a body that rings and dies away.
struct Partial {
  static void describe(TypeBuilder<Partial>& type) {
    type.fields<&Partial::ratio, &Partial::level, &Partial::seconds, &Partial::drop>();
  }
  float ratio = 1;  // of the note's own pitch
  float level = 1;
  float seconds = 0.5;  // until it is a thousandth as loud
  float drop = 0;       // cents that it starts too high
};

// Air: noise around one pitch.
struct Air {
  static void describe(TypeBuilder<Air>& type) {
    type.fields<&Air::level, &Air::ratio, &Air::hertz, &Air::width, &Air::seconds>();
  }
  float level = 0;
  float ratio = 0, hertz = 0;  // of the note's pitch, plus a fixed part
  float width = 0.5;           // relative to where it is
  float seconds = 0;           // until it has died away; 0 lasts as long as the note
};

struct Patch {
  static void describe(TypeBuilder<Patch>& type) {
    type.fields<&Patch::notes, &Patch::seconds, &Patch::loudness, &Patch::attack, &Patch::release,
                &Patch::fade, &Patch::scoop, &Patch::vibrato, &Patch::throat, &Patch::partials, &Patch::air,
                &Patch::room>();
  }
  std::string notes;
  float seconds = 1;     // of the longest note; a shorter one is cut softly
  float loudness = -20;  // decibels below full scale, as heard
  float attack = 0.02f, release = 0.1f;
  float fade = 0;   // decibels that a held note loses each second
  float scoop = 0;  // cents below the note where the voice starts
  Vibrato vibrato;
  Throat throat;
  std::vector<Partial> partials;
  std::vector<Air> air;
  float room = 0;  // how much of the place around is heard
};

std::vector<int> readNotes(const std::string& text) {
  std::vector<int> notes;
  std::istringstream names(text);
  for (std::string name; names >> name;) notes.push_back(noteNumber(name));
  return notes;
}

Patch readPatch(const Value& value) {
  Patch patch;
  FieldContext context;
  FieldTraits<Patch>::read(patch, value, context);
  if (patch.notes.empty()) throw ArgumentError("a voice without notes");
  if (!(patch.seconds > 0.01f && patch.seconds <= 10)) throw ArgumentError("a note lasts up to 10 seconds");
  return patch;
}

// --- sounds

using Samples = std::vector<double>;

double hertzOf(int note) { return 440 * std::exp2((note - 69) / 12.0); }
double factorOf(double decibels) { return std::pow(10, decibels / 20); }
// Down to a thousandth in so many seconds.
double dying(double time, double seconds) { return std::exp(-6.9 * time / seconds); }
double smooth(double x) { return x <= 0 ? 0 : x >= 1 ? 1 : x * x * (3 - 2 * x); }

class Noise {
 public:
  explicit Noise(unsigned seed) : random_(seed) {}
  double next() { return static_cast<double>(random_()) / std::minstd_rand::max() * 2 - 1; }

 private:
  std::minstd_rand random_;
};

// How well a mouth lets a pitch through, at its three strongest pitches.
struct Vowel {
  std::array<double, 3> hertz, level, width;
};

Vowel vowelNamed(const std::string& name) {
  if (name == "m") return {{250, 1100, 2300}, {1, 0.1, 0.04}, {90, 200, 300}};
  if (name == "u") return {{320, 850, 2250}, {1, 0.35, 0.08}, {80, 110, 220}};
  if (name == "o") return {{480, 880, 2500}, {1, 0.55, 0.13}, {90, 110, 220}};
  if (name == "a") return {{750, 1180, 2600}, {1, 0.6, 0.22}, {110, 130, 240}};
  if (name == "e") return {{450, 1850, 2600}, {1, 0.3, 0.2}, {90, 150, 240}};
  if (name == "i") return {{290, 2250, 3000}, {1, 0.25, 0.2}, {70, 150, 240}};
  throw NotFoundError("there is no vowel " + name);
}

double passes(const Vowel& vowel, double hertz) {
  double sum = 0.02;
  for (int i = 0; i < 3; ++i) {
    const double off = (hertz - vowel.hertz[i]) / vowel.width[i];
    sum += vowel.level[i] / std::sqrt(1 + off * off * off * off / 4 + off * off / 2);
  }
  return sum;
}

// One note of one voice.
class Singer {
 public:
  Singer(const Patch& patch, int note)
      : patch_(patch), hertz_(hertzOf(note)), noise_(static_cast<unsigned>(note) * 7919 + 17) {}

  Samples sing() {
    const double tail = patch_.room > 0 ? 0.5 : 0;
    out_.assign(static_cast<std::size_t>((patch_.seconds + tail) * rate), 0);
    if (patch_.throat.level > 0) {
      addThroat(0, 1);
      // Two that are equally loud would silence each other now and then.
      if (patch_.throat.spread != 0) addThroat(patch_.throat.spread, 0.4);
    }
    for (const Air& air : patch_.air) addAir(air);
    for (const Partial& partial : patch_.partials) addPartial(partial);
    shape();
    if (patch_.room > 0) addRoom();
    finish();
    return std::move(out_);
  }

 private:
  // Never more than there is room for, as it could be when rounded to a float.
  std::size_t dryLength() const { return static_cast<std::size_t>(double{patch_.seconds} * rate); }

  // The pitch as it wanders, relative to the note's.
  double bend(double time, double slow) const {
    const Vibrato& vibrato = patch_.vibrato;
    const double depth = smooth((time - vibrato.delay) / 0.4);
    const double cents = vibrato.cents * depth * std::sin(tau * vibrato.rate * time) -
                         patch_.scoop * std::exp(-time / 0.035) + 5 * slow;
    return std::exp2(cents / 1200);
  }

  void addThroat(double detune, double level) {
    const double base = hertz_ * std::exp2(detune / 1200);
    const int harmonics = std::clamp(static_cast<int>(9000 / base), 1, 60);
    constexpr int step = 128;  // samples between two looks at the mouth
    std::vector<double> now(harmonics), change(harmonics);
    const Purr& purr = patch_.throat.purr;
    double phase = noise_.next(), slow = 0, flutter = 0;
    strengths(0, base * bend(0, slow), now);
    for (std::size_t start = 0; start < dryLength(); start += step) {
      const double time = static_cast<double>(start) / rate;
      slow += 0.02 * (noise_.next() - slow);
      const double pitch = base * bend(time, 8 * slow);
      // The mouth keeps its shape while the pitch wanders, so that vibrato is heard in the colour too.
      strengths(time + static_cast<double>(step) / rate, pitch, change);
      for (int k = 0; k < harmonics; ++k) change[k] = (change[k] - now[k]) / step;
      const double advance = tau * pitch / rate;
      const double closing = purr.depth * (purr.seconds > 0 ? dying(time, purr.seconds) : 1) / 2;
      const std::size_t end = std::min(start + step, dryLength());
      for (std::size_t i = start; i < end; ++i) {
        phase += advance;
        // Each harmonic's sine follows from the two before it.
        const double twice = 2 * std::cos(phase);
        double before = 0, sine = std::sin(phase), sum = 0;
        for (int k = 0; k < harmonics; ++k) {
          sum += now[k] * sine;
          now[k] += change[k];
          before = std::exchange(sine, twice * sine - before);
        }
        flutter += advance * purr.ratio + tau * purr.hertz / rate;
        out_[i] += level * sum * (1 - closing * (1 - std::cos(flutter)));
      }
    }
  }

  // Of each harmonic, at that time.
  void strengths(double time, double base, std::vector<double>& harmonics) const {
    const Throat& throat = patch_.throat;
    const auto& mouth = throat.mouth;
    Vowel vowel = vowelNamed(mouth.empty() ? "u" : mouth.front().vowel);
    double open = mouth.empty() ? 1 : mouth.front().open;
    for (std::size_t i = 1; i < mouth.size() && time > mouth[i - 1].at; ++i) {
      const double way = smooth((time - mouth[i - 1].at) / std::max(0.001f, mouth[i].at - mouth[i - 1].at));
      const Vowel next = vowelNamed(mouth[i].vowel);
      for (int f = 0; f < 3; ++f) {
        vowel.hertz[f] = std::lerp(vowel.hertz[f], next.hertz[f], way);
        vowel.level[f] = std::lerp(vowel.level[f], next.level[f], way);
        vowel.width[f] = std::lerp(vowel.width[f], next.width[f], way);
      }
      open = std::lerp(open, static_cast<double>(mouth[i].open), way);
    }
    for (std::size_t k = 0; k < harmonics.size(); ++k) {
      const double number = static_cast<double>(k + 1);
      const double even = k % 2 == 1 ? 1 - throat.odd : 1;
      harmonics[k] = throat.level * open * even * factorOf(-throat.tilt * std::log2(number)) *
                     passes(vowel, number * base * throat.size);
    }
  }

  void addPartial(const Partial& partial) {
    if (hertz_ * partial.ratio > 16000) return;
    double phase = 0;
    for (std::size_t i = 0; i < dryLength(); ++i) {
      const double time = static_cast<double>(i) / rate;
      const double drop = std::exp2(partial.drop * std::exp(-time / 0.02) / 1200);
      phase += tau * hertz_ * partial.ratio * drop / rate;
      out_[i] += partial.level * dying(time, partial.seconds) * std::sin(phase);
    }
  }

  // A resonance that noise sets ringing.
  void addAir(const Air& air) {
    const double centre = std::min(air.hertz + air.ratio * hertz_, 15000.0);
    const double bandwidth = std::max(20.0, centre * air.width);
    const double radius = std::exp(-std::numbers::pi * bandwidth / rate);
    const double first = 2 * radius * std::cos(tau * centre / rate), second = -radius * radius;
    const double gain = air.level * std::sqrt(1 - radius * radius) * 2;
    double last = 0, beforeLast = 0, lastNoise = 0;
    for (std::size_t i = 0; i < dryLength(); ++i) {
      const double noise = noise_.next();
      const double value = first * last + second * beforeLast + (noise - lastNoise);
      lastNoise = noise;
      beforeLast = std::exchange(last, value);
      const double time = static_cast<double>(i) / rate;
      out_[i] += gain * value * (air.seconds > 0 ? dying(time, air.seconds) : 1);
    }
  }

  // From silence into the note and back, without a corner that could click.
  void shape() {
    for (std::size_t i = 0; i < dryLength(); ++i) {
      const double time = static_cast<double>(i) / rate;
      out_[i] *= smooth(time / patch_.attack) * smooth((patch_.seconds - time) / patch_.release) *
                 factorOf(-patch_.fade * time);
    }
  }

  // Early echoes that grow softer and duller, then a short wash.
  void addRoom() {
    constexpr std::array<int, 6> delays{1123, 1361, 1627, 1933, 2251, 2579};
    Samples wet(out_.size());
    for (std::size_t line = 0; line < delays.size(); ++line) {
      Samples ring(delays[line]);
      double dull = 0;
      std::size_t at = 0;
      for (std::size_t i = 0; i < out_.size(); ++i) {
        dull += 0.35 * (ring[at] - dull);
        wet[i] += (line % 2 ? -1 : 1) * ring[at];
        ring[at] = out_[i] + 0.72 * dull;
        at = (at + 1) % ring.size();
      }
    }
    for (std::size_t i = 0; i < out_.size(); ++i) out_[i] += patch_.room * wet[i] / 3;
  }

  // As loud as the patch wants, at its loudest, and silent at the end.
  void finish() {
    // Ears hardly notice the lowest tones.
    double low = 0, energy = 0, loudest = 1e-9, peak = 1e-9;
    constexpr double window = 0.2 * rate;
    for (const double sample : out_) {
      low += 0.02 * (sample - low);
      energy += ((sample - low) * (sample - low) - energy) / window;
      loudest = std::max(loudest, energy);
      peak = std::max(peak, std::abs(sample));
    }
    const double gain = std::min(factorOf(patch_.loudness) / std::sqrt(loudest), 0.9 / peak);
    constexpr double ending = 0.04 * rate;
    for (std::size_t i = 0; i < out_.size(); ++i) {
      out_[i] *= gain * smooth(static_cast<double>(out_.size() - 1 - i) / ending);
    }
  }

  const Patch& patch_;
  double hertz_;
  Noise noise_;
  Samples out_;
};

// --- files

struct MemoryFile {
  std::vector<std::byte> bytes;
  std::size_t position = 0;

  static sf_count_t size(void* self) {
    return static_cast<sf_count_t>(static_cast<MemoryFile*>(self)->bytes.size());
  }
  static sf_count_t tell(void* self) {
    return static_cast<sf_count_t>(static_cast<MemoryFile*>(self)->position);
  }
  static sf_count_t seek(sf_count_t offset, int whence, void* self) {
    const sf_count_t from = whence == SEEK_CUR ? tell(self) : whence == SEEK_END ? size(self) : 0;
    static_cast<MemoryFile*>(self)->position = static_cast<std::size_t>(from + offset);
    return from + offset;
  }
  static sf_count_t read(void* to, sf_count_t count, void* self) {
    auto& file = *static_cast<MemoryFile*>(self);
    count = std::min(count, size(self) - tell(self));
    if (count > 0) std::memcpy(to, &file.bytes[file.position], static_cast<std::size_t>(count));
    file.position += static_cast<std::size_t>(count);
    return count;
  }
  static sf_count_t write(const void* from, sf_count_t count, void* self) {
    auto& file = *static_cast<MemoryFile*>(self);
    const auto end = file.position + static_cast<std::size_t>(count);
    if (end > file.bytes.size()) file.bytes.resize(end);
    if (count > 0) std::memcpy(&file.bytes[file.position], from, static_cast<std::size_t>(count));
    file.position = end;
    return count;
  }
};

// FLAC keeps every sample, and the same samples always give the same file.
std::vector<std::byte> writeFlac(const Samples& samples) {
  SF_VIRTUAL_IO io{MemoryFile::size, MemoryFile::seek, MemoryFile::read, MemoryFile::write, MemoryFile::tell};
  MemoryFile file;
  SF_INFO info{};
  info.samplerate = rate;
  info.channels = 1;
  info.format = SF_FORMAT_FLAC | SF_FORMAT_PCM_16;
  {
    const std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> flac(sf_open_virtual(&io, SFM_WRITE, &info, &file),
                                                           sf_close);
    const auto count = static_cast<sf_count_t>(samples.size());
    if (!flac || sf_write_double(flac.get(), samples.data(), count) != count) {
      throw Error(std::string("the sound cannot be written: ") + sf_strerror(flac.get()));
    }
  }
  return std::move(file.bytes);
}

}  // namespace

std::vector<int> voiceNotes(const Value& patch) { return readNotes(readPatch(patch).notes); }

std::vector<VoiceNote> singNotes(const Value& value) {
  const Patch patch = readPatch(value);
  std::vector<VoiceNote> sung;
  for (const int note : readNotes(patch.notes)) sung.push_back({note, writeFlac(Singer(patch, note).sing())});
  return sung;
}

}  // namespace quav

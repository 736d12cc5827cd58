#pragma once

#include <random>
#include <vector>

#include "engine/graphics/renderers/renderer.h"
#include "engine/graphics/sprite.h"
#include "engine/tween/curve.h"

namespace quav {

// A number drawn anew for each particle. Content writes one number, or the lowest and the highest.
struct NumberRange {
  float min = 0, max = 0;
};
template <>
struct FieldTraits<NumberRange> {
  static void read(NumberRange& field, const Value& value, FieldContext& context);
  static Value write(const NumberRange& field, FieldContext& context);
};

// Many short-lived copies of a sprite: sparks, bubbles, leaves. The same seed gives the same picture.
class ParticleSystem : public Renderer {
 public:
  enum class Shape { point, disc, box };  // where particles are born
  struct Burst {
    float time = 0;  // seconds after the start, and again in every round of a looping system
    int count = 10;
    static void describe(TypeBuilder<Burst>& type);
  };

  static void describe(TypeBuilder<ParticleSystem>& type);

  // --- how many, and when
  bool playsAtStart = true;
  bool looping = true;
  float duration = 5;  // seconds of one round
  bool emits = true;   // off: everything goes on, but no more are born
  float rate = 10;     // a second
  std::vector<Burst> bursts;
  int maximum = 1000;  // alive at once

  // --- how they are born
  Shape shape = Shape::point;
  Vec3 shapeScale{1};
  NumberRange life{1, 1};  // seconds
  NumberRange speed{1, 1};
  NumberRange direction{0, 360};  // degrees, from right to up
  NumberRange size{1, 1};
  NumberRange angle{0, 0}, spin{0, 0};  // degrees, and degrees a second
  Color startColor;

  // --- how they live
  Vec3 gravity{0};
  std::vector<Color> colorOverLife;  // evenly spaced, multiplied with the first colour
  Curve sizeOverLife{std::vector<Curve::Key>{{0, 1}, {1, 1}}};
  bool followsObject = false;   // moves with its object after birth
  bool leavesWhenDone = false;  // its object goes with the last particle

  // --- the picture, which may be a sheet of frames, the first at its upper left
  std::shared_ptr<Sprite> sprite;
  IVec2 sheet{1, 1};  // columns and rows
  int firstFrame = 0;
  bool playsFrames = false;  // through the rest of the sheet over its life

  unsigned seed = 1;

  // Both with the systems below this object. A stopped one lets its particles live out their lives.
  void play();
  void stop();
  void clear();
  bool isPlaying() const { return playing_; }
  bool isAlive() const { return playing_ || !particles_.empty(); }  // itself alone

  Bounds bounds() const override;
  void OnActivated() override;
  void OnLateFrame() override;
  void OnDraw(RenderQueue& queue) override;

 private:
  struct Particle {
    Vec3 position, velocity;
    float age, life, size, angle, spin;
  };

  void start();
  void step(float seconds);
  void emit(int count);
  float draw(NumberRange range);
  Color colorAt(float part) const;
  Rect frameAt(float part) const;

  std::vector<Particle> particles_;
  std::minstd_rand random_;
  float time_ = 0, due_ = 0;  // in this round; parts of particles still to be born
  bool playing_ = false;
};

constexpr auto enumNames(ParticleSystem::Shape) { return std::array{"point", "disc", "box"}; }

}  // namespace quav

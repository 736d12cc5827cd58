#include "media/anim2d/anim_source.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <string_view>

#include "base/containers.h"
#include "base/error.h"
#include "engine/assets/plain_assets.h"
#include "engine/graphics/shaders/shader.h"
#include "engine/scene/template.h"
#include "engine/tween/curve.h"
#include "media/anim2d/anim_2d_constants.h"

namespace quav {
namespace {

using Node = AnimData2DNode;

constexpr int stepsInBeat = 16;
constexpr float longest = 64;  // beats

// --- what the artist writes

struct Key {
  float beat = 0, value = 0;
  Curve way{Ease::sineInOut};  // from the key before
};

}  // namespace

// [beat, value], and how it gets there if not gently.
template <>
struct FieldTraits<Key> {
  static void read(Key& key, const Value& value, FieldContext& context) {
    const List& list = value.list();
    if (list.size() < 2 || list.size() > 3) throw FormatError("a key is a beat, a value and perhaps an ease");
    FieldTraits<float>::read(key.beat, list[0], context);
    FieldTraits<float>::read(key.value, list[1], context);
    if (list.size() > 2) FieldTraits<Curve>::read(key.way, list[2], context);
  }
  static Value write(const Key& key, FieldContext&) { return List{key.beat, key.value}; }
};

namespace {

// The value over time: keys, and a wave on top.
struct Motion {
  static void describe(TypeBuilder<Motion>& type) {
    type.fields<&Motion::keys, &Motion::every, &Motion::wave, &Motion::beats, &Motion::late>();
  }
  std::vector<Key> keys;
  float every = 0;            // beats after which the keys begin again
  float wave = 0, beats = 1;  // how far it swings to each side, and how long that takes
  float late = 0;             // beats that the wave lags behind

  enum class Between { move, hold };
  float at(float beat, float rest, Between between) const;
};

// One part of the body, or a point of it. Places are those of the drawing, from its upper left corner.
struct Part {
  static void describe(TypeBuilder<Part>& type) {
    type.fields<&Part::name, &Part::on, &Part::at, &Part::images, &Part::shader, &Part::particles>();
  }
  std::string name;
  std::string on;  // the part that it hangs on
  Vec2 at{0};      // its joint
  std::vector<std::string> images;
  std::shared_ptr<Shader> shader;  // for them, unless they are just pictures
  std::shared_ptr<Template> particles;
};

struct Rig {
  static void describe(TypeBuilder<Rig>& type) {
    type.fields<&Rig::drawing, &Rig::size, &Rig::unit, &Rig::parts, &Rig::moves>();
  }
  std::string drawing;
  Vec2 size{0};
  float unit = 128;         // of the drawing, for each unit of the scene
  std::vector<Part> parts;  // the hindmost first
  Value moves = Table();    // in all animations
};

struct Source {
  static void describe(TypeBuilder<Source>& type) {
    type.fields<&Source::rig, &Source::beats, &Source::loops, &Source::moves>();
  }
  std::shared_ptr<DataAsset> rig;
  float beats = 4;
  bool loops = true;
  Value moves = Table();
};

float Motion::at(float beat, float rest, Between between) const {
  float value = rest;
  if (!keys.empty()) {
    const float time = every > 0 ? std::fmod(beat, every) : beat;
    const auto next = std::ranges::find_if(keys, [&](const Key& key) { return key.beat > time; });
    if (next == keys.begin()) {
      value = next->value;
    } else if (next == keys.end()) {
      value = keys.back().value;
    } else {
      const Key& before = *(next - 1);
      const double part = between == Between::hold ? 0 : (time - before.beat) / (next->beat - before.beat);
      value = before.value + static_cast<float>(next->way.at(part)) * (next->value - before.value);
    }
  }
  return value + wave * std::sin((beat - late) / beats * 2 * std::numbers::pi_v<float>);
}

// --- the parts in motion

// Where a part's own directions and its joint have gone.
struct Place {
  Vec2 right{1, 0}, up{0, 1}, joint{0};
  Vec2 operator*(Vec2 point) const { return right * point.x + up * point.y + joint; }
};

struct Bone {
  const Part* part;
  int parent = -1;
  std::map<std::string, Motion> motions;
  Vec2 joint{0};  // from the ground, upwards
  Place place;

  float value(const std::string& channel, float beat, float rest,
              Motion::Between between = Motion::Between::move) const {
    const auto motion = motions.find(channel);
    return motion == motions.end() ? rest : motion->second.at(beat, rest, between);
  }
};

constexpr std::array<std::string_view, 9> channels{"x",      "y",     "turn",    "wide", "tall",
                                                   "squash", "image", "opacity", "emit"};

Motion readMotion(const Value& value, FieldContext& context) {
  Motion motion;
  if (value.isList()) {
    FieldTraits<std::vector<Key>>::read(motion.keys, value, context);
  } else if (value.isTable()) {
    FieldTraits<Motion>::read(motion, value, context);
  } else {
    motion.keys = {{.value = static_cast<float>(value.number())}};
  }
  const bool sorted = std::ranges::is_sorted(motion.keys, std::less_equal<>(), &Key::beat);
  if (!sorted || !(motion.beats > 0)) throw FormatError("a motion goes back in time");
  return motion;
}

class Body {
 public:
  Body(const Rig& rig, ContentContext& content) {
    const auto ground = std::ranges::find(rig.parts, "controlpoint_baseline", &Part::name);
    if (ground == rig.parts.end()) throw FormatError("a body needs a controlpoint_baseline");
    for (const Part& part : rig.parts) {
      Bone& bone = bones_.emplace_back(&part);
      bone.joint = {part.at.x - ground->at.x, ground->at.y - part.at.y};
    }
    for (Bone& bone : bones_) {
      if (!bone.part->on.empty()) bone.parent = find(bone.part->on);
    }
    sort();
    addMoves(rig.moves, content);
  }

  // Later ones replace earlier ones.
  void addMoves(const Value& moves, FieldContext& context) {
    for (const auto& [name, motions] : moves.table()) {
      Bone& bone = bones_[find(name)];
      for (const auto& [channel, motion] : motions.table()) {
        if (!contains(channels, channel)) throw FormatError("nothing moves by " + channel);
        bone.motions[channel] = readMotion(motion, context);
      }
    }
  }

  const std::vector<Bone>& bones() const { return bones_; }

  void move(float beat) {
    for (const int i : order_) {
      Bone& bone = bones_[i];
      const Bone* parent = bone.parent < 0 ? nullptr : &bones_[bone.parent];
      const Place base = parent ? parent->place : Place();
      const float angle = glm::radians(bone.value("turn", beat, 0)), squash = bone.value("squash", beat, 0);
      const float wide = bone.value("wide", beat, 1) * (1 + squash),
                  tall = bone.value("tall", beat, 1) * (1 - squash);
      const Vec2 right = Vec2(std::cos(angle), std::sin(angle)) * wide,
                 up = Vec2(-std::sin(angle), std::cos(angle)) * tall;
      const Vec2 joint = bone.joint - (parent ? parent->joint : Vec2(0));
      bone.place.joint = base * (joint + Vec2(bone.value("x", beat, 0), bone.value("y", beat, 0)));
      bone.place.right = base.right * right.x + base.up * right.y;
      bone.place.up = base.right * up.x + base.up * up.y;
    }
  }

 private:
  int find(std::string_view name) const {
    const auto found =
        std::ranges::find(bones_, name, [](const Bone& bone) -> std::string_view { return bone.part->name; });
    if (found == bones_.end()) throw NotFoundError("there is no part " + std::string(name));
    return static_cast<int>(found - bones_.begin());
  }

  // Parents before what hangs on them.
  void sort() {
    std::vector<bool> done(bones_.size());
    while (order_.size() < bones_.size()) {
      const std::size_t before = order_.size();
      for (int i = 0; i < static_cast<int>(bones_.size()); ++i) {
        if (done[i] || (bones_[i].parent >= 0 && !done[bones_[i].parent])) continue;
        done[i] = true;
        order_.push_back(i);
      }
      if (order_.size() == before) throw FormatError("parts hang on each other in a circle");
    }
  }

  std::vector<Bone> bones_;
  std::vector<int> order_;
};

// While a value stays the same, two keys hold it.
void addKey(std::vector<AnimData2DBezierKeyFrame>& keys, float time, float value,
            AnimData2DBezierKeyFrame::KeyType type) {
  const auto count = keys.size();
  if (count >= 2 && keys[count - 1].value == value && keys[count - 2].value == value) {
    keys.back().time = time;
  } else {
    keys.push_back({time, value, type});
  }
}

// One part on its way to become a node.
class NodeWriter {
 public:
  NodeWriter(const Bone& bone, const Rig& rig, int depth, AnimData2D& data, ContentContext& content)
      : bone_(bone), toPixels_(1 / rig.unit / GLOBAL_RENDER_SCALE) {
    const Part& part = *bone.part;
    node_.Name = part.name;
    node_.ParticleSystemTemplate = part.particles;
    if (part.particles) node_.NodeType = Node::Type::ParticleSystem;
    node_.BezierFramesTypes[Node::PosZ] = {{.value = static_cast<float>(depth)}};
    for (const auto color : {Node::ColorR, Node::ColorG, Node::ColorB})
      node_.BezierFramesTypes[color] = {{.value = 1}};
    if (!part.images.empty()) addImages(part, rig, data, content);
  }

  void write(float beat) {
    const Vec2 place = bone_.place * middle_ * toPixels_;
    const Vec2 right = bone_.place.right, up = bone_.place.up;
    // A part that is turned and squashed also leans. A node cannot; it is too little to be seen.
    const float wide = std::max(glm::length(right), 1e-6f);
    const float turn = std::atan2(right.y, right.x);
    constexpr float round = 2 * std::numbers::pi_v<float>;
    angle_ += std::remainder(turn - angle_, round);  // on from where it was, also beyond half a turn

    add(Node::PosX, beat, place.x);
    add(Node::PosY, beat, place.y);
    add(Node::ScaleX, beat, wide);
    add(Node::ScaleY, beat, (right.x * up.y - right.y * up.x) / wide);
    add(Node::RotationZ, beat, angle_);
    add(Node::Opacity, beat, bone_.value("opacity", beat, 1) * 100);
    if (node_.NodeType == Node::Type::ParticleSystem) {
      add(Node::EmissionRate, beat, bone_.value("emit", beat, 0));
    } else {
      add(Node::ImageIndex, beat, bone_.value("image", beat, 0, Motion::Between::hold),
          AnimData2DBezierKeyFrame::KeyType::Step);
    }
  }

  // A channel that never changes needs one key.
  Node finish() {
    for (auto& keys : node_.BezierFramesTypes) {
      const bool still = std::ranges::all_of(
          keys, [&](const auto& key) { return std::abs(key.value - keys[0].value) < 1e-4f; });
      if (still && keys.size() > 1) keys.resize(1);
      keys.shrink_to_fit();
    }
    return std::move(node_);
  }

 private:
  // All pictures of a body are as large as its drawing. The node stands in the middle of what is visible of
  // the largest, since only from there a picture is scaled truly.
  void addImages(const Part& part, const Rig& rig, AnimData2D& data, ContentContext& content) {
    node_.NodeType = Node::Type::Sprite;
    node_.RenderTypeShader = part.shader ? part.shader : Shader::named("Anim2D/Normal");
    const auto first = data.Images.size();
    for (const std::string& image : part.images) {
      std::shared_ptr<Sprite> sprite;
      FieldTraits<decltype(sprite)>::read(sprite, rig.drawing + "|" + image, content);
      if (!sprite) throw FormatError("a part has a picture without a name");
      node_.ImageIndexLocal2Global.push_back(static_cast<int>(data.Images.size()));
      data.Images.push_back(std::move(sprite));
    }
    const auto& largest = *std::ranges::max_element(
        data.Images.begin() + first, data.Images.end(), {},
        [](const auto& image) { return image->textureRect.width * image->textureRect.height; });
    const float drawn = rig.unit / largest->pixelsPerUnit;  // units of the drawing for each pixel
    const Vec2 visible(largest->textureRect.width, largest->textureRect.height);
    const Vec2 middle = (largest->offset + visible * 0.5f) * drawn;  // from the lower left corner
    middle_ = {middle.x - part.at.x, middle.y - (largest->rect.height * drawn - part.at.y)};

    node_.ImageScale = drawn * toPixels_ / GLOBAL_TARGET_SCALE;
    AnimData2D measured;
    measured.Images = {largest};
    node_.OffsetPos = Vec3(measured.InitCache().front().packOffset * drawn * toPixels_, 0);
  }

  void add(Node::Channel channel, float beat, float value,
           AnimData2DBezierKeyFrame::KeyType type = AnimData2DBezierKeyFrame::KeyType::Linear) {
    addKey(node_.BezierFramesTypes[channel], beat, value, type);
  }

  const Bone& bone_;
  const float toPixels_;  // pixels of the animation for each unit of the drawing
  Vec2 middle_{0};        // of the picture, from the joint
  float angle_ = 0;
  Node node_;
};

}  // namespace

std::shared_ptr<AnimData2D> readAnimation(const Value& text, ContentContext& content) {
  Source source;
  FieldTraits<Source>::read(source, text, content);
  if (!source.rig) throw FormatError("an animation needs a rig");
  if (!(source.beats > 0 && source.beats <= longest)) throw RangeError("no animation is that long");
  Rig rig;
  FieldTraits<Rig>::read(rig, source.rig->value(), content);
  if (!(rig.unit > 0)) throw RangeError("the unit of a rig must be above 0");
  Body body(rig, content);
  body.addMoves(source.moves, content);

  auto data = std::make_shared<AnimData2D>();
  // At one beat a second, whoever follows a song plays it in time.
  data->Properties["BPM"] = "60";
  data->EndTime = source.beats;
  data->Looping = source.loops;
  data->size = rig.size / rig.unit / GLOBAL_RENDER_SCALE;
  std::vector<NodeWriter> writers;
  for (const Bone& bone : body.bones()) {
    writers.emplace_back(bone, rig, static_cast<int>(writers.size()), *data, content);
  }
  const int steps = std::max(1, static_cast<int>(std::lround(source.beats * stepsInBeat)));
  for (int step = 0; step <= steps; ++step) {
    const float beat = source.beats * static_cast<float>(step) / static_cast<float>(steps);
    body.move(beat);
    for (NodeWriter& writer : writers) writer.write(beat);
  }
  for (NodeWriter& writer : writers) {
    Node node = writer.finish();
    auto& nodes = node.NodeType == Node::Type::ParticleSystem ? data->ParticleNodes : data->Nodes;
    nodes.push_back(std::move(node));
  }
  return data;
}

}  // namespace quav

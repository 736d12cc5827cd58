#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/graphics/sprite.h"

namespace quav {

class Shader;
class Template;

// Free remarks for whoever plays an animation, such as its "BPM".
using AnimPropertiesDictionary = std::map<std::string, std::string>;

// The value of a channel from that time on.
struct AnimData2DBezierKeyFrame {
  enum class KeyType { Step, Linear };  // how it goes on to the next key

  float time = 0;  // seconds
  float value = 0;
  KeyType keytype = KeyType::Linear;
};

// One part of an animation: its picture, or a point that others look for by name. Each part says its whole
// place by itself; none follows another.
struct AnimData2DNode {
  enum class Type { Node, Sprite, ParticleSystem };

  // What moves. Lengths are the pixels of the animation.
  enum Channel {
    PosX,
    PosY,
    PosZ,  // the higher are drawn later; fixed by the start of the animation
    ScaleX,
    ScaleY,
    RotationZ,  // radians
    RotationX,
    RotationY,
    ColorR,  // of sprites and particles from here on
    ColorG,
    ColorB,
    Opacity,     // percent
    ImageIndex,  // among the node's own pictures
    HFlip,
    VFlip,
    ChannelCount,
    EmissionRate = ImageIndex,  // of particles: a factor
  };

  Type NodeType = Type::Node;
  std::string Name;
  AnimPropertiesDictionary Properties;
  Vec3 OffsetPos{0};     // of the picture; z lowers its depth
  float ImageScale = 1;  // twice the size of a picture's pixel
  std::array<std::vector<AnimData2DBezierKeyFrame>, ChannelCount> BezierFramesTypes;  // by channel, by time
  std::shared_ptr<const Shader> RenderTypeShader;
  std::vector<int> ImageIndexLocal2Global;
  std::shared_ptr<Template> ParticleSystemTemplate;
};

// A skeletal animation: its pictures, its parts and how they move.
class AnimData2D : public Asset {
 public:
  // A picture as the mesh needs it; without a texture it is missing, and as large as nothing.
  struct CachedImage {
    std::shared_ptr<Texture> texture, alpha;
    Vec2 size{0};
    Rect uv;
    Vec2 packOffset{0};  // from the middle of the visible part to where the full picture hangs
  };

  std::vector<std::shared_ptr<Sprite>> Images;
  Vec2 size{250, 250};
  AnimPropertiesDictionary Properties;
  float StartTime = 0, EndTime = 0;  // seconds
  bool Looping = false;
  std::vector<AnimData2DNode> Nodes;  // plain ones and sprites
  std::vector<AnimData2DNode> ParticleNodes;

  // Works out the images once, until `ClearCache`.
  const std::vector<CachedImage>& InitCache();
  void ClearCache() { cache_.clear(); }

 private:
  std::vector<CachedImage> cache_;
};

}  // namespace quav

// 3,000 sprites of 20 materials, made ready for the graphics card, beside a loop that does nothing but fill
// the same vertices.
#include "compare.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderers/render_queue.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/scene/scene.h"

using namespace quav;

int main() {
  constexpr int spriteCount = 3000, materialCount = 20;
  Engine engine;
  Camera& camera = engine.scene().create("camera").add<Camera>();
  const auto texture = std::make_shared<Texture>(Picture{{64, 64}, std::vector<Color32>(64 * 64)});
  const auto picture = std::make_shared<Sprite>(texture, Rect{8, 8, 32, 32});
  std::vector<std::shared_ptr<Material>> materials(materialCount);
  for (auto& material : materials) material = std::make_shared<Material>("Sprites/Default");

  std::vector<SpriteRenderer*> sprites;
  for (int i = 0; i < spriteCount; ++i) {
    SceneObject& object = engine.scene().create("sprite");
    object.transform().setPosition({i % 60, i / 60, 0});
    sprites.push_back(&object.add<SpriteRenderer>());
    sprites.back()->sprite = picture;
    sprites.back()->sortingOrder = i % materialCount;
    sprites.back()->setSharedMaterial(materials[i % materialCount]);
  }

  RenderQueue queue;
  const auto fill = [&] {
    queue.begin(camera);
    engine.scene().draw(queue);
    queue.finish();
  };
  fill();
  if (queue.batches().size() != materialCount) return 1;

  std::vector<Vertex> vertices(spriteCount * 4);
  const auto byHand = [&] {
    Vertex* vertex = vertices.data();
    for (const SpriteRenderer* sprite : sprites) {
      const Mat4& place = sprite->object().transform().toWorld();
      const Vec2 size = Vec2(sprite->sprite->textureRect.width, sprite->sprite->textureRect.height) /
                        sprite->sprite->pixelsPerUnit;
      const Rect uv = sprite->sprite->uv();
      const Color32 color = toColor32(sprite->color);
      for (const Vec2 corner : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)}) {
        const Vec3 point = Vec3(place * Vec4((corner - 0.5f) * size, 0, 1));
        *vertex++ = {point, {uv.x + corner.x * uv.width, uv.y + corner.y * uv.height}, color};
      }
    }
  };
  compare("sprites against filling their vertices by hand", 5001, fill, byHand);

  float time = 0;
  const auto afterMoving = [&](auto& side) {
    return [&] {
      time += 0.01f;
      for (int i = 0; i < spriteCount; ++i) {
        sprites[i]->object().transform().setPosition({i % 60 + time, i / 60, 0});
      }
      side();
    };
  };
  compare("the same when all move", 5001, afterMoving(fill), afterMoving(byHand));
}

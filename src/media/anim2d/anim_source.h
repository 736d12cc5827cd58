#pragma once

#include <memory>

#include "engine/assets/asset.h"
#include "media/anim2d/anim_data_2d.h"

namespace quav {

// Makes an animation out of the text that its artist writes, see docs/monsters.md. There parts hang on each
// other, and move in beats; here each part gets its whole place, in keys a sixteenth of a beat apart. Throws
// when the text is no such animation.
std::shared_ptr<AnimData2D> readAnimation(const Value& text, ContentContext& content);

}  // namespace quav

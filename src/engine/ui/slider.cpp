#include "engine/ui/slider.h"

namespace quav {

void Slider::describe(TypeBuilder<Slider>& type) { type.base<ProgressBar>(); }

}  // namespace quav

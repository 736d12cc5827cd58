#include "engine/text/typewriter.h"

#include "engine/engine.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"

namespace quav {

void Typewriter::describe(TypeBuilder<Typewriter>& type) {
  type.base<Component>();
  type.fields<&Typewriter::charactersPerSecond, &Typewriter::finished>();
  type.operation("Restart", &Typewriter::restart);
  type.operation("FinishNow", &Typewriter::finishNow);
}

Label& Typewriter::label() const { return object().require<Label>(); }

void Typewriter::restart() {
  typing_ = true;
  shown_ = 0;
  label().setShownCharacters(0);
}

void Typewriter::finishNow() {
  if (!typing_) return;
  typing_ = false;
  label().setShownCharacters({});
  finished();
}

void Typewriter::OnFrame() {
  if (!typing_) return;
  shown_ += engine().delta() * charactersPerSecond;
  if (shown_ >= label().layout().characterCount()) return finishNow();
  label().setShownCharacters(static_cast<int>(shown_));
}

// Nobody would type the rest, so it is shown; but nothing has finished.
void Typewriter::OnDeactivated() {
  typing_ = false;
  if (Label* label = object().get<Label>()) label->setShownCharacters({});
}

}  // namespace quav

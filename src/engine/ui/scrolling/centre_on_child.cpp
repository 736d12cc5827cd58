#include "engine/ui/scrolling/centre_on_child.h"

#include "engine/scene/template.h"
#include "engine/ui/scrolling/scroll_view.h"

namespace quav {

void CentreOnChild::describe(TypeBuilder<CentreOnChild>& type) {
  type.base<Component>();
  type.fields<&CentreOnChild::strength, &CentreOnChild::childCentred, &CentreOnChild::finished>();
  type.operation("Recentre", &CentreOnChild::recentre);
}

void CentreOnChild::OnStarted() {
  view().dragFinished.subscribe(this, &CentreOnChild::recentre);
  recentre();
}

ScrollView& CentreOnChild::view() const {
  if (auto* found = object().getInParents<ScrollView>()) return *found;
  throw NotFoundError(object().name() + " stands in no scroll view");
}

void CentreOnChild::centreOn(SceneObject& child) {
  ScrollView& view = this->view();
  const Vec2 middle = view.panel().rect().center();
  const Vec2 place(child.transform().toSpaceOf(view.object().transform())[3]);
  centred_ = child;
  view.glideBy(middle - place, strength, [self = Ref(this)] {
    if (self) self->finished();
  });
  childCentred(&child);
}

void CentreOnChild::recentre() {
  constexpr float momentumSeconds = 0.3f;
  ScrollView& view = this->view();
  const Vec2 middle = view.panel().rect().center() - view.speed() * momentumSeconds;
  SceneObject* nearest = nullptr;
  float least = 0;
  for (SceneObject* child : object().children()) {
    if (!child->isActive()) continue;
    const Vec2 place(child->transform().toSpaceOf(view.object().transform())[3]);
    const float distance = glm::distance(place, middle);
    if (!nearest || distance < least) nearest = child, least = distance;
  }
  if (nearest) centreOn(*nearest);
}

}  // namespace quav

// Laying out a list must take ten times as long for ten times the rows, and not a hundred times. Sorting them
// first takes a little more.
#include "compare.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/ui/layout/grid_layout.h"
#include "engine/ui/layout/table_layout.h"
#include "engine/ui/widget.h"

using namespace quav;

namespace {

template <class Layout>
Layout& listOf(int rows, Engine& engine) {
  Layout& list = engine.scene().create("list").add<Layout>();
  for (int i = 0; i < rows; ++i) {
    SceneObject& row = engine.scene().create("row", &list.object());
    row.add<Widget>();
    row.setLayer(i * 7919 % 32);
    engine.scene().create("title", &row).add<Widget>();
  }
  return list;
}

template <class Layout>
void measure(std::string_view what, Engine& engine) {
  Layout& few = listOf<Layout>(10'000, engine);
  Layout& many = listOf<Layout>(100'000, engine);
  compare(what, 50, [&] { few.reposition(); }, [&] { many.reposition(); });
}

}  // namespace

int main() {
  Engine engine;
  fmt::print("Ours is a list of 10,000 rows, theirs one of 100,000, so that neither fits into the cache.\n");
  measure<GridLayout>("grid", engine);
  measure<TableLayout>("table", engine);
}

#include "engine/engine.h"

int main() {
  quav::Engine engine;
  engine.frame(0);
}

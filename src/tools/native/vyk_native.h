#pragma once

#include <cstdint>

// The library "VykNative": code that comes to the game ready-made, as on a phone. It only shows that such a
// library is reached.
extern "C" {
void SetTimeFromEngine(float seconds);
std::int32_t GetTestValue();  // the whole seconds given last
}

#include "tools/native/vyk_native.h"

namespace {
float given = 0;
}

void SetTimeFromEngine(float seconds) { given = seconds; }
std::int32_t GetTestValue() { return given > 0 && given < 1e9f ? static_cast<std::int32_t>(given) : 0; }

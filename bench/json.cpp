#include <nlohmann/json.hpp>

#include "base/value.h"
#include "compare.h"

int main() {}

#pragma once

#include <functional>
#include <optional>
#include <string>

#include "base/type.h"
#include "base/value.h"

namespace quav {

// Calls with what the content says in "settings/NAME", if it has that. A failure is logged.
void readSettingsFile(const std::string& name, const std::function<void(const Value&, FieldContext&)>& read);

// A described record of settings; none when the content has none, or one that is wrong.
template <class T>
std::optional<T> readSettingsFile(const std::string& name) {
  std::optional<T> found;
  readSettingsFile(name, [&](const Value& value, FieldContext& context) {
    T settings;
    FieldTraits<T>::read(settings, value, context);
    found = std::move(settings);
  });
  return found;
}

}  // namespace quav

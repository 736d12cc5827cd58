#pragma once

#include <cstddef>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "base/type.h"
#include "base/value.h"

namespace quav {

// Turns JSON text into plain values and back. The reader is forgiving, because old files and servers are not
// strict: commas may be missing or too many, and what follows the first value is ignored. The writer gives
// one line of pure ASCII, members in the order in which they were added.
class JsonSerializer {
 public:
  // Deeper data is refused in both directions, before it can exhaust the stack.
  static constexpr int mostNested = 500;

  // Null when the text cannot be read; `success` tells that from a text that says null.
  static Value Decode(std::string_view text);
  static Value Decode(std::string_view text, bool& success);
  // Bytes from outside, which need not be good UTF-8.
  static Value Decode(std::span<const std::byte> bytes);
  // Sets the fields that the text names. Throws when one does not exist or does not fit.
  template <class T>
    requires requires(TypeBuilder<T>& type) { T::describe(type); }
  static void Decode(T& record, std::string_view text) {
    FieldContext context;
    FieldTraits<T>::read(record, Decode(text), context);
  }

  // None when the value is nested too deeply, as one that holds itself is.
  static std::optional<std::string> Encode(const Value& value);

  // Whether the value is a number, or a text that reads as one.
  static bool IsNumeric(const Value& value);
};

}  // namespace quav

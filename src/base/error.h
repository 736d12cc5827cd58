#pragma once

#include <stdexcept>

namespace quav {

// The failures that callers can catch. Each names what was broken, never where it was noticed.
struct Error : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct NullAccessError : Error {
  using Error::Error;
};  // something that is none was used
struct CastError : Error {
  using Error::Error;
};  // a value or object of another kind
struct RangeError : Error {
  using Error::Error;
};  // an index outside the elements
struct OverflowError : Error {
  using Error::Error;
};  // a number that does not fit its type
struct FormatError : Error {
  using Error::Error;
};  // a text that does not read
struct ArgumentError : Error {
  using Error::Error;
};  // an argument that may not be, such as a key used twice
struct NotFoundError : Error {
  using Error::Error;
};  // a name or id that nobody has

}  // namespace quav

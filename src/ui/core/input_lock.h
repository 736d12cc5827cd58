#pragma once

namespace quav {

// Keeps the player's fingers off the island and the menus for as long as it lives:
//
//   const InputLock lock;
//   co_await showTheAd();
class InputLock {
 public:
  InputLock();
  InputLock(const InputLock&) : InputLock() {}
  InputLock& operator=(const InputLock&) { return *this; }
  ~InputLock();

  static bool isHeld();
};

}  // namespace quav

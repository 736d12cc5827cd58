#pragma once

namespace quav {

// The name of something that the graphics card holds. It reads as 0 until it is made, and again once the
// display is gone, so that textures and shaders may outlive it.
class GlObject {
 public:
  enum class Kind { texture, frameBuffer, renderBuffer, buffer, vertexArray, program };

  explicit GlObject(Kind kind) : kind_(kind) {}
  GlObject(const GlObject&) = delete;
  ~GlObject() { reset(); }

  unsigned name() const { return display_ == currentDisplay ? name_ : 0; }
  explicit operator bool() const { return name() != 0; }
  unsigned make();
  void reset();

  // Displays are counted, since a test makes one after the other; 0 while there is none.
  static void displayOpened();
  static void displayClosed();
  static bool hasDisplay() { return currentDisplay != 0; }

 private:
  static unsigned currentDisplay;

  Kind kind_;
  unsigned name_ = 0, display_ = 0;
};

}  // namespace quav

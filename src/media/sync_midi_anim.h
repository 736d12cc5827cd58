#pragma once

#include <memory>

#include "engine/scene/component.h"
#include "media/anim2d/anim_renderer_2d.h"
#include "media/midi/midi_track_instance.h"

namespace quav {

// Lets a monster move to its part of the song: each note of its animation track is a gesture, shown from the
// moment the note is heard, as fast as the song goes.
class SyncMidiAnim : public Component {
 public:
  static void describe(TypeBuilder<SyncMidiAnim>& type);

  Ref<MidiTrackInstance> trackinstance;         // the object's own unless set
  std::shared_ptr<AnimData2D> DefaultAnimData;  // between the notes

  double BPMtimeScale() const { return BPMtimeScale_; }  // the song's tempo by that of the animation
  // Begins the animation where the music is.
  void RefreshAnimation(const std::shared_ptr<AnimData2D>& animation);
  // Shows it in its own time, whatever the song's is, until the next gesture.
  void Rest(const std::shared_ptr<AnimData2D>& animation);

  void OnStarted() override;
  void OnFrame() override;

 private:
  void Instance_OnLoad();
  void Instance_OnUnload() { trackinstance = nullptr; }
  void ComputeBpmStuff(const AnimData2D* animation);
  // What the monster is to do at this moment, by ear.
  struct Gesture {
    std::shared_ptr<AnimData2D> animation;  // none between the notes
    double time = 0;                        // seconds since it began
  };
  Gesture currentGesture() const;

  Ref<AnimRenderer2D> animrenderer_;
  double BPMtimeScale_ = 1;
  bool firsttime_ = true;
};

}  // namespace quav

#pragma once

#include <memory>

#include "engine/assets/asset.h"
#include "engine/audio/audio_clip.h"

namespace quav {

// The sounds of menus and of the bars around the screen.
struct MenuData {
  std::shared_ptr<AudioClip> SoundButtonClick, SoundTapItem, SoundDropItem, SoundPurchase, SoundNewMessage,
      SoundNewQuest, SoundQuestComplete, SoundQuestProgress, SoundLevelUp, SoundGainXP, SoundGainCoins,
      SoundGainDiamonds, SoundSpeedUpButton, SoundProgressBarStarts, SoundStorageItemAdded, SoundStorageFull,
      SoundItemEntersVault, SoundError;

  static void describe(TypeBuilder<MenuData>& type);
};

}  // namespace quav

#pragma once

#include <string>
#include <utility>
#include <vector>

#include "ui/popups/reward_item_popup_script.h"

namespace quav {

class Mailbox;

// Tells that advertisers have sent coins or diamonds, and collects them when it is closed.
class TapjoyNotificationScript final : public RewardItemPopupScript {
 public:
  static void describe(TypeBuilder<TapjoyNotificationScript>& type);

  std::shared_ptr<Mailbox> mailbox;  // in which they are
  void Show() override;              // by when some of it may have been collected

 protected:
  void Pop() override;

 private:
  // Mail and attachment.
  std::vector<std::pair<std::string, std::string>> collectable() const;

  bool isFilled_ = false;
  Ref<Label> notificationText_;
};

}  // namespace quav

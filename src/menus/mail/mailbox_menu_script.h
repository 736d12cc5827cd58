#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/scene/routine.h"
#include "ui/core/menu_script.h"

namespace quav {

class LongList;
class MailContentsScript;

// The player's letters: all of them in a list, or the one that is read. The target is the mailbox, if the
// menu was opened there.
class MailboxMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<MailboxMenuScript>& type);
  void Init() override;
  void AndroidBackPressed() override;  // from a letter to the list

  // Those of that letter, as soon as the letters have come.
  void ShowGifts(std::string mailId) { deepLinkedMail_ = std::move(mailId); }

 protected:
  void Pop() override;

 private:
  std::string deepLinkedMail_;
  Routine<> FetchMail();
  void DisplayMailList();
  void ViewMessage(std::string mailId, bool viewAttachment);
  void DestroyMail(std::string mailId);
  void showList(bool visible);

  std::vector<std::string> listed_;  // ids, as the rows stand
  std::set<std::string> destroyed_;  // until letters come without them
  bool updateMailViewed_ = false;    // the server does not know yet what has been read

  Ref<SceneObject> listPage_, loadingSpinner_;
  Ref<LongList> mailList_;
  Ref<Label> mailboxEmpty_;
  Ref<MailContentsScript> mailContents_;
};

}  // namespace quav

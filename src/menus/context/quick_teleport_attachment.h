#pragma once

#include <memory>

#include "menus/context/button_attachments.h"

namespace quav {

class Layout;
class Monster;
class Template;

// The islands to which the selected monster can hop. One that is chosen opens the teleporter with both; a
// press on anything else sends them away.
class QuickTeleportAttachment final : public PopOutAttachment {
 public:
  static void describe(TypeBuilder<QuickTeleportAttachment>& type);
  void Init(ContextBarScript& contextBar, ContextBarButtonScript& button) override;

 private:
  void fill(const Monster& monster);

  Ref<Layout> gridRoot_;
  std::shared_ptr<Template> entryTemplate_;
};

}  // namespace quav

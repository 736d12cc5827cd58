#include "menus/connection/version_labels.h"

#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "foundation/device/client_version.h"
#include "foundation/settings/project_settings.h"
#include "localization/vyk_localization.h"

namespace quav {
namespace {

void show(const Ref<Label>& label, const std::string& what, const std::string& value) {
  if (!label) return;
  label->setEnabled(!value.empty());
  label->setText(what + value);
}

}  // namespace

void ClientVersionLabel::describe(TypeBuilder<ClientVersionLabel>& type) {
  type.base<Component>();
  type.fields<&ClientVersionLabel::versionLabel_, &ClientVersionLabel::buildLabel_>();
}

void ClientVersionLabel::OnStarted() {
  show(versionLabel_, VykLocalization::getString("LABEL_CLIENT_VERSION") + " ",
       ClientVersion::GetClientVersionString());
  show(buildLabel_, VykLocalization::getString("LABEL_CLIENT_BUILD") + " ", ClientVersion::GetClientBuild());
}

void SVNRevisionLabel::describe(TypeBuilder<SVNRevisionLabel>& type) {
  type.base<Component>();
  type.fields<&SVNRevisionLabel::label_>();
}

void SVNRevisionLabel::OnStarted() {
  show(label_, "SVN Revision: r", ProjectSettings::GlobalSettings().getSetting("SVN_REVISION", ""));
}

}  // namespace quav

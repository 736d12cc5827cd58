#include "foundation/settings/project_settings.h"

#include "foundation/settings/settings_file.h"
#include "foundation/singletons/per_engine.h"

namespace quav {

void ProjectSettings::describe(TypeBuilder<ProjectSettings>& type) {
  type.fields<&ProjectSettings::boolValues, &ProjectSettings::stringValues, &ProjectSettings::intValues,
              &ProjectSettings::floatValues, &ProjectSettings::objectValues>();
}

ProjectSettings& ProjectSettings::GetInstance(const std::string& name) {
  static auto& cached = *new PerEngine<OrderedMap<std::string, ProjectSettings>>;
  if (ProjectSettings* found = cached->find(name)) return *found;
  return cached->add(name, readSettingsFile<ProjectSettings>(name).value_or(ProjectSettings()));
}

}  // namespace quav

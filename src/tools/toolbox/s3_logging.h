#pragma once

#include <string>

#include "engine/scene/routine.h"

namespace quav {

// Sends logs to the developers' cloud storage, each packed into a zip file of its own. Guests may write
// there: the credentials come from an identity pool for every log, since they end within the hour.
struct S3Logging {
  static constexpr const char *bucketName = "vyk-logs", *folderName = "quav2_reporter";

  // Whether it has arrived. A missing setting throws.
  static Routine<bool> PostObject(std::string filename, std::string contents);
};

}  // namespace quav

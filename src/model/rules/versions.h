#pragma once

namespace quav {

// Which rules hold: where one changed, it names the first version that has the new way.
int getClientVersion();
int getStaticDataVersion();

}  // namespace quav

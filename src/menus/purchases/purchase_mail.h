#pragma once

#include <string>
#include <vector>

namespace quav {

// Takes the currencies that were bought out of the player's mailbox. A hammer that comes with them breaks the
// piggy bank. False when one of the mails, given by their ids, has more in it.
bool collectPurchases(const std::vector<std::string>& newMail);

void showMailbox();  // on the home island

}  // namespace quav

#pragma once

namespace quav {

class Mail;

// Whether the player can still take something out. What has left the catalogue can never be taken.
bool hasGifts(const Mail& mail);

}  // namespace quav

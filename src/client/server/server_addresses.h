#pragma once

#include <string>

namespace quav {

// Where the servers of the game are: at the built-in addresses, or where the file "server.txt" of the
// packaged data says, with lines such as "server=http://127.0.0.1:8080/" for the game and "auth=..." for the
// accounts.

void CheckServerOverrideSettings();  // reads that file; what it does not name stays as it is
void overrideServerAddress(std::string address);
bool isServerNamed();  // other than the built-in one

std::string serverAddress();
std::string vykAuthServerAddress();
std::string GameAddress();  // takes commands
std::string AuthAddress();  // opens sessions
std::string CSRAddress();   // takes requests for support

// "live", "dev1", "dev2", "offline" or "local": goes with what leaves the device, so that nobody mistakes a
// developer for a player.
std::string GameEnvironment();
std::string AuthEnvironment();

}  // namespace quav

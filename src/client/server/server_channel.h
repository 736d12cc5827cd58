#pragma once

#include <functional>
#include <string>

#include "base/ref.h"
#include "engine/http/http.h"

namespace quav {

// A way to the game server that carries one request at a time.
class ServerChannel : public Tracked {
 public:
  using Answered = std::function<void(const HttpAnswer&)>;

  explicit ServerChannel(const char* failure) : failure_(failure) {}

  bool isBusy() const { return isBusy_; }
  // Sends text fields, as the player whom the token names. There is one answer, with status 0 when the server
  // was not reached; the channel is busy until `answered` has returned. Nobody hears an answer that comes
  // after the channel has ended.
  void send(const std::string& address, const std::string& token, const HttpHeaders& fields,
            Answered answered);

 private:
  const char* failure_;  // the metric event for an answer that nobody hears
  bool isBusy_ = false;
  bool tryGet_ = false;  // the server did not want a POST
};

}  // namespace quav

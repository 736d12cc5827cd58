#include "client/server/server_channel.h"

#include "base/log.h"
#include "client/game_server_state.h"
#include "foundation/web/vyk_web_request.h"

namespace quav {

void ServerChannel::send(const std::string& address, const std::string& token, const HttpHeaders& fields,
                         Answered answered) {
  VykWebRequest request =
      std::exchange(tryGet_, false) ? VykWebRequest("GET", address) : VykWebRequest::form(address, fields);
  request.headers.add("Bearer", token);
  request.followsRedirects = false;  // nobody else may get the token, such as the sign-in page of a café
  isBusy_ = true;
  const char* const failure = failure_;
  request.Send([failure, channel = Ref(this), answered = std::move(answered)](const HttpAnswer& answer) {
    if (!channel) {
      Log::error("GameServerState was reset while there was a pending communication.");
      GameServerState::Instance().SendMetricEvent(failure, {{"status", "0"}, {"game_reset", "0"}});
      return;
    }
    channel->tryGet_ = answer.status == 405;
    try {
      answered(answer);
    } catch (...) {
      Log::currentException("handling an answer of the server");
    }
    if (channel) channel->isBusy_ = false;
  });
}

}  // namespace quav

#include "base/log.h"
#include "json/json_reader.h"
#include "model/content_game.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/replies/server_replies.h"
#include "model/rules/schedules/schedules.h"

// The input is a list of the server's answers. What reads must be written, and read and be written the same
// again; what they carry may be refused, but not leave anything half done.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace quav;
  Log::setPrinted(false);
  static auto& game = *new ContentGame;
  const auto read = [](const std::string& text) { return readResponses(JsonReader(text).readArray()); };
  const auto write = [](const ResponseList& list) { return writeResponses(list).toString().value_or(""); };
  ResponseList responses;
  try {
    responses = read(std::string(reinterpret_cast<const char*>(data), size));
  } catch (const Error&) {
    return 0;
  }
  const std::string written = write(read(write(responses)));
  if (written != write(read(written))) std::abort();

  const Ref<Schedules> schedules = Schedules::Instance();
  for (const auto& response : responses) {
    const std::string before = schedules->toJson().ToString();
    try {
      if (const auto* mail = dynamic_cast<const ResponseMailData*>(response.get()))
        Mailbox(0, mail->mailbox).toJson();
      if (const auto* news = dynamic_cast<const ResponseScheduleData*>(response.get())) {
        schedules->Init(ServerTime(news->nextScheduledRefresh), ServerTime(news->lastUpdated),
                        news->scheduleInstances);
        schedules->LoadSchedulesFromFile(schedules->toJson(), false);
      }
    } catch (const Error&) {
      if (schedules->toJson().ToString() != before) std::abort();
    }
  }
  game.pass(1000);
  schedules->UpdateRiftStatus();
  return 0;
}

#include "base/log.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdio>
#include <thread>

namespace quav {
namespace {

TEST(Log, ListenersHearOtherThreadsOnTheMainOne) {
  struct : Tracked {
    std::string lines;
    void hear(const LogRecord& record) { lines += record.text + " "; }
  } listener;
  Log::setPrinted(false);
  Log::onLog().subscribe(&listener, &decltype(listener)::hear);
  std::thread([] { Log::error("{}", "away"); }).join();
  EXPECT_EQ(listener.lines, "");
  Log::tellWaiting();
  EXPECT_EQ(listener.lines, "away ");
  std::thread([] { Log::error("before"); }).join();
  Log::error("home");
  EXPECT_EQ(listener.lines, "away before home ");
  Log::setPrinted(true);
}

TEST(Log, PrintsWhatIsRoutineOnlyOnRequest) {
  const auto printed = [] {
    testing::internal::CaptureStderr();
    Log::info("loading");
    Log::routineWarning("still {}", "loading");
    Log::warning("the sound is gone");
    return testing::internal::GetCapturedStderr();
  };
  EXPECT_EQ(printed(), "warning: the sound is gone\n");
  Log::setVerbose(true);
  EXPECT_EQ(printed(), "loading\nwarning: still loading\nwarning: the sound is gone\n");
  Log::setVerbose(false);
}

TEST(Log, GoesOnWithoutRoomForItsLines) {
  struct : Tracked {
    std::string lines;
    void hear(const LogRecord& record) { lines += record.text; }
  } listener;
  Log::onLog().subscribe(&listener, &decltype(listener)::hear);
  const int usual = dup(STDERR_FILENO), full = open("/dev/full", O_WRONLY);
  ASSERT_GE(full, 0);
  dup2(full, STDERR_FILENO);
  EXPECT_NO_THROW(Log::error("the disk is full"));
  dup2(usual, STDERR_FILENO);
  close(usual);
  close(full);
  EXPECT_EQ(listener.lines, "the disk is full");
}

}  // namespace
}  // namespace quav

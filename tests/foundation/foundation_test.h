#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/log.h"
#include "engine/assets/bundle_writer.h"
#include "engine/assets/files.h"
#include "engine/engine.h"
#include "engine/platform/temporary_folder.h"

namespace quav {

inline std::vector<std::byte> bytesOf(std::string_view text) {
  const auto bytes = std::as_bytes(std::span(text));
  return {bytes.begin(), bytes.end()};
}

// An engine with folders of its own, and what is logged meanwhile.
class FoundationTest : public testing::Test {
 public:
  FoundationTest() {
    Log::setPrinted(false);
    Log::onLog().subscribe(&listener_, [this](const LogRecord& record) { log.push_back(record.text); });
    restart();
  }
  ~FoundationTest() override {
    engine.reset();
    Log::setPrinted(true);
  }

  // Like starting the program again, with these files of plain data or bytes in its content.
  using Files = std::map<std::string, std::string>;
  void restart(const std::string& bundle = "", const Files& files = {}, const std::string& kind = "data") {
    engine.reset();
    if (!bundle.empty()) {
      BundleWriter writer(bundle);
      for (const auto& [name, text] : files) writer.add(bundle + "/" + name, kind, bytesOf(text));
      writeFile(folder / "content" / (bundle + ".bundle"), writer.write());
    }
    std::filesystem::create_directories(folder / "content");
    engine = std::make_unique<Engine>(EngineOptions{.content = folder / "content", .data = folder / "data"});
    log.clear();
  }
  void frames(int count, double delta = 0.1) {
    while (count-- > 0) engine->frame(delta);
  }

  const TemporaryFolder temporary;
  const std::filesystem::path& folder = temporary.path;
  std::vector<std::string> log;
  std::unique_ptr<Engine> engine;

 private:
  Tracked listener_;
};

}  // namespace quav

#pragma once

#include <chrono>
#include <map>
#include <mutex>
#include <thread>

#include "engine/assets/json_text.h"
#include "engine/assets/manifest.h"
#include "engine/http/local_server.h"
#include "foundation/content/global_lookup_manager.h"
#include "foundation/foundation_test.h"

namespace quav {

struct TestBundle {
  std::vector<std::byte> bytes;
  std::vector<std::string> needs{};
  GlobalBundleData::BundleProperty property{};
};
using TestContent = std::map<std::string, TestBundle>;  // by folder

// With the asset "NAME/text".
inline TestBundle textBundle(const std::string& name, std::string_view text) {
  BundleWriter writer(name);
  writer.add(name + "/text", "bytes", bytesOf(text));
  return {writer.write()};
}

// An app with packaged content, and a content server.
class DeliveryTest : public FoundationTest {
 public:
  using Files = std::map<std::string, std::vector<std::byte>>;
  using DLCError = GlobalLookupManager::DLCError;

  ~DeliveryTest() override { answer("", {}); }

  // The files of one build, as the content builder makes them.
  Files built(const std::string& manifestName, std::uint32_t version, const TestContent& content) {
    Files files;
    GlobalLookupData lookup{version, {}, {}};
    GlobalBundleData properties;
    std::vector<Manifest::Entry> entries;
    Table sizes;
    const auto add = [&](const std::string& file, const std::vector<std::byte>& bytes,
                         std::vector<std::string> needs) {
      files[file] = bytes;
      entries.push_back({file, Hash128::of(bytes), std::move(needs)});
      Table size;
      size["size"] = std::int64_t(bytes.size());
      sizes[file] = std::move(size);
    };
    for (const auto& [name, bundle] : content) {
      const std::string file = name + ".bundle";
      add(file, bundle.bytes, bundle.needs);
      for (const std::string& path :
           Bundle(bundle.bytes, engine->assets().kinds(), engine->assets()).paths()) {
        lookup.GUIDS[path] = {path, path, std::int32_t(lookup.bundleInfo.size())};
      }
      lookup.bundleInfo.push_back({file});
      properties.bundleProperties[file] = bundle.property;
    }
    FieldContext plain;
    BundleWriter master("Assets");
    master.add(std::string(lookupDataPath), "data",
               bytesOf(writeJson(FieldTraits<GlobalLookupData>::write(lookup, plain))));
    master.add(std::string(bundleDataPath), "data",
               bytesOf(writeJson(FieldTraits<GlobalBundleData>::write(properties, plain))));
    add(std::string(masterBundle), master.write(), {});

    BundleWriter manifest(manifestName);
    manifest.add(manifestName + "/manifest", "manifest",
                 bytesOf(writeJson(Manifest(std::move(entries)).write())));
    files[manifestName] = manifest.write();
    files["bundles.json"] = bytesOf(writeJson(sizes));
    return files;
  }

  // Starts the program anew with this content in its package.
  void package(std::uint32_t version, const TestContent& content) {
    for (const auto& [name, bytes] : built("Local", version, content))
      writeFile(folder / "content" / name, bytes);
    restart();
  }
  void serve(std::uint32_t version, const TestContent& content) {
    answer("", built("Server", version, content));
  }
  // One file in place of that of the same name, or all of them.
  void answer(const std::string& name, Files files) {
    const std::scoped_lock lock(mutex_);
    if (name.empty())
      served_ = std::move(files);
    else if (files.empty())
      served_.erase(name);
    else
      served_[name] = files.begin()->second;
  }
  // What was asked of the server since the last call.
  std::vector<std::string> asked() {
    const std::scoped_lock lock(mutex_);
    return std::exchange(asked_, {});
  }

  template <class Condition>
  bool runUntil(const Condition& condition) {
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (!condition()) {
      if (std::chrono::steady_clock::now() > deadline) return false;
      engine->frame(1.0 / 60);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return true;
  }
  void finish(const RoutineHandle& routine) {
    EXPECT_TRUE(runUntil([&] { return !routine.running(); }));
  }

  GlobalLookupManager& manager() { return *GlobalLookupManager::Instance(); }
  std::string url() const { return server_.url("/"); }

 private:
  std::string respond(const std::string& request) {
    const std::string name = request.substr(5, request.find(' ', 5) - 5);
    const std::scoped_lock lock(mutex_);
    asked_.push_back(name);
    const auto file = served_.find(name);
    if (file == served_.end()) return "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n";
    const std::vector<std::byte>& bytes = file->second;
    return fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\n\r\n", bytes.size()) +
           std::string(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  }

  std::mutex mutex_;
  Files served_;
  std::vector<std::string> asked_;
  LocalServer server_{[this](const std::string& request) { return respond(request); }};
};

}  // namespace quav

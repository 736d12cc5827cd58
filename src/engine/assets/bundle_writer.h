#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <vector>

#include "base/value.h"

namespace quav {

// Makes the files that Bundle reads. The same content gives the same bytes.
class BundleWriter {
 public:
  struct Sprite {
    std::string path;
    Value settings;  // by the names of the class's fields; its texture is the picture
  };

  explicit BundleWriter(std::string name) : name_(std::move(name)) {}

  void add(std::string path, std::string kind, std::vector<std::byte> bytes, Table settings = {},
           const std::vector<Sprite>& sprites = {});
  // The asset that the bundle is about.
  void setMain(std::string path) { main_ = std::move(path); }

  std::vector<std::byte> write() const;

  struct File {
    std::string name;
    std::vector<std::byte> bytes;
  };
  // A zip file of just these.
  static std::vector<std::byte> pack(const std::vector<File>& files);

 private:
  std::string name_, main_;
  List index_;
  std::vector<File> files_;
};

}  // namespace quav

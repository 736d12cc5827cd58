#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace quav {

class FileSystem;

// Files of one kind in the folder of an account, such as "journal-12.log".
struct NumberedFiles {
  std::string_view prefix, ending;

  std::string path(const std::string& folder, int number) const;
  std::vector<int> numbers(const FileSystem& files, const std::string& folder) const;  // in order
  int last(const FileSystem& files, const std::string& folder) const;  // -1 when there is none
  void removeBefore(const FileSystem& files, const std::string& folder, int number) const;
};

}  // namespace quav

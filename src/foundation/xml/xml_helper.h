#pragma once

#include <fmt/format.h>

#include <memory>
#include <pugixml.hpp>
#include <string>
#include <string_view>

#include "base/numbers.h"

namespace quav {

// XML files, and attributes that hold more than text. Elements are found and added with pugixml's own
// operations.
struct XmlHelper {
  using Document = std::unique_ptr<pugi::xml_document>;

  // All log what went wrong, and give none or false.
  static Document LoadXmlDoc(const std::string& location);  // as VFS names files, or a path of the system
  static Document LoadXmlFromResource(const std::string& path);  // a file of the content, "settings/words"
  static bool SaveXmlDoc(const pugi::xml_document& document, const std::string& location);

  // The default is for an attribute that is missing or, for a number, that does not read.
  static std::string ReadString(pugi::xml_node element, const char* name,
                                const std::string& defaultValue = "") {
    // The library's own default would also take the place of an empty text that was just written.
    const pugi::xml_attribute attribute = element.attribute(name);
    return attribute ? attribute.value() : defaultValue;
  }
  // Only "1", "true", "True" and "TRU" are true.
  static bool ReadBool(pugi::xml_node element, const char* name, bool defaultValue = false);
  template <class T>
  static T ReadNumber(pugi::xml_node element, const char* name, T defaultValue = 0) {
    return readNumber<T>(element.attribute(name).value()).value_or(defaultValue);
  }

  static void WriteString(pugi::xml_node element, const char* name, const std::string& value);
  static void WriteBool(pugi::xml_node element, const char* name, bool value) {
    WriteString(element, name, value ? "1" : "0");
  }
  // Reads back as the same number.
  template <class T>
  static void WriteNumber(pugi::xml_node element, const char* name, T value) {
    WriteString(element, name, fmt::format("{}", value));
  }
};

}  // namespace quav

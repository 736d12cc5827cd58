#include "foundation/xml/xml_helper.h"

#include <filesystem>
#include <sstream>

#include "base/log.h"
#include "engine/assets/assets.h"
#include "engine/assets/files.h"
#include "engine/assets/plain_assets.h"
#include "engine/engine.h"
#include "foundation/files/vfs.h"

namespace quav {
namespace {

XmlHelper::Document parse(std::span<const std::byte> bytes, const std::string& name) {
  auto document = std::make_unique<pugi::xml_document>();
  const pugi::xml_parse_result result = document->load_buffer(bytes.data(), bytes.size());
  if (result) return document;
  Log::info("ERROR: Couldn't parse file: '{}'\n{}\n", name, result.description());
  return nullptr;
}

}  // namespace

XmlHelper::Document XmlHelper::LoadXmlDoc(const std::string& location) {
  try {
    if (const auto file = VFS::ReadFile(location)) return parse(*file, location);
    if (std::filesystem::is_regular_file(location)) return parse(readFile(location), location);
  } catch (const std::exception& failure) {
    Log::error("{}", failure.what());
  }
  Log::info("ERROR: Couldn't open file: '{}'\n", location);
  return nullptr;
}

XmlHelper::Document XmlHelper::LoadXmlFromResource(const std::string& path) {
  if (const auto file = Engine::current().assets().find<BytesAsset>(path)) return parse(file->bytes(), path);
  Log::info("ERROR: Couldn't open file: '{}'\n", path);
  return nullptr;
}

bool XmlHelper::SaveXmlDoc(const pugi::xml_document& document, const std::string& location) {
  try {
    std::ostringstream text;
    document.save(text);
    VFS::WriteFile(location, std::as_bytes(std::span(text.view())));
    return true;
  } catch (const std::exception& failure) {
    Log::info("ERROR: Couldn't save file: '{}'\n{}\n", location, failure.what());
    return false;
  }
}

bool XmlHelper::ReadBool(pugi::xml_node element, const char* name, bool defaultValue) {
  const pugi::xml_attribute attribute = element.attribute(name);
  if (!attribute) return defaultValue;
  const std::string_view value = attribute.value();
  return value == "1" || value == "true" || value == "True" || value == "TRU";
}

void XmlHelper::WriteString(pugi::xml_node element, const char* name, const std::string& value) {
  pugi::xml_attribute attribute = element.attribute(name);
  if (!attribute) attribute = element.append_attribute(name);
  attribute.set_value(value.c_str());
}

}  // namespace quav

#include "tools/content_builder/content_folder.h"

#include <algorithm>
#include <array>
#include <utility>

#include "base/log.h"
#include "engine/assets/asset_kinds.h"
#include "engine/assets/bundle_writer.h"
#include "engine/assets/files.h"
#include "engine/assets/json_text.h"
#include "foundation/content/lookup_data.h"
#include "tools/content_builder/catalogue_check.h"
#include "tools/content_builder/figures.h"
#include "tools/content_builder/pictures.h"
#include "tools/content_builder/score.h"
#include "tools/content_builder/source_error.h"
#include "tools/content_builder/strict_json.h"
#include "tools/content_builder/synthesiser.h"

namespace quav {
namespace {

constexpr std::string_view pictureSettings = "sprites";  // the kind of the folder's own sprites.json

// Sources that are played while building.
constexpr std::string_view scoreKind = "score", voiceKind = "voice";

// The index of the catalogue: for each kind the files that define it.
constexpr std::string_view catalogueKind = "all_data";

// Sources that are made from others.
constexpr std::string_view variantKind = "variant", figuresKind = "figures";

constexpr std::array<std::pair<std::string_view, std::string_view>, 8> kindsByEnding{{
    {".png", "texture"},
    {".svg", "texture"},
    {".ogg", "sound"},
    {".wav", "sound"},
    {".flac", "sound"},
    {".ttf", "font"},
    {".otf", "font"},
    {".glsl", "shader"},
}};

bool isJson(const std::filesystem::path& file) { return file.extension() == ".json"; }

// "tree.template.json" is the template "tree", and "tree.json" the data "tree".
std::pair<std::filesystem::path, std::string> nameAndKind(const std::filesystem::path& file) {
  if (file == "sprites.json") return {file, std::string(pictureSettings)};
  if (file == "figures.json") return {file, std::string(figuresKind)};
  const std::filesystem::path stem = file.parent_path() / file.stem();
  if (isJson(file)) {
    if (!stem.has_extension()) return {stem, "data"};
    return {stem.parent_path() / stem.stem(), stem.extension().string().substr(1)};
  }
  const auto kind =
      std::ranges::find(kindsByEnding, file.extension(), &decltype(kindsByEnding)::value_type::first);
  return {stem, std::string(kind == kindsByEnding.end() ? "bytes" : kind->second)};
}

void collectTexts(const Value& value, std::set<std::string>& texts) {
  if (value.isText()) texts.insert(value.text());
  if (value.isList()) {
    for (const Value& element : value.list()) collectTexts(element, texts);
  }
  if (value.isTable()) {
    for (const auto& [key, member] : value.table()) collectTexts(member, texts);
  }
}

std::string_view textOf(std::span<const std::byte> bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

// A text that lacks a language would show its key.
void checkLanguages(const Value& texts) {
  const auto languages = [](const Value& text) {
    std::set<std::string> written;
    if (!text.isTable()) return written;
    for (const auto& [language, translation] : text.table()) {
      if (translation.isText() && !translation.text().empty()) written.emplace(language);
    }
    return written;
  };
  const Table& all = texts.table();
  for (const auto& [key, text] : all) {
    const auto& [first, example] = *all.begin();
    if (languages(text) != languages(example) || languages(text).empty())
      throw WordError(key, fmt::format("{} is written in other languages than {}", key, first));
  }
}

std::string notePath(const std::string& voice, int note) { return fmt::format("{}/{}", voice, note); }

// While sources are checked one by one, none may need another.
struct NoOthers : ContentContext {
  std::shared_ptr<Asset> asset(const std::string& path, const Type&) override { throw NotFoundError(path); }
};

}  // namespace

ContentFolder::ContentFolder(const std::filesystem::path& folder) : name_(folder.filename().string()) {
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    const std::string fileName = entry.path().filename().string();
    if (!entry.is_regular_file() || fileName.starts_with('.') || fileName.ends_with('~')) continue;
    auto [name, kind] = nameAndKind(entry.path().lexically_relative(folder));
    sources_.push_back(
        {entry.path(), name_ + "/" + name.generic_string(), std::move(kind), readFile(entry.path())});
  }
  std::ranges::sort(sources_, {}, &Source::file);
  addVariants();
}

// "ruby.variant.json" makes of everything that belongs to another monster, say, the same with other colours:
// { "of": "island/pip", "colors": { "#00ff00": "#ff0000" } }. What ruby has of its own takes the place of it.
void ContentFolder::addVariants() {
  const auto replace = [](std::string& text, const std::string& from, const std::string& to) {
    for (std::size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size())
      text.replace(at, from.size(), to);
  };
  std::vector<Source> added;
  for (const Source& variant : sources_) {
    if (variant.kind != variantKind) continue;
    const Value data = parseJson(variant.bytes);
    const Value* of = data.table().find("of");
    if (!of) throw SourceError(variant.file, 1, "a variant needs \"of\", the path of the original");
    const Value* colors = data.table().find("colors");
    const Table others = colors ? colors->table() : Table();
    const std::string& original = of->text();
    for (const Source& source : sources_) {
      if (source.path != original && !source.path.starts_with(original + "/")) continue;
      Source copy = source;
      copy.path.replace(0, original.size(), variant.path);
      const auto isSame = [&](const Source& own) { return own.path == copy.path && own.kind == copy.kind; };
      if (std::ranges::any_of(sources_, isSame)) continue;
      std::string text(reinterpret_cast<const char*>(source.bytes.data()), source.bytes.size());
      replace(text, original, variant.path);
      // All at once, so that colours can change places.
      for (std::size_t at = 0; (at = text.find('#', at)) != text.npos; ++at) {
        for (const auto& [color, other] : others) {
          if (text.compare(at, color.size(), color) != 0) continue;
          text.replace(at, color.size(), other.text());
          break;
        }
      }
      const auto bytes = std::as_bytes(std::span(text));
      copy.bytes.assign(bytes.begin(), bytes.end());
      added.push_back(std::move(copy));
    }
  }
  std::ranges::move(added, std::back_inserter(sources_));
}

std::span<const std::byte> ContentFolder::read(const std::string& path, const std::string& kind) const {
  for (const Source& source : sources_) {
    if (source.path == path && source.kind == kind) return source.bytes;
  }
  throw NotFoundError(fmt::format("there is no {} {}", kind, path));
}

Hash128 ContentFolder::hash() const {
  std::string all;
  for (const Source& source : sources_) {
    all += fmt::format("{}\n{}\n", source.file.filename().string(), source.path);
    all += Hash128::of(source.bytes).text();
  }
  return Hash128::of(all);
}

std::set<std::string> ContentFolder::assetPaths() const {
  std::set<std::string> paths;
  for (const Source& source : sources_) {
    paths.insert(source.path);
    if (source.kind == figuresKind) paths.merge(figurePaths(parseJson(source.bytes), name_));
    if (source.kind != voiceKind) continue;
    for (const int note : voiceNotes(parseJson(source.bytes))) paths.insert(notePath(source.path, note));
  }
  return paths;
}

std::set<std::string> ContentFolder::texts() const {
  std::set<std::string> texts;
  for (const Source& source : sources_) {
    if (isJson(source.file)) collectTexts(parseJson(source.bytes), texts);
  }
  return texts;
}

bool ContentFolder::checkReferences(const GlobalLookupData& lookup,
                                    const std::set<std::string, std::less<>>& folders) const {
  // Some name what others begin with, such as a drawing by whose layers a rig goes.
  const auto exists = [&](const std::string& path) {
    const auto isPartOfIt = [&](const auto& asset) {
      return asset.first.starts_with(path) &&
             (asset.first[path.size()] == '|' || asset.first[path.size()] == '/');
    };
    return lookup.GetPath(path) || std::ranges::any_of(lookup.GUIDS, isPartOfIt);
  };
  bool areAllThere = true;
  for (const Source& source : sources_) {
    std::set<std::string> texts;
    if (isJson(source.file)) collectTexts(parseJson(source.bytes), texts);
    for (const std::string& text : texts) {
      const std::string path = text.substr(text.starts_with('@') ? 1 : 0);
      const auto slash = path.find('/');
      if (slash == path.npos || path.find(' ') != path.npos) continue;
      if (!text.starts_with('@') && !folders.contains(path.substr(0, slash))) continue;
      if (text.starts_with('@') ? lookup.GetPath(path) != nullptr : exists(path)) continue;
      Log::error(
          "{}",
          SourceError::atWord(source.file, textOf(source.bytes), text, "there is no asset " + path).what());
      areAllThere = false;
    }
  }
  return areAllThere;
}

bool ContentFolder::checkCatalogue(const Value& catalogue) const {
  CatalogueCheck check;
  for (const auto& [kind, files] : catalogue.table()) {
    for (const Value& file : files.isList() ? files.list() : List{files}) {
      for (const Source& source : sources_) {
        if (!file.isText() || source.path != file.text() || source.kind != "data") continue;
        check.add(kind, source.file, source.bytes);
      }
    }
  }
  const std::vector<SourceError> problems = check.problems();
  for (const SourceError& problem : problems) Log::error("{}", problem.what());
  return problems.empty();
}

std::vector<std::byte> ContentFolder::build(const AssetKinds& kinds) const {
  BundleWriter bundle(name_);
  Pictures pictures(name_);
  bool failed = false;
  const auto guarded = [&](const Source& source, const auto& work) {
    try {
      work();
    } catch (const SourceError& error) {
      Log::error("{}", error.what());
      failed = true;
    } catch (const WordError& error) {
      Log::error("{}",
                 SourceError::atWord(source.file, textOf(source.bytes), error.word, error.what()).what());
      failed = true;
    } catch (const std::exception& error) {
      Log::error("{}", SourceError(source.file, textOf(source.bytes), error).what());
      failed = true;
    }
  };

  for (const Source& source : sources_) {
    if (source.kind == pictureSettings) {
      guarded(source, [&] { pictures.readSettings(source.file, source.bytes, assetPaths()); });
    }
  }
  std::set<std::pair<std::string, std::string>> known;
  for (const Source& source : sources_) {
    if (source.kind == pictureSettings || source.kind == variantKind) continue;
    guarded(source, [&] {
      if (!known.emplace(source.path, source.kind).second) {
        throw ArgumentError(fmt::format("there is another {} {}", source.kind, source.path));
      }
      if (source.kind == "texture") return pictures.add(source.file, source.path, source.bytes);

      const Value data = isJson(source.file) ? parseStrictJson(source.bytes) : Value();
      if (source.kind == figuresKind) {
        const auto reader = [this](const auto& path, const auto& kind) { return read(path, kind); };
        for (const auto& [path, svg] : drawFigures(data, name_, reader)) {
          pictures.addFigure(path, std::as_bytes(std::span(svg)));
        }
        return;
      }
      if (source.kind == scoreKind) return bundle.add(source.path, "bytes", writeMidi(data));
      if (source.kind == voiceKind) {
        for (auto& [note, sound] : singNotes(data)) {
          const std::string path = notePath(source.path, note);
          // A recording of the note goes before the synthesiser.
          const bool isRecorded = std::ranges::any_of(
              sources_, [&](const Source& other) { return other.path == path && other.kind == "sound"; });
          if (!isRecorded) bundle.add(path, "sound", std::move(sound));
        }
        return;
      }
      if (source.kind == "texts") checkLanguages(data);
      if (source.kind == catalogueKind) failed |= !checkCatalogue(data);
      const AssetKind* kind = kinds.find(source.kind);
      if (kind && kind->thread == AssetKind::Thread::any) {
        NoOthers others;
        if (!kind->decode({source.path, source.bytes, Table(), nullptr, others}))
          throw FormatError("the file is damaged");
      }
      bundle.add(source.path, source.kind, source.bytes);
    });
  }
  if (failed) throw Error(fmt::format("the bundle {} was not built", name_));
  pictures.write(bundle);
  return bundle.write();
}

}  // namespace quav

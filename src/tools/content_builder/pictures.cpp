#include "tools/content_builder/pictures.h"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>

#include "tools/content_builder/atlas.h"
#include "tools/content_builder/source_error.h"
#include "tools/content_builder/strict_json.h"
#include "tools/content_builder/svg.h"

namespace quav {
void SpriteSettings::describe(TypeBuilder<SpriteSettings>& type) {
  type.fields<&SpriteSettings::rect, &SpriteSettings::pivot, &SpriteSettings::border>();
}

void PictureSettings::describe(TypeBuilder<PictureSettings>& type) {
  type.base<SpriteSettings>();
  type.fields<&PictureSettings::scale, &PictureSettings::unit, &PictureSettings::atlas,
              &PictureSettings::layers, &PictureSettings::texture, &PictureSettings::secondaryTextures,
              &PictureSettings::sprites>();
}

void Pictures::readSettings(const std::filesystem::path& file, std::span<const std::byte> bytes,
                            const std::set<std::string>& assets) {
  FieldContext plain;
  std::string word;  // the one that is being read
  try {
    Table defaults, pictures;
    const Value all = parseStrictJson(bytes);
    for (const auto& [key, value] : all.table()) {
      word = key;
      if (key == "pictures")
        pictures = value.table();
      else
        defaults[key] = value;
    }
    FieldTraits<PictureSettings>::read(defaults_, defaults, plain);
    for (const auto& [name, value] : pictures) {
      word = name;
      const std::string path = folder_ + "/" + name;
      if (!assets.contains(path)) throw NotFoundError("there is no picture " + path);
      PictureSettings& settings = settings_[path] = defaults_;
      FieldTraits<PictureSettings>::read(settings, value, plain);
      if (!(settings.scale > 0 && settings.unit > 0)) throw RangeError("scale and unit must be above 0");
      if (!settings.sprites.isNull()) {
        for (const auto& [part, partValue] : settings.sprites.table()) {
          word = part;
          SpriteSettings& sprite = settings.parts.emplace_back(part, settings).second;
          FieldTraits<SpriteSettings>::read(sprite, partValue, plain);
        }
      }
      if (!settings.secondaryTextures.isNull()) {
        for (const Value& secondary : settings.secondaryTextures.list()) {
          if (const Value* texture = secondary.table().find("texture")) unpacked_.insert(texture->text());
        }
      }
    }
  } catch (const Error& error) {
    throw SourceError::atWord(file, {reinterpret_cast<const char*>(bytes.data()), bytes.size()}, word,
                              error.what());
  }
}

void Pictures::add(const std::filesystem::path& file, std::string path, std::span<const std::byte> bytes) {
  const auto known = settings_.find(path);
  const PictureSettings& settings = known == settings_.end() ? defaults_ : known->second;
  if (file.extension() != ".svg") {
    auto picture = decodePng(bytes);
    if (!picture) throw FormatError("the picture is damaged");
    add(std::move(path), settings, std::move(*picture));
  } else if (settings.layers) {
    for (const std::string& group : groupsOf(bytes)) {
      add(path + "|" + group, settings, drawSvg(bytes, settings.scale, group));
    }
  } else {
    add(std::move(path), settings, drawSvg(bytes, settings.scale));
  }
}

void Pictures::addFigure(std::string path, std::span<const std::byte> svg) {
  PictureSettings settings;
  settings.scale = defaults_.scale;
  settings.atlas = false;
  add(std::move(path), settings, drawSvg(svg, settings.scale));
}

void Pictures::add(std::string path, const PictureSettings& settings, Picture picture) {
  const IVec2 size = picture.size;
  // Most of a layer is clear.
  const IVec2 offset = settings.layers ? cropToVisible(picture) : IVec2(0);
  spreadColors(picture);
  sources_.push_back({std::move(path), std::move(picture), settings, size, offset});
}

bool Pictures::standsAlone(const Source& source) const {
  const PictureSettings& settings = source.settings;
  return !settings.atlas || !settings.texture.isNull() || !settings.secondaryTextures.isNull() ||
         unpacked_.contains(source.path) ||
         std::max(source.picture.size.x, source.picture.size.y) > largestInAtlas;
}

void Pictures::write(BundleWriter& bundle) const {
  std::vector<const Source*> shared;
  std::map<std::string_view, std::vector<const Source*>> drawings;  // the layers of each
  for (const Source& source : sources_) {
    const std::string_view path = source.path;
    if (standsAlone(source)) {
      const Value& texture = source.settings.texture;
      bundle.add(source.path, "texture", encodePng(source.picture),
                 texture.isNull() ? Table() : texture.table(), spritesOf(source, IVec2(0), false));
    } else if (source.settings.layers) {
      drawings[path.substr(0, path.find('|'))].push_back(&source);
    } else {
      shared.push_back(&source);
    }
  }

  int pages = 0;
  const auto pack = [&](const std::vector<const Source*>& sources, auto&& packer) {
    std::vector<const Picture*> pictures;
    for (const Source* source : sources) pictures.push_back(&source->picture);
    const Atlas atlas = packer(pictures);
    std::vector<std::vector<BundleWriter::Sprite>> sprites(atlas.pages.size());
    for (std::size_t i = 0; i < sources.size(); ++i) {
      const auto [page, corner] = atlas.places[i];
      std::ranges::move(spritesOf(*sources[i], corner, true), std::back_inserter(sprites[page]));
    }
    for (std::size_t page = 0; page < atlas.pages.size(); ++page) {
      bundle.add(fmt::format("{}/atlas-{}", folder_, pages++), "texture", encodePng(atlas.pages[page]), {},
                 sprites[page]);
    }
  };
  pack(shared, packAtlas);
  // Whoever shows a layer shows the others too, but seldom another drawing.
  for (const auto& [name, layers] : drawings)
    pack(layers, [&](const auto& pictures) { return packTogether(name, pictures); });
}

std::vector<BundleWriter::Sprite> Pictures::spritesOf(const Source& source, IVec2 corner, bool packed) {
  std::vector<BundleWriter::Sprite> sprites{sprite(source.path, source, source.settings, corner, packed)};
  for (const auto& [name, settings] : source.settings.parts) {
    sprites.push_back(sprite(source.path + "|" + name, source, settings, corner, packed));
  }
  return sprites;
}

// As the class Sprite describes itself: in pixels of the texture, in which the picture stands at `corner`.
BundleWriter::Sprite Pictures::sprite(std::string path, const Source& source, const SpriteSettings& settings,
                                      IVec2 corner, bool packed) {
  const float scale = source.settings.scale;
  const Vec2 picture(source.picture.size), start(corner), full(source.size), offset(source.offset);
  Rect rect{start.x - offset.x, start.y - offset.y, full.x, full.y};
  Rect visible{start.x, start.y, picture.x, picture.y};
  if (const Rect& part = settings.rect; part.width > 0) {
    rect = {start.x + part.x * scale, start.y + part.y * scale, part.width * scale, part.height * scale};
    visible = rect;
  }
  FieldContext plain;
  Table table;
  table["rect"] = FieldTraits<Rect>::write(rect, plain);
  table["textureRect"] = FieldTraits<Rect>::write(visible, plain);
  table["offset"] = FieldTraits<Vec2>::write({visible.x - rect.x, visible.y - rect.y}, plain);
  table["pivot"] = FieldTraits<Vec2>::write(settings.pivot * Vec2(rect.width, rect.height), plain);
  table["border"] = FieldTraits<Vec4>::write(settings.border * scale, plain);
  table["pixelsPerUnit"] = scale * source.settings.unit;
  table["density"] = scale;
  table["packed"] = packed;
  if (settings.rect.width <= 0 && !source.settings.layers) {
    table["opaque"] = FieldTraits<Rect>::write(opaquePart(source.picture), plain);
    const auto [grid, cells] = visibleCells(source.picture);
    if (!cells.empty()) {
      table["grid"] = FieldTraits<IVec2>::write(grid, plain);
      table["cells"] = FieldTraits<std::vector<int>>::write(cells, plain);
    }
  }
  const Value& secondary = source.settings.secondaryTextures;
  if (!secondary.isNull()) table["secondaryTextures"] = secondary;
  return {std::move(path), std::move(table)};
}

}  // namespace quav

#include "tools/content_builder/figures.h"

#include <fmt/format.h>

#include <pugixml.hpp>
#include <sstream>

#include "base/error.h"
#include "base/type.h"
#include "engine/assets/json_text.h"
#include "engine/math.h"
#include "tools/content_builder/source_error.h"

namespace quav {
namespace {

constexpr float side = 128;

struct Figure {
  static void describe(TypeBuilder<Figure>& type) {
    type.fields<&Figure::face, &Figure::back, &Figure::images>();
  }
  Vec3 face{0};  // its middle, and how far it reaches; without one there is no portrait
  std::string back = "#fff3d9";
  Value images = Table();
};

const Value& member(const Value& table, const char* name) {
  if (const Value* value = table.table().find(name)) return *value;
  throw NotFoundError(std::string("there is no ") + name);
}

// A drawing without what is not seen at rest.
struct Body {
  std::string style;  // that all parts share
  Vec2 size;
  std::string parts;
};

Body readBody(const Value& rig, std::span<const std::byte> drawing, const Table& images) {
  pugi::xml_document document;
  if (!document.load_buffer(drawing.data(), drawing.size())) throw FormatError("the drawing is damaged");
  const pugi::xml_node svg = document.document_element();
  Body body;
  for (const pugi::xml_attribute attribute : svg.attributes()) {
    const std::string_view name = attribute.name();
    if (name != "viewBox" && name != "xmlns")
      body.style += fmt::format(" {}=\"{}\"", name, attribute.value());
  }
  FieldContext plain;
  FieldTraits<Vec2>::read(body.size, member(rig, "size"), plain);

  const Value* moves = rig.table().find("moves");
  std::ostringstream parts;
  for (const Value& part : member(rig, "parts").list()) {
    const std::string& name = member(part, "name").text();
    const Value* shown = part.table().find("images");
    const Value* move = moves ? moves->table().find(name) : nullptr;
    const Value* opacity = move ? move->table().find("opacity") : nullptr;
    const bool isHidden = opacity && opacity->isNumber() && opacity->number() == 0;
    if (!shown || isHidden || name == "shadow") continue;
    const Value* image = images.find(name);
    const std::string& group = shown->list().at(image ? image->integer() : 0).text();
    const pugi::xml_node node = svg.find_child_by_attribute("g", "id", group.c_str());
    if (!node) throw NotFoundError("its rig names a part that the drawing lacks: " + group);
    node.print(parts, "", pugi::format_raw);
  }
  body.parts = parts.str();
  return body;
}

std::string picture(const std::string& content) {
  return fmt::format(R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {0} {0}">{1}</svg>)svg", side,
                     content);
}

std::string icon(const Body& body) {
  const float scale = side / std::max(body.size.x, body.size.y);
  const Vec2 corner = (Vec2(side) - body.size * scale) * 0.5f;
  return picture(fmt::format(R"svg(<g transform="translate({} {}) scale({})"{}>{}</g>)svg", corner.x,
                             corner.y, scale, body.style, body.parts));
}

std::string portrait(const Body& body, const Figure& figure) {
  constexpr float middle = side / 2, radius = middle - 4;
  const float scale = radius / figure.face.z;
  const std::string disc = fmt::format(R"svg(<circle cx="{0}" cy="{0}" r="{1}")svg", middle, radius);
  return picture(fmt::format(
      R"svg(<clipPath id="disc">{0}/></clipPath>{0} fill="{1}"/>)svg"
      R"svg(<g clip-path="url(#disc)"><g transform="translate({2} {3}) scale({4})"{5}>{6}</g></g>)svg"
      R"svg({0} fill="none" stroke="#2f2554" stroke-width="4"/>)svg",
      disc, figure.back, middle - figure.face.x * scale, middle - figure.face.y * scale, scale, body.style,
      body.parts));
}

}  // namespace

std::set<std::string> figurePaths(const Value& figures, const std::string& folder) {
  std::set<std::string> paths;
  for (const auto& [name, figure] : figures.table()) {
    paths.insert(fmt::format("{}/{}/icon", folder, name));
    if (figure.table().contains("face")) paths.insert(fmt::format("{}/{}/portrait", folder, name));
  }
  return paths;
}

std::map<std::string, std::string> drawFigures(const Value& figures, const std::string& folder,
                                               const SourceReader& read) {
  std::map<std::string, std::string> pictures;
  const auto draw = [&](const std::string& name, const Value& value) {
    Figure figure;
    FieldContext plain;
    FieldTraits<Figure>::read(figure, value, plain);
    const std::string path = folder + "/" + name;
    const Value rig = parseJson(read(path + "/rig", "data"));
    const Body body = readBody(rig, read(member(rig, "drawing").text(), "texture"), figure.images.table());
    pictures[path + "/icon"] = icon(body);
    if (!value.table().contains("face")) return;
    if (!(figure.face.z > 0)) throw RangeError("a face must reach somewhere");
    pictures[path + "/portrait"] = portrait(body, figure);
  };
  for (const auto& [name, value] : figures.table()) {
    try {
      draw(name, value);
    } catch (const Error& error) {
      throw WordError(name, fmt::format("{}: {}", name, error.what()));
    }
  }
  return pictures;
}

}  // namespace quav

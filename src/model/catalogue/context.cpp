#include "model/catalogue/context.h"

#include "foundation/xml/xml_helper.h"

namespace quav {
namespace {

std::vector<ContextButton> buttonsIn(pugi::xml_node list) {
  std::vector<ContextButton> buttons;
  for (const pugi::xml_node button : list.children()) {
    if (button.type() == pugi::node_element) buttons.emplace_back(button);
  }
  return buttons;
}

}  // namespace

ContextButton::ContextButton(pugi::xml_node element)
    : id(XmlHelper::ReadString(element, "id")),
      imageName(XmlHelper::ReadString(element, "imageName")),
      imageAtlas(XmlHelper::ReadString(element, "imageAtlas")),
      function(XmlHelper::ReadString(element, "function")),
      parameters(XmlHelper::ReadString(element, "parameters")) {}

Context::Context(pugi::xml_node element)
    : id(XmlHelper::ReadString(element, "id")),
      visibleButtons_(buttonsIn(element.child("visible"))),
      hiddenButtons_(buttonsIn(element.child("hidden"))) {}

}  // namespace quav

#pragma once

#include <pugixml.hpp>
#include <string>
#include <vector>

namespace quav {

// A button of the context bar, as an XML element tells of it.
struct ContextButton {
  explicit ContextButton(pugi::xml_node element);

  const std::string id, imageName, imageAtlas, function, parameters;
};

// What the context bar offers in one situation, written as XML. The bar itself works with a ContextStatic.
//
//   <context id="monster">
//     <visible><button id="sell" imageName="coin" imageAtlas="hud" function="SellEntity"/></visible>
//     <hidden/>
//   </context>
class Context {
 public:
  explicit Context(pugi::xml_node element);

  // Copies.
  std::vector<ContextButton> VisibleButtonArray() const { return visibleButtons_; }
  std::vector<ContextButton> HiddenButtonArray() const { return hiddenButtons_; }

  const std::string id;

 private:
  std::vector<ContextButton> visibleButtons_, hiddenButtons_;
};

}  // namespace quav

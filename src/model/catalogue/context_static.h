#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"

namespace quav {

class AudioClip;
class Sprite;
class Template;

// A button of the context bar. The asset's name is the button's name.
class ContextButtonStatic : public Asset {
 public:
  static void describe(TypeBuilder<ContextButtonStatic>& type);

  std::string Label;  // a localization key
  std::shared_ptr<Sprite> Icon;
  std::string LuaFunction;  // the bar's action that it runs
  std::vector<std::shared_ptr<Template>> Attachments;
  std::shared_ptr<AudioClip> SoundOnClick;
};

// What the context bar offers in one situation.
class ContextStatic : public Asset {
 public:
  using Buttons = std::vector<std::shared_ptr<ContextButtonStatic>>;

  static void describe(TypeBuilder<ContextStatic>& type);

  bool ContainsButton(std::string_view buttonName) const;  // not asking those for development

  std::string Name;
  bool RequiresSelection = false;
  Buttons VisibleButtons, HiddenButtons, DevelopmentOnlyButtons;
};

}  // namespace quav

#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "engine/assets/asset.h"
#include "engine/scene/component_types.h"
#include "engine/scene/scene_object.h"

namespace quav {

// An object tree as data, from which the scene gets as many copies as it likes:
//
//   {
//     "name": "Reward", "position": [0, 40, 0],
//     "components": {
//       "RewardCard": { "amount": 5, "title": "Title:Label" },
//       "TweenScale appear": { "from": [0, 0, 1], "duration": 0.3 }
//     },
//     "children": [
//       { "name": "Title", "components": { "Label": { "text": "Well done!" } } },
//       { "template": "ui/button", "name": "Take",
//         "components": { "Button": { "clicked": "Collect" } }, "set": { "Label:Label.text": "Take it" } }
//     ]
//   }
//
// A component stands under its class; a word after it tells two of one class apart. A child that names
// another template is a copy of that one, changed by what else stands there: its children of the same names
// are changed, others are added. "set" reaches a single field of an object further down. A component of a
// derived class takes the place of the one that was there, with its settings.
//
// A reference names an object by path: "Title/Icon" below the object that holds it, "../Take" beside it, "."
// for itself, "/Title" from the template's root; then a component after a colon, and an operation after a
// dot: "/:RewardCard.Collect". An operation alone is that of the nearest component from there up that has it.
// Inside a copy the references point into that copy.
//
// A reference that nobody sets finds the nearest object below of its own name: `buyText_` finds "Buy text",
// and there the first component that fits, perhaps further down. `null` keeps it empty.
class Template final : public Asset {
 public:
  struct Node;

  // Throws when the data is no object tree at all. Everything else that is wrong with it (a class, field,
  // operation, object or asset that does not exist) is left out of the copies and found by `check`.
  Template(std::string name, const Value& tree, const ComponentTypes& types, ContentContext& content);
  ~Template() override;

  // A copy stands at its parent's origin unless the template says otherwise, and on its parent's layer. Every
  // component has had its OnCreated when this returns.
  SceneObject& copy(Scene& scene, SceneObject* parent = nullptr) const;

  // What is wrong with the template, a line each, naming template, object and name.
  std::vector<std::string> check(Scene& scene) const;

  const Node& root() const { return *root_; }

 private:
  class Copying;
  std::unique_ptr<Node> root_;
  std::vector<std::string> problems_;  // found while reading
};

// What references in templates can name besides assets.
class ObjectContext : public ContentContext {
 public:
  virtual SceneObject& object(std::string_view path) = 0;
  // The component that the text names, or the first on the object that `fits`.
  virtual Component& component(std::string_view reference, bool (*fits)(const Component&)) = 0;
  // The nearest component from the holder up that has the operation.
  virtual Component& componentWith(std::string_view operation) = 0;
  // The nearest object below the holder with the name of that field, and a fitting component on it or further
  // down; none when there is none.
  virtual SceneObject* objectNamed(std::string_view field) = 0;
  virtual Component* componentNamed(std::string_view field, bool (*fits)(const Component&)) = 0;
  virtual void addProblem(std::string problem) = 0;

  static ObjectContext& of(FieldContext& context);
};

template <>
struct FieldTraits<Ref<SceneObject>> {
  static void read(Ref<SceneObject>& field, const Value& value, FieldContext& context) {
    field = value.isNull() ? nullptr : &ObjectContext::of(context).object(value.text());
  }
  static void findByName(Ref<SceneObject>& field, const std::string& name, FieldContext& context) {
    if (!field.isSet()) field = ObjectContext::of(context).objectNamed(name);
  }
  static Value write(const Ref<SceneObject>& field, FieldContext&) {
    return field ? Value(field->name()) : Value();
  }
};

template <class T>
  requires std::is_base_of_v<Component, T>
struct FieldTraits<Ref<T>> {
  static void read(Ref<T>& field, const Value& value, FieldContext& context) {
    if (value.isNull()) return void(field = nullptr);
    Component& component = ObjectContext::of(context).component(value.text(), fits);
    field = dynamic_cast<T*>(&component);
    if (!field) throw CastError(value.text() + " is no " + typeOf<T>().name());
  }
  static void findByName(Ref<T>& field, const std::string& name, FieldContext& context) {
    if (!field.isSet()) field = dynamic_cast<T*>(ObjectContext::of(context).componentNamed(name, fits));
  }
  static Value write(const Ref<T>& field, FieldContext&) {
    return field ? Value(field->object().name()) : Value();
  }

 private:
  static bool fits(const Component& candidate) { return dynamic_cast<const T*>(&candidate); }
};

// One operation that an event of a template calls: "Close", "Panel:Menu.Close", or with an argument
// { "call": "Choose", "with": 2 }. Without one of its own the operation gets the event's first, if it takes
// any.
struct Binding {
  Binding(const Value& value, FieldContext& context);
  void call(const Value& eventArgument) const;

  Ref<Component> target;
  const Type::Operation* operation = nullptr;
  Value argument;
  bool hasArgument = false;
};

// The events of components: one binding or a list of them.
template <class... Args>
struct FieldTraits<Event<Args...>> {
  static void read(Event<Args...>& field, const Value& value, FieldContext& context) {
    const List bindings = value.isList() ? value.list() : List{value};
    for (const Value& one : bindings) {
      const Binding binding(one, context);
      field.subscribe(binding.target.get(), [binding](Args... args) { binding.call(firstOf(args...)); });
    }
  }
  static Value write(const Event<Args...>&, FieldContext&) { return {}; }

 private:
  static Value firstOf() { return {}; }
  template <class First, class... Rest>
  static Value firstOf(const First& first, const Rest&...) {
    if constexpr (requires(FieldContext& context) { FieldTraits<First>::write(first, context); }) {
      FieldContext plain;
      return FieldTraits<First>::write(first, plain);
    } else {
      return {};
    }
  }
};

}  // namespace quav

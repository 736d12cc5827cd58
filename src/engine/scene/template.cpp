#include "engine/scene/template.h"

#include <deque>
#include <optional>
#include <ranges>

#include "base/containers.h"
#include "base/log.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/graphics/layers.h"
#include "engine/scene/scene.h"

namespace quav {

// One object of the tree. Other templates inside this one are already part of it.
struct Template::Node {
  struct Setting {
    const Type::Field* field;
    Value value;
    int templatesUp;  // whose root "/" means: a setting from outside reaches into an inner template
  };
  struct Part {
    std::string key;
    const ComponentClass* type;
    std::vector<Setting> settings;
  };

  std::string name;
  std::optional<std::string> tag, layer;
  std::optional<bool> active;
  std::optional<Vec3> position, angles, scale;
  bool isTemplateRoot = false;
  std::vector<Part> parts;
  std::vector<Node> children;
};

namespace {

// Plain settings of objects need no context; what they hold stands in the text itself.
template <class T>
void readPlain(std::optional<T>& field, const Value& value) {
  FieldContext plain;
  FieldTraits<std::optional<T>>::read(field, value, plain);
}

class Reader {
 public:
  Reader(const std::string& name, const ComponentTypes& types, ContentContext& content,
         std::vector<std::string>& problems)
      : name_(name), types_(types), content_(content), problems_(problems) {}

  // Lays the tree over what the node holds already.
  void read(Template::Node& node, const Value& tree, int templatesUp, const std::string& parentPath);

 private:
  void addTemplate(Template::Node& node, const std::string& name);
  void readParts(Template::Node& node, const Value& parts, int templatesUp);
  void readChildren(Template::Node& node, const Value& children, int templatesUp, const std::string& path);
  void readSettings(Template::Node& node, const Value& settings, int templatesUp, const std::string& path);

  template <class Call>
  void guarded(const std::string& what, const Call& call) {
    try {
      call();
    } catch (const Error& error) {
      problem(fmt::format("{}: {}", what, error.what()));
    }
  }
  void problem(const std::string& text) {
    problems_.push_back(fmt::format("{}: {}{}{}", name_, path_, path_.empty() ? "" : ": ", text));
  }

  const std::string& name_;
  const ComponentTypes& types_;
  ContentContext& content_;
  std::vector<std::string>& problems_;
  std::string path_;
};

void Reader::read(Template::Node& node, const Value& tree, int templatesUp, const std::string& parentPath) {
  const Table& members = tree.table();
  if (const Value* name = members.find("name")) guarded("name", [&] { node.name = name->text(); });
  const std::string path = parentPath + node.name;
  path_ = path;
  if (const Value* other = members.find("template")) {
    guarded("template", [&] { addTemplate(node, other->text()); });
  }
  if (node.isTemplateRoot) ++templatesUp;

  for (const auto& [key, value] : members) {
    guarded(key, [&] {
      if (key == "name" || key == "template") return;
      if (key == "tag") return readPlain(node.tag, value);
      if (key == "layer") return readPlain(node.layer, value);
      if (key == "active") return readPlain(node.active, value);
      if (key == "position") return readPlain(node.position, value);
      if (key == "angles") return readPlain(node.angles, value);
      if (key == "scale") return readPlain(node.scale, value);
      if (key == "components") return readParts(node, value, templatesUp);
      if (key == "children") return readChildren(node, value, templatesUp, path + "/");
      if (key == "set") return readSettings(node, value, templatesUp, path + "/");
      throw NotFoundError("objects have no such setting");
    });
    path_ = path;
  }
}

void Reader::addTemplate(Template::Node& node, const std::string& name) {
  const auto other = std::dynamic_pointer_cast<Template>(content_.asset(name, typeOf<Template>()));
  if (!other) throw NotFoundError(name + " is no template");
  std::string ownName = std::move(node.name);
  node = other->root();
  if (!ownName.empty()) node.name = std::move(ownName);
  node.isTemplateRoot = true;
}

void Reader::readParts(Template::Node& node, const Value& parts, int templatesUp) {
  const auto inherited = static_cast<std::ptrdiff_t>(node.parts.size());  // from another template
  for (const auto& [key, fields] : parts.table()) {
    const ComponentClass* type = types_.find(key.substr(0, key.find(' ')));
    if (!type) {
      problem("there is no component class " + key);
      continue;
    }
    auto part = std::ranges::find(node.parts, key, &Template::Node::Part::key);
    if (part == node.parts.end()) {
      // What is made more of keeps its settings.
      const auto isMore = [&](const Template::Node::Part& base) {
        return base.type != type && type->type.isA(base.type->type) && !parts.table().find(base.key);
      };
      const auto end = node.parts.begin() + inherited;
      part = std::find_if(node.parts.begin(), end, isMore);
      if (part == end) part = node.parts.insert(node.parts.end(), {key, type, {}});
      part->key = key, part->type = type;
    }
    for (const auto& [name, value] : fields.table()) {
      const Type::Field* field = type->type.findField(name);
      if (!field) {
        problem(fmt::format("{} has no field {}", key, name));
        continue;
      }
      // Members of a record that this one leaves out keep what an inner template gave them.
      if (!field->isRecord)
        std::erase_if(part->settings, [&](const auto& setting) { return setting.field == field; });
      part->settings.push_back({field, value, templatesUp});
    }
  }
}

void Reader::readChildren(Template::Node& node, const Value& children, int templatesUp,
                          const std::string& path) {
  const std::size_t inherited = node.children.size();  // from another template; brothers may share a name
  for (const Value& child : children.list()) {
    const Value* name = child.table().find("name");
    std::size_t place = 0;
    while (place < inherited && !(name && name->isText() && node.children[place].name == name->text()))
      ++place;
    if (place == inherited) place = node.children.size(), node.children.emplace_back();
    read(node.children[place], child, templatesUp, path);
  }
}

// Each is read as if the children down to its object had been written out.
void Reader::readSettings(Template::Node& node, const Value& settings, int templatesUp,
                          const std::string& path) {
  for (const auto& [name, value] : settings.table()) {
    const auto colon = name.find(':'), dot = name.find('.', colon == name.npos ? 0 : colon);
    if (colon == name.npos || colon == 0 || dot == name.npos)
      throw FormatError(name + " does not read as path:Component.field");
    Table fields, components, object;
    fields[name.substr(dot + 1)] = value;
    components[name.substr(colon + 1, dot - colon - 1)] = std::move(fields);
    object["components"] = std::move(components);

    std::vector<std::string> steps{""};
    for (const char c : name.substr(0, colon))
      c == '/' ? void(steps.emplace_back()) : steps.back().push_back(c);
    const Template::Node* at = &node;
    for (const std::string& step : steps) {
      const auto child = std::ranges::find(at->children, step, &Template::Node::name);
      if (child == at->children.end()) throw NotFoundError("there is no object " + name.substr(0, colon));
      at = &*child;
    }
    for (auto step = steps.rbegin(); step != steps.rend(); ++step) {
      object["name"] = *step;
      if (step + 1 == steps.rend()) break;
      Table above;
      above["children"] = List{std::move(object)};
      object = std::move(above);
    }
    readChildren(node, List{std::move(object)}, templatesUp, path);
  }
}

}  // namespace

Template::Template(std::string name, const Value& tree, const ComponentTypes& types, ContentContext& content)
    : root_(std::make_unique<Node>()) {
  setName(std::move(name));
  Reader(this->name(), types, content, problems_).read(*root_, tree, 0, "");
  if (root_->name.empty()) root_->name = this->name().substr(this->name().rfind('/') + 1);
  for (const std::string& problem : problems_) Log::warning("{}", problem);
}

Template::~Template() = default;

// ------------------------------------------------------------------------------------------------------------

namespace {

// "Buy text" is the object of the field "buyText".
bool isNameOf(std::string_view field, std::string_view object) {
  const auto letters = [](std::string_view name) {
    return name | std::views::filter([](char c) { return c != ' '; }) |
           std::views::transform([](char c) { return c >= 'A' && c <= 'Z' ? c - 'A' + 'a' : c; });
  };
  return std::ranges::equal(letters(field), letters(object));
}

}  // namespace

// One copy in the making: first every object and component, then their settings, so that references may point
// anywhere in the tree, then the moments.
class Template::Copying final : public ObjectContext {
 public:
  Copying(const Template& source, Scene& scene) : source_(source), scene_(scene) {}

  SceneObject& build(SceneObject* parent) {
    SceneObject& root = build(*source_.root_, parent, nullptr);
    for (const Made& made : made_) applySettings(made);
    for (const Made& made : made_) findReferences(made);
    return root;
  }
  void finish() {
    for (const Made& made : made_) {
      if (made.component->liveness().alive()) made.component->object().created(*made.component);
    }
  }
  void check() {
    for (const Made& made : made_) {
      for (const std::string& problem : made.component->check()) {
        addProblem(fmt::format("{}: {}: {}: {}", source_.name(), made.component->object().name(),
                               made.part->key, problem));
      }
    }
  }
  std::vector<std::string> problems;
  const std::string& missing() const { return missing_; }  // the first asset that a component needs

  std::shared_ptr<Asset> asset(const std::string& path, const Type& kind) override {
    return scene_.engine().assets().asset(path, kind);
  }
  SceneObject& object(std::string_view path) override;
  Component& component(std::string_view reference, bool (*fits)(const Component&)) override;
  Component& componentWith(std::string_view operation) override;
  SceneObject* objectNamed(std::string_view field) override;
  Component* componentNamed(std::string_view field, bool (*fits)(const Component&)) override;
  void addProblem(std::string problem) override { problems.push_back(std::move(problem)); }

 private:
  struct Root {
    SceneObject* object;
    const Root* outer;
  };
  struct Made {
    const Node::Part* part;
    Component* component;
    const Root* root;
  };

  SceneObject& build(const Node& node, SceneObject* parent, const Root* root);
  void applySettings(const Made& made);
  void findReferences(const Made& made);

  const Template& source_;
  Scene& scene_;
  std::deque<Root> roots_;
  std::vector<Made> made_;
  SceneObject* holder_ = nullptr;  // of the setting that is being applied
  SceneObject* root_ = nullptr;    // what "/" means there
  std::string missing_;
};

SceneObject& Template::Copying::build(const Node& node, SceneObject* parent, const Root* root) {
  SceneObject& object = scene_.make(node.name, parent);
  if (node.tag) object.setTag(*node.tag);
  if (node.layer) object.setLayer(layerNamed(*node.layer));
  if (node.position) object.transform().setPosition(*node.position);
  if (node.angles) object.transform().setAngles(*node.angles);
  if (node.scale) object.transform().setScale(*node.scale);
  object.setActive(node.active.value_or(true));

  if (!root || node.isTemplateRoot) root = &roots_.emplace_back(&object, root);
  for (const Node::Part& part : node.parts) made_.push_back({&part, &object.make(*part.type), root});
  for (const Node& child : node.children) build(child, &object, root);
  return object;
}

void Template::Copying::applySettings(const Made& made) {
  holder_ = &made.component->object();
  for (const Node::Setting& setting : made.part->settings) {
    const Root* root = made.root;
    for (int i = 0; i < setting.templatesUp && root->outer; ++i) root = root->outer;
    root_ = root->object;
    try {
      setting.field->set(*setting.field, made.component, setting.value, *this);
    } catch (const Error& error) {
      addProblem(fmt::format("{}: {}: {} {}: {}", source_.name(), holder_->name(), made.part->key,
                             setting.field->name, error.what()));
    }
  }
}

void Template::Copying::findReferences(const Made& made) {
  holder_ = &made.component->object();
  for (const Type* type = &made.part->type->type; type; type = type->base()) {
    for (const Type::Field& field : type->fields()) {
      const bool isSet = contains(made.part->settings, &field, &Node::Setting::field);
      if (field.findByName && !isSet) field.findByName(field, made.component, *this);
      if (!field.isNeeded || !field.get(field, made.component, *this).isNull()) continue;
      addProblem(fmt::format("{}: {}: {} {} no {}", source_.name(), holder_->name(), made.part->key,
                             field.findByName ? "finds" : "is given", field.name));
      if (!field.findByName && missing_.empty()) missing_ = problems.back();
    }
  }
}

Component& Template::Copying::componentWith(std::string_view operation) {
  for (const SceneObject* owner = holder_; owner; owner = owner->parent()) {
    for (const Made& made : made_) {
      if (&made.component->object() == owner && made.component->type().findOperation(operation))
        return *made.component;
    }
  }
  throw NotFoundError(fmt::format("nobody above has an operation {}", operation));
}

SceneObject* Template::Copying::objectNamed(std::string_view field) {
  // Level by level, so that the nearest comes first.
  std::vector<SceneObject*> open{holder_};
  for (std::size_t i = 0; i < open.size(); ++i) {
    for (SceneObject* child : open[i]->children()) {
      if (isNameOf(field, child->name())) return child;
      open.push_back(child);
    }
  }
  return nullptr;
}

Component* Template::Copying::componentNamed(std::string_view field, bool (*fits)(const Component&)) {
  SceneObject* found = objectNamed(field);
  const auto all = found ? found->allInChildren<Component>(Inactive::include) : std::vector<Component*>();
  const auto fitting = std::ranges::find_if(all, [fits](const Component* one) { return fits(*one); });
  return fitting == all.end() ? nullptr : *fitting;
}

SceneObject& Template::Copying::object(std::string_view path) {
  SceneObject* found = holder_;
  std::string_view rest = path;
  if (rest.starts_with('/')) {
    found = root_;
    rest.remove_prefix(1);
  }
  while (found && !rest.empty()) {
    const std::string_view step = rest.substr(0, rest.find('/'));
    rest.remove_prefix(std::min(rest.size(), step.size() + 1));
    if (step == ".") continue;
    found = step == ".." ? found->parent() : found->child(step);
  }
  if (!found) throw NotFoundError(fmt::format("there is no object {}", path));
  return *found;
}

Component& Template::Copying::component(std::string_view reference, bool (*fits)(const Component&)) {
  const auto colon = reference.find(':');
  SceneObject& owner = object(reference.substr(0, colon));
  const std::string_view key = colon == reference.npos ? "" : reference.substr(colon + 1);
  for (const Made& made : made_) {
    if (&made.component->object() != &owner) continue;
    if (key.empty() ? fits(*made.component) : made.part->key == key) return *made.component;
  }
  // A shared template may name what the one that uses it has made more of.
  for (const Made& made : made_) {
    for (const Type* type = &made.component->type(); type; type = type->base()) {
      if (&made.component->object() == &owner && type->name() == key) return *made.component;
    }
  }
  throw NotFoundError(fmt::format("there is no component {}", reference));
}

SceneObject& Template::copy(Scene& scene, SceneObject* parent) const {
  Copying copying(*this, scene);
  SceneObject& object = copying.build(parent);
  for (const std::string& problem : copying.problems) Log::warning("{}", problem);
  if (!copying.missing().empty()) {
    object.destroyNow();
    throw NotFoundError(copying.missing());
  }
  copying.finish();
  return object;
}

std::vector<std::string> Template::check(Scene& scene) const {
  // A copy that never comes to life shows what is wrong with the references.
  Copying copying(*this, scene);
  SceneObject& object = copying.build(nullptr);
  copying.check();
  object.destroyNow();
  std::vector<std::string> problems = problems_;
  std::ranges::move(copying.problems, std::back_inserter(problems));
  return problems;
}

// ------------------------------------------------------------------------------------------------------------

ObjectContext& ObjectContext::of(FieldContext& context) {
  if (auto* objects = dynamic_cast<ObjectContext*>(&context)) return *objects;
  throw ArgumentError("an object can only be named inside a template");
}

Binding::Binding(const Value& value, FieldContext& context) {
  const Value* call = &value;
  if (value.isTable()) {
    call = value.table().find("call");
    const Value* with = value.table().find("with");
    if (!call) throw NotFoundError("a binding needs the operation that it calls");
    if ((hasArgument = with != nullptr)) argument = *with;
  }
  const std::string& text = call->text();
  if (text.find_first_of(":.") == text.npos) {
    target = ObjectContext::of(context).componentWith(text);
    operation = target->type().findOperation(text);
    return;
  }
  const auto colon = text.find(':');
  const auto dot = text.find('.', colon == text.npos ? 0 : colon);
  if (colon == text.npos || dot == text.npos) {
    throw FormatError(text + " does not read as path:Component.Operation");
  }
  target = ObjectContext::of(context).component(std::string_view(text).substr(0, dot), nullptr);
  operation = target->type().findOperation(text.substr(dot + 1));
  if (!operation)
    throw NotFoundError(fmt::format("{} has no operation {}", target->type().name(), text.substr(dot + 1)));
}

void Binding::call(const Value& eventArgument) const {
  FieldContext plain;
  operation->call(*operation, target.get(), hasArgument ? argument : eventArgument, plain);
}

}  // namespace quav

#include "engine/assets/manifest.h"

#include <algorithm>

namespace quav {

std::shared_ptr<Manifest> Manifest::read(const Value& value) {
  std::vector<Entry> bundles;
  for (const auto& [name, data] : value.table()) {
    Entry& entry = bundles.emplace_back();
    entry.name = name;
    if (const Value* hash = data.table().find("hash")) entry.hash = Hash128::parse(hash->text());
    if (const Value* dependencies = data.table().find("dependencies")) {
      for (const Value& dependency : dependencies->list()) entry.dependencies.push_back(dependency.text());
    }
  }
  return std::make_shared<Manifest>(std::move(bundles));
}

Value Manifest::write() const {
  Table table;
  for (const Entry& entry : bundles_) {
    Table data;
    data["hash"] = entry.hash.text();
    data["dependencies"] = List(entry.dependencies.begin(), entry.dependencies.end());
    table[entry.name] = std::move(data);
  }
  return table;
}

const Manifest::Entry* Manifest::find(std::string_view bundle) const {
  const auto found = std::ranges::find(bundles_, bundle, &Entry::name);
  return found == bundles_.end() ? nullptr : &*found;
}

Hash128 Manifest::hash(std::string_view bundle) const {
  const Entry* entry = find(bundle);
  return entry ? entry->hash : Hash128();
}

const std::vector<std::string>& Manifest::dependencies(std::string_view bundle) const {
  static const std::vector<std::string> none;
  const Entry* entry = find(bundle);
  return entry ? entry->dependencies : none;
}

}  // namespace quav

#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/error.h"
#include "base/field_traits.h"
#include "model/json_keys.h"

namespace quav {

class EntityStatic;
class IslandStatic;
class LootTableStatic;
class MonsterGene;
class MonsterStatic;
class Offer;
class RecipeStatic;
class SpinnerBoardStatic;
class StructureStatic;
class TimeStampStatic;
class TokenStatic;
class XPTable;

// The current catalogue's definition with that id, or none; defined for each class below.
template <class T>
const T* findDefinition(std::int32_t id);

template <>
const EntityStatic* findDefinition(std::int32_t id);  // a token too
template <>
const IslandStatic* findDefinition(std::int32_t id);
template <>
const LootTableStatic* findDefinition(std::int32_t id);
template <>
const MonsterGene* findDefinition(std::int32_t id);
template <>
const MonsterStatic* findDefinition(std::int32_t id);  // throws when it is something else
template <>
const Offer* findDefinition(std::int32_t id);  // the default one when it is not granted
template <>
const RecipeStatic* findDefinition(std::int32_t id);
template <>
const SpinnerBoardStatic* findDefinition(std::int32_t id);
template <>
const StructureStatic* findDefinition(std::int32_t id);  // throws when it is something else
template <>
const TimeStampStatic* findDefinition(std::int32_t id);
template <>
const TokenStatic* findDefinition(std::int32_t id);
template <>
const XPTable* findDefinition(std::int32_t id);

// Definitions that no table holds any more live on in here, since references may have found them.
void keepForEver(std::shared_ptr<const void> definition);

[[noreturn]] void throwMissingDefinition(std::int32_t id);

// A definition named by its id, looked up in the current catalogue when it is first asked for and kept from
// then on. Definitions live as long as the process, so what is kept stays good under a newer catalogue.
//
// It reads like a pointer, none when the catalogue has no such definition: `if (tuning().cave)`. But `->` and
// `*` throw where a pointer would crash.
template <class T>
class DbRef {
 public:
  // Island 0 is an island like any other.
  static constexpr std::int32_t NullId = std::is_same_v<T, IslandStatic> ? -1 : 0;

  DbRef() = default;
  explicit DbRef(std::int32_t id) : id_(id) {}
  explicit DbRef(const T* object) { setObject(object); }

  std::int32_t Id() const { return id_; }
  void setId(std::int32_t id) {
    if (id != id_) object_ = nullptr;
    id_ = id;
  }

  operator const T*() const { return Object(); }
  const T* operator->() const { return &**this; }
  const T& operator*() const {
    const T* object = Object();
    if (!object) throwMissingDefinition(id_);
    return *object;
  }

  const T* Object() const {
    if (!object_ && id_ != NullId) object_ = findDefinition<T>(id_);
    return object_;
  }
  void setObject(const T* object) {
    object_ = object;
    id_ = object ? object->getDatabaseID() : NullId;
  }

  bool IsNull() const { return id_ == NullId || !Object(); }
  bool IsObjNull() const { return !object_; }  // does not look it up
  DbRef clone() const { return DbRef(id_); }
  friend bool operator==(const DbRef& a, const DbRef& b) { return a.id_ == b.id_; }

 private:
  std::int32_t id_ = NullId;
  mutable const T* object_ = nullptr;
};

using EntityStaticDbRef = DbRef<EntityStatic>;
using IslandStaticDbRef = DbRef<IslandStatic>;
using LootTableStaticDbRef = DbRef<LootTableStatic>;
using MonsterGeneDbRef = DbRef<MonsterGene>;
using MonsterStaticDbRef = DbRef<MonsterStatic>;
using OfferDbRef = DbRef<Offer>;
using RecipeStaticDbRef = DbRef<RecipeStatic>;
using StructureStaticDbRef = DbRef<StructureStatic>;
using TimeStampStaticDbRef = DbRef<TimeStampStatic>;
using TokenStaticDbRef = DbRef<TokenStatic>;
using XPTableDbRef = DbRef<XPTable>;

// For commands that run, which cannot do without it.
template <class T>
const T& requireDefinition(std::int32_t id) {
  const T* found = findDefinition<T>(id);
  if (!found) throw NotFoundError("the catalogue has no entry " + std::to_string(id));
  return *found;
}

// What a list of references names, in order; none for each that the catalogue lacks.
template <class T>
std::vector<const T*> resolve(const std::vector<DbRef<T>>& refs) {
  std::vector<const T*> objects;
  objects.reserve(refs.size());
  for (const DbRef<T>& ref : refs) objects.push_back(ref.Object());
  return objects;
}

// A reference stands as its id. Where it is read, the whole definition may stand there as well.
template <class T>
struct JsonForm<DbRef<T>> {
  static DbRef<T> read(const Value& stored, int) {
    return DbRef<T>(stored.isTable() ? JsonObject(stored).getInt("database_id")
                                     : JsonNumber(stored).intValue());
  }
  static Value write(const DbRef<T>& ref) { return ref.Id(); }
};

// In authored content too.
template <class T>
struct FieldTraits<DbRef<T>> {
  static void read(DbRef<T>& field, const Value& value, FieldContext& context) {
    std::int32_t id = DbRef<T>::NullId;
    if (!value.isNull()) FieldTraits<std::int32_t>::read(id, value, context);
    field = DbRef<T>(id);
  }
  static Value write(const DbRef<T>& field, FieldContext&) { return field.Id(); }
};

}  // namespace quav

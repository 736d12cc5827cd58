#include <gtest/gtest.h>

#include "foundation/collections/database_id_holder.h"
#include "foundation/collections/object_pool.h"
#include "foundation/collections/runtime_data_lookup.h"

namespace quav {
namespace {

struct Entry : DatabaseIDHolder {
  explicit Entry(std::int32_t id) : id(id) {}
  std::int32_t getDatabaseID() const override { return id; }
  void setDatabaseID(std::int32_t other) override { id = other; }
  std::int32_t id;
};

TEST(RuntimeDataLookup, TheLaterOfTwoAnswersToTheirId) {
  using Items = std::vector<std::shared_ptr<Entry>>;
  RuntimeDataLookup<Entry> lookup;
  const auto first = std::make_shared<Entry>(5), second = std::make_shared<Entry>(5);
  lookup.Add(first);
  lookup.Add(second);
  EXPECT_EQ(lookup.Get(5), second.get());
  EXPECT_EQ(lookup.Get(6), nullptr);
  EXPECT_EQ(lookup.GetList(), (Items{first, second}));
  lookup.Remove(first);
  EXPECT_EQ(lookup.Get(5), nullptr);
  EXPECT_EQ(lookup.GetList(), Items{second});
}

TEST(ObjectPool, GivesBackWhatWasReleasedLast) {
  ObjectPool<std::vector<int>> pool({}, [](std::vector<int>& list) { list.clear(); });
  auto first = pool.Get(), second = pool.Get();
  first->assign(3, 7);
  const auto* const last = first.get();
  pool.Release(std::move(second));
  pool.Release(std::move(first));
  const auto again = pool.Get();
  EXPECT_EQ(again.get(), last);
  EXPECT_TRUE(again->empty());

  auto shared = ListPool<int>::Get();
  shared->assign(3, 7);
  const auto* const released = shared.get();
  ListPool<int>::Release(std::move(shared));
  ListPool<int>::Release(std::move(shared));  // once more by mistake
  const auto next = ListPool<int>::Get(), other = ListPool<int>::Get();
  EXPECT_EQ(next.get(), released);
  EXPECT_TRUE(next->empty() && other && other->empty());
}

}  // namespace
}  // namespace quav

// Reads and writes one document that looks like what the game exchanges with its server.

#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <random>

#include "compare.h"
#include "json/json_serializer.h"

namespace quav {
namespace {

Value makeDocument(std::size_t bytes) {
  std::mt19937 random(1);
  const auto number = [&](int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); };
  constexpr const char* words[] = {
      "island", "monster", "Egg", "bakery", "torch", "a longer name of something", "é"};
  const auto word = [&] { return std::string(words[number(std::size(words))]); };

  Value islands = List();
  for (std::size_t written = 0; written < bytes;) {
    Table island;
    island["user_island_id"] = std::int64_t{1} << 40 | number(1 << 20);
    island["island"] = number(30);
    island["name"] = word();
    island["warp_speed"] = 0.5f + static_cast<float>(number(100)) / 8;
    List monsters;
    for (int i = number(40); i >= 0; --i) {
      Table monster;
      monster["user_monster_id"] = number(100000);
      monster["monster"] = number(500);
      monster["pos_x"] = number(60);
      monster["pos_y"] = number(60);
      monster["flip"] = number(2);
      monster["volume"] = static_cast<float>(number(1000)) / 1000;
      monster["name"] = word() + " " + std::to_string(number(1000));
      monster["muted"] = number(2) == 0;
      monster["last_feeding"] = std::int64_t{1'500'000'000'000} + number(1'000'000'000);
      monster["costs"] = List{number(1000), number(1000), number(10)};
      Table happy;
      happy["entity"] = number(500);
      happy["value"] = number(100);
      monster["happiness"] = std::move(happy);
      monsters.push_back(std::move(monster));
    }
    island["monsters"] = std::move(monsters);
    written += JsonSerializer::Encode(island)->size();
    islands.list().push_back(std::move(island));
  }
  return islands;
}

}  // namespace
}  // namespace quav

int main() {
  using namespace quav;
  const std::string text = JsonSerializer::Encode(makeDocument(5'000'000)).value();
  const Value ours = JsonSerializer::Decode(text);
  rapidjson::Document theirs;
  theirs.Parse(text.data(), text.size());
  std::size_t sum = 0;  // so that nothing is optimised away

  // Both sides also throw away what they read, as every user does.
  compare(
      "read JSON", 25, [&] { sum += JsonSerializer::Decode(text).list().size(); },
      [&] {
        rapidjson::Document document;
        sum += document.Parse(text.data(), text.size()).Size();
      });
  compare(
      "write JSON", 25, [&] { sum += JsonSerializer::Encode(ours)->size(); },
      [&] {
        rapidjson::StringBuffer written;
        rapidjson::Writer<rapidjson::StringBuffer> writer(written);
        theirs.Accept(writer);
        sum += std::string(written.GetString(), written.GetSize()).size();
      });
  return sum == 0;
}

#include "base/text.h"
#include "commands/command_test.h"
#include "commands/every_command.h"
#include "engine/assets/files.h"

namespace quav {
namespace {

// Some hold whole records or other commands, which have tests of their own.
template <class T>
constexpr bool isPlain = std::integral<T> || std::same_as<T, std::string>;
template <class T>
constexpr bool isPlain<std::optional<T>> = isPlain<T>;
template <class... Fields>
constexpr bool isPlain<std::tuple<Fields&...>> = (isPlain<Fields> && ...);
template <class Kind>
concept MadeOfPlainFields = requires(Kind& kind) { requires isPlain<decltype(kind.fields())>; };

struct CommandFieldsTest : CommandTest {
  void fill(bool& field) { field = !field; }
  void fill(std::string& field) { field = fmt::format("text {}", chance.rand(1000)); }
  template <class T>
  void fill(std::optional<T>& field) {
    fill(field.emplace());
  }
  template <class T>
  void fill(T& field) {
    field = static_cast<T>(chance.rand(1, 1'000'000));
  }
  template <class T>
  static void expectSame(const T& made, const T& read, const std::string& where) {
    EXPECT_EQ(made, read) << where;
  }

  RNG chance = RNG::create(7);
};

// Whatever a command is made with arrives at the server, and is there after a restart.
TEST_F(CommandFieldsTest, AllFieldsTravel) {
  int compared = 0;
  std::string keys;  // saves and servers know them, so they stay for good
  EveryCommand::visit([&]<class Kind> {
    if constexpr (MadeOfPlainFields<Kind>) {
      ++compared;
      const auto made = game().command<Kind>();
      std::apply([&](auto&... fields) { (this->fill(fields), ...); }, made->fields());
      const auto read = std::dynamic_pointer_cast<Kind>(game().internalCreateCommand(made->toJson()));
      ASSERT_TRUE(read) << made->commandName();
      keys += std::to_string(made->commandType());
      const JsonObject json = made->toJson();
      for (const std::string& key : json.keySet()) keys += ' ' + key;
      keys += '\n';
      EXPECT_EQ(read->when.getLong(), made->when.getLong());
      const auto compare = [&]<std::size_t... place>(std::index_sequence<place...>) {
        const auto before = made->fields(), after = read->fields();
        (expectSame(std::get<place>(before), std::get<place>(after),
                    fmt::format("{}, field {}", made->commandName(), place)),
         ...);
      };
      compare(std::make_index_sequence<std::tuple_size_v<decltype(made->fields())>>());
    }
  });
  EXPECT_GT(compared, 80);
  EXPECT_EQ(keys, decodeUtf8(readFile("tests/commands/keys.txt")));
}

}  // namespace
}  // namespace quav

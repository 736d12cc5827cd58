#include <map>
#include <regex>
#include <set>

#include "base/log.h"
#include "engine/assets/assets.h"
#include "engine/assets/bundle_writer.h"
#include "engine/engine.h"
#include "engine/graphics/picture.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/graphics/texture.h"
#include "engine/platform/device.h"
#include "engine/platform/platform.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/text/text_input.h"
#include "engine/ui/sprite_widget.h"
#include "engine/ui/texture_widget.h"
#include "localization/localizers.h"
#include "localization/texts.h"
#include "localization/vyk_localization.h"

namespace quav {
namespace {

using Texts = std::map<std::string, std::string>;

std::shared_ptr<MTFSourceString> source(const std::map<std::string, Texts>& byLanguage) {
  auto made = std::make_shared<MTFSourceString>();
  for (const auto& [code, texts] : byLanguage) {
    auto& table = made->data.emplace_back(MTFLocalizationManager::GetLanguage(code));
    for (const auto& [key, text] : texts) table.Add(key, text);
  }
  return made;
}

class LocalizationTest : public testing::Test {
 public:
  void speak(const char* locale) { engine.platform().device().locale = locale; }
  Engine engine;
};

TEST_F(LocalizationTest, TheFirstSourceDecidesTheLanguageForGood) {
  speak("de_AT");
  MTFLocalizationManager manager;
  EXPECT_EQ(manager.CurrentLanguageString(), "UNKNOWN");
  EXPECT_EQ(manager.get("HELLO"), "HELLO");
  manager.Load("start", {source({{"en", {{"HELLO", "Hello"}}}, {"fr", {{"HELLO", "Salut"}}}})}, false);
  manager.Load("start", {source({{"de", {{"HELLO", "Hallo"}, {"BYE", "Tsch\u00fcss"}}}})}, false);
  EXPECT_EQ(manager.CurrentLanguageString(), "en");
  EXPECT_EQ(manager.get("HELLO"), "Hello");
  EXPECT_EQ(manager.get("BYE"), "BYE") << "no other language steps in";
}

TEST_F(LocalizationTest, AValueThatLooksLikeAPlaceholderStaysWhatItIs) {
  EXPECT_EQ(filled("{MONSTER} goes to {ISLAND}, {MONSTER}! {LATER}",
                   {{"{MONSTER}", "{ISLAND}"}, {"{ISLAND}", "Atoll"}}),
            "{ISLAND} goes to Atoll, {ISLAND}! {LATER}");
}

TEST_F(LocalizationTest, TheServersTextsOnlyFillGaps) {
  MTFLocalizationManager manager;
  manager.Load("start", {source({{"en", {{"A", "old"}, {"B", "mine"}}}})}, false);
  manager.Load("server_mtf", {source({{"en", {{"B", "server"}, {"C", "server"}}}})}, true);
  manager.Load("start", {source({{"en", {{"A", "new"}}}}), nullptr}, false);
  EXPECT_EQ(manager.get("A"), "new") << "what came last";
  EXPECT_EQ(manager.get("B"), "mine");
  EXPECT_EQ(manager.get("C"), "server");
  manager.Load("server_mtf", {source({{"en", {{"D", "server"}}}})}, true);
  EXPECT_EQ(manager.get("C"), "C");
  EXPECT_EQ(manager.get("D"), "server");
}

TEST_F(LocalizationTest, OneConfigurationCanBeAskedAloneAndLeavesItsTurnToTheNext) {
  MTFLocalizationManager manager;
  for (const char* name : {"first", "second", "third"}) {
    manager.Load(name, {source({{"en", {{"A", name}, {name, "there"}}}})}, false);
  }
  EXPECT_EQ(manager.getWithSource("second", "A"), "second");
  EXPECT_EQ(manager.getWithSource("second", "first"), "first") << "the key, as for an unknown text";
  EXPECT_EQ(manager.tryGet<std::string>("nowhere", "A"), nullptr);

  for (const char* name : {"second", "first", "first"}) manager.removeConfiguration<std::string>(name);
  EXPECT_EQ(manager.get("A"), "third");
  for (const char* name : {"fourth", "fifth"}) manager.Load(name, {source({{"en", {{"A", name}}}})}, false);
  EXPECT_EQ(manager.get("A"), "fourth");
  manager.removeConfiguration<std::string>("fourth");
  EXPECT_EQ(manager.get("A"), "fifth");

  const auto texts = source({});
  EXPECT_TRUE(MTFLocalizationManager::CheckDuplicateSources({texts, source({}), nullptr}));
  EXPECT_FALSE(MTFLocalizationManager::CheckDuplicateSources({texts, nullptr, texts}));
}

TEST_F(LocalizationTest, KnowsLanguagesByCodeAndLocale) {
  EXPECT_EQ(MTFLocalizationManager::GetLanguage("zh"), DeviceLanguage::ChineseTraditional);
  EXPECT_EQ(MTFLocalizationManager::GetLanguage("DE"), DeviceLanguage::English);
  EXPECT_EQ(MTFLocalizationManager::GetLanguage(DeviceLanguage::Hindi), "en");
  EXPECT_EQ(MTFLocalizationManager::GetLanguage(DeviceLanguage::Norwegian), "nb");
  for (const auto& [locale, language] : {std::pair{"de_DE", DeviceLanguage::German},
                                         {"pt-BR", DeviceLanguage::Portuguese},
                                         {"zh_CN", DeviceLanguage::ChineseSimplified},
                                         {"zh_Hant_HK", DeviceLanguage::ChineseTraditional},
                                         {"nn_NO", DeviceLanguage::Norwegian},
                                         {"tlh", DeviceLanguage::Unknown},
                                         {"vi", DeviceLanguage::Vietnamese}}) {
    EXPECT_EQ(languageOfLocale(locale), language) << locale;
  }
}

TEST_F(LocalizationTest, KeysAreHashedAsStoredTablesAre) {
  EXPECT_EQ(MTFSourceStringLanguage::getHash(""), 371857150);
  EXPECT_EQ(MTFSourceStringLanguage::getHash("abc"), 1099313834);
  MTFSourceStringLanguage table;
  table.Add("A", "first");
  table.Add("A", "second");
  EXPECT_EQ(*table.find("A"), "first");
}

TEST_F(LocalizationTest, ASourceAnswersInEachOfItsLanguages) {
  using enum DeviceLanguage;
  const auto texts = source({{"de", {{"A", "eins"}}}, {"en", {{"A", "one"}}}, {"xx", {{"B", "two"}}}});
  EXPECT_EQ(*texts->tryGet(German, "A"), "eins");
  EXPECT_EQ(texts->tryGet(German, "B"), nullptr);
  EXPECT_EQ(texts->get(German, "B"), "B");
  EXPECT_EQ(texts->get(English, "B"), "two") << "an unknown language counts as English";
  EXPECT_EQ(texts->getLanguage(German), &texts->data[0]);
  EXPECT_EQ(texts->getLanguage(French), nullptr);
  EXPECT_THROW(texts->getLanguage(English), ArgumentError);

  MTFSourceSprite sprites;
  sprites.lookups["A"][German] = std::make_shared<Sprite>();
  EXPECT_TRUE(sprites.tryGet(German, "A"));
  EXPECT_FALSE(sprites.tryGet(English, "A"));
  EXPECT_FALSE(sprites.tryGet(German, "B"));
}

TEST_F(LocalizationTest, WidgetsAreLocalizedOnceAtTheirStart) {
  setTexts({{"HATCH", "Hatch!"}});
  const auto label = [&](const char* text, SceneObject* parent = nullptr) -> Label& {
    Label& made = engine.scene().create(text, parent).add<Label>();
    made.setText(text);
    return made;
  };
  const auto localize = [](Label& label, const Value& key, bool localize) {
    auto& localizer = label.object().add<UILocalizeVyk>();
    FieldContext context;
    const Type& type = typeOf<UILocalizeVyk>();
    type.findField("key")->set(*type.findField("key"), &localizer, key, context);
    type.findField("localize")->set(*type.findField("localize"), &localizer, localize, context);
  };
  Label &byKey = label("x"), &byText = label("HATCH"), &emptied = label("HATCH");
  TextInput& input = engine.scene().create("Input").add<TextInput>();
  Label& typed = label("", &input.object());
  input.setLabel(typed);
  localize(byKey, "HATCH", true);
  localize(byText, "", false);
  localize(emptied, "", true);
  localize(typed, "HATCH", true);
  engine.frame(0.1);
  EXPECT_EQ(byKey.text(), "Hatch!");
  EXPECT_EQ(byText.text(), "Hatch!");
  EXPECT_EQ(emptied.text(), "");
  EXPECT_EQ(input.defaultText(), "Hatch!");
  EXPECT_EQ(byKey.object().get<UILocalizeVyk>(), nullptr);
}

TEST_F(LocalizationTest, PicturesMayDifferBetweenLanguages) {
  speak("de");
  Assets& assets = engine.assets();
  registerLocalizationKinds(assets.kinds());
  registerLocalizationTypes(assets.componentTypes());
  BundleWriter writer("texts");
  const auto add = [&](const char* path, const char* kind, std::string_view json) {
    const auto bytes = std::as_bytes(std::span(json));
    writer.add(path, kind, {bytes.begin(), bytes.end()});
  };
  for (const char* path : {"texts/exit", "texts/ausgang"})
    writer.add(path, "texture", encodePng({IVec2(1), std::vector<Color32>(1)}));
  writer.add("texts/arrows", "texture", encodePng({IVec2(2, 1), std::vector<Color32>(2)}), {},
             {{"texts/arrows|left", Table()}, {"texts/arrows|right", Table()}});
  for (const char* path : {"texts/round", "texts/plain"})
    writer.add(path, "font", readFile("content/fonts/DejaVuSans-Bold.ttf"));
  add("texts/a", "localized_textures", R"({"EXIT": {"English": "texts/exit", "German": "texts/ausgang"}})");
  add("texts/b", "texts", R"({"EXIT": {"en": "Exit", "de": "Ausgang"}})");
  add("texts/c", "localized_sprites",
      R"({"WAY": {"English": "texts/arrows|left", "German": "texts/arrows|right"}})");
  add("texts/d", "localized_fonts", R"({"TITLE": {"English": "texts/round", "German": "texts/plain"}})");
  add("texts/door", "template", R"({
    "components": {"TextureWidget": {}, "MTFLocalizeTexture": {"texture": "EXIT"}},
    "children": [
      {"name": "Sign", "components": {
        "Label": {"text": "?"}, "MTFLocalizeText": {"text": "EXIT"}, "MTFLocalizeFont": {"font": "TITLE"}}},
      {"name": "Arrow", "components": {"SpriteWidget": {}, "MTFLocalizeSprite": {"sprite": "WAY"}}},
      {"name": "Mark", "components": {"SpriteRenderer": {}, "MTFLocalizeSprite": {"sprite": "WAY"}}},
      {"name": "Nothing", "components": {
        "Label": {"text": "?"}, "MTFLocalizeText": {}, "SpriteWidget": {}, "MTFLocalizeSprite": {"sprite": "NO"}}}
    ]})");
  assets.mount(std::make_shared<Bundle>(writer.write(), assets.kinds(), assets));
  const SceneObject& door = assets.find<Template>("texts/door")->copy(engine.scene());
  for (const auto& [clean, text] : {std::pair(true, ""), {false, "Ausgang"}}) {
    door.find("Sign")->get<MTFLocalizeText>()->Sanitize(clean);
    EXPECT_EQ(door.find("Sign")->get<Label>()->text(), text);
  }
  engine.frame(0.1);
  ASSERT_TRUE(door.get<TextureWidget>()->texture());
  EXPECT_EQ(door.get<TextureWidget>()->texture()->path(), "texts/ausgang");
  const SceneObject &sign = *door.find("Sign"), &nothing = *door.find("Nothing");
  EXPECT_EQ(sign.get<Label>()->text(), "Ausgang");
  EXPECT_EQ(sign.get<Label>()->style().font->path(), "texts/plain");
  EXPECT_EQ(sign.get<MTFLocalizeText>(), nullptr);
  EXPECT_EQ(door.find("Arrow")->get<SpriteWidget>()->sprite()->path(), "texts/arrows|right");
  EXPECT_EQ(door.find("Mark")->get<SpriteRenderer>()->sprite->path(), "texts/arrows|right");
  EXPECT_EQ(nothing.get<Label>()->text(), "");
  EXPECT_EQ(nothing.get<SpriteWidget>()->sprite(), nullptr);
}

// --- the game's own texts

std::multiset<std::string> placeholders(const std::string& text) {
  static const std::regex places(R"(\{[^}]*\}|%\w+%|\[[^\]]*\]|\n)");
  return {std::sregex_token_iterator(text.begin(), text.end(), places), {}};
}

TEST(GameTexts, AreCompleteInEveryLanguage) {
  std::map<std::int32_t, std::string> hashes;
  for (const auto& source : contentTexts()) {
    const auto& tables = dynamic_cast<const MTFSourceString&>(*source).data;
    ASSERT_EQ(source->Languages(), (std::vector{DeviceLanguage::English, DeviceLanguage::German}))
        << source->name();
    for (const std::string& key : source->Keys()) {
      EXPECT_TRUE(hashes.emplace(MTFSourceStringLanguage::getHash(key), key).second)
          << key << " is there twice";
      const std::string *english = tables[0].find(key), *german = tables[1].find(key);
      if (!english || !german || english->empty() || german->empty()) {
        ADD_FAILURE() << key << " lacks a language";
        continue;
      }
      EXPECT_EQ(placeholders(*english), placeholders(*german)) << key;
    }
  }
  EXPECT_GT(hashes.size(), 400u);
}

// Keys begin like these, and nothing else does.
TEST(GameTexts, AreThereForWhoeverAsks) {
  std::set<std::string> known;
  for (const auto& source : contentTexts())
    for (const std::string& key : source->Keys()) known.insert(key);

  const std::regex comment("//.*"),
      key("\"((BUTTON|CONFIRMATION|CONTEXT|LABEL|MENU|NOTIFICATION|PERMISSION)_[A-Z0-9_]*[A-Z0-9])\"");
  int asked = 0;
  for (const char* folder : {"src", "content"}) {
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
      const std::string type = file.path().extension().string();
      if (type != ".cpp" && type != ".h" && type != ".json") continue;
      const auto bytes = readFile(file.path());
      const std::string text = std::regex_replace(
          std::string(reinterpret_cast<const char*>(bytes.data()), bytes.size()), comment, "");
      for (std::sregex_iterator found(text.begin(), text.end(), key), end; found != end; ++found, ++asked)
        EXPECT_TRUE(known.contains((*found)[1])) << (*found)[1] << " in " << file.path();
    }
  }
  EXPECT_GT(asked, 300);
}

}  // namespace
}  // namespace quav

#include "tools/toolbox/android_manifest_merger.h"

#include <fmt/format.h>

#include <array>
#include <string>
#include <utility>
#include <vector>

#include "base/error.h"

namespace quav {
namespace {

using Attributes = std::vector<std::pair<const char*, const char*>>;

struct Declaration {
  std::string_view group;
  const char *tag, *name;
  Attributes attributes{};
  std::vector<Attributes> actions{};  // that it listens to

  std::string path() const { return fmt::format("//{}[@android:name='{}']", tag, name); }
  const char* parent() const {
    return std::string_view(tag) == "uses-permission" ? "manifest" : "manifest/application";
  }
};

constexpr const char* translucent = "@android:style/Theme.Translucent.NoTitleBar.Fullscreen";
const Attributes samsungActivity{{"theme", translucent}, {"configChanges", "orientation|screenSize"}};

const std::vector<Declaration>& declarations() {
  static const std::vector<Declaration> all{
      {"common", "uses-permission", "android.permission.INTERNET"},
      {"storage", "uses-permission", "android.permission.WRITE_EXTERNAL_STORAGE"},
      {"google", "uses-permission", "com.android.vending.BILLING"},
      {"google",
       "activity",
       "com.outlinegames.unibill.PurchaseActivity",
       {{"label", "@string/app_name"},
        {"configChanges",
         "fontScale|keyboard|keyboardHidden|locale|mnc|mcc|navigation|orientation|screenLayout|screenSize|"
         "smallestScreenSize|uiMode|touchscreen"},
        {"theme", translucent}}},
      {"google_service", "service", "com.outlinegames.unibill.BillingService"},
      {"google_service",
       "receiver",
       "com.outlinegames.unibill.BillingReceiver",
       {},
       {{{"name", "com.android.vending.billing.IN_APP_NOTIFY"}},
        {{"name", "com.android.vending.billing.RESPONSE_CODE"}},
        {{"name", "com.android.vending.billing.PURCHASE_STATE_CHANGED"}}}},
      {"amazon",
       "receiver",
       "com.amazon.device.iap.ResponseReceiver",
       {},
       {{{"name", "com.amazon.inapp.purchasing.NOTIFY"},
         {"permission", "com.amazon.inapp.purchasing.Permission.NOTIFY"}}}},
      {"old_amazon", "receiver", "com.amazon.inapp.purchasing.ResponseReceiver"},
      {"samsung", "uses-permission", "com.sec.android.iap.permission.BILLING"},
      {"samsung", "activity", "com.sec.android.iap.lib.activity.InboxActivity", samsungActivity},
      {"samsung", "activity", "com.sec.android.iap.lib.activity.PaymentActivity", samsungActivity},
      {"samsung", "activity", "com.sec.android.iap.lib.activity.ItemActivity", samsungActivity},
  };
  return all;
}

void write(pugi::xml_node element, const Attributes& attributes) {
  for (const auto& [name, value] : attributes)
    element.append_attribute(fmt::format("android:{}", name).c_str()) = value;
}

template <class Work>
void forEachOf(std::string_view group, const Work& work) {
  bool isKnown = false;
  for (const Declaration& declaration : declarations()) {
    if (declaration.group == group) work(declaration), isKnown = true;
  }
  if (!isKnown) throw ArgumentError(fmt::format("there are no declarations for {}", group));
}

}  // namespace

void AndroidManifestMerger::addElements(pugi::xml_document& manifest, std::string_view group) {
  if (group == "old_amazon") throw ArgumentError("old_amazon can only be removed");
  forEachOf(group, [&](const Declaration& declaration) {
    if (manifest.select_node(declaration.path().c_str())) return;
    pugi::xml_node parent = manifest.select_node(declaration.parent()).node();
    if (!parent) throw FormatError(fmt::format("the manifest has no {}", declaration.parent()));
    pugi::xml_node element = parent.append_child(declaration.tag);
    write(element, {{"name", declaration.name}});
    write(element, declaration.attributes);
    if (declaration.actions.empty()) return;
    pugi::xml_node filter = element.append_child("intent-filter");
    for (const Attributes& action : declaration.actions) write(filter.append_child("action"), action);
  });
}

void AndroidManifestMerger::removeElements(pugi::xml_document& manifest, std::string_view group) {
  forEachOf(group, [&](const Declaration& declaration) {
    const pugi::xml_node element = manifest.select_node(declaration.path().c_str()).node();
    if (element) element.parent().remove_child(element);
  });
}

}  // namespace quav

#pragma once

#include <string>

#include "foundation/singletons/singleton_behaviour.h"

namespace quav {

class BulletinList;

// Fetches what stands on the bulletin board: first the news, then the links to where players meet.
class NewsflashManager : public SingletonBehaviour<NewsflashManager> {
 public:
  static void describe(TypeBuilder<NewsflashManager>& type) { type.base<Component>(); }

  // When there is nothing to be had, the lists are empty.
  void LoadNewsflash();
  bool IsNewsLoaded() const { return isRequested_; }  // or on its way
  bool isLoading() const { return isLoading_; }

  static const char* placementOf(const BulletinList& list);  // under which the ad service knows it

  void OnCreated() override;

 private:
  void receive(const std::string& placement);

  bool isRequested_ = false, isLoading_ = false;
};

}  // namespace quav

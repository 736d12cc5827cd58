#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/assets/assets.h"
#include "foundation/content/global_lookup_manager.h"

namespace quav {

// Loads the object that one reference names, and the bundle that holds it:
//
//   const auto island = co_await WaitForObjLoadRequest(reference);  // in a routine
//   manager->LoadObjectAsync(reference)->ManagedWait(this, [](const auto&, const auto& island) { ... });
template <class T>
class ObjLoadRequest : public std::enable_shared_from_this<ObjLoadRequest<T>> {
 public:
  using LoadRequestCallback = std::function<void(const ObjectRef<T>&, const std::shared_ptr<T>&)>;

  ObjLoadRequest(GlobalLookupManager& manager, ObjectRef<T> reference)
      : manager_(manager), objref_(std::move(reference)) {}

  // Starts it. The callback always comes, with none after a failure, but only while the watched component
  // exists. The request need not be kept until then.
  void ManagedWait(const Component* watchObject, LoadRequestCallback resultCallback) {
    if (watchObject) watched_ = watchObject->liveness();
    resultCallback_ = std::move(resultCallback);
    wait_ = manager_->startRoutine(WaitForLoaded(this->shared_from_this()));
  }
  bool running() const { return wait_.running(); }

  std::shared_ptr<T> ResultObject;
  std::vector<std::shared_ptr<T>> Siblings;  // all sprites of the same picture, when it is one
  GlobalLookupManager::DLCError error = GlobalLookupManager::DLCError::None;

 private:
  static Routine<> WaitForLoaded(std::shared_ptr<ObjLoadRequest> self) {
    {
      const auto source = co_await self->manager_->open(self->objref_);
      self->error = source.error;
      if (source.bundle) {
        Assets& assets = self->manager_->engine().assets();
        self->ResultObject = co_await assets.template load<T>(source.path, source.bundle);
        if constexpr (std::same_as<T, Sprite>) {
          self->Siblings = source.bundle->template loadAll<T>(source.path.substr(0, source.path.find('|')));
        }
      }
    }
    if (!self->resultCallback_ || (self->watched_.isSet() && !self->watched_.alive())) co_return;
    self->resultCallback_(self->objref_, self->ResultObject);
  }

  Ref<GlobalLookupManager> manager_;
  ObjectRef<T> objref_;
  Liveness watched_;
  LoadRequestCallback resultCallback_;
  RoutineHandle wait_;
};

template <class T>
std::shared_ptr<ObjLoadRequest<T>> GlobalLookupManager::LoadObjectAsync(const ObjectRef<T>& reference) {
  tellOfLoad(reference, typeOf<T>().name());
  return std::make_shared<ObjLoadRequest<T>>(*this, reference);
}

// Starts a load and waits for it; gives the object, or none.
template <class T>
class WaitForObjLoadRequest {
 public:
  explicit WaitForObjLoadRequest(const ObjectRef<T>& reference)
      : request_(GlobalLookupManager::Instance()->LoadObjectAsync(reference)) {
    request_->ManagedWait(nullptr, {});
  }

  bool keepWaiting() const { return request_->running(); }
  const std::shared_ptr<T>& Result() const { return request_->ResultObject; }

  auto operator co_await() const {
    struct Awaiter : detail::Wait {
      std::shared_ptr<ObjLoadRequest<T>> request;
      std::shared_ptr<T> await_resume() const { return request->ResultObject; }
    };
    return Awaiter{{.ready = [request = request_] { return !request->running(); }}, request_};
  }

 private:
  std::shared_ptr<ObjLoadRequest<T>> request_;
};

// For an owner that only cares for the object that it asked for last.
template <class T>
class ObjLoadRequestManager : public Tracked {
 public:
  using Callback = typename ObjLoadRequest<T>::LoadRequestCallback;

  // Takes the place of the request before it. The result comes while the watched component exists, if there
  // is one.
  void startRequest(const Component* watchObject, const ObjectRef<T>& reference, Callback callback) {
    if (!callback) return;
    activeRequest_ = GlobalLookupManager::Instance()->LoadObjectAsync(reference);
    const auto finished = [self = Ref(this), request = activeRequest_.get(), callback = std::move(callback),
                           watched = watchObject ? watchObject->liveness() : Liveness()](
                              const auto& reference, const auto& object) {
      const auto isActive = [&] { return self && self->activeRequest_.get() == request; };
      if (isActive() && (!watched.isSet() || watched.alive())) callback(reference, object);
      if (isActive()) self->activeRequest_.reset();
    };
    // The load goes on, whoever ends meanwhile.
    std::shared_ptr(activeRequest_)->ManagedWait(nullptr, finished);
  }
  void cancelRequest() { activeRequest_.reset(); }
  bool IsLoading() const { return activeRequest_ != nullptr; }

 private:
  std::shared_ptr<ObjLoadRequest<T>> activeRequest_;
};

}  // namespace quav

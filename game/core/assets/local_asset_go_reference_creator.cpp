#include "game/core/assets/local_asset_go_reference_creator.h"

#include "engine/base/errors.h"
#include "engine/engine.h"

namespace core {
namespace {

class InstantiationReleased : public engine::Cancelled {
 public:
  const char* what() const noexcept override { return "Instantiation was released."; }
};

}  // namespace

engine::Task<engine::Node*> LocalAssetGOReferenceCreator::InstantiateAsync(
    const engine::Placement& placement) {
  // After a failure, or when somebody else has destroyed the object, it is made anew.
  if (_creation && _creation->task.IsDone() && !GetResource()) Release();
  if (_creation) return _creation->task;
  auto creation = std::make_shared<Creation>();
  _creation = creation;
  creation->operation = engine::TheContent().Instantiate(_reference.key, placement);
  creation->task = Complete(creation);
  return creation->task;
}

engine::Task<engine::Node*> LocalAssetGOReferenceCreator::Complete(std::shared_ptr<Creation> creation) {
  engine::Node* made = nullptr;
  std::exception_ptr error;
  try {
    engine::Task<engine::Node*> operation = creation->operation.Wait();
    made = co_await operation;
  } catch (...) {
    error = std::current_exception();
  }
  if (creation->released) throw InstantiationReleased();
  if (error) std::rethrow_exception(error);
  if (!made) throw engine::InvalidOperation("Instantiation returned no object.");
  co_return made;
}

engine::Node* LocalAssetGOReferenceCreator::GetResource() const {
  return _creation ? _creation->operation.Result() : nullptr;
}

void LocalAssetGOReferenceCreator::Release() {
  if (!_creation) return;
  _creation->released = true;
  engine::TheContent().ReleaseInstance(_creation->operation);
  _creation.reset();
}

}  // namespace core

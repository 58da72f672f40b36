#pragma once
// One object made from a template of the content. Whoever asks while it is made, or later, gets the same one.

#include <memory>

#include "engine/content/content.h"
#include "game/core/assets/i_resource_loader.h"
#include "game/core/base/forward.h"

namespace core {

class LocalAssetGOReferenceCreator : public IResourceLoader<engine::Node> {
 public:
  explicit LocalAssetGOReferenceCreator(TemplateReference reference) : _reference(std::move(reference)) {}

  // The placement counts only for the call that begins it.
  engine::Task<engine::Node*> InstantiateAsync(const engine::Placement& placement = {});
  engine::Node* GetResource() const override;
  // Destroys the object. Those who still wait for it get a cancellation.
  void Release() override;
  const TemplateReference& Reference() const { return _reference; }
  bool IsEquals(const TemplateReference& reference) const { return reference == _reference; }

 private:
  struct Creation {
    engine::ContentHandle<engine::Node> operation;
    engine::Task<engine::Node*> task;
    bool released = false;
  };
  static engine::Task<engine::Node*> Complete(std::shared_ptr<Creation> creation);

  TemplateReference _reference;
  std::shared_ptr<Creation> _creation;
};

}  // namespace core

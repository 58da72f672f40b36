#pragma once
// Starts the application: the component of the first scene. It brings up the content, creates the registry of
// services and sets it loading; its bar goes on until the first scene shows.

#include <memory>
#include <string>

#include "engine/content/content.h"
#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace engine {
class Label;
class Slider;
}  // namespace engine

namespace core {

class BootstrapLoader : public engine::Component {
 public:
  static constexpr const char* ServiceContainerDataKey = "ServiceContainerData";
  static constexpr const char* ServiceContainerResource = "ServiceContainer";
  static constexpr const char* BootStageKey = "boot_stage";

  engine::Ref<engine::Node> screen;  // the root of the bar; it survives scene loads with the loader
  engine::Ref<engine::Slider> progress;
  engine::Ref<engine::Label> percents;

  void SetProgress(float value);  // 0 to 1, shown at once
  float GetProgress() const;
  void SetTargetProgress(float target);  // the bar moves there; it never moves back
  // How far the first scene is, 0 to 1: the rest of the bar.
  void SetSceneProgress(float sceneProgress);
  void Hide();  // for good

  void OnCreated() override;
  void OnStarted() override;
  void OnUpdate() override;

  // Once for each failed start; a cancellation is none.
  static void ReportBootFailure(services::FirebaseModule* firebaseModule, const std::string& stage,
                                const std::exception_ptr& error);

 private:
  engine::Routine Start();
  engine::Routine TrackProgress(engine::ContentHandleBase handle, float from, float to, const char* markName);
  static engine::Task<> ObserveStartLoading(ProviderContainer& serviceContainer,
                                            std::shared_ptr<services::FirebaseModule> firebaseModule);
  void MoveProgressTowards(float target);
  void HandOverToSceneProvider();

  std::shared_ptr<AtlasProvider> _atlasProvider;
  std::shared_ptr<services::FirebaseModule> _firebaseModule;
  float _targetProgress = 0;
};

}  // namespace core

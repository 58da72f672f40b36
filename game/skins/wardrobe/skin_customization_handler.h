#pragma once
// Opens and closes the wardrobe, wherever he asks for it. Whoever asks waits for the news that it has closed.

#include "game/core/screens/subscriptions.h"
#include "game/scene/objects/updatable.h"
#include "game/story/scenarios/customization_scenario.h"

namespace engine {
struct Pose;
}
namespace scene {
class GamePlayHandler;
}
namespace state {
struct SkinCustomizationStartData;
}

namespace skins {

class SkinCustomizationManagerData;
class SkinCustomizer;

class SkinCustomizationHandler : public engine::Tracked, public scene::IUpdatable {
 public:
  SkinCustomizationHandler(scene::GamePlayHandler& game, const SkinCustomizationManagerData& data)
      : _game(game), _data(data) {}
  void Init();
  void AddListeners();
  void RemoveListeners();

  engine::Event<> OnCloseEvent;
  bool IsOpen() const { return _customizer.IsAlive(); }

  void UpdateFrame() override;  // while it is open

 private:
  void OnSkinCustomizationStarted(const state::SkinCustomizationStartData& start);
  void StartCustomization(const engine::Pose& pose);
  void FinishCustomizationInterstitial();
  void FinishCustomization();
  void Close();

  scene::GamePlayHandler& _game;
  const SkinCustomizationManagerData& _data;
  story::CustomizationScenario _scenario;
  engine::Ref<SkinCustomizer> _customizer;
  core::Subscriptions _listening;
};

}  // namespace skins

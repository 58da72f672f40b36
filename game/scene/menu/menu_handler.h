#pragma once
// The root of the main-menu scene: joins the menu screen to the services, plays music and the title's animation, and
// loads the city when the player presses play.

#include <memory>
#include <vector>

#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace engine {
class AudioSource;
class Camera;
class TimelineDirector;
}  // namespace engine
namespace services {
class AdvertsMainMenuController;
}
namespace skins {
class SkinConfiguration;
}
namespace ui {
class MenuScreen;
}

namespace scene {

class MenuHandlerAndroid : public engine::Component {
 public:
  engine::Ref<ui::MenuScreen> menuScreen;
  engine::Ref<engine::AudioSource> trackSource;
  std::vector<engine::Ref<engine::TimelineDirector>> directors;  // the menu's looping animations
  engine::Ref<engine::TimelineDirector> headlineDirector;
  engine::Ref<engine::Node> offersView;
  engine::Ref<skins::SkinConfiguration>
      skinConfiguration;  // of the character that wears the player's clothes

  MenuHandlerAndroid();
  ~MenuHandlerAndroid() override;
  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  engine::Routine FirstFrames();
  void Play();
  void OnLoadingFailed();
  void RestoreMenu();
  void StartAnimations();
  void OnTimeScalePause();
  void OnTimeScalePlay();
  void OnShopShowed();
  void OnShopClosed();
  void SyncSkin();
  static engine::Task<> DressCharacter(engine::Ref<MenuHandlerAndroid> self);
  static engine::Task<> CreateOffers(engine::Ref<MenuHandlerAndroid> self);
  void DisposeOffers();
  void OnOfferShow();
  void OnOfferHide();

  core::ProviderContainer* _providers = nullptr;
  std::unique_ptr<services::AdvertsMainMenuController> _advertsController;
  std::vector<engine::Ref<engine::Camera>> _cameras;
  bool _isPopupOpened = false;
  float _volume = 1;  // of the music, to go back to
};

}  // namespace scene

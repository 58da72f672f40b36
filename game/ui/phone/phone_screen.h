#pragma once
// How the phone looks: its controls and its pages. SmartphoneModule and the apps give them their meaning.

#include "engine/base/event.h"
#include "engine/ui/make.h"
#include "game/core/screens/elements_state.h"

namespace engine {
class FeedbackPlayer;
}  // namespace engine
namespace state {
class CounterWidget;
}  // namespace state

namespace ui {

class AbstractRunnable;
class AmmoDetailsView;
class UniListView;

class PhoneScreen : public engine::Component {
 public:
  using Button = engine::Ref<engine::Button>;
  static PhoneScreen& Build(engine::Node& node);

  engine::Ref<engine::Label> currentTime;
  engine::Ref<AbstractRunnable> showPhone, hidePhone;
  Button osNavigationOff, osNavigationHome;

  // --- the home page ---
  Button featureGifts, featureQuests, featureMap, featureCamera, featureMyVehicles, featureInventory,
      featureAmmo, featureCloth, featureCollections, featureMemcoins, featureRampage, featureSettings,
      featureArcade, featureProfileLeveling, featureBattlePass;
  Button storeGuns02, storeVehicles01;
  Button mediaYoutube, mediaDiscord, mediaTelegram;
  engine::Ref<state::CounterWidget> counterQuests, counterCollections, counterBattlePass, counterGifts;

  // --- the other pages ---
  Button appCameraClose, appCameraToggleMode, appCameraPhoto;
  engine::Ref<engine::Slider> appCameraZoom;
  engine::Ref<engine::Image> appShareImage;
  Button appShareBack, appShareSend;
  engine::Ref<UniListView> myVehiclesList, weaponsAmmoList;
  engine::Ref<AmmoDetailsView> weaponsAmmoDetails;

  // What each page shows; `all` has everything that any of them has.
  core::ElementsState all, smartphoneState, cameraState, shareState, makePhotoState, myVehiclesState,
      ammoState;
  engine::Ref<engine::FeedbackPlayer> clickFeedbacks, shutterFeedbacks;

  engine::Event<> OnDisableEvent, OnEnableEvent;
  engine::Event<> OnOrderBehindEvent;  // on a narrow screen the phone hides one that has just come

  // With the animation and its sound, or at once.
  void Raise();
  void Lower();
  void SetRaised(bool raised);

  void OnEnabled() override { OnEnableEvent(); }
  void OnDisabled() override { OnDisableEvent(); }

 private:
  void StopAnimations();

  engine::Ref<engine::Node> _pages;  // off while the phone is in his pocket
  engine::Ref<engine::FeedbackPlayer> _raiseFeedbacks, _lowerFeedbacks;
};

}  // namespace ui

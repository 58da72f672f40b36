// The HUD as it stands in the scene, and how player and HUD join the scene.

#include <cmath>

#include "engine/content/content.h"
#include "engine/render/cameras/camera.h"
#include "engine/scene/scene.h"
#include "engine/ui/make.h"
#include "game/core/screens/keeps_markers_off.h"
#include "game/core/screens/new_to_fingers.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/start/provider_container.h"
#include "game/passes/sbp_provider.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/hud/action_button.h"
#include "game/player/hud/settings_key.h"
#include "game/player/hud/ui_manager.h"
#include "game/player/input/tarvik_joystick_proxy.h"
#include "game/player/movement/player_controller.h"
#include "game/player/player_handler.h"
#include "game/player/player_rig.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/scene/objects/scene_part.h"
#include "game/state/counters/counter_widget.h"
#include "game/ui/menus/abstract_interaction_menu_ui.h"

namespace player {
namespace {

namespace make = engine::make;
using engine::Place;
using scene::GamePlayHandler;

// The thumb may land anywhere on the stick's area, but the ring waits where no menu covers it.
void RestInThumbCorner(engine::Node& stick) {
  stick.Require<engine::Box>().SetAnchors({}, {0, 2 / 3.0f});
  engine::Box& ring = *stick.Require<engine::Joystick>().base;
  constexpr float kUp = 192;  // above it lies the fire button
  ring.SetAnchors({}, {});
  ring.SetPosition({core::ScreenPlan::kThumbWidth - ring.Size().x / 2 - 8, kUp});
  ring.GetNode().AddComponent<core::KeepsMarkersOff>();
}

const scene::ScenePart part("Hud", [](scene::SceneBuild& build) {
  UIManager& hud = build.Add("Hud").AddComponent<UIManager>();
  hud.GetNode().AddComponent<SettingsKey>([&hud] { hud.OpenSettings(); });
  engine::Ref<engine::Node> move, jump, crouch, interact, enter, phone;
  make::Screen("Walking")
      .With(
          make::Layer("Touch")
              .Component<engine::CanvasGroup>()
              .Component<core::SizedForThumbs>()
              .Keep(hud.touchControls)
              .With(make::Joystick("Move", 260)
                        .Size(784, 0)
                        .At(Place::LeftBottom)
                        .Do(RestInThumbCorner)
                        .Component<TarvikJoystickProxy>()
                        .Keep(move),
                    make::HoldButton("Jump", "jump", 168)
                        .At(Place::RightBottom, 64, 72)
                        .Component<JumpButton>()
                        .Keep(jump),
                    // On a tablet it comes up where he taps through a talk.
                    make::HoldButton("Crouch", "crouch", 120)
                        .At(Place::RightBottom, 256, 72)
                        .Component<CrouchButton>()
                        .Component<core::NewToFingers>()
                        .Keep(crouch)),
          core::ScreenPlan::kPhoneButton(make::HoldButton("Phone", "phone", 96))
              .Component<PhoneButton>()
              .With(core::pieces::KeyHint("P").At(Place::LeftBottom, -12, -12))
              .With(state::CounterWidget::Look().At(Place::LeftTop, -8, -8).Keep(hud.counterWidget))
              .Keep(phone),
          make::Layer("Actions").Component<core::SizedForThumbs>().With(
              // 5 mm beside "Fire", which he may mean at a car's door. Also a hint for those who have a key.
              make::HoldButton("Interact", "hand", 120)
                  .At(Place::RightBottom, 20, 304)
                  .Component<InteractButton>()
                  .Component<core::PressedByKey>(std::string("Interact"), core::KeyFor::Sight)
                  .With(core::pieces::KeyHint("E").At(Place::LeftTop, -12, -12))
                  .Keep(interact),
              make::HoldButton("Throw", "throw", 120)
                  .At(Place::RightBottom, 20, 448)
                  .Component<ThrowButton>()
                  .With(core::pieces::KeyHint("G").At(Place::LeftTop, -12, -12))
                  .Hidden()
                  .Keep(hud.throwBodyUI),
              make::HoldButton("Enter", "steering", 120)
                  .At(Place::RightBottom, 20, 304)
                  .Component<VehicleEnterButton>()
                  .With(core::pieces::KeyHint("F").At(Place::LeftTop, -12, -12))
                  .Hidden()
                  .Keep(enter)),
          // Where he looks, at a vehicle that lets nobody in: a sign, and no button.
          make::Icon("lock", 56).Named("Locked").Center(0, -72).Hidden().Keep(hud.lockedSign))
      .Build(hud.GetNode());

  hud.joystick = move->Require<TarvikJoystickProxy>();
  hud.actions = {jump->Require<JumpButton>(),
                 crouch->Require<CrouchButton>(),
                 interact->Require<InteractButton>(),
                 enter->Require<VehicleEnterButton>(),
                 hud.throwBodyUI->Require<ThrowButton>(),
                 phone->Require<PhoneButton>()};
  hud.interactUI = interact;
  hud.vehicleUIs = {enter};
  interact->SetActive(false);
  hud.all.group = {move, jump, crouch, phone};
  hud.selfieWalking.group = {move};
  hud.normalWalking = hud.all;
  hud.hiddenWhileSwimming.group = {crouch, phone};
  hud.ragdollState.group = {move};  // it bends his flight
});

const auto hud = scene::SceneObject<UIManager>::InScene(
    "UIManager",
    [](GamePlayHandler& game, UIManager& self) {
      const PlayerRig& rig = game.Bindings<PlayerRig>();
      self.Init(*rig.inputManager, *game.PlayerMachine, *game.EventMachine,
                *game.PlayerHandler->GetPlayerSwimming(), *game.ProviderContainer->AdvertsProvider);
      for (auto* menu : scene::GameObjects::GetSceneObjects<ui::AbstractInteractionMenuUi>())
        self.menus.emplace_back(menu);
      self.InitPhoneBadge(*game.ProviderContainer->CountersProvider, *game.ProviderContainer->SbpProvider);
    },
    &GamePlayHandler::UIManager);

}  // namespace
}  // namespace player

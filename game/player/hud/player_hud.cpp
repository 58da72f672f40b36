// The HUD as it stands in the scene, and how player and HUD join the scene.

#include <cmath>

#include "engine/content/content.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "engine/ui/make.h"
#include "game/core/start/provider_container.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/health/player_health.h"
#include "game/player/hud/action_button.h"
#include "game/player/hud/health_bar.h"
#include "game/player/hud/player_damage_screen_gfx.h"
#include "game/player/hud/ui_manager.h"
#include "game/player/input/tarvik_joystick_proxy.h"
#include "game/player/movement/player_controller.h"
#include "game/player/player_handler.h"
#include "game/player/player_rig.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"

namespace player {
namespace {

namespace make = engine::make;
using engine::Place;
using scene::GamePlayHandler;

// White, stronger towards the edges: the middle of the picture stays clear.
engine::TextureRef MakeEdges() {
  constexpr int kSize = 64;
  std::vector<uint8_t> pixels;
  for (int i = 0; i < kSize * kSize; ++i) {
    float x = float(i % kSize) / (kSize - 1) * 2 - 1, y = float(i / kSize) / (kSize - 1) * 2 - 1;
    float edge = engine::Clamp01((std::hypot(x, y) - 0.45f) / 0.9f);
    pixels.push_back(uint8_t(edge * 200));
  }
  return engine::Texture::FromPixels(kSize, kSize, std::move(pixels), engine::Texture::Format::Alpha);
}

const scene::ScenePart part("Hud", [](scene::SceneBuild& build) {
  UIManager& hud = build.Add("Hud").AddComponent<UIManager>();
  engine::Ref<engine::Node> move, jump, crouch, interact, enter, health, pause;
  make::Screen("Walking")
      .With(make::Picture("Hurt", 0, 0)
                .Fill()
                .Tint("danger")
                .Do([](engine::Node& node) {
                  auto& image = node.Require<engine::Image>();
                  image.texture = MakeEdges();
                  image.keepsShape = image.blocksTouches = false;
                })
                .Component<PlayerDamageScreenGFX>(),
            make::Layer("Touch")
                .Component<engine::CanvasGroup>()
                .Keep(hud.touchControls)
                .With(make::Joystick("Move", 260)
                          .Size(800, 640)
                          .At(Place::LeftBottom)
                          .Component<TarvikJoystickProxy>()
                          .Keep(move),
                      make::HoldButton("Jump", "jump", 168)
                          .At(Place::RightBottom, 64, 72)
                          .Component<JumpButton>()
                          .Keep(jump),
                      make::HoldButton("Crouch", "crouch", 120)
                          .At(Place::RightBottom, 256, 72)
                          .Component<CrouchButton>()
                          .Keep(crouch)),
            // Also a hint for those who have a key for it.
            make::HoldButton("Interact", "hand", 120)
                .At(Place::RightBottom, 72, 264)
                .Component<InteractButton>()
                .Keep(interact),
            make::HoldButton("Enter", "steering", 136)
                .At(Place::RightBottom, 64, 264)
                .Component<VehicleEnterButton>()
                .Hidden()
                .Keep(enter),
            make::Row(28)
                .At(Place::LeftTop, 40, 40)
                .Across(engine::LayoutGroup::Align::Center)
                .With(make::Icon("heart", 44).Tint("danger"),
                      make::Bar("Health", "danger").Size(240, 20).Component<HealthBar>())
                .Keep(health),
            make::IconButton("Pause", "pause", "hud")
                .At(Place::RightTop, 32, 32)
                .OnClick(&hud, &UIManager::OpenSettings)
                .Keep(pause))
      .Build(hud.GetNode());

  hud.joystick = move->Require<TarvikJoystickProxy>();
  hud.actions = {jump->Require<JumpButton>(), crouch->Require<CrouchButton>(),
                 interact->Require<InteractButton>(), enter->Require<VehicleEnterButton>()};
  hud.interactUI = interact;
  hud.vehicleUIs = {enter};
  interact->SetActive(false);
  hud.all.group = {move, jump, crouch, health, pause};
  hud.normalWalking = hud.all;
  hud.ragdollState.group = {health, pause};
});

const auto hud = scene::SceneObject<UIManager>::InScene(
    "UIManager",
    [](GamePlayHandler& game, UIManager& self) {
      const PlayerRig& rig = game.Bindings<PlayerRig>();
      self.Init(*rig.inputManager, rig.playerController->GetNode().Require<HealthManager>(),
                *game.PlayerMachine, *game.EventMachine);
    },
    &GamePlayHandler::UIManager);

}  // namespace
}  // namespace player

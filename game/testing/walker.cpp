#include "game/testing/walker.h"

#include "engine/content/content.h"
#include "engine/input/input.h"
#include "engine/math/measures.h"
#include "engine/scene/scene.h"
#include "engine/ui/box.h"
#include "engine/ui/joystick.h"
#include "engine/ui/ui.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/provider_container.h"
#include "game/player/camera/camera_look.h"
#include "game/player/movement/player_controller.h"
#include "game/player/movement/player_state.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/screens/ui_game_handler.h"
#include "game/testing/street_ready.h"
#include "game/world/city/pieces/city_view.h"
#include "game/world/world_module.h"

namespace game::test {

using engine::Quat;
using scene::GamePlayHandler;

namespace {
constexpr float kSwipe = 2.2f;    // pixels a frame for each degree that is left to turn
constexpr float kSwipeMost = 70;  // pixels a frame
}  // namespace

bool CanTap(const std::string& element) {
  if (!engine::TheUi().FindElement(element)) return false;
  try {
    engine::TheUi().TapPoint(element);
    return true;
  } catch (const engine::InvalidOperation&) {
    return false;
  }
}

Walker::Walker(engine::test::GameRun& game)
    : _game(game), _thumb(game.engine, 11), _look(game.engine, 12), _button(game.engine, 13) {
  game.WaitFor("the street", [] {
    auto* container = core::ProviderContainer::Instance;
    if (!container || container->SceneProvider->IsLoading()) return false;
    if (engine::TheScenes().Active().Name() == "MainMenu") container->SceneProvider->LoadGameplay();
    return IsStreetReady();
  });
  auto& stick = game.WaitForElement("Move").Require<engine::Joystick>();
  _stickMiddle = engine::TheUi().TapPoint("Move");
  _stickRadius = Vec2::Distance(stick.base->ToScreen({stick.radius, 0}), stick.base->ToScreen({}));
}

player::PlayerHandler& Walker::Player() const { return *GamePlayHandler::Instance->PlayerHandler; }
const world::City& Walker::City() const {
  static engine::Ref<world::CityView> view;  // looked for once in a scene
  if (!view) view = engine::TheScenes().Active().FindComponent<world::CityView>();
  return view->GetCity();
}

Vec3 Walker::Feet() const {
  player::PlayerController& controller = *Player().GetPlayerController();
  return controller.GetNode().Position() - Vec3::Up() * (controller.characterController->Height() / 2);
}
float Walker::Yaw() const { return Player().GetPlayerController()->GetNode().Rotation().Euler().y; }
bool Walker::IsCrouching() const { return Player().GetPlayerController()->playerState->crouching; }
bool Walker::IsWalking() const { return Player().IsExplorer() && Player().GetHealth() > 0; }

void Walker::Push(Vec2 stick) {
  if (stick == Vec2()) {
    _thumb.Lift();
    return;
  }
  // The stick stands where the thumb comes down.
  if (!_thumb.IsDown()) {
    _thumb.Rest(_stickMiddle);
    Frame();
  }
  _thumb.Rest(_stickMiddle + stick * _stickRadius);
}

Vec2 Walker::FreeSpot(Vec2 usual) {
  const Vec2 screen = engine::TheUi().ScreenSize();
  for (Vec2 part : {usual, Vec2(0.73f, 0.38f), Vec2(0.86f, 0.48f), Vec2(0.66f, 0.12f)}) {
    const Vec2 spot(screen.x * part.x, screen.y * part.y);
    if (!engine::TheUi().BoxAt(spot) && !engine::TheUi().PressedBy(spot)) return spot;
  }
  return {screen.x * usual.x, screen.y * usual.y};
}

void Walker::LookAlong(float yaw, float strength) {
  float left = engine::DeltaAngle(Yaw(), yaw);
  if (std::fabs(left) < 0.2f) {
    _look.Lift();
    return;
  }
  Vec2 screen = engine::TheUi().ScreenSize();
  Vec2 next = _look.At() + Vec2(engine::Clamp(left * kSwipe, -kSwipeMost, kSwipeMost) * strength, 0);
  if (!_look.IsDown()) {
    _lookMiddle = FreeSpot({0.72f, 0.6f});
    _look.Rest(_lookMiddle);
  } else if (std::fabs(next.x - _lookMiddle.x) > screen.x * 0.2f) {
    _look.Lift();
  } else {
    _look.Rest(next);
  }
}

void Walker::Tap(const char* button) {
  _button.Rest(engine::TheUi().TapPoint(button));
  Frame();
  _button.Lift();
}

void Walker::LetGo() {
  _thumb.Lift();
  _look.Lift();
  _button.Lift();
}

bool Walker::WalkTo(Vec2 at, double seconds, float reach) {
  for (double passed = 0; passed < seconds; passed += engine::test::TestEngine::kFrame) {
    Vec2 left = at - Vec2(Feet().x, Feet().z);
    if (left.Length() < reach) {
      LetGo();
      Frame();
      return true;
    }
    float yaw = YawOf(left);
    LookAlong(yaw);
    // He sets off once he looks there, and takes the last steps slowly.
    float off = std::fabs(engine::DeltaAngle(Yaw(), yaw));
    Push(off > 25 ? Vec2() : Vec2(0, engine::Clamp(left.Length() / 2, 0.35f, 1.0f)));
    Frame();
  }
  LetGo();
  Frame();
  return false;
}

void Walker::AnswerScreens() {
  if (!engine::TheUi().FindElement("Jump") && CanTap("Close")) return _game.Tap("Close");
  for (const char* way : {"Escape", "Pay"}) {
    if (engine::TheUi().FindElement(way)) return _game.Tap(way);
  }
}

void Walker::GetOut() {
  LetGo();
  _game.WaitFor("the way out", [&] {
    AnswerScreens();
    return IsWalking() && !GamePlayHandler::Instance->UIGameHandler->IsFaded();
  });
}

void Walker::PutAt(Vec3 feet, float yaw) {
  LetGo();
  engine::Task<> ready = scene::GamePlayHandler::Instance->WorldModule->Preload(feet);
  _game.WaitFor("the street around him", [&] { return ready.IsDone(); });
  const auto& body = *Player().GetPlayerController()->characterController;
  Player().PlayerTeleport(feet + Vec3::Up() * (body.Height() / 2 + body.skinWidth), Quat::Yaw(yaw));
  _game.engine.Frames(2);
}
void Walker::PutAt(const world::Place& place) { PutAt(place.position, place.yaw); }

}  // namespace game::test

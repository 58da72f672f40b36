/*
 * Plays the armed part of a game through touches: it picks a weapon in the picker, turns the view
 * by swiping and holds the buttons. AimAt and Track measure the angles that are left, let SwipeBy
 * move the aiming finger for one frame and measure again, until the view is right or the time is
 * up. A second finger works the fire and reload buttons, so aiming and shooting don't share a
 * touch.
 */
#include "game/testing/shooter.h"

#include <algorithm>

#include "engine/content/content.h"
#include "engine/ui/scroll.h"
#include "engine/ui/ui.h"
#include "game/player/camera/camera_look.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/weapons/kit/i_weapon_status.h"
#include "game/weapons/kit/item_manager.h"
#include "game/weapons/kit/weapon_category_order.h"

namespace game::test {

using scene::GamePlayHandler;
using weapons::WeaponCategoryOrder;

namespace {

constexpr float kOnTarget = 0.1f;  // degrees
constexpr float kSwipe = 2;        // pixels a frame for each degree that is left
constexpr float kSwipeMost = 40;   // pixels a frame

}  // namespace

Shooter::Shooter(engine::test::GameRun& game)
    : Walker(game), _run(game), _aiming(game.engine, 14), _trigger(game.engine, 15) {
  game.WaitFor("something in his hands", [&] { return Items().GetWeapon() && !Items().Switching; });
}

weapons::ItemManager& Shooter::Items() const {
  return *GamePlayHandler::Instance->PlayerWalkingCamera->ItemManager();
}
int Shooter::Rounds() const { return Items().GetWeaponStatus()->GetTotalAmmoCount(); }

void Shooter::Pick(const std::string& key) {
  const auto* item = engine::TheContent().Find<state::ItemObject>(key);
  if (!item) throw engine::KeyNotFound("There is no item \"" + key + "\".");
  core::WeaponCategory category = WeaponCategoryOrder::Get(item);
  std::vector<state::ItemObject*> list;
  WeaponCategoryOrder::FillFirstPersonItems(
      GamePlayHandler::Instance->InventoryMachine->Settings().inventory->GetItems(), list);
  std::erase_if(list, [&](auto* other) { return WeaponCategoryOrder::Get(other) != category; });

  _run.Tap("HeldIcon");
  _run.Tap("Picker/" + engine::NameOf(category) + "/List");
  // Tiles are numbered within their category, so the list is built from the inventory and cut down
  // to that category to find the item's number.
  std::string tile = "Picker/Weapon" + std::to_string(std::ranges::find(list, item) - list.begin());
  // The tile may be scrolled out of the list on either side, so he swipes one way and then the
  // other.
  for (float swipe : {200.0f, -200.0f}) {
    if (CanTap(tile)) break;
    _run.Drag("Weapons/List", {0, swipe});
    _run.Seconds(0.5);
  }
  _run.Tap(tile);
  _run.WaitFor(
      key + " in his hands", [&] { return Items().GetCurrentItemId() == item->id && !Items().Switching; }, 3);
}

Vec2 Shooter::AnglesTo(Vec3 point) const {
  Vec3 wanted = engine::Quat::LookRotation(point - Player().GetPosition()).Euler();
  Vec3 now = Player().GetCameraTransform()->Rotation().Euler();
  // The second pair is swapped because the x angle grows downwards: from 10 to a wanted 4 gives 6
  // upwards.
  return {engine::DeltaAngle(now.y, wanted.y), engine::DeltaAngle(wanted.x, now.x)};
}

void Shooter::SwipeBy(Vec2 angles, float eagerness) {
  // With a multiplier of 1 and an eagerness of 2, 3 degrees make 6 pixels, while 30 degrees would
  // make 60 and are cut to 40.
  float pixels =
      std::min(angles.Length() * eagerness / Items().CameraLook->sensitivityMultiplier, kSwipeMost);
  Vec2 next = _aiming.At() + angles.Normalized() * pixels;
  if (!_aiming.IsDown()) {
    _aimingFrom = FreeSpot({0.62f, 0.55f});
    _aiming.Rest(_aimingFrom);
  } else if (Vec2::Distance(next, _aimingFrom) > engine::TheUi().ScreenSize().y * 0.35f) {
    _aiming.Lift();
  } else {
    _aiming.Rest(next);
  }
  Frame();
}

bool Shooter::AimAt(Vec3 point, double seconds) {
  constexpr int kSteadyFrames = 6;  // the view glides on a little after a swipe
  int steady = 0;
  for (double passed = 0; passed < seconds && steady < kSteadyFrames;
       passed += engine::test::TestEngine::kFrame) {
    Vec2 left = AnglesTo(point);
    // One frame off the target starts the count anew, so a view that only sweeps across the point
    // doesn't pass.
    steady = left.Length() < kOnTarget ? steady + 1 : 0;
    SwipeBy(left, kSwipe);
  }
  _aiming.Lift();
  Frame();
  return steady >= kSteadyFrames;
}

bool Shooter::Track(const std::function<Vec3()>& point, float degrees, double seconds) {
  auto isOnIt = [&] { return AnglesTo(point()).Length() < degrees; };
  // The point is asked for again in each frame because it moves. The first hit is enough here, as
  // the view would not come to rest on it.
  for (double passed = 0; passed < seconds && !isOnIt(); passed += engine::test::TestEngine::kFrame)
    SwipeBy(AnglesTo(point()), 2 * kSwipe);
  const bool hasIt = isOnIt();
  _aiming.Lift();
  Frame();
  return hasIt;
}

void Shooter::Fire(double seconds) {
  _trigger.Rest(engine::TheUi().TapPoint("Fire"));
  Frame();
  // The frame above already counts towards the time.
  _run.Seconds(std::max(0.0, seconds - engine::test::TestEngine::kFrame));
  _trigger.Lift();
  Frame();
}

void Shooter::Reload() {
  _trigger.Rest(engine::TheUi().TapPoint("Reload"));
  Frame();
  _trigger.Lift();
  Frame();
}

}  // namespace game::test

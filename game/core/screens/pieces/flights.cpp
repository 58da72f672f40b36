/*
 * Sends icons from one point to a target, on a screen made for this flight alone. Send fixes the
 * start and the count, then launches each icon with a tween of its own, delayed by its number. The
 * icons share one counter: each arrival lowers it, and the one that brings it to zero destroys the
 * screen and calls onLast.
 */
#include "game/core/screens/pieces/flights.h"

#include <cmath>
#include <memory>

#include "engine/engine.h"
#include "engine/ui/make.h"
#include "engine/ui/ui.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/assets/play_sound.h"
#include "game/core/screens/screen_plan.h"

namespace core {

namespace make = engine::make;
using engine::Vec2;

namespace {

struct Flying : engine::Component {
  Flight flight;
  Vec2 start, last;  // pixels
  int left = 0;

  Vec2 Target() {
    auto* box = flight.to && flight.to->IsActive() ? flight.to->GetComponent<engine::Box>() : nullptr;
    // Remembers the last centre seen, so that icons whose target goes or is switched off fly on to
    // where it was. Before a target is seen, that is the start.
    return last = box ? box->ScreenRect().Center() : last;
  }

  void Launch(int number) {
    engine::Node& thing = make::Icon(flight.sprite, flight.size).Center().Build(GetNode());
    auto& box = thing.Require<engine::Box>();
    // Each in an arc of its own: they fan out and come together.
    const float side = float(number % 5 - 2) * 0.18f;
    // The bend is zero at both ends, as the sine is. Icon 0 has a side of -0.36, so halfway it is
    // off the straight line by 0.36 of the distance; icon 2 flies straight, and icon 5 repeats
    // icon 0.
    auto fly = [this, &box, side](float share) {
      const Vec2 to = Target(), way = to - start, across(-way.y, way.x);
      const Vec2 at = start + way * share + across * (side * std::sin(share * engine::kPi));
      box.SetPosition(GetNode().Require<engine::Box>().FromScreen(at));
      // Grows from 0.6 to 1.2 at five eighths of the way and lands at about 0.95.
      const float size = 0.6f + 0.6f * std::sin(share * engine::kPi * 0.8f);
      box.GetNode().SetLocalScale({size, size, 1});
    };
    auto arrive = [this, &thing, number] {
      thing.Destroy();
      // It may all end in what the listeners do.
      PlaySound("interface/points_arrive");
      // Taken out of the flight before the node is destroyed, since the flight belongs to a
      // component of that node.
      auto onArrived = flight.onArrived;
      auto onLast = --left == 0 ? flight.onLast : nullptr;
      if (left == 0) GetNode().Destroy();
      if (onArrived) onArrived(number);
      if (onLast) onLast();
    };
    thing.SetLocalScale({0, 0, 1});
    engine::TheTweens().Run(&box, fly,
                            {.duration = flight.duration,
                             .delay = flight.apart * float(number),
                             .ease = engine::ease::In,
                             .unscaled = true,
                             .onStart = [] { PlaySound("interface/points_fly"); },
                             .onComplete = arrive});
  }
};

}  // namespace

void Flights::Send(Flight flight) {
  // With nothing to send, onLast still comes, at once, so whoever waits for it goes on.
  if (flight.count <= 0) {
    if (flight.onLast) flight.onLast();
    return;
  }
  engine::Node& screen = make::Screen("Flight", CanvasOrder::kToasts + 1).Component<Flying>().Build();
  auto& flying = screen.Require<Flying>();
  auto* from = flight.from ? flight.from->GetComponent<engine::Box>() : nullptr;
  flying.start = flight.fromPixels ? *flight.fromPixels
                 : from            ? from->ScreenRect().Center()
                                   : engine::TheUi().ScreenSize() * 0.5f;
  flying.last = flying.start;
  flying.left = flight.count;
  flying.flight = std::move(flight);
  for (int i = 0; i < flying.flight.count; ++i) flying.Launch(i);
}

}  // namespace core

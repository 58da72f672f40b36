#pragma once
// While he looks at a dream: he stands still beside it, cannot be hurt, and a camera turns round the podium. Whatever
// calls for him meanwhile ends it.

#include <vector>

#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/core/screens/windows/window_hold.h"

namespace player {
class PlayerHandler;
}
namespace state {
class GameMachine;
}

namespace weapons {
class ItemManager;
}

namespace machines {

class DreamMachineInspectionCamera;
class DreamMachinePodiumView;

struct DreamMachineInterruptions {
  state::PlayerMachine& playerMachine;
  state::GameMachine& gameMachine;
  core::SceneProvider& scenes;
  state::EventMachine& events;
  // Death, arrest, a scene load, an offer or the shop, and leaving the street.
  void Listen(core::Subscriptions& to, std::function<void()> interrupt) const;
};

class DreamMachineInspectionSession : public engine::Tracked {
 public:
  static constexpr float ActorSideGap = 0.8f, ActorFrontShare = 0.6f, ActorMaxRadius = 3.9f;  // metres

  DreamMachineInspectionSession(const DreamMachineInterruptions& interruptions, player::PlayerHandler& player,
                                const state::InventoryMapperProvider& mapper, weapons::ItemManager* items);
  ~DreamMachineInspectionSession();

  engine::Event<> OnInterruptedEvent;
  bool CanOpen() const;
  void Open(DreamMachinePodiumView& podium);
  // Of the model; empty bounds leave the view as it is.
  void SetBounds(const engine::Bounds& bounds, std::vector<engine::Bounds> parts,
                 const state::ItemObject* vehicle);
  void Orbit(engine::Vec2 delta);
  void Tick(float panelFraction);
  void Dispose();

 private:
  engine::Bounds PlaceActor(const engine::Bounds& bounds, bool isAircraft);

  const DreamMachineInterruptions _interruptions;
  player::PlayerHandler& _player;
  const state::InventoryMapperProvider& _mapper;
  engine::Ref<weapons::ItemManager> _items;  // what he holds
  core::WindowHold _hold;
  core::Subscriptions _listening;
  engine::Ref<DreamMachineInspectionCamera> _camera;
  engine::Ref<DreamMachinePodiumView> _podium;
  bool _isOpen = false, _hidItems = false;
};

}  // namespace machines

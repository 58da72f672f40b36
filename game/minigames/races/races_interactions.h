#pragma once
// Whether the player may enter a meeting; and while he is at one, no shop, settings, gifts or phone open.

#include <functional>
#include <vector>

#include "game/core/base/forward.h"
#include "game/minigames/races/race_interaction_gate.h"

namespace player {
class PlayerHandler;
}  // namespace player
namespace shop {
class GiftsController;
}  // namespace shop
namespace ui {
class SmartphoneModule;
}  // namespace ui

namespace minigames {

class MiniGameMachine;

class RacesInteractions {
 public:
  struct Links {
    player::PlayerHandler& player;
    core::ProviderContainer& providers;
    ui::SmartphoneModule& phone;
    shop::GiftsController& gifts;
    MiniGameMachine& miniGames;
  };

  RacesInteractions(const Links& links, RaceInteractionGate& gate);

  bool HasWindow() const;
  bool CanEnter() const;
  void ClosePhone();
  void Dispose();

 private:
  using Permission = std::function<bool()>;

  // Stands in for a screen's own rule.
  struct CallbackGuard {
    engine::Ref<RaceInteractionGate> gate;
    Permission previous;
    bool operator()() const { return !(gate && gate->IsBlocked()) && (!previous || previous()); }
  };

  const Links _links;
  std::vector<Permission*> _guarded;
};

}  // namespace minigames

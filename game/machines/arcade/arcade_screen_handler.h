#pragma once
// Opens the cabinet when a phone or a machine in the city asks for it, tells what he does there, and shows the adverts
// that it asks for between two games.

#include <string>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/machines/arcade/arcade_screen_data.h"
#include "game/machines/arcade/arcade_types.h"

namespace scene {
class PaycheckHandler;
}

namespace machines {

class ArcadeScreen;

class ArcadeScreenHandler : public engine::Tracked {
 public:
  ArcadeScreenHandler(ArcadeProvider& provider, state::EventMachine& events, scene::PaycheckHandler& adverts)
      : _provider(provider), _events(events), _adverts(adverts) {}

  engine::Event<const ArcadeScreenData&> OnScreenOpenedEvent;
  engine::Event<const ArcadeScreenData&, bool, bool> OnScreenClosedEvent;  // by him; silently
  engine::Event<ArcadeTypes> OnArcadeTypeClickedEvent;
  engine::Event<ArcadeTypes> OnArcadeTypePlayClickedEvent;  // also when he can't pay
  engine::Event<ArcadeTypes, std::string>
      OnArcadeTypeCloseClickedEvent;                               // from where: ArcadeScreen's placements
  engine::Event<ArcadeTypes, int> OnArcadeTypeRetryClickedEvent;   // the score; also when he can't pay
  engine::Event<ArcadeTypes, int, int> OnArcadeTypeGameOverEvent;  // score, money
  engine::Event<int, int, int> OnBuySpinEvent;  // how many; spins before it, spins played in his life
  engine::Event<int, int> OnSpinPlayedEvent;    // spins left, spins played
  engine::Event<WheelSectionType, std::string, int, int>
      OnSpinWinEvent;  // the prize's name, amount, spins played

  void AddListeners();
  void RemoveListeners();
  void ShowScreen(const ArcadeScreenData& data);
  void CloseScreen();  // for the cabinet
  bool IsArcadeGameOpened() const { return bool(_screen); }

 private:
  ArcadeProvider& _provider;
  state::EventMachine& _events;
  scene::PaycheckHandler& _adverts;
  engine::Ref<ArcadeScreen> _screen;
  ArcadeScreenData _data;
  core::Subscriptions _listening;
};

}  // namespace machines

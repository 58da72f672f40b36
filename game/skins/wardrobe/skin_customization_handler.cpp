// The wardrobe. Whoever asks for it waits for the news that it has closed.

#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"

namespace skins {
namespace {

class SkinCustomizationHandler : public engine::Tracked {
 public:
  explicit SkinCustomizationHandler(state::EventMachine& eventMachine) : _eventMachine(eventMachine) {}
  void AddListeners() {
    _eventMachine.OnSkinCustomizationStarted.Add(this, &SkinCustomizationHandler::OnSkinCustomizationStarted);
  }
  void RemoveListeners() {
    _eventMachine.OnSkinCustomizationStarted.Remove(this,
                                                    &SkinCustomizationHandler::OnSkinCustomizationStarted);
  }

 private:
  void OnSkinCustomizationStarted(const state::SkinCustomizationStartData&) {
    // Not built yet: the SkinCustomizer and the session round it (StartCustomization, FinishCustomization,
    // OnCloseEvent). Until then every request is answered as one is that comes at the wrong time.
    _eventMachine.FireSkinCustomizationFinish();
  }

  state::EventMachine& _eventMachine;
};

const scene::SceneObject<SkinCustomizationHandler> row("SkinCustomizationHandler",
                                                       [](scene::GamePlayHandler& game) {
                                                         return std::make_unique<SkinCustomizationHandler>(
                                                             *game.EventMachine);
                                                       });

}  // namespace
}  // namespace skins

#pragma once
// An opponent's place and nickname above his vehicle.

#include <span>

#include "engine/scene/component.h"

namespace engine {
class CanvasGroup;
class Label;
}  // namespace engine
namespace npc {
class CarUnit;
}  // namespace npc

namespace minigames {

class RacesParticipantsConfig;

class RaceBotNameplateView : public engine::Component {
 public:
  // With a nickname that is not among those taken, while there is one.
  static RaceBotNameplateView& Create(npc::CarUnit& vehicle, const RacesParticipantsConfig& config,
                                      std::span<const std::string> taken);

  engine::Ref<engine::Label> nicknameText, positionText;
  float heightOffset = 0.75f;  // metres above the roof

  const std::string& Nickname() const;
  void SetPosition(int position);
  void Release();

  // Behind the list of places, or a button, it would run through what is written there.
  void OnLateUpdate() override;
  int UpdateOrder() const override { return 2001; }  // after the sticker has turned it

 private:
  int _position = 0;
  engine::Ref<engine::CanvasGroup> _words;
};

}  // namespace minigames

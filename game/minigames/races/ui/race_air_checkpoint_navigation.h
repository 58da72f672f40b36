#pragma once
// While the next ring is out of view or has been missed, the map's arrow points at it and a label says how much higher
// it hangs.

#include <memory>
#include <optional>

#include "engine/ui/make.h"

namespace map {
class MiniMapModule;
}  // namespace map
namespace player {
class PlayerHandler;
}  // namespace player

namespace minigames {

class IRaceSession;

class RaceAirCheckpointNavigation : public engine::Component {
 public:
  static engine::make::Element Make();

  engine::Ref<engine::Label> height;
  engine::Vec2 heightOffset{0, -72};  // from the arrow

  void Bind(std::shared_ptr<IRaceSession> session, map::MiniMapModule* miniMap,
            player::PlayerHandler& player);
  void Hide();  // gives the arrow back

  void OnLateUpdate() override;
  void OnDisabled() override { Hide(); }

 private:
  bool IsNeeded() const;
  void ShowHeight();

  std::shared_ptr<IRaceSession> _session;
  engine::Ref<map::MiniMapModule> _miniMap;
  engine::Ref<player::PlayerHandler> _player;
  engine::Ref<engine::Node> _target;  // while it holds the arrow
  std::optional<int> _displayedHeight;
};

}  // namespace minigames

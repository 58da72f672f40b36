#pragma once
// Watches every pedestrian and every car of the traffic, and tells when one of them has been killed or knocked out.

#include <memory>
#include <vector>

#include "engine/base/event.h"

namespace npc {
class IRoleVictim;
class IUnit;
}  // namespace npc

namespace scene {

class VictimsHandler : public engine::Tracked {
 public:
  engine::Event<npc::IRoleVictim&> OnVictimDetectedEvent;

  // Somebody is beaten without being dead; he stays watched.
  void ReportDefeat(const npc::IUnit& unit);
};

}  // namespace scene

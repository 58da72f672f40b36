#pragma once
// What of the upgrades stands in the city: the two platforms at the Fair on which a robot and a car grow part by part,
// and the boards that lead to a job.

#include <vector>

#include "engine/scene/node.h"

namespace world {
class VacanciesInteraction;
}

namespace pets {

struct ProgressionBindings {
  engine::Ref<engine::Node> RobotConstructor, VehicleConstructor;
  std::vector<engine::Ref<world::VacanciesInteraction>> Vacancies;
  static ProgressionBindings Find();  // in the loaded scene
};

}  // namespace pets

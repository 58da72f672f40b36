#include "game/adventures/tasks/adventure_task.h"

#include "game/adventures/world/adventure_interactable.h"
#include "game/adventures/world/biome_root.h"
#include "game/core/text/ln.h"

namespace adventures {

using engine::Vec3;

AdventureTask::AdventureTask(const AdventureTaskSettings& settings, const AdventureTaskContext& context)
    : Context(context), _settings(settings), _goal(settings.Goal) {}

std::string AdventureTask::GoalText() const { return core::Ln::Get(_goal, _current, _total); }

bool AdventureTask::TryGetNavigationTarget(Vec3, Vec3& target) {
  std::string id = TargetPointId();
  const engine::Node* point = id.empty() ? nullptr : Context.Biome->GetPoint(id);
  target = point ? point->Position() : Vec3();
  return point != nullptr;
}

void AdventureTask::SetProgress(int current, int total) {
  _current = current, _total = total;
  OnProgressEvent();
}

void AdventureTask::SetGoal(core::WordIDs goal) {
  _goal = goal;
  OnProgressEvent();
}

void AdventureTask::Complete() {
  if (std::exchange(_isCompleted, true)) return;
  OnCompletedEvent();
}

const std::string& AdventureTask::BiomeId() const { return Context.Biome->Settings->Id; }

bool AdventureTask::TryGetNearest(const std::vector<engine::Ref<AdventureInteractable>>& interactables,
                                  Vec3 from, Vec3& target) {
  target = {};
  float nearest = std::numeric_limits<float>::infinity();
  for (const auto& interactable : interactables) {
    if (!interactable) continue;
    Vec3 position = interactable->GetNode().Position();
    float distance = (position - from).SqrLength();
    if (distance < nearest) nearest = distance, target = position;
  }
  return nearest < std::numeric_limits<float>::infinity();
}

}  // namespace adventures

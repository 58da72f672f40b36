/*
 * Turns a task's settings into the runtime task that plays them. Create walks a list of TryMake
 * instantiations, one per pair of task and settings type, and returns the first task whose
 * dynamic_cast succeeds.
 */
#include "game/adventures/tasks/adventure_task_factory.h"

#include "engine/base/errors.h"
#include "game/adventures/tasks/escort_task.h"
#include "game/adventures/tasks/fight_tasks.h"
#include "game/adventures/tasks/parts_tasks.h"

namespace adventures {

namespace {

template <class Task, class Settings>
std::unique_ptr<AdventureTask> TryMake(const AdventureTaskSettings& settings,
                                       const AdventureTaskContext& context) {
  auto* own = dynamic_cast<const Settings*>(&settings);
  return own ? std::make_unique<Task>(*own, context) : nullptr;
}

}  // namespace

std::unique_ptr<AdventureTask> AdventureTaskFactory::Create(const AdventureTaskSettings& settings,
                                                            const AdventureTaskContext& context) const {
  // A new kind of task needs its pair here, or Create throws for it. The cast also accepts derived
  // types, so settings derived from another listed kind would have to come before it.
  for (auto make :
       {&TryMake<KillCountTask, KillCountTaskSettings>, &TryMake<EscortTask, EscortTaskSettings>,
        &TryMake<CollectPartsTask, CollectPartsTaskSettings>,
        &TryMake<InstallPartsTask, InstallPartsTaskSettings>, &TryMake<WavesTask, WavesTaskSettings>}) {
    if (auto task = make(settings, context)) return task;
  }
  throw engine::ArgumentError("No runtime task for '" + settings.Key() + "' (" +
                              engine::TypeNameOf(typeid(settings)) + ").");
}

}  // namespace adventures

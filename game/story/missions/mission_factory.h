#pragma once
// Makes the mission that belongs to a record of content. A kind joins with one line in its own .cpp file:
//
//   MISSION_KIND(MissionKilling, MissionKillingData);

#include <memory>
#include <typeindex>

#include "engine/content/asset.h"

namespace story {

class AbstractMissionData;
class IMission;
struct MissionContext;

class MissionFactory {
 public:
  using Creator = std::shared_ptr<IMission> (*)();

  explicit MissionFactory(const MissionContext& context) : _context(context) {}
  // By the exact type of the data; throws InvalidOperation when no kind has it.
  std::shared_ptr<IMission> Create(const AbstractMissionData& data) const;

  template <class Mission, class Data>
  static bool AddKind() {
    AddCreator(typeid(Data), []() -> std::shared_ptr<IMission> { return std::make_shared<Mission>(); });
    return true;
  }

 private:
  static void AddCreator(std::type_index data, Creator creator);

  const MissionContext& _context;
};

#define MISSION_KIND(Mission, Data)                                          \
  ENGINE_ASSET(Data);                                                        \
  [[maybe_unused]] static const bool ENGINE_JOIN(missionKind, __COUNTER__) = \
      MissionFactory::AddKind<Mission, Data>()

}  // namespace story

/*
 * Maps the type of a data record to a function that makes its mission; static initialisers fill
 * the table through AddKind, and Create looks the type up, then sets context and data.
 */
#include "game/story/missions/mission_factory.h"

#include <map>

#include "engine/base/errors.h"
#include "game/story/missions/abstract_mission_data.h"
#include "game/story/missions/i_mission.h"

namespace story {
namespace {

std::map<std::type_index, MissionFactory::Creator>& Creators() {
  // Built on first use, so it is ready for static initialisers of other files in whatever order
  // they run.
  static std::map<std::type_index, MissionFactory::Creator> creators;
  return creators;
}

}  // namespace

// A second creator for the same type replaces the first.
void MissionFactory::AddCreator(std::type_index data, Creator creator) { Creators()[data] = creator; }

std::shared_ptr<IMission> MissionFactory::Create(const AbstractMissionData& data) const {
  // Through the reference, typeid gives the object's dynamic type, so a class derived from a
  // registered one is not found.
  auto found = Creators().find(typeid(data));
  if (found == Creators().end()) throw engine::InvalidOperation("Factory method is not found");
  std::shared_ptr<IMission> mission = found->second();
  mission->SetContext(_context);
  mission->SetData(data);
  return mission;
}

}  // namespace story

/*
 * Moves a meeting's people through one shared activity at a time. When the idle time is over,
 * UpdateFrame picks a conversation or a visit; BeginMove enters those who take part in _active,
 * Advance walks them to their spots, and then they talk or inspect until _remaining runs out.
 * EndActivity is the one way back to Idle, be it for time, a disturbance or a removal. _active,
 * _companions and _speaker point into _participants, so they have to let go of a person before he
 * is taken off that list.
 */
#include "game/minigames/races/meetings/race_meeting_npc_controller.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/nav/nav_agent.h"
#include "engine/scene/node.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_bot_unit.h"

namespace minigames {

using engine::TheRandom;
using engine::Vec3;
using Self = RaceMeetingNpcController;

namespace {

// Metres beyond the walking order's own distance, so that somebody who stops right at its edge
// still counts as arrived.
constexpr float kArrivalSlack = 0.1f;
constexpr int kTurnSeconds = 2;

}  // namespace

// Somebody under an effect or with a target has other business, and the meeting gives him no
// orders.
bool Self::Participant::CanControl() const {
  return Unit && Unit->IsActive() && !Unit->IsControlledByEffect() && !Unit->CurrentTarget();
}

// Needed to start or go on with an activity. EndActivity asks for CanControl only, so that it can
// also calm people who are out of view.
bool Self::Participant::CanAct() const { return CanControl() && Unit->IsVisible() && Unit->IsAgentReady(); }
float Self::Participant::Radius() const { return Unit->Agent()->radius; }

Self::RaceMeetingNpcController(const RaceMeetingNpcSettings& settings,
                               const std::vector<engine::Ref<npc::HumanBotUnit>>& npcs,
                               std::vector<Vehicle> vehicles, Vec3 center)
    : _settings(settings),
      _vehicles(std::move(vehicles)),
      _center(center),
      _remaining(Duration(settings.IdleDuration)) {
  // Reactions stay off for as long as he belongs to the meeting. RemoveNpc and Dispose turn them
  // on again.
  for (auto& unit : npcs) {
    unit->StopReactionsOnPlayer();
    _participants.push_back({unit});
  }
}

void Self::UpdateFrame(float deltaTime) {
  if (deltaTime <= 0) return;
  const bool isTimeUp = (_remaining -= deltaTime) <= 0;
  if (_activity == Activity::Idle) {
    if (!isTimeUp) return;
    // The two kinds take turns, and each stands in when the other can't start. If neither can, the
    // people idle for another period.
    const bool started = _visitVehiclesNext ? TryVisitVehicles() || TryConversation()
                                            : TryConversation() || TryVisitVehicles();
    if (!started) _remaining = Duration(_settings.IdleDuration);
    return;
  }
  // One person who can't act, or one visited vehicle that is no longer parked, ends it for the
  // whole group.
  auto isDisturbed = [&](const Participant* p) {
    return !p->CanAct() || (!p->Vehicle.IsEmpty() && !IsParked(p->Vehicle));
  };
  if (std::ranges::any_of(_active, isDisturbed)) return EndActivity();

  if (_activity == Activity::WalkingToConversation || _activity == Activity::WalkingToVehicle) {
    bool allArrived = true;
    // With &= each of them is advanced in each frame. A && would stop at the first who is still on
    // his way.
    for (Participant* participant : _active) allArrived &= Advance(*participant, deltaTime);
    // Asked before the time limit, so a group that arrives in the last frame still gets its
    // activity.
    if (allArrived)
      return _activity == Activity::WalkingToConversation || _talkTogether ? BeginTalking()
                                                                           : BeginInspection();
  }
  // For walkers this is the move timeout: whoever got there in time doesn't wait for the others
  // any longer.
  if (isTimeUp) return EndActivity();
  if (_activity == Activity::Talking) UpdateConversation(deltaTime);
  if (_activity == Activity::AtVehicle) {
    for (Participant* participant : _active) Inspect(*participant, deltaTime);
  }
}

// The activity ends first, since its visitors hold the vehicle and are sent by its position.
void Self::RemoveVehicle(const npc::CarUnit& vehicle) {
  if (std::ranges::any_of(_active, [&](const Participant* p) { return p->Vehicle == &vehicle; }))
    EndActivity();
  std::erase_if(_vehicles, [&](const Vehicle& each) { return each == &vehicle; });
}

// Ending the activity empties _active and _speaker, and _companions drops him next. Only then does
// his list element go, so that no pointer to it is left.
void Self::RemoveNpc(npc::HumanBotUnit& unit) {
  auto isHe = [&](const Participant* p) { return p->Unit == &unit; };
  if (std::ranges::any_of(_active, isHe)) EndActivity();
  if (unit.IsActive()) unit.StartReactionsOnPlayer();
  std::erase_if(_companions, isHe);
  _participants.remove_if([&](const Participant& p) { return isHe(&p); });
}

void Self::Dispose() {
  EndActivity();
  for (Participant& participant : _participants) {
    if (participant.Unit && participant.Unit->IsActive()) participant.Unit->StartReactionsOnPlayer();
  }
  _companions.clear();
  _participants.clear();
}

// --- walking ---

float Self::Duration(core::MinMaxValue range) {
  // Puts a badly ordered or empty range right: {0, 0} gives 0.1 s, and {5, 3} gives 5 s. A timer
  // thus never starts at zero.
  const float shortest = std::max(range.min, 0.1f);
  return TheRandom().Range(shortest, std::max(shortest, range.max));
}

// Takes the end of a complete path as the spot, which may lie a little off the wanted point. It
// fails if that end is more than NavMeshSampleDistance away from it, or outside the meeting's
// radius.
std::optional<Vec3> Self::FindDestination(const Participant& participant, Vec3 wanted) const {
  engine::NavPath path;
  if (!participant.Unit->Agent()->CalculatePath(wanted, path) || path.state != engine::PathState::Complete)
    return std::nullopt;
  const Vec3 spot = path.corners.back();
  if (FlatDistance(spot, wanted) > _settings.NavMeshSampleDistance ||
      FlatDistance(spot, _center) > _settings.ActivityRadius)
    return std::nullopt;
  return spot;
}

// Compares with where the others are going, not where they are, so a spot is taken as soon as
// somebody sets out for it. Radii of 0.3 and 0.4 m need spots 0.7 m apart.
std::optional<Vec3> Self::FindFreeDestination(const Participant& participant, Vec3 wanted) const {
  const auto spot = FindDestination(participant, wanted);
  auto hasIt = [&](const Participant* other) {
    return other != &participant &&
           FlatDistance(other->Destination, *spot) < other->Radius() + participant.Radius();
  };
  // The test for a spot comes first, as hasIt reads it.
  return spot && std::ranges::none_of(_active, hasIt) ? spot : std::nullopt;
}

// Assigns the participant as a whole, which also resets what the last activity left in Departed,
// Arrived and the inspection time. Call it once per person and activity, since it adds him to
// _active.
void Self::BeginMove(Participant& participant, Vec3 destination, Vehicle vehicle, float delay) {
  participant = {
      .Unit = participant.Unit, .Destination = destination, .Vehicle = vehicle, .DepartureDelay = delay};
  _active.push_back(&participant);
  delay > 0 ? Rest(participant) : SetOff(participant);
}

// Also starts the short steps beside a vehicle. Arrived is cleared so that Advance watches the new
// walk.
void Self::SetOff(Participant& participant) const {
  npc::HumanBotUnit& unit = *participant.Unit;
  participant.Departed = true, participant.Arrived = false;
  unit.StopRotateTowards();
  unit.DisableAllItems();
  unit.SetLookAtState(true);
  unit.SetWanderStationary();
  unit.SetMovementType(npc::MovementState::Walk);
  unit.WalkTo(participant.Destination, _settings.ArrivalDistance);
}

// Counts the delay down, sets him off once and rests him once on arrival. Further calls then just
// return true.
bool Self::Advance(Participant& participant, float deltaTime) const {
  if (!participant.Departed && (participant.DepartureDelay -= deltaTime) <= 0) SetOff(participant);
  if (participant.Departed && !participant.Arrived) {
    participant.Arrived = FlatDistance(participant.Unit->Position(), participant.Destination) <=
                          _settings.ArrivalDistance + kArrivalSlack;
    if (participant.Arrived) Rest(participant);
  }
  return participant.Arrived;
}

void Self::Rest(Participant& participant) const {
  participant.Unit->DisableAllItems();
  // An idle animation set to 0 or less becomes 1.
  participant.Unit->SetIdleStateWithOverride(
      std::max(_settings.ConversationTurns.ListeningIdleAnimationId, 1));
}

void Self::EndActivity() {
  for (Participant* participant : _active) {
    // Before the check, so that even somebody who can't be given orders lets go of his vehicle.
    participant->Vehicle.Clear();
    if (!participant->CanControl()) continue;
    if (participant == _speaker) participant->Unit->StopEmoteLoopAnimation();
    participant->Unit->StopRotateTowards();
    Rest(*participant);
  }
  _active.clear();
  _speaker = nullptr;
  _talkTogether = false;
  _activity = Activity::Idle;
  _remaining = Duration(_settings.IdleDuration);
}

// --- talking ---

bool Self::TryConversation() {
  Group able;
  for (Participant& participant : _participants) {
    if (participant.CanAct()) able.push_back(&participant);
  }
  // A random first person, so that it isn't the same pair each time. With three people and a start
  // of 2 the order is 2, 0, 1.
  const size_t start = size_t(TheRandom().Range(0, int(able.size())));
  for (size_t i = 0; i < able.size(); ++i) {
    Participant* first = able[(start + i) % able.size()];
    for (Participant* second : able) {
      if (second != first && TryPair(*first, *second)) return true;
    }
  }
  return false;
}

// The two meet half way, and everybody else gathers round.
bool Self::TryPair(Participant& first, Participant& second) {
  const Vec3 from = first.Unit->Position(), to = second.Unit->Position(), middle = (from + to) / 2;
  // Two people on the same spot have no direction between them, so the first one's right side
  // serves.
  const Vec3 direction =
      from.Flat() == to.Flat() ? first.Unit->Rotation().Right() : (to - from).Flat().Normalized();
  // Wide enough for both bodies. At 1.2 m each stands 0.6 m from the middle.
  const float spacing = std::max(_settings.ConversationDistance, first.Radius() + second.Radius());
  const auto firstSpot = FindDestination(first, middle - direction * (spacing / 2));
  const auto secondSpot = FindDestination(second, middle + direction * (spacing / 2));
  // Nobody has been sent off yet, so a failed pair leaves nothing to undo and the next can be
  // tried.
  if (!firstSpot || !secondSpot) return false;
  BeginMove(first, *firstSpot, nullptr, 0);
  BeginMove(second, *secondSpot, nullptr, 0);

  const int slots = std::max(4, 2 * int(_participants.size()));
  for (Participant& joiner : _participants) {
    if (&joiner == &first || &joiner == &second || !joiner.CanAct()) continue;
    for (int slot = 0; slot < slots; ++slot) {
      // The half step keeps the slots off the line on which the pair stands. Three people make 6
      // slots, at 30, 90, 150 degrees and so on. A joiner who finds none free stays out of it.
      const Vec3 outwards = engine::Quat::Yaw((float(slot) + 0.5f) * 360 / float(slots)) * direction;
      if (auto spot =
              FindFreeDestination(joiner, middle + outwards * std::max(spacing, 2 * joiner.Radius()))) {
        BeginMove(joiner, *spot, nullptr, 0);
        break;
      }
    }
  }
  // TryVisitVehicles puts these people first when it gathers its visitors.
  _companions = _active;
  _activity = Activity::WalkingToConversation;
  _remaining = _settings.MoveTimeout;
  _visitVehiclesNext = true;
  return true;
}

// Starts with a pause in which everybody turns to the first speaker. No one is speaking yet, so
// the first UpdateConversation after it begins his turn.
void Self::BeginTalking() {
  _activity = Activity::Talking;
  _remaining = Duration(_settings.ConversationDuration);
  _nextSpeaker = size_t(TheRandom().Range(0, int(_active.size())));
  _turnRemaining = Duration(_settings.ConversationTurns.TurnPause);
  FaceSpeaker(_nextSpeaker);
}

// Each time the turn timer runs out, this either ends a turn and starts a pause, or ends a pause
// and starts the next person's turn.
void Self::UpdateConversation(float deltaTime) {
  if ((_turnRemaining -= deltaTime) > 0) return;
  const RaceMeetingConversationSettings& turns = _settings.ConversationTurns;
  if (Participant* speaker = std::exchange(_speaker, nullptr)) {
    speaker->Unit->StopEmoteLoopAnimation();
    Rest(*speaker);
    _turnRemaining = std::max(Duration(turns.TurnPause), turns.TransitionDuration);
    return;
  }
  const std::vector<int>& gestures = _settings.ConversationAnimations;
  _speaker = _active[_nextSpeaker];
  FaceSpeaker(_nextSpeaker);
  // Round the group in order: of three people, after 2 comes 0.
  _nextSpeaker = (_nextSpeaker + 1) % _active.size();
  _speaker->Unit->PlayEmoteLoopAnimation(gestures.empty()
                                             ? _settings.ConversationEmoteId
                                             : gestures[size_t(TheRandom().Range(0, int(gestures.size())))]);
  _turnRemaining = Duration(turns.TurnDuration);
}

// The listeners face the speaker, and he faces the next in the group, the last one facing the
// first. This needs two people at least, which both ways into talking ensure.
void Self::FaceSpeaker(size_t speaker) {
  for (size_t i = 0; i < _active.size(); ++i) {
    const Participant* faced = _active[i == speaker ? (i + 1) % _active.size() : speaker];
    _active[i]->Unit->RotateTowards(faced->Unit->Position(), kTurnSeconds);
  }
}

}  // namespace minigames

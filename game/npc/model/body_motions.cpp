#include "game/npc/model/body_motions.h"

#include <algorithm>
#include <optional>

#include "engine/data/archive.h"
#include "engine/math/measures.h"

ENGINE_ASSET(npc::BodyMotions);

namespace npc {

using engine::Quat;
using engine::Vec3;

namespace {

constexpr int kToTheRight = 3;  // arms and legs have three bones each
constexpr std::pair<const char*, Bone> kPairs[] = {
    {"UpperArms", Bone::LeftUpperArm}, {"LowerArms", Bone::LeftLowerArm}, {"Hands", Bone::LeftHand},
    {"UpperLegs", Bone::LeftUpperLeg}, {"LowerLegs", Bone::LeftLowerLeg}, {"Feet", Bone::LeftFoot}};

Vec3 Mirrored(Vec3 angles) { return {angles.x, -angles.y, -angles.z}; }

size_t OtherSide(size_t bone) {
  for (auto [name, left] : kPairs) {
    if (bone == size_t(left)) return bone + kToTheRight;
    if (bone == size_t(left) + kToTheRight) return size_t(left);
  }
  return bone;
}

// One entry of "poses".
struct KeyPose {
  float time = 0;
  std::array<std::optional<Vec3>, kBones + 1> values;

  void Fields(engine::Archive& a) {
    a("time", time);
    auto read = [&](const char* name) -> std::optional<Vec3> {
      Vec3 value;
      a(name, value);
      return a.Source().Find(name) ? std::optional(value) : std::nullopt;
    };
    for (auto [name, left] : kPairs) {
      if (auto value = read(name))
        values[size_t(left)] = value, values[size_t(left) + kToTheRight] = Mirrored(*value);
    }
    for (const auto& [bone, name] : NamesOf(Bone()).All()) {
      if (auto value = read(name.c_str())) values[size_t(bone)] = value;
    }
    values[kBones] = read("shift");
  }
};

// How far above the ground the lowest part of the body is.
float Clearance(const BodyPose& pose) {
  struct Pad {
    Bone bone;
    Vec3 center;
    float radius;
  };
  static constexpr Pad pads[] = {{Bone::LeftFoot, {0, -0.05f, -0.03f}, 0.04f},
                                 {Bone::LeftFoot, {0, -0.05f, 0.14f}, 0.04f},
                                 {Bone::RightFoot, {0, -0.05f, -0.03f}, 0.04f},
                                 {Bone::RightFoot, {0, -0.05f, 0.14f}, 0.04f},
                                 {Bone::LeftLowerLeg, {}, 0.07f},
                                 {Bone::RightLowerLeg, {}, 0.07f},
                                 {Bone::Hips, {0, -0.02f, 0}, 0.13f},
                                 {Bone::Chest, {0, 0.08f, 0}, 0.13f}};
  std::array<engine::Pose, kBones> places;
  for (size_t i = 0; i < kBones; ++i) {
    Bone bone = Bone(i), parent = ParentOf(bone);
    if (bone > Bone::Chest && bone < Bone::LeftUpperLeg) continue;
    Quat turn = Quat::FromEuler(pose.angles[i]);
    const engine::Pose& above = places[size_t(parent)];
    places[i] =
        bone == Bone::Hips
            ? engine::Pose{RestPosition(bone) + pose.hips, turn}
            : engine::Pose{above.position + above.rotation * (RestPosition(bone) - RestPosition(parent)),
                           above.rotation * turn};
  }
  float lowest = 1e9f;
  for (const Pad& pad : pads) {
    const engine::Pose& place = places[size_t(pad.bone)];
    lowest = std::min(lowest, (place.position + place.rotation * pad.center).y - pad.radius);
  }
  return lowest;
}

}  // namespace

void BodyMotion::Fields(engine::Archive& a) {
  motion.Fields(a);
  a("adds", adds)("mirrors", mirrors)("ease", ease);
  if (!a.IsReading()) return;
  std::vector<KeyPose> poses;
  a("poses", poses);
  std::ranges::stable_sort(poses, {}, &KeyPose::time);
  _tracks = {};
  for (const KeyPose& pose : poses) {
    if (pose.time < 0 || pose.time > motion.length) a.Report("a pose lies outside the motion");
    for (size_t i = 0; i < _tracks.size(); ++i) {
      if (pose.values[i]) _tracks[i].push_back({pose.time, *pose.values[i]});
    }
  }
  if (mirrors) AddMirrorImage();
  auto moves = [&](Bone bone) { return !_tracks[size_t(bone)].empty(); };
  _isGrounded = !adds && (moves(Bone::Hips) || moves(Bone::LeftUpperLeg) || moves(Bone::RightUpperLeg));
}

void BodyMotion::AddMirrorImage() {
  auto half = _tracks;
  for (size_t i = 0; i < half.size(); ++i) {
    for (const Key& key : half[i]) {
      Vec3 value = i == kShift ? Vec3(-key.value.x, key.value.y, key.value.z) : Mirrored(key.value);
      _tracks[OtherSide(i)].push_back({key.time + motion.length / 2, value});
    }
  }
}

Vec3 BodyMotion::Sample(const Track& track, float time) const {
  auto next = std::ranges::upper_bound(track, time, {}, &Key::time);
  Key from = next == track.begin() ? track.back() : next[-1];
  Key to = next == track.end() ? track.front() : *next;
  if (next == track.begin()) {
    if (!motion.loops) return to.value;
    from.time -= motion.length;
  } else if (next == track.end()) {
    if (!motion.loops) return from.value;
    to.time += motion.length;
  }
  return Vec3::Lerp(from.value, to.value, engine::SmoothStep(engine::InverseLerp(from.time, to.time, time)));
}

void BodyMotion::Apply(BodyPose& pose, float time) const {
  BodyPose own = pose;
  for (size_t i = 0; i < kBones; ++i) {
    if (!_tracks[i].empty()) own.angles[i] = Sample(_tracks[i], time) + (adds ? pose.angles[i] : Vec3());
  }
  if (_isGrounded) {
    own.hips = {};
    own.hips.y = -Clearance(own);
  }
  if (!_tracks[kShift].empty()) own.hips += Sample(_tracks[kShift], time);
  float share = ease > 0 ? engine::Clamp01(std::min(time, motion.length - time) / ease) : 1;
  pose = share < 1 ? BodyPose::Blend(pose, own, engine::SmoothStep(share)) : own;
}

void BodyMotions::Fields(engine::Archive& a) {
  a("base", _base, engine::MayBeMissing)("motions", _bodyMotions);
  if (!a.IsReading()) return;
  base = _base;
  motions.clear();
  for (BodyMotion& bodyMotion : _bodyMotions) {
    bodyMotion.motion.id = int(motions.size());
    motions.push_back(bodyMotion.motion);
  }
}

void BodyMotions::Apply(const engine::PlayingMotion& playing, BodyPose& pose) const {
  if (!playing.motion) return;
  auto index = size_t(playing.motion->id);
  if (index < motions.size() && &motions[index] == playing.motion) {
    _bodyMotions[index].Apply(pose, playing.time);
  } else if (_base) {
    _base->Apply(playing, pose);
  }
}

}  // namespace npc

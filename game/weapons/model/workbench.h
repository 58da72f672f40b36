#pragma once
// Where the weapons' models are made. All measures are centimetres.

#include <map>
#include <string>

#include "engine/model/mesh_builder.h"
#include "game/weapons/model/weapon_models.h"

namespace weapons::model {

using engine::Outline;
using engine::Quat;
using engine::Surface;
using engine::Vec2;
using engine::Vec3;

constexpr uint32_t kDark = 0x39435A, kSlate = 0x5A6779, kSteel = 0x8E9DAD, kBright = 0xCBD5DE,
                   kCream = 0xF7F3E8;
constexpr uint32_t kWood = 0xB5734A, kPaleWood = 0xE0B078;
constexpr uint32_t kRed = 0xE23D3D, kOrange = 0xE4572E, kYellow = 0xF3A712, kGold = 0xFFC531,
                   kGreen = 0x76B041;
constexpr uint32_t kTeal = 0x1F9E89, kBlue = 0x2E86AB, kPurple = 0x8A63C9, kPink = 0xFF5FA2;

class Workbench : public engine::MeshBuilder {
 public:
  // --- shapes ---
  // Cut from a plank, as seen from the side: corners are (z, y).
  void Plank(const Outline& side, float width, float x = 0);
  // Turned about an axis along z through (x, y): steps are (radius, z), from the back.
  void Barrel(const std::vector<Vec2>& profile, float y, int segments = 10, float x = 0);
  void Pipe(float from, float to, float radius, float y, float x = 0);  // with a dark bore in its front
  void Ring(Vec3 center, const Quat& turn, float radius, float thickness, int segments = 10);  // about y

  // --- what most guns have ---
  void PistolGrip(uint32_t color);  // with its trigger
  // A notch and a post whose tops lie at this height, standing on these.
  void Sights(float height, float rearZ, float rearBase, float frontZ, float frontBase);

  // --- what it says of itself ---
  void BeginPart(std::string name, Vec3 pivot = {});  // all that follows, until the next one
  void SetRight(Grip grip) { _model.right = InMetres(grip); }
  void SetLeft(Grip grip) { _model.left = InMetres(grip); }
  void SetMuzzle(Vec3 at) { _model.muzzle = at * kMetre; }
  void SetSight(Vec3 at) { _model.sight = at * kMetre; }
  void SetThrown(Grip grip) { SetRight(grip), _isThrown = true; }

  WeaponModel Finish();

 private:
  static constexpr float kMetre = 0.01f;
  static Grip InMetres(Grip grip) { return {grip.at * kMetre, grip.thumb}; }

  WeaponModel _model;
  engine::Mesh _whole;
  std::string _part = "Body";
  Vec3 _pivot;
  bool _isThrown = false;
};

using Recipes = std::map<std::string, void (*)(Workbench&)>;
Recipes GunRecipes();
Recipes LauncherRecipes();  // and what they fire
Recipes HandRecipes();      // what is swung or thrown

}  // namespace weapons::model

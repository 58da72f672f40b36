#pragma once
// What the cook carries, and the pieces on his pizza. Their shapes are in kitchen_item_models.cpp.

#include <optional>
#include <vector>

#include "engine/scene/node.h"
#include "game/minigames/jobs/kitchen/kitchen_settings.h"

namespace minigames {

// Stands beside a body.
class KitchenItemView : public engine::Component {
 public:
  void StartMove();  // it falls, and can be taken
  void StopMove();   // it goes only where it is put, through everything
  void ResetVelocities();
};

class KitchenIngredientView final : public KitchenItemView {
 public:
  const KitchenIngredientData* data = nullptr;
};

class KitchenPackageView final : public KitchenItemView {};

// A piece on the pizza. What is painted with the tint browns in the oven.
class KitchenExtraView final : public engine::Component {
 public:
  KitchenExtraView(engine::Color raw, engine::Color baked) : _raw(raw), _baked(baked) {}
  void ShowReadiness(float readiness);

 private:
  engine::Color _raw, _baked;
};

struct KitchenExtraPlace {
  engine::Ref<KitchenExtraView> ExtraItem;
  engine::Pose PlaceItem;  // on the pizza
};

// A slot on the pizza for one piece of this type.
struct KitchenIngredientPlace {
  KitchenIngredientType type;
  engine::Pose pose;
};

// Knows which slots of one pizza are taken.
class KitchenIngredientPlacesManager {
 public:
  explicit KitchenIngredientPlacesManager(const std::vector<KitchenIngredientPlace>& places)
      : _places(places) {}

  void Busy(const KitchenIngredientPlace& place) { _busy.push_back(&place); }
  void Free() { _busy.clear(); }
  std::vector<const KitchenIngredientPlace*> GetAllFree(KitchenIngredientType type) const;

 private:
  const std::vector<KitchenIngredientPlace>& _places;
  std::vector<const KitchenIngredientPlace*> _busy;
};

// The board on which the pizza is made.
class KitchenMealView final : public KitchenItemView {
 public:
  static constexpr float kRadius = 0.42f;  // metres

  static const std::vector<KitchenIngredientPlace>& Places();  // the same on every pizza

  void Init();  // it lies still, can be taken, and all slots are free
  void SetTakeable(bool takeable);
  // In any free slot of that type; nothing when there is none.
  std::optional<KitchenExtraPlace> AddExtra(KitchenExtraView& piece, KitchenIngredientType type);
  const std::vector<KitchenExtraPlace>& GetExtras() const { return _extras; }
  void ClearExtras() { _extras.clear(); }
  void ShowReadiness(float readiness);

 private:
  KitchenIngredientPlacesManager _manager{Places()};
  std::vector<KitchenExtraPlace> _extras;
};

}  // namespace minigames

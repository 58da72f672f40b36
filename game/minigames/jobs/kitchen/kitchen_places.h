#pragma once
// The kitchen's room and its four stations. A station's node is where an item comes to lie. It has the trigger and
// the markers, and is switched on only during its stage; the furniture is its parent.

#include "engine/anim/tween.h"
#include "engine/base/event.h"
#include "game/minigames/jobs/kitchen/kitchen_items.h"

namespace engine {
class FeedbackPlayer;
class Image;
}  // namespace engine
namespace player {
class PlayerHandler;
}
namespace ui {
class AbstractRunnable;
}

namespace minigames {

class KitchenIngredientSpawner final : public engine::Component {
 public:
  explicit KitchenIngredientSpawner(const KitchenIngredientData& data) : data(data) {}
  const KitchenIngredientData& data;
};

// Stands beside the trigger that fills the room.
class KitchenRoom final : public engine::Component {
 public:
  std::vector<engine::Ref<KitchenIngredientSpawner>> spawners;
  engine::Event<> OnPlayerEnterTrigger, OnPlayerExitTrigger;

  void Init(player::PlayerHandler& playerHandler);
  void StartStage();
  void FinishStage();

  void OnTriggerEnter(engine::Collider& other) override;
  void OnTriggerExit(engine::Collider& other) override;

 private:
  engine::Ref<player::PlayerHandler> _playerHandler;
};

class KitchenPlace : public engine::Component {
 public:
  engine::Ref<engine::FeedbackPlayer> placedAnimation;

  void Init(const KitchenSettings& settings) { _settings = &settings; }
  virtual void StartStage();
  // Also ends a placing that is under way, which would else move the next order on.
  virtual void FinishStage();

 protected:
  engine::Tween Play(engine::Tween tween);  // until the stage is over at the latest
  engine::Wait Await(engine::Tween tween);
  engine::Tween SlideHere(engine::Node& item, float seconds, engine::Ease turning, engine::Ease moving);
  void NoticeAnew();  // what lies within the trigger enters it once more

  const KitchenSettings* _settings = nullptr;
  bool _isBusy = false;

 private:
  std::vector<engine::Tween> _tweens;
};

class KitchenConstructionPlace final : public KitchenPlace {
 public:
  engine::Ref<ui::AbstractRunnable> iconChanged;
  engine::Ref<engine::Image> currentIngredient;
  engine::Event<KitchenIngredientView&> OnIngredientDetected, OnIngredientPlaced;

  KitchenMealView* GetMeal() const { return _meal.Get(); }
  void StartStage(KitchenMealView& meal);
  void FinishStage() override;
  void ChangeIcon(const core::SpriteReference& icon);
  void Place(KitchenIngredientView& ingredient, std::vector<KitchenExtraPlace> extras);

  void OnTriggerEnter(engine::Collider& other) override;

 private:
  using KitchenPlace::StartStage;
  engine::Routine Placing(engine::Ref<KitchenIngredientView> ingredient,
                          std::vector<KitchenExtraPlace> extras);

  engine::Ref<KitchenMealView> _meal;
};

class KitchenCookingPlace final : public KitchenPlace {
 public:
  engine::Ref<engine::Node> burner;       // glows while a pizza is in
  engine::Ref<engine::Node> information;  // marks the oven while none is
  engine::Event<KitchenMealView&> OnMealEnterTrigger, OnMealExitTrigger, OnMealPlaced, OnMealExtracted;

  void StartStage() override;
  void FinishStage() override;
  void Place(KitchenMealView& meal);
  void Extract(KitchenMealView& meal);
  // The cook has let go of something. What he has taken out and then dropped right here goes back in.
  void TakeBack();

  void OnTriggerEnter(engine::Collider& other) override;
  void OnTriggerExit(engine::Collider& other) override;
  void OnUpdate() override;

 private:
  engine::Routine Placing(engine::Ref<KitchenMealView> meal);
  void SetBurning(bool isBurning);

  engine::Ref<KitchenMealView> _meal;      // once it has arrived
  engine::Ref<KitchenMealView> _takenOut;  // until it has been carried away
};

class KitchenPackingPlace final : public KitchenPlace {
 public:
  engine::Event<KitchenMealView&> OnMealEnterTrigger, OnMealPlaced;

  void Place(KitchenMealView& meal, KitchenPackageView& package);
  void OnTriggerEnter(engine::Collider& other) override;

 private:
  engine::Routine Placing(engine::Ref<KitchenMealView> meal, engine::Ref<KitchenPackageView> package);
};

class KitchenDeliveryPlace final : public KitchenPlace {
 public:
  engine::Event<KitchenPackageView&> OnPackageEnterTrigger, OnPackagePlaced;

  void Place(KitchenPackageView& package);
  void OnTriggerEnter(engine::Collider& other) override;

 private:
  engine::Routine Placing(engine::Ref<KitchenPackageView> package);
};

// What kitchen_scene.cpp has put into the pizzeria.
struct KitchenBindings {
  engine::Ref<KitchenRoom> room;
  engine::Ref<KitchenConstructionPlace> constructionPlace;
  engine::Ref<KitchenCookingPlace> cookingPlace;
  engine::Ref<KitchenPackingPlace> packingPlace;
  engine::Ref<KitchenDeliveryPlace> deliveryPlace;
  engine::Ref<engine::Node> entry;
  std::string ingredientHintTemplate;
};

}  // namespace minigames

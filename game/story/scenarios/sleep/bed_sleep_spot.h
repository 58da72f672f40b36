#pragma once
// A bed, which offers its button whenever he may sleep. Whoever comes to it with the police behind him is told so.

#include "engine/data/enum.h"
#include "engine/scene/node.h"
#include "game/world/interactables/i_menu_interactable.h"
#include "game/world/interactables/menu_entries.h"

namespace story {

class SleepScenario;

ENGINE_ENUM(SleepPlace, OtherHouse, OwnHouse, Motel);

class BedSleepSpot : public engine::Component,
                     public world::IMenuInteractable,
                     public world::ISimpleInteraction {
 public:
  static constexpr const char* EventId = "bed_sleep";

  engine::Ref<engine::Node> lyingPoint, bedView;
  engine::Ref<engine::Node> outsideView;  // the last resort for watching the sky
  std::string analyticsId;
  SleepPlace place = SleepPlace::OtherHouse;

  bool IsSetUp() const { return lyingPoint && bedView; }
  std::string AnalyticsId() const { return analyticsId.empty() ? GetNode().name : analyticsId; }
  const char* PlaceId() const;
  bool CanSleepHere() const;

  void Init(std::string, core::MenuType) override {}
  std::string GetEventId() const override { return EventId; }
  int GetId() const override {
    return GetNode().ObjectId() * 2 + CanSleepHere();
  }  // so that its menu follows
  core::MenuType GetMenuType() const override;
  std::string GetButtonText() const override;
  void Interact() override;
  void OnTriggerEnter(engine::Collider& other) override;

 private:
  static SleepScenario* Scenario();
  engine::Node& EntriesNode() const override { return GetNode(); }
};

}  // namespace story

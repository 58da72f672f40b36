#pragma once
// One thing in the inventory, with a button for its skins and the wait until a vehicle can be called again.

#include "engine/base/event.h"
#include "engine/ui/make.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/base/forward.h"

namespace core {
class ItemCardView;
}

namespace shop {

class RentInventoryItemView : public engine::Component {
 public:
  static constexpr float kHeight = 232, kSkinsHeight = 56, kGap = 20;
  static float Width();  // as many stand beside each other as the screen has room for
  static engine::make::Element Make(const std::string& name);

  engine::Event<RentInventoryItemView&> OnClicked;
  engine::Event<state::ItemObject&> OnSkinsClicked;

  void Initialize(state::ItemObject& item, engine::Color rarity);
  state::ItemObject& Item() const { return *_data; }
  void SetSkins(bool hasSkins, int owned, int total, bool hasNew);
  void SetRemark(const std::string& text);  // below its name
  void RefreshIcon();
  void EnableBorder(bool enabled);
  // Seconds of game time.
  void StartCooldown(float startTime, float cooldown);
  float GetCooldownPercent() const;  // 1 to 0

  void OnUpdate() override;
  void OnDestroyed() override { _icons.Dispose(); }

 private:
  engine::Ref<core::ItemCardView> _card;
  engine::Ref<engine::Image> _cooldown;
  engine::Ref<engine::Button> _skinsButton;
  engine::Ref<engine::Node> _skinsNewBadge, _rays;
  state::ItemObject* _data = nullptr;
  float _startTime = 0, _spawnCooldown = 0;
  core::IconScope _icons;
};

}  // namespace shop

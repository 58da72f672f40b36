#include "game/minigames/jobs/hunter/hunter_targets.h"

#include "game/core/catalogues/unit_settings.h"
#include "game/core/screens/pieces.h"
#include "game/minigames/jobs/job_manager_data.h"
#include "game/ui/animation/shows.h"
#include "game/ui/widgets/animated_slider.h"

namespace minigames {

namespace make = engine::make;
using engine::Node;

make::Element HunterCharacterItem::Make(int number) {
  constexpr float kSize = 96;
  auto portrait = core::pieces::Plate("Portrait", "showcase").Size(kSize, kSize);
  portrait.With(make::Picture("Face", kSize, kSize).Center(),
                make::Icon("close", kSize).Named("Caught").Tint("danger").Center());
  auto health = make::Bar("Health", "danger").Size(kSize, 14).Component<ui::AnimatedSlider>();
  return make::Column(8).Named("Criminal" + std::to_string(number)).With(portrait, health).Do([](Node& node) {
    auto& self = node.AddComponent<HunterCharacterItem>();
    self._characterImage = node.FindBelow("Face")->GetComponent<engine::Image>();
    self._healthSlider = node.GetFirstBelow<ui::AnimatedSlider>(true);
    self._deadImage = node.FindBelow("Caught");
    self._deadTrigger = ui::shows::PopIn(*self._deadImage, 2);
    self._damageTrigger = ui::shows::Punch(*node.Find("Portrait"), 1.2f);
    self._healthSlider->Slider().OnChanged.Add(&self, &HunterCharacterItem::OnHealthChanged);
  });
}

void HunterCharacterItem::Init(const core::SpriteReference& icon) {
  _characterImage->SetSprite(icon);
  _healthSlider->InitValue(1);
  _deadImage->SetActive(false);
  _deadTriggered = false;
}

void HunterCharacterItem::SetHealth(float health) {
  if (health < _healthSlider->Value() && !_damageTrigger->InProgress()) _damageTrigger->Run();
  _healthSlider->SetValue(health);
}

void HunterCharacterItem::OnHealthChanged(float value) {
  if (value > 0 || std::exchange(_deadTriggered, true)) return;
  _deadImage->SetActive(true);
  _deadTrigger->Run();
}

make::Element HunterTargets::Make() {
  auto row = make::Row(16);
  for (int number = 1; number <= kPortraits; ++number) row.Add(HunterCharacterItem::Make(number));
  return core::pieces::Plate("Criminals", "panel").Pad(16).With(row).Do([](Node& node) {
    node.AddComponent<HunterTargets>()._items = node.GetBelow<HunterCharacterItem>(true);
  });
}

void HunterTargets::ActivateItems(const std::vector<const HunterOrderTarget*>& targets) {
  for (size_t i = 0; i < _items.size(); ++i) {
    _items[i]->GetNode().SetActive(i < targets.size());
    if (i < targets.size()) _items[i]->Init(targets[i]->unitTemplate->IconReference);
  }
}

void HunterTargets::UpdateHealth(int index, float health) {
  if (index >= 0 && index < int(_items.size())) _items[size_t(index)]->SetHealth(health);
}

}  // namespace minigames

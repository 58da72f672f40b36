#pragma once
// Bundles of levels for money, each with what they would bring him. It lies over the pass's window.

#include <vector>

#include "engine/ui/make.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/screens/subscriptions.h"
#include "game/passes/seasons/sbp_data_provider.h"

namespace core {
class PriceButtonView;
}
namespace engine {
class Button;
class Label;
}  // namespace engine

namespace passes {

class PassLevelsShop : public engine::Component {
 public:
  PassLevelsShop(SbpProvider& pass, const SbpSeasonData& season) : _pass(pass), _season(season) {}
  void OnCreated() override;

  engine::Ref<engine::Button> closeButton, finishedButton;

 private:
  struct Bundle {
    const shop::ProductItemData* product;
    engine::Ref<engine::Node> rewards;  // empty: it lists none
    engine::Ref<core::PriceButtonView> price;
  };
  engine::make::Element MakeBundle(const shop::ProductItemData& product, bool listsRewards);
  void Update();
  void ListRewards(engine::Node& list, int levels);
  void Buy(const shop::ProductItemData& product);

  SbpProvider& _pass;
  const SbpSeasonData& _season;
  std::vector<Bundle> _bundles;
  core::IconScope _icons{"PassLevelsShop"};
  engine::Ref<engine::Label> _level;
  engine::Ref<engine::Node> _offers, _finished;
  core::Subscriptions _listening;
};

}  // namespace passes

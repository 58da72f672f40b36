#pragma once
// The wardrobe's page: himself on a turning table, tabs at the left, things on the shelf, and what they cost under the
// right thumb.

#include <string>

#include "engine/ui/make.h"
#include "game/core/base/forward.h"
#include "game/skins/wardrobe/soft_shop.h"

namespace core {
class PriceButtonView;
}

namespace skins {

struct SkinAcquisitionSourceData;

class SkinCustomizerScreen : public engine::Component {
 public:
  void Init(ui::PreviewProvider& preview, const std::vector<CategoryDataProvider>& categories,
            ShopEventHandler& handlers);

  // What he tries on. The button shows its price while it is for sale here.
  void SetPreview(ItemView& item, const std::string& name, const SkinAcquisitionSourceData& source,
                  bool owned, int rewardedCount, bool canPurchase);
  void UpdateRewardsCount(ItemView& item, int count);
  void SetTable();  // below whoever stands there
  ShopView& GetShop() { return *_shop; }

  void OnUpdate() override;

 private:
  void OnClickBuy();
  void OnClickClose() { _handlers->OnCloseShop(); }

  ui::PreviewProvider* _preview = nullptr;
  ShopEventHandler* _handlers = nullptr;
  engine::Ref<ShopView> _shop;
  engine::Ref<engine::Button> _close;
  engine::Ref<engine::Label> _name, _hint;
  engine::Ref<engine::Button> _toShop;
  engine::Ref<core::PriceButtonView> _buy;
  engine::Ref<ItemView> _lastItem;  // that is for sale
  const engine::Asset* _shown = nullptr;
};

}  // namespace skins

#include "game/shop/window/shop_tiles.h"

#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/reward_card.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/shop/catalogue/product_item_data.h"

namespace shop {

namespace make = engine::make;
namespace pieces = core::pieces;
using engine::Place;

std::string ElementName(const ProductItemData& product) {
  return product.Key().substr(product.Key().rfind('/') + 1);
}

make::Element UniteProductItem::Make(std::string name) {
  auto tag = pieces::Plate("Tag", "tag").Pad({12, 0, 12, 0}).At(Place::LeftTop, 0, -14).Hidden();
  auto popular = pieces::Plate("Popular", "tag").Pad({12, 0, 12, 0}).At(Place::LeftTop, 0, 26).Hidden();
  return pieces::ShelfCard(std::move(name))
      .With(tag.With(make::Text("", "message").Named("TagText")),
            pieces::Countdown("Countdown").Pad({10, 8, 12, 8}).At(Place::Top, 0, 104).Hidden(),
            popular.With(make::Row(6).With(
                make::Icon("star", 26), make::Text(core::Ln::Get(core::WordIDs::offer_popular), "message"))))
      .Do([](engine::Node& node) {
        auto& self = node.AddComponent<UniteProductItem>();
        self.card = node.Require<core::ItemCardView>();
        self.tag = node.FindBelow("TagText")->Require<engine::Label>();
        self.popular = node.FindBelow("Popular");
        self.countdown = node.FindBelow("Countdown")->GetFirstBelow<core::CountdownText>(true);
        self.card->button->OnClick.Add(&self, &UniteProductItem::OnClick);
      });
}

void UniteProductItem::SetTag(const std::string& text) {
  tag->SetText(text);
  tag->GetNode().Parent()->SetActive(!text.empty());
}
void UniteProductItem::SetSelected(bool selected) { card->SetSelected(selected); }
void UniteProductItem::OnClick() {
  if (_product) OnClickEvent(*this);
}

make::Element UniteOfferContentItem::Make(std::string name) {
  return pieces::RewardCard(std::move(name), kSize).Do([](engine::Node& node) {
    auto& self = node.AddComponent<UniteOfferContentItem>();
    node.Require<core::RewardCardView>().Button().OnClick.Add(&self, &UniteOfferContentItem::OnClick);
  });
}

void UniteOfferContentItem::SetSelected(bool selected) {
  GetNode().Require<core::RewardCardView>().SetState(selected ? core::RewardState::Ready
                                                              : core::RewardState::Next);
}
void UniteOfferContentItem::OnClick() {
  if (_product) OnClickEvent(*this);
}

}  // namespace shop

#include "game/services/adverts/house/advert_strip.h"

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/text/word_ids.h"
#include "game/services/adverts/house/brand_play.h"

namespace services {

namespace make = engine::make;
using engine::Place;

AdvertStrip& AdvertStrip::Build(engine::Node& parent, const HouseBrands& brands) {
  auto strip = make::Element("Strip").Size(kWidth, kHeight).At(Place::Top);
  strip.With(core::Drawn("Plate", nullptr).Fill(),
             make::Text("", "shout")
                 .Named("Brand")
                 .FontSize(42)
                 .Fill({112, 0, 160, 6})
                 .Align(Place::Center)
                 .OneLine(24),
             core::pieces::Word(core::WordIDs::advert_sign, "message")
                 .FontSize(30)
                 .At(Place::Right, 16)
                 .Tint(engine::Color(1, 1, 1, 0.8f)));
  auto& self = make::Screen("AdvertStrip", core::CanvasOrder::kStrip)
                   .With(strip)
                   .Build(parent)
                   .AddComponent<AdvertStrip>();
  self._brands = &brands;
  self._index = size_t(engine::TheRandom().Range(0, int(brands.brands.size())));
  self.ShowBrand();
  return self;
}

const std::string& AdvertStrip::BrandKey() const { return _brands->brands[_index].key; }

void AdvertStrip::OnUpdate() {
  _left -= engine::TheClock().UnscaledDeltaTime();
  if (_left > 0) return;
  _index = (_index + 1) % _brands->brands.size();
  ShowBrand();
  OnChangedEvent();
}

void AdvertStrip::ShowBrand() {
  const Brand& brand = _brands->brands[_index];
  _left = _brands->stripSeconds;
  GetNode().FindBelow("Brand")->Require<engine::Label>().SetText(brand.name);
  GetNode().FindBelow("Plate")->Require<core::Drawing>().draw = [&brand](const core::Pen& pen,
                                                                         engine::Vec2 size) {
    pen.Box({-size.x / 2, -size.y / 2, size.x, size.y + 30}, brand.dark, 24);
    BrandPlay::Peek(pen, brand.actors[0], {-size.x / 2 + 58, 4}, 100, {0.7f, -0.2f}, 0.5f);
  };
}

}  // namespace services

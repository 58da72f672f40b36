/*
 * Puts a caption over a gauge and keeps its fill and its words in step. The builder names the text
 * "Said" and the view looks it up by that name, so both must change together.
 */
#include "game/core/screens/pieces/count_bar.h"

#include "game/core/screens/pieces.h"
#include "game/core/text/strings.h"

namespace core {

void CountBarView::Set(int value, int total) {
  // A total of zero or less shows a full bar instead of dividing; 3 of 10 fills 0.3.
  Set(total > 0 ? float(value) / float(total) : 1, Strings::GetCounter(value, total));
}

void CountBarView::Set(float share, std::string text) {
  GetNode().Require<engine::Slider>().SetNormalized(engine::Clamp01(share), false);
  GetNode().Find("Said")->Require<engine::Label>().SetText(std::move(text));
}

namespace pieces {

Element CountBar(std::string name, const std::string& icon, const std::string& color, float width,
                 float height) {
  return Gauge(std::move(name), icon, color, width, height)
      .With(engine::make::Text("", "hud small")
                .Named("Said")
                .Fill({height * 1.6f, 0, 16, 0})
                .Align(engine::Place::Center)
                .OneLine(18))
      .Component<CountBarView>();
}

}  // namespace pieces
}  // namespace core

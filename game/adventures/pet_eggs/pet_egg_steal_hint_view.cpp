/*
 * Builds a hidden line of text with an egg icon, and shows or hides it by switching its canvas.
 * Show and Hide can be called every frame, as they touch the text and the canvas only when
 * something changes.
 */
#include "game/adventures/pet_eggs/pet_egg_steal_hint_view.h"

#include "engine/ui/make.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/top_message.h"
#include "game/core/text/ln.h"
#include "game/ui/screens/screen_row.h"

namespace adventures {
namespace {
const ui::ScreenRow<PetEggStealHintView> row("PetEggStealHint");
}

PetEggStealHintView& PetEggStealHintView::Build(engine::Node& node) {
  namespace make = engine::make;
  auto& self = node.AddComponent<PetEggStealHintView>();
  make::Screen("EggHint", core::CanvasOrder::kDisplay)
      .Keep(self._canvas)
      .With(core::ScreenPlan::kToasts(
          core::pieces::Plate("Line", "pill")
              .Pad({16, 8, 28, 8})
              .Component<core::TopMessage>(core::TopRank::Lasting)
              .With(make::Row(12).With(make::Icon("egg", 48),
                                       make::Text("", "hud").Keep(self._text).OneLine()))))
      .Build(node);
  self._canvas->SetEnabled(false);
  return self;
}

void PetEggStealHintView::Show(core::WordIDs message) {
  // Stores the new message and compares it with the old one in a single step. Hide doesn't reset
  // `_shown`, so the same message shown again reuses the text already set.
  if (std::exchange(_shown, message) != message) _text->SetText(core::Ln::Get(message));
  if (!_canvas->IsEnabled()) _canvas->SetEnabled(true);
}

void PetEggStealHintView::Hide() {
  if (_canvas->IsEnabled()) _canvas->SetEnabled(false);
}

}  // namespace adventures

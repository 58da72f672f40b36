#pragma once
// The page that shows one thing, large: it turns under a finger on a round table in the sky, between what else lies on
// the page. What he can do with it stands beside it: pieces::About, with up to two buttons.
//
//   const engine::Padding taken{PagePlan::kBesideTabs, PagePlan::kHead, PagePlan::kAct + PagePlan::kEdge, 400};
//   pieces::Page("Pets", {...}).With(ui::PreviewPage::Stage(preview, taken),
//                                    pieces::About(name).With(pieces::ActButton("Buy"), ...), pieces::Head(...))
//   co_await preview.TryShow(item, token, PreviewViewType::Pedestal);
//   ui::PreviewPage::SetTable(preview, core::RarityOf(item->rarity), taken);     after each thing that is shown
//
// Whoever opened it calls preview.Hide() when it closes.

#include "engine/ui/make.h"
#include "game/core/screens/pieces/rarity.h"

namespace ui {

class PreviewProvider;

struct PreviewPage {
  // Fills the page, with the thing in the middle of the room that is left free.
  static engine::make::Element Stage(PreviewProvider& preview, engine::Padding taken);
  // As wide as the thing, with an edge in its rarity's colour. `distance`: of the camera, in radii of the thing.
  static void SetTable(PreviewProvider& preview, core::Rarity rarity, engine::Padding taken,
                       float distance = 4.4f);
};

}  // namespace ui

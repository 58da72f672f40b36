#pragma once
// The page that shows one thing, large: it turns under a finger on a round table in the sky, between what else lies on
// the page. What he can do with it stands beside it: pieces::About, with up to two buttons.
//
//   const engine::Padding taken{PagePlan::kBesideTabs, PagePlan::kHead, PagePlan::kAct + PagePlan::kEdge, 400};
//   pieces::Page("Pets", {...}).With(ui::PreviewPage::Stage(preview, taken),
//                                    pieces::About(name).With(pieces::ActButton("Buy"), ...), pieces::Head(...))
//   co_await preview.TryShow(item, token, PreviewViewType::Pedestal);
//   ui::PreviewPage::SetTable(preview, core::RarityOf(item->rarity), taken);     for each thing
//
// Whoever opened it calls preview.Hide() when it closes.

#include "engine/ui/make.h"
#include "game/core/screens/pieces/rarity.h"

namespace ui {

class PreviewProvider;

struct PreviewPage {
  // Fills the page, with the thing in the middle of the room that is left free.
  static engine::make::Element Stage(PreviewProvider& preview, engine::Padding taken);
  static void MoveStage(engine::Node& stage, engine::Padding taken);  // when other things lie on the page
  // As wide as the thing, with an edge in its rarity's colour. From then on it follows what stands there, and the camera
  // keeps so far away that all of it fits between what lies on the page. A `model` that isn't the provider's is given.
  static void SetTable(PreviewProvider& preview, core::Rarity rarity, engine::Padding taken,
                       engine::Ref<engine::Node> model = {});
};

}  // namespace ui

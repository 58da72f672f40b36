#include "game/adventures/verity/verity_quest_popup_view.h"

#include "engine/content/content.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"

namespace adventures {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::Ln;
using core::WordIDs;

void VerityQuestPopupView::OnCreated() {
  gpsButton->OnClick.Add(this, [this] { OnGpsClickedEvent(); });
  closeButton->OnClick.Add(this, [this] { OnCloseClickedEvent(); });
  Disable();
}

void VerityQuestPopupView::Enable() { window->SetActive(true); }
void VerityQuestPopupView::Disable() { window->SetActive(false); }

void VerityQuestPopupView::Show(VerityQuestState state) {
  const bool follows = state == VerityQuestState::Following;
  const bool isTransformed = state == VerityQuestState::Waiting || state == VerityQuestState::BossSpawned;
  titleText->SetText(Ln::Get(follows ? WordIDs::verity_evolution_title : WordIDs::verity_transformed_title));
  questDescription->SetActive(follows);
  descriptionTransformation->SetActive(isTransformed);
  claimPetContent->SetActive(!follows && !isTransformed);
  gpsButton->GetNode().SetActive(true);
  Enable();
}

static void BuildPopup(engine::Node& node) {
  constexpr float kPicture = 260;
  auto& view = node.AddComponent<VerityQuestPopupView>();
  auto content = [](const char* name, const char* picture, WordIDs text, engine::Ref<engine::Node>& kept) {
    return make::Row(40).Named(name).Keep(kept).With(pieces::Plate("Picture", "panel")
                                                         .Size(kPicture, kPicture)
                                                         .With(make::Icon(picture, kPicture - 40).Center()),
                                                     pieces::Word(text).Grow());
  };
  auto way = pieces::WordButton("ShowWay", WordIDs::goal_show_way, "primary", "pin")
                 .Component<core::PressedByKey>(std::string("AcceptCall"))
                 .With(pieces::KeyHint("Enter").At(engine::Place::RightTop, -12, -16))
                 .Keep(view.gpsButton);
  make::Screen("VerityQuest", core::CanvasOrder::kWindows)
      .Component<core::TakesMenuKey>()
      .Keep(view.window)
      .With(
          make::Shade(),
          make::Panel("Window", "window")
              .Width(980)
              .Center()
              .With(make::Row().Named("Header").With(
                        make::Text("", "title").OneLine(32).Grow().Keep(view.titleText),
                        make::IconButton("Close", "close", "danger")
                            .Component<core::PressedByKey>(std::string("Menu"))
                            .Keep(view.closeButton)),
                    content("Lead", "pets/verity", WordIDs::verity_quest_lead, view.questDescription),
                    content("Transformed", "giants/verity", WordIDs::verity_quest_transformed,
                            view.descriptionTransformation),
                    content("Claim", "pets/verity", WordIDs::verity_quest_claim, view.claimPetContent), way))
      .Build(node);
}
ENGINE_TEMPLATE("verity/popup", BuildPopup);

}  // namespace adventures

#include "game/ui/widgets/ads_buttons.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/screens/pieces.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/strings.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/ui/animation/shows.h"

namespace ui {

namespace make = engine::make;
using engine::Node;

make::Element AdsNavigationButton::Make(std::string name, std::string text) {
  return make::Button(std::move(name), std::move(text), "advert", "film").Do([](Node& node) {
    auto& self = node.AddComponent<AdsNavigationButton>();
    node.Require<engine::Button>().OnClick.Add(&self, [&self] { self.OnClickedEvent(); });
  });
}

make::Element AdsCounterButton::Make(std::string name) {
  auto blocker =
      core::pieces::Plate("Blocker", "message").Fill().Hidden().With(make::Icon("loading", 56).Center());
  return make::Button(std::move(name), "", "advert", "film").With(blocker).Do([](Node& node) {
    auto& self = node.AddComponent<AdsCounterButton>();
    self._blocker = node.Find("Blocker");
    self._blockerRunnable = shows::InPauseToo(shows::Spin(self._blocker->Child(0), 1));
    node.Require<engine::Button>().OnClick.Add(&self, [&self] {
      if (!self._isBlockerVisible) self.OnClickedEvent();
    });
  });
}

void AdsCounterButton::SetCounter(int current, int total) {
  if (total > 0)
    GetNode().Require<engine::Button>().label->SetText(core::Strings::GetCounter(current, total));
}

void AdsCounterButton::OnUpdate() {
  _timer += engine::TheClock().UnscaledDeltaTime();  // also in a paused shop
  if (_timer <= CheckDuration) return;
  _timer = 0;
  Check();
}

void AdsCounterButton::Check() {
  auto* container = core::ProviderContainer::Instance;
  SetBlocked(!container || !container->AdvertsProvider->IsRewardedAvailable());
}

void AdsCounterButton::SetBlocked(bool blocked) {
  if (std::exchange(_isBlockerVisible, blocked) == blocked) return;
  _blocker->SetActive(blocked);
  blocked ? _blockerRunnable->Run() : _blockerRunnable->Stop();
}

}  // namespace ui

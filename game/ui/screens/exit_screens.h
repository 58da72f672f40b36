#pragma once
// The ways out of the hospital's bed and the prison's cell: pay, escape when the money is short, or take a
// superpower for an advert. Their groups of screens switch them on and off.

#include <optional>

#include "engine/scene/component.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace engine {
class Label;
}
namespace scene {
class PaycheckHandler;
struct Prices;
}  // namespace scene
namespace state {
class PlayerMachine;
enum class LeaveState : int;
}  // namespace state

namespace ui {

class AbstractRunnable;
class ItemAmountTextObserver;

class ExitScreen : public engine::Component {
 public:
  static constexpr const char* OptionEscape = "escape";
  static constexpr const char* OptionPayment = "payment";
  static constexpr const char* OptionSuperpower = "superpower";

  struct Links {
    state::PlayerMachine& playerMachine;
    state::InventoryMachine& inventory;
    scene::PaycheckHandler& paycheck;
    state::EventMachine& eventMachine;
  };
  void Init(Links links);
  // Reads the fee and reports it. It stays as it is while the screen is open.
  void InitPrices();

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  // What tells the two apart.
  struct Place {
    std::string name;
    core::PaymentService service;
    scene::Prices (scene::PaycheckHandler::*getPrices)() const;
    void (state::PlayerMachine::*leave)(state::LeaveState);
  };
  struct Look {
    const char *icon, *color;
    core::WordIDs title, fee;
  };
  explicit ExitScreen(Place place) : _place(std::move(place)) {}
  void BuildView(const Look& look);

 private:
  void OnSuperpower();
  void OnPayment();
  void OnEscape();
  std::function<void()> LeaveLater(state::LeaveState way, const char* option);
  std::string Placement() const { return _place.name + "_exit"; }

  const Place _place;
  std::optional<Links> _links;
  core::Subscriptions _listening;
  engine::Ref<ItemAmountTextObserver> _moneyObservable;
  engine::Ref<engine::Node> _window, _escapeContainer, _superpowerContainer;
  engine::Ref<engine::Label> _priceText;
  engine::Ref<AbstractRunnable> _priceColorRunnable;
  int _price = 0;
};

class HospitalScreen : public ExitScreen {
 public:
  HospitalScreen();
  static HospitalScreen& Build(engine::Node& node);
};

class PrisonScreen : public ExitScreen {
 public:
  PrisonScreen();
  static PrisonScreen& Build(engine::Node& node);
};

}  // namespace ui

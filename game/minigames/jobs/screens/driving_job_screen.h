#pragma once
// What the displays of the driving jobs add: the offer to repair the broken vehicle, and for two of them the call.

#include "game/minigames/jobs/screens/job_screen.h"
#include "game/minigames/states/vehicle_job_state.h"
#include "game/scene/payments/payment.h"

namespace player {
class PlayerHandler;
}
namespace scene {
class PaycheckHandler;
}

namespace minigames {

class DrivingJobScreen : public JobScreen {
 protected:
  engine::make::Element RepairBanner();
  // Below each other, where the thumb of the pedals reaches them.
  static engine::make::Element AtTheWheel(const std::vector<engine::make::Element>& parts);
  void Init(scene::GamePlayHandler& game, VehicleJobState& state, core::PaymentService repair);
  // With `onlyInside` the offer shows only while he sits in the vehicle.
  void OfferRepairs(bool onlyInside);
  void PrepareElements() override;

 private:
  void OnVehicleStateUpdated(VehicleState vehicleState);
  void PrepareRepairPrices();
  void ShowRepairBanner();
  void HideRepairBanner() { _repair.Hide(); }
  void OnRepairSimpleClicked();
  void OnRepairDiscountClicked();
  void Repair(int price, core::PaymentType type);

  VehicleJobState* _job = nullptr;
  scene::PaycheckHandler* _paycheck = nullptr;
  player::PlayerHandler* _playerHandler = nullptr;
  core::PaymentService _service{};
  scene::Prices _repairPrices;
  bool _repairsOnlyInside = false;
  Popup _repair;
  engine::Ref<engine::Label> _repairSimplePrice;
  engine::Ref<engine::Node> _repairDiscountButton;
};

// A call shows until it is accepted or rejected; one that is ignored accepts itself.
class CallJobScreen : public DrivingJobScreen {
 public:
  static constexpr float kAutoAcceptShare = 0.8f;  // of a call's life

 protected:
  struct Answers {
    std::string job;  // as reports name it
    std::function<void()> accept, reject;
  };
  engine::make::Element CallButtons();
  void InitCalls(services::AdvertsProvider& adverts, Answers answers);
  void PrepareElements() override;
  void ShowCall(const std::string& title, const Order& drive, float expireTime);
  void HideCall();

 private:
  void OnAcceptClicked();
  void OnRejectClicked();

  services::AdvertsProvider* _advertsProvider = nullptr;
  Answers _answers;
  Popup _buttons;
  engine::Ref<engine::Slider> _acceptProgress;
  engine::Ref<engine::FeedbackPlayer> _ringing;
  engine::Tween _autoAcceptTween;
};

}  // namespace minigames

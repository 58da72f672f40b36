#pragma once
// The pieces of the race menu that show times, stars and pay. Each is made once, by Make, and filled by Show.

#include "engine/ui/make.h"
#include "game/core/assets/icon_scope.h"
#include "game/minigames/races/rewards/race_result.h"

namespace minigames {

struct RaceTimeFormatter {
  static int GetCentiseconds(float seconds);
  static std::string Format(float seconds);  // "01:01.50"
};

class RaceStarsView {
 public:
  engine::make::Element Make(float size);
  void SetStars(int count);

 private:
  std::array<engine::Ref<engine::Image>, 3> _stars;
};

// A series prize, and how near it is.
class RaceSeriesPrizeWidgets {
 public:
  static bool IsCurrencyPrize(const shop::GiftDayItem* prize);  // nothing but money and tokens

  engine::make::Element Make();
  // `caption` takes the stars, as in "7/12".
  void Show(const shop::GiftDayItem* prize, core::WordIDs heading, std::string name, core::WordIDs caption,
            int stars, int totalStars);

  engine::Ref<engine::Node> Root;

 private:
  core::IconScope _icons;
  engine::Ref<engine::Image> _icon;
  engine::Ref<engine::Label> _heading, _name, _caption;
  engine::Ref<engine::Slider> _progress;
};

// What a track has brought so far, and would bring.
class RaceRewardsView {
 public:
  engine::make::Element Make();
  void Show(const RaceRewardPreview& preview);

  engine::Ref<engine::Node> Root;

 private:
  RaceStarsView _bestStars;
  engine::Ref<engine::Label> _bestTime, _winMoney;
  RaceSeriesPrizeWidgets _prize;
};

class RaceResultsView {
 public:
  engine::make::Element Make();
  void Show(const RaceRewardReceipt& receipt, bool isLastTrack);
  void SetContinuation(const state::ItemObject* vehicle, const RaceTrackData* next, bool canNext);

  engine::Ref<engine::Node> Root;
  engine::Ref<engine::Button> RetryButton, NextButton, ChangeVehicleButton;

 private:
  void ShowPrize(const RaceRewardReceipt& receipt);

  core::IconScope _icons;
  engine::Ref<engine::Label> _headline, _position, _time, _totalMoney, _skinCoins, _vehicleName, _nextNotice;
  engine::Ref<engine::Image> _vehicleIcon;
  RaceStarsView _stars;
  RaceSeriesPrizeWidgets _prize;
};

}  // namespace minigames

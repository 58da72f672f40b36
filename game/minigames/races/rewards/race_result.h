#pragma once
// How a race ended, and what it earned.

namespace shop {
class GiftDayItem;
}  // namespace shop

namespace minigames {

class RaceTrackData;

struct RaceResult {
  const RaceTrackData* Track = nullptr;
  int Position = 0;  // 1: the winner
  int Participants = 0;
  float Time = 0;  // seconds
  bool operator==(const RaceResult&) const = default;
};

struct RaceSeriesPrizeProgress {
  const shop::GiftDayItem* Reward = nullptr;
  int EarnedStars = 0, TotalStars = 0;
  bool PreviouslyGranted = false;
};

struct RaceRewardReceipt {
  RaceResult Result;
  int Stars = 0, FinishMoney = 0, FirstVictoryBonus = 0;
  bool IsNewRecord = false;
  RaceSeriesPrizeProgress SeriesProgress;
  const shop::GiftDayItem* SeriesReward = nullptr;  // given now: the prize or its compensation
  bool IsSeriesRewardCompensation = false;
  int SeriesMoney = 0;
  bool SeriesRewardGranted = false;
  bool SeriesRewardPending = false;  // earned, but not delivered yet
  int SkinCoins = 0;

  int TotalMoney() const { return FinishMoney + FirstVictoryBonus + SeriesMoney; }
};

struct RaceRewardPreview {
  int WinMoney = 0, BestStars = 0;
  float BestTime = 0;  // seconds; 0: none yet
  int SeriesStars = 0, TotalSeriesStars = 0;
  bool SeriesRewardGranted = false;
  const shop::GiftDayItem* SeriesReward = nullptr;
};

}  // namespace minigames

#pragma once
// The same text for the same thing everywhere: money, counts, timers, titles. Colour, size and sprite tags in
// them are the labels' rich text.

#include <cstdint>
#include <string>
#include <string_view>

#include "game/core/base/forward.h"
#include "game/core/time/date_time.h"

namespace core {

class Strings {
 public:
  static const WordIDs DriftStuntTitle, JumpStuntTitle, OfferRemainingTime;
  static constexpr const char* DailyQuestMessageTemplate = "<color=yellow>{0}</color>\n{1}";
  static constexpr const char* PlusSignWhiteSpaced = " <color=white>+</color> ";
  static constexpr const char* MultiplySignSpaced = " x ";
  static constexpr const char* FireRateFormat = "0.00";
  static constexpr const char* CounterYellow = "{0} <color=yellow>{1}/{2}</color>";
  static constexpr const char* CounterGreen = "{0} <color=green>{1}/{2}</color>";
  static constexpr const char* GreenColorFormat = "<color=green>{0}</color>";
  static constexpr const char* FeatureWithAmountFormat = "<color=#F5FF86>{0}</color> {1}";
  static constexpr const char* XMult = "x{0}";
  static constexpr const char* DatesPeriod = "{0} - {1}";
  static constexpr const char* CurrentTime = "{0}:{1}";
  static constexpr std::string_view AlphaNum = "abcdefghijklmnopqrstuvwxyz0123456789";
  static constexpr std::string_view ShortSigns = "kmbt";  // thousand, million, billion, trillion

  // --- numbers and money: numbers.h writes the rest ---
  static std::string XpText();
  static std::string GetXp(int xp, int requiredXp);
  static std::string FormatAmountSigned(int amount);
  static std::string FormatMoney(int amount, bool includePlusSign = false);
  static std::string FormatMoneyShort(int amount, bool includePlusSign = false);  // "$25.4k"
  static std::string FormatGreen(const std::string& text);
  static std::string FormatDistance(int distance);
  static std::string FireRate(float rate);
  static std::string GetCounter(int current, int total);
  static std::string GetPositiveSignedCount(int count);
  static std::string GetPercents(int percents);
  static std::string GetNegativePercents(int percents);
  static std::string GetXMultiplier(int multiplier);
  static std::string GetXMultiplier(const std::string& multiplier);
  static std::string GetOldPrice(float price);
  static std::string GetDiscount(int discount);

  // --- time ---
  static std::string FormatTime(int hours, int minutes);
  static std::string GetOfferRemainingTime(TimeSpan span);
  static std::string GetRemainingTimeHms(TimeSpan span);  // hours may pass 99
  static std::string GetRemainingTimeMS(TimeSpan span);   // hours and days are not shown
  static std::string GetRemainingTimeMS(float totalSeconds);
  static std::string GetRemainingTimeTillEnd(TimeSpan span);
  static std::string GetEndsInTime(TimeSpan span);
  static std::string GetEndsInTimeRaw(TimeSpan span);
  static std::string GetExpiresInTime(TimeSpan span);
  static std::string GetShortTimer(TimeSpan span);
  static std::string GetDatesPeriod(const std::string& start, const std::string& finish);
  // The text as it is when it does not fit the pattern.
  static std::string GetLocalDateFormat(const std::string& date, const std::string& inputPattern,
                                        const std::string& outputPattern);

  // --- titles ---
  static std::string GetDriftStuntTitle();
  static std::string GetJumpStuntTitle();
  static std::string GetOfferValuePercent(int percent);
  static std::string GetCollectedCardsCount(int collected, int total);
  static std::string GetTitleWithCounter(WordIDs title, int current, int required);
  static std::string GetLevel(int level);
  static std::string GetBpLevelFull(int levelIndex);
  static std::string GetBpLevelShort(int levelIndex);
  static std::string GetYourBpLevelIs(int level);
  static std::string GetBattlePassRewardRequiredLevel(int levelIndex);
  static std::string GetBattlePassActivationRequired();
  static std::string GetBattlePassTitle(int number, WordIDs title);
  static std::string GetBattlePassFeature(WordIDs title, const std::string& amount = {});
  static std::string GetYouWillReceiveRewards(int count);
  static std::string GetRewardsMultiplyByX(int x);
  static std::string GetDayTitle(int day);
  static std::string GetRentedCountTitle(int count);
  static std::string GetRentStarted(WordIDs item);
  static std::string GetRentFinished(WordIDs item);
  static std::string GetQuestComplete(int current, int total);
  static std::string GetDailyQuestMessage(const std::string& title, const std::string& message);
  static std::string TakeX(int count);
  static std::string HealthRestore(int amount);
  static std::string WatchAdsCounter(int current, int total);
  static std::string GetRequiredVotes(int total);
  static std::string GetPlayerVotedTimes(int times);
  static std::string GetVoteButtonText(int score);
  static std::string GetFilledToPercents(float percents);
  static std::string GetAvailableHamsterCodes(int count);

  // --- plain text ---
  static std::string CapitalizeFirstLetter(const std::string& text);
  static std::string Capitalize(const std::string& text) { return CapitalizeFirstLetter(text); }
  static std::string Emoji(int index);
  static std::string GetRandomString(int length);  // small letters and digits
  // Five random letters and the installation's own id; nothing in it tells the device.
  static std::string GetRandomClientId();
};

}  // namespace core

#include "game/core/text/strings.h"

#include <algorithm>
#include <cmath>

#include "engine/base/rng.h"
#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "game/core/text/ln.h"
#include "game/core/text/numbers.h"
#include "game/core/text/word_ids.h"
#include "game/core/time/registration_provider.h"

namespace core {
namespace {

using enum WordIDs;

std::string Pad2(int64_t number) { return (number >= 0 && number < 10 ? "0" : "") + std::to_string(number); }

std::string InternalFormatMoneyShort(int64_t amount) {
  if (amount < 1000) return std::to_string(amount);
  int64_t unit = 1000;
  size_t sign = 0;
  while (amount / unit >= 1000 && sign + 1 < Strings::ShortSigns.size()) unit *= 1000, ++sign;
  int64_t tenths = amount / (unit / 10);  // cut, never rounded up
  std::string text = std::to_string(tenths / 10);
  if (tenths % 10 != 0) text += TheNumberSigns().point + std::to_string(tenths % 10);
  return text + Strings::ShortSigns[sign];
}

// Rounded down from single precision, as these timers always were.
int64_t Whole(double total) { return int64_t(std::floor(float(total))); }

std::string DaysHoursMinutes(WordIDs word, TimeSpan span) {
  return Ln::Get(word, Pad2(Whole(span.TotalDays())), Pad2(span.Hours()), Pad2(span.Minutes()));
}

}  // namespace

const WordIDs Strings::DriftStuntTitle = stunt_drift;
const WordIDs Strings::JumpStuntTitle = stunt_jump;
const WordIDs Strings::OfferRemainingTime = offer_timer;

// --- numbers and money ---

std::string Strings::XpText() { return "{0}/{1} " + Ln::Get(job_new_progression_resource); }
std::string Strings::GetXp(int xp, int requiredXp) { return Ln::Fill(XpText(), {xp, requiredXp}); }
std::string Strings::FormatAmountSigned(int amount) { return NumberWithSign(amount); }
std::string Strings::FormatMoney(int amount, bool includePlusSign) {
  return includePlusSign && amount > 0 ? NumberWithSign(amount, Unit::Money) : Number(amount, Unit::Money);
}
std::string Strings::FormatMoneyShort(int amount, bool includePlusSign) {
  const std::string text = Ln::Get(number_money, InternalFormatMoneyShort(std::abs(int64_t(amount))));
  return (amount < 0 ? "-" : includePlusSign && amount > 0 ? "+" : "") + text;
}
std::string Strings::FormatGreen(const std::string& text) { return Format(GreenColorFormat, {text}); }
std::string Strings::FormatDistance(int distance) { return Number(distance, Unit::Metres); }
std::string Strings::FireRate(float rate) { return FormatValue(rate).Text(FireRateFormat); }
std::string Strings::GetCounter(int current, int total) { return Number(current) + "/" + Number(total); }
std::string Strings::GetPositiveSignedCount(int count) { return NumberWithSign(count); }
std::string Strings::GetPercents(int percents) { return Number(percents, Unit::Percent); }
std::string Strings::GetNegativePercents(int percents) { return Number(-percents, Unit::Percent); }
std::string Strings::GetXMultiplier(int multiplier) { return GetXMultiplier(Number(multiplier)); }
std::string Strings::GetXMultiplier(const std::string& multiplier) { return Format(XMult, {multiplier}); }
std::string Strings::GetOldPrice(float price) {
  return Ln::Get(title_old_price, FormatValue(price).Text("0.00"));
}
std::string Strings::GetDiscount(int discount) { return Ln::Get(title_discount, discount); }

// --- time ---

std::string Strings::FormatTime(int hours, int minutes) {
  return Format(CurrentTime, {Pad2(hours), Pad2(minutes)});
}
std::string Strings::GetOfferRemainingTime(TimeSpan span) {
  return Ln::Get(OfferRemainingTime, GetRemainingTimeHms(span));
}
std::string Strings::GetRemainingTimeHms(TimeSpan span) {
  return Pad2(Whole(span.TotalHours())) + ':' + GetRemainingTimeMS(span);
}
std::string Strings::GetRemainingTimeMS(TimeSpan span) {
  return Pad2(span.Minutes()) + ':' + Pad2(span.Seconds());
}
std::string Strings::GetRemainingTimeMS(float totalSeconds) {
  int seconds = int(std::floor(totalSeconds));
  return Pad2(seconds / 60) + ':' + Pad2(seconds % 60);
}
std::string Strings::GetRemainingTimeTillEnd(TimeSpan span) {
  return DaysHoursMinutes(title_time_remaining, span);
}
std::string Strings::GetEndsInTime(TimeSpan span) { return DaysHoursMinutes(title_ends_in, span); }
std::string Strings::GetEndsInTimeRaw(TimeSpan span) { return DaysHoursMinutes(title_expires, span); }
std::string Strings::GetExpiresInTime(TimeSpan span) {
  return Ln::Get(title_expires_in_time, Pad2(Whole(span.TotalHours())), Pad2(span.Minutes()),
                 Pad2(span.Seconds()));
}
std::string Strings::GetShortTimer(TimeSpan span) {
  return span.Days() < 1 ? Ln::Get(time_short_hours_minutes, Pad2(span.Hours()), Pad2(span.Minutes()))
                         : Ln::Get(time_short_days_hours, Pad2(span.Days()), Pad2(span.Hours()));
}
std::string Strings::GetDatesPeriod(const std::string& start, const std::string& finish) {
  auto day = [](const std::string& date) {
    return GetLocalDateFormat(date, "dd-MM-yyyy HH:mm:ss", "dd/MM/yyyy");
  };
  return Format(DatesPeriod, {day(start), day(finish)});
}
std::string Strings::GetLocalDateFormat(const std::string& date, const std::string& inputPattern,
                                        const std::string& outputPattern) {
  DateTime parsed;
  return DateTime::Parse(date, inputPattern, parsed) ? parsed.Text(outputPattern) : date;
}

// --- titles ---

std::string Strings::GetDriftStuntTitle() { return Ln::Get(DriftStuntTitle); }
std::string Strings::GetJumpStuntTitle() { return Ln::Get(JumpStuntTitle); }
std::string Strings::GetOfferValuePercent(int percent) { return Ln::Get(offer_value_percent, percent); }
std::string Strings::GetCollectedCardsCount(int collected, int total) {
  return Ln::Get(cards_collected, collected, total);
}
std::string Strings::GetTitleWithCounter(WordIDs title, int current, int required) {
  return Format(current == required ? CounterGreen : CounterYellow, {Ln::Get(title), current, required});
}
std::string Strings::GetLevel(int level) { return Ln::Get(level_num, level); }
std::string Strings::GetBpLevelFull(int levelIndex) { return GetLevel(levelIndex + 1); }
std::string Strings::GetBpLevelShort(int levelIndex) { return std::to_string(levelIndex + 1); }
std::string Strings::GetYourBpLevelIs(int level) { return Ln::Get(bp_title_your_level, level); }
std::string Strings::GetBattlePassRewardRequiredLevel(int levelIndex) {
  return Ln::Get(bp_message_reach_level_num, GetBpLevelShort(levelIndex));
}
std::string Strings::GetBattlePassActivationRequired() { return Ln::Get(bp_message_activate_pass); }
std::string Strings::GetBattlePassTitle(int number, WordIDs title) {
  return Ln::Get(title_season, number, Ln::Get(title));
}
std::string Strings::GetBattlePassFeature(WordIDs title, const std::string& amount) {
  return amount.empty() ? Ln::Get(title) : Format(FeatureWithAmountFormat, {amount, Ln::Get(title)});
}
std::string Strings::GetYouWillReceiveRewards(int count) {
  return Ln::Get(bp_title_you_will_get_n_rewards, count);
}
std::string Strings::GetRewardsMultiplyByX(int x) { return Ln::Get(button_rewards_multy, x); }
std::string Strings::GetDayTitle(int day) { return Ln::Get(gifts_day, day); }
std::string Strings::GetRentedCountTitle(int count) { return Ln::Get(title_rented_count, count); }
std::string Strings::GetRentStarted(WordIDs item) { return Ln::Get(title_rent_started, Ln::Get(item)); }
std::string Strings::GetRentFinished(WordIDs item) { return Ln::Get(title_rent_finished, Ln::Get(item)); }
std::string Strings::GetQuestComplete(int current, int total) {
  return Ln::Get(title_quest_complete_count, current, total);
}
std::string Strings::GetDailyQuestMessage(const std::string& title, const std::string& message) {
  return Format(DailyQuestMessageTemplate, {title, message});
}
std::string Strings::TakeX(int count) { return Ln::Get(button_take_x, count); }
std::string Strings::HealthRestore(int amount) { return Ln::Get(food_restore, amount); }
std::string Strings::WatchAdsCounter(int current, int total) {
  return Ln::Get(counter_watch_ads, current, total);
}
std::string Strings::GetRequiredVotes(int total) { return Ln::Get(title_votes_out_of_count, total); }
std::string Strings::GetPlayerVotedTimes(int times) { return Ln::Get(title_voted_times, times); }
std::string Strings::GetVoteButtonText(int score) { return Ln::Get(title_vote, score); }
std::string Strings::GetFilledToPercents(float percents) {
  return Ln::Get(title_filled_to_percents, Number(percents, Unit::None, 1));
}
std::string Strings::GetAvailableHamsterCodes(int count) {
  return Ln::Get(hamster_codes_available_cnt, count);
}

// --- plain text ---

// Letters of the game's languages: those of ASCII take one byte, all others two.
std::string Strings::CapitalizeFirstLetter(const std::string& text) {
  if (text.empty()) return text;
  auto byte = [&](size_t i) { return unsigned(static_cast<unsigned char>(text[i])); };
  unsigned letter = byte(0);
  if (letter >= 'a' && letter <= 'z') return char(letter - 32) + text.substr(1);
  if ((letter & 0xE0) != 0xC0 || text.size() < 2) return text;
  letter = (letter & 0x1F) << 6 | (byte(1) & 0x3F);
  bool oddIsSmall = (letter >= 0x100 && letter < 0x130) || (letter >= 0x132 && letter < 0x138) ||
                    (letter >= 0x14A && letter < 0x178);
  bool evenIsSmall = (letter >= 0x139 && letter < 0x149) || (letter >= 0x179 && letter < 0x17F);
  if (letter == 0x131) return 'I' + text.substr(2);  // the Turkish i without a dot
  if ((letter >= 0xE0 && letter < 0xFF && letter != 0xF7) || (letter >= 0x430 && letter < 0x450)) {
    letter -= 0x20;
  } else if (letter >= 0x450 && letter < 0x460) {
    letter -= 0x50;
  } else if ((oddIsSmall && letter % 2 == 1) || (evenIsSmall && letter % 2 == 0)) {
    letter -= 1;
  }
  return std::string{char(0xC0 | letter >> 6), char(0x80 | (letter & 0x3F))} + text.substr(2);
}
std::string Strings::Emoji(int index) { return Format("<sprite={0}/>", {index}); }
std::string Strings::GetRandomString(int length) {
  std::string text;
  for (int i = 0; i < length; ++i)
    text += AlphaNum[size_t(engine::TheRandom().Range(0, int(AlphaNum.size())))];
  return text;
}
std::string Strings::GetRandomClientId() {
  return GetRandomString(5) + '_' + engine::ThePreferences().GetText(RegistrationProvider::IdKey);
}

}  // namespace core

#include "game/core/text/numbers.h"

#include <cmath>

#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"

namespace core {
namespace {

std::string Digits(double value, int decimals) {
  std::string text = FormatValue(value).Text("N" + std::to_string(decimals));
  if (decimals <= 0) return text;
  text.resize(text.find_last_not_of('0') + 1);
  const std::string& point = TheNumberSigns().point;
  if (text.ends_with(point)) text.resize(text.size() - point.size());
  return text;
}

std::string Measured(double value, Unit unit, int decimals) {
  std::string digits = Digits(std::abs(value), decimals);
  switch (unit) {
    case Unit::Money:
      return Ln::Get(WordIDs::number_money, digits);
    case Unit::Percent:
      return Ln::Get(WordIDs::number_percent, digits);
    case Unit::Metres:
      return Ln::Get(WordIDs::title_receivers_meters, digits);
    case Unit::None:
      break;
  }
  return digits;
}

}  // namespace

std::string Number(double value, Unit unit, int decimals) {
  return (value < 0 ? "-" : "") + Measured(value, unit, decimals);
}
std::string NumberWithSign(double value, Unit unit) {
  return (value < 0 ? '-' : '+') + Measured(value, unit, 0);
}

}  // namespace core

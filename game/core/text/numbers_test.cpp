#include "game/core/text/numbers.h"

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "game/core/text/ln.h"
#include "game/core/text/localisation.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"

namespace core {
namespace {

std::string All() {
  return Number(-1234567) + "; " + Number(45000, Unit::Money) + "; " + Number(27.324, Unit::Percent, 1) +
         "; " + Number(57, Unit::Percent, 1) + "; " + NumberWithSign(1500, Unit::Metres) + "; " +
         Strings::FormatMoneyShort(-25400) + "; " + Ln::Fill("{0}", {8688});
}

TEST(NumbersTest, AreWrittenAsInTheLanguageOfThePlayer) {
  engine::Engine engine{{}};
  Localisation::Reset();
  EXPECT_EQ(All(), "-1,234,567; $45,000; 27.3%; 57%; +1,500\u00A0m; -$25.4k; 8,688");
  Localisation::Current().SetCurrentLanguage(SupportedLanguages::Russian);
  EXPECT_EQ(All(), "-1\u00A0234\u00A0567; $45\u00A0000; 27,3%; 57%; +1\u00A0500\u00A0м; -$25,4k; 8\u00A0688");
  Localisation::Current().SetCurrentLanguage(SupportedLanguages::German);
  EXPECT_EQ(All(), "-1.234.567; 45.000\u00A0$; 27,3\u00A0%; 57\u00A0%; +1.500\u00A0m; -25,4k\u00A0$; 8.688");
  Localisation::Reset();
}

}  // namespace
}  // namespace core

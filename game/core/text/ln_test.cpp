#include "game/core/text/ln.h"

#include <gtest/gtest.h>

#include "engine/base/errors.h"
#include "engine/engine.h"
#include "game/core/text/localisation.h"
#include "game/core/text/word_ids.h"

namespace core {
namespace {

TEST(LnTest, FillsTemplates) {
  struct Case {
    const char* text;
    FormatValue value;
    const char* expected;
  };
  for (const Case& c :
       {Case{"Level {0}", 7, "Level 7"}, Case{"{{{0}}}", "x", "{x}"}, Case{"{0:D2}", 5, "05"},
        Case{"{0:D2}", -5, "-05"}, Case{"{0:F1}", 2.25, "2.3"}, Case{"{0:N2}", 1234567.5, "1,234,567.50"},
        Case{"{0:0.00}", 0.1f, "0.10"}, Case{"{0:##0.##}%", 12.5, "12.5%"}, Case{"{0}", 0.1f, "0.1"}}) {
    EXPECT_EQ(Format(c.text, {c.value}), c.expected);
  }
  EXPECT_THROW(Format("{1}", {7}), engine::FormatError);
}

TEST(LnTest, FallsBackWithoutBreakingTheScreen) {
  engine::Engine engine{{}};
  Localisation::Reset();
  EXPECT_EQ(Ln::Get(WordIDs::level_num, 7), "Level 7");
  EXPECT_EQ(Ln::Get("level_num", 7), "Level 7");
  EXPECT_EQ(Ln::Get("no_such_word"), "no_such_word");
  EXPECT_EQ(Ln::Fill("{0} of {1}", {3}), "{0} of {1}");
  Localisation::Current().SetCurrentLanguage(SupportedLanguages::German);
  EXPECT_EQ(Ln::Get(WordIDs::language_spanish), "Español");  // in no other language
  EXPECT_EQ(Ln::Fill("{0:N1}", {1234.5}), "1.234,5");
  Localisation::Reset();
}

}  // namespace
}  // namespace core

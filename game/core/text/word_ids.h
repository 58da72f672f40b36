#pragma once
// The identifier of every word that a player reads: Ln::Get(WordIDs::menu_play). Include it in .cpp files that name
// words; forward.h is enough for headers.

#include "engine/data/enum.h"
#include "game/core/base/forward.h"

namespace core {

#define WORD_LIST(...) enum class WordIDs : int { __VA_ARGS__ };
#include "game/core/text/word_list.inc"
#undef WORD_LIST

static_assert(WordIDs::empty_string == kEmptyWord);

}  // namespace core

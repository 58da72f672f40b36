#include "game/core/text/word_ids.h"

namespace core {

#define WORD_LIST(...) static const engine::EnumNames names("WordIDs", #__VA_ARGS__);
const engine::EnumNames& NamesOf(WordIDs) {
#include "game/core/text/word_list.inc"
  return names;
}

}  // namespace core

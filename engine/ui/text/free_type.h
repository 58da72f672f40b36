#pragma once
// The one FreeType library of the process; for .cpp files of this folder only.

struct FT_LibraryRec_;

namespace engine {
FT_LibraryRec_* TheFreeType();
}

#pragma once
// For a field that names content by a plain text: a name of nothing is told as for any other reference.
//
//   NameContent(a, "tune", tune, MayBeMissing);

#include <string>

#include "engine/data/archive.h"

namespace engine {

inline void NameContent(Archive& a, const char* field, std::string& name, const FieldRule& rule = {}) {
  ContentReference<Asset> reference{name, {}};
  a(field, reference, rule);
  name = reference.Text();
}

}  // namespace engine

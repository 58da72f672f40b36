/*
 * Turns JSON values into the numbers, texts, vectors, colours, enumerations and references of a
 * record, and notes what is wrong with them. While a member is read, a Field sets the rule, the
 * path and a cleared fault in the archive, and its destructor settles what the surrounding object
 * gets back. A reader that can't use a value calls Fail, which throws when there is no list of
 * problems. With a list, reading goes on to the next member, and repair also brings numbers into
 * range.
 */
#include "engine/data/archive.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <span>
#include <utility>

#include "engine/base/errors.h"
#include "engine/content/asset.h"

namespace engine {

namespace {
constexpr size_t kMostRepairs = 20;  // that are told one by one

bool Fits(const Json& number) {
  return std::fabs(number.AsFloat()) <= double(std::numeric_limits<float>::max());
}
}  // namespace

// Returns only when there is a list, so code after a call may use _problems. In repair nothing is
// added once 20 are kept, so a caller can't take back() for its own problem.
void Archive::Report(std::string what) {
  if (!_problems) throw FormatError((_where.empty() ? "the record" : _where) + ": " + what);
  if (!_isRepairing || _problems->size() < kMostRepairs) _problems->push_back({_where, std::move(what)});
}

void Archive::Fail(std::string what) {
  Report(std::move(what));
  // With a full list this marks an older problem, so the list still tells that something was lost.
  // Only the first failure of a value sets _fault.
  _problems->back().isLoss = true;
  if (_fault < 0) _fault = int(_problems->size()) - 1;
}

// For repair: a fault that is still set at the end means that the record was no object, or that a
// field with the rule Needed is missing or broken.
void Archive::ThrowIfBroken() const {
  if (_fault < 0) return;
  const Problem& problem = (*_problems)[size_t(_fault)];
  throw FormatError(problem.where + ": " + problem.what);
}

Archive::Field::Field(Archive& archive, const char* name, const FieldRule& rule, bool isOrHoldsReference,
                      bool mayBeNull)
    : json(archive.Take(name)),
      _archive(archive),
      _name(name),
      _outerRule(std::exchange(archive._rule, &rule)),
      _outerWhere(archive._where.size()),
      _outerFault(std::exchange(archive._fault, -1)) {
  using enum FieldRule::Presence;
  // The game's own records hold no references, and a damaged part of one is a part of it only.
  const bool isUsuallyNeeded = isOrHoldsReference && archive._problems && !archive._isRepairing;
  // With a list and outside repair, a reference, a record or a shared object is needed unless its
  // rule says otherwise: when it breaks, what holds it breaks too. A plain number is not, so its
  // owner stays with the old value.
  _isNeeded = rule.presence == Needed || (rule.presence == AsUsual && isUsuallyNeeded);
  if (json && archive.IsGap(*json, mayBeNull)) json = nullptr;
  if (json) {
    Enter();
  } else if (rule.presence == Needed && archive._problems) {
    Enter();
    archive.Fail("is missing");
  }
}

void Archive::Field::Enter() {
  if (_outerWhere) _archive._where += '.';
  _archive._where += _name;
}

void Archive::Field::CheckReference(bool isSet) {
  if (isSet || !_isNeeded) return;
  if (!json) Enter();
  _archive.CheckReference(isSet);
}

Archive::Field::~Field() {
  _archive._rule = _outerRule;
  _archive._where.resize(_outerWhere);
  // A fault passes to the surrounding object only if this member is needed and no earlier fault is
  // set there. So a wrong weight leaves its Slice in the list, with the default weight.
  if (_outerFault >= 0 || !_isNeeded) _archive._fault = _outerFault;
}

// Also called for each entry of a list of references. An unknown key has failed by then, and the
// test of _fault prevents a second problem for it.
void Archive::CheckReference(bool isSet) {
  const bool isChecked = _problems && !_isRepairing && _rule->presence != FieldRule::Presence::MayBeMissing;
  if (!isSet && isChecked && _fault < 0) Fail("is missing");
}

const Json* Archive::Take(const char* name) {
  const Json* member = _reading->Find(name);
  if (member && _problems && !_isRepairing) _taken.push_back(member);
  return member;
}

const Json& Archive::Source() {
  for (const auto& [name, member] : _reading->Members()) _taken.push_back(&member);
  return *_reading;
}

// Objects nest, so _taken works as a stack: the entries from firstTaken on belong to this object,
// as inner ones have cut theirs off. Members are compared by address. Report does not set _fault,
// so the record stays usable.
void Archive::ReportUnknownMembers(size_t firstTaken) {
  if (_isRepairing) return;
  for (const auto& [name, member] : _reading->Members()) {
    if (std::find(_taken.begin() + long(firstTaken), _taken.end(), &member) != _taken.end()) continue;
    Report("there is no field \"" + name + "\"");
  }
  _taken.resize(firstTaken);
}

void Archive::Expected(const char* kind, const Json& found) {
  Fail(std::string("expected ") + kind + ", found " + found.KindName());
}

void Archive::ReadValue(const Json& json, bool& value) {
  if (json.GetKind() == Json::Kind::Bool) {
    value = json.AsBool();
  } else if (json.GetKind() == Json::Kind::Int) {
    value = json.AsInt() != 0;
  } else {
    Expected("true or false", json);
  }
}

void Archive::ReadValue(const Json& json, float& value) {
  constexpr double most = std::numeric_limits<float>::max();
  value = float(ReadNumber(json, -most, most, value));
}

void Archive::ReadValue(const Json& json, double& value) {
  constexpr double most = std::numeric_limits<double>::max();
  value = ReadNumber(json, -most, most, value);
}

// Whether it is brought into its range; otherwise it is of no use.
bool Archive::Limits(double low, double high) {
  // The callers pass the bounds of the rule, not those of the type: 128 for an int8_t without a
  // rule is reported without a range.
  std::string what = "the number is out of range";
  if (std::isfinite(low) && std::isfinite(high)) {
    what += fmt::format(" ({} to {})", low, high);
  } else if (std::isfinite(low)) {
    what += fmt::format(" (at least {})", low);
  }
  if (!_isRepairing) {
    Fail(std::move(what));
    return false;
  }
  // A full list takes no new problem; back() is then another one, whose loss must not be wiped
  // out.
  const size_t before = _problems->size();
  Report(std::move(what));
  if (_problems->size() > before) _problems->back().isLoss = false;
  return true;
}

double Archive::ReadNumber(const Json& json, double low, double high, double old) {
  low = std::max(low, _rule->low), high = std::min(high, _rule->high);
  if (!json.IsNumber()) {
    Expected("a number", json);
    return IsUsedUpWhenLost() ? high : old;
  }
  const double value = json.AsFloat();
  // In repair a used-up number that is too low goes to the high end, not to the nearest: -5 with
  // UsedUp becomes 1000000000.
  const double fitting = value < low && IsUsedUpWhenLost() ? high : std::clamp(value, low, high);
  return fitting == value || Limits(_rule->low, _rule->high) ? fitting : old;
}

void Archive::ReadValue(const Json& json, std::string& value) {
  if (!json.IsText()) return Expected("a text", json);
  value = json.AsText();
}

namespace {

// Reads {"x":1,"y":2}, where a missing member keeps its value, or [1,2]. False, and nothing changes, when it is neither.
bool ReadNumbers(const Json& json, const char* const* names, float* values, size_t count, bool isLenient) {
  const bool isList = json.IsList() && json.Items().size() == count;
  if (!isList && !json.IsMap()) return false;
  // Gathered here and copied at the end, so that a failure at y leaves no new x behind. It has
  // room for four numbers, so count must not be larger.
  std::array<float, 4> read{};
  size_t known = 0;
  for (size_t i = 0; i < count; ++i) {
    const Json* number = isList ? &json.Items()[i] : json.Find(names[i]);
    known += number != nullptr;
    const bool isMissing = !isList && (!number || (isLenient && number->IsNull()));
    if (!isMissing && !(number->IsNumber() && Fits(*number))) return false;
    read[i] = isMissing ? values[i] : float(number->AsFloat());
  }
  // {"x":1,"Y":2} has two members but only one known name, so it is refused as a whole.
  if (!isLenient && known < json.Members().size()) return false;
  std::copy_n(read.begin(), count, values);
  return true;
}

// Whether any of them was outside.
bool BringWithin(const FieldRule& rule, std::span<float> numbers) {
  bool wasOutside = false;
  for (float& number : numbers) {
    const float fitting = float(std::clamp(double(number), rule.low, rule.high));
    // Compared as floats after the clamp: 0.1f lies a little above a high end of 0.1, but rounds
    // back to itself and is not outside. The loop does not stop at the first one outside, so each
    // number is brought in.
    wasOutside |= std::exchange(number, fitting) != fitting;
  }
  return wasOutside;
}

// The order must be that of the members in memory, because ReadNumbers fills them as an array that
// starts at x or r.
constexpr const char* kAxes[] = {"x", "y", "z", "w"};
constexpr const char* kChannels[] = {"r", "g", "b", "a"};

void AppendNumbers(std::string& json, const char* const* names, std::initializer_list<float> values) {
  // The brace takes the place of the first comma, so an empty list of values would lose it; the
  // callers give two to four.
  char before = '{';
  for (float value : values) {
    json += std::exchange(before, ',');
    AppendJson(json, std::string_view(*names++));
    json += ':';
    AppendJson(json, double(value));
  }
  json += '}';
}

}  // namespace

void Archive::ReadValue(const Json& json, Vec2& value) {
  Vec2 read = value;
  if (!ReadNumbers(json, kAxes, &read.x, 2, !_problems)) return Expected("two numbers", json);
  if (!BringWithin(*_rule, {&read.x, 2}) || Limits(_rule->low, _rule->high)) value = read;
}
void Archive::ReadValue(const Json& json, Vec3& value) {
  Vec3 read = value;
  if (!ReadNumbers(json, kAxes, &read.x, 3, !_problems)) return Expected("three numbers", json);
  if (!BringWithin(*_rule, {&read.x, 3}) || Limits(_rule->low, _rule->high)) value = read;
}
void Archive::ReadValue(const Json& json, Quat& value) {
  if (json.IsList() && json.Items().size() == 3) {
    Vec3 degrees;
    ReadValue(json, degrees);
    value = Quat::FromEuler(degrees);
  } else if (!ReadNumbers(json, kAxes, &value.x, 4, !_problems)) {
    Expected("a rotation", json);
  }
}
void Archive::ReadValue(const Json& json, Color& value) {
  if (json.IsText()) {
    const std::string& text = json.AsText();
    size_t end = 0;
    unsigned long rgb = 0;
    // The form is checked in full first, because std::stoul throws without digits and stops
    // silently at a wrong one.
    bool isHex = (text.size() == 7 || text.size() == 9) && text[0] == '#' &&
                 text.find_first_not_of("0123456789abcdefABCDEF", 1) == std::string::npos;
    if (isHex) rgb = std::stoul(text.substr(1, 6), &end, 16);
    if (!isHex) return Fail("expected a colour such as #FFC531, found \"" + text + "\"");
    value = Color::Hex(unsigned(rgb),
                       text.size() == 9 ? float(std::stoul(text.substr(7), &end, 16)) / 255.0f : 1.0f);
  } else if (!ReadNumbers(json, kChannels, &value.r, 4, !_problems)) {
    Expected("a colour", json);
  }
}

namespace {
// Infinite and huge numbers end at the limits of int64_t, since converting them directly is
// undefined. Fractions go down: 2.5 becomes 2, -2.5 becomes -3.
int64_t Whole(double number) {
  constexpr double most = 9.2233720368547748e18;  // the last double below the largest whole number
  return number > most ? INT64_MAX : number < -most ? INT64_MIN : int64_t(std::floor(number));
}
}  // namespace

int64_t Archive::ReadWhole(const Json& json, int64_t low, int64_t high, int64_t old) {
  low = std::max(low, Whole(_rule->low)), high = std::min(high, Whole(_rule->high));
  const bool isWhole = json.GetKind() == Json::Kind::Int || json.AsFloat() == std::floor(json.AsFloat());
  if (!json.IsNumber() || !(isWhole || _isRepairing)) {
    Expected("a whole number", json);
    return IsUsedUpWhenLost() ? high : old;
  }
  const int64_t value = json.GetKind() == Json::Kind::Int ? json.AsInt() : Whole(json.AsFloat());
  // Must come before the range check, or repair would move a 0 below the range to the high end. It
  // holds outside repair too.
  if (value == 0 && _rule->isUsedUpWhenLost) return 0;  // never, also for times that begin with 1970
  const int64_t fitting = value < low && IsUsedUpWhenLost() ? high : std::clamp(value, low, high);
  // Whole has already cut 1e30 down to INT64_MAX, which fits an int64_t field and would pass as
  // unchanged. The size of the number as it was read gives it away.
  const bool isExact = json.GetKind() == Json::Kind::Int || std::fabs(json.AsFloat()) < 9.2233720368547758e18;
  return (fitting == value && isExact) || Limits(_rule->low, _rule->high) ? fitting : old;
}

int Archive::ReadEnum(const Json& json, int old, const EnumNames* names) {
  if (!json.IsText()) {
    const int value = int(ReadWhole(json, INT32_MIN, INT32_MAX, old));
    // Outside repair a number without a name is accepted, such as 99 for Taste. Repair refuses it
    // and keeps the old value, unless the number has failed already.
    if (!_isRepairing || !names || _fault >= 0 || names->Find(value)) return value;
    Fail(fmt::format("{} has no value {}", names->Type(), value));
    return old;
  }
  if (names) {
    if (const int* value = names->Find(json.AsText())) return *value;
    Fail(std::string(names->Type()) + " has no value \"" + json.AsText() + "\"");
  } else {
    Expected("a whole number", json);
  }
  return old;
}

std::string Archive::WhyMissing(const std::string& key) const {
  std::string why = _assets ? _assets->WhyMissing(key) : std::string();
  return why.empty() ? "there is no asset \"" + key + "\"" : "\"" + key + "\" can't be used: " + why;
}

Asset* Archive::ReadAsset(const Json& json) {
  if (!json.IsText()) {
    Expected("the key of an asset", json);
    return nullptr;
  }
  // KeyOf writes a null pointer as an empty text, and here it becomes null again. Whether null
  // will do is left to CheckReference.
  if (json.AsText().empty()) return nullptr;
  Asset* found = _assets ? _assets->FindAsset(json.AsText()) : nullptr;
  if (!found) Fail(WhyMissing(json.AsText()));
  return found;
}

void Archive::ReadReference(const Json& json, std::string& key, std::string& part) {
  if (!json.IsText()) return Expected("the key of some content", json);
  const std::string& text = json.AsText();
  // "trees#oak" gives the key trees and the part oak. The finder is asked for the whole text; with
  // an empty key or no finder nothing is looked up.
  size_t mark = text.find('#');
  key = text.substr(0, mark);
  part = mark == std::string::npos ? std::string() : text.substr(mark + 1);
  if (_assets && !key.empty() && !_assets->HasContent(text)) Fail("there is no content \"" + text + "\"");
}

void Archive::WrongAsset(const Json& json) { Fail("the asset \"" + json.AsText() + "\" is of another type"); }

void Archive::BeginMember(std::string_view name) {
  // The opening brace must already be written: the last character tells whether this is the first
  // member, and back() needs a text that is not empty.
  if (_writing->back() != '{') *_writing += ',';
  AppendJson(*_writing, name);
  *_writing += ':';
}

void Archive::AppendOther(std::string& json, Vec2 v) { AppendNumbers(json, kAxes, {v.x, v.y}); }
void Archive::AppendOther(std::string& json, Vec3 v) { AppendNumbers(json, kAxes, {v.x, v.y, v.z}); }
void Archive::AppendOther(std::string& json, Quat v) { AppendNumbers(json, kAxes, {v.x, v.y, v.z, v.w}); }
void Archive::AppendOther(std::string& json, Color v) {
  AppendNumbers(json, kChannels, {v.r, v.g, v.b, v.a});
}
std::string Archive::KeyOf(const Asset* asset) { return asset ? asset->Key() : std::string(); }

}  // namespace engine

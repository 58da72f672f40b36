#pragma once
// What the rows of the list of places may ask.

namespace story {
class MissionsHandler;
}  // namespace story

namespace map {

struct RadarContext {
  story::MissionsHandler* Missions = nullptr;
};

}  // namespace map

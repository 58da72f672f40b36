#pragma once
// One row of the list of places: a group, and while it is chosen one of its places, with buttons to step through them.

#include <vector>

#include "engine/base/event.h"
#include "game/map/places/radar_context.h"
#include "game/map/targets/radar_place_data.h"
#include "game/map/targets/radar_target.h"

namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine

namespace map {

class RadarPlaceGroupView : public engine::Component {
 public:
  struct Bindings {
    engine::Ref<engine::Image> icon, badge;
    engine::Ref<engine::Label> title, selectedPlaceTitle, description, counter;
    engine::Ref<engine::Node> counterContainer, selectedPlaceContainer;
    engine::Ref<engine::Button> groupButton, nextButton, previousButton;
  } bindings;

  engine::Event<IRadarTarget*> FocusRequested;
  engine::Event<RadarPlaceGroupInteractionType, IRadarTarget*> Interacted;

  virtual void Bind(RadarContext context, const RadarPlaceGroupData& data,
                    std::vector<engine::Ref<IRadarTarget>> targets);
  void SetTargets(std::vector<engine::Ref<IRadarTarget>> targets);  // what was chosen stays so
  const RadarPlaceGroupData* Data() const { return _data; }
  int Priority() const { return _data ? _data->Priority : 0; }
  IRadarTarget* Current() const;
  IRadarTarget* SelectedTarget() const { return _selected ? Current() : nullptr; }
  bool Contains(const IRadarTarget* target) const;
  void Select(const IRadarTarget* target, bool notify);
  void Unselect() { SetSelected(false); }
  void OnEnabled() override { SetSelected(_selected); }  // the language may be another one

 protected:
  virtual void DisplayDescription(const IRadarTarget& target);
  RadarContext _context;

 private:
  void SetSelected(bool selected);
  void Step(int by, RadarPlaceGroupInteractionType interaction);

  const RadarPlaceGroupData* _data = nullptr;
  std::vector<engine::Ref<IRadarTarget>> _targets;
  int _index = 0;
  bool _selected = false;
};

// Also names the mission that the player is on.
class RadarMissionGroupView : public RadarPlaceGroupView {
 public:
  engine::Ref<engine::Label> currentMissionTitle;

 protected:
  void DisplayDescription(const IRadarTarget& target) override;
};

}  // namespace map

#pragma once
// The brands of the city and their jokes. What has eyes is alive: a picture of any atlas gets a face and legs.

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/data/enum.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"

namespace engine {
class AudioClip;
}

namespace services {

struct Actor {
  std::string picture;
  engine::Vec2 eyes{50, 50};  // on the picture's field of 100, y down
  float eye = 26, legs = 0, size = 1;
  engine::Color tint;
  void Fields(engine::Archive& a);
};

// What happens when the answer comes.
ENGINE_ENUM(Gag, Burp, Shiver, Crash, Flop, Snore, Crowd, Gulp, Upside, Giant, Splat, Dash, Stink);

struct Brand {
  std::string key, name, bits;  // these fly about at the end
  engine::Color dark, light;
  services::Gag gag = Gag::Burp;
  std::vector<Actor> actors;
  core::WordIDs question = core::kEmptyWord, answer = core::kEmptyWord;
  const engine::AudioClip* jingle = nullptr;
  void Fields(engine::Archive& a);
};

// What is shown as the prize of an advert that was asked for at such a placement.
struct Prize {
  std::string placement;  // how its name begins
  std::string picture;
  void Fields(engine::Archive& a);
};

class HouseBrands : public engine::Asset {
 public:
  std::vector<Brand> brands;
  std::vector<Prize> prizes;  // the first that fits
  float stripSeconds = 40;    // for each brand on the strip

  const std::string& PictureFor(const std::string& placement) const;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace services

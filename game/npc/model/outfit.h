#pragma once
// How a person looks: a record of choices with colours. The files in content/people/ hold one for each unit and each
// outfit of the shop.

#include "engine/content/asset.h"
#include "engine/data/enum.h"
#include "engine/math/vec.h"

namespace npc {

ENGINE_ENUM(Hair, None, Short, Long, Tail, Bun, Curls, Mohawk);
ENGINE_ENUM(Beard, None, Full, Moustache);
ENGINE_ENUM(Top, Shirt, LongSleeves, Vest, Jacket, Hoodie, Suit, Dress, Apron, Armour, Spacesuit, Bare);
ENGINE_ENUM(Bottom, Trousers, Shorts, Skirt, Leggings);
ENGINE_ENUM(Shoes, Sneakers, Boots, Sandals);
ENGINE_ENUM(Hat, None, Cap, Beanie, SunHat, PoliceCap, CookHat, Helmet, Crown);
ENGINE_ENUM(Glasses, None, Sun, Round, Visor, Stereo);
ENGINE_ENUM(Mask, None, Bandana, Medical, Beak, Snout);

class Outfit : public engine::Asset {
 public:
  engine::Color skin = engine::Color::Hex(0xE8B48C);
  Hair hair = Hair::Short;
  Beard beard = Beard::None;
  engine::Color hairColor = engine::Color::Hex(0x4A2E26);
  Top top = Top::Shirt;
  engine::Color topColor = engine::Color::Hex(0x2E86AB),
                trim = engine::Color::Hex(0xF7F3E8);  // trim: stripes, ties
  Bottom bottom = Bottom::Trousers;
  engine::Color bottomColor = engine::Color::Hex(0x39435A);
  Shoes shoes = Shoes::Sneakers;
  engine::Color shoeColor = engine::Color::Hex(0xF6F4EF);
  Hat hat = Hat::None;
  engine::Color hatColor = engine::Color::Hex(0xE4572E);
  Glasses glasses = Glasses::None;
  Mask mask = Mask::None;
  engine::Color maskColor = engine::Color::Hex(0xE4572E);
  float girth = 1;   // of the belly; 1: slim
  float height = 1;  // 1: 1.8 m

  void Fields(engine::Archive& a) override;
};

}  // namespace npc

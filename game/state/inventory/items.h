#pragma once
// The catalogue of everything that the player can hold. Each entry is one asset: compare items by identity.
// Saves know them by their id, which therefore stays for ever.

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/data/enum.h"
#include "engine/math/vec.h"
#include "game/core/assets/icon_source.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace state {

ENGINE_ENUM(ItemRarity, None, Simple, Rare, Legendary);
ENGINE_ENUM(ItemType, Equipment, Consumable, Ammunition, Basic, NonConsumable);
ENGINE_ENUM(EquipmentType, Weapon, Armor, Basic);
ENGINE_ENUM(ConsumableType, Money, Health, Gold, Advert, BattlePassLevel, Xp, Token, SkinCoin);
ENGINE_ENUM(NonConsumableType, Realty, Vehicle, Card, Mission, Loot, Feature, Pet, Zone);
ENGINE_ENUM(AmmunitionType, Sniper, Light, Heavy, Shotgun);
ENGINE_ENUM(PurchasableType, Weapon, Ammunition, Realty, Vehicle, Health, Skin, SoftCurrency, HardCurrency,
            Feature, BattlePassLevel, TokenCurrency, Zone, Pet);

class ItemObject : public engine::Asset {
 public:
  ItemRarity rarity = ItemRarity::None;
  int id = 0;
  core::WordIDs itemNameID = core::kEmptyWord;
  core::SpriteReference itemIcon;  // kept with the item; the game shows itemIconRef
  core::SpriteReference itemIconRef;
  ItemType type = ItemType::Basic;
  bool stackable = false;          // counted; otherwise held once
  bool isFirstPersonItem = false;  // can be held in the hands
  bool allowEmpty = false;         // its slot stays at 0
  bool allowBelowZero = false;     // and below
  core::WordIDs descriptionID = core::kEmptyWord;
  bool isConsumable = false;  // counts as consumable whatever its type

  // Lets another feature show its own picture for an item; null means the item's own.
  static std::function<const engine::Sprite*(const ItemObject&)> IconOverride;

  int GetId() const { return id; }
  std::string GetNameTranslation() const;
  std::string GetDescriptionTranslation() const;
  core::IconSource Icon() const;
  bool IsLegendary() const { return rarity == ItemRarity::Legendary; }
  bool IsConsumable() const {
    return isConsumable || type == ItemType::Consumable || type == ItemType::Ammunition;
  }

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

class EquipementObject : public ItemObject {
 public:
  ::state::EquipmentType equipmentType = ::state::EquipmentType::Basic;
  void Fields(engine::Archive& a) override;
};

class AmmunitionObject : public ItemObject {
 public:
  ::state::AmmunitionType ammunitionType = ::state::AmmunitionType::Light;
  void Fields(engine::Archive& a) override;
};

class WeaponObject : public EquipementObject {
 public:
  core::WeaponCategory weaponCategory = core::WeaponCategory::None;
  bool fireByEvent = false;  // the shot leaves at a moment of the animation, not at the press
  bool canAim = false;
  bool canReload = false;
  bool holdAds = false;  // aims only while the button is held
  bool automaticFire = false;
  float aimAssistStrength = 0;
  int weaponDamage = 0;  // hit points a shot
  int maxMagazineSize = 0;
  float timeBetweenShots = 0;     // seconds
  float reloadDuration = 0;       // seconds
  float AmmunitionSaveCylce = 5;  // seconds between two saves of the ammunition while shooting
  AmmunitionObject* ammunitionType = nullptr;
  core::TemplateReference trail;
  core::SoundReference fireSFX, reloadSFX, aimSFX, cancelAimSFX;
  float weaponForce = 0;
  core::EffectName hitEffectName = core::EffectName::None;
  core::EffectName secondaryHitEffectName = core::EffectName::None;
  float secondaryHitEffectChance = 0;  // 0 to 1

  core::EffectName GetHitEffect() const;  // drawn anew for each hit
  void Fields(engine::Archive& a) override;
};

class ConsumableObject : public ItemObject {
 public:
  ::state::ConsumableType consumableType = ::state::ConsumableType::Money;
  void Fields(engine::Archive& a) override;
};

class DefaultObject : public ItemObject {
 public:
  void Fields(engine::Archive& a) override;
};

class NonConsumableObject : public ItemObject {
 public:
  ::state::NonConsumableType nonConsumableType = ::state::NonConsumableType::Realty;
  void Fields(engine::Archive& a) override;
};

class VehicleObject : public NonConsumableObject {
 public:
  int speed = 0;                                       // km/h, as the shop shows it
  int health = 0;                                      // hit points, as the shop shows them
  engine::Color color = engine::Color::Hex(0xE4572E);  // of the player's own one, as in its picture
  void Fields(engine::Archive& a) override;
};

class MemeCardObject : public NonConsumableObject {
 public:
  core::SpriteReference cardSprite;
  void Fields(engine::Archive& a) override;
};

// Content that lists may leave out.
class IHiddenContent {
 public:
  virtual ~IHiddenContent() = default;
  virtual bool IsHiddenContent() const = 0;
};

class SkinObject : public NonConsumableObject, public IHiddenContent {
 public:
  engine::Asset* content = nullptr;  // the skin or the kit that it stands for
  bool hidden = false;
  bool IsHiddenContent() const override { return hidden; }
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

class PetObject : public NonConsumableObject {
 public:
  void Fields(engine::Archive& a) override;
};

class ZoneObject : public NonConsumableObject {
 public:
  void Fields(engine::Archive& a) override;
};

// One entry of the shop.
class PurchasableObject : public engine::Asset {
 public:
  ItemObject* item = nullptr;
  int price = 0;       // money
  int tokenPrice = 0;  // above 0: paid with tokens
  int count = 1;       // of the item, per purchase
  bool showCount = false;
  bool hasDiscount = false;  // can also be had the cheaper way
  int discountPrice = 0;
  ::state::PurchasableType purchasableType = ::state::PurchasableType::Weapon;
  bool showOnBuy = false;  // take it into the hands after buying
  bool dontAddToInventory = false;
  core::SpriteReference iconOverride;  // kept with the entry; the game shows iconOverrideRef
  core::SpriteReference iconOverrideRef;
  core::WordIDs titleOverride = core::kEmptyWord;

  ItemObject* Item() const { return item; }
  int Price() const { return price; }
  int TokenPrice() const { return tokenPrice; }
  int Count() const { return count; }
  bool HasDiscount() const { return hasDiscount; }
  int DiscountPrice() const { return discountPrice; }
  bool ShowCount() const { return showCount; }
  ::state::PurchasableType PurchasableType() const { return purchasableType; }
  bool DontAddToInventory() const { return dontAddToInventory; }
  bool PayWithTokens() const { return tokenPrice > 0; }
  bool ShowOnBuy() const { return showOnBuy && item && item->isFirstPersonItem; }
  core::WordIDs Title() const {
    return titleOverride == core::kEmptyWord && item ? item->itemNameID : titleOverride;
  }
  core::IconSource Icon() const;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

// What a mission hands out.
struct ItemCollection {
  ItemObject* item = nullptr;
  int amount = 0;
  void Fields(engine::Archive& a);
};

struct ItemAmount {
  ItemObject* item = nullptr;
  int amount = 0;
  void Fields(engine::Archive& a);
};

class InventorySettings : public engine::Asset {
 public:
  InventoryObject* inventory = nullptr;
  std::vector<ItemAmount> defaultItems;  // what a new player starts with
  std::vector<ItemObject*> allItems;     // all that a save may name
  ItemObject* moneyItem = nullptr;
  ItemObject* goldItem = nullptr;
  ItemObject* noAdsItem = nullptr;
  ItemObject* xpItem = nullptr;
  ItemObject* tokenItem = nullptr;
  ItemObject* CoinAmmoItem = nullptr;  // always as much as there is money
  ItemObject* CoinshooterItem = nullptr;

  ItemObject* GetById(int id) const;  // the first of allItems with it, or null
  int GetItemAmount(const ItemObject* item) const;
  int GetMoneyAmount() const { return GetItemAmount(moneyItem); }
  int GetGoldAmount() const { return GetItemAmount(goldItem); }
  int GetTokenAmount() const { return GetItemAmount(tokenItem); }
  bool HasNoAds() const;
  int CountOfNonConsumables(NonConsumableType type) const;  // with what is only lent

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

// The sounds that a body makes.
class CharacterSFX : public engine::Asset {
 public:
  std::vector<core::SoundReference> walkSFX, runSFX, jumpSFX, landSFX, slideSFX, deathSFX, damagedSFX;
  void Fields(engine::Archive& a) override;
};
class PlayerSFX : public CharacterSFX {};

}  // namespace state

#pragma once
// The names under which adverts are asked for and reported. Reports compare them over years: they stay.

#include <string>

#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace services {

class AdvertsPlacements {
 public:
  static constexpr const char* PlacementMemeHint = "meme_hint";
  static constexpr const char* PlacementSaveHomeIcon = "save_home_icon";
  static constexpr const char* PlacementPetEggSlot = "pet_egg_slot";
  static constexpr const char* PlacementSaveGarageIcon = "save_garage_icon";
  static constexpr const char* PlacementGiftClose = "gift_close";
  static constexpr const char* PlacementHealInteraction = "heal_interaction";
  static constexpr const char* PlacementChestClose = "chest_close";
  static constexpr const char* PlacementBpSkipQuest = "bp_skip_quest";
  static constexpr const char* PlacementMapClose = "map_close";
  static constexpr const char* PlacementRampageWeaponsScreenClose = "rampage_weapons_screen_close";
  static constexpr const char* PlacementMemeCardClose = "meme_card_close";
  static constexpr const char* PlacementChestMoneyX2 = "chest_money_x2";
  static constexpr const char* PlacementMemeScreenClose = "meme_screen_close";
  static constexpr const char* PlacementInterstitialConsumableX2 = "interstitial_consumable_x2";
  static constexpr const char* PlacementPrisonExit = "prison_exit";
  static constexpr const char* PlacementChestFunGuns = "chest_fun_guns";
  static constexpr const char* PlacementHospitalExit = "hospital_exit";
  static constexpr const char* PlacementQuestClaimTask = "quest_claim_task";
  static constexpr const char* PlacementRespawnPrison = "respawn_prison";
  static constexpr const char* PlacementQuestClaimChest = "quest_claim_chest";
  static constexpr const char* PlacementRespawnHospital = "respawn_hospital";
  static constexpr const char* PlacementQuestClose = "quest_close";
  static constexpr const char* PlacementShopClose = "shop_close";
  static constexpr const char* PlacementFillNitro = "fill_nitro";
  static constexpr const char* PlacementRentInventoryClose = "rent_inventory_close";
  static constexpr const char* PlacementArcade = "arcade_game_over";
  static constexpr const char* PlacementShopOfferClose = "shop_offer_close";
  static constexpr const char* PlacementSettingsClose = "settings_close";
  static constexpr const char* PlacementMainMenuOfferClose = "main_menu_offer_close";
  static constexpr const char* PlacementSkinSelectClose = "skin_select_close";
  static constexpr const char* PlacementCameraClose = "camera_close";
  static constexpr const char* PlacementInvasionClose = "invasion_close";
  static constexpr const char* PlacementPhoneClose = "phone_close";
  static constexpr const char* PlacementRentOfferClose = "rent_offer_close";

  // Templates, filled below or by their users.
  static constexpr const char* PlacementMenuHide = "menu_hide_{0}";
  static constexpr const char* PlacementVote = "vote_{0}_{1}";
  static constexpr const char* PlacementProlongationMini = "prol_{0}";
  static constexpr const char* PlacementCancelMiniOrder = "mini_{0}_order_cancel";
  static constexpr const char* PlacementProlongationOffer = "prol_offer_{0}";
  static constexpr const char* PlacementRent = "rent_{0}";
  static constexpr const char* PlacementRentAdOffer = "rent_ad_offer_{0}_{1}";
  static constexpr const char* PlacementRentInventory = "inv_rent_{0}";
  static constexpr const char* PlacementSpawn = "spawn_{0}";
  static constexpr const char* PlacementSpawnWidget = "spawn_widget_{0}";
  static constexpr const char* PlacementSpawnList = "spawn_list_{0}";
  static constexpr const char* PlacementAmmo = "reload_{0}_{1}";
  static constexpr const char* PlacementPurchase = "purch_{0}";
  static constexpr const char* PlacementUnlock = "unlock_{0}";
  static constexpr const char* PlacementQuestSkip = "skip_{0}_{1}";
  static constexpr const char* PlacementMiniGameMultiply = "mini_rewards_multiply_{0}";
  static constexpr const char* PlacementMiniGameScreenClosed = "mini_rewards_closed_{0}";
  static constexpr const char* PlacementMiniGameUnlocker = "mini_enter_{0}";

  static std::string QuestSkipPlacement(const std::string& item, int targetCount);
  static std::string RentPlacement(const std::string& item);
  static std::string RentAdOfferPlacement(const std::string& source, const std::string& item);
  static std::string RentInventoryPlacement(const std::string& item);
  static std::string SpawnWidgetPlacement(const std::string& item);
  static std::string SpawnListPlacement(const std::string& item);
  static std::string RentProlongationPlacement(const std::string& item, bool isSplash);
  static std::string CancelMiniOrder(const std::string& miniGame);
  static std::string AmmoReloadPlacement(const state::PurchasableObject& entry);
  static std::string PurchaseProductPlacement(const shop::ProductItemData& product);
  static std::string UnlockProductPlacement(const shop::ProductItemData& product);
  static std::string MenuPlacement(core::MenuType menu);
  static std::string Vote(const std::string& id, int clicks);
  static std::string MiniGameRewardMultiply(core::MiniGameType type);
  static std::string MiniGameRewardsScreenClosed(core::MiniGameType type);
  static std::string MiniGameRewardUnlocker(core::MiniGameType type);
};

}  // namespace services

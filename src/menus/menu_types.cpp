#include "menus/menu_types.h"

#include "engine/assets/asset_kinds.h"
#include "engine/scene/component_types.h"
#include "island/overlay/monster_level_bar.h"
#include "island/overlay/news_icons.h"
#include "island/overlay/notification_icon.h"
#include "island/overlay/object_progress_bar.h"
#include "island/overlay/status_icons.h"
#include "island/popups/collect_decoration_menu.h"
#include "island/popups/hatch_monster_menu_script.h"
#include "island/popups/item_quantity_selection_popup.h"
#include "island/popups/monster_transform_animation.h"
#include "island/popups/notification_no_space.h"
#include "island/popups/rift_open_notification_script.h"
#include "island/popups/speedup_confirmation_script.h"
#include "island/popups/teleporter_transition.h"
#include "menus/airship/skyboat_help_friend_popup.h"
#include "menus/airship/skyboat_menu_script.h"
#include "menus/airship/skyboat_order_entry.h"
#include "menus/airship/skyboat_reward_collect_menu.h"
#include "menus/connection/connection_issue_menu_script.h"
#include "menus/connection/connection_status_interpreter.h"
#include "menus/connection/dlc_error_menu_script.h"
#include "menus/connection/login_account_info_menu_script.h"
#include "menus/connection/version_labels.h"
#include "menus/context/button_attachments.h"
#include "menus/context/context_bar_button_script.h"
#include "menus/context/context_bar_script.h"
#include "menus/context/offer_attachments.h"
#include "menus/context/quick_teleport_attachment.h"
#include "menus/crafting/blade_entry_recipe.h"
#include "menus/crafting/category_widget_script.h"
#include "menus/crafting/constructor_queue_script.h"
#include "menus/crafting/craft_cancellation_confirmation_script.h"
#include "menus/crafting/menu_constructor_script.h"
#include "menus/crafting/queue_slot_script.h"
#include "menus/crafting/recipe_list_script.h"
#include "menus/crafting/recipe_requirement_frame_script.h"
#include "menus/crafting/recipe_widgets.h"
#include "menus/goals/goal_list_entry.h"
#include "menus/goals/goal_menu_script.h"
#include "menus/goals/level_up_menu_script.h"
#include "menus/goals/quest_detail_script.h"
#include "menus/hatching/blade_entry_crafting.h"
#include "menus/hatching/hatchery_menu_script.h"
#include "menus/hatching/insufficient_beds_menu_script.h"
#include "menus/hotel/hotel_capacity_widget.h"
#include "menus/hotel/hotel_entry_script.h"
#include "menus/hotel/hotel_menu_script.h"
#include "menus/hotel/hotel_storing_menu_script.h"
#include "menus/hud/collected_item.h"
#include "menus/hud/counter_label.h"
#include "menus/hud/hud_rift.h"
#include "menus/hud/hud_sale_sticker.h"
#include "menus/hud/hud_script.h"
#include "menus/hud/hud_widgets.h"
#include "menus/hud/info_frame.h"
#include "menus/hud/level_display.h"
#include "menus/hud/piggybank_status_script.h"
#include "menus/hud/quest_menu_manager.h"
#include "menus/hud/sliding_counters.h"
#include "menus/hud/tooltip_script.h"
#include "menus/hud/vault_status_script.h"
#include "menus/info/info_menu_script.h"
#include "menus/inventory/trash_item_popup.h"
#include "menus/inventory/vault_entry_script.h"
#include "menus/inventory/vault_menu_script.h"
#include "menus/mail/bulletin_entry_script.h"
#include "menus/mail/bulletin_menu_script.h"
#include "menus/mail/mail_contents_script.h"
#include "menus/mail/mail_entry_script.h"
#include "menus/mail/mailbox_attachment_entry.h"
#include "menus/mail/mailbox_menu_script.h"
#include "menus/market/market_buy_confirmation_script.h"
#include "menus/market/market_entry_user.h"
#include "menus/market/market_item_script.h"
#include "menus/market/market_link.h"
#include "menus/market/market_menu_script.h"
#include "menus/market/market_menu_user.h"
#include "menus/market/market_selection_menu.h"
#include "menus/market/market_tile.h"
#include "menus/market/modify_listing_manager.h"
#include "menus/market/newspaper_entry_native_ad.h"
#include "menus/market/newspaper_menu_script.h"
#include "menus/market/piggybank_menu_script.h"
#include "menus/market/sell_item_process_manager.h"
#include "menus/missions/cave_menu_script.h"
#include "menus/missions/deconstructor_menu_script.h"
#include "menus/missions/mission_details.h"
#include "menus/missions/whirlpool_menu_script.h"
#include "menus/missions/whirlpool_recipe_list.h"
#include "menus/missions/wishing_well_menu_script.h"
#include "menus/monsters/breeding_entry.h"
#include "menus/monsters/breeding_menu_script.h"
#include "menus/monsters/monster_order_menu_script.h"
#include "menus/monsters/retry_breed_confirmation_script.h"
#include "menus/options/adjust_fov_menu_script.h"
#include "menus/options/confirm_id_script.h"
#include "menus/options/credits_menu_script.h"
#include "menus/options/email_bind_script.h"
#include "menus/options/language_menu_script.h"
#include "menus/options/logging_out_menu_script.h"
#include "menus/options/notification_prefs_menu_script.h"
#include "menus/options/option_page_script.h"
#include "menus/options/options_menu_script.h"
#include "menus/options/rate_game_script.h"
#include "menus/options/support_letter_script.h"
#include "menus/options/support_menu_script.h"
#include "menus/purchases/iap_menu_script.h"
#include "menus/purchases/iap_purchase_entry.h"
#include "menus/purchases/special_iap_menu_script.h"
#include "menus/purchases/special_iap_widget.h"
#include "menus/rift/chromatic_probability_entry.h"
#include "menus/rift/chromatic_rift_menu_script.h"
#include "menus/rift/chromatic_rift_monster_entry.h"
#include "menus/social/add_friend_popup.h"
#include "menus/social/friend_detail_widget.h"
#include "menus/social/friend_entry.h"
#include "menus/social/friends_list.h"
#include "menus/social/friends_menu_script.h"
#include "menus/social/leaderboard_menu_script.h"
#include "menus/social/player_portrait.h"
#include "menus/social/portrait_entry.h"
#include "menus/social/portrait_select_menu.h"
#include "menus/social/submit_referral_menu_script.h"
#include "menus/social/top_islands_menu_script.h"
#include "menus/social/visit_banners.h"
#include "menus/starchart/free_throws_menu.h"
#include "menus/starchart/zodiac_board_buyout_confirmation.h"
#include "menus/starchart/zodiac_dice_roller.h"
#include "menus/starchart/zodiac_login_day_widget.h"
#include "menus/starchart/zodiac_mini_game.h"
#include "menus/starchart/zodiac_star_chart.h"
#include "menus/starchart/zodiac_star_chart_menu_script.h"
#include "menus/start/game_start_load_screen.h"
#include "menus/start/handle_timeout.h"
#include "menus/start/loading_screen.h"
#include "menus/store/blade_entry_game_entity.h"
#include "menus/store/blade_info_screen_script.h"
#include "menus/store/blade_menu_script.h"
#include "menus/store/hint_widget.h"
#include "menus/store/sale_tag.h"
#include "menus/store/shop_price.h"
#include "menus/structures/castle_menu_script.h"
#include "menus/structures/upgrade_menu_script.h"
#include "menus/travel/chromatic_button_entry_script.h"
#include "menus/travel/info_satellite_menu_script.h"
#include "menus/travel/map_menu_script.h"
#include "menus/travel/map_satellite_entry.h"
#include "menus/travel/satellite_help_menu_script.h"
#include "menus/travel/satellite_island_info.h"
#include "menus/travel/satellite_monster_list.h"
#include "menus/travel/satellite_monster_name_entry.h"
#include "menus/travel/teleport_island_entry.h"
#include "menus/travel/teleport_monster_entry.h"
#include "menus/travel/teleporter_menu_script.h"
#include "services/ads/film_screen.h"
#include "services/ads/news_page.h"
#include "ui/choosing/inventory_panel_script.h"
#include "ui/choosing/item_quantity_selector.h"
#include "ui/choosing/item_quantity_slider.h"
#include "ui/choosing/long_list.h"
#include "ui/choosing/paged_list.h"
#include "ui/core/android_input_router.h"
#include "ui/core/menu_script.h"
#include "ui/core/menu_structure_script.h"
#include "ui/core/menu_template_list.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/entity_info.h"
#include "ui/entries/order_requirement_entry.h"
#include "ui/entries/ui_entity_entry.h"
#include "ui/popups/already_logged_in_popup_script.h"
#include "ui/popups/buy_materials_confirmation_script.h"
#include "ui/popups/confirmation_script.h"
#include "ui/popups/guiding_notice.h"
#include "ui/popups/missing_costume_script.h"
#include "ui/popups/notification_island_unlock.h"
#include "ui/popups/notification_script.h"
#include "ui/popups/reward_item_popup_script.h"
#include "ui/popups/tapjoy_notification_script.h"

namespace quav {

void registerMenuTypes(ComponentTypes& types) {
  types.add<GameStartLoadScreen>();
  types.add<LoadingScreen>();
  types.add<LoadingScreenLoadbar>();
  types.add<LoadingScreenResizeRatioCorrect>();
  types.add<AchievementListEntry>();
  types.add<AddFriendPopup>();
  types.add<AdjustFOVMenuScript>();
  types.add<AlreadyLoggedInPopupScript>();
  types.add<AndroidInputRouter>();
  types.add<BladeEntryCrafting>();
  types.add<BladeEntryGameEntity>();
  types.add<BladeEntryRecipe>();
  types.add<BladeInfoScreenScript>();
  types.add<BladeMenuScript>();
  types.add<BoundItemQuantitySlider>();
  types.add<BreedingEntry>();
  types.add<BreedingMenuScript>();
  types.add<BulletinBoardNotificationIcon>();
  types.add<BulletinEntryScript>();
  types.add<BulletinMenuScript>();
  types.add<BuyMaterialsConfirmationScript>();
  types.add<CastleMenuScript>();
  types.add<CategoryEntryScript>();
  types.add<CategoryWidgetScript>();
  types.add<CaveMenuScript>();
  types.add<ChromaticButtonEntryScript>();
  types.add<ChromaticProbabilityEntry>();
  types.add<ChromaticRiftMenuScript>();
  types.add<ChromaticRiftMonsterEntry>();
  types.add<ClientVersionLabel>();
  types.add<CollectCoinAttachment>();
  types.add<CollectDecorationMenu>();
  types.add<CollectedItem>();
  types.add<ConfirmIDScript>();
  types.add<ConfirmationScript>();
  types.add<ConnectionIssueMenuScript>();
  types.add<ConnectionStatusInterpreter>();
  types.add<ConstructorQueueScript>();
  types.add<ContextBarButtonScript>();
  types.add<ContextBarScript>();
  types.add<CostumeAvailableAttachment>();
  types.add<CounterLabel>();
  types.add<CraftCancellationConfirmationScript>();
  types.add<CraftingNotificationIcon>();
  types.add<CreditsMenuScript>();
  types.add<CurrencySaleBanner>();
  types.add<DLCErrorMenuScript>();
  types.add<DeconstructorMenuScript>();
  types.add<DisplayEntityStaticInfo>();
  types.add<EmailBindScript>();
  types.add<EmailResendNotificationScript>();
  types.add<EntityStaticInfoWidget>();
  types.add<EntityStaticRepresentation>();
  types.add<EntityMoveAttachment>();
  types.add<EntityStoreAttachment>();
  types.add<FilmScreen>();
  types.add<FreeThrowsMenu>();
  types.add<FriendDetailWidget>();
  types.add<FriendEntry>();
  types.add<FriendsList>();
  types.add<FriendsMenuScript>();
  types.add<GameEntitySaleTag>();
  types.add<GeneEntryScript>();
  types.add<GoalMenuScript>();
  types.add<GooglePlayHUDButton>();
  types.add<GuidingNotice>();
  types.add<HUDSaleSticker>();
  types.add<HUDScript>();
  types.add<HudRift>();
  types.add<HandleTimeout>();
  types.add<HatchMonsterMenuScript>();
  types.add<HatcheryMenuScript>();
  types.add<HintWidget>();
  types.add<HotelCapacityWidget>();
  types.add<HotelEntryScript>();
  types.add<HotelMenuScript>();
  types.add<HotelStoringMenuScript>();
  types.add<IAPMenu>();
  types.add<IAPMenuScript>();
  types.add<IAPPurchaseEntry>();
  types.add<InfoFrameScript>();
  types.add<InfoMenuScript>();
  types.add<InfoObjectScript>();
  types.add<InfoSatelliteMenuScript>();
  types.add<InsufficientBedsMenuScript>();
  types.add<InventoryPanelScript>();
  types.add<ItemQuantitySelectionPopup>();
  types.add<ItemQuantitySelector>();
  types.add<ItemQuantitySlider>();
  types.add<LanguageMenuScript>();
  types.add<LeaderboardEntry>();
  types.add<LeaderboardMenuScript>();
  types.add<LevelDisplay>();
  types.add<LevelUpMenuScript>();
  types.add<LoadingIslandMenu>();
  types.add<LoggingOutMenuScript>();
  types.add<LoginAccountInfoMenuScript>();
  types.add<LongList>();
  types.add<MailBoxAttachmentEntry>();
  types.add<MailContentsScript>();
  types.add<MailEntryScript>();
  types.add<MailboxMenuScript>();
  types.add<MailboxNotificationIcon>();
  types.add<MapMenuScript>();
  types.add<MapSatelliteEntry>();
  types.add<MarketBuyConfirmationScript>();
  types.add<MarketEntryUser>();
  types.add<MarketItemScript>();
  types.add<MarketLink>();
  types.add<MarketMenuScript>();
  types.add<MarketMenuUser>();
  types.add<MarketNotificationIcon>();
  types.add<MarketSelectionMenu>();
  types.add<MarketTile>();
  types.add<MenuColliderPopper>();
  types.add<MenuConstructorScript>();
  types.add<MenuScript>();
  types.add<MenuStructureScript>();
  types.add<MissingCostumeScript>();
  types.add<MissionDetails>();
  types.add<MissionRewardEntry>();
  types.add<ModifyListingManager>();
  types.add<MonsterBonusIcon>();
  types.add<MonsterCard>();
  types.add<MonsterCoinCollectIcon>();
  types.add<MonsterLevelBar>();
  types.add<MonsterOrderMenuScript>();
  types.add<MonsterTransformAnimation>();
  types.add<NewItemsAttachment>();
  types.add<NewsPage>();
  types.add<NewspaperEntryNativeAd>();
  types.add<NewspaperMenuScript>();
  types.add<NotificationIcon>();
  types.add<NotificationIslandUnlock>();
  types.add<NotificationNoSpace>();
  types.add<NotificationPrefsMenuScript>();
  types.add<NotificationScript>();
  types.add<ObjectProgressBar>();
  types.add<OptionPageScript>();
  types.add<OptionsMenuScript>();
  types.add<OrderReadyNotificationIcon>();
  types.add<OrderRequirementEntry>();
  types.add<PageIconScript>();
  types.add<PagedList>();
  types.add<PiggybankMenuScript>();
  types.add<PiggybankStatusScript>();
  types.add<PiggybankSticker>();
  types.add<PlayerCurrencyScript>();
  types.add<PlayerLevelScript>();
  types.add<PlayerPortrait>();
  types.add<PortraitEntry>();
  types.add<PortraitSelectMenu>();
  types.add<QuestDetailScript>();
  types.add<QuestListEntryScript>();
  types.add<QuestMenuManager>();
  types.add<QueueSlotScript>();
  types.add<QuickTeleportAttachment>();
  types.add<RateGameScript>();
  types.add<RateIslandAttachment>();
  types.add<Recipe>();
  types.add<RecipeListScript>();
  types.add<RecipeRequirementFrameScript>();
  types.add<RecipeRequirementLabelScript>();
  types.add<RecipeRequirementScript>();
  types.add<RecipeTabScript>();
  types.add<RemovalPriceAttachment>();
  types.add<RetryBreedConfirmationScript>();
  types.add<RewardItemPopupScript>();
  types.add<RiftOpenNotificationScript>();
  types.add<SVNRevisionLabel>();
  types.add<SaleAttachment>();
  types.add<SatelliteHelpMenuScript>();
  types.add<SatelliteIslandInfo>();
  types.add<SatelliteMonsterList>();
  types.add<SatelliteMonsterNameEntry>();
  types.add<SellItemProcessManager>();
  types.add<SellPriceAttachment>();
  types.add<ShopPrice>();
  types.add<SkyboatHelpFriendPopup>();
  types.add<SkyboatMenuScript>();
  types.add<SkyboatOrderEntry>();
  types.add<SkyboatRewardCollectMenu>();
  types.add<SpecialIAPMenuScript>();
  types.add<SpecialIAPWidget>();
  types.add<SpeedupConfirmationScript>();
  types.add<SpeedupOptionsPopup>();
  types.add<SpinPriceAttachment>();
  types.add<SubmitReferralMenuScript>();
  types.add<SupportLetterScript>();
  types.add<SupportMenuScript>();
  types.add<TapjoyNotificationScript>();
  types.add<TeleportIslandEntry>();
  types.add<TeleportMonsterEntry>();
  types.add<TeleporterMenuScript>();
  types.add<TeleporterTransition>();
  types.add<ToggleFavoriteFriendAttachment>();
  types.add<AdviceAttachment>();
  types.add<ToggleMuteAttachment>();
  types.add<TooltipScript>();
  types.add<TopIslandEntry>();
  types.add<TopIslandsMenuScript>();
  types.add<TrashItemPopup>();
  types.add<UIEntityEntry>();
  types.add<UIFragmentEntry>();
  types.add<UIManager>();
  types.add<UIViewModeHelper>();
  types.add<UpgradeButtonAttachment>();
  types.add<UpgradeMenuScript>();
  types.add<VaultEntryScript>();
  types.add<VaultMenuScript>();
  types.add<VaultStatusScript>();
  types.add<ViewModeButton>();
  types.add<VisitingIslandMenuScript>();
  types.add<VolumeAttachment>();
  types.add<WhirlpoolMenuScript>();
  types.add<WhirlpoolRecipe>();
  types.add<WhirlpoolRecipeList>();
  types.add<WishingWellMenuScript>();
  types.add<ZodiacBoardBuyoutConfirmation>();
  types.add<ZodiacBuyAttachment>();
  types.add<ZodiacDiceRoller>();
  types.add<ZodiacDie>();
  types.add<ZodiacLoginDayWidget>();
  types.add<ZodiacMiniGame>();
  types.add<ZodiacSatelliteEntry>();
  types.add<ZodiacStarChart>();
  types.add<ZodiacStarChartConnectorTraversed>();
  types.add<ZodiacStarChartMenuScript>();
  types.add<ZodiacStarChartNode>();
  types.add<ZodiacStarChartPath>();
}

void registerMenuKinds(AssetKinds& kinds) { kinds.addDescribed<MenuTemplateList>("menu_list"); }

}  // namespace quav

#include "Vq/Pref/PrefTable.h"

#include <numeric>

#include "Base/Rtl/Find.h"
#include "Vq/Const/Keys/Assets.h"

namespace {

struct LocalFlag {
    EPrefFlag flag;
    const char16_t* name;
    bool initial = false;
};
constexpr LocalFlag LOCAL_FLAGS[] = {
    {PREF_FLAG_LANGUAGE_AUDIO_MATCH_TEXT, u"LanguageAudioMatchText", true},
    {PREF_FLAG_AUTO_HIDE_UI, u"AutoHideUi"},
    {PREF_FLAG_POST_PROCESS, u"PostProcess", true},
    {PREF_FLAG_EMAIL_ADDRESS, u"EmailAddress"},
    {PREF_FLAG_WINDOWED, u"Windowed", true},
    {PREF_FLAG_SOUND_EAX, u"SoundEax", true},
    {PREF_FLAG_SOUND_GLOBAL_FOCUS, u"SoundGlobalFocus"},
    {PREF_FLAG_SOUND_HARDWARE_3D, u"SoundHardware3d"},
    {PREF_FLAG_VERTICAL_SYNC, u"VerticalSync", true},
    {PREF_FLAG_SEALED_C0, u"SealedC0", true},
    {EPrefFlag(PREF_FLAG_SEALED_C0 + 1), u"SealedC1", true},
    {EPrefFlag(PREF_FLAG_SEALED_C0 + 2), u"SealedC2", true},
    {EPrefFlag(PREF_FLAG_SEALED_C0 + 3), u"SealedC3", true},
    {PREF_FLAG_SEALED_C4, u"SealedC4", true},
    {PREF_FLAG_SOUND_OPTIMIZE_STEREO, u"SoundOptimizeStereo"},
    {PREF_FLAG_PLAYER_RESOLUTION, u"PlayerResolution"},
    {PREF_FLAG_BORDERLESS_DUE, u"Borderless"},
    {PREF_FLAG_NO_LOD, u"NoLod"},
    {PREF_FLAG_ENABLE_GAMEPAD, u"EnableGamepad"},
    {PREF_FLAG_DPI_SCALING, u"DpiScaling", true},
    {PREF_FLAG_SAVE_PASSWORD, u"SavePassword"},
    {PREF_FLAG_SUPPRESS_UNLINKED_ACCOUNT, u"SuppressUnlinkedAccount"},
    {PREF_FLAG_HD_UI, u"HdUi", true},
    {PREF_FLAG_POST_PROC_BLOOM_HD, u"PostProcBloomHD", true},
    {PREF_FLAG_POST_PROC_FXAA, u"PostProcFXAA", true},
    {PREF_FLAG_POST_PROC_SSAO, u"PostProcSSAO", true},
    {PREF_FLAG_GAMEPAD_DYNAMIC_TARGETING, u"GamepadAdvancedTargetingDynamicMode"},
    {PREF_FLAG_DIALOG_PINNING, u"DialogPinning"},
    {PREF_FLAG_PLATFORM_AUTO_LOGIN, u"PlatformAutoLogin"},
    {PREF_FLAG_START_MENU_DRAGGING, u"StartMenuDragging"},
    {PREF_FLAG_SOUND_SOFTWARE_3D, u"SoundSoftware3d", true},
    {PREF_FLAG_HIDE_ACCOUNT_NAME, u"HideAccountName"},
};

// Flags on the server that are set for a new account.
constexpr EPrefFlag INITIALLY_SET[] = {
    PREF_FLAG_DECK_ATTRIBUTES,
    PREF_FLAG_WEAPON_SET_1,
    PREF_FLAG_KOREAN_RATINGS,
    PREF_FLAG_MOUSE_ACTION,
    PREF_FLAG_MOUSE_WALK,
    PREF_FLAG_OBSERVE_AUTO_CAMERA,
    PREF_FLAG_OBSERVE_PARTY,
    PREF_FLAG_OFFER_CONCISE_TEXT,
    PREF_FLAG_HINT_CHAT,
    PREF_FLAG_HINT_INVENTORY,
    PREF_FLAG_AUTO_TARGET_COMBAT,
    PREF_FLAG_TARGET_HIGHLIGHT,
    PREF_FLAG_MERCHANT_BAG_0,
    EPrefFlag(PREF_FLAG_MERCHANT_BAG_0 + 1),
    EPrefFlag(PREF_FLAG_MERCHANT_BAG_0 + 2),
    PREF_FLAG_MERCHANT_BAG_3,
    PREF_FLAG_MERCHANT_BAG_4,
    PREF_FLAG_CONFIRM_WEB,
    PREF_FLAG_CONFIRM_WIKI,
};

constexpr std::array<PrefFlagInfo, PREF_FLAGS> MakeFlagInfo() {
    std::array<PrefFlagInfo, PREF_FLAGS> info{};
    for (const LocalFlag& local : LOCAL_FLAGS)
        info[local.flag] = {local.name, PREF_LOCATION_LOCAL, local.initial};
    for (const EPrefFlag flag : INITIALLY_SET) info[flag].initial = true;
    info[PREF_FLAG_HINT_ATTRIBUTES].location = PREF_LOCATION_CHAR;
    return info;
}

constexpr PrefMapping PARTY_SORT_MAPPING[] = {{1, 0}, {0, 1}};
constexpr PrefMapping RARITY_MAPPING[] = {{2, 2}, {0, 0}, {1, 1}};
constexpr PrefMapping SORT_METHOD_MAPPING[] = {{0, 0}, {1, 1}, {2, 2}, {3, 7},
                                               {4, 3}, {5, 4}, {6, 5}, {7, 6}};
constexpr PrefMapping VIEW_MODE_MAPPING[] = {{2, 2}, {0, 0}, {1, 1}};
constexpr PrefMapping LOGIN_METHOD_MAPPING[] = {{0, 0}, {1, 1}, {2, 2}};
constexpr PrefMapping SCENE_MAPPING[] = {{0, 0}, {1, 1}, {2, 2}, {3, 3}};

constexpr uint32_t ANY = UINT32_MAX;
constexpr uint32_t NONE = UINT32_MAX;  // the account or the map decides

// Keys that give nothing, not even themselves, unless the commands' table names them.
constexpr struct {
    uint32_t first, end;
} IDLE_KEYS[] = {
    {KEY_F13, KEY_0},
    {KEY_SCROLL_LOCK, KEY_A},
    {KEY_MOUSE_0, KEY_MOUSE_0 + 3},
    {KEY_EXTRA, KEYS},
};

constexpr PrefKeys MakeDefaultKeys() {
    PrefKeys keys;
    std::iota(keys.begin(), keys.end(), 0);
    for (const auto [first, end] : IDLE_KEYS) std::fill(&keys[first], keys.data() + end, KEY_NONE);
    for (const auto [key, command] : CONST_DEFAULT_KEYS) keys[key] = command;
    return keys;
}

}  // namespace

constexpr std::array<PrefFlagInfo, PREF_FLAGS> PREF_FLAG_INFO = MakeFlagInfo();

constexpr std::array<PrefValueInfo, PREF_VALUES> PREF_VALUE_INFO = {{
    {u"AutoTournPartySort", 1, 0, 1, PARTY_SORT_MAPPING},
    {u"ChatState", 0, 0, 2},
    {u"ChatTab", 0, 0, 5},
    {u"DistrictLanguage", NONE, 0, ANY},
    {u"DistrictTerritory", NONE, 0, ANY},
    {u"HomeDistrictLanguage", NONE, 0, ANY},
    {u"HomeDistrictTerritory", NONE, 0, ANY},
    {u"FloaterScale", 50, 0, 100},
    {u"FullscreenGamma", 0x10000, 0x8000, 0x38000},
    {u"InventoryBag", 0, 0, 22},
    {u"Language", 0, 0, 17},
    {u"LanguageAudio", 0, 0, 10},
    {u"LastVideoCard", 0, 0, ANY},
    {u"Refresh", 0, 0, 1000},
    {u"ScreenSizeX", 0, 0, 16384},
    {u"ScreenSizeY", 0, 0, 16384},
    {u"SkillListFilterRarity", 2, 0, 2, RARITY_MAPPING},
    {u"SkillListSortMethod", 0, 0, 7, SORT_METHOD_MAPPING},
    {u"SkillListViewMode", 2, 0, 2, VIEW_MODE_MAPPING},
    {u"SoundQuality", 2, 0, 4},
    {u"StoragePage", 0, 0, 14},
    {u"Territory", NONE, 0, ANY},
    {u"TextureLod", 0, 0, 2},
    {u"TexFilterMode", 0, 0, 1},
    {u"VolBackground", 80, 0, 100},
    {u"VolDialog", 80, 0, 100},
    {u"VolEffect", 80, 0, 100},
    {u"VolMusic", 80, 0, 100},
    {u"VolUi", 80, 0, 100},
    {u"VoteReason", 0, 0, 5},
    {u"WindowPosX", 0, 0, ANY},
    {u"WindowPosY", 0, 0, ANY},
    {u"WindowSizeX", 1280, 0, 16384},
    {u"WindowSizeY", 720, 0, 16384},
    {u"SealedSeed", 0, 0, ANY},
    {u"SealedCount", 20, 0, ANY},
    {u"CameraFov", 75, 50, 100},
    {u"CameraRotationSpeed", 100, 25, 175},
    {u"ScreenBorderless", 0, 0, 2},
    {u"VolMaster", 100, 0, 100},
    {u"ClockMode", 0, 0, 2},
    {u"MobileUiScale", NONE, 0, ANY},
    {u"GamepadCursorSpeed", 0, 0, 10001},
    {u"LastLoginMethod", 0, 0, 2, LOGIN_METHOD_MAPPING},
    {u"PregameScene", 3, 0, 3, SCENE_MAPPING},
}};

constexpr std::array<PrefEnumInfo, PREF_ENUMS> PREF_ENUM_INFO = {{
    {u"CharSortOrder", 0, 0, 2},
    {u"MultiSample", 0, 0, 4},
    {u"Reflections", 2, 0, 3},
    {u"ShaderQuality", 3, 1, 3},
    {u"ShadowQuality", 3, 0, 4},
    {u"TerrainQuality", 3, 0, 4},
    {u"UiScale", -1, -1, 4},
    {u"FpsLimit", 3, 0, 3},
}};

constexpr std::array<const char16_t*, PREF_STRINGS> PREF_STRING_NAMES = {u"Email", u"SlotOrder",
                                                                         u"SecurityCharacterName"};

// Fails if an id has no row.
static_assert(PREF_VALUE_INFO.back().name && PREF_ENUM_INFO.back().name && PREF_STRING_NAMES.back());

constexpr PrefKeys PREF_DEFAULT_KEYS = MakeDefaultKeys();

bool PrefCanKeyGive(uint32_t code) {
    return code < CONST_KEY_FIRST || FindBy(CONST_COMMANDS, &ConstCommand::code, code);
}

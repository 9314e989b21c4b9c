#include "Vq/Mission/Cli/Feature.h"

#include "Vq/Mission/Cli/MissionCli.h"

bool FeatureEnabled(EFeature feature) {
    // Servers address features by these names.
    static constexpr struct {
        std::string_view name;
        bool isOnByDefault;
    } ROWS[FEATURES] = {
        {"CameraFollowsPlayer", false},
        {"Gamepad", true},
        {"Gamepad Auto-Target Switching", false},
        {"MobileHUD", false},
        {"OnScreenKeyboard", true},
        {"LargestFonts", true},
        {"PlatformNativeLogin", true},
        {"HdUi", true},
        {"AdvancedPostProcessing", true},
    };
    ASSERT(feature < FEATURES);
    return MissionCliGetConfigFlag(ROWS[feature].name, ROWS[feature].isOnByDefault);
}

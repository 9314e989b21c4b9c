// Features of the client that a game server can switch on or off, by a configuration value of the feature's
// name.
//
//     if (FeatureEnabled(FEATURE_GAMEPAD)) AddGamepadPage();
#pragma once

enum EFeature {
    FEATURE_CAMERA_FOLLOWS_PLAYER,
    FEATURE_GAMEPAD,
    FEATURE_GAMEPAD_AUTO_TARGET_SWITCHING,
    FEATURE_MOBILE_HUD,
    FEATURE_ON_SCREEN_KEYBOARD,
    FEATURE_LARGEST_FONTS,
    FEATURE_PLATFORM_NATIVE_LOGIN,
    FEATURE_HD_UI,
    FEATURE_ADVANCED_POST_PROCESSING,
    FEATURES,
};

bool FeatureEnabled(EFeature feature);

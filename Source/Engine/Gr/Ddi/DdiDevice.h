// What a device and its driver agree on: display modes, metrics, capabilities and the settings that the
// driver has yet to apply.
#pragma once

#include <cstdint>

enum EGrInterface : uint8_t {
    GR_INTERFACE_ANY,  // whichever suits this machine
    GR_INTERFACE_DX9,
    GR_INTERFACE_GLES3,
    GR_INTERFACE_NULL,  // refuses everything
    GR_INTERFACES,
};

enum EGrMode : uint8_t {
    GR_MODE_FULLSCREEN,
    GR_MODE_HIDDEN,  // the render window isn't shown
    GR_MODE_WINDOWED,
    GR_MODES,  // their count, and "none yet"
};

// Each mode has a value of its own for every metric.
enum EGrMetric : uint8_t {
    GR_METRIC_COLOR_BITS,  // in full screen; the driver writes back 16 or 32
    GR_METRIC_1,
    GR_METRIC_DIALOG_BOX,  // full screen lets other windows show over it, which rules out multisampling
    GR_METRIC_FRAME_CAP,   // frames per second; 0: none
    GR_METRIC_GAMMA,       // 16.16 fixed point; 0 stands for 1.0
    GR_METRIC_ANTIALIAS,   // 0 none, 1 to 4: 2, 3, 4 and 8 samples
    GR_METRIC_WINDOW_X,
    GR_METRIC_WINDOW_Y,
    GR_METRIC_REFRESH_RATE,  // in full screen, hertz
    GR_METRIC_DETAIL,        // of shaders, 0 to 3
    GR_METRIC_WIDTH,         // of the back buffer; the driver writes back what it got
    GR_METRIC_HEIGHT,
    GR_METRIC_TEXTURE_FILTER,  // 1: the best one for every texture
    GR_METRIC_TEXTURE_DETAIL,  // how many of the largest levels to leave out
    GR_METRIC_MIP_FILTER,      // blend between levels
    GR_METRIC_VSYNC,
    GR_METRIC_WINDOW_STYLE,  // EGrWindowStyle
    // From here on the drivers answer, for every mode, and callers only read.
    GR_METRIC_ADAPTER_DEVICE,
    GR_METRIC_ADAPTER_VENDOR,
    GR_METRIC_CAPS,  // EGrCaps
    GR_METRIC_ADAPTER_FAMILY_A,
    GR_METRIC_ADAPTER_FAMILY_B,
    GR_METRIC_DESKTOP_REFRESH_RATE,
    GR_METRIC_TEXTURE_MAX_CX,
    GR_METRIC_TEXTURE_MAX_CY,
    GR_METRIC_VIDEO_MEMORY,  // bytes
    GR_METRICS,
};

enum EGrWindowStyle : uint8_t {
    GR_WINDOW_FRAMED,
    GR_WINDOW_WORK_AREA,  // without a frame, over what panels leave of the monitor
    GR_WINDOW_MONITOR,    // without a frame, over all of the monitor
};

enum EGrCaps : uint32_t {
    GR_CAPS_CUBE_MIPS = 0x1,
    GR_CAPS_ANISOTROPY_4 = 0x2,
    GR_CAPS_ANISOTROPY_8 = 0x4,
    GR_CAPS_ANISOTROPY_16 = 0x8,
    GR_CAPS_MIP_FILTER = 0x10,
    GR_CAPS_GAMMA = 0x20,
    GR_CAPS_CURSOR = 0x40,  // and everything else that needs a real graphics card
    GR_CAPS_HARDWARE = 0x80,
    GR_CAPS_HARDWARE_TRANSFORM = 0x100,
    GR_CAPS_PROGRAMS = 0x200,  // the built-in pixel programs can be used
    GR_CAPS_SAMPLES_2 = 0x400,
    GR_CAPS_SAMPLES_3 = 0x800,
    GR_CAPS_SAMPLES_4 = 0x1000,
    GR_CAPS_SAMPLES_8 = 0x2000,
    GR_CAPS_ANY_TEXTURE_SIZE = 0x4000,
    GR_CAPS_PIXEL_SHADER_1_1 = 0x8000,
    GR_CAPS_PIXEL_SHADER_1_4 = 0x10000,
    GR_CAPS_PIXEL_SHADER_2_0 = 0x20000,
    GR_CAPS_PIXEL_SHADER_3_0 = 0x40000,
    GR_CAPS_REFERENCE = 0x80000,  // a test device: the adapter is unfit for its interface
    GR_CAPS_RENDER_TARGETS = 0x100000,
    GR_CAPS_RENDER_TARGET_ALPHA = 0x200000,
    GR_CAPS_DEPTH_TEXTURES = 0x400000,
    GR_CAPS_STENCIL = 0x800000,
    GR_CAPS_VERTEX_SHADERS_USABLE = 0x1000000,
    GR_CAPS_VERTEX_SHADER_1_1 = 0x2000000,
};

// What DdiCmdApplySettings asks the driver to bring up to date.
enum EDdiSettings : uint32_t {
    DDI_SETTING_COLOR_BITS = 0x1,
    DDI_SETTING_CLIP_PLANES = 0x2,
    DDI_SETTING_METRIC_1 = 0x4,
    DDI_SETTING_DIALOG_BOX = 0x8,
    DDI_SETTING_FRAME_CAP = 0x10,
    DDI_SETTING_GAMMA = 0x20,
    DDI_SETTING_HAZE = 0x40,
    DDI_SETTING_ALL_STATES = 0x80,
    DDI_SETTING_ANTIALIAS = 0x100,
    DDI_SETTING_WINDOW_POSITION = 0x400,
    DDI_SETTING_REFRESH_RATE = 0x800,
    DDI_SETTING_SHADER_DETAIL = 0x1000,
    DDI_SETTING_SIZE = 0x2000,
    DDI_SETTING_TEXTURE_FILTER = 0x4000,
    DDI_SETTING_TEXTURE_DETAIL = 0x8000,
    DDI_SETTING_TITLE = 0x10000,
    DDI_SETTING_MIP_FILTER = 0x20000,
    DDI_SETTING_VIEWPORT = 0x40000,
    DDI_SETTING_WINDOW_STYLE = 0x80000,
    // A new device and a change of mode ask for everything but a new window style.
    DDI_SETTINGS_NEW_MODE = 0xFFF7FFFF,
};

constexpr uint32_t GR_LIGHT_SLOTS = 32;  // lights that a driver holds at once
constexpr uint32_t GR_LAYERS = 32;       // render layers of models

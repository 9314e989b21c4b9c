#include "Engine/Gr/Shader/ShaderCode.h"

#include <algorithm>
#include <array>

static constexpr std::array<std::string_view, SHADER_CONSTANTS> NAMES = {
    "grProjection",       "grView",
    "grViewProj",         "grWorld",
    "grWorldView",        "grWorldViewProj",
    "grLightAmbient",     "grLightDirDiffuse0",
    "grLightDirDiffuse1", "grLightDirDiffuse2",
    "grLightDirDiffuse3", "grLightDirDiffuse4",
    "grLightDirDiffuse5", "grLightDirDiffuse6",
    "grLightDirDiffuse7", "grLightDirDir0",
    "grLightDirDir1",     "grLightDirDir2",
    "grLightDirDir3",     "grLightDirDir4",
    "grLightDirDir5",     "grLightDirDir6",
    "grLightDirDir7",     "grLightPtDiffuse0",
    "grLightPtDiffuse1",  "grLightPtDiffuse2",
    "grLightPtDiffuse3",  "grLightPtDiffuse4",
    "grLightPtDiffuse5",  "grLightPtDiffuse6",
    "grLightPtDiffuse7",  "grLightPtPos0",
    "grLightPtPos1",      "grLightPtPos2",
    "grLightPtPos3",      "grLightPtPos4",
    "grLightPtPos5",      "grLightPtPos6",
    "grLightPtPos7",      "grTexTrans0",
    "grTexTrans1",        "grTexTrans2",
    "grTexTrans3",        "grTexTrans4",
    "grTexTrans5",        "grTexTrans6",
    "grTexTrans7",        "grCameraPosition",
    "grModelColor",       "grTime",
    "grHazeColor",        "grHazeHeight",
    "grHazeParams",       "grBones",
};

std::optional<uint32_t> ShaderFindConstant(std::string_view name) {
    const auto found = std::ranges::find(NAMES, name);
    if (found == NAMES.end()) return {};
    return static_cast<uint32_t>(found - NAMES.begin());
}

#include "Vq/Ui/Game/Map/GmMapTag.h"

#include "Base/Rtl/Random.h"
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Frame/Input/FrameCursor.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"
#include "Vq/Ui/Game/Map/Assets.h"
#include "Vq/Ui/Game/Map/GmMapLocation.h"
#include "Vq/Ui/Game/Map/GmMapTagImages.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Msg/UiMsgChar.h"
#include "Vq/Ui/Msg/UiMsgGuild.h"
#include "Vq/Ui/Msg/UiMsgParty.h"

namespace {

constexpr float DIM = 0.2f, BRIGHT = 0.5f, SECONDS_TO_BRIGHTEN = 0.2f, SECONDS_TO_DIM = 1.1f;

GmMapTagState GetState(uint32_t mission, bool isSmall, bool isHovered) {
    const MissionClientData& data = ConstMissionGetClientData(mission);
    const bool inHardMode = PartyCliIsHardMode();
    const auto has = [&](ECharMissionSet normal, ECharMissionSet hard) {
        return CharCliGetMissions(inHardMode ? hard : normal).Test(mission);
    };
    return {.mission = mission,
            .world = data.world,
            .flags = data.flags,
            .icon = GmApiGetMissionMapIcon(mission),
            .isSmall = isSmall,
            .isHovered = isHovered,
            .inHardMode = inHardMode,
            .hasFirstGoal = has(CHAR_MISSIONS_FIRST_GOAL, CHAR_MISSIONS_HARD_FIRST_GOAL),
            .hasSecondGoal = has(CHAR_MISSIONS_SECOND_GOAL, CHAR_MISSIONS_HARD_SECOND_GOAL),
            .isCleared = CharCliGetMissionsCleared().Test(mission),
            .medal = CharCliGetMissionMedal(mission, inHardMode),
            .faction = GmMapGetMissionFaction(mission)};
}

// What it measures, and where its middle is.
GmMapTagArt GetShape(const GmMapTagImage& image) {
    if (image.kind == MAP_TAG_EMBLEM) return {{}, {24, 24}, {}, {12, 12}};
    if (image.kind == MAP_TAG_UNKNOWN) return {{}, {64, 64}, {}, {32, 32}};
    return *image.art;
}

HGrMaterial MakeMaterial(const HGrTexture& texture, EGrTexOp op = GR_TEXOP_BLEND,
                         uint32_t flags = GR_TEXFLAG_CLAMP) {
    return GrMaterialCreate({{texture, op, GR_TEXFLAG_FADED | flags}}, GR_MATERIAL_INTERFACE);
}

class CTag final : public CFrameClass {
    enum { BRIGHTEN, DIM_AGAIN };  // timers

public:
    void OnFrameCreate(uint32_t mission) {
        m_mission = mission;
        if (GmMapGetTravelMask(mission) & MAP_TRAVEL_MASK_TRAVEL)
            FrameSetCursorArt(m_frame, PICTURE_CURSOR_TRAVEL, {0, 0});
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
        FrameRegisterMsg(m_frame, UI_MSG_FRONTIERS_CHANGED, UI_MSG_PARTY_MODE, UI_MSG_CHAR_UNLOCKS,
                         UI_MSG_CHAR_CHALLENGE_REMOVE);
        Update();
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        for (uint32_t i = 0; i < m_images.Count(); ++i) {
            const GmMapTagArt shape = GetShape(m_images[i]);
            FrameSetPosSize(Child(i), layout.size * 0.5f - shape.middle, shape.size);
        }
    }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = GetSize(); }

    void OnFrameMouseFocus(bool) override { Update(); }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT)
            FrameNotify(m_frame, mouse.flags & FRAME_MOUSE_DOUBLE_CLICK ? MAP_LOCATION_NOTIFY_DOUBLE_CLICK
                                                                        : MAP_LOCATION_NOTIFY_CLICK);
    }

    // What there is still to do shines up quickly and dies away slowly.
    void OnFrameTimer(const FrameMsgTimer& timer) override {
        const bool brightens = timer.code == BRIGHTEN;
        const float seconds = brightens ? SECONDS_TO_BRIGHTEN : SECONDS_TO_DIM;
        for (uint32_t i = 0; i < m_images.Count(); ++i)
            if (m_images[i].pulses)
                FrameFadeOpacity(Child(i), brightens ? DIM : BRIGHT, brightens ? BRIGHT : DIM, seconds);
        FrameSetTimer(m_frame, brightens ? DIM_AGAIN : BRIGHTEN, seconds);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(MAP_LOCATION_MSG_GET_MISSION, [&](uint32_t& mission) { mission = m_mission; });
        msg.On(MAP_LOCATION_MSG_SET_SMALL, [&](bool isSmall) {
            m_isSmall = isSmall;
            Update();
        });
        msg.On(UI_MSG_FRONTIERS_CHANGED, [&] {
            // The images stay the same where only the holder is another.
            SetImages({});
            Update();
        });
        msg.On(UI_MSG_PARTY_MODE, [&] { Update(); });
        msg.On(UI_MSG_CHAR_UNLOCKS, [&] { Update(); });
        msg.On(UI_MSG_CHAR_CHALLENGE_REMOVE, [&] { Update(); });
    }

private:
    void Update() {
        const GmMapTagState state = GetState(m_mission, m_isSmall, FrameHasMouseFocus(m_frame));
        // On the overview a click goes to the map, which comes nearer.
        constexpr uint32_t ALWAYS_OPEN = MISSION_FLAG_TRAVEL_TO_SUCCESSOR | MISSION_FLAG_BY_PORT;
        const bool isOpen = state.icon != MISSION_TYPE_COUNTRY && (!m_isSmall || state.flags & ALWAYS_OPEN);
        FrameSetMouseFlags(m_frame, isOpen ? FRAME_MOUSE_FLAGS_DEFAULT : 0,
                           isOpen ? 0 : FRAME_MOUSE_FLAGS_ALL);
        SetImages(GmMapGetTagImages(state));
    }

    void SetImages(TArray<GmMapTagImage> images) {
        const bool wasPulsing = Pulses();
        const Coord2f oldSize = GetSize();
        const size_t oldCount = m_images.Count();
        std::swap(m_images, images);
        for (uint32_t i = 0; i < m_images.Count(); ++i) {
            if (i < oldCount && m_images[i] == images[i]) continue;
            if (i >= oldCount) FrameSetLayer(FrameIgnoreMouse(Create(i, CtlImgProc())), int32_t(i));
            ShowImage(i);
        }
        for (size_t i = m_images.Count(); i < oldCount; ++i) FrameDestroy(Child(uint32_t(i)));
        if (Pulses() != wasPulsing) StartPulse();
        if (GetSize() != oldSize) FrameInvalidateSize(m_frame);
        FrameInvalidateLayout(m_frame);
    }

    Coord2f GetSize() const {
        Coord2f size = {};
        for (const GmMapTagImage& image : m_images) {
            const GmMapTagArt shape = GetShape(image);
            size = {std::max(size.x, shape.size.x - shape.empty.left - shape.empty.right),
                    std::max(size.y, shape.size.y - shape.empty.bottom - shape.empty.top)};
        }
        return size;
    }

    bool Pulses() const { return std::ranges::any_of(m_images, &GmMapTagImage::pulses); }
    void StartPulse() {
        FrameKillTimer(m_frame, BRIGHTEN);
        FrameKillTimer(m_frame, DIM_AGAIN);
        // A coast full of tags isn't to blink in step.
        if (Pulses())
            FrameSetTimer(m_frame, BRIGHTEN, RandomGetFloat() * (SECONDS_TO_BRIGHTEN + SECONDS_TO_DIM));
    }

    void ShowImage(uint32_t index) const {
        const GmMapTagImage& image = m_images[index];
        const FrameId frame = Child(index);
        FrameSetOpacity(frame, image.pulses ? DIM : 1);
        switch (image.kind) {
            case MAP_TAG_ART: {
                const HGrTexture texture =
                    GrTextureCreateFromFile(image.art->picture, GR_TEXTURE_FULL_DETAIL);
                return ShowCell(
                    frame, image,
                    MakeMaterial(texture, image.art->isGlow ? GR_TEXOP_ADD_ALPHA : GR_TEXOP_BLEND));
            }
            case MAP_TAG_HOLDER: {
                const HGrTexture texture =
                    GrTextureCreateFromFile(image.art->picture, GR_TEXTURE_ENABLE_MODIFICATION);
                GrTextureAdjust(texture, ConstColorGetAgentColorRecord(
                                             GmMapFactionColorIndex(GmMapGetMissionFaction(m_mission))));
                return ShowCell(frame, image, MakeMaterial(texture));
            }
            case MAP_TAG_EMBLEM: return ShowEmblem(frame, image.cell ? 0.9f : 0.7f);
            case MAP_TAG_UNKNOWN:
                return CtlImgSetTexture(frame, {GrBuildColorMaterial(image.cell ? 0xFFFF00FF : 0xFFB000B0,
                                                                     GR_MATERIAL_INTERFACE)});
        }
    }
    static void ShowCell(FrameId frame, const GmMapTagImage& image, const HGrMaterial& material) {
        const Coord2u cells = image.art->picture.cells;
        const Coord2f size = {1 / float(cells.x), 1 / float(cells.y)};
        CtlImgSetTexture(frame,
                         {material,
                          image.art->size,
                          size,
                          {float(image.cell % cells.x) * size.x, float(image.cell / cells.x) * size.y}});
    }

    // As capes have it, so it lies on its side.
    void ShowEmblem(FrameId frame, float brightness) const {
        const GuildLocation* location = GuildCliLocationFind(m_mission);
        const FileId file = location ? ConstGuildGetEmblem(location->tabard.emblem) : 0;
        if (!file) return CtlImgSetTexture(frame, {});
        const HGrTexture texture = GrTextureCreateFromFile(file, GR_TEXTURE_ENABLE_MODIFICATION);
        GrTextureUnpack(texture);
        GrTextureAdjust(texture, {.brightness = brightness, .saturation = 0});
        CtlImgSetTexture(frame, {MakeMaterial(texture, GR_TEXOP_BLEND, GR_TEXFLAG_TRANSFORM)});
        const CtlImgTexTransform upright = {0, {{0, -1, 0, 0}, {1, 0, 0, 0}, {0, 0, 1, 0}}};
        CtlImgSetTexTransforms(frame, {&upright, 1});
    }

    uint32_t m_mission = MISSIONS;
    bool m_isSmall = false;
    TArray<GmMapTagImage> m_images;  // each in the child of that number
};

}  // namespace

constinit const TFrameProc<uint32_t> GmMapCtlLocationTagProc = FrameProcOf<CTag>("GmMapCtlLocationTag");

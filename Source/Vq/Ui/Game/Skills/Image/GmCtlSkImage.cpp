#include "Vq/Ui/Game/Skills/Image/GmCtlSkImage.h"

#include "Base/File/File.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Shader/MaterialWriter.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/Assets.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Skills/Image/Assets.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlTextureCache.h"
#include "Vq/Ui/Game/Skills/Image/GmSkEffects.h"
#include "Vq/Ui/Icons/Assets.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"
#include "Vq/Ui/Msg/UiMsgItem.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

// The border's cell, with the border for elite skills in the next one, and the colour of the bar.
struct Look {
    uint32_t border, barColor;
};
constexpr uint32_t BORDERS = 12;

Look GetLook(const SkillData& skill, bool isTyped) {
    if (skill.id == SKILL_EMPTY) return {0, 0xFFFFFFFF};
    if (!isTyped) return {0, 0xFFC3C1BB};
    switch (skill.type) {
        case SKILL_TYPE_CONDITION: return {4, 0xFFDFB13E};
        case SKILL_TYPE_BURDEN: return {8, 0xFFE93DB5};
        case SKILL_TYPE_BOON:
            return skill.profession == CHAR_PROFESSION_BELLRINGER ? Look{10, 0xFFBE9F49}
                                                                  : Look{6, 0xFFA8D438};
        default: return {2, 0xFF4E9C49};
    }
}

// The icon is cropped by a sixteenth on each side, where the border lies.
HGrGeoset MakeQuad(uint32_t border) {
    constexpr float CROP = 1.f / 16, CELL = 56.f / 256, INSET = 1.f / 512;
    struct Vertex {
        Coord3f position;
        Coord2f iconUv, borderUv;
    } vertices[4];
    const Coord2f cell = Coord2f{static_cast<float>(border % 4), static_cast<float>(border / 4)} * CELL;
    for (uint32_t corner = 0; corner < 4; ++corner) {
        const auto x = static_cast<float>(corner % 2), y = static_cast<float>(corner / 2);
        const auto across = [&](float from, float to) {
            return Coord2f{std::lerp(from, to, x), std::lerp(to, from, y)};
        };
        vertices[corner] = {{x, y, 0}, across(CROP, 1 - CROP), cell + across(INSET, CELL - INSET)};
    }
    return GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(2), vertices, GM_SK_QUAD);
}

// A material file with the icon and its border, which greys only the icon.
ByteArray WriteGreyMaterial() {
    const ShaderAssembly program = *ShaderAssemble(R"(ps_1_1
        constant grModelColor c0
        def c1, 0.24, 0.47, 0.09, 0
        tex t0
        tex t1
        dp3 r1, t0, c1
        lrp r0, t1.a, t1, r1
        mov r0.a, c0.a)");
    const MaterialPass pass = {.states = MaterialBlendByAlpha(),
                               .textures = {0, 1},
                               .coords = {0, 1},
                               .transforms = {MATERIAL_NO_TRANSFORM, MATERIAL_NO_TRANSFORM}};
    return MaterialWrite({.textureCount = 2,
                          .texArrayRange = 2,
                          .sortCode = MATERIAL_SORT_TRANSLUCENT,
                          .bits = MATERIAL_BIT_TRANSLUCENT | MATERIAL_BIT_MODEL_COLOR},
                         {.textures = {MaterialClampedTexture(0), MaterialClampedTexture(1)},
                          .programs = {program},
                          .techniques = {{.name = "low", .passes = {pass}}}});
}

class CSkImage final : public CFrameClass {
    enum EChild : uint32_t {
        DISABLED,
        CHARGE,
        BURST,
        BAR,
        NOT_ALLOWED,
        CHOSEN,
        KEY,
        WAITING,
        HOVER,
        PENDING,
        ACTIVE,
        READY,
        WIPE,
        MARKS,
        SELECTED,
    };
    // The overlays' layers, by their child codes.
    static constexpr int32_t LAYERS[] = {8, 3, 14, 2, 11, 12, 10, 0, 13, 6, 9, 7, 4, 1, 5};

    struct Overlay {
        const TFrameMsg<bool>& message;
        EChild child;
        GmSkOverlay art;
    };
    static constexpr Overlay OVERLAYS[] = {
        {GM_CTL_SKILL_IMAGE_MSG_SHOW_SLOT_DISABLED, DISABLED, {&PICTURE_LARGE_MARKS, 32, 3}},
        {GM_CTL_SKILL_IMAGE_MSG_SHOW_ACTIVE, ACTIVE, {&PICTURE_LARGE_MARKS, 32, 1}},
        {GM_CTL_SKILL_IMAGE_MSG_SHOW_NOT_ALLOWED,
         NOT_ALLOWED,
         {.picture = &PICTURE_SKILL_UNKNOWN, .side = 56, .opacity = 0.5f}},
        {GM_CTL_SKILL_IMAGE_MSG_SHOW_OVERLAY_5, CHOSEN, {&PICTURE_SKILL_CHOSEN, 56}},
        {GM_CTL_SKILL_IMAGE_MSG_SHOW_SELECTED, SELECTED, {&PICTURE_SKILL_SELECTED, 56}},
        {GM_CTL_SKILL_IMAGE_MSG_SHOW_HOVER, HOVER, {&PICTURE_SKILL_HOVER, 64, 0, GR_TEXOP_MODULATE_2X}},
        {GM_CTL_SKILL_IMAGE_MSG_SHOW_PENDING,
         PENDING,
         {&PICTURE_SKILL_PENDING, 64, 0, GR_TEXOP_MODULATE_2X, true}},
    };

public:
    struct Shared {
        Shared() {
            for (uint32_t border = 0; border < BORDERS; ++border) quads[border] = MakeQuad(border);
            if (!GrDeviceIsCreated()) return;
            // What a skill shows while it runs and recharges is drawn with single colours too.
            for (const HGrMaterial& each :
                 {UiArtCreateMaterial(greyVeil), GrBuildColorMaterial(0, GR_MATERIAL_INTERFACE)})
                GrDeviceValidateMaterial(each, GR_FVF_POSITION | GR_FVF_TEXCOORDS(1));
        }

        const std::shared_ptr<GmCtlTextureCache> icons = GmCtlSkImageAcquireCache();
        // Held for good, since most images begin and end with it.
        const GmCtlTextureCache::Reference emptyIcon = icons->Get(PICTURE_SKILL_EMPTY.fileId);
        const HGrTexture borders = GrTextureCreateFromFile(PICTURE_SKILL_BORDERS, GR_TEXTURE_FULL_DETAIL);
        const HGrTexture greyVeil = GrBuildColorTexture(0xC0404040);
        const ByteArray greyMaterial = WriteGreyMaterial();
        std::array<HGrGeoset, BORDERS> quads;
    };

    void OnFrameCreate() {
        FrameRegisterMsg(m_frame, UI_MSG_PREF_CHANGED);
        if (HasStyle(GM_CTL_SKILL_IMAGE_STYLE_WARN_ON_FAILED_REQUIREMENTS))
            FrameRegisterMsg(m_frame, UI_MSG_CHAR_STATUS_CHANGED, UI_MSG_CHAR_COMBO_CHANGED,
                             UI_MSG_TARGET_CHANGED, UI_MSG_ITEM_EQUIPPED, UI_MSG_ITEM_UNEQUIPPED);
    }

    void OnMessage(FrameMsg& msg) override {
        OnIconMessage(msg);
        OnEffectMessage(msg);
        msg.On(UI_MSG_PREF_CHANGED, [&](const UiPrefFlag& flag) {
            if (flag.pref == PREF_FLAG_HD_UI) DropIcon();
        });
        msg.On(UI_MSG_CHAR_STATUS_CHANGED, [&](const UiCharStatusChange& change) {
            if (change.agent == AvGetTarget()) UpdateMarks();
        });
        if (msg.Is(UI_MSG_CHAR_COMBO_CHANGED) || msg.Is(UI_MSG_TARGET_CHANGED) ||
            msg.Is(UI_MSG_ITEM_EQUIPPED) || msg.Is(UI_MSG_ITEM_UNEQUIPPED))
            UpdateMarks();
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(WIPE, GM_SK_WIPE_NOTIFY_DONE, [&] { Keep(WIPE, false, {}); });
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        CFrameMargins::ForPlacing(layout.size).Place(Child(KEY), FRAME_MARGINS_RIGHT | FRAME_MARGINS_BOTTOM);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_IMAGE)) return;
        GmSkAddStretched(m_frame, GetModel(), update.size, FRAME_CONTENT_IMAGE);
        if (!Child(WAITING) && !FileExists(GetIconFile())) Add(WAITING, GmSkWaitingProc(GetIconFile()));
    }

private:
    void OnIconMessage(const FrameMsg& msg) {
        msg.On(GM_CTL_SKILL_IMAGE_MSG_SET_SKILL, [&](uint32_t skill) {
            ASSERT(skill < SKILLS);
            if (std::exchange(m_skill, skill) == skill) return;
            DropIcon();
            GmSend(Child(BAR), GM_SK_BAR_TIMER_MSG_SET_COLOR, GetOwnLook().barColor);
            UpdateMarks();
        });
        msg.On(GM_CTL_SKILL_IMAGE_MSG_GET_SKILL, [&](uint32_t& skill) { skill = m_skill; });
        msg.On(GM_CTL_SKILL_IMAGE_MSG_SET_AGENT, [&](AgentId agent) {
            m_agent = agent;
            UpdateMarks();
        });
        msg.On(GM_CTL_SKILL_IMAGE_MSG_SET_DESATURATED, [&](bool isGrey) {
            if (std::exchange(m_isGrey, isGrey) != isGrey) DropIcon();
        });
        msg.On(GM_CTL_SKILL_IMAGE_MSG_GET_ICON_MODEL, [&](const FrameNothing&, HGrModel& model) {
            model = MakeModel(GR_MATERIAL_WAIT_FOR_TEXTURES);
        });
    }

    void OnEffectMessage(const FrameMsg& msg) {
        for (const Overlay& overlay : OVERLAYS)
            msg.On(overlay.message,
                   [&](bool isShown) { Keep(overlay.child, isShown, GmSkOverlayProc(overlay.art)); });
        msg.On(GM_CTL_SKILL_IMAGE_MSG_SET_IDLE_OVERLAY, [&](bool isOn) {
            m_showsReady = isOn;
            RankOverlays();
        });
        msg.On(GM_CTL_SKILL_IMAGE_MSG_PLAY_CAPTURE, [&] { Add(BURST, GmSkBurstProc()); });
        msg.On(GM_CTL_SKILL_IMAGE_MSG_SET_ACTION_KEY,
               [&](uint32_t key) { Tell(KEY, key, GmSkKeyProc(), key); });
        msg.On(GM_CTL_SKILL_IMAGE_MSG_SET_RECHARGE,
               [&](const GmSkillTime& time) { Tell(WIPE, time.left > 0, GmSkWipeProc(), time); });
        msg.On(GM_CTL_SKILL_IMAGE_MSG_SET_PROGRESS, [&](const GmSkillTime& time) {
            Tell(BAR, time.left > 0, GmSkBarTimerProc(), time);
            GmSend(Child(BAR), GM_SK_BAR_TIMER_MSG_SET_COLOR, GetOwnLook().barColor);
        });
        msg.On(GM_CTL_SKILL_IMAGE_MSG_SET_ADRENALINE, [&](const GmSkillCharge& charge) {
            const float fraction =
                static_cast<float>(charge.held) / static_cast<float>(std::max(charge.needed, 1u));
            Tell(CHARGE, charge.held < charge.needed, GmSkChargeProc(), fraction);
        });
        msg.On(GM_CTL_SKILL_IMAGE_MSG_SET_ADRENALINE_TIMER,
               [&](float seconds) { GmSend(Child(CHARGE), GM_SK_CHARGE_MSG_SET_TIMER, seconds); });
    }

    // The icon

    Look GetOwnLook() const {
        return GetLook(ConstSkillGetData(m_skill), HasStyle(GM_CTL_SKILL_IMAGE_STYLE_TYPED));
    }
    FileId GetIconFile() const {
        return m_skill ? UiGetSkillIconFileId(m_skill, true) : PICTURE_SKILL_EMPTY.fileId;
    }

    HGrMaterial MakeMaterial(const Shared& shared, uint32_t flags) const {
        if (m_isGrey && (GrDeviceGetMetric(GR_METRIC_CAPS) & GR_CAPS_PIXEL_SHADER_1_1))
            return GrMaterialCreateFromData(shared.greyMaterial, std::array{*m_icon, shared.borders}, {},
                                            flags);
        constexpr uint32_t FLAGS = GR_TEXFLAG_FADED | GR_TEXFLAG_CLAMP;
        TArray<GrLayer> layers = {{*m_icon, GR_TEXOP_BLEND, FLAGS}};
        if (m_isGrey) layers.Add({shared.greyVeil, GR_TEXOP_BLEND, FLAGS});
        layers.Add({shared.borders, GR_TEXOP_BLEND, FLAGS, 1});
        return GrMaterialCreate(layers, flags);
    }

    HGrModel MakeModel(uint32_t materialFlags = 0) {
        const Shared& shared = FrameGetShared<Shared>();
        m_icon = shared.icons->Get(GetIconFile());
        const bool isElite = ConstSkillGetData(m_skill).flags & SKILLFLAG_ELITE;
        return UiArtBuildModel(shared.quads[GetOwnLook().border + isElite],
                               MakeMaterial(shared, GR_MATERIAL_INTERFACE | materialFlags));
    }

    // Made when the image is first drawn, so the icon isn't loaded earlier.
    const HGrModel& GetModel() { return m_model ? m_model : m_model = MakeModel(); }

    void DropIcon() {
        m_model = nullptr;
        m_icon.reset();
        FrameDestroy(Child(WAITING));
        FrameClearContentLayers(m_frame, FrameContentMask(FRAME_CONTENT_IMAGE));
    }

    // Overlays

    void Add(EChild child, const FrameRecipe& recipe) const {
        const FrameId frame =
            Create(child, recipe, child == KEY ? FRAME_STYLE_PARENT_LAYOUT : FRAME_STYLE_FILL_PARENT);
        FrameSetLayer(frame, LAYERS[child]);
        FrameIgnoreMouse(frame);
    }

    void Keep(EChild child, bool isWanted, const FrameRecipe& recipe) {
        if (isWanted == static_cast<bool>(Child(child))) return;
        isWanted ? Add(child, recipe) : FrameDestroy(Child(child));
        RankOverlays();
    }

    template <class Value>
    void Tell(EChild child, bool isWanted, const FrameRecipe& recipe, const Value& value) {
        Keep(child, isWanted, recipe);
        GmSend(Child(child), GM_SK_EFFECT_MSG_SET<Value>, value);
    }

    void UpdateMarks() {
        const bool warns = HasStyle(GM_CTL_SKILL_IMAGE_STYLE_WARN_ON_FAILED_REQUIREMENTS);
        const GmSkMarks marks = GmSkGetMarks(m_skill, m_agent, warns);
        if (std::exchange(m_marks, marks) == marks) return;
        Tell(MARKS, marks != GmSkMarks{}, GmSkMarksProc(), marks);
        RankOverlays();
    }

    // Shows only the strongest of the reasons why the skill can't be used now. Adrenaline also shows under
    // the recharge.
    void RankOverlays() {
        const auto show = [&](EChild child, bool isShown) {
            if (Child(child)) FrameShow(Child(child), isShown);
            return Child(child) && isShown;
        };
        const bool isBarred = static_cast<bool>(Child(NOT_ALLOWED));
        const bool isRecharging = show(WIPE, !isBarred);
        const bool isPending = show(PENDING, !isBarred && !isRecharging);
        const bool isCharging = show(CHARGE, !isBarred && !isPending);
        const bool isReady = !isBarred && !isRecharging && !isPending && !isCharging && !m_marks.hasFailed;
        Keep(READY, m_showsReady && isReady,
             GmSkOverlayProc({&PICTURE_SKILL_READY, 64, 0, GR_TEXOP_MODULATE_2X}));
    }

    uint32_t m_skill = SKILL_EMPTY;
    AgentId m_agent = 0;
    bool m_isGrey = false, m_showsReady = false;
    GmSkMarks m_marks;
    GmCtlTextureCache::Reference m_icon;
    HGrModel m_model;
};

}  // namespace

constinit const TFrameProc<> GmCtlSkImageProc = FrameProcOf<CSkImage>("GmCtlSkImage");

FrameId GmCtlSkImageBeginDrag(CGmDrag& drag, const GmSkillDrag& skill, Coord2f size) {
    const FrameId image = drag.Begin({MOUSE_OP_DRAG_SKILL, skill, GmCtlSkImageProc(), size});
    GmSend(image, GM_CTL_SKILL_IMAGE_MSG_SET_SKILL, skill.skill);
    return image;
}

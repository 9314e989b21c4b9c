#include "Vq/Ui/Game/Notices/GmCinematicEffects.h"

#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Vq/Cinematic/Cli/CinematicCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiInput.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"
#include "Vq/Ui/Game/Notices/Assets.h"
#include "Vq/Ui/Game/Notices/GmLabel.h"
#include "Vq/Ui/Msg/UiMsgCinematic.h"

namespace {

constexpr uint32_t BLACK = 0xFF000000;

class COverlay final : public CFrameClass {
public:
    void OnFrameCreate(uint32_t color) {
        m_color = color;
        FrameIgnoreMouse(m_frame);
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_SELECTION))
            FrameAddColor(m_frame, update.frameRect, m_color, FRAME_CONTENT_SELECTION);
    }

private:
    uint32_t m_color = 0;
};

class CSkipButton final : public CFrameClass {
public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= UI_CTL_BTN_STYLE_FACE | CTL_BTN_STYLE_WIDTH_4_5 | CTL_BTN_STYLE_CANCEL;
        return UiCtlBtnProc(TextEncodeId(TEXT_CINEMATIC_SKIP));
    }

    void OnFrameCreate() { FrameRegisterHotKey(m_frame, UI_KEY_CANCEL); }
    void OnFrameKeyDown(const FrameMsgKey& key) override {
        if (key.key == UI_KEY_CANCEL) CtlBtnClick(m_frame);
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_TOP) || !FrameIsGamepadActive()) return;
        const RectF& rect = update.frameRect;
        const float edge = 1.25f * rect.Height(), y = rect.y0 + (rect.Height() - edge) / 2;
        if (const std::optional<UiInputGlyph> glyph = UiInputGetCommandGlyph(UI_KEY_CANCEL))
            FrameAddImage(m_frame, {rect.x0 - 2 * edge, y, rect.x0 - edge, y + edge}, glyph->list,
                          glyph->image, FRAME_CONTENT_TOP);
    }
};
constinit const TFrameProc<> SkipButtonProc = FrameProcOf<CSkipButton>("GmCinematicSkipButton");

class CCinematicEffects final : public CFrameClass {
    enum { SKIP, BAR_BOTTOM, BAR_TOP, COVER, LABEL, SKIP_COUNT, CAPTION };
    enum ELayer { LAYER_COVER = -1, LAYER_BARS = 1, LAYER_TEXTS };
    static constexpr uint32_t KEY_BARS = 'B';

public:
    void OnFrameCreate(bool isCovered) {
        FrameIgnoreMouse(m_frame);
        RegisterKey();
        if (isCovered) Cover({0, BLACK, GR_TEXOP_BLEND});
        FrameRegisterMsg(m_frame, UI_MSG_CINEMATIC_SKIP_COUNT, UI_MSG_CINEMATIC_START,
                         UI_MSG_CINEMATIC_CAPTION, UI_MSG_CINEMATIC_LABEL, UI_MSG_CINEMATIC_END,
                         UI_MSG_CINEMATIC_SKIP_DISABLE, UI_MSG_CINEMATIC_UNCOVER, UI_MSG_CINEMATIC_COVER,
                         UI_MSG_MISSION_PLAYER_FLAGS);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override { desired = available; }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const auto [width, height] = layout.size;
        const float bar = GmCinematicGetBarHeight(FrameGetScreenSize());
        const auto place = [&](uint32_t code, uint32_t flags, RectF rect) {
            if (Child(code)) FrameMarginsPlace(Child(code), flags, rect);
        };
        place(BAR_BOTTOM, FRAME_MARGINS_FILL, {0, 0, width, bar});
        place(BAR_TOP, FRAME_MARGINS_FILL, {0, height - bar, width, height});
        place(SKIP, FRAME_MARGINS_RIGHT | FRAME_MARGINS_BOTTOM, {0, 0, width, bar});
        place(SKIP_COUNT, FRAME_MARGINS_CENTER, {0, height - bar, width, height});
        place(CAPTION, FRAME_MARGINS_CENTER, {0.1f * width, 0, 0.9f * width, bar});
    }

    void OnFrameKeyDown(const FrameMsgKey&) override { SetBars(!Child(BAR_BOTTOM)); }
    void OnFrameTimer(const FrameMsgTimer&) override { FrameDestroy(Child(CAPTION)); }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(SKIP, CTL_BTN_NOTIFY_CLICKED, [&] {
            FrameEnable(notify.frame, false);
            CinematicCliSendSkip();
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_CINEMATIC_START, [&](bool hasScript) { Start(hasScript); });
        msg.On(UI_MSG_CINEMATIC_END, [&] {
            RemoveControls();
            SetBars(false);
            Uncover(0.5f);
        });
        msg.On(UI_MSG_CINEMATIC_SKIP_COUNT, [&](const UiCinematicSkipCount& skips) {
            FrameDestroy(Child(SKIP_COUNT));
            if (skips.count && Child(SKIP))
                Add(SKIP_COUNT,
                    CtlTextProc(TextEncodeId(TEXT_CINEMATIC_SKIP_COUNT, skips.count, skips.total)),
                    LAYER_TEXTS);
        });
        msg.On(UI_MSG_CINEMATIC_SKIP_DISABLE, [&] {
            if (Child(SKIP)) FrameEnable(Child(SKIP), false);
        });
        msg.On(UI_MSG_CINEMATIC_CAPTION, [&](const UiCinematicCaption& caption) { ShowCaption(caption); });
        msg.On(UI_MSG_CINEMATIC_LABEL, [&](const UiCinematicLabel& label) {
            ShowLabel(label.text, label.subText, static_cast<float>(label.ms) / 1000);
        });
        msg.On(UI_MSG_CINEMATIC_COVER, [&](const UiCinematicCover& cover) { Cover(cover); });
        msg.On(UI_MSG_CINEMATIC_UNCOVER, [&](float seconds) { Uncover(seconds); });
        msg.On(UI_MSG_MISSION_PLAYER_FLAGS, [&] { RegisterKey(); });
    }

private:
    FrameId Add(uint32_t code, const FrameRecipe& recipe, ELayer layer,
                uint32_t styles = FRAME_STYLE_PARENT_LAYOUT) {
        const FrameId child = Create(code, recipe, styles);
        FrameSetLayer(child, layer);
        return child;
    }

    void RegisterKey() {
        FrameUnregisterHotKeys(m_frame);
        if (MissionCliIsPrivileged())
            FrameRegisterHotKey(m_frame, KEY_BARS, FRAME_KEY_PRIORITY | FRAME_KEY_CTRL | FRAME_KEY_SHIFT);
    }

    // Without a script the player only waits for others, who watch the cinematic.
    void Start(bool hasScript) {
        constexpr float untilTheEnd = 5000;
        RemoveControls();
        Add(SKIP, SkipButtonProc(), LAYER_TEXTS);
        SetBars(true);
        m_isWaiting = !hasScript;
        if (hasScript) return;
        Cover({0, BLACK, GR_TEXOP_BLEND});
        ShowLabel(TextEncodeId(TEXT_CINEMATIC_WAIT), TextEncodeId(TEXT_CINEMATIC_WAIT_WHY), untilTheEnd);
    }

    void ShowLabel(CodedView text, CodedView subText, float seconds) const {
        GmLabelCreate(m_frame, LABEL, {text, subText, false, seconds, UI_COLOR_WHITE});
    }

    void RemoveControls() {
        for (const uint32_t code : {SKIP, SKIP_COUNT, CAPTION}) FrameDestroy(Child(code));
        while (m_isWaiting && Child(LABEL)) FrameDestroy(Child(LABEL));
        m_isWaiting = false;
    }

    void SetBars(bool areOn) {
        for (const uint32_t code : {BAR_BOTTOM, BAR_TOP}) {
            FrameDestroy(Child(code));
            if (areOn) Add(code, GmOverlayProc(BLACK), LAYER_BARS);
        }
    }

    void ShowCaption(const UiCinematicCaption& caption) {
        FrameDestroy(Child(CAPTION));
        const FrameId text = FrameIgnoreMouse(Add(CAPTION, CtlTextMlProc(caption.text), LAYER_TEXTS));
        FrameSetTextStyle(text, TEXT_STYLE_SMALL);
        CtlTextMlSetFontFlags(text, GR_FONT_FLAG_SHADOW);
        FrameRestartTimer(m_frame, CAPTION, static_cast<float>(caption.ms) / 1000);
    }

    void Cover(const UiCinematicCover& cover) {
        if (!Child(COVER)) FrameSetOpacity(Add(COVER, CtlImgProc(), LAYER_COVER, FRAME_STYLE_FILL_PARENT), 0);
        const HGrTexture texture = GrBuildColorTexture(cover.color);
        CtlImgSetTexture(Child(COVER),
                         {GrMaterialCreate({{texture, cover.operation, GR_TEXFLAG_TINTED | GR_TEXFLAG_CLAMP}},
                                           GR_MATERIAL_INTERFACE)});
        if (cover.seconds > 0)
            FrameFadeOpacity(Child(COVER), 0, 1, cover.seconds);
        else
            GmSetOpacityAtOnce(Child(COVER), 1);
    }

    void Uncover(float seconds) {
        if (Child(COVER)) FrameFadeOpacity(Child(COVER), 1, 0, seconds > 0 ? seconds : 0, FRAME_FADE_DESTROY);
    }

    bool m_isWaiting = false;
};

}  // namespace

constinit const TFrameProc<bool> GmCinematicEffectsProc =
    FrameProcOf<CCinematicEffects>("GmCinematicEffects");
constinit const TFrameProc<uint32_t> GmOverlayProc = FrameProcOf<COverlay>("GmOverlay");

float GmCinematicGetBarHeight(Coord2f screen) {
    return std::max(screen.y / 8, std::min(screen.y - screen.x / 1.85f, screen.y / 2)) / 2;
}

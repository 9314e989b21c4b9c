#include "Vq/Ui/Game/Looks/StylistPicker.h"

#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Vq/Ui/Controls/Assets.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Game/Doll/Assets.h"
#include "Vq/Ui/Game/Looks/LooksSitter.h"

namespace {

constexpr uint32_t GROUNDS[] = {DOLL_GROUND_AT_REST, DOLL_GROUND_CHOSEN};

constexpr TFrameMsg<bool> STYLIST_OPTION_MSG_SET_SELECTED;
// The texture has the character before each of GROUNDS. None: the picture goes.
constexpr TFrameMsg<HGrTexture> STYLIST_OPTION_MSG_SHOW;
constexpr TFrameNotify<> STYLIST_OPTION_NOTIFY_PRESSED;

class COptionPart : public CFrameClass {
public:
    void OnMessage(FrameMsg& msg) override {
        msg.On(STYLIST_OPTION_MSG_SET_SELECTED, [&](bool isSelected) {
            if (std::exchange(m_isSelected, isSelected) != isSelected) FrameClearContent(m_frame);
        });
    }

protected:
    bool m_isSelected = false;
};

class COptionPicture final : public COptionPart {
public:
    void OnMessage(FrameMsg& msg) override {
        COptionPart::OnMessage(msg);
        msg.On(STYLIST_OPTION_MSG_SHOW, [&](const HGrTexture& texture) {
            constexpr float fadeSeconds = 1;
            m_material = texture ? GrMaterialCreate({{texture, GR_TEXOP_BLEND, GR_TEXFLAG_FADED}},
                                                    GR_MATERIAL_INTERFACE)
                                 : HGrMaterial();
            FrameClearContent(m_frame);
            FrameFadeOpacity(m_frame, 0, 1, fadeSeconds, FRAME_FADE_FROM_SOURCE);
        });
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        constexpr float width = 1.0f / std::size(GROUNDS);
        if (m_material && update.HasLayer(FRAME_CONTENT_IMAGE))
            FrameAddMaterial(m_frame, update.frameRect, m_material, {width, 1}, {m_isSelected ? width : 0, 0},
                             FRAME_CONTENT_IMAGE);
    }

private:
    HGrMaterial m_material;
};
constinit const TFrameProc<> GmStylistOptionPictureProc =
    FrameProcOf<COptionPicture>("GmStylistOptionPicture");

class COptionFrame final : public COptionPart {
public:
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_TOP)) return;
        const RectF& rect = update.frameRect;
        if (m_isSelected)
            FrameAddArtFrameThirds(m_frame, {rect.x0 - 4, rect.y0 - 4, rect.x1 + 4, rect.y1 + 4},
                                   PICTURE_DOLL_SELECTED, FRAME_CONTENT_TOP);
        else
            FrameAddArtFrameThirds(m_frame, rect, PICTURE_PANEL_OUTLINE, FRAME_CONTENT_TOP);
    }
};
constinit const TFrameProc<> GmStylistOptionFrameProc = FrameProcOf<COptionFrame>("GmStylistOptionFrame");

class COption final : public CFrameClass {
    enum { PICTURE, FRAME };

public:
    void OnFrameCreate() {
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAGS_DEFAULT, 0);
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
        FrameIgnoreMouse(Create(PICTURE, GmStylistOptionPictureProc(), FRAME_STYLE_FILL_PARENT));
        FrameSetLayer(FrameIgnoreMouse(Create(FRAME, GmStylistOptionFrameProc(), FRAME_STYLE_FILL_PARENT)),
                      1);
    }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT) FrameNotify(m_frame, STYLIST_OPTION_NOTIFY_PRESSED);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(STYLIST_OPTION_MSG_SHOW, [&](const HGrTexture& texture) {
            FrameSendMsg(Child(PICTURE), STYLIST_OPTION_MSG_SHOW, texture);
        });
        msg.On(STYLIST_OPTION_MSG_SET_SELECTED, [&](bool isSelected) {
            for (const uint32_t part : {PICTURE, FRAME})
                FrameSendMsg(Child(part), STYLIST_OPTION_MSG_SET_SELECTED, isSelected);
        });
    }
};
constinit const TFrameProc<> GmStylistOptionProc = FrameProcOf<COption>("GmStylistOption");

class CPicker final : public CFrameClass {
    enum { ICONS };

public:
    void OnFrameCreate(const StylistPickerParams& params) {
        m_params = params;
        const FrameId icons = Create(ICONS, UiCtlViewProc({0, CtlFrameListProc()}),
                                     CTL_VIEW_STYLE_SCROLL_ON_BOTTOM | FRAME_STYLE_FILL_PARENT, u"Icons");
        CtlFrameListSetLayoutHandler(icons, [size = params.optionSize](std::span<const FrameId> options,
                                                                       const FrameMsgLayout& layout) {
            for (size_t i = 0; i < options.size(); ++i)
                FrameSetPosSize(options[i], {static_cast<float>(i) * size, layout.size.y - size},
                                {size, size});
        });
        CtlFrameListSetMeasureHandler(icons,
                                      [size = params.optionSize](std::span<const FrameId> options, Coord2f) {
                                          return Coord2f{static_cast<float>(options.size()) * size, size};
                                      });
        CtlViewSetScrollStep(icons, static_cast<int32_t>(params.optionSize));
        FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE);
    }

    void OnFramePrepare(float seconds) override {
        if (!FrameIsVisible(m_frame)) return;
        if (std::exchange(m_mustScroll, false)) return ScrollToSelected();
        if (GrDeviceGetMetric(GR_METRIC_CAPS) & GR_CAPS_RENDER_TARGETS) TakeNext(seconds);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ICONS, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& option) {
            option.On(STYLIST_OPTION_NOTIFY_PRESSED,
                      [&] { FrameNotify(m_frame, STYLIST_NOTIFY_CHOSEN, option.childCode); });
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(STYLIST_PICKER_MSG_SHOW, [&](std::span<const CpsSummary> looks) { Show(looks); });
        msg.On(STYLIST_PICKER_MSG_SELECT, [&](uint32_t selected) {
            Mark(m_selected, false);
            m_selected = selected;
            Mark(m_selected, true);
        });
    }

private:
    struct Place {
        CpsSummary look;
        HGrTexture picture = {};
        bool isStale = true;
    };

    FrameId GetOption(size_t option) const {
        return CtlFrameListGetItemFrameId(Child(ICONS), static_cast<uint32_t>(option));
    }
    void Mark(uint32_t option, bool isSelected) const {
        if (option < m_places.Count())
            FrameSendMsg(GetOption(option), STYLIST_OPTION_MSG_SET_SELECTED, isSelected);
    }

    // Scrolls the selected picture to the beginning of the view, unless it is wholly visible.
    void ScrollToSelected() const {
        const FrameId option = GetOption(m_selected);
        if (option && FrameGetClientRect(option).Width() < m_params.optionSize)
            FrameSendMsg(Child(ICONS), CTL_VIEW_MSG_SET_SCROLL_POS_H,
                         static_cast<int32_t>(m_params.optionSize * static_cast<float>(m_selected)));
    }

    void Show(std::span<const CpsSummary> looks) {
        for (size_t i = looks.size(); i < m_places.Count(); ++i) FrameDestroy(GetOption(i));
        for (size_t i = m_places.Count(); i < looks.size(); ++i)
            CtlFrameListAddItem(Child(ICONS), 0, static_cast<uint32_t>(i), GmStylistOptionProc());
        m_places.SetCount(looks.size());
        if (std::ranges::equal(looks, m_places, LooksAreSame, {}, &Place::look)) return;
        for (size_t i = 0; i < looks.size(); ++i) {
            m_places[i] = {looks[i]};
            if (!looks[i].appearance) FrameSendMsg(GetOption(i), STYLIST_OPTION_MSG_SHOW, HGrTexture());
        }
        Mark(m_selected, true);
    }

    void TakeNext(float seconds) {
        // Twice the screen's resolution, for smooth edges.
        const auto size = 2 * MathRoundToUnsigned(m_params.optionSize / FrameGetPixelSize());
        const auto madeFor = std::pair(GrDeviceGetResetCount(), size);
        if (std::exchange(m_madeFor, madeFor) != madeFor)
            for (Place& place : m_places) place = {place.look};

        const std::optional<size_t> next = FindNext();
        if (!next) return m_sitter.reset();
        if (!m_sitter) m_sitter.emplace(m_params.framing);
        Place& place = m_places[*next];
        if (!m_sitter->Dress(place.look)) {
            // The file that he waits for may be lost.
            constexpr float patienceSeconds = 1;
            if ((m_waitedSeconds += seconds) < patienceSeconds) return;
            m_waitedSeconds = 0;
            m_taken = *next;
            // All that is painted on him later would wait for it, too.
            return m_sitter.reset();
        }
        m_waitedSeconds = 0;
        if (!place.picture) {
            place.picture = GrTextureCreateRenderTarget({size * uint32_t{std::size(GROUNDS)}, size});
            FrameSendMsg(GetOption(*next), STYLIST_OPTION_MSG_SHOW, place.picture);
        }
        m_sitter->Take(place.picture, GROUNDS);
        place.isStale = !m_sitter->IsComplete();
        m_taken = *next;
        // Dresses the figure for the next picture already, while this frame is drawn.
        if (const auto following = FindNext()) m_sitter->Dress(m_places[*following].look);
    }
    // The next visible picture that is out of date. They take turns, so that none waits for another's file.
    std::optional<size_t> FindNext() const {
        for (size_t step = 1; step <= m_places.Count(); ++step) {
            const size_t i = (m_taken + step) % m_places.Count();
            if (m_places[i].isStale && m_places[i].look.appearance &&
                !MathRectIsEmpty(FrameGetClientRect(GetOption(i))))
                return i;
        }
        return {};
    }

    StylistPickerParams m_params = {};
    TArray<Place> m_places;
    size_t m_taken = SIZE_MAX;  // the last picture that was taken or given up for now
    float m_waitedSeconds = 0;  // for the next
    uint32_t m_selected = 0;
    bool m_mustScroll = true;
    std::optional<CLooksSitter> m_sitter;  // while there are pictures to take
    std::pair<uint32_t, uint32_t> m_madeFor;
};

}  // namespace

constinit const TFrameProc<StylistPickerParams> GmStylistPickerProc = FrameProcOf<CPicker>("GmStylistPicker");

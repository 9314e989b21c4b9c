// The four pickers of the character's appearance. Each is a grid of small dolls that opens under the pointer.
#include "Base/Rtl/Math.h"
#include "Base/Rtl/Random.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Char/CharData.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Game/Doll/GmDoll.h"
#include "Vq/Ui/Pregame/Create/CrPanels.h"

namespace {

constexpr uint32_t COLUMNS = 4;
constexpr float LARGEST_PITCH = 73;
constexpr FrameInsets GRID_MARGIN = {14, 16, 14, 40};  // with room for the label above
constexpr float FADE_SECONDS = 0.5f;

struct CellPlace {
    Coord2f middle;
    float pitch;
};
constexpr TFrameMsg<bool> CELL_MSG_SET_SELECTED;
constexpr TFrameMsg<CellPlace> CELL_MSG_SET_PLACE;

class CCell final : public CFrameClass {
    static constexpr float RESTING_SHARE = 68 / LARGEST_PITCH, GROWN_SHARE = 78.2f / LARGEST_PITCH;

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= DOLL_STYLE_ALT_COMPOSITE;
        return GmDollProc();
    }

    void OnFrameCreate(EDollPreset preset) {
        FrameSendMsg(m_frame, DOLL_MSG_SET_INTERACTION, {.isRotatable = false, .zoomPreset = preset});
        FrameSendMsg(m_frame, DOLL_MSG_SET_FRAMING, {preset, true});
        FrameSetMouseFlags(m_frame, 0, ~FRAME_MOUSE_FLAGS_DEFAULT);
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
        FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddArt(m_frame, UiRectGrow(update.frameRect, 2.5f), PICTURE_CREATE_CELL,
                        FRAME_CONTENT_BACKGROUND);
    }

    void OnFrameUpdate(const FrameMsgUpdate& update) override {
        if (const float opacity = FrameGetOpacity(m_frame); std::exchange(m_opacity, opacity) != opacity)
            FrameSendMsg(m_frame, DOLL_MSG_SET_OPACITY, opacity);
        const bool isGrown = m_isSelected || FrameHasMouseFocus(m_frame);
        m_share.target = isGrown ? GROWN_SHARE : RESTING_SHARE;
        if (std::abs(m_share.value - m_share.target) < 0.002f) return;
        m_share.Step(update.seconds);
        FrameSetLayer(m_frame, 1 + isGrown);
        Place();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CELL_MSG_SET_SELECTED, [&](bool isSelected) { m_isSelected = isSelected; });
        msg.On(CELL_MSG_SET_PLACE, [&](const CellPlace& place) {
            m_place = place;
            Place();
        });
    }

private:
    void Place() const {
        const Coord2f size = Coord2f{1, 1} * (m_place.pitch * m_share.value);
        FrameSetPosSize(m_frame, m_place.middle - size * 0.5f, size);
    }

    CellPlace m_place = {};
    bool m_isSelected = false;
    TSpringDamp<float> m_share{0.075f, RESTING_SHARE, RESTING_SHARE, 0};
    float m_opacity = 1;
};
constinit const TFrameProc<EDollPreset> CrAppearanceCellProc = FrameProcOf<CCell>("CrAppearanceCell");

struct PickDesc {
    std::u16string_view name;
    ECharAppearance property;
    EDollPreset preset;
    TextId label;
    CrContext* context = nullptr;
};
constexpr TFrameMsg<bool> PICK_MSG_ACTIVATE;
constexpr TFrameMsg<FrameNothing, uint32_t> PICK_MSG_GET_ROWS;

class CrAppearancePick final : public CFrameClass {
    enum : uint32_t { BACKGROUND, LABEL, SELECTION, FIRST_CELL };
    static constexpr float SELECTION_SHARE = 85.1f / LARGEST_PITCH;

public:
    void OnFrameCreate(const PickDesc& desc) {
        m_desc = desc;
        FrameIgnoreMouse(Create(BACKGROUND, UiArtPanelProc(), FRAME_STYLE_FILL_PARENT, u"Background"));
        FrameSetOpacity(Child(BACKGROUND), CR_RESTING_OPACITY);
        FrameSetLayer(Create(LABEL, CrLabelProc(TextEncodeId(desc.label)), 0, u"Label"), 1);
        for (uint32_t option = 0; option < CR_OPTIONS_MAX; ++option) {
            const FrameId cell =
                Create(FIRST_CELL + option, CrAppearanceCellProc(desc.preset), FRAME_STYLE_HIDDEN);
            FrameSetLayer(cell, 1);
            FrameSetOpacity(cell, 0);
        }
        FrameIgnoreMouse(Create(SELECTION, UiCtlAnimSelectionProc()));
        FrameSetLayer(Child(SELECTION), 4);
        FrameSetOpacity(Child(SELECTION), 0);
        FrameSetForm(m_frame, u"CharCreate-AppearancePick");
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET, 0);
        FrameRegisterMsg(m_frame, CR_MSG_APPEARANCE_CHANGED, CR_MSG_SEX_CHANGED, CR_MSG_STATE_CHANGED,
                         FRAME_MSG_UPDATE);
        Refresh();
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const float pitch = (layout.size.x - GRID_MARGIN.left - GRID_MARGIN.right) / COLUMNS;
        m_first = {{GRID_MARGIN.left + pitch / 2, layout.size.y - GRID_MARGIN.top - pitch / 2}, pitch};
        for (uint32_t option = 0; option < CR_OPTIONS_MAX; ++option)
            FrameSendMsg(GetCell(option), CELL_MSG_SET_PLACE, GetPlace(option));
        PlaceSelection();
    }

    // Creates one doll in each step, since all at once would delay the frame.
    void OnFrameUpdate(const FrameMsgUpdate&) override {
        if (!m_isOpen || !FrameIsVisible(m_frame)) return;
        constexpr uint32_t ALL_BITS = 0xF;
        const uint32_t plain =
            CrAppearanceChange(m_desc.context->GetAppearanceWord(), CHAR_APPEARANCE_HEIGHT, ALL_BITS);
        for (uint32_t option = 0; option < GetCount(); ++option) {
            const uint32_t word = CrAppearanceChange(plain, m_desc.property, m_options[option]);
            if (std::exchange(m_shownWords[option], word) == word) continue;
            constexpr uint32_t BELOW_CHEST = ~0u << COMPOSITE_HANDS;
            FrameSendMsg(GetCell(option), DOLL_MSG_SET_APPEARANCE, word);
            FrameSendMsg(GetCell(option), DOLL_MSG_SET_HIDDEN_PARTS, BELOW_CHEST);
            return;
        }
    }

    void OnFrameKeyDown(const FrameMsgKey& key) override {
        const uint32_t count = GetCount(), now = GetCurrentOption();
        if (!count) return;
        const uint32_t column = now % COLUMNS,
                       lastInColumn = column + (count - 1 - column) / COLUMNS * COLUMNS;
        switch (key.key) {
            case KEY_DOWN: return Choose(now == lastInColumn ? column : now + COLUMNS);
            case KEY_UP: return Choose(now == column ? lastInColumn : now - COLUMNS);
            case KEY_LEFT: return Choose((now + count - 1) % count);
            case KEY_RIGHT: return Choose((now + 1) % count);
        }
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(DOLL_NOTIFY_MOUSE_DOWN, [&] {
            UiPlaySound(SOUND_CARD_SELECT);
            Choose(notify.childCode - FIRST_CELL);
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(PICK_MSG_ACTIVATE, [&](bool isOpen) { Activate(isOpen); });
        msg.On(PICK_MSG_GET_ROWS, [&](uint32_t& rows) { rows = (GetCount() + COLUMNS - 1) / COLUMNS; });
        msg.On(CR_MSG_APPEARANCE_CHANGED, [&] { Refresh(); });
        msg.On(CR_MSG_SEX_CHANGED, [&] { Refresh(); });
        msg.On(CR_MSG_STATE_CHANGED, [&] {
            if (m_isOpen && m_desc.context->GetState() == CREATE_STATE_APPEARANCE)
                Fade(true, FRAME_FADE_FROM_SOURCE);
        });
    }

private:
    FrameId GetCell(uint32_t option) const { return Child(FIRST_CELL + option); }
    CellPlace GetPlace(uint32_t option) const {
        const Coord2f cell = {static_cast<float>(option % COLUMNS), -static_cast<float>(option / COLUMNS)};
        return {m_first.middle + cell * m_first.pitch, m_first.pitch};
    }
    void PlaceSelection() const {
        const Coord2f size = Coord2f{1, 1} * (m_first.pitch * SELECTION_SHARE);
        FrameSetPosSize(Child(SELECTION), GetPlace(GetCurrentOption()).middle - size * 0.5f, size);
    }
    uint32_t GetCount() const { return static_cast<uint32_t>(m_options.Count()); }

    uint32_t GetCurrentOption() const {
        const uint32_t value = CharDataAppearanceGet(m_desc.property, m_desc.context->GetAppearanceWord());
        const auto found = std::ranges::find(m_options, value);
        return found == m_options.end() ? 0 : static_cast<uint32_t>(found - m_options.begin());
    }

    void Choose(uint32_t option) const {
        m_desc.context->SetAppearanceProperty(m_desc.property, m_options[option]);
    }

    void Refresh() {
        m_options = CrAppearanceGetOptions(m_desc.context->GetAppearanceWord(), m_desc.property);
        for (uint32_t option = 0; option < CR_OPTIONS_MAX; ++option) {
            FrameShow(GetCell(option), option < GetCount());
            FrameSendMsg(GetCell(option), CELL_MSG_SET_SELECTED, option == GetCurrentOption());
        }
        PlaceSelection();
        FrameInvalidateLayout(FrameGetParent(m_frame));
    }

    void Activate(bool isOpen) {
        if (std::exchange(m_isOpen, isOpen) == isOpen) return;
        Fade(isOpen, 0);
        FrameUnregisterHotKeys(m_frame);
        if (!isOpen) return;
        for (const uint32_t key : {KEY_DOWN, KEY_LEFT, KEY_RIGHT, KEY_UP})
            FrameRegisterHotKey(m_frame, key, FRAME_KEY_ANY_MODIFIERS);
    }

    void Fade(bool isOpen, uint32_t flags) const {
        FrameFadeOpacity(Child(BACKGROUND), isOpen ? CR_RESTING_OPACITY : 1, isOpen ? 1 : CR_RESTING_OPACITY,
                         FADE_SECONDS, flags);
        FrameFadeOpacity(Child(SELECTION), !isOpen, isOpen, FADE_SECONDS, flags);
        for (uint32_t option = 0; option < CR_OPTIONS_MAX; ++option) {
            FrameFadeOpacity(GetCell(option), !isOpen, isOpen, FADE_SECONDS, flags);
            // Random phases, so that the dolls don't breathe in step.
            if (isOpen) FrameSendMsg(GetCell(option), DOLL_MSG_PAUSE_ANIMATION, RandomGetRangeFloat(0, 2));
        }
    }

    PickDesc m_desc = {};
    TArray<uint32_t> m_options;
    std::array<uint32_t, CR_OPTIONS_MAX> m_shownWords = {};
    CellPlace m_first = {};
    bool m_isOpen = false;
};
constinit const TFrameProc<PickDesc> CrAppearancePickProc = FrameProcOf<CrAppearancePick>("CrAppearancePick");

// The first two pickers are on the left, the others on the right.
constexpr PickDesc PICKS[] = {
    {u"HairStyle", CHAR_APPEARANCE_HAIR, DOLL_PRESET_HAIR, TEXT_CREATE_HAIR_STYLE},
    {u"HairColor", CHAR_APPEARANCE_HAIR_COLOR, DOLL_PRESET_HAIR, TEXT_CREATE_HAIR_COLOR},
    {u"FaceType", CHAR_APPEARANCE_FACE, DOLL_PRESET_FACE, TEXT_CREATE_FACE},
    {u"SkinColor", CHAR_APPEARANCE_SKIN_COLOR, DOLL_PRESET_BUST, TEXT_CREATE_SKIN_COLOR},
};
constexpr uint32_t PICK_COUNT = std::size(PICKS);

class CrAppearance final : public CFrameClass {
public:
    void OnFrameCreate(CrContext* context) {
        for (uint32_t code = 0; PickDesc desc : PICKS) {
            desc.context = context;
            Create(code++, CrAppearancePickProc(desc), 0, desc.name);
        }
        FrameIgnoreMouse(m_frame);
        FrameRegisterMsg(m_frame, FRAME_MSG_MOUSE_FOCUS_CHANGED);
        Open(0);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float SIDE_GAP = 20, GAP = 6, MARGINS = GRID_MARGIN.top + GRID_MARGIN.bottom;
        const auto getRows = [&](uint32_t code) {
            return static_cast<float>(FrameSendMsg(Child(code), PICK_MSG_GET_ROWS));
        };
        // The dolls are smaller on a low screen.
        const float mostRows = std::max({getRows(0) + getRows(1), getRows(2) + getRows(3), 1.0f});
        const float pitch =
            std::clamp(std::floor((layout.size.y - 2 * MARGINS - GAP) / mostRows), 1.0f, LARGEST_PITCH);
        const float width = COLUMNS * pitch + GRID_MARGIN.left + GRID_MARGIN.right;
        float top = 0;
        for (uint32_t code = 0; code < PICK_COUNT; ++code) {
            if (code % 2 == 0) top = layout.size.y;
            const float height = getRows(code) * pitch + MARGINS;
            const float x = code < PICK_COUNT / 2 ? SIDE_GAP : layout.size.x - SIDE_GAP - width;
            FrameSetPosSize(Child(code), {x, top - height}, {width, height});
            top -= height + GAP;
        }
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_MOUSE_FOCUS_CHANGED, [&](const FrameMsgMouseFocusChanged& change) {
            if (const auto code = CrFindPointedChild(m_frame, PICK_COUNT, change)) Open(*code);
        });
    }

private:
    void Open(uint32_t opened) const {
        for (uint32_t code = 0; code < PICK_COUNT; ++code)
            FrameSendMsg(Child(code), PICK_MSG_ACTIVATE, code == opened);
    }
};

}  // namespace

constinit const CrPanelProc CrAppearanceProc = FrameProcOf<CrAppearance>("CrAppearance");

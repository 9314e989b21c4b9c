#include "Vq/Ui/Widgets/UiInputGuide.h"

#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Ui/Controls/UiInput.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Widgets/Assets.h"

namespace {

constexpr uint32_t ROWS = 7;
constexpr Coord2f ROW_SIZE = {175, 45};
constexpr float GLYPH_SIZE = 32, TEXT_WIDTH = 134;

constexpr uint32_t OUTPOST = 1 << INPUT_GUIDE_OUTPOST, WINDOW = 1 << INPUT_GUIDE_WINDOW;
constexpr uint32_t WORLD = 1 << INPUT_GUIDE_COUNTRY | OUTPOST;

struct Line {
    uint32_t categories;
    uint32_t modifier;
    EGamepadButton button;
    TextId text;
};
constexpr Line LINES[] = {
    {WINDOW, 0, GAMEPAD_RIGHT_TRIGGER, TEXT_GUIDE_MORE},
    {OUTPOST, 0, GAMEPAD_TOP, TEXT_GUIDE_TARGET},
    {WORLD, 0, GAMEPAD_PAD_LEFT, TEXT_GUIDE_PARTY},
    {WORLD, 0, GAMEPAD_PAD_RIGHT, TEXT_GUIDE_NEARBY},
    {WORLD, 1, GAMEPAD_PAD_UP, TEXT_GUIDE_ZOOM},
    {WORLD, 1, GAMEPAD_PAD_DOWN, TEXT_GUIDE_ZOOM},
    {WORLD, 1, GAMEPAD_PAD_LEFT, TEXT_GUIDE_PREVIOUS_ITEM},
    {WORLD, 1, GAMEPAD_PAD_RIGHT, TEXT_GUIDE_NEXT_ITEM},
    {WORLD, 1, GAMEPAD_START, TEXT_GUIDE_OPTIONS},
    {WORLD, 2, GAMEPAD_PAD_UP, TEXT_GUIDE_ALLY},
    {WORLD, 2, GAMEPAD_PAD_DOWN, TEXT_GUIDE_DROP},
    {WORLD, 2, GAMEPAD_PAD_LEFT, TEXT_GUIDE_PREVIOUS_FOE},
    {WORLD, 2, GAMEPAD_PAD_RIGHT, TEXT_GUIDE_NEXT_FOE},
    {WORLD, 2, GAMEPAD_START, TEXT_GUIDE_SCREENSHOT},
};

const Line* PickLine(uint32_t index, EInputGuide category) {
    const uint32_t modifier = FrameIsGamepadModifierActive(2) ? 2 : FrameIsGamepadModifierActive(1) ? 1 : 0;
    for (const Line& line : LINES)
        if (line.categories >> category & 1 && line.modifier == modifier && !index--) return &line;
    return nullptr;
}

// A row, with its index as child code. The glyph is on the side of the nearer screen edge.
class CRow final : public CUiPanel {
    enum { LEFT_TEXT = 1, RIGHT_TEXT };

public:
    void OnFrameCreate(EInputGuide category) {
        FrameIgnoreMouse(m_frame);
        m_category = category;
        AddText(LEFT_TEXT, CodedView(), {.styles = CTLTEXT_STYLE_VCENTER});
        AddText(RIGHT_TEXT, CodedView(), {.styles = CTLTEXT_STYLE_VCENTER | CTLTEXT_STYLE_RIGHT});
        FrameRegisterMsg(m_frame, FRAME_MSG_GAMEPAD_USER, FRAME_MSG_GAMEPAD_MAPPING,
                         FRAME_MSG_GAMEPAD_MODIFIER);
        Refresh();
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        desired = {ROW_SIZE.x, m_line ? ROW_SIZE.y : 0};
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        FrameSetPosSize(Child(LEFT_TEXT), {ROW_SIZE.x - TEXT_WIDTH, 0}, {TEXT_WIDTH, GLYPH_SIZE});
        FrameSetPosSize(Child(RIGHT_TEXT), {layout.size.x - ROW_SIZE.x, 0}, {TEXT_WIDTH, GLYPH_SIZE});
    }
    void OnFrameRect(const FrameMsgRectChanged& rect) override {
        const bool isOnLeft = FrameConvertPoint(m_frame, rect.size * 0.5f, {}).x < FrameGetScreenSize().x / 2;
        if (std::exchange(m_isOnLeft, isOnLeft) != isOnLeft) Refresh();
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!m_line || !update.HasLayer(FRAME_CONTENT_IMAGE)) return;
        const UiInputGlyph glyph = UiInputGetGamepadButtonImage(m_line->button);
        const float left = m_isOnLeft ? 0 : update.size.x - GLYPH_SIZE;
        FrameAddImage(m_frame, {left, 0, left + GLYPH_SIZE, GLYPH_SIZE}, glyph.list, glyph.image,
                      FRAME_CONTENT_IMAGE);
    }

    void OnMessage(FrameMsg& msg) override {
        if (msg.On(INPUT_GUIDE_MSG_SET_CATEGORY, [&](EInputGuide category) { m_category = category; }) ||
            msg.Is(FRAME_MSG_GAMEPAD_USER) || msg.Is(FRAME_MSG_GAMEPAD_MAPPING) ||
            msg.Is(FRAME_MSG_GAMEPAD_MODIFIER))
            Refresh();
    }

private:
    void Refresh() {
        m_line = FrameIsGamepadActive() ? PickLine(FrameGetChildCode(m_frame), m_category) : nullptr;
        CtlTextSetCodedText(Child(m_isOnLeft ? LEFT_TEXT : RIGHT_TEXT),
                            TextEncodeId(m_line ? m_line->text : TEXT_ID_EMPTY));
        CtlTextSetCodedText(Child(m_isOnLeft ? RIGHT_TEXT : LEFT_TEXT), TextEncodeId(TEXT_ID_EMPTY));
        FrameClearContent(m_frame);
        FrameInvalidateSize(m_frame);
    }

    EInputGuide m_category = {};
    const Line* m_line = nullptr;
    bool m_isOnLeft = true;
};
constinit const TFrameProc<EInputGuide> UiInputGuideRowProc = FrameProcOf<CRow>("UiInputGuideRow");

class CGuide final : public CFrameClass {
public:
    // A window's own guide stays above it when it is pressed.
    static FrameRecipe Base(EInputGuide category, uint32_t& styles) {
        if (category != INPUT_GUIDE_WINDOW) styles |= FRAME_STYLE_POPUP;
        return {};
    }

    void OnFrameCreate(EInputGuide category) {
        FrameIgnoreMouse(m_frame);
        for (uint32_t row = 0; row < ROWS; ++row)
            Create(row, UiInputGuideRowProc(category), FRAME_STYLE_MEASURED);
    }
    void Arrange(CFrameMargins& margins) override {
        for (uint32_t row = 0; row < ROWS; ++row) margins.PlaceRow(Child(row));
    }
    void OnMessage(FrameMsg& msg) override {
        if (!msg.Is(INPUT_GUIDE_MSG_SET_CATEGORY)) return;
        for (uint32_t row = 0; row < ROWS; ++row) FrameSendMsg(Child(row), msg);
    }
};

}  // namespace

constinit const TFrameProc<EInputGuide> UiInputGuideProc = FrameProcOf<CGuide>("UiInputGuide");

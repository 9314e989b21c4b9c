#include "Base/Rtl/Random.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Assets.h"
#include "Vq/Ui/Account/ActLoginDialogs.h"
#include "Vq/Ui/Account/ActPanel.h"
#include "Vq/Ui/Common/Assets.h"

namespace {

// The card, with its columns' letters above it and its rows' numbers beside it.
class CGrid final : public CFrameClass {
    static constexpr uint32_t SIDE = ACT_MATRIX_SIDE + 1;

public:
    void OnFrameCreate(const ActMatrixCells& asked) {
        for (uint32_t i = 1; i < SIDE; ++i) {
            m_signs[0][i] = static_cast<char16_t>(u'A' + i - 1);
            m_signs[i][0] = static_cast<char16_t>(u'0' + i);
        }
        char16_t number = u'1';
        for (const uint32_t cell : asked) {
            ASSERT(cell < ACT_MATRIX_SIDE * ACT_MATRIX_SIDE);
            m_signs[cell / ACT_MATRIX_SIDE + 1][cell % ACT_MATRIX_SIDE + 1] = number++;
        }
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        constexpr uint32_t headerColor = 0x7F0000FF, askedColor = 0x7F00FF00;
        const Coord2f size = update.size * (1.0f / SIDE);
        for (uint32_t row = 0; row < SIDE; ++row)
            for (uint32_t column = 0; column < SIDE; ++column) {
                const float left = static_cast<float>(column) * size.x,
                            top = static_cast<float>(SIDE - row) * size.y;
                const RectF cell = {left, top - size.y, left + size.x, top};
                const char16_t& sign = m_signs[row][column];
                if (sign && update.HasLayer(FRAME_CONTENT_CLIENT))
                    FrameAddColor(m_frame, cell, row && column ? askedColor : headerColor,
                                  FRAME_CONTENT_CLIENT);
                if (update.HasLayer(FRAME_CONTENT_IMAGE))
                    FrameAddArt(m_frame, cell, PICTURE_MATRIX_CELL, FRAME_CONTENT_IMAGE);
                if (sign && update.HasLayer(FRAME_CONTENT_TEXT))
                    FrameAddText(m_frame, {&sign, 1}, cell, {FRAME_TEXT_CENTER | FRAME_TEXT_VCENTER});
            }
    }

private:
    char16_t m_signs[SIDE][SIDE] = {};
};
constinit const TFrameProc<ActMatrixCells> GridProc = FrameProcOf<CGrid>("ActMatrixGrid");

constexpr TFrameNotify<char16_t> KEYPAD_NOTIFY_DIGIT;
constexpr TFrameNotify<> KEYPAD_NOTIFY_CLEAR;

// The digits change places, so that an onlooker can't tell them from where the player clicks.
class CKeypad final : public CActPanel {
    static constexpr uint32_t DIGITS = 10, CLEAR = DIGITS, COLUMNS = 3, ROWS = 4;
    static constexpr float KEY = 32;

public:
    void OnFrameCreate() {
        for (uint32_t digit = 0; digit < DIGITS; ++digit)
            AddButton(digit, TextEncodeId(TEXT_ID_NUMBER, digit), {.classFlags = UI_CTL_BTN_SMALL});
        AddButton(CLEAR, TEXT_MATRIX_CLEAR, {.classFlags = UI_CTL_BTN_SMALL});
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        desired = {KEY + (COLUMNS - 1) * GetPitch(), KEY + (ROWS - 1) * GetPitch()};
    }

    void OnFrameLayout(const FrameMsgLayout&) override {
        std::array<uint32_t, DIGITS> digits;
        std::iota(digits.begin(), digits.end(), 0);
        for (int32_t i = DIGITS - 1; i > 0; --i) std::swap(digits[i], digits[RandomGetRange(0, i + 1)]);
        const auto corner = [&](uint32_t place) {
            return Coord2f{static_cast<float>(place % COLUMNS),
                           static_cast<float>(ROWS - 1 - place / COLUMNS)} *
                   GetPitch();
        };
        for (uint32_t place = 0; place < DIGITS; ++place)
            FrameSetPosSize(Child(digits[place]), corner(place), {KEY, KEY});
        FrameSetPosSize(Child(CLEAR), corner(DIGITS), {KEY + GetPitch(), KEY});
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CTL_BTN_NOTIFY_CLICKED, [&] {
            if (notify.childCode == CLEAR) return FrameNotify(m_frame, KEYPAD_NOTIFY_CLEAR);
            FrameNotify(m_frame, KEYPAD_NOTIFY_DIGIT, static_cast<char16_t>(u'0' + notify.childCode));
        });
    }

private:
    float GetPitch() const { return KEY + std::round(FrameGetFontHeight(m_frame) / 2); }
};
constinit const TFrameProc<> KeypadProc = FrameProcOf<CKeypad>("ActMatrixKeypad");

class CMatrixCard final : public CActPanel {
    enum { TITLE, CANCEL, SUBMIT, ENTRY, HELP, GRID, KEYPAD };
    static constexpr size_t ENTRY_UNITS = 32;

public:
    void OnFrameCreate(const ActMatrixCells& asked) {
        AddText(TITLE, TEXT_MATRIX_TITLE, {.textStyle = TEXT_STYLE_HEADER1});
        AddText(HELP, TEXT_MATRIX_HELP);
        Create(GRID, GridProc(asked));
        Create(KEYPAD, KeypadProc());
        CtlEditSetMaxLength(AddPasswordEdit(ENTRY, u"Entry"), ENTRY_UNITS);
        AddButton(CANCEL, TEXT_CANCEL, {.styles = CTL_BTN_STYLE_CANCEL, .name = u"BtnCancel"});
        AddButton(SUBMIT, TEXT_SUBMIT, {.styles = CTL_BTN_STYLE_DEFAULT, .name = u"BtnSubmit"});
        UpdateControls();
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr FrameLength card = FrameExactly(256), button = FrameExactly(120),
                              column = FrameExactly(200);
        constexpr uint32_t down = FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_Y;
        const float gap = FrameGetFontHeight(m_frame) / 2;
        margins.Shrink(gap, FRAME_MARGINS_EDGES);
        margins.Place(Child(TITLE), down | FRAME_MARGINS_LEFT);
        margins.Place(Child(CANCEL), FRAME_MARGINS_BOTTOM | FRAME_MARGINS_LEFT, {button});
        margins.Place(Child(SUBMIT), FRAME_MARGINS_BOTTOM | FRAME_MARGINS_RIGHT | FRAME_MARGINS_CONSUME_Y,
                      {button});
        margins.Shrink(gap, FRAME_MARGINS_TOP | FRAME_MARGINS_BOTTOM);
        margins.Place(Child(GRID), FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_X,
                      {card, card});
        margins.Shrink(2 * gap, FRAME_MARGINS_LEFT);
        for (const uint32_t code : {HELP, ENTRY}) {
            margins.Place(Child(code), down | FRAME_MARGINS_LEFT, {column});
            margins.Shrink(gap, FRAME_MARGINS_TOP);
        }
        margins.Place(Child(KEYPAD), down | FRAME_MARGINS_CENTER);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ENTRY, CTL_EDIT_NOTIFY_CHANGED, [&] { UpdateControls(); });
        notify.On(KEYPAD, KEYPAD_NOTIFY_DIGIT, [&](char16_t digit) { Append(digit); });
        notify.On(KEYPAD, KEYPAD_NOTIFY_CLEAR, [&] { SetEntry({}); });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameNotify(m_frame, ACT_MATRIX_NOTIFY_CANCELED); });
        notify.On(SUBMIT, CTL_BTN_NOTIFY_CLICKED, [&] {
            const CSecret answer = CtlEditGetSecret(Child(ENTRY));
            SetEntry({});
            FrameNotify(m_frame, ACT_MATRIX_NOTIFY_ANSWERED, answer);
        });
    }

private:
    void UpdateControls() override { Enable(SUBMIT, CtlEditGetTextLength(Child(ENTRY))); }

    void SetEntry(std::u16string_view text) {
        CtlEditSetText(Child(ENTRY), text);
        UpdateControls();
    }

    // The edit box cuts off what is too long.
    void Append(char16_t digit) {
        std::array<char16_t, ENTRY_UNITS> units;
        const size_t length = CtlEditGetSecret(Child(ENTRY)).View().copy(units.data(), ENTRY_UNITS - 1);
        units[length] = digit;
        SetEntry({units.data(), length + 1});
        MemWipe(std::as_writable_bytes(std::span(units)));
    }
};

}  // namespace

constinit const TFrameProc<ActMatrixCells> ActDlgMatrixCardProc =
    FrameProcOf<CMatrixCard>("ActDlgMatrixCard");

#include "Tests/UiTest/UiPlayer.h"

#include "Base/Os/Window/ImeText.h"
#include "Base/Rtl/Math.h"
#include "Base/Rtl/Str.h"
#include "Engine/Frame/Draw/IFrameDraw.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

constexpr uint32_t PAD_USER = 0;
constexpr std::pair<uint32_t, uint32_t> MODIFIER_KEYS[] = {
    {KEY_MODIFIER_ALT, KEY_ALT}, {KEY_MODIFIER_CTRL, KEY_CTRL}, {KEY_MODIFIER_SHIFT, KEY_SHIFT}};

uint32_t GetKeyOf(char16_t character) {
    const uint32_t upper = StrCharToUpper(character);
    if ((upper >= KEY_A && upper <= KEY_Z) || (upper >= KEY_0 && upper <= KEY_9)) return upper;
    return character == u' ' ? KEY_SPACE : KEY_EXTRA;
}

// Mostly in a frame, since chance alone would seldom find a small one.
Coord2f ChoosePoint(const std::function<uint32_t(uint32_t)>& choose) {
    const std::span<Frame* const> frames = IFrameDrawGetOrder();
    if (frames.empty()) return {};
    const RectF rect = frames[choose(static_cast<uint32_t>(frames.size()))]->rects.frame;
    const auto between = [&](float low, float high) {
        constexpr float shares[] = {0.002f, 0.03f, 0.25f, 0.5f, 0.75f, 0.97f, 0.998f, 1.2f};
        return std::lerp(low, high, shares[choose(std::size(shares))]);
    };
    return {between(rect.x0, rect.x1), between(rect.y0, rect.y1)};
}

}  // namespace

uint32_t CUiPlayer::GetModifiers() const {
    uint32_t modifiers = 0;
    for (const auto& [modifier, key] : MODIFIER_KEYS)
        if (m_keys.contains(key)) modifiers |= modifier;
    return modifiers;
}

InputMouse CUiPlayer::MakeMouse(uint32_t button, uint32_t flags) const {
    return {button, flags, m_mouse.x, m_mouse.y, m_mouseButtons, GetModifiers()};
}

void CUiPlayer::MouseMove(Coord2f point) {
    const Coord2f way = FrameNormalizePoint(point) - m_mouse;
    m_mouse = FrameNormalizePoint(point);
    if (m_mouseButtons)
        InputPost(INPUT_MOUSE_DELTA, {BUTTONS, 0, way.x, way.y, m_mouseButtons, GetModifiers()});
    Play(INPUT_MOUSE_MOVE, MakeMouse(BUTTONS));
}

void CUiPlayer::MouseDown(uint32_t button, bool isDoubleClick) {
    m_mouseButtons |= 1u << button;
    Play(INPUT_MOUSE_DOWN, MakeMouse(button, isDoubleClick ? INPUT_MOUSE_DOUBLE_CLICK : 0));
}

void CUiPlayer::MouseUp(uint32_t button) {
    m_mouseButtons &= ~(1u << button);
    Play(INPUT_MOUSE_UP, MakeMouse(button));
}

void CUiPlayer::MouseWheel(float notches) {
    Play(INPUT_MOUSE_WHEEL,
         {notches * INPUT_WHEEL_NOTCH, 0, m_mouse.x, m_mouse.y, m_mouseButtons, GetModifiers()});
}

void CUiPlayer::MouseLeave() { Play(INPUT_MOUSE_LEAVE); }

void CUiPlayer::ClickAt(Coord2f point, uint32_t button) {
    MouseMove(point);
    MouseDown(button);
    MouseUp(button);
}

void CUiPlayer::KeyDown(uint32_t key) {
    const bool repeats = !m_keys.insert(key).second;
    Play(INPUT_KEY_DOWN, {key, repeats, GetModifiers()});
}

void CUiPlayer::KeyUp(uint32_t key) {
    m_keys.erase(key);
    Play(INPUT_KEY_UP, {key, 0, GetModifiers()});
}

void CUiPlayer::Key(uint32_t key, uint32_t modifiers) {
    for (const auto& [modifier, modifierKey] : MODIFIER_KEYS)
        if (modifiers & modifier) KeyDown(modifierKey);
    KeyDown(key);
    KeyUp(key);
    for (const auto& [modifier, modifierKey] : MODIFIER_KEYS)
        if (modifiers & modifier) KeyUp(modifierKey);
}

void CUiPlayer::Type(std::u16string_view text) {
    for (const char16_t character : text) {
        const uint32_t key = GetKeyOf(character);
        const bool isCapital = character >= u'A' && character <= u'Z';
        const uint32_t modifiers = GetModifiers() | (isCapital ? uint32_t{KEY_MODIFIER_SHIFT} : 0);
        InputPost(INPUT_KEY_DOWN, {key, 0, modifiers});
        InputPost(INPUT_CHAR, {character, 0, modifiers});
        Play(INPUT_KEY_UP, {key, 0, GetModifiers()});
    }
}

void CUiPlayer::Compose(std::u16string_view text) {
    const auto end = static_cast<uint32_t>(text.size());
    ImeComposition composition = {end, end, 1, 0, std::u16string(text), {}};
    if (end) composition.runs.Add({0, end, IME_ATTRIBUTE_INPUT});
    ImeTextPostComposition(std::move(composition));
    Step();
}

void CUiPlayer::Commit(std::u16string_view text) {
    Compose({});
    for (const char16_t character : text) InputPost(INPUT_IME_CHAR, {character, 0, 0});
    Step();
}

void CUiPlayer::PadDown(uint32_t button) {
    m_padButtons.insert(button);
    Play(INPUT_GAMEPAD_DOWN, {PAD_USER, button});
}

void CUiPlayer::PadUp(uint32_t button) {
    m_padButtons.erase(button);
    Play(INPUT_GAMEPAD_UP, {PAD_USER, button});
}

void CUiPlayer::Pad(uint32_t button) {
    PadDown(button);
    PadUp(button);
}

void CUiPlayer::PadStick(uint32_t axis, Coord2f tilt) {
    Play(INPUT_GAMEPAD_AXIS, {PAD_USER, axis, tilt.x, tilt.y});
}

void CUiPlayer::PadUnplug() {
    m_padButtons.clear();
    Play(INPUT_GAMEPAD_DISCONNECTED, {PAD_USER});
}

InputTouch CUiPlayer::MakeTouch(uint32_t contact) const {
    const Coord2f position = m_fingers.at(contact);
    return {contact, position.x, position.y, 1, GetModifiers()};
}

void CUiPlayer::TouchDown(Coord2f point, uint32_t contact) {
    m_fingers[contact] = FrameNormalizePoint(point);
    Play(INPUT_TOUCH_DOWN, MakeTouch(contact));
}

void CUiPlayer::TouchMove(Coord2f point, uint32_t contact) {
    m_fingers.at(contact) = FrameNormalizePoint(point);
    Play(INPUT_TOUCH_MOVE, MakeTouch(contact));
}

void CUiPlayer::TouchUp(uint32_t contact) {
    Play(INPUT_TOUCH_UP, MakeTouch(contact));
    m_fingers.erase(contact);
}

void CUiPlayer::TouchCancel(uint32_t contact) {
    Play(INPUT_TOUCH_CANCEL, MakeTouch(contact));
    m_fingers.erase(contact);
}

void CUiPlayer::PlayAtRandom(const std::function<uint32_t(uint32_t)>& choose) {
    const auto pick = [&](std::initializer_list<uint32_t> choices) {
        return choices.begin()[choose(static_cast<uint32_t>(choices.size()))];
    };
    const auto tilt = [&] { return static_cast<float>(choose(3)) - 1; };
    enum {
        CLICK,
        MOVE,
        BUTTON,
        WHEEL,
        LEAVE,
        KEY,
        HOLD_KEY,
        TYPE,
        COMPOSE,
        PAD,
        STICK,
        UNPLUG,
        TOUCH,
        PAUSE
    };
    switch (pick({CLICK, CLICK, MOVE, MOVE, BUTTON, BUTTON, WHEEL, LEAVE, KEY, HOLD_KEY, TYPE, COMPOSE, PAD,
                  PAD, STICK, UNPLUG, TOUCH, TOUCH, PAUSE})) {
        case CLICK: return ClickAt(ChoosePoint(choose));
        case MOVE: return MouseMove(ChoosePoint(choose));
        case BUTTON: {
            const uint32_t button = pick({MOUSE_LEFT, MOUSE_LEFT, MOUSE_RIGHT, MOUSE_MIDDLE, MOUSE_EXTRA_1});
            return m_mouseButtons >> button & 1 ? MouseUp(button) : MouseDown(button, choose(2));
        }
        case WHEEL: return MouseWheel(tilt());
        case LEAVE: return MouseLeave();
        case KEY:
            return Key(
                pick({KEY_ESCAPE, KEY_RETURN, KEY_TAB, KEY_SPACE, KEY_BACKSPACE, KEY_DELETE, KEY_LEFT,
                      KEY_RIGHT, KEY_UP, KEY_DOWN, KEY_HOME, KEY_END, KEY_PAGE_UP, KEY_PAGE_DOWN, KEY_F1}));
        case HOLD_KEY: {
            const uint32_t key = pick({KEY_SHIFT, KEY_CTRL, KEY_A, KEY_DOWN});
            return m_keys.contains(key) && choose(4) ? KeyUp(key) : KeyDown(key);
        }
        case TYPE:
            return Type(std::u16string(1, static_cast<char16_t>(pick({u'a', u'Z', u'7', u' ', u'<', u'é'}))));
        case COMPOSE: return choose(2) ? Compose(u"かな") : Commit(u"カナ");
        case PAD: {
            const uint32_t button =
                pick({GAMEPAD_BOTTOM, GAMEPAD_RIGHT, GAMEPAD_TOP, GAMEPAD_LEFT_SHOULDER, GAMEPAD_PAD_LEFT,
                      GAMEPAD_PAD_RIGHT, GAMEPAD_PAD_UP, GAMEPAD_PAD_DOWN});
            return m_padButtons.contains(button) ? PadUp(button) : PadDown(button);
        }
        case STICK: {
            const uint32_t axis = pick({GAMEPAD_AXIS_LEFT_STICK, GAMEPAD_AXIS_RIGHT_STICK});
            return PadStick(axis, {tilt(), tilt()});
        }
        case UNPLUG: return PadUnplug();
        case TOUCH: {
            const uint32_t contact = choose(2);
            if (!m_fingers.contains(contact)) return TouchDown(ChoosePoint(choose), contact);
            if (choose(2)) return TouchMove(ChoosePoint(choose), contact);
            return choose(4) ? TouchUp(contact) : TouchCancel(contact);
        }
        default: return Step(pick({100, 600, 2500}));
    }
}

void CUiPlayer::ReleaseAll() {
    while (m_mouseButtons) MouseUp(MathLowBitPos(m_mouseButtons));
    while (!m_keys.empty()) KeyUp(*m_keys.begin());
    while (!m_fingers.empty()) TouchUp(m_fingers.begin()->first);
    Compose({});
    PadUnplug();
}

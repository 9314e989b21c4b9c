#include "Tests/Vq/Main/Player/Hand.h"

#include "Base/Rtl/Random.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Tests/Vq/Ui/Game/Fixture/Items.h"
#include "Vq/Ui/Game/Controls/GmCtlPersonRow.h"

namespace {

// What somebody needs to see a thing, and to press the button over it.
constexpr float SECONDS_TO_AIM = 0.3f, SECONDS_TO_PRESS = 0.1f, SECONDS_TO_READ = 0.5f;

}  // namespace

const CHand::Mistake* CHand::FindMistake(EMistake kind) const {
    for (const Mistake& mistake : m_mistakes)
        if (mistake.kind == kind && mistake.IsIn(m_act - 1)) return &mistake;
    return nullptr;
}

void CHand::Begin() {
    ++m_act;
    if (const Mistake* late = FindMistake(MISTAKE_LATE))
        m_session.stage.client.sandbox->game->GetLine().delayMs = 100 * (1 + late->seed % 3);
    if (const Mistake* cleo = FindMistake(MISTAKE_CLEO)) {
        CContextRandom random(cleo->seed);
        m_session.HearCleo([&](uint32_t count) { return random.GetUnsigned() % count; });
    }
    if (FindMistake(MISTAKE_ESCAPE)) m_ui.Key(KEY_ESCAPE);
    if (const Mistake* chat = FindMistake(MISTAKE_CHAT)) {
        if (chat->seed % 2) m_ui.Key(KEY_RETURN);
        m_ui.Type(u"who sells wool");
        m_ui.Key(KEY_RETURN);
    }
}

std::optional<UiTarget> CHand::Look(const Find& find) {
    for (uint32_t tries = 0; tries < 20; ++tries) {
        for (const UiTarget& target : find())
            if (FrameIsEnabled(target) && target.IsReachable()) return target;
        m_session.stage.Wait(0.1f);
    }
    return {};
}

// A finger tells by itself what a double tap is.
void CHand::Down(Coord2f point, bool isDouble) {
    if (m_device == HAND_FINGER) return m_ui.TouchDown(point);
    m_ui.MouseMove(point);
    m_ui.MouseDown(MOUSE_LEFT, isDouble);
}
void CHand::MoveTo(Coord2f point) { m_device == HAND_FINGER ? m_ui.TouchMove(point) : m_ui.MouseMove(point); }
void CHand::Up() { m_device == HAND_FINGER ? m_ui.TouchUp() : m_ui.MouseUp(); }

void CHand::PressAt(Coord2f point, bool isDouble) {
    Down(point, isDouble);
    if (const Mistake* slip = FindMistake(MISTAKE_SLIP))
        MoveTo(point +
               Coord2f{static_cast<float>(slip->seed % 9) - 4, static_cast<float>(slip->seed / 9 % 9) - 4});
    Up();
}

bool CHand::Click(const Find& find, bool isDouble) {
    Begin();
    const std::optional<UiTarget> target = Look(find);
    if (!target) return false;
    const Coord2f point = target->GetPoint();
    if (m_device == HAND_MOUSE) m_ui.MouseMove(point);
    m_ui.Wait(SECONDS_TO_PRESS);
    PressAt(point);
    if (isDouble) {
        m_ui.Wait(SECONDS_TO_PRESS);
        PressAt(point, true);
    }
    m_ui.Wait(SECONDS_TO_AIM);
    return true;
}

CHand::Find CHand::FindThing(const Ware& ware) {
    return [this, ware]() -> TArray<UiTarget> {
        if (!m_session.IsPlaying()) return {};
        for (const Bag& bag : OwnerGet(m_session.stage.client.GetPlayer()).bags)
            for (const Held& held : bag.slots)
                if (bag.bagSlot != ITEM_BAG_SLOTS && held.ware.IsLike(ware))  // not what she wears
                    if (const FrameId place = FindPlaceOf(held.id)) return {UiTarget(m_ui, place)};
        return {};
    };
}

CHand::Find CHand::FindPath(std::string_view path) {
    return [this, path] { return m_ui.Shows(path) ? TArray{m_ui.Find(path)} : TArray<UiTarget>(); };
}
CHand::Find CHand::FindText(std::u16string_view text, std::string_view page) {
    return [this, text = std::u16string(text), page] {
        TArray<UiTarget> found = m_ui.FindAllTexts(text);
        if (page.empty()) return found;
        const FrameId parent = m_ui.Shows(page) ? m_ui.Find(page) : FrameId();
        found.RemoveIf([&](FrameId frame) { return !parent || !FrameContains(parent, frame); });
        return found;
    };
}

bool CHand::Read() {
    m_ui.Wait(SECONDS_TO_READ);
    return true;
}
bool CHand::Click(std::string_view path) { return Click(FindPath(path)); }
bool CHand::ClickMenuOf(std::u16string_view name, std::string_view page) {
    return Click([this, find = FindText(name, page)] {
        TArray<UiTarget> menus;
        for (const FrameId shown : find())
            if (const FrameId menu = FrameGetChild(FrameGetParent(shown), GM_CTL_PERSON_ROW_MENU))
                menus.Emplace(m_ui, menu);
        return menus;
    });
}
bool CHand::ClickText(std::u16string_view text, std::string_view page) { return Click(FindText(text, page)); }
bool CHand::ClickText(TextId text) { return ClickText(m_ui.Decode(TextEncodeId(text))); }
bool CHand::ClickThing(const Ware& ware) { return Click(FindThing(ware)); }
bool CHand::UseThing(const Ware& ware) { return Click(FindThing(ware), true); }

bool CHand::Drag(const Find& find, std::string_view path, uint32_t key) {
    Begin();
    const std::optional<UiTarget> thing = Look(find);
    if (!thing || !m_ui.Shows(path)) return false;
    const Coord2f start = thing->GetPoint(), way = m_ui.Find(path).GetPoint() - start;
    if (m_device == HAND_MOUSE) m_ui.MouseMove(start);
    m_ui.Wait(SECONDS_TO_PRESS);
    if (key) m_ui.KeyDown(key);
    Down(start);
    for (const float share : {0.25f, 0.5f, 1.0f}) MoveTo(start + way * share);
    m_ui.Wait(SECONDS_TO_AIM);
    Up();
    if (key) m_ui.KeyUp(key);
    m_ui.Wait(SECONDS_TO_AIM);
    return true;
}
bool CHand::Drag(std::string_view from, std::string_view to) { return Drag(FindPath(from), to); }
bool CHand::DragThing(const Ware& ware, std::string_view path, uint32_t key) {
    return Drag(FindThing(ware), path, key);
}

bool CHand::Press(uint32_t command) {
    Begin();
    m_session.stage.Command(command);
    m_ui.Wait(SECONDS_TO_AIM);
    return true;
}

bool CHand::Type(std::u16string_view text) {
    Begin();
    if (!FrameGetFocus()) return false;  // he sees no cursor
    m_ui.Key(KEY_A, KEY_MODIFIER_CTRL);
    m_ui.Type(text);
    return true;
}

bool CHand::Confirm() {
    Begin();
    m_ui.Key(KEY_RETURN);
    m_ui.Wait(SECONDS_TO_AIM);
    return true;
}

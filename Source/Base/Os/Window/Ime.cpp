#include "Base/Os/Window/Ime.h"

#include <algorithm>

#include "Base/Os/Window/Desktop.h"
#include "Base/Os/Window/ImeText.h"
#include "Base/Rtl/Log.h"

namespace {

// Marks a composition that still has to be put into the text. Such events never leave the queue like this.
constexpr uint32_t COMPOSING_ALONE = 2;

struct EditText {
    std::u16string text;
    uint32_t cursor = 0, start = 0, end = 0;
    bool composing = false;
    uint32_t compositionStart = 0, compositionLength = 0;

    void Clamp() {
        const auto size = static_cast<uint32_t>(text.size());
        for (uint32_t* position : {&cursor, &start, &end}) *position = std::min(*position, size);
    }
    void Select(uint32_t position) { cursor = start = end = position; }
    void Insert(char16_t character) {
        text.replace(start, end - start, 1, character);
        Select(start + 1);
    }
    // Returns where the composition is, or was.
    uint32_t Compose(std::u16string_view composition) {
        if (!composing) {
            if (composition.empty()) return cursor;
            text.erase(start, end - start);
            compositionStart = start;
            compositionLength = 0;
        }
        // Not in Clamp: the edit box may tell a text from before the composition of which it is about to
        // hear.
        compositionStart = std::min(compositionStart, static_cast<uint32_t>(text.size()));
        text.replace(compositionStart, compositionLength, composition);
        compositionLength = static_cast<uint32_t>(composition.size());
        composing = !composition.empty();
        return compositionStart;
    }
};

struct ImeState {
    bool enabled = false;
    // Whether the player has a method: the system doesn't say so until it first composes.
    bool composes = false;
    EditText told;  // as the edit box has it
    EditText next;  // as it will have it after the events that were handed out since
};
ImeState s_ime;

void TellMode() {
    const EImeLanguage language = s_ime.enabled ? IME_LANG_OTHER : IME_LANG_NONE;
    InputPost(INPUT_IME_MODE, {0, s_ime.enabled && s_ime.composes, language});
}

void SetEnabled(bool enabled) {
    if (s_ime.enabled == enabled) return;
    ImeCancelComposition();
    s_ime.enabled = enabled;
    if (CDesktop* desktop = CDesktop::Get()) desktop->GetKeyboard().SetImeEnabled(enabled);
    TellMode();
}

// The edit box hears of the end too, with its text as it is then.
void EndComposition() {
    s_ime.next = s_ime.told;
    if (CDesktop* desktop = CDesktop::Get()) desktop->GetKeyboard().ClearComposition();
    ImeTextPostComposition({});
}

}  // namespace

void ImeEnable() { SetEnabled(true); }
void ImeDisable() { SetEnabled(false); }

void ImeSetText(std::u16string_view text) {
    s_ime.told.text = text;
    s_ime.told.Clamp();
    s_ime.next = s_ime.told;
}

void ImeSetSelection(uint32_t cursor, uint32_t oneEnd, uint32_t otherEnd) {
    s_ime.told.cursor = cursor;
    s_ime.told.start = std::min(oneEnd, otherEnd);
    s_ime.told.end = std::max(oneEnd, otherEnd);
    s_ime.told.Clamp();
    s_ime.next = s_ime.told;
}

void ImeSetRect(const RectI& rect) {
    if (CDesktop* desktop = CDesktop::Get()) desktop->GetKeyboard().SetTextRect(rect);
}

void ImeCancelComposition() {
    if (!s_ime.told.composing) return;
    s_ime.told.Select(s_ime.told.Compose({}));
    EndComposition();
}

void ImeCompleteComposition() {
    if (!s_ime.told.composing) return;
    s_ime.told.Select(s_ime.told.compositionStart + s_ime.told.compositionLength);
    s_ime.told.Clamp();
    s_ime.told.composing = false;
    EndComposition();
}

void ImeCloseCandidateList() {}
void ImeSelectCandidate(uint32_t) {}
void ImeSetCandidatePage(uint32_t) {}

bool OsInputOskShow(const RectI& textRect) {
    CDesktop* desktop = CDesktop::Get();
    if (desktop && desktop->GetKeyboard().ShowOnScreen(textRect)) return true;
    LogPrintf(LOG_DEBUG, "not supported: OsInputOskShow");
    return false;
}

void OsInputOskHide() {
    if (CDesktop* desktop = CDesktop::Get()) desktop->GetKeyboard().HideOnScreen();
}

void ImeTextPostComposition(ImeComposition composition) {
    if (!composition.text.empty() && !std::exchange(s_ime.composes, true)) TellMode();
    composition.composing = COMPOSING_ALONE;
    InputPost(INPUT_IME_COMPOSITION, composition);
}

void ImeTextBeginRound() { s_ime.next = s_ime.told; }

void ImeTextFollow(InputEvent& event) {
    EditText& next = s_ime.next;
    const InputChar* typed = event.Get(INPUT_CHAR);
    if (!typed) typed = event.Get(INPUT_IME_CHAR);
    if (typed && s_ime.enabled) next.Insert(static_cast<char16_t>(typed->character));

    auto* composition =
        event.id == INPUT_IME_COMPOSITION.id ? std::get_if<ImeComposition>(&event.record) : nullptr;
    if (!composition || composition->composing != COMPOSING_ALONE) return;
    // The end of one that the edit box has ended itself leaves the selection that was made since.
    const bool changes = next.composing || !composition->text.empty();
    const uint32_t start = next.Compose(composition->text);
    composition->cursor += start;
    composition->anchor += start;
    for (ImeRun& run : composition->runs) run.first += start, run.end += start;
    composition->composing = next.composing;
    composition->text = next.text;
    if (changes) next.Select(composition->cursor);
    // The edit box takes this text over.
    s_ime.told = next;
}

// What an edit box holds: a text, its cursor and selection, and an input method's composition in it. It knows
// nothing of frames.
//
//     CEditText name(CTL_EDIT_STYLE_ALPHA | CTL_EDIT_STYLE_MULTIWORD | CTL_EDIT_STYLE_CAPITALIZE);
//     name.Paste(u"old  MILL 2");                                                       "Old Mill "
//
// Whatever is done to it, the text keeps to the maximum and, outside a composition, to the filter, and no
// position lies beyond it or inside a surrogate pair. Memory that it leaves is wiped, for it may be a
// password.
#pragma once

#include "Base/Os/Window/Input.h"
#include "Engine/Controls/Edit/CtlEditStyle.h"

// The nearest place for a cursor that isn't after the position, and the places on either side of one.
size_t EditSnap(std::u16string_view text, size_t position);
size_t EditGetPrevious(std::u16string_view text, size_t position);
size_t EditGetNext(std::u16string_view text, size_t position);

class CEditText {
public:
    explicit CEditText(uint32_t styles) : m_styles(styles) {}
    CEditText(const CEditText&) = delete;
    CEditText& operator=(const CEditText&) = delete;
    ~CEditText();

    std::u16string_view Get() const { return m_text; }
    // Without the blank that waits for another word.
    std::u16string_view GetTrimmed() const;
    // How much may still be put in the selection's place.
    size_t GetRoom() const { return m_maxLength - m_text.size() + GetSelected().size(); }

    size_t GetCursor() const { return m_cursor; }
    size_t GetAnchor() const { return m_anchor; }
    bool HasSelection() const { return m_cursor != m_anchor; }
    std::u16string_view GetSelected() const { return Get().substr(GetStart(), GetEnd() - GetStart()); }

    void Select(size_t cursor, size_t anchor);
    void SelectAll() { Select(m_text.size(), 0); }
    void SelectWord();
    // Unless they extend the selection, these end it.
    void MoveTo(size_t position, bool extend) { Select(position, extend ? m_anchor : position); }
    void MoveLeft(bool byWord, bool extend);
    void MoveRight(bool byWord, bool extend);

    void Set(std::u16string_view text);
    void SetMaxLength(size_t length);
    // Whether it went in. The first half of a surrogate pair waits for the second.
    bool Type(char16_t unit);
    void Paste(std::u16string_view text);
    // The selection, or else a character.
    void DeleteBack();
    void DeleteForward();

    // Takes the input method's word for the whole text. What is too long is missing from the composition.
    void Compose(const ImeComposition& composition);
    // The composed text stays, or is taken out.
    void CompleteComposition();
    void CancelComposition();
    bool IsComposing() const { return m_isComposing; }
    bool IsWholeSelected() const { return m_isComposing && m_isWholeSelected; }
    std::span<const ImeRun> GetRuns() const { return m_runs; }

private:
    size_t GetStart() const { return std::min(m_cursor, m_anchor); }
    size_t GetEnd() const { return std::max(m_cursor, m_anchor); }
    size_t FindWordStart() const;
    size_t FindWordEnd() const;
    ImeRun GetComposedRange() const;

    // What goes in for the unit; 0 for nothing.
    char16_t Filter(char16_t unit, char16_t before, char16_t after) const;
    void FilterAll();
    // After an edit that has left the characters fit for the filter, but perhaps with other neighbours.
    void FilterWords();
    void Replace(size_t first, size_t end, std::u16string_view text);
    void ReplaceSelection(std::u16string_view text);
    // Positions behind them move up.
    void Remove(size_t first, size_t end);
    void CutToMaximum(size_t end);

    const uint32_t m_styles;
    std::u16string m_text;
    size_t m_maxLength = 0xFFFE;
    size_t m_cursor = 0, m_anchor = 0;
    char16_t m_waitingSurrogate = 0;
    bool m_isComposing = false, m_isWholeSelected = false;
    TArray<ImeRun> m_runs;
};

#include "Engine/Controls/Edit/EditText.h"

#include "Base/Crypt/Crypt.h"
#include "Base/Rtl/Str.h"

namespace {

bool IsLead(char16_t unit) { return (unit & 0xFC00) == 0xD800; }
bool IsTrail(char16_t unit) { return (unit & 0xFC00) == 0xDC00; }
bool IsBlank(char16_t unit) { return unit == u' ' || (unit >= u'\t' && unit <= u'\r'); }
bool IsControl(char16_t unit) { return unit < u' ' || unit == 0x7F; }

char16_t ChangeCase(char16_t unit, uint32_t caseStyle, bool startsWord) {
    if (!caseStyle) return unit;
    if (caseStyle == CTL_EDIT_STYLE_UPPERCASE || (caseStyle == CTL_EDIT_STYLE_CAPITALIZE && startsWord))
        return StrCharToUpper(unit);
    return unit >= u'A' && unit <= u'Z' ? StrCharToLower(unit) : unit;
}

}  // namespace

size_t EditSnap(std::u16string_view text, size_t position) {
    if (position >= text.size()) return text.size();
    return position - (position && IsLead(text[position - 1]) && IsTrail(text[position]));
}

size_t EditGetPrevious(std::u16string_view text, size_t position) {
    return position ? EditSnap(text, position - 1) : 0;
}

size_t EditGetNext(std::u16string_view text, size_t position) {
    const size_t next = EditSnap(text, position + 1);
    return next > position ? next : EditSnap(text, position + 2);
}

CEditText::~CEditText() { MemWipe(m_text); }

std::u16string_view CEditText::GetTrimmed() const {
    return Get().substr(0, m_text.size() - (m_styles & CTL_EDIT_STYLE_MULTIWORD && m_text.ends_with(u' ')));
}

// The selection

void CEditText::Select(size_t cursor, size_t anchor) {
    m_cursor = EditSnap(m_text, cursor);
    m_anchor = EditSnap(m_text, anchor);
}

// A password is one word, so that the cursor doesn't show where its blanks are.
size_t CEditText::FindWordStart() const {
    if (m_styles & CTL_EDIT_STYLE_PASSWORD) return 0;
    size_t at = m_cursor;
    while (at && IsBlank(m_text[at - 1])) --at;
    while (at && !IsBlank(m_text[at - 1])) --at;
    return at;
}

size_t CEditText::FindWordEnd() const {
    if (m_styles & CTL_EDIT_STYLE_PASSWORD) return m_text.size();
    size_t at = m_cursor;
    while (at < m_text.size() && !IsBlank(m_text[at])) ++at;
    while (at < m_text.size() && IsBlank(m_text[at])) ++at;
    return at;
}

void CEditText::SelectWord() {
    // Before a word's first letter that word is meant, and not the one before too.
    if (m_cursor < m_text.size() && !IsBlank(m_text[m_cursor])) m_cursor = EditGetNext(m_text, m_cursor);
    Select(FindWordEnd(), FindWordStart());
}

void CEditText::MoveLeft(bool byWord, bool extend) {
    if (byWord) return MoveTo(FindWordStart(), extend);
    MoveTo(HasSelection() && !extend ? GetStart() : EditGetPrevious(m_text, m_cursor), extend);
}

void CEditText::MoveRight(bool byWord, bool extend) {
    if (byWord) return MoveTo(FindWordEnd(), extend);
    MoveTo(HasSelection() && !extend ? GetEnd() : EditGetNext(m_text, m_cursor), extend);
}

// Edits

void CEditText::Set(std::u16string_view text) {
    Replace(0, m_text.size(), text);
    MoveTo(m_text.size(), false);
    m_isComposing = false;
    m_runs.Clear();
    FilterAll();
    CutToMaximum(m_text.size());
}

void CEditText::SetMaxLength(size_t length) {
    m_maxLength = length;
    CutToMaximum(m_text.size());
}

bool CEditText::Type(char16_t unit) {
    const char16_t lead = std::exchange(m_waitingSurrogate, IsLead(unit) ? unit : 0);
    if (IsLead(unit) || (IsTrail(unit) && !lead)) return false;
    const char16_t before = GetStart() ? m_text[GetStart() - 1] : 0;
    const char16_t units[] = {lead, Filter(unit, before, m_text[GetEnd()])};
    const std::u16string_view character = std::u16string_view(units, 2).substr(!IsTrail(unit));
    if (!units[1] || character.size() > GetRoom()) return false;
    ReplaceSelection(character);
    FilterWords();
    return true;
}

void CEditText::Paste(std::u16string_view text) {
    ReplaceSelection(text.substr(0, EditSnap(text, GetRoom())));
    FilterAll();
}

void CEditText::DeleteBack() {
    if (!HasSelection()) m_anchor = EditGetPrevious(m_text, m_cursor);
    Remove(GetStart(), GetEnd());
    FilterWords();
}

void CEditText::DeleteForward() {
    if (!HasSelection()) m_anchor = EditGetNext(m_text, m_cursor);
    Remove(GetStart(), GetEnd());
    FilterWords();
}

// Compositions

void CEditText::Compose(const ImeComposition& composition) {
    Replace(0, m_text.size(), composition.text);
    std::ranges::replace(m_text, u'\0', u' ');
    Select(composition.cursor, composition.anchor);
    m_isComposing = composition.composing;
    m_isWholeSelected = composition.wholeSelected;
    m_runs.Clear();
    if (m_isComposing)
        for (const ImeRun& run : composition.runs) {
            const auto first = static_cast<uint32_t>(EditSnap(m_text, run.first));
            const auto end = static_cast<uint32_t>(EditSnap(m_text, run.end));
            if (first < end) m_runs.Add({first, end, std::min<uint32_t>(run.attribute, IME_ATTRIBUTE_ERROR)});
        }
    FilterAll();
    CutToMaximum(GetComposedRange().end);
}

ImeRun CEditText::GetComposedRange() const {
    const auto cursor = static_cast<uint32_t>(m_cursor);
    ImeRun range = m_runs.IsEmpty() ? ImeRun{cursor, cursor, 0} : m_runs[0];
    for (const ImeRun& run : m_runs)
        range = {std::min(range.first, run.first), std::max(range.end, run.end), 0};
    return range;
}

void CEditText::CompleteComposition() {
    if (!std::exchange(m_isComposing, false)) return;
    MoveTo(GetComposedRange().end, false);
    m_runs.Clear();
    FilterAll();
}

void CEditText::CancelComposition() {
    if (!m_isComposing) return;
    const ImeRun range = GetComposedRange();
    Remove(range.first, range.end);
    CompleteComposition();
}

// The filter

char16_t CEditText::Filter(char16_t unit, char16_t before, char16_t after) const {
    if (IsControl(unit) && !(unit == u'\n' && m_styles & CTL_EDIT_STYLE_MULTILINE)) unit = u' ';
    const bool startsWord = !before || IsBlank(before);
    unit = ChangeCase(unit, m_styles & CTL_EDIT_STYLE_CAPITALIZE, startsWord);

    if (unit == u'\n' && m_styles & CTL_EDIT_STYLE_NO_NEWLINE) return 0;
    if (IsBlank(unit) && m_styles & CTL_EDIT_STYLE_NO_WHITESPACE) return 0;
    if (IsBlank(unit) && m_styles & CTL_EDIT_STYLE_MULTIWORD) return startsWord || IsBlank(after) ? 0 : u' ';
    if (!(m_styles & (CTL_EDIT_STYLE_ALPHA | CTL_EDIT_STYLE_NUMERIC))) return unit;
    if (m_styles & CTL_EDIT_STYLE_ALPHA && StrCharIsLetter(unit)) return unit;
    return m_styles & CTL_EDIT_STYLE_NUMERIC && unit >= u'0' && unit <= u'9' ? unit : 0;
}

void CEditText::FilterAll() {
    if (m_isComposing) return;
    size_t kept = 0, cursor = 0, anchor = 0;
    for (size_t at = 0; at < m_text.size(); ++at) {
        const char16_t unit = m_text[at], before = kept ? m_text[kept - 1] : 0, after = m_text[at + 1];
        const bool isHalf = IsLead(unit) ? !IsTrail(after) : IsTrail(unit) && !IsLead(before);
        const char16_t filtered = isHalf ? 0 : Filter(unit, before, after);
        if (!filtered) continue;
        m_text[kept++] = filtered;
        cursor += at < m_cursor;
        anchor += at < m_anchor;
    }
    Replace(kept, m_text.size(), {});
    Select(cursor, anchor);
}

void CEditText::FilterWords() {
    if (m_styles & (CTL_EDIT_STYLE_CAPITALIZE | CTL_EDIT_STYLE_MULTIWORD)) FilterAll();
}

// The memory

void CEditText::Replace(size_t first, size_t end, std::u16string_view text) {
    const size_t oldSize = m_text.size(), newSize = oldSize - (end - first) + text.size();
    if (newSize > m_text.capacity()) {
        std::u16string larger;
        larger.reserve(2 * newSize);
        larger.append(m_text, 0, first).append(text).append(m_text, end);
        MemWipe(m_text);
        m_text = std::move(larger);
        return;
    }
    m_text.replace(first, end - first, text);
    // Growing again writes zeros over what was left behind the end.
    m_text.resize(std::max(oldSize, newSize));
    m_text.resize(newSize);
}

void CEditText::ReplaceSelection(std::u16string_view text) {
    const size_t start = GetStart();
    Replace(start, GetEnd(), text);
    m_cursor = m_anchor = start + text.size();
}

void CEditText::Remove(size_t first, size_t end) {
    const auto follow = [&]<class Position>(Position& position) {
        position -= static_cast<Position>(std::clamp<size_t>(position, first, end) - first);
    };
    Replace(first, end, {});
    follow(m_cursor);
    follow(m_anchor);
    for (ImeRun& run : m_runs) follow(run.first), follow(run.end);
    m_runs.RemoveIf([](const ImeRun& run) { return run.first == run.end; });
}

// What is too much goes from before `end`, as far as there is any.
void CEditText::CutToMaximum(size_t end) {
    if (m_text.size() <= m_maxLength) return;
    Remove(EditSnap(m_text, end - std::min(m_text.size() - m_maxLength, end)), end);
    Remove(EditSnap(m_text, m_maxLength), m_text.size());
    FilterWords();
}

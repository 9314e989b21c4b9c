// Where the lines of a long text begin. After an edit only the lines around it are broken anew, so typing
// takes the same time in a text of any length.
#pragma once

#include <tuple>

#include "Engine/Frame/FrameText.h"

class CEditLines {
public:
    // In the frame's font.
    void Update(FrameId frame, std::u16string_view text, float width);

    // At least one; a line feed at the text's end begins another.
    size_t Count() const { return m_starts.Count(); }
    size_t GetStart(size_t line) const { return m_starts[line]; }
    // After the blank or line feed at which it breaks.
    size_t GetEnd(size_t line) const { return line + 1 < Count() ? m_starts[line + 1] : m_text.size(); }
    size_t Find(size_t position) const;

private:
    std::u16string m_text;
    std::tuple<float, int32_t, uint32_t>
        m_measures;  // the width, text style and epoch that the lines are for
    TArray<size_t> m_starts;
};

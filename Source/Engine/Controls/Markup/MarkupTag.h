// Reads one tag of markup with its parameters. For the parser alone.
#pragma once

#include "Base/Rtl/Log.h"
#include "Engine/Controls/Markup/Markup.h"

// Logs the first few faults of one text, each with the text from there to the end of its tag.
class CMarkupLog {
public:
    template <class... Args>
    void Report(std::u16string_view context, FormatText<Args...> format, const Args&... args) {
        if (m_count++ < REPORTS_MAX) Write(StrPrintf(format, args...), context);
    }
    size_t GetCount() const { return m_count; }

private:
    static constexpr size_t REPORTS_MAX = 8;
    static void Write(std::string_view message, std::u16string_view context);

    size_t m_count = 0;
};

enum EMarkupTag : uint8_t {
    MARKUP_TAG_BREAK,
    MARKUP_TAG_WIDE_BREAK,
    MARKUP_TAG_IMAGE,
    MARKUP_TAG_PARAGRAPH,
    MARKUP_TAG_QUOTE,
    // The following tags hold until they are closed.
    MARKUP_TAG_LINK,
    MARKUP_TAG_BOLD,
    MARKUP_TAG_COLOR,
    MARKUP_TAG_FONT,
    MARKUP_TAG_INDENT,
    MARKUP_TAG_LIST_ITEM,
    MARKUP_TAG_UNDERLINE,
    MARKUP_TAG_STRIKE,
};

struct MarkupTag {
    EMarkupTag kind = MARKUP_TAG_BREAK;
    bool closes = false;
    bool hasFaults = false;  // some parameter was left out

    std::optional<uint32_t> value, color, hoverColor, fileId, textFlow, consumeV;
    std::optional<Coord2f> size, artSize, viewPos, viewSize;
    std::optional<EMarkupAlign> align;
    std::optional<std::u16string_view> text;
};

// The text begins with '<', and is moved behind the next '>' or to its end. Nothing for an unknown tag, and
// for one that never ends.
std::optional<MarkupTag> MarkupReadTag(std::u16string_view& text, CMarkupLog& log);

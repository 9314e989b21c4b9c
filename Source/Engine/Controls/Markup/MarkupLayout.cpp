#include "Engine/Controls/Markup/MarkupLayout.h"

#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

constexpr float LINE_GAP = 2;
// In heights of a line of the frame's style.
constexpr float INDENT = 3, BULLET_GAP = 0.5f;
// A frame's rectangle may differ by so much from what was measured.
constexpr float TOLERANCE = 0.1f;

// Sets the items down one after another, in lines that the images beside them make shorter.
class CFlow {
public:
    CFlow(const Markup& markup, const MarkupLook& look, float width)
        : m_markup(markup),
          m_look(look),
          m_width(width),
          m_baseHeight(FrameGetTextStyleHeight(look.textStyle)) {}

    MarkupLayout Run() && {
        m_layout.pieces.Reserve(m_markup.items.Count());
        for (m_item = 0; m_item < m_markup.items.Count() && !m_isCut; ++m_item) Add(m_markup.items[m_item]);
        m_layout.greatestWidth = m_width;
        m_layout.leastWidth = m_needsThisWidth || m_isCut ? m_width : std::min(m_layout.size.x, m_width);
        return std::move(m_layout);
    }

private:
    // The room that an image takes from the lines, from one edge.
    struct Float {
        float bottom, inset;
    };
    // The newest is the innermost.
    struct Side {
        TArray<Float> floats;
        float column = 0;  // what stays taken for good

        float GetInset() const { return std::max(column, floats.IsEmpty() ? 0 : floats.Top().inset); }
        void EndAbove(float y) {
            while (!floats.IsEmpty() && floats.Top().bottom <= y) floats.Pop();
        }
    };

    void Add(const MarkupItem& item) {
        SetState(item.state);
        switch (item.kind) {
            case MarkupItem::TEXT:
                if (!item.state.IsLink() || !m_look.hidesLinks) AddText(item.start, item.length);
                return;
            case MarkupItem::BREAK: return NewLine(0);
            case MarkupItem::WIDE_BREAK: return NewLine(FrameSnapToPixel(1.5f * m_fontHeight) - m_fontHeight);
            case MarkupItem::PARAGRAPH: return NewLine(m_fontHeight);
            case MarkupItem::IMAGE: return AddImage(m_markup.images[item.start]);
            case MarkupItem::BULLET:
                m_layout.pieces.Add({m_item, 0, 0, {GetLeft() - BULLET_GAP * m_baseHeight, m_top}, {}});
        }
    }

    void SetState(const MarkupState& state) {
        const int32_t styleBefore = std::exchange(m_format, m_look.GetFormat(state)).style;
        if (m_format.style != styleBefore) m_fontHeight = FrameGetTextStyleHeight(m_format.style);
        // However deep it is, some room for text stays.
        const float wanted = static_cast<float>(state.indent) * INDENT * m_baseHeight;
        const float indent = std::min(wanted, std::max(m_width - INDENT * m_baseHeight, 0.0f));
        m_needsThisWidth |= indent != wanted;
        // In the middle of a line the pen never goes back over what is there.
        if (m_pen > 0 && indent < m_indent) m_pen += m_indent - indent;
        m_indent = indent;
    }

    float GetLeft() const { return m_left.GetInset() + m_indent; }
    float GetRoom() const { return std::max(m_width - m_right.GetInset() - GetLeft(), 0.0f); }

    void MoveDownTo(float y) {
        m_top = y;
        m_pen = m_lineHeight = 0;
        m_left.EndAbove(y);
        m_right.EndAbove(y);
    }
    void NewLine(float gap) { MoveDownTo(m_top + std::max(m_lineHeight, m_fontHeight) + gap); }

    // Goes below the images beside the line until it is that long, or none is left.
    void FindRoom(float length) {
        for (Side* side : {&m_left, &m_right})
            while (GetRoom() < length && !side->floats.IsEmpty())
                MoveDownTo(std::max(m_top, side->floats.Top().bottom));
    }

    void AddPiece(size_t start, size_t length, Coord2f position, Coord2f size, float neededWidth) {
        m_layout.pieces.Add({m_item, start, length, position, size});
        m_layout.size = {std::max(m_layout.size.x, neededWidth),
                         std::max(m_layout.size.y, position.y + size.y)};
    }

    void AddText(size_t start, size_t length) {
        for (const size_t end = start + length; start < end && !m_isCut;) {
            if (m_pen == 0) FindRoom(2 * m_fontHeight);
            start += AddLine(start, end - start);
        }
    }

    // As much as fits into the pen's line. Returns how many characters that used up.
    size_t AddLine(size_t start, size_t length) {
        const float room = GetRoom();
        const std::u16string_view text = GetLineCandidates(start, length, room);
        Coord2f pen = {m_pen, 0};
        m_lines.Clear();
        FrameLayoutText({}, text, {0, 0, room, m_fontHeight}, m_format, {.lines = &m_lines, .pen = &pen});
        const FrameTextLine& line = m_lines[0];

        if (line.drawn || (line.consumed && m_pen == 0)) {
            const float left = GetLeft() + m_pen, width = line.box.Width();
            AddPiece(start, line.drawn, {left, m_top}, {width, m_fontHeight},
                     left + width + m_right.GetInset());
            m_lineHeight = std::max(m_lineHeight, m_fontHeight);
            m_pen += width;
            m_hasText = true;
        }
        const bool isFull = line.consumed < text.size();
        if (isFull && m_look.isSingleLine)
            m_isCut = true;
        else if (isFull || line.drawn < line.consumed)
            NewLine(LINE_GAP);
        return line.consumed;
    }

    // More than a line holds as a rule, but not the whole of a long text, which each line would search again.
    std::u16string_view GetLineCandidates(size_t start, size_t length, float room) const {
        constexpr float narrowestCharacter = 2.5f;
        constexpr size_t spare = 16;
        size_t count = static_cast<size_t>(std::min(room, 1e6f) / narrowestCharacter) + spare;
        if (count < length && (m_markup.text[start + count] & 0xFC00) == 0xDC00) ++count;
        return m_markup.GetText(start, std::min(count, length));
    }

    void AddImage(const MarkupImage& image) {
        if (m_hasText) NewLine(LINE_GAP);
        const Coord2f size = image.size;
        FindRoom(size.x);
        const float spare = std::max(GetRoom() - size.x, 0.0f), bottom = m_top + size.y;
        const float shift = image.align == MARKUP_ALIGN_LEFT    ? 0
                            : image.align == MARKUP_ALIGN_RIGHT ? spare
                                                                : spare / 2;
        AddPiece(0, 0, {GetLeft() + shift, m_top}, size, GetLeft() + size.x + m_right.GetInset());
        m_needsThisWidth = true;

        if (image.align != MARKUP_ALIGN_CENTER) {
            Side& side = image.align == MARKUP_ALIGN_LEFT ? m_left : m_right;
            const float inset = side.GetInset() + size.x;
            if (image.textFlows)
                side.floats.Add({bottom, inset});
            else
                side.column = inset;
        }
        if (image.align == MARKUP_ALIGN_CENTER || image.consumesHeight) MoveDownTo(bottom);
    }

    const Markup& m_markup;
    const MarkupLook& m_look;
    const float m_width, m_baseHeight;
    MarkupLayout m_layout;
    bool m_needsThisWidth = false, m_isCut = false, m_hasText = false;

    size_t m_item = 0;
    FrameTextFormat m_format;
    float m_fontHeight = 0, m_indent = 0;

    Side m_left, m_right;
    float m_top = 0, m_lineHeight = 0;  // of the pen's line
    float m_pen = 0;                    // from its left end
    TArray<FrameTextLine> m_lines;
};

}  // namespace

FrameTextFormat MarkupLook::GetFormat(const MarkupState& state) const {
    return {.layoutFlags = isSingleLine ? FRAME_TEXT_SINGLE_LINE : 0u,
            .style = state.textStyle == FRAME_TEXT_STYLE_DEFAULT ? textStyle : state.textStyle,
            .fontFlags = fontFlags | state.fontFlags | (state.IsLink() ? linkFontFlags : 0)};
}

bool MarkupLayout::Serves(float width) const {
    return width > leastWidth - TOLERANCE && width < greatestWidth + TOLERANCE;
}

MarkupLayout MarkupLayOut(const Markup& markup, const MarkupLook& look, float width) {
    // Half the tolerance keeps a line from breaking anew at the width that was measured for it.
    return CFlow(markup, look, std::max(width, 0.0f) + TOLERANCE / 2).Run();
}

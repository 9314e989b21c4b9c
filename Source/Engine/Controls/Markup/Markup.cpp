#include "Engine/Controls/Markup/Markup.h"

#include "Base/File/File.h"
#include "Base/Rtl/Str.h"
#include "Engine/Controls/Markup/MarkupTag.h"
#include "Engine/Gr/Fnt/GrFont.h"
#include "Engine/Text/Text.h"

namespace {

constexpr size_t OPEN_TAGS_MAX = 32;
constexpr size_t IMAGES_MAX = 1024;  // with the bullets: each becomes a frame
constexpr float IMAGE_LENGTH_MAX = 4096;

uint32_t Brighten(uint32_t color) {
    constexpr uint32_t amount = 30;
    uint32_t brighter = color & 0xFF000000;
    for (const int shift : {0, 8, 16}) brighter |= std::min((color >> shift & 0xFF) + amount, 0xFFu) << shift;
    return brighter;
}

Coord2f Cap(Coord2f size) { return {std::min(size.x, IMAGE_LENGTH_MAX), std::min(size.y, IMAGE_LENGTH_MAX)}; }

class CParser {
public:
    CParser(Markup& markup, std::span<const FilePath> imageFiles)
        : m_markup(markup), m_imageFiles(imageFiles), m_rest(markup.text) {}

    void Parse() {
        while (!m_rest.empty()) {
            AddText(m_rest.find(u'<'));
            if (m_rest.empty()) break;
            m_context = m_rest;
            if (const std::optional<MarkupTag> tag = MarkupReadTag(m_rest, m_log)) Apply(*tag);
        }
    }

private:
    struct OpenTag {
        EMarkupTag kind;
        uint32_t value;  // of a link, its index
    };

    void Add(MarkupItem::EKind kind, size_t start = 0, size_t length = 0) {
        m_markup.items.Add({kind, start, length, m_state});
    }

    void AddText(size_t length) {
        length = std::min(length, m_rest.size());
        if (length) Add(MarkupItem::TEXT, m_markup.text.size() - m_rest.size(), length);
        m_rest.remove_prefix(length);
    }

    void Apply(const MarkupTag& tag) {
        switch (tag.kind) {
            case MARKUP_TAG_BREAK: return Add(MarkupItem::BREAK);
            case MARKUP_TAG_WIDE_BREAK: return Add(MarkupItem::WIDE_BREAK);
            case MARKUP_TAG_PARAGRAPH: return Add(MarkupItem::PARAGRAPH);
            case MARKUP_TAG_IMAGE: return AddImage(tag);
            // A length such as "1,200" would otherwise let most of the quoted text become tags.
            case MARKUP_TAG_QUOTE: return AddText(tag.value && !tag.hasFaults ? *tag.value : m_rest.size());
            default: return tag.closes ? Close(tag.kind) : Open(tag);
        }
    }

    void Open(const MarkupTag& tag) {
        if (m_open.Count() == OPEN_TAGS_MAX)
            return m_log.Report(m_context, "Markup() ERROR: Too many tags are open.");
        m_open.Add({tag.kind, tag.kind == MARKUP_TAG_LINK ? AddLink(tag) : tag.value.value_or(~0u)});
        ApplyToState(m_open.Top());
        if (tag.kind == MARKUP_TAG_LIST_ITEM)
            AddPicture(MarkupItem::BULLET, {{}, Cap(tag.size.value_or(Coord2f{}))});
    }

    // Tags needn't be closed in their order.
    void Close(EMarkupTag kind) {
        for (size_t i = m_open.Count(); i--;) {
            if (m_open[i].kind != kind) continue;
            m_open.RemoveAt(i);
            m_state = {};
            for (const OpenTag& open : m_open) ApplyToState(open);
            return;
        }
    }

    void ApplyToState(const OpenTag& tag) {
        switch (tag.kind) {
            case MARKUP_TAG_LINK: m_state.link = tag.value; break;
            case MARKUP_TAG_BOLD: m_state.fontFlags |= GR_FONT_FLAG_BOLD; break;
            case MARKUP_TAG_UNDERLINE: m_state.fontFlags |= GR_FONT_FLAG_UNDERLINE; break;
            case MARKUP_TAG_STRIKE: m_state.fontFlags |= GR_FONT_FLAG_STRIKE; break;
            case MARKUP_TAG_COLOR: m_state.color = tag.value; break;
            case MARKUP_TAG_FONT: m_state.textStyle = static_cast<int32_t>(tag.value); break;
            default: ++m_state.indent;
        }
    }

    uint32_t AddLink(const MarkupTag& tag) {
        // A link inside another has that one's colours unless it names its own.
        MarkupLink link = m_state.IsLink() ? m_markup.links[m_state.link] : MarkupLink{};
        link.id = tag.value.value_or(~0u);
        link.param = tag.text.value_or(u"");
        if (tag.color) link.color = tag.color;
        if (tag.color || tag.hoverColor)
            link.hoverColor = tag.hoverColor ? *tag.hoverColor : Brighten(*tag.color);
        return static_cast<uint32_t>(m_markup.links.Add(std::move(link)));
    }

    void AddImage(const MarkupTag& tag) {
        if (tag.viewSize && !tag.artSize)
            m_log.Report(m_context,
                         "MarkupTagImage() WARNING: It does not make sense to specify a view size without "
                         "also specifying the artwork size.");
        if (tag.value && tag.fileId)
            m_log.Report(m_context,
                         "MarkupTagImage() WARNING: It does not make sense to specify both an image index "
                         "and a file ID. Only one will be used.");
        const std::optional<FilePath> file = FindImageFile(tag);
        if (!file) return;
        if (!tag.size)
            return m_log.Report(m_context,
                                "MarkupTagImage() ERROR: The placement size of an image tag must be "
                                "specified. Example: \"size=(32,32)\"");

        const MarkupArt art = {*file, tag.artSize.value_or(*tag.size), tag.viewPos.value_or(Coord2f{}),
                               tag.viewSize.value_or(*tag.size)};
        for (const Coord2f size : {*tag.size, art.size, art.viewSize})
            if (size.x == 0 || size.y == 0)
                return m_log.Report(
                    m_context,
                    "MarkupTagImage() ERROR: All size parameters must have dimensions greater than zero.");
        AddPicture(MarkupItem::IMAGE, {art, Cap(*tag.size), tag.align.value_or(MARKUP_ALIGN_LEFT),
                                       tag.textFlow != 0u, tag.consumeV.value_or(0) != 0});
    }

    std::optional<FilePath> FindImageFile(const MarkupTag& tag) {
        const size_t count = m_imageFiles.size();
        if (tag.value && *tag.value < count) return m_imageFiles[*tag.value];
        if (tag.value)
            m_log.Report(m_context,
                         "MarkupTagImage() ERROR: The image index of an image tag is %u, but only %u image "
                         "filenames have been specified (max image index = %u).",
                         *tag.value, count, count ? count - 1 : 0);
        else if (!tag.fileId)
            m_log.Report(m_context,
                         "MarkupTagImage() ERROR: Either the image index or file ID of an image tag must be "
                         "specified. Examples: \"img=3\" or \"img fileId=1337\".");
        else if (*tag.fileId && FileExists(FilePath(*tag.fileId)))
            return *tag.fileId;
        else
            m_log.Report(m_context,
                         "MarkupTagImage() ERROR: The image file specified using file ID %u does not exist "
                         "in this client's archive.",
                         *tag.fileId);
        return {};
    }

    void AddPicture(MarkupItem::EKind kind, MarkupImage image) {
        if (m_markup.images.Count() == IMAGES_MAX)
            return m_log.Report(m_context, "Markup() ERROR: Too many images.");
        Add(kind, m_markup.images.Add(std::move(image)));
    }

    Markup& m_markup;
    const std::span<const FilePath> m_imageFiles;
    std::u16string_view m_rest;
    std::u16string_view m_context;  // from the tag at hand
    CMarkupLog m_log;
    TArray<OpenTag> m_open;
    MarkupState m_state;
};

}  // namespace

Markup MarkupParse(std::u16string_view text, std::span<const FilePath> imageFiles) {
    Markup markup;
    markup.text = StrUntilZero(text);
    CParser(markup, imageFiles).Parse();
    // Whatever the tags were, these are no longer looked for.
    std::ranges::replace(markup.text, TEXT_LESS_THAN, u'<');
    for (MarkupLink& link : markup.links) std::ranges::replace(link.param, TEXT_LESS_THAN, u'<');
    return markup;
}

// Markup, parsed once into what it shows. Chat comes through here, so anything may stand in it: faults are
// logged and left out, sizes and nesting are capped, and the time grows with the length alone.
//
//     <br> <brx> <p>                     a new line; half a line lower; a line lower
//     <b> <u> <s>                        bold, underlined, struck through, until </b> and so on
//     <c=#FFD24F> <c=@Warning>           a colour
//     <font=$Header1>                    a text style
//     <indent> <li size=(8,8)>           further right; the same, behind a bullet
//     <a=7 color=#64BEEB text=wiki>      a link; also hoverColor=
//     <img=0 size=(32,32) halign=right>  or fileId=; also artSize=, viewPos=, viewSize=, textFlow=, consumeV=
//     <quote=5>                          so many characters, or all that follow, are no markup
//
// The text has been decoded as markup (Engine/Text/Text.h): nothing in its plain parameters is a tag.
#pragma once

#include <optional>

#include "Base/File/FilePath.h"
#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"
#include "Engine/Frame/Text/FrameTextStyle.h"

// Where nothing is given, the control's own look holds.
struct MarkupLink {
    uint32_t id;
    std::optional<uint32_t> color, hoverColor;
    std::u16string param;
};

// What the open tags make of an item.
struct MarkupState {
    static constexpr uint32_t NO_LINK = ~0u;

    std::optional<uint32_t> color;
    uint32_t fontFlags = 0;
    int32_t textStyle = FRAME_TEXT_STYLE_DEFAULT;
    uint32_t indent = 0;
    uint32_t link = NO_LINK;  // an index

    bool IsLink() const { return link != NO_LINK; }
};

enum EMarkupAlign : uint8_t { MARKUP_ALIGN_CENTER = 1, MARKUP_ALIGN_LEFT, MARKUP_ALIGN_RIGHT };

// A part of a picture file, in texels.
struct MarkupArt {
    FilePath file;
    Coord2f size = {}, viewPosition = {}, viewSize = {};
};

struct MarkupImage {
    MarkupArt art;  // a bullet has none of its own,
    Coord2f size;   // and needs no size
    EMarkupAlign align = MARKUP_ALIGN_LEFT;
    bool textFlows = true;  // back under it; otherwise the text stays in a column beside it
    bool consumesHeight = false;
};

struct MarkupItem {
    enum EKind : uint8_t { TEXT, BREAK, WIDE_BREAK, PARAGRAPH, IMAGE, BULLET };

    EKind kind;
    size_t start, length;  // in the text; for an image or a bullet, `start` is its index
    MarkupState state;
};

struct Markup {
    std::u16string text;
    TArray<MarkupItem> items;
    TArray<MarkupImage> images;
    TArray<MarkupLink> links;

    std::u16string_view GetText(size_t start, size_t length) const {
        return std::u16string_view(text).substr(start, length);
    }
};

// Image tags name the files by their indexes.
Markup MarkupParse(std::u16string_view text, std::span<const FilePath> imageFiles = {});

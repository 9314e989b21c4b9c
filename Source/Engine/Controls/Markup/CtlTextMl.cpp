#include "Engine/Controls/Markup/CtlTextMl.h"

#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Basic/CtlTextBtn.h"
#include "Engine/Controls/Markup/MarkupLayout.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

// A view measures its page without its scroll bar, and then with it.
constexpr size_t LAYOUTS_KEPT = 3;

struct Bullet {
    CtlImgTexture texture;
    Coord2f offset = {};
};

CtlImgTexture LoadArt(const MarkupArt& art, uint32_t texFlags) {
    const HGrTexture texture = GrTextureCreateFromFile(art.file, GR_TEXTURE_FULL_DETAIL | GR_TEXTURE_NO_MIPS);
    const auto toFraction = [&](Coord2f texels) {
        return Coord2f{texels.x / art.size.x, texels.y / art.size.y};
    };
    return {GrMaterialCreate({{texture, GR_TEXOP_BLEND, texFlags}}, GR_MATERIAL_INTERFACE), art.viewSize,
            toFraction(art.viewSize), toFraction(art.viewPosition)};
}

class CCtlTextMl final : public CFrameClass {
public:
    void OnFrameCreate(const CodedString& text) {
        FrameSetGamepadFlags(m_frame, 0, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP);
        m_look.textStyle = FrameGetTextStyle(m_frame);
        m_look.isSingleLine = HasStyle(CTL_TEXTML_STYLE_SINGLE_LINE);
        m_look.hidesLinks = HasStyle(CTL_TEXTML_STYLE_HIDE_LINKS);
        if (!text.IsEmpty()) SetText({text, {}});
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const Coord2f size = GetLayout(available.x).size;
        desired = {size.x, std::min(size.y, available.y)};
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        FrameDestroyChildren(m_frame);
        if (m_markup.links.IsEmpty() && m_markup.images.IsEmpty()) return;
        // A class above hears of each child, and may set another text.
        const uint32_t version = m_version;
        for (const MarkupPiece& piece : TArray(GetLayout(layout.size.x).pieces)) {
            if (version != m_version || piece.position.y >= layout.size.y) break;
            CreateChild(piece, layout.size.y);
        }
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_TEXT)) return;
        for (const MarkupPiece& piece : GetLayout(update.size.x).pieces) {
            if (piece.position.y >= update.size.y) break;
            const MarkupState& state = m_markup.items[piece.item].state;
            if (!piece.length || state.IsLink()) continue;
            FrameTextFormat format = m_look.GetFormat(state);
            format.layoutFlags = FRAME_TEXT_SINGLE_LINE;
            format.color = state.color.value_or(m_color);
            const float top = update.size.y - piece.position.y;
            FrameAddText(m_frame, m_markup.GetText(piece.start, piece.length),
                         {piece.position.x, top - piece.size.y, FRAME_LENGTH_UNBOUNDED, top}, format);
        }
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        const auto click = [&](bool isDouble) {
            FrameNotify(m_frame, CTL_TEXTML_NOTIFY_LINK,
                        {FrameGetUserData<uint32_t>(notify.frame), isDouble});
        };
        notify.On(CTL_TEXTML_LINK_TEXT, CTL_TEXTBTN_NOTIFY_CLICKED, click);
        notify.On(CTL_TEXTML_LINK_IMAGE, CTL_IMG_NOTIFY_PRESS,
                  [&](const FrameMsgMouse& mouse) { click(mouse.flags & FRAME_MOUSE_DOUBLE_CLICK); });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_TEXT_STYLE, [&] { Set(m_look.textStyle, FrameGetTextStyle(m_frame)); });
        if (msg.IsOfEngine()) return;
        msg.On(CTL_TEXTML_MSG_SET_FILTER, [&](bool filters) { m_filters = filters; });
        msg.On(CTL_TEXTML_MSG_REFILTER, [&] {
            if (m_filters && !m_text.GetCoded().IsEmpty()) m_text.SetCoded(CodedString(m_text.GetCoded()));
        });
        msg.On(CTL_TEXTML_MSG_GET_LINK_TEXT, [&](uint32_t id, std::u16string& text) {
            for (const CtlTextMlLink& link : GetLinkRuns())
                if (link.id == id) text += link.text;
        });
        msg.On(CTL_TEXTML_MSG_GET_LINK_PARAM, [&](uint32_t id, std::u16string& param) {
            const auto link = std::ranges::find(m_markup.links, id, &MarkupLink::id);
            if (link != m_markup.links.end()) param = link->param;
        });
        msg.On(CTL_TEXTML_MSG_GET_DECODED_TEXT, [&](std::u16string& text) { text = m_markup.text; });
        msg.On(CTL_TEXTML_MSG_GET_CODED_TEXT, [&](CodedString& text) { text = m_text.GetCoded(); });
        msg.On(CTL_TEXTML_MSG_SET_LINK_COLOR, [&](uint32_t color) { Set(m_linkColor, color); });
        msg.On(CTL_TEXTML_MSG_SET_LINK_HOVER_COLOR, [&](uint32_t color) { Set(m_linkHoverColor, color); });
        msg.On(CTL_TEXTML_MSG_SET_LINK_FONT_FLAGS, [&](uint32_t flags) { Set(m_look.linkFontFlags, flags); });
        msg.On(CTL_TEXTML_MSG_SET_COLOR, [&](uint32_t color) { Set(m_color, color); });
        msg.On(CTL_TEXTML_MSG_SET_FONT_FLAGS, [&](uint32_t flags) { Set(m_look.fontFlags, flags); });
        msg.On(CTL_TEXTML_MSG_SET_CODED_TEXT, [&](CodedView text) { SetText({text, {}}); });
        msg.On(CTL_TEXTML_MSG_SET_CODED_TEXT_IMAGES, [&](const CtlTextMlTextImages& text) { SetText(text); });
    }

private:
    template <class T>
    void Set(T& member, T value) {
        if (std::exchange(member, value) != value) Invalidate();
    }

    void Invalidate() {
        m_layouts.Clear();
        FrameInvalidateLayout(m_frame);
        CtlInvalidate(m_frame);
    }

    void SetText(const CtlTextMlTextImages& text) {
        m_imageFiles.Assign(text.imageFiles);
        m_text.SetCoded(text.text);
        if (text.text.IsEmpty()) Show({});
    }

    void Show(std::u16string_view text) {
        ++m_version;
        m_markup = MarkupParse(text, m_imageFiles);
        Invalidate();
    }

    void OnDecoded(bool isTemporary) {
        std::u16string text = m_text.Get();
        const uint32_t version = m_version;
        if (m_filters) FrameNotify(m_frame, CTL_TEXTML_NOTIFY_FILTER, {}, text);
        if (version != m_version) return;
        Show(text);
        FrameNotify(m_frame, CTL_TEXTML_NOTIFY_DECODED, isTemporary);
        if (m_look.hidesLinks) FrameNotify(m_frame, CTL_TEXTML_NOTIFY_LINKS, GetLinkRuns());
    }

    TArray<CtlTextMlLink> GetLinkRuns() const {
        TArray<CtlTextMlLink> runs;
        for (const MarkupItem& item : m_markup.items)
            if (item.kind == MarkupItem::TEXT && item.state.IsLink())
                runs.Add({m_markup.links[item.state.link].id,
                          std::u16string(m_markup.GetText(item.start, item.length))});
        return runs;
    }

    // Valid until the next call.
    const MarkupLayout& GetLayout(float width) {
        if (std::exchange(m_epoch, FrameGetLayoutEpoch()) != FrameGetLayoutEpoch()) m_layouts.Clear();
        for (const MarkupLayout& layout : m_layouts)
            if (layout.Serves(width)) return layout;
        if (m_layouts.Count() == LAYOUTS_KEPT) m_layouts.RemoveAt(0);
        return m_layouts.Emplace(MarkupLayOut(m_markup, m_look, width));
    }

    void CreateChild(const MarkupPiece& piece, float height) const {
        const MarkupItem item = m_markup.items[piece.item];
        const std::optional<MarkupLink> link =
            item.state.IsLink() ? std::optional(m_markup.links[item.state.link]) : std::nullopt;
        Coord2f topLeft = {piece.position.x, height - piece.position.y}, size = piece.size;
        FrameId child;
        if (item.kind == MarkupItem::IMAGE) {
            child =
                CreateImage(LoadArt(m_markup.images[item.start].art, GR_TEXFLAG_TINTED | GR_TEXFLAG_CLAMP),
                            link.has_value());
        } else if (item.kind == MarkupItem::BULLET) {
            const Bullet& bullet = FrameGetShared<Bullet>();
            if (!bullet.texture.material) return;
            size = m_markup.images[item.start].size;
            if (size.x == 0 || size.y == 0) size = bullet.texture.naturalSize;
            topLeft += bullet.offset - Coord2f{size.x, 0};
            child = CreateImage(bullet.texture, link.has_value());
        } else {
            if (!link || !piece.length) return;
            child = CreateLinkText(std::u16string(m_markup.GetText(piece.start, piece.length)),
                                   m_look.GetFormat(item.state), *link);
        }
        if (link) FrameSetUserData(child, link->id);
        // As the text around it is, or a link would stand a pixel off.
        FrameSetPosSize(child, FrameSnapPointToPixel({topLeft.x, topLeft.y - size.y}), size);
    }

    FrameId CreateImage(const CtlImgTexture& texture, bool isLink) const {
        const FrameId image = Create(isLink ? CTL_TEXTML_LINK_IMAGE : CTL_TEXTML_IMAGE, CtlImgProc(texture));
        if (isLink) FrameSetMouseFlags(image, FRAME_MOUSE_FLAGS_DEFAULT, 0);
        return image;
    }

    FrameId CreateLinkText(const std::u16string& text, const FrameTextFormat& format,
                           const MarkupLink& link) const {
        const FrameId button =
            Create(CTL_TEXTML_LINK_TEXT, CtlTextBtnProc(),
                   HasStyle(CTL_TEXTML_STYLE_LINK_ON_PRESS) ? CTL_TEXTBTN_STYLE_CLICK_ON_PRESS : 0);
        FrameSetTextStyle(button, format.style);
        CtlTextBtnSetText(button, text);
        CtlTextBtnSetFontFlags(button, format.fontFlags);
        CtlTextBtnSetColor(button, link.color.value_or(m_linkColor));
        CtlTextBtnSetHoverColor(button, link.hoverColor.value_or(m_linkHoverColor));
        return button;
    }

    // Every decode counts, also of the same text: it may need filtering again, or have other images.
    CFrameText m_text{m_frame, [] {}, [this](bool isTemporary) { OnDecoded(isTemporary); }, TEXT_FORM_MARKUP};
    TArray<FilePath> m_imageFiles;
    bool m_filters = false;
    Markup m_markup;
    uint32_t m_version = 0;

    MarkupLook m_look;
    uint32_t m_color = 0;
    uint32_t m_linkColor = CTL_TEXTBTN_COLOR, m_linkHoverColor = CTL_TEXTBTN_HOVER_COLOR;
    TArray<MarkupLayout> m_layouts;
    uint32_t m_epoch = 0;
};

}  // namespace

constinit const TFrameProc<CodedString> CtlTextMlProc = FrameProcOf<CCtlTextMl>("CtlTextMl");

void CtlTextMlSetBulletArt(const FilePath& file, Coord2f artSize, Coord2f viewPosition, Coord2f viewSize,
                           Coord2f offset) {
    Bullet& bullet = FrameGetShared<Bullet>();
    bullet = {};
    if (!file.IsEmpty())
        bullet = {LoadArt({file, artSize, viewPosition, viewSize}, GR_TEXFLAG_FADED), offset};
}

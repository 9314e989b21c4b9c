#include "Engine/Controls/Basic/CtlImage.h"

#include "Base/Rtl/Math.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Gr/Scene/GrTransform.h"

namespace {

constexpr uint32_t IMAGE_LAYER = FrameContentMask(FRAME_CONTENT_IMAGE);

// What both kinds tell their parent.
class CPicture : public CFrameClass {
public:
    void OnFrameMouseFocus(bool isOver) override { FrameNotify(m_frame, CTL_IMG_NOTIFY_HOVER, isOver); }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        FrameNotify(m_frame, CTL_IMG_NOTIFY_PRESS, mouse);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_DRAG_END,
               [&](const FrameMsgDrag& drag) { FrameNotify(m_frame, CTL_IMG_NOTIFY_DRAG_END, drag); });
    }
};

class CCtlImageList final : public CPicture {
public:
    void OnFrameCreate(const CtlImage& image) {
        FrameIgnoreMouse(m_frame);
        if (image.list) m_image = image;
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = GetSize(); }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_IMAGE) && m_image.index)
            FrameAddImage(m_frame, {0, 0, update.size.x, update.size.y}, m_image.list, *m_image.index,
                          FRAME_CONTENT_IMAGE);
    }

    void OnMessage(FrameMsg& msg) override {
        CPicture::OnMessage(msg);
        msg.On(CTL_IMAGELIST_MSG_GET_IMAGE, [&](CtlImage& reply) { reply = m_image; });
        msg.On(CTL_IMAGELIST_MSG_GET_INDEX, [&](std::optional<uint32_t>& reply) { reply = m_image.index; });
        msg.On(CTL_IMAGELIST_MSG_SET_INDEX, [&](std::optional<uint32_t> index) {
            Set({m_image.list, index});
        });
        msg.On(CTL_IMAGELIST_MSG_SET_IMAGE, [&](const CtlImage& image) { Set(image); });
    }

private:
    Coord2f GetSize() const { return m_image.index ? FrameImageListGetImageDims(m_image.list) : Coord2f{}; }

    void Set(const CtlImage& image) {
        ASSERT(image.list);
        const Coord2f before = GetSize();
        m_image = image;
        FrameClearContentLayers(m_frame, IMAGE_LAYER);
        if (GetSize() != before) FrameInvalidateSize(m_frame);
    }

    CtlImage m_image;
};

class CCtlImg final : public CPicture {
public:
    void OnFrameCreate(const CtlImgTexture& texture) {
        FrameIgnoreMouse(m_frame);
        m_texture = texture;
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const Coord2f natural = m_texture.naturalSize;
        if (HasArea(natural))
            desired = natural * std::min({available.x / natural.x, available.y / natural.y, 1.0f});
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const RectF picture = GetPictureRect(update.size);
        if (!update.HasLayer(FRAME_CONTENT_IMAGE) || !m_texture.material || MathRectIsEmpty(picture)) return;
        const RectF quad = MathRectIntersect(picture, {0, 0, update.size.x, update.size.y});
        const Coord2f share = {quad.Width() / picture.Width(), quad.Height() / picture.Height()};
        const Coord2f texSize = {m_texture.texSize.x * share.x, m_texture.texSize.y * share.y};
        Coord2f texPosition = m_texture.texPosition;
        if (!HasStyle(CTL_IMG_STYLE_COVER_ORIGIN)) texPosition += (m_texture.texSize - texSize) * 0.5f;

        const HGrModel model =
            FrameAddMaterial(m_frame, quad, m_texture.material, texSize, texPosition, FRAME_CONTENT_IMAGE);
        for (const auto& [stage, rows] : m_transforms) {
            GrTransformIdentity(GR_TRANSFORM_TEXTURE);
            GrTransformMultiply(GR_TRANSFORM_TEXTURE, rows[0], rows[1], rows[2]);
            GrModelSetTexTransform(model, stage);
        }
    }

    void OnMessage(FrameMsg& msg) override {
        CPicture::OnMessage(msg);
        msg.On(CTL_IMG_MSG_FRACTION_TO_POINT, [&](Coord2f fraction, Coord2f& point) {
            const RectF rect = GetPictureRect(FrameGetClientSize(m_frame));
            point = {rect.x0 + fraction.x * rect.Width(), rect.y1 - fraction.y * rect.Height()};
        });
        msg.On(CTL_IMG_MSG_POINT_TO_FRACTION, [&](Coord2f point, Coord2f& fraction) {
            const RectF rect = GetPictureRect(FrameGetClientSize(m_frame));
            if (!MathRectIsEmpty(rect))
                fraction = {(point.x - rect.x0) / rect.Width(), (rect.y1 - point.y) / rect.Height()};
        });
        msg.On(CTL_IMG_MSG_SET_TEXTURE, [&](const CtlImgTexture& texture) {
            m_texture = texture;
            CtlInvalidate(m_frame);
        });
        msg.On(CTL_IMG_MSG_SET_TEX_TRANSFORMS, [&](std::span<const CtlImgTexTransform> transforms) {
            m_transforms.Assign(transforms);
            FrameClearContent(m_frame);
        });
    }

private:
    static bool HasArea(Coord2f size) { return size.x > 0 && size.y > 0; }

    // All of it, also what lies outside the frame. One without a natural size is stretched.
    RectF GetPictureRect(Coord2f frame) const {
        const Coord2f natural = m_texture.naturalSize;
        const bool covers = HasStyle(CTL_IMG_STYLE_COVER | CTL_IMG_STYLE_COVER_ORIGIN);
        if (!HasArea(natural) || !HasArea(frame) || !(covers || HasStyle(CTL_IMG_STYLE_FIT)))
            return {0, 0, frame.x, frame.y};
        const auto [fitting, covering] = std::minmax({frame.x / natural.x, frame.y / natural.y});
        const Coord2f size = natural * (covers ? covering : fitting);
        const Coord2f corner =
            HasStyle(CTL_IMG_STYLE_COVER_ORIGIN) ? Coord2f{0, frame.y - size.y} : (frame - size) * 0.5f;
        return RectF::At(corner, size);
    }

    CtlImgTexture m_texture;
    TArray<CtlImgTexTransform> m_transforms;
};

}  // namespace

constinit const TFrameProc<CtlImage> CtlImageListProc = FrameProcOf<CCtlImageList>("CtlImageList");
constinit const TFrameProc<CtlImgTexture> CtlImgProc = FrameProcOf<CCtlImg>("CtlImg");

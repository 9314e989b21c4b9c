// Pictures: one image of an image list, or a part of a material's texture. The mouse goes through both until
// their owner gives them mouse flags; then they notify.
//
//     Create(ICON, CtlImageListProc({m_icons, ICON_WARNING}));
//     Create(MAP, CtlImgProc({material, {512, 256}}), CTL_IMG_STYLE_FIT);
#pragma once

#include "Engine/Controls/Ctl.h"

inline constexpr TFrameNotify<bool> CTL_IMG_NOTIFY_HOVER;  // the pointer came, or left
inline constexpr TFrameNotify<FrameMsgMouse> CTL_IMG_NOTIFY_PRESS;
inline constexpr TFrameNotify<FrameMsgDrag> CTL_IMG_NOTIFY_DRAG_END;

// From an image list

struct CtlImage {
    HFrameImageList list;
    std::optional<uint32_t> index;
};
extern const TFrameProc<CtlImage> CtlImageListProc;

inline constexpr TFrameMsg<FrameNothing, CtlImage> CTL_IMAGELIST_MSG_GET_IMAGE;
inline constexpr TFrameMsg<FrameNothing, std::optional<uint32_t>> CTL_IMAGELIST_MSG_GET_INDEX;
inline constexpr TFrameMsg<std::optional<uint32_t>> CTL_IMAGELIST_MSG_SET_INDEX;
inline constexpr TFrameMsg<CtlImage> CTL_IMAGELIST_MSG_SET_IMAGE;

inline CtlImage CtlImageListGetImage(FrameId image) {
    return FrameSendMsg(image, CTL_IMAGELIST_MSG_GET_IMAGE);
}
inline std::optional<uint32_t> CtlImageListGetIndex(FrameId image) {
    return FrameSendMsg(image, CTL_IMAGELIST_MSG_GET_INDEX);
}
// The image must have a list.
inline void CtlImageListSetIndex(FrameId image, std::optional<uint32_t> index) {
    FrameSendMsg(image, CTL_IMAGELIST_MSG_SET_INDEX, index);
}
inline void CtlImageListSetImage(FrameId image, const HFrameImageList& list, std::optional<uint32_t> index) {
    FrameSendMsg(image, CTL_IMAGELIST_MSG_SET_IMAGE, {list, index});
}

// From a material. It wants its natural size, or as much of that as fits in the same proportions.

struct CtlImgTexture {
    HGrMaterial material;
    Coord2f naturalSize = {};
    Coord2f texSize = {1, 1};
    Coord2f texPosition = {};
};
extern const TFrameProc<CtlImgTexture> CtlImgProc;

// Without any of these it is stretched over the frame.
constexpr uint32_t CTL_IMG_STYLE_COVER = 0x2000;         // its middle fills the frame
constexpr uint32_t CTL_IMG_STYLE_COVER_ORIGIN = 0x4000;  // its upper left part does
constexpr uint32_t CTL_IMG_STYLE_FIT = 0x8000;           // all of it is in the frame's middle

struct CtlImgTexTransform {
    uint32_t stage;
    Coord4f rows[3];
};
inline constexpr TFrameMsg<Coord2f, Coord2f> CTL_IMG_MSG_FRACTION_TO_POINT;
inline constexpr TFrameMsg<Coord2f, Coord2f> CTL_IMG_MSG_POINT_TO_FRACTION;
inline constexpr TFrameMsg<CtlImgTexture> CTL_IMG_MSG_SET_TEXTURE;
inline constexpr TFrameMsg<std::span<const CtlImgTexTransform>> CTL_IMG_MSG_SET_TEX_TRANSFORMS;

// Fractions of the picture count from its upper left corner; points are the frame's.
inline Coord2f CtlImgFractionToPoint(FrameId image, Coord2f fraction) {
    return FrameSendMsg(image, CTL_IMG_MSG_FRACTION_TO_POINT, fraction);
}
inline Coord2f CtlImgPointToFraction(FrameId image, Coord2f point) {
    return FrameSendMsg(image, CTL_IMG_MSG_POINT_TO_FRACTION, point);
}
inline void CtlImgSetTexture(FrameId image, const CtlImgTexture& texture) {
    FrameSendMsg(image, CTL_IMG_MSG_SET_TEXTURE, texture);
}
inline void CtlImgSetTexTransforms(FrameId image, std::span<const CtlImgTexTransform> transforms) {
    FrameSendMsg(image, CTL_IMG_MSG_SET_TEX_TRANSFORMS, transforms);
}

// Draws a character into a texture, for a card. In FRAME_MSG_PREPARE, on the interactive thread.
//
//     CUiChPortrait m_portrait{{256, 512}};
//     SetCardPicture(m_portrait.IsUsable() ? m_portrait.GetMaterial() : fixedPicture);
//     m_portrait.Render(figure.GetModels(), {.eye = chest + offset, .target = chest, .halfWidth = 0.16f});
#pragma once

#include "Engine/Gr/Scene/GrModel.h"

struct UiChPortraitView {
    Coord3f eye, target;
    float halfWidth;  // the tangent of half the horizontal field of view
    // From UiChPortraitCreateBackdrop. Without one the background is black.
    HGrModel backdrop = {};
};

class CUiChPortrait {
public:
    explicit CUiChPortrait(Coord2u dims);

    // Not on a device that can't draw into textures: then the material is null, and Render does nothing.
    bool IsUsable() const { return bool(m_material); }
    // Always the same one, also after the device was reset.
    const HGrMaterial& GetMaterial() const { return m_material; }
    // The models get the view's camera, and keep their lights. Transforms and haze stay as they were.
    void Render(std::span<const HGrModel> models, const UiChPortraitView& view) const;

private:
    Coord2u m_dims;
    HGrTexture m_texture;
    HGrMaterial m_material;
};

// A picture that fills the portrait behind the character.
HGrModel UiChPortraitCreateBackdrop(const FilePath& picture);

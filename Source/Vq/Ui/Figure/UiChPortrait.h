// Renders a character into a texture, for a card. Use it in FRAME_MSG_PREPARE, on the interactive thread.
//
//     CUiChPortrait m_portrait{{256, 512}};
//     SetCardPicture(m_portrait.IsUsable() ? m_portrait.GetMaterial() : fixedPicture);
//     m_portrait.Render(figure.GetModels(), {.eye = chest + offset, .target = chest, .halfWidth = 0.16f});
#pragma once

#include "Engine/Gr/Scene/GrModel.h"

struct UiChPortraitView {
    Coord3f eye, target;
    float halfWidth;  // the tangent of half the horizontal field of view
    // From UiChPortraitCreateBackdrop. Without a backdrop the background is black.
    HGrModel backdrop = {};
};

class CUiChPortrait {
public:
    explicit CUiChPortrait(Coord2u dims);

    // False when the device can't render into textures. The material is null then, and Render does nothing.
    bool IsUsable() const { return bool(m_material); }
    // The same material for the portrait's whole life, even after the device was reset.
    const HGrMaterial& GetMaterial() const { return m_material; }
    // Draws the models with the view's camera and their own lights. Transforms and haze are restored.
    void Render(std::span<const HGrModel> models, const UiChPortraitView& view) const;

private:
    Coord2u m_dims;
    HGrTexture m_texture;
    HGrMaterial m_material;
};

// A picture that fills the portrait behind the character.
HGrModel UiChPortraitCreateBackdrop(const FilePath& picture);

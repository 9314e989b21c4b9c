// What a distant model is drawn as: one quad that faces the viewer and shows a picture of it. The model owns
// its impostor, and asks it in each frame:
//
//     if (impostor.Update(eye, distanceSq, now, {})) {
//         drawList.Add(impostor.Place(billboard, eye, scale));
//         alpha = impostor.SplitAlpha(alpha);     // what is left for the model itself
//     }
//
// On the interactive thread.
#pragma once

#include "Base/Rtl/List.h"
#include "Engine/Gr/Scene/GrModel.h"
#include "Engine/Model/Impostor/ImpostorPictures.h"

class CModelImpostor {
public:
    // How long a model takes to become its impostor, and back.
    static constexpr int32_t FADE_TICKS = 150'000;

    CModelImpostor(const ImpostorSubject& subject, const Coord3f& position, const Coord3f& forward,
                   const Coord3f& up);
    void SetPlacement(const Coord3f& position, const Coord3f& forward, const Coord3f& up);

    struct Wishes {
        bool isAtOnce = false;      // a model that has come near is itself again, whatever the fade
        bool isSecondView = false;  // of the same frame: nothing fades, and no use is counted
    };
    // Whether the quad is to be drawn. Takes its picture if need be.
    bool Update(const Coord3f& eye, float distanceSq, int64_t now, Wishes wishes);
    const HGrModel& Place(const GrMatrix& billboard, const Coord3f& eye, float scale);
    uint8_t SplitAlpha(uint8_t alpha);
    bool IsFullyShown() const { return m_fade == FADE_TICKS; }
    void SetAlpha(uint8_t alpha);

    // Releases the quads of all impostors, which make new ones when there are sheets again.
    static void ReleaseQuads();

private:
    static constexpr int32_t FADE_UNDECIDED = -1;

    void StepFade(bool isWanted, int64_t now);
    void Show(const ImpostorPicture& picture);
    const HGrMaterial& GetMaterial() const { return m_isSolid ? m_materials.solid : m_materials.fading; }

    Coord3f m_position{};
    int32_t m_fade = FADE_UNDECIDED;  // from 0, the model, to FADE_TICKS
    int64_t m_fadedAt = 0;
    std::shared_ptr<CImpostorSet> m_set;
    // How far the quad rolls for a viewer who looks along x, and along y.
    Coord4f m_rollAlongX{}, m_rollAlongY{};
    HGrModel m_quad;
    ImpostorMaterials m_materials;
    bool m_isSolid = true;
    uint32_t m_shownSerial = 0;
    TLink<CModelImpostor> m_link;  // while it has a quad
    static TList<CModelImpostor, &CModelImpostor::m_link> s_withQuads;
};

// The pictures that impostors show: eight of each model, from all round and a little above, in rectangles of
// a few shared render targets. They are taken when first needed. When the sheets are full, those that the
// most models showed in the last frame keep their places.
#pragma once

#include <array>
#include <functional>
#include <memory>

#include "Engine/Gr/Material/GrMaterial.h"
#include "Engine/Gr/Texture/GrTextureSheet.h"

constexpr uint32_t MODEL_IMPOSTOR_ANGLES = 8;

// Which eighth of the circle a direction lies in. The picture with that number looks along it.
uint32_t ImpostorGetOctant(Coord2f direction);

// A model that has been set up for its picture.
class IImpostorSitter {
public:
    virtual ~IImpostorSitter() = default;
    // With the current camera, into the current target.
    virtual void Draw() = 0;
};

struct ImpostorSubject {
    // Subjects with the same key look the same.
    struct Key {
        const void *geometry, *skeleton;
        uint32_t variant;

        auto operator<=>(const Key&) const = default;
    } key;
    float radius, upper, lower;  // its bounding cylinder
    float distance;              // from which it is taken
    uint32_t tag;                // names its quads in messages
    // Null as long as something that the picture needs hasn't arrived.
    std::function<std::unique_ptr<IImpostorSitter>(const Coord3f& position, Coord2f facing,
                                                   const Coord3f& eye)>
        pose;
};

// Solid ones are cut out: their soft edges, drawn in any order, would hide what comes later behind them. One
// that fades writes no depth, or it would hide the back of its own model.
struct ImpostorMaterials {
    HGrMaterial solid, fading;
};

struct ImpostorPicture {
    HGrTexture place;             // holds its rectangle of a sheet; null while it has none
    ImpostorMaterials materials;  // that sheet's
    RectF rect{};                 // in fractions of the sheet, from the bottom up
    uint32_t serial = 0;          // new for each picture that is taken; 0 while the rectangle holds none
    int64_t triedAt = -1;         // when the subject last wasn't ready
    int64_t usedAt = -1;
    uint32_t useCount = 0;  // of that frame
};

// The pictures of one subject that faces into one octant.
class CImpostorSet {
public:
    // The one that there is, or a new one, whose pictures are taken at the position.
    static std::shared_ptr<CImpostorSet> Acquire(const ImpostorSubject& subject, const Coord3f& position,
                                                 Coord2f facing);
    CImpostorSet(const ImpostorSubject& subject, const Coord3f& position, Coord2f facing);
    ~CImpostorSet();

    const ImpostorSubject& GetSubject() const { return m_subject; }
    uint32_t GetOctant() const { return ImpostorGetOctant(m_facing); }
    int64_t GetNumber() const { return m_number; }  // in the order of their making
    Coord2u GetPictureDims() const;
    // Where the picture stands, in the subject's x and z.
    RectF GetQuad() const;

    // Whether the angle has a place, or could get one.
    bool HasRoom(uint32_t angle) const;
    void CountUse(uint32_t angle, int64_t now);
    // Takes it first if need be. Null when there's no room for it, or the subject isn't ready.
    const ImpostorPicture* GetPicture(uint32_t angle, int64_t now);

    std::array<ImpostorPicture, MODEL_IMPOSTOR_ANGLES> pictures;

private:
    void Measure();
    bool Take(uint32_t angle);

    const ImpostorSubject m_subject;
    const Coord3f m_position;
    const Coord2f m_facing;
    const int64_t m_number;
    RectF m_extents{};  // of the subject's box, as the camera sees it at `m_depth`
    float m_depth = 0;  // 0 for a subject of which no picture can be taken
};

// Without a device that can draw into textures, there are no sheets.
void ImpostorSheetsCreate();
void ImpostorSheetsRelease();
// Once in each frame, with the time of the last one.
void ImpostorSheetsHousekeep(int64_t now);

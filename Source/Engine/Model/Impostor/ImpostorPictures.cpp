#include "Engine/Model/Impostor/ImpostorPictures.h"

#include <limits>
#include <map>

#include "Base/Rtl/Prop.h"
#include "Base/Rtl/Recall.h"
#include "Engine/Gr/Device/GrOffscreen.h"
#include "Engine/Gr/Scene/GrTransform.h"

namespace {

constexpr uint32_t SHEET_COUNT = 14, SHEET_SIZE = 256;
constexpr uint32_t PICTURE_SMALL = 32, PICTURE_LARGE = 64;
constexpr float SMALL_RADIUS_MAX = 45, SMALL_HEIGHT_MAX = 90;
constexpr int64_t HOUSEKEEPING_TICKS = 50'000;

// Cameras look down by 15°.
constexpr float COS_PITCH = 0.9659258f;
constexpr float LOOK_HEIGHT = 76, CAMERA_HEIGHT = LOOK_HEIGHT + 129.4f;
constexpr Coord3f UP = {0, 0, -1};
constexpr float FAR = 0.89239901f, NEAR = 0.36964399f;
constexpr Coord2f CAMERA_DIRECTIONS[MODEL_IMPOSTOR_ANGLES] = {{FAR, -NEAR},  {NEAR, -FAR}, {-NEAR, -FAR},
                                                              {-FAR, -NEAR}, {-FAR, NEAR}, {-NEAR, FAR},
                                                              {NEAR, FAR},   {FAR, NEAR}};

struct Sheet {
    HGrTextureSheet sheet;
    ImpostorMaterials materials;
};

using SetKey = std::pair<ImpostorSubject::Key, uint32_t>;  // and the octant
std::map<SetKey, std::weak_ptr<CImpostorSet>> s_sets;
TArray<Sheet> s_sheets;
int64_t s_setsMade = 0;
uint32_t s_lastSerial = 0;
uint32_t s_resetCount = 0;
int64_t s_housekeptAt = 0;
bool s_isShortOfRoom = false;

template <class Function>
void ForEachPicture(Function&& function) {
    for (const auto& [key, weak] : s_sets) {
        const std::shared_ptr<CImpostorSet> set = weak.lock();
        for (ImpostorPicture& picture : set->pictures) function(*set, picture);
    }
}

bool GivePlace(ImpostorPicture& picture, Coord2u dims) {
    for (const Sheet& sheet : s_sheets) {
        const auto place = GrTextureSheetAlloc(sheet.sheet, dims);
        if (!place) continue;
        const auto fraction = [](uint32_t texels) { return static_cast<float>(texels) / SHEET_SIZE; };
        const auto [x0, y0, x1, y1] = place->rect;
        picture.place = place->texture;
        picture.materials = sheet.materials;
        picture.rect = {fraction(x0), fraction(y0), fraction(x1), fraction(y1)};
        return true;
    }
    return false;
}

void TakePlace(ImpostorPicture& picture) {
    picture.place = nullptr;
    picture.materials = {};
    picture.serial = 0;
}

// As many pictures as have places now keep or get one: those that were used most.
void Rebalance(int64_t now) {
    struct Entry {
        uint32_t score;
        ImpostorPicture* picture;
        Coord2u dims;
        int64_t age;
    };
    TArray<Entry> entries;
    size_t placedCount = 0;
    ForEachPicture([&](CImpostorSet& set, ImpostorPicture& picture) {
        entries.Add(
            {picture.usedAt == now ? picture.useCount : 0, &picture, set.GetPictureDims(), -set.GetNumber()});
        placedCount += static_cast<bool>(picture.place);
    });
    // Among equals nothing changes hands. The sets' own order is that of addresses, which differ between
    // runs.
    std::ranges::stable_sort(entries, std::greater(), [](const Entry& entry) {
        return std::tuple(entry.score, bool(entry.picture->place), entry.age);
    });

    size_t end = entries.Count();
    while (end > placedCount && !entries[end - 1].score) TakePlace(*entries[--end].picture);
    for (const Entry& entry : std::span(entries).first(placedCount)) {
        while (entry.score && !entry.picture->place && !GivePlace(*entry.picture, entry.dims)) {
            if (end <= placedCount) return;
            TakePlace(*entries[--end].picture);
        }
    }
}

}  // namespace

uint32_t ImpostorGetOctant(Coord2f direction) {
    const auto [x, y] = direction;
    if (std::abs(x) <= std::abs(y)) return y > 0 ? (x >= 0 ? 2 : 1) : (x >= 0 ? 5 : 6);
    return y > 0 ? (x >= 0 ? 3 : 0) : (x >= 0 ? 4 : 7);
}

std::shared_ptr<CImpostorSet> CImpostorSet::Acquire(const ImpostorSubject& subject, const Coord3f& position,
                                                    Coord2f facing) {
    std::weak_ptr<CImpostorSet>& known = s_sets[{subject.key, ImpostorGetOctant(facing)}];
    std::shared_ptr<CImpostorSet> set = known.lock();
    if (!set) known = set = std::make_shared<CImpostorSet>(subject, position, facing);
    return set;
}

CImpostorSet::CImpostorSet(const ImpostorSubject& subject, const Coord3f& position, Coord2f facing)
    : m_subject(subject), m_position(position), m_facing(facing), m_number(++s_setsMade) {
    Measure();
}

CImpostorSet::~CImpostorSet() { s_sets.erase({m_subject.key, GetOctant()}); }

void CImpostorSet::Measure() {
    const Coord3f eye = {m_subject.distance * COS_PITCH, 0, -CAMERA_HEIGHT};
    const GrMatrix view = GrMatrixLookAlong(eye, MathNormalize(Coord3f{0, 0, -LOOK_HEIGHT} - eye), UP);
    TArray<Coord3f> corners;
    for (const float x : {-m_subject.radius, m_subject.radius})
        for (const float y : {-m_subject.radius, m_subject.radius})
            for (const float z : {-m_subject.lower, -m_subject.upper}) corners.Add(view.Point({x, y, z}));
    // A file may say that the camera stands within the box.
    if (!std::ranges::all_of(corners, [](const Coord3f& corner) { return corner.z > 1; })) return;

    const float depth = std::ranges::max(corners, {}, &Coord3f::z).z;
    RectF extents = MATH_RECT_NONE;
    for (const Coord3f& corner : corners) {
        const Coord3f seen = corner * (depth / corner.z);
        extents = MathRectUnion(extents, Coord2f{seen.x, seen.y});
    }
    if (!std::isnormal(extents.Width() * extents.Height())) return;
    m_extents = extents;
    m_depth = depth;
}

Coord2u CImpostorSet::GetPictureDims() const {
    const float radius = m_subject.radius, height = std::abs(m_subject.upper - m_subject.lower);
    if (radius <= SMALL_RADIUS_MAX && height <= SMALL_HEIGHT_MAX) return {PICTURE_SMALL, PICTURE_SMALL};
    if (radius > 2 * height) return {PICTURE_LARGE, PICTURE_SMALL};
    return {4 * radius < height ? PICTURE_SMALL : PICTURE_LARGE, PICTURE_LARGE};
}

RectF CImpostorSet::GetQuad() const {
    const float scale = m_subject.distance * COS_PITCH / m_depth;
    const float middle = (-m_subject.lower - m_subject.upper) / 2, reach = m_extents.Height() * scale / 2;
    return {m_extents.x0 * scale, middle - reach, m_extents.x1 * scale, middle + reach};
}

bool CImpostorSet::HasRoom(uint32_t angle) const {
    if (pictures[angle].place) return true;
    return m_depth > 0 && std::ranges::any_of(s_sheets, [dims = GetPictureDims()](const Sheet& sheet) {
               return GrTextureSheetCanFit(sheet.sheet, dims);
           });
}

void CImpostorSet::CountUse(uint32_t angle, int64_t now) {
    ImpostorPicture& picture = pictures[angle];
    if (std::exchange(picture.usedAt, now) != now) picture.useCount = 0;
    if (m_depth > 0) ++picture.useCount;
}

const ImpostorPicture* CImpostorSet::GetPicture(uint32_t angle, int64_t now) {
    ImpostorPicture& picture = pictures[angle];
    if (picture.serial) return &picture;
    // A whole wood may ask in one frame.
    if (std::exchange(picture.triedAt, now) == now || m_depth == 0) return nullptr;
    if (!picture.place && !GivePlace(picture, GetPictureDims())) {
        s_isShortOfRoom = true;
        return nullptr;
    }
    if (!Take(angle)) return nullptr;
    picture.serial = ++s_lastSerial;
    picture.triedAt = -1;
    return &picture;
}

bool CImpostorSet::Take(uint32_t angle) {
    const Coord2f away = CAMERA_DIRECTIONS[angle] * m_subject.distance;
    const Coord3f eye = m_position + Coord3f{away.x, away.y, -CAMERA_HEIGHT};
    // Not every driver has pictures, and a recorded session plays back under any.
    const CRecallScope unheard(nullptr);
    CContextRandom& random = PropContextGet()->GetRandom();
    const CContextRandom before = random;
    const std::unique_ptr<IImpostorSitter> sitter = m_subject.pose(m_position, m_facing, eye);
    random = before;
    if (!sitter) return false;

    const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), view(GR_TRANSFORM_VIEW);
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformFrustum(GR_TRANSFORM_PROJECTION, m_extents, m_depth);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, eye, m_position + UP * LOOK_HEIGHT, UP);

    const CGrOffscreenScope offscreen(pictures[angle].place);
    GrDeviceSetViewport(pictures[angle].rect);
    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, 0);
    sitter->Draw();
    return true;
}

void ImpostorSheetsCreate() {
    ASSERT(s_sheets.IsEmpty());
    if (!(GrDeviceGetMetric(GR_METRIC_CAPS) & GR_CAPS_RENDER_TARGET_ALPHA)) return;
    s_resetCount = GrDeviceGetResetCount();
    TArray<HGrTexture> textures;
    for (uint32_t i = 0; i < SHEET_COUNT; ++i) {
        const HGrTextureSheet sheet = GrTextureSheetCreate({SHEET_SIZE, SHEET_SIZE});
        textures.Add(GrTextureSheetGetTexture(sheet));
        GrLayer layer = {textures.Top(), GR_TEXOP_BLEND,
                         GR_TEXFLAG_FADED | GR_TEXFLAG_TRANSFORM | GR_TEXFLAG_CLAMP};
        const HGrMaterial fading = GrMaterialCreate({layer}, GR_MATERIAL_NO_DEPTH_WRITE);
        layer.op = GR_TEXOP_ALPHA_TEST;
        s_sheets.Add({sheet, {GrMaterialCreate({layer}), fading}});
    }
    GrDevicePreloadTextures(textures);
}

void ImpostorSheetsRelease() {
    ForEachPicture([](CImpostorSet&, ImpostorPicture& picture) { TakePlace(picture); });
    s_sheets.Clear();
}

void ImpostorSheetsHousekeep(int64_t now) {
    if (s_sheets.IsEmpty()) return;
    if (const uint32_t count = GrDeviceGetResetCount(); std::exchange(s_resetCount, count) != count) {
        if (!(GrDeviceGetMetric(GR_METRIC_CAPS) & GR_CAPS_RENDER_TARGET_ALPHA))
            return ImpostorSheetsRelease();
        // The pictures keep their places, and are taken again when they are next shown.
        ForEachPicture([](CImpostorSet&, ImpostorPicture& picture) { picture.serial = 0; });
    }
    if (now <= s_housekeptAt + HOUSEKEEPING_TICKS) return;
    s_housekeptAt = now;
    if (std::exchange(s_isShortOfRoom, false)) Rebalance(now);
}

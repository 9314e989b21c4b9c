#include "Sandbox/Content/People/People.h"

#include "Base/Rtl/ByteCursor.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Sandbox/Content/Foley/Foley.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/People/Body/Head.h"
#include "Sandbox/Content/People/Motion/Pose.h"
#include "Sandbox/Content/People/Outfits/Outfits.h"
#include "Sandbox/Content/Shape/Portrait.h"

namespace {

constexpr const char* SEX_NAMES[CHAR_APPEARANCE_SEXES] = {"Man", "Woman"};
constexpr const char* COMPONENT_NAMES[COMPOSITE_COMPONENTS] = {"Face",  "Headgear", "Hair", "Chest",
                                                               "Hands", "Legs",     "Feet", "Cape"};
constexpr const char* BLIT_NAMES[] = {"Skin", "Dress"};
constexpr std::array<float, 2> COST_LIMITS = {1.1f, 1.7f};

Body GetBody(ECharSex sex) { return Body({.feminine = sex == CHAR_SEX_FEMALE ? 1.0f : 0}); }

Part Cut(const Body& body, const PeoplePartId& id) {
    switch (id.component) {
        case COMPOSITE_FACE: return HeadMakeFace(body, HeadDescribeFace(id.sex, id.kind));
        case COMPOSITE_HAIR: return HeadMakeHair(body, id.kind);
        case COMPOSITE_CAPE: return {};
        default: return OutfitCut(body, EPeopleOutfit{id.kind}, id.component);
    }
}

ModelLook GetLook(ECompositeBlit blit) {
    // Two-sided, since skirts, cuffs and locks are single sheets. A cape's hem is cut out by the alpha.
    return {.layers = {{.texture = PEOPLE_FILE_UNPAINTED,
                        .op = blit == COMPOSITE_BLIT_CAPE ? GR_TEXOP_ALPHA_TEST : GR_TEXOP_LOAD,
                        .blitSlot = uint8_t(blit)}},
            .bits = blit == COMPOSITE_BLIT_DRESS ? uint8_t{MDLEXP_MTL_TWO_SIDED} : uint8_t{0}};
}

Mesh MakeMesh(const Body& body, const PeoplePartId& id, const Part& part, ECompositeBlit blit) {
    Mesh mesh = part.Get(blit).GetMesh(blit, PeopleGetPlace(id));
    if (blit == COMPOSITE_BLIT_SKIN && part.bares) {
        const PeoplePartId bare = {id.sex, id.component, PEOPLE_BARE};
        mesh += MakeMesh(body, bare, Cut(body, bare), blit).Where([&](const Coord3f& at) {
            return part.bares({std::abs(at.x), at.y, at.z});
        });
    }
    return mesh;
}

// The picture's alpha is the mask.
CCanvas Bake(const PeoplePartId& id, ECompositeBlit blit) {
    const Body body = GetBody(id.sex);
    const Mesh beside = id.IsShared() ? HeadMakeDummy(body) : Mesh();
    return Cut(body, id).Get(blit).Bake(blit, PeopleGetPlace(id), beside);
}

CImage ReadImage(const CCatalog& catalog, FileId file) {
    return std::move(GrImageLoadFromMemory(*catalog.Read(file))->image);
}

// Only removes the alpha blocks, so the colours stay exactly the same.
ByteArray WithoutAlpha(const CImage& masked) {
    constexpr size_t HALF_BLOCK = 8;
    CImage opaque(GR_FORMAT_DXT5, masked.GetDims());
    ImgBlt(opaque, masked);
    for (uint32_t level = 0; level < opaque.GetLevels(); ++level)
        for (size_t at = 0; at < opaque.GetBits(level).size(); at += 2 * HALF_BLOCK)
            std::ranges::fill(opaque.GetBits(level).subspan(at, HALF_BLOCK), std::byte{0xFF});
    CImage picture(GR_FORMAT_DXT1, masked.GetDims());
    ImgBlt(picture, opaque);
    return *GrImageWriteMemory("htex", picture);
}

// A mask's file also contains the colours, so that the picture, the half-size versions and the icon can be
// made from it.
void ListPictures(CCatalog& catalog, const PeoplePartId& id, ECompositeBlit blit, const std::string& name) {
    const auto addWithHalf = [&](FileId file, const std::string& fileName, CatalogMaker maker) {
        catalog.Add(file, fileName, std::move(maker));
        catalog.Add(file + 1, fileName + "Half", [&catalog, file] {
            return *GrImageWriteMemory("htex", ReadImage(catalog, file).GetView().Sub(1));
        });
    };
    const FileId picture = id.GetPicture(blit), mask = id.GetMask(blit);
    addWithHalf(mask ? mask : picture, mask ? name + "Mask" : name, [=] {
        return TextureFileMake(Bake(id, blit).Finish(), mask ? GR_FORMAT_DXT5 : GR_FORMAT_DXT1);
    });
    if (mask) addWithHalf(picture, name, [&catalog, mask] { return WithoutAlpha(ReadImage(catalog, mask)); });
}

CCanvas ToCanvas(const CImage& image) {
    CImage pixels(GR_FORMAT_ARGB8888, image.GetDims(), 1);
    ImgBlt(pixels, image);
    CCanvas canvas(image.GetDims());
    canvas.Fill([cursor = ByteCursor(pixels.GetBits())](Coord2f) mutable {
        const uint32_t argb = *cursor.Read<uint32_t>();
        return PaintTexel{PaintRgb(argb), float(argb >> 24) / 255};
    });
    return canvas;
}

// Poses a piece for its icon.
Mesh PoseForIcon(const Mesh& dress, ECompositeComponent component) {
    const auto isRight = [](const Coord3f& at) { return at.x > 0; };
    switch (component) {
        case COMPOSITE_CHEST:
            // Moves the sleeves inwards.
            return dress.Warped([](const Coord3f& at) {
                return Coord3f{at.x - std::copysign(0.55f * std::max(std::abs(at.x) - 11, 0.0f), at.x), at.y,
                               at.z};
            });
        case COMPOSITE_HANDS: return dress.Where(isRight).Turned(AXIS_UP, -0.7f);
        case COMPOSITE_FEET: return dress.Where(isRight).Turned(AXIS_UP, -1.1f);
        case COMPOSITE_HEADGEAR: return dress.Turned(AXIS_UP, 0.5f).Turned(AXIS_X, 0.35f);
        default: return dress;
    }
}

ByteArray MakeLoose(const CCatalog& catalog, const PeoplePartId& id) {
    const PeopleRect rect = PartGetRect(COMPOSITE_BLIT_DRESS, PeopleGetPlace(id));
    const Coord2u dims = ConstCompositeGetBlitDims(COMPOSITE_BLIT_DRESS);
    const Body body = GetBody(id.sex);
    const Mesh dress = body.Grown(body.Sewn(
        Cut(body, id).dress.GetMesh(COMPOSITE_BLIT_DRESS, PeopleGetPlace(id), SHEET_ALIKE | SHEET_OUTSIDE)));
    const Mesh posed = PoseForIcon(dress, id.component).Changed([&](MeshVertex& vertex) {
        vertex.uv = {(vertex.uv.x * float(dims.x) - float(rect.x0)) / float(rect.Width()),
                     (vertex.uv.y * float(dims.y) - float(rect.y0)) / float(rect.Height())};
        vertex.bones = {};
        vertex.seam = 0;
    });
    const Portrait icon =
        PortraitPaintItem(posed, ToCanvas(ReadImage(catalog, id.GetMask(COMPOSITE_BLIT_DRESS))));

    // Clothes are shown lying on their backs.
    const bool isClothing = id.component == COMPOSITE_CHEST || id.component == COMPOSITE_LEGS;
    const Mesh lying = isClothing ? posed.Turned(AXIS_X, -MATH_PI / 2).Scaled({1, 1, 0.45f}) : posed;
    const auto [low, high] = lying.GetBox();
    ModelLook look = LookPainted(id.GetPicture(COMPOSITE_BLIT_DRESS) + 1);
    look.bits = MDLEXP_MTL_TWO_SIDED;
    return ModelWrite(
        {.meshes = {{lying.Moved({-(low.x + high.x) / 2, -(low.y + high.y) / 2, -high.z}), look}},
         .image = TextureFileMake(icon.picture.Finish(), GR_FORMAT_DXT5),
         .imageMask = TextureFileMake(icon.mask.Finish(), GR_FORMAT_DXT5)});
}

void ListPart(CCatalog& catalog, const PeoplePartId& id) {
    const std::string name =
        StrPrintf("People/%s%s%s", id.IsShared() ? "" : SEX_NAMES[id.sex], COMPONENT_NAMES[id.component],
                  id.IsWorn() ? OutfitGetName(EPeopleOutfit{id.kind}) : std::to_string(id.kind));
    catalog.Add(id.GetGeometry(), name, [id] { return ModelWrite(PeopleDescribePart(id)); });
    if (id.IsWorn() && id.sex == CHAR_SEX_MALE)
        catalog.Add(id.GetLoose(), name + "Loose", [&catalog, id] { return MakeLoose(catalog, id); });
    for (const ECompositeBlit blit : PART_BLITS)
        if (id.GetPicture(blit)) ListPictures(catalog, id, blit, name + BLIT_NAMES[blit]);
}

ByteArray MakeUnpainted() {
    CCanvas canvas({8, 8});
    canvas.Fill([](Coord2f) { return PaintTexel{PAINT_STONE}; });
    return TextureFileMake(canvas.Finish(), GR_FORMAT_DXT1);
}

}  // namespace

ModelDesc PeopleDescribeSkeleton(ECharSex sex) {
    const Body body = GetBody(sex);
    FoleyKeys sounds = FoleyListSteps();
    sounds.Append(FoleyListVoice(sex == CHAR_SEX_FEMALE ? FOLEY_VOICE_WOMAN : FOLEY_VOICE_MAN));
    return {.kind = MODEL_KIND_COMPOSITED,
            .bones = body.GetBones(),
            .points = body.GetPoints(),
            .animationFiles = {PEOPLE_FILE_MOTIONS + sex},
            .soundKeys = std::move(sounds),
            // Cylinders for the whole figure, its trunk, and its head.
            .cylinders = {{18, BODY_HEIGHT, 0}, {12, BODY_HEIGHT, 0}, {8, BODY_HEIGHT, BODY_SHOULDER}}};
}

ModelDesc PeopleDescribeMotions(ECharSex sex) {
    const Body body = GetBody(sex);
    ModelDesc motions = {.kind = MODEL_KIND_COMPOSITED, .bones = body.GetBones()};
    for (const auto add : {PoseAddGaits, PoseAddFighting, PoseAddWeapons, PoseAddPastimes, PoseAddGestures})
        add(body, motions.sequences);
    return motions;
}

TArray<PeoplePartId> PeopleListParts() {
    TArray<PeoplePartId> parts;
    for (const ECharSex sex : {CHAR_SEX_MALE, CHAR_SEX_FEMALE}) {
        const auto add = [&](ECompositeComponent component, uint32_t kind) {
            const PeoplePartId id = {sex, component, kind};
            if (sex == CHAR_SEX_MALE || !id.IsShared()) parts.Add(id);
        };
        add(COMPOSITE_CAPE, 0);
        for (uint32_t kind = 0; kind < HeadGetFaces(sex, CHAR_APPEARANCE_CHAPTERS - 1).end; ++kind)
            add(COMPOSITE_FACE, kind);
        for (uint32_t kind = 0; kind < HEAD_HAIRS; ++kind) add(COMPOSITE_HAIR, kind);
        for (uint32_t kind = 0; kind < PEOPLE_OUTFITS; ++kind)
            for (const ECompositeComponent component : PEOPLE_OUTFIT_COMPONENTS)
                if (OutfitHas(EPeopleOutfit{kind}, component)) add(component, kind);
    }
    return parts;
}

ModelDesc PeopleDescribePart(const PeoplePartId& id) {
    const Body body = GetBody(id.IsShared() ? CHAR_SEX_MALE : id.sex);
    const Part part = Cut(body, id);
    ModelDesc desc = {.kind = MODEL_KIND_PART, .bones = body.GetBones(), .costLimits = COST_LIMITS};
    if (id.component == COMPOSITE_CAPE) desc.cloths.Add(GarmentMakeCape(body, GetLook(COMPOSITE_BLIT_CAPE)));
    if (id.IsWorn()) desc.geometryClass = OutfitGetMaterial(EPeopleOutfit{id.kind});
    const auto add = [&](const Mesh& mesh, ModelLook look) {
        if (!mesh.indices.IsEmpty()) desc.meshes.Add({body.Grown(body.Sewn(mesh)), std::move(look)});
    };
    for (const ECompositeBlit blit : PART_BLITS) add(MakeMesh(body, id, part, blit), GetLook(blit));
    ModelLook oneSided = GetLook(COMPOSITE_BLIT_DRESS);
    oneSided.bits = 0;
    add(part.dress.GetMesh(COMPOSITE_BLIT_DRESS, PeopleGetPlace(id), SHEET_OUTSIDE | SHEET_INSIDE),
        std::move(oneSided));
    return desc;
}

ECompositeComponent PeopleGetPlace(const PeoplePartId& id) {
    return id.component == COMPOSITE_HEADGEAR && OutfitCoversHair(EPeopleOutfit{id.kind}) ? COMPOSITE_HAIR
                                                                                          : id.component;
}

void PeopleListFiles(CCatalog& catalog) {
    for (const ECharSex sex : {CHAR_SEX_MALE, CHAR_SEX_FEMALE}) {
        const std::string name = std::string("People/") + SEX_NAMES[sex];
        catalog.Add(
            PEOPLE_FILE_SKELETON + sex, name + "Skeleton",
            [=] { return ModelWrite(PeopleDescribeSkeleton(sex)); }, CATALOG_AT_START);
        catalog.Add(
            PEOPLE_FILE_MOTIONS + sex, name + "Motions",
            [=] { return ModelWrite(PeopleDescribeMotions(sex)); }, CATALOG_AT_START);
    }
    catalog.Add(PEOPLE_FILE_UNPAINTED, "People/Unpainted", MakeUnpainted, CATALOG_AT_START);
    catalog.Add(
        CPS_DATA_FILE, "People/Composites", [] { return CpsDataWrite(PeopleDescribeComposites()); },
        CATALOG_AT_START);
    for (const PeoplePartId& id : PeopleListParts()) ListPart(catalog, id);
    PeopleListTownsfolk(catalog);
}

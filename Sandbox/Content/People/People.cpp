#include "Sandbox/Content/People/People.h"

#include <future>

#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/People/Body/Head.h"
#include "Sandbox/Content/People/Dress/Outfits.h"
#include "Sandbox/Content/People/Motion/Pose.h"

namespace {

constexpr const char* SEX_NAMES[PEOPLE_SEXES] = {"Man", "Woman"};
constexpr const char* COMPONENT_NAMES[PEOPLE_COMPONENTS] = {"Face",  "Headgear", "Hair", "Chest",
                                                            "Hands", "Legs",     "Feet", "Cape"};
constexpr const char* SLOT_NAMES[] = {"Skin", "Dress"};
constexpr EPeopleSlot PAINTED_SLOTS[] = {PEOPLE_SLOT_SKIN, PEOPLE_SLOT_DRESS};

constexpr const Outfit* OUTFITS[PEOPLE_OUTFITS] = {&OUTFIT_BARE, &OUTFIT_PLATE, &OUTFIT_LEATHER,
                                                   &OUTFIT_ROBE};
constexpr FaceDesc FACES[PEOPLE_FACES] = {
    {},
    {.jaw = 0.95f,
     .nose = 0.85f,
     .eyes = 1.08f,
     .eyeSlant = 0.03f,
     .browSlant = 0.02f,
     .browArch = 0.2f,
     .smile = 0.22f,
     .iris = PaintRgb(0x56983E),
     .freckles = 1},
    {.jaw = 1.06f,
     .nose = 1.08f,
     .eyes = 0.96f,
     .lips = 1.15f,
     .brows = 1.2f,
     .eyeSlant = 0.16f,
     .lids = 0.15f,
     .browSlant = 0.2f,
     .smile = 0.04f,
     .iris = PaintRgb(0x8A5420),
     .stubble = 0.9f},
    {.jaw = 1.02f,
     .nose = 1.2f,
     .eyes = 0.93f,
     .lips = 0.85f,
     .brows = 1.3f,
     .eyeSlant = 0,
     .lids = 0.2f,
     .browSlant = 0.06f,
     .iris = PaintRgb(0x708890),
     .age = 1,
     .hasBeard = true},
};
constexpr PeopleLook WHOLE_LOOKS[PEOPLE_SEXES] = {{PEOPLE_MAN, PEOPLE_LEATHER},
                                                  {PEOPLE_WOMAN, PEOPLE_LEATHER, 0, PEOPLE_PONYTAIL}};

constexpr std::array<float, 2> COST_LIMITS = {0.3f, 1.1f};

Body GetBody(EPeopleSex sex) { return Body({.feminine = sex == PEOPLE_WOMAN ? 1.0f : 0}); }

Part Cut(const Body& body, const PeoplePartId& id) {
    switch (id.component) {
        case PEOPLE_FACE: return HeadMakeFace(body, FACES[id.kind]);
        case PEOPLE_HAIR: return HeadMakeHair(body, EPeopleHair{id.kind});
        case PEOPLE_CHEST: return OUTFITS[id.kind]->chest(body);
        case PEOPLE_HANDS: return OUTFITS[id.kind]->hands(body);
        case PEOPLE_LEGS: return OUTFITS[id.kind]->legs(body);
        case PEOPLE_FEET: return OUTFITS[id.kind]->feet(body);
        default: return {};
    }
}

// The texture that it names serves where the model is given none for the slot.
ModelLook LookOfSlot(EPeopleSex sex, EPeopleSlot slot) {
    const FileId textures[PEOPLE_SLOTS] = {PEOPLE_FILE_WHOLE_SKIN + sex, PEOPLE_FILE_WHOLE_DRESS + sex,
                                           PEOPLE_FILE_CAPE_PICTURE};
    // Skirts, cuffs and locks are single sheets.
    return {.layers = {{.texture = textures[slot], .blitSlot = slot}},
            .bits = slot == PEOPLE_SLOT_DRESS ? uint8_t{MDLEXP_MTL_TWO_SIDED} : uint8_t{0}};
}

Mesh MakeMesh(const PeoplePartId& id, EPeopleSlot slot) {
    const Body body = GetBody(id.sex);
    const Part part = Cut(body, id);
    Mesh mesh = (slot == PEOPLE_SLOT_SKIN ? part.skin : part.dress).GetMesh(slot, id.component);
    if (slot == PEOPLE_SLOT_SKIN && part.bares)
        mesh += MakeMesh({id.sex, id.component, PEOPLE_BARE}, slot).Where([&](const Coord3f& at) {
            return part.bares({std::abs(at.x), at.y, at.z});
        });
    return body.Sewn(mesh);
}

// Its alpha is the mask.
CCanvas Bake(const PeoplePartId& id, EPeopleSlot slot) {
    const Body body = GetBody(id.sex);
    const Part part = Cut(body, id);
    const Mesh beside =
        id.component == PEOPLE_HAIR ? MakeMesh({id.sex, PEOPLE_FACE}, PEOPLE_SLOT_SKIN) : Mesh();
    return (slot == PEOPLE_SLOT_SKIN ? part.skin : part.dress).Bake(slot, id.component, beside);
}

ByteArray WritePicture(const CCanvas& baked, bool isMask, bool isHalfSize) {
    CCanvas canvas = baked;
    canvas.Brush().Each([&](Coord2f, PaintTexel& texel) {
        texel = isMask ? PaintTexel{PAINT_WHITE, texel.alpha} : PaintTexel{texel.color};
    });
    const CImage chain = TextureFileMakeChain(canvas.Finish(), isMask ? GR_FORMAT_DXT5 : GR_FORMAT_DXT1);
    return *GrImageWriteMemory("htex", chain.GetView().Sub(isHalfSize));
}

ModelDesc DescribeSkeleton(EPeopleSex sex) {
    const Body body = GetBody(sex);
    // All of it, its trunk, and its head.
    return {.kind = MODEL_KIND_COMPOSITED,
            .bones = body.GetBones(),
            .points = body.GetPoints(),
            .animationFiles = {PEOPLE_FILE_MOTIONS + sex},
            .cylinders = {{18, BODY_HEIGHT, 0}, {12, BODY_HEIGHT, 0}, {8, BODY_HEIGHT, BODY_SHOULDER}}};
}

ByteArray MakeWhole(EPeopleSex sex) {
    ModelDesc whole = DescribeSkeleton(sex);
    whole.kind = MODEL_KIND_WHOLE;
    whole.animationFiles = {};
    whole.sequences = PeopleDescribeMotions(sex).sequences;
    whole.costLimits = COST_LIMITS;
    for (const EPeopleSlot slot : PAINTED_SLOTS) {
        whole.meshes.Add({{}, LookOfSlot(sex, slot)});
        for (const PeoplePartId& id : WHOLE_LOOKS[sex].GetParts())
            whole.meshes.Top().mesh += MakeMesh(id, slot);
    }
    return ModelWrite(whole);
}

ByteArray MakeWholePicture(const CCatalog& catalog, EPeopleSex sex, EPeopleSlot slot) {
    CImage picture(GR_FORMAT_ARGB8888, PEOPLE_SLOT_DIMS[slot]);
    std::ranges::fill(picture.GetBits(), std::byte{0xFF});
    for (PeoplePartId id : WHOLE_LOOKS[sex].GetParts()) {
        if (!id.HasPicture(slot) && id.component >= PEOPLE_CHEST) id.kind = PEOPLE_BARE;
        if (id.HasPicture(slot))
            ImgBlt(picture.GetView().Crop(PEOPLE_RECTS[slot][id.component]),
                   GrImageLoadFromMemory(*catalog.Read(id.GetPicture(slot)))->image.GetView().Sub(0, 1));
    }
    return TextureFileMake(picture, GR_FORMAT_DXT1);
}

void ListPart(CCatalog& catalog, const PeoplePartId& id) {
    const bool isWorn = id.component >= PEOPLE_CHEST && id.component != PEOPLE_CAPE;
    const std::string name = StrPrintf("People/%s%s%s", SEX_NAMES[id.sex], COMPONENT_NAMES[id.component],
                                       isWorn ? OUTFITS[id.kind]->name : std::to_string(id.kind));
    catalog.Add(id.GetGeometry(), name, [=] { return ModelWrite(PeopleDescribePart(id)); });
    for (const EPeopleSlot slot : PAINTED_SLOTS) {
        if (!id.HasPicture(slot)) continue;
        // Four files come from one baking.
        const std::shared_future<CCanvas> baked = std::async(std::launch::deferred, Bake, id, slot);
        for (const bool isMask : {false, true})
            for (const bool isHalfSize : {false, true})
                catalog.Add((isMask ? id.GetMask(slot) : id.GetPicture(slot)) + isHalfSize,
                            name + SLOT_NAMES[slot] + (isMask ? "Mask" : "") + (isHalfSize ? "Half" : ""),
                            [=] { return WritePicture(baked.get(), isMask, isHalfSize); });
    }
}

}  // namespace

TArray<PeoplePartId> PeopleLook::GetParts() const {
    TArray<PeoplePartId> parts = {{sex, PEOPLE_FACE, face}, {sex, PEOPLE_HAIR, hair}};
    for (const EPeopleComponent component : PEOPLE_OUTFIT_COMPONENTS) parts.Add({sex, component, outfit});
    return parts;
}

TArray<PeoplePartId> PeopleListParts() {
    TArray<PeoplePartId> parts;
    for (const EPeopleSex sex : {PEOPLE_MAN, PEOPLE_WOMAN}) {
        const auto add = [&](EPeopleComponent component, uint32_t count) {
            for (uint32_t kind = 0; kind < count; ++kind) parts.Add({sex, component, kind});
        };
        add(PEOPLE_FACE, PEOPLE_FACES), add(PEOPLE_HAIR, PEOPLE_HAIRS), add(PEOPLE_CAPE, 1);
        for (const EPeopleComponent component : PEOPLE_OUTFIT_COMPONENTS) add(component, PEOPLE_OUTFITS);
    }
    return parts;
}

ModelDesc PeopleDescribePart(const PeoplePartId& id) {
    const Body body = GetBody(id.sex);
    ModelDesc part = {.kind = MODEL_KIND_PART, .bones = body.GetBones(), .costLimits = COST_LIMITS};
    if (id.component == PEOPLE_CAPE)
        part.cloths.Add(OutfitMakeCape(body, LookOfSlot(id.sex, PEOPLE_SLOT_CAPE)));
    for (const EPeopleSlot slot : PAINTED_SLOTS)
        if (Mesh mesh = MakeMesh(id, slot); !mesh.indices.IsEmpty())
            part.meshes.Add({std::move(mesh), LookOfSlot(id.sex, slot)});
    return part;
}

ModelDesc PeopleDescribeMotions(EPeopleSex sex) {
    const Body body = GetBody(sex);
    ModelDesc motions = {.kind = MODEL_KIND_COMPOSITED, .bones = body.GetBones()};
    for (const auto add : {PoseAddGaits, PoseAddFighting, PoseAddPastimes}) add(body, motions.sequences);
    return motions;
}

void PeopleListFiles(CCatalog& catalog) {
    for (const EPeopleSex sex : {PEOPLE_MAN, PEOPLE_WOMAN}) {
        const std::string name = std::string("People/") + SEX_NAMES[sex];
        catalog.Add(PEOPLE_FILE_SKELETON + sex, name + "Skeleton",
                    [=] { return ModelWrite(DescribeSkeleton(sex)); });
        catalog.Add(PEOPLE_FILE_MOTIONS + sex, name + "Motions",
                    [=] { return ModelWrite(PeopleDescribeMotions(sex)); });
        catalog.Add(PEOPLE_FILE_WHOLE + sex, name, [=] { return MakeWhole(sex); });
        catalog.Add(PEOPLE_FILE_WHOLE_SKIN + sex, name + "Skin",
                    [&catalog, sex] { return MakeWholePicture(catalog, sex, PEOPLE_SLOT_SKIN); });
        catalog.Add(PEOPLE_FILE_WHOLE_DRESS + sex, name + "Dress",
                    [&catalog, sex] { return MakeWholePicture(catalog, sex, PEOPLE_SLOT_DRESS); });
    }
    catalog.Add(PEOPLE_FILE_CAPE_PICTURE, "People/CapePicture",
                [] { return TextureFileMake(OutfitPaintCape().Finish(), GR_FORMAT_DXT5); });
    for (const PeoplePartId& id : PeopleListParts()) ListPart(catalog, id);
}

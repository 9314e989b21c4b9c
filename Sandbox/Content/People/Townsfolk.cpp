// Combines the models of townspeople, as the client does for players, but only once.
#include "Sandbox/Rules/Townsfolk.h"

#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Img/ImgAdjust.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Sandbox/Content/People/Body/Part.h"
#include "Sandbox/Content/People/People.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Const/ConstColor.h"

namespace {

constexpr EPeopleOutfit Plain(uint32_t profession) { return PeopleGetOutfit(profession, OUTFIT_STARTER); }
constexpr EPeopleOutfit Grand(uint32_t profession) { return PeopleGetOutfit(profession, OUTFIT_GRAND); }
constexpr EPeopleOutfit MASON = Plain(CHAR_PROFESSION_MASON), DROVER = Plain(CHAR_PROFESSION_DROVER),
                        GLAZIER = Plain(CHAR_PROFESSION_GLAZIER), LAMP = Plain(CHAR_PROFESSION_LAMPLIGHTER),
                        KILN = Plain(CHAR_PROFESSION_KILNWRIGHT), WEAVER = Plain(CHAR_PROFESSION_WEAVER),
                        FOWLER = Plain(CHAR_PROFESSION_FOWLER), CUTLER = Plain(CHAR_PROFESSION_CUTLER),
                        BELL = Plain(CHAR_PROFESSION_BELLRINGER), KNIGHT = Grand(CHAR_PROFESSION_MASON),
                        HERDER = Grand(CHAR_PROFESSION_DROVER), DAME = Grand(CHAR_PROFESSION_WEAVER),
                        PRIEST = Grand(CHAR_PROFESSION_LAMPLIGHTER), SMOCK = PEOPLE_SMOCK, BARE = PEOPLE_BARE;

constexpr struct Townsperson {
    const char* name;
    ECharSex sex;
    uint32_t face, hair;
    uint32_t skinRgb, hairRgb, dyeRgb;
    EPeopleOutfit pieces[OUTFIT_PIECES];  // feet, legs, hands, chest, head
} TOWNSFOLK[TOWNSFOLK_KINDS] = {
    {"Guard", CHAR_SEX_MALE, 2, 0, 0xDDA582, 0x4A2E1C, 0x2C4C9C, {MASON, MASON, MASON, MASON, KNIGHT}},
    {"Captain", CHAR_SEX_FEMALE, 5, 9, 0xC88E68, 0x1E1814, 0x2C4C9C, {KNIGHT, KNIGHT, KNIGHT, KNIGHT, BARE}},
    {"Merchant", CHAR_SEX_MALE, 6, 3, 0xEEB892, 0xA8441C, 0x6C3488, {GLAZIER, WEAVER, BARE, SMOCK, BARE}},
    {"Dyer", CHAR_SEX_FEMALE, 17, 24, 0xE8B88C, 0x2C2430, 0x248C88, {SMOCK, SMOCK, KILN, SMOCK, BARE}},
    {"Smith", CHAR_SEX_MALE, 23, 30, 0x74482E, 0x16120E, 0x6C4424, {KILN, KILN, KILN, KILN, BARE}},
    {"Healer", CHAR_SEX_FEMALE, 1, 12, 0xF8C8A4, 0xEAD49A, 0x5C9C6C, {LAMP, LAMP, BARE, SMOCK, LAMP}},
    {"Elder", CHAR_SEX_MALE, 3, 7, 0xDDA582, 0xC8C6C0, 0x5C6474, {WEAVER, WEAVER, BARE, WEAVER, BARE}},
    {"Scout", CHAR_SEX_FEMALE, 4, 8, 0xEEB892, 0xA8441C, 0x3C7C3C, {FOWLER, FOWLER, FOWLER, FOWLER, FOWLER}},
    {"Farmer", CHAR_SEX_MALE, 9, 2, 0xC88E68, 0x8A5A30, 0xA88C48, {DROVER, SMOCK, BARE, SMOCK, SMOCK}},
    {"Scholar",
     CHAR_SEX_FEMALE,
     26,
     40,
     0x905E3C,
     0x16120E,
     0x3C4488,
     {GLAZIER, WEAVER, WEAVER, WEAVER, GLAZIER}},
    {"Bandit",
     CHAR_SEX_MALE,
     14,
     17,
     0xC49A6C,
     0x121418,
     0x483C34,
     {FOWLER, CUTLER, FOWLER, CUTLER, Grand(CHAR_PROFESSION_CUTLER)}},
    {"Ringer", CHAR_SEX_FEMALE, 28, 43, 0xAC7850, 0x6E2418, 0xD8B030, {BELL, BELL, BELL, BELL, BELL}},
    {"Storekeeper", CHAR_SEX_MALE, 11, 5, 0xEEB892, 0x8A5A30, 0x4C6C44, {DROVER, KILN, DROVER, KILN, SMOCK}},
    {"Steward", CHAR_SEX_FEMALE, 9, 18, 0xF8C8A4, 0xC8C6C0, 0x8C2438, {DAME, DAME, DAME, DAME, BARE}},
    {"Quartermaster",
     CHAR_SEX_MALE,
     18,
     12,
     0x905E3C,
     0x1E1814,
     0x9C5420,
     {DROVER, CUTLER, MASON, MASON, BARE}},
    {"Setter", CHAR_SEX_FEMALE, 12, 30, 0xDDA582, 0x4A2E1C, 0x3C64B4, {PRIEST, PRIEST, PRIEST, PRIEST, BARE}},
    {"Priser", CHAR_SEX_MALE, 8, 21, 0xC49A6C, 0x6E2418, 0xB43424, {HERDER, HERDER, HERDER, HERDER, HERDER}},
};

TArray<PeoplePartId> GetParts(const Townsperson& person) {
    TArray<PeoplePartId> parts = {{person.sex, COMPOSITE_FACE, person.face}};
    for (uint32_t piece = 0; piece < OUTFIT_HEAD; ++piece)
        parts.Add({person.sex, PEOPLE_OUTFIT_COMPONENTS[piece], person.pieces[piece]});
    const PeoplePartId hat = {person.sex, COMPOSITE_HEADGEAR, person.pieces[OUTFIT_HEAD]};
    if (hat.IsWorn()) parts.Add(hat);
    if (PeopleGetPlace(hat) != COMPOSITE_HAIR) parts.Add({person.sex, COMPOSITE_HAIR, person.hair});
    return parts;
}

// The ids of the textures follow that of the model.
FileId GetTexture(ETownsfolk kind, uint32_t blit) { return TownsfolkGetModelFile(kind) + 1 + blit; }

ByteArray MakeModel(ETownsfolk kind) {
    const Townsperson& person = TOWNSFOLK[kind];
    ModelDesc model = PeopleDescribeSkeleton(person.sex);
    for (const PeoplePartId& id : GetParts(person)) {
        const ModelDesc part = PeopleDescribePart(id);
        model.costLimits = part.costLimits;
        if (id.component == COMPOSITE_CHEST) model.geometryClass = part.geometryClass;
        for (const ModelMeshDesc& desc : part.meshes) {
            ModelLook look = LookPainted(GetTexture(kind, desc.look.layers[0].blitSlot));
            look.bits = desc.look.bits;
            const auto all = std::ranges::find_if(model.meshes, [&](const ModelMeshDesc& other) {
                return other.look.layers[0].texture == look.layers[0].texture && other.look.bits == look.bits;
            });
            if (all != model.meshes.end())
                all->mesh += desc.mesh;
            else
                model.meshes.Add({desc.mesh, std::move(look)});
        }
    }
    return ModelWrite(model);
}

void Paint(const CCatalog& catalog, CImage& texture, const PeoplePartId& id, ECompositeBlit blit,
           DyeColor dye) {
    const auto read = [&](FileId file) {
        return std::move(GrImageLoadFromMemory(*catalog.Read(file))->image);
    };
    const PeopleRect area = PartGetArea(blit, PeopleGetPlace(id)),
                     rect = PartGetRect(blit, PeopleGetPlace(id));
    const PeopleRect source = {area.x0 - rect.x0, area.y0 - rect.y0, area.x1 - rect.x0, area.y1 - rect.y0};
    ImgBltRect(texture, {area.x0, area.y0}, read(id.GetPicture(blit)), source, 0);

    const GrColorAdjust adjust = ConstColorDyeToAdjust(dye);
    ImgAdjMatrix matrix;
    matrix.AddHueSaturation(adjust.hue, adjust.saturation, adjust.value);
    CImage dyed = read(id.GetMask(blit) ? id.GetMask(blit) : id.GetPicture(blit));
    ImgAdjust(dyed, matrix);
    ImgBltRect(texture, {area.x0, area.y0}, dyed, source,
               id.GetMask(blit) ? GR_BLT_BLEND | GR_BLT_PRESERVE_DEST_ALPHA : 0);
}

ByteArray MakeTexture(const CCatalog& catalog, const Townsperson& person, ECompositeBlit blit) {
    CImage texture(GR_FORMAT_DXT1, ConstCompositeGetBlitDims(blit));
    for (uint32_t level = 0; level < texture.GetLevels(); ++level)
        std::ranges::fill(texture.GetBits(level), std::byte());
    for (PeoplePartId id : GetParts(person)) {
        if (blit == COMPOSITE_BLIT_SKIN && id.component >= COMPOSITE_CHEST) id.kind = PEOPLE_BARE;
        if (!id.GetPicture(blit)) continue;
        Paint(catalog, texture, id, blit,
              blit == COMPOSITE_BLIT_SKIN ? ConstColorFindDye(CONST_COLOR_SKIN_BASE, person.skinRgb)
              : id.IsWorn()               ? ConstColorFindDye(CONST_COLOR_DYE_BASE, person.dyeRgb)
                                          : ConstColorFindDye(CONST_COLOR_HAIR_BASE, person.hairRgb));
    }
    return *GrImageWriteMemory("htex", texture);
}

}  // namespace

void PeopleListTownsfolk(CCatalog& catalog) {
    for (uint32_t i = 0; i < TOWNSFOLK_KINDS; ++i) {
        const ETownsfolk kind{i};
        const std::string name = std::string("People/") + TOWNSFOLK[kind].name;
        catalog.Add(TownsfolkGetModelFile(kind), name, [=] { return MakeModel(kind); });
        for (const ECompositeBlit blit : PART_BLITS)
            catalog.Add(GetTexture(kind, blit), name + (blit == COMPOSITE_BLIT_SKIN ? "Skin" : "Dress"),
                        [&catalog, kind, blit] { return MakeTexture(catalog, TOWNSFOLK[kind], blit); });
    }
}

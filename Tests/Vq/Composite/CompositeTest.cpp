#include <gtest/gtest.h>

#include <set>

#include "Base/File/PendingFile.h"
#include "Engine/Gr/Texture/GrTextureData.h"
#include "Engine/Gr/Texture/IGrTexture.h"
#include "Engine/Model/ModelObject.h"
#include "Sandbox/Content/Things/Things.h"
#include "Sandbox/Rules/Townsfolk.h"
#include "Tests/Engine/Model/Fixture/ModelStage.h"
#include "Tests/LogCapture.h"
#include "Tests/Sandbox/Content/PeopleFixture/Dresser.h"
#include "Vq/Char/CharData.h"
#include "Vq/Composite/CpsCache.h"
#include "Vq/Composite/CpsPlayer.h"
#include "Vq/Composite/CpsUi.h"
#include "Vq/Const/ConstCostume.h"

namespace {

constexpr uint32_t DROVER = CHAR_PROFESSION_DROVER;
constexpr uint16_t BLUE = 2, GREEN = 3;

size_t HashPixels(const HGrTexture& texture) {
    IGrTextureFlush(texture);
    const CImage& image = HandleGetObject(texture)->GetData().image;
    if (!image) return 0;
    return std::hash<std::string_view>()(
        {reinterpret_cast<const char*>(image.GetBits().data()), image.GetBits().size()});
}

// What can be seen of a figure.
struct Looks {
    uint32_t vertices = 0;
    size_t skin = 0, dress = 0;

    bool operator==(const Looks&) const = default;
};
Looks See(const HComposite& composite) {
    const HModel model = DresserFinish(composite);
    Looks looks = {0, HashPixels(ModelGetTexture(model, COMPOSITE_BLIT_SKIN).texture),
                   HashPixels(ModelGetTexture(model, COMPOSITE_BLIT_DRESS).texture)};
    for (const ModelGeoset& geoset : IModelGet(model).geometry->data.geosets)
        looks.vertices += geoset.vertexCount;
    return looks;
}
Looks See(const DresserLook& look) { return See(DresserCreate(look)); }

ItemData Armor(uint32_t compositeId, uint16_t dye = 0) {
    return {.fileId = compositeId, .material = 1, .dye = dye, .flags = ITEM_FLAG_COMPOSITE | ITEM_FLAG_DYED};
}
void Equip(const HComposite& composite, EItemEquipSlot slot, const ItemData& item, uint16_t dye = 0) {
    HandleGetObject(composite)->SetSlotItem(slot, item.fileId ? slot + 1 : 0, item, dye);
}

class Composite : public testing::Test {
protected:
    Composite() { EXPECT_TRUE(CpsDataLoad(CPS_DATA_FILE)); }
    ~Composite() override { CpsShutdown(); }

    CModelStage m_stage;
    CLogCapture m_log;
};

TEST_F(Composite, ADamagedDataFileIsDeleted) {
    ASSERT_TRUE(FileWrite(CPS_DATA_FILE, ByteArray{std::byte{1}}));
    EXPECT_EQ(CpsDataLoad(CPS_DATA_FILE).Error(), "Failed to parse composite data file (corrupt)");
    EXPECT_EQ(CpsDataLoad(CPS_DATA_FILE).Error(), "Failed to open composite data file");
}

TEST_F(Composite, ChangesEndAsIfItHadBeenMadeSo) {
    DresserLook look = {CHAR_SEX_FEMALE, DROVER, OUTFIT_STARTER, BLUE};
    const HComposite player = DresserCreate(look);
    Looks before = See(player);
    for (uint32_t DresserLook::*choice :
         {&DresserLook::face, &DresserLook::hairColor, &DresserLook::skinColor}) {
        look.*choice += 2;
        ASSERT_TRUE(CpsSetAppearance(player, look.GetAppearance()));
        EXPECT_NE(See(player), before);
        EXPECT_EQ(before = See(player), See(look));
    }

    // An undyed piece doesn't keep the dye that was there.
    look.dye = 0;
    for (uint32_t piece = 0; piece < OUTFIT_PIECES; ++piece)
        CpsSetItem(player, ConstOutfitGetPiece(DROVER, OUTFIT_STARTER, EOutfitPiece{piece}), 0, 1);
    EXPECT_NE(See(player), before);
    EXPECT_EQ(See(player), See(look));

    EXPECT_FALSE(CpsSetAppearance(player, DresserLook{CHAR_SEX_MALE, DROVER}.GetAppearance()));
    for (const auto& [height, scale] : {std::pair{8, 0.86f}, {7, 1.02f}}) {
        CpsSetAppearance(player,
                         look.GetAppearance() | CharDataAppearanceSet(CHAR_APPEARANCE_HEIGHT, height));
        EXPECT_NEAR(ModelGetScale(CpsGetModel(player)), scale, 1e-5f);
    }
    EXPECT_EQ(m_log.Take(), "");
}

TEST_F(Composite, WhateverAServerSaysSomebodyIsShown) {
    const auto word = [](uint32_t race, uint32_t profession) {
        return CharDataAppearanceSet(CHAR_APPEARANCE_RACE, race) |
               CharDataAppearanceSet(CHAR_APPEARANCE_PROFESSION, profession);
    };
    for (const uint32_t appearance : {word(3, 0), word(0, 15), word(0, CHAR_PROFESSION_CUTLER), UINT32_MAX}) {
        const HComposite player = CpsCreatePlayer(0, CPS_RESOLUTION_HALF, appearance, {});
        EXPECT_GT(See(player).vertices, 0u);
        EXPECT_NE(m_log.Take().find("Composite: Substituting"), std::string::npos);
    }

    const HComposite player = DresserCreate({});
    const Looks before = See(player);
    for (const uint32_t id : {0u, 1u, 99999u, ConstOutfitGetPiece(DROVER, OUTFIT_GRAND, OUTFIT_CHEST)})
        CpsSetItem(player, id, BLUE, 999);
    CpsSetTabard(player, {999, 999, 999, 999, 999, 999, 14}, 0);
    EXPECT_EQ(See(player), before);
    EXPECT_NE(m_log.Take().find("is not compatible with character profession 1"), std::string::npos);
}

TEST_F(Composite, ACostumeCoversTheArmorInItsOwnDyeUntilItIsTakenOff) {
    const uint32_t coat = ConstOutfitGetPiece(DROVER, OUTFIT_STARTER, OUTFIT_CHEST);
    const HComposite player = DresserCreate({CHAR_SEX_MALE, DROVER, {}});
    CpsSetControlledPlayer(player);
    Equip(player, ITEM_EQUIP_CHEST, Armor(coat, BLUE));
    const uint32_t inCoat = See(player).vertices;

    constexpr uint32_t WITH_A_HEAD = 15;
    Equip(player, ITEM_EQUIP_COSTUME, Armor(ConstCostumeGetBodyModel(WITH_A_HEAD, OUTFIT_CHEST, 0), BLUE),
          GREEN);
    ASSERT_EQ(CpsGetSummary()->pieces.Count(), 4u);
    EXPECT_EQ(CpsGetSummary()->pieces[0],
              (CpsSummary::Piece{ConstCostumeGetBodyModel(WITH_A_HEAD, OUTFIT_CHEST, DROVER - 1), GREEN, 1}));
    const uint32_t inCostume = See(player).vertices;
    CpsSetVisibility(player, 0, 1 << COMPOSITE_FACE | 1 << COMPOSITE_HAIR, 0, 0);
    EXPECT_EQ(See(player).vertices, inCostume) << "face and hair were hidden already";
    CpsSetVisibility(player, ~0u, 0, 0, 0);

    Equip(player, ITEM_EQUIP_COSTUME, {});
    EXPECT_EQ(See(player).vertices, inCoat);
    EXPECT_EQ(CpsGetSummary()->pieces, (TArray<CpsSummary::Piece>{{coat, BLUE, 1}}));
    EXPECT_NE(CpsGetSlotClassFlags(player, ITEM_EQUIP_CHEST), 0u);
    EXPECT_EQ(m_log.Take(), "");
}

TEST_F(Composite, HeldItemsAreLinkedByTheirType) {
    const HComposite player = DresserCreate({});
    const auto countLinks = [&] { return IModelGet(DresserFinish(player)).links.Count(); };
    Equip(player, ITEM_EQUIP_PRIMARY_HAND, {THINGS_SWORD, ITEM_TYPE_KNIVES});
    EXPECT_EQ(countLinks(), 2u);
    EXPECT_NE(CpsGetSlotModel(player, ITEM_EQUIP_PRIMARY_HAND),
              CpsGetSlotModel(player, ITEM_EQUIP_PRIMARY_HAND, true));

    // The left hand is taken over before the knives are put away.
    Equip(player, ITEM_EQUIP_SECONDARY_HAND, {THINGS_SHIELD, ITEM_TYPE_FOCUS});
    Equip(player, ITEM_EQUIP_PRIMARY_HAND, {});
    EXPECT_EQ(countLinks(), 1u);
    EXPECT_TRUE(CpsGetSlotModel(player, ITEM_EQUIP_SECONDARY_HAND));

    const ItemData late = {CModelStage::GetNextId(), ITEM_TYPE_SWORD};
    Equip(player, ITEM_EQUIP_PRIMARY_HAND, late);
    EXPECT_EQ(countLinks(), 1u);
    CModelStage::Store(MakeTestArm());
    HandleGetObject(player)->SetItemData(CpsGetSlotItem(player, ITEM_EQUIP_PRIMARY_HAND), late);
    EXPECT_EQ(countLinks(), 2u);

    struct : IFileSupplier {
        bool Request(FileId) override { return true; }
    } downloader;
    FileSetSupplier(&downloader);
    Equip(player, ITEM_EQUIP_PRIMARY_HAND, {CModelStage::GetNextId(), ITEM_TYPE_SWORD});
    EXPECT_EQ(countLinks(), 1u);
    CModelStage::Store(MakeTestArm());
    EXPECT_EQ(countLinks(), 2u) << "it has been downloaded";
    FileSetSupplier(nullptr);
}

TEST_F(Composite, EachHeldItemHasItsOwnDye) {
    std::set<size_t> pixels;
    const HComposite players[] = {DresserCreate({}), DresserCreate({}), DresserCreate({})};
    for (size_t i = 0; i < std::size(players); ++i)
        Equip(players[i], ITEM_EQUIP_PRIMARY_HAND,
              {.fileId = ConstItemGetModelFile(ITEM_MODEL_DYE), .type = ITEM_TYPE_SWORD, .material = 1},
              std::array{BLUE, uint16_t{0}, GREEN}[i]);
    for (const HComposite& player : players) {
        DresserFinish(player);
        const HModel held = CpsGetSlotModel(player, ITEM_EQUIP_PRIMARY_HAND);
        pixels.insert(HashPixels(ModelGetTexture(held, COMPOSITE_BLIT_DRESS).texture));
    }
    EXPECT_EQ(pixels.size(), std::size(players));
    EXPECT_EQ(m_log.Take(), "");

    Equip(players[0], ITEM_EQUIP_PRIMARY_HAND, {.fileId = THINGS_SWORD, .type = ITEM_TYPE_SWORD}, BLUE);
    DresserFinish(players[0]);
    EXPECT_NE(m_log.Take().find("does not define an armor texture"), std::string::npos);
}

TEST_F(Composite, AMonsterWhoseFileHasAnImpossibleScaleStillHoldsItsWeapon) {
    for (const float scale : {-1.0f, 20'000.0f, NAN}) {
        ModelDesc desc = MakeTestArm();
        desc.scale = scale;
        const HComposite monster = CpsCreateMonster(CModelStage::Store(desc), 0, {});
        Equip(monster, ITEM_EQUIP_PRIMARY_HAND, {.fileId = THINGS_SWORD, .type = ITEM_TYPE_SWORD});
        DresserFinish(monster);
        EXPECT_TRUE(CpsGetSlotModel(monster, ITEM_EQUIP_PRIMARY_HAND)) << scale;
    }
}

TEST_F(Composite, ItsCompanionStandsInForAPictureUntilThatHasCome) {
    const FileId picture = PeoplePartId{CHAR_SEX_MALE, COMPOSITE_HAIR}.GetPicture(COMPOSITE_BLIT_DRESS);
    const Looks finished = See(DresserLook());
    const ByteArray bytes = *FileRead(picture);
    ASSERT_TRUE(FileDelete(picture));

    const HComposite player = DresserCreate({});
    const Looks early = See(player);
    EXPECT_EQ(early.vertices, finished.vertices);
    EXPECT_NE(early.dress, finished.dress);
    EXPECT_TRUE(CpsCacheGetTexture(picture, CPS_CACHE_PLACEHOLDER).isPlaceholder);
    ASSERT_TRUE(FileWrite(picture, bytes));
    EXPECT_EQ(See(player), finished);
}

TEST_F(Composite, ThoseWhoWaitForAPartHoldNobodyUp) {
    const FileId hair = PeoplePartId{CHAR_SEX_MALE, COMPOSITE_HAIR}.GetGeometry();
    const ByteArray bytes = *FileRead(hair);
    ASSERT_TRUE(FileDelete(hair));
    TArray<HComposite> waiting;
    while (waiting.Count() < 20) waiting.Add(DresserCreate({}));
    for (int frame = 0; frame < 5; ++frame) CpsUpdatePending();
    EXPECT_GT(See(DresserLook{.hair = 1}).vertices, 0u);
    const uint32_t bald = See(waiting[0]).vertices;
    EXPECT_GT(bald, 0u);
    ASSERT_TRUE(FileWrite(hair, bytes));
    EXPECT_GT(See(waiting[0]).vertices, bald);
    EXPECT_EQ(m_log.Take(), "");
}

TEST_F(Composite, ArmorWithoutAModelOfItsOwnIsShownOnASkeleton) {
    const uint32_t coat = ConstOutfitGetPiece(DROVER, OUTFIT_STARTER, OUTFIT_CHEST);
    CpsData data = PeopleDescribeComposites();
    data.records[coat].files[CPS_SLOT_SHARED_GEOMETRY] = data.records[coat].files[CPS_FILE_GEOMETRY] = 0;
    CpsDataSet(std::move(data));
    const auto pixelsOf = [&](uint16_t dye) {
        const HModel model = CICompositePlayer::CreateItemModel(Armor(coat, dye), CHAR_SEX_MALE, {});
        EXPECT_TRUE(ModelIsLoaded(model));
        return HashPixels(ModelGetTexture(model, COMPOSITE_BLIT_DRESS).texture);
    };
    EXPECT_NE(pixelsOf(BLUE), pixelsOf(GREEN));
    EXPECT_EQ(m_log.Take(), "");
}

TEST_F(Composite, EachMonsterHasItsOwnHue) {
    const PeoplePartId chest = {CHAR_SEX_MALE, COMPOSITE_CHEST};
    const auto skinOf = [&](int8_t hue) {
        const CpsMonsterLook look = {.model = PEOPLE_FILE_SKELETON,
                                     .skin = chest.GetPicture(COMPOSITE_BLIT_SKIN),
                                     .hue = hue,
                                     .parts = {chest.GetGeometry()}};
        return ModelGetTexture(CpsCacheCreateMonsterModel(look, {}), COMPOSITE_BLIT_SKIN).texture;
    };
    const HGrTexture green = skinOf(30), blue = skinOf(-30), plain = skinOf(0);
    EXPECT_EQ((std::set{HashPixels(green), HashPixels(blue), HashPixels(plain)}).size(), 3u);
    EXPECT_EQ(skinOf(30), green);
}

// Each choice of each profession has a part of its own, and each part is shown once.
TEST_F(Composite, AllOfTheSandboxsPeopleCanBeShown) {
    std::set<std::pair<ECharSex, uint32_t>> shown;
    for (const ECharSex sex : {CHAR_SEX_MALE, CHAR_SEX_FEMALE})
        for (uint32_t profession = 1; profession < CHAR_PROFESSIONS; ++profession) {
            SCOPED_TRACE(testing::Message() << "sex " << sex << ", profession " << profession);
            DresserLook look = {sex, profession};
            const CpsBody body = CpsBody::Find(look.GetAppearance(), CPS_TYPE_ALT_SKELETON);
            const HComposite player = CpsCreatePlayer(0, CPS_RESOLUTION_HALF, look.GetAppearance(), {});
            const auto isNew = [&](uint32_t id) {
                const FileId geometry = CpsDataGetItem(id)->GetFile(sex, CPS_FILE_GEOMETRY);
                return shown.insert({sex, geometry}).second;
            };
            const auto walk = [&](uint32_t& choice, uint32_t count,
                                  uint32_t (CpsBody::*choose)(uint32_t) const) {
                std::set<uint32_t> ids;
                for (choice = 0; choice < count; ++choice) {
                    const uint32_t id = (body.*choose)(look.GetAppearance());
                    EXPECT_TRUE(ids.insert(id).second);
                    if (isNew(id) && CpsSetAppearance(player, look.GetAppearance())) See(player);
                }
                choice = 0;
            };
            uint32_t faces = 0;
            for (uint32_t chapter = 0; chapter < CHAR_APPEARANCE_CHAPTERS; ++chapter)
                faces += ConstCharGetAppearanceCount(CHAR_APPEARANCE_FACE, chapter, profession, sex);
            walk(look.face, std::min(faces, 32u), &CpsBody::ChooseFace);
            walk(look.hair, ConstCharGetAppearanceChoiceCount(CHAR_APPEARANCE_HAIR, profession, sex),
                 &CpsBody::ChooseHair);

            CpsSetControlledPlayer(player);
            for (uint32_t id = 1; CpsDataGetItem(id); ++id) {
                if (!CpsIsItemComposite(id) || CpsDataGetItem(id)->profession != profession || !isNew(id))
                    continue;
                CpsClearItems(player);
                CpsSetItem(player, id, BLUE, 1);
                See(player);
                EXPECT_NE(HashPixels(CpsLoadDyedUiTexture(id, ITEM_FLAG_COMPOSITE, BLUE, 1)),
                          HashPixels(CpsLoadDyedUiTexture(id, ITEM_FLAG_COMPOSITE, GREEN, 1)))
                    << "no dye shows on " << ContentGetCatalog().Find(CpsGetItemGeometry(id))->name;
            }
            EXPECT_TRUE(ModelIsLoaded(CICompositePlayer::CreateItemModel(
                Armor(ConstOutfitGetPiece(profession, OUTFIT_GRAND, OUTFIT_CHEST)), sex, {})));
            EXPECT_EQ(m_log.Take(), "");
        }

    for (uint32_t id = 1; CpsDataGetItem(id); ++id)
        for (const FileId file : CpsDataGetItem(id)->files)
            EXPECT_TRUE(!file || ContentGetCatalog().Find(file)) << id;
    for (uint32_t kind = 0; kind < TOWNSFOLK_KINDS; ++kind)
        EXPECT_TRUE(
            ModelIsLoaded(CpsGetModel(CpsCreateMonster(TownsfolkGetModelFile(ETownsfolk{kind}), 0, {}))));
    std::set<size_t> capes;
    for (uint32_t emblem = 0; emblem < GUILD_EMBLEMS; ++emblem) {
        const GuildTabard tabard = {
            0x18,   0x88,       0x9F, emblem % GUILD_TABARD_SHAPES, emblem % GUILD_TABARD_PATTERNS,
            emblem, emblem % 14};
        const HGrTexture cape = CpsCreateTabardTexture(CPS_RESOLUTION_HALF);
        CpsBlitTeamColors(cape, CPS_RESOLUTION_HALF, 0, &tabard);
        capes.insert(HashPixels(cape));
    }
    EXPECT_EQ(capes.size(), GUILD_EMBLEMS);
    EXPECT_EQ(m_log.Take(), "");
}

}  // namespace

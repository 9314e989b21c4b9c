// People who are dressed while the composite data file says wrong things of their parts: files of another
// kind, of another part or of none, and other types, professions and flags.
#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Random.h"
#include "Fuzz/Fuzz.h"
#include "Tests/Engine/Model/Fixture/ModelStage.h"
#include "Tests/Sandbox/Content/PeopleFixture/Dresser.h"
#include "Vq/Char/CharData.h"
#include "Vq/Composite/CpsPlayer.h"
#include "Vq/Composite/CpsUi.h"

namespace {

struct Choices {
    uint8_t sex, profession, grade, dye, face, hair, skin, flags;
};
// Copies something from any record to one of the person's.
struct Mistake {
    uint8_t part, toField, fromField;
    uint16_t from;
};

TArray<uint32_t> GetParts(const DresserLook& look) {
    TArray<uint32_t> parts;
    for (uint32_t piece = 0; piece < OUTFIT_PIECES; ++piece)
        parts.Add(ConstOutfitGetPiece(look.profession, *look.grade, EOutfitPiece{piece}));
    const uint32_t race = CharDataAppearanceGet(CHAR_APPEARANCE_RACE, look.GetAppearance());
    for (uint32_t type = CPS_TYPE_SKELETON; type < CPS_TYPE_FEET; ++type)
        for (const uint16_t id : CpsDataGetIds(ECpsType{type}, race, look.profession)) parts.Add(id);
    return parts;
}

void Make(const Mistake& mistake, CpsRecord& to, const CpsRecord& from) {
    switch (mistake.toField % (CPS_SLOTS + 3)) {
        case CPS_SLOTS: to.type = mistake.fromField; break;
        case CPS_SLOTS + 1: to.profession = mistake.fromField % 16; break;
        case CPS_SLOTS + 2: to.flags ^= CPS_RECORD_TINTS_SKIN << mistake.fromField % 8; break;
        default:
            // A game without any whole body doesn't start.
            if (const FileId file = from.files[mistake.fromField % CPS_SLOTS]; file || to.IsItem())
                to.files[mistake.toField % (CPS_SLOTS + 3)] = file;
    }
}

}  // namespace

void FuzzInput(std::span<const std::byte> input) {
    static CModelStage s_stage;
    static const CpsData s_data = PeopleDescribeComposites();
    ByteCursor cursor(input);
    const Choices choices = cursor.Read<Choices>().value_or(Choices());
    const DresserLook look = {.sex = ECharSex{choices.sex % 2u},
                              .profession = 1u + choices.profession % (CHAR_PROFESSIONS - 1),
                              .grade = EOutfitGrade{choices.grade % OUTFIT_GRADES},
                              .dye = choices.dye,
                              .face = choices.face % 32u,
                              .hair = choices.hair % 32u,
                              .skinColor = choices.skin % 32u,
                              .flags = choices.flags % 8u};
    CpsDataSet(s_data);
    const TArray<uint32_t> parts = GetParts(look);
    CpsData data = s_data;
    while (const auto mistake = cursor.Read<Mistake>())
        Make(*mistake, data.records[parts[mistake->part % parts.Count()]],
             s_data.records[mistake->from % s_data.records.Count()]);
    CpsDataSet(std::move(data));
    {
        const HComposite person = DresserCreate(look);
        CpsSetControlledPlayer(person);
        CpsSetTabard(person, {choices.dye, 1, 2, 3, 4, 5, 6}, 0);
        s_stage.Frame(DresserFinish(person));
        for (const uint32_t id : std::span(parts).first(OUTFIT_PIECES)) {
            CpsLoadDyedUiTexture(id, ITEM_FLAG_COMPOSITE, look.dye, 1);
            s_stage.Frame(CICompositePlayer::CreateItemModel(
                {.fileId = id, .dye = look.dye, .flags = ITEM_FLAG_COMPOSITE}, look.sex, {}));
        }
        s_stage.drawn.Clear();
    }
    CpsShutdown();
}

std::vector<ByteArray> FuzzSeeds() {
    std::vector<ByteArray> seeds(40);
    CRandom random(1);
    for (ByteArray& seed : seeds)
        while (seed.Count() < sizeof(Choices) + 30 * sizeof(Mistake))
            seed.Add(std::byte(random.GetUnsigned() >> 8));
    return seeds;
}

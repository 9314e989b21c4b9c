#include "Vq/Composite/CpsAppearance.h"

#include "Base/Rtl/Log.h"
#include "Vq/Char/CharData.h"
#include "Vq/Const/ConstColor.h"

namespace {

// The name of a missing file, or null.
const char* FindLack(const CpsBody& body, ECpsType skeletonType) {
    if (!body.GetGeometry(skeletonType)) return "Missing skeleton";
    if (!body.GetId(CpsGetFaceType(body.sex))) return "Missing face";
    if (!body.GetId(CpsGetHairType(body.sex))) return "Missing hair";
    if (ConstColorSkinGetRange(body.race, body.sex, body.profession).empty()) return "Missing skin color";
    if (ConstColorHairGetRange(body.race, body.sex, body.profession).empty()) return "Missing hair color";
    for (const ECpsType type : CPS_BASE_TYPES) {
        if (!body.GetId(type)) return "Missing base composite";
        if (!body.GetGeometry(type)) return "Missing base geometry";
    }
    return nullptr;
}

void LogBody(const char* text, const CpsBody& body) {
    LogPrintf(LOG_PERF, "Composite: %s [race %u, sex %u, profession %u]", text, body.race, uint32_t{body.sex},
              body.profession);
}

AppearanceChoice Split(const CpsBody& body, ECharAppearance slot, uint32_t appearance) {
    const uint32_t index = CharDataAppearanceGet(slot, appearance);
    return ConstCharSplitAppearanceIndex(slot, index, body.profession, body.sex)
        .value_or(AppearanceChoice{body.race, index});
}

// A chapter's list may be empty, but never that of the body's own race.
template <class GetList>
auto Pick(const CpsBody& body, AppearanceChoice choice, GetList getList) {
    auto list = getList(choice.chapter);
    if (list.empty()) list = getList(body.race);
    return list[choice.local % list.size()];
}

}  // namespace

CpsBody CpsBody::Find(uint32_t appearance, ECpsType skeletonType) {
    const CpsBody wanted = {CharDataAppearanceGet(CHAR_APPEARANCE_RACE, appearance),
                            ECharSex{CharDataAppearanceGet(CHAR_APPEARANCE_SEX, appearance)},
                            CharDataAppearanceGet(CHAR_APPEARANCE_PROFESSION, appearance)};
    const char* const lack = FindLack(wanted, skeletonType);
    if (!lack) return wanted;
    LogBody(lack, wanted);

    for (uint32_t profession = 0; profession < CHAR_PROFESSIONS; ++profession)
        for (uint32_t sex = 0; sex < CHAR_APPEARANCE_SEXES; ++sex)
            for (uint32_t race = 0; race < CHAR_APPEARANCE_CHAPTERS; ++race) {
                const CpsBody other = {(wanted.race + race) % CHAR_APPEARANCE_CHAPTERS,
                                       ECharSex{wanted.sex ^ sex},
                                       (wanted.profession + profession) % CHAR_PROFESSIONS};
                if (FindLack(other, skeletonType)) continue;
                LogBody("Substituting", other);
                return other;
            }
    EdAssertFailed("Failed to find any composite assets", __FILE__, __LINE__);
}

uint32_t CpsBody::GetId(ECpsType type) const {
    const std::span<const uint16_t> ids = CpsDataGetIds(type, race, profession);
    return ids.empty() ? 0 : ids[0];
}

FileId CpsBody::GetGeometry(ECpsType type) const {
    const CpsRecord* record = CpsDataGetItem(GetId(type));
    return record ? record->GetFile(sex, CPS_FILE_GEOMETRY) : 0;
}

// Face indices continue from chapter to chapter.
uint32_t CpsBody::ChooseFace(uint32_t appearance) const {
    const uint32_t index = CharDataAppearanceGet(CHAR_APPEARANCE_FACE, appearance);
    AppearanceChoice choice = {0, index};
    for (; choice.chapter < CHAR_APPEARANCE_CHAPTERS; ++choice.chapter) {
        const uint32_t count =
            ConstCharGetAppearanceCount(CHAR_APPEARANCE_FACE, choice.chapter, profession, sex);
        if (choice.local < count) break;
        choice.local -= count;
    }
    if (choice.chapter == CHAR_APPEARANCE_CHAPTERS) choice = {race, index};
    return Pick(*this, choice,
                [&](uint32_t row) { return CpsDataGetIds(CpsGetFaceType(sex), row, profession); });
}

uint32_t CpsBody::ChooseHair(uint32_t appearance) const {
    return Pick(*this, Split(*this, CHAR_APPEARANCE_HAIR, appearance),
                [&](uint32_t row) { return CpsDataGetIds(CpsGetHairType(sex), row, profession); });
}

GrColorAdjust CpsBody::ChooseHairColor(uint32_t appearance) const {
    return ConstColorDyeToAdjust(
        Pick(*this, Split(*this, CHAR_APPEARANCE_HAIR_COLOR, appearance),
             [&](uint32_t row) { return ConstColorHairGetRange(row, sex, profession); }));
}

GrColorAdjust CpsBody::ChooseSkinColor(uint32_t appearance) const {
    return ConstColorDyeToAdjust(
        Pick(*this, Split(*this, CHAR_APPEARANCE_SKIN_COLOR, appearance),
             [&](uint32_t row) { return ConstColorSkinGetRange(row, sex, profession); }));
}

float CpsBody::GetScale(uint32_t appearance) const {
    constexpr float s_scaleBase[CHAR_PROFESSIONS] = {1, 1.05f, 1, 0.95f, 1.03f, 1.05f, 1.05f, 1, 1.03f, 1, 1};
    constexpr float RANGE = 0.08f, WOMEN_SMALLER = 0.06f;
    // The height setting is a signed number of four bits.
    constexpr uint32_t SIGN = 8, TALLEST = 15;
    const float less = sex == CHAR_SEX_FEMALE ? WOMEN_SMALLER : 0;
    const float low = s_scaleBase[profession] - RANGE - less, high = s_scaleBase[profession] + RANGE - less;
    return low +
           float(CharDataAppearanceGet(CHAR_APPEARANCE_HEIGHT, appearance) ^ SIGN) * (high - low) / TALLEST;
}

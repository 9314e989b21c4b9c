#include "Vq/Const/ConstChar.h"

#include "Base/Rtl/Time.h"
#include "Vq/Const/ConstTextIds.h"

namespace {

constexpr TextId s_charProfessionAbbrev[CHAR_PROFESSIONS] = {2049, 2050, 2051, 2052,  2053, 2054,
                                                             2055, 2056, 2057, 31553, 31554};

constexpr uint32_t HERO_FIRST_MERCENARY = 28;

// Two letters and a space for each country. Some occur twice.
constexpr std::u16string_view COUNTRY_CODES =
    u"AF AL DZ AD AR AU AT BY BE BA BR BG CA CL CN CO CR HR CY CZ DK EC EG SV EE FO FI FR DE GI GR GL "
    u"HK HU IS IN ID IE IL IT JP JO KP KR LV LB LI LT LU MK MY MT MX MD MC MA NL NZ NO PK PE PH PL PT "
    u"PR RO RU SM SA RS SG SK SI ZA ES SE CH TW TH TR UM UA AE GB US VA VE ME AO AG AM AW AZ BS BH BD "
    u"BB BZ BJ BM BO BW BN BF BI KH CM CV KY TD CG CU DJ DM DO ET FK FJ GF PF GA GM GH GD GP GT GN GY "
    u"HT AN HN IR IQ CI JM KZ KE KW KG LA LS LY MO MG MW MV MQ MR MU YT MN MZ MM NA NP AN NC NI NE NG "
    u"OM PA PG PY QA RW LC SV SN SC SK SO LK KN LC VC SD SR PF TJ TZ AU TG TO TT TN TM TV UG UY UZ VU "
    u"VN YE ZM ZW ";
constexpr std::u16string_view STATE_CODES =
    u"AL AK AS AZ AR CA CZ CO CT DE DC FL GA GU HI ID IL IN IA KS KY LA ME MP MD MA MI MN MS MO MT NE "
    u"NV NH NJ NM NY NC ND OH OK OR PA PR RI SC SD TN TX UT VT VI VA WA WV WI WY AE AA AP Ot ";
static_assert(COUNTRY_CODES.size() == 3 * CONST_COUNTRIES && STATE_CODES.size() == 3 * CONST_STATES);

template <size_t COUNT>
uint32_t GetThisWeeks(const uint8_t (&rotation)[COUNT]) {
    constexpr uint32_t FIRST_WEEK_MINUTES = 222'660, WEEK_MINUTES = 7 * 24 * 60;
    return rotation[(TimeGetMinutes() - FIRST_WEEK_MINUTES) / WEEK_MINUTES % COUNT];
}

}  // namespace

TextId ConstCharGetProfessionName(uint32_t profession) {
    return profession == CHAR_PROFESSION_ANY ? TEXT_ID_UNKNOWN : CONST_TEXTS_PROFESSION[profession];
}

TextId ConstCharGetProfessionAbbrev(uint32_t profession) {
    ASSERT(profession < CHAR_PROFESSIONS);
    return s_charProfessionAbbrev[profession];
}

TextId ConstCharGetProfessionDescription(uint32_t profession) {
    return CONST_TEXTS_PROFESSION_DESCRIPTION[profession];
}

uint32_t ConstCharGetProfessionChapter(uint32_t profession) {
    ASSERT(profession < CHAR_PROFESSIONS);
    return CHAR_PROFESSION_CHAPTERS[profession];
}

TextId ConstCharGetConditionText(uint32_t condition) { return CONST_TEXTS_CONDITION[condition]; }
TextId ConstCharGetDamageText(uint32_t damage) { return CONST_TEXTS_DAMAGE[damage]; }
TextId ConstCharGetDamageText2(uint32_t damage) { return CONST_TEXTS_DAMAGE_IN_SENTENCE[damage]; }
TextId ConstCharGetFactionText(uint32_t faction) { return CONST_TEXTS_FACTION[faction]; }
TextId ConstCharGetKindText(uint32_t kind) { return CONST_TEXTS_KIND[kind]; }
TextId ConstCharGetKindSlayingText(uint32_t kind) { return CONST_TEXTS_KIND_SLAYING[kind]; }

TextId ConstCharGetMissionMedalText(uint32_t missionMedal) {
    ASSERT(missionMedal != CHAR_MISSION_MEDAL_NONE);
    return CONST_TEXTS_MEDAL[missionMedal - 1];
}

TitleClientData ConstTitleGetClientData(uint32_t title) { return {title, CONST_TEXTS_TITLE[title]}; }

HeroClientData ConstHeroGetClientData(uint32_t hero) {
    if (hero == HERO_UNUSED) return {hero, 0, TEXT_ID_NONE, TEXT_ID_NONE, TEXT_ID_NONE};
    // Mercenaries are unlocked by an account's slots, so their price is unreachable.
    const bool isMercenary = hero - HERO_FIRST_MERCENARY < HERO_MERCENARIES;
    return {hero, isMercenary ? 999'999u : 3000u, CONST_TEXTS_HERO[hero - 1],
            CONST_TEXTS_HERO_EPITHET[hero - 1], CONST_TEXTS_HERO_DESCRIPTION[hero - 1]};
}

uint32_t ConstCharGetMercenaryHero(uint32_t id) {
    ASSERT(id < HERO_MERCENARIES);
    return HERO_FIRST_MERCENARY + id;
}

uint32_t ConstCharGetWeeklyRotationA() {
    return GetThisWeeks({CHAR_WEEK_DYERS, CHAR_WEEK_GARDENERS, CHAR_WEEK_POTTERS, CHAR_WEEK_SMITHS,
                         CHAR_WEEK_SHEPHERDS, CHAR_WEEK_CARTERS, CHAR_WEEK_GLAZIERS, CHAR_WEEK_MILLERS,
                         CHAR_WEEK_MASONS});
}
uint32_t ConstCharGetWeeklyRotationB() {
    return GetThisWeeks({CHAR_WEEK_DUELS, CHAR_WEEK_NEWCOMERS, CHAR_WEEK_GUILDS, CHAR_WEEK_VETERANS,
                         CHAR_WEEK_ARCHERS, CHAR_WEEK_HEROES});
}

bool ConstCharIsNonPlayerTag(uint32_t tag) { return tag == CHAR_TEAM_TOWNSFOLK || tag == 0x6E6F'6E6E; }

std::u16string_view ConstCharGetCountryCode(uint32_t index) {
    return index < CONST_COUNTRIES ? COUNTRY_CODES.substr(3 * index, 2) : u"";
}
TextId ConstCharGetCountryName(uint32_t index) {
    return index < CONST_COUNTRIES ? CONST_TEXTS_COUNTRY[index] : TEXT_ID_NONE;
}
std::u16string_view ConstCharGetStateCode(uint32_t index) {
    return index < CONST_STATES ? STATE_CODES.substr(3 * index, 2) : u"";
}
TextId ConstCharGetStateName(uint32_t index) {
    return index < CONST_STATES ? CONST_TEXTS_STATE[index] : TEXT_ID_NONE;
}

// Somebody who poses for a photo, with his weapon in hand.
//
//     const HModel guard = ActorMake({look, ITEM_MODEL_SWORD, GAIT_SWORD}, "attack", 0.3f);
#pragma once

#include "Sandbox/Content/Gait/Gait.h"
#include "Tests/Sandbox/Content/PeopleFixture/Dresser.h"
#include "Vq/Const/ConstItem.h"

constexpr ECharSex MAN = CHAR_SEX_MALE, WOMAN = CHAR_SEX_FEMALE;

struct Actor {
    DresserLook look;
    std::optional<EItemModel> weapon = {};
    EGaitStyle style = GAIT_UNARMED;
};

// At that phase of the sequence.
inline HModel ActorMake(const Actor& actor, std::string_view sequence, float phase) {
    const HModel model = DresserMake(actor.look);
    const auto hold = [&](uint32_t point, EItemModel item) {
        ModelLink(model, point, ModelCreate(ConstItemGetModelFile(item), {}, MODEL_CREATE_NO_TEXTURE_WAIT));
    };
    if (actor.weapon)
        hold(actor.weapon == ITEM_MODEL_BOW ? PEOPLE_POINT_LEFT_HAND : PEOPLE_POINT_RIGHT_HAND,
             *actor.weapon);
    if (actor.weapon == ITEM_MODEL_SWORD) hold(PEOPLE_POINT_SHIELD, ITEM_MODEL_SHIELD);

    for (const EGaitStyle style : {actor.style, GAIT_UNARMED, GAIT_EMOTE}) {
        const ModelSequenceRange range = ModelGetSequenceRange(model, GaitSequenceId(sequence, style));
        if (!range.count) continue;
        ModelPlaySequenceIndex(model, range.first, MODEL_PLAY_CUT | MODEL_PLAY_ONCE);
        ModelAnimate(model, phase * ModelQuerySequence(model, range.first).seconds, nullptr);
        break;
    }
    return model;
}

#include "Vq/Ui/Game/Missions/GmReward.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrLight.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Model/Model.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Missions/Art/Assets.h"
#include "Vq/Ui/Game/Missions/Art/RewardModels.h"
#include "Vq/Ui/Game/Missions/Assets.h"
#include "Vq/Ui/Game/Notices/GmCinematicEffects.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

namespace {

// File 0 stands for no emblem.
struct Emblem {
    FileId file = 0;
    uint32_t sequence = 0;
};

Emblem GetMedal(uint32_t medal) {
    if (medal == CHAR_MISSION_MEDAL_NONE || medal >= CHAR_MISSION_MEDALS) return {};
    constexpr ERewardSequence medals[] = {REWARD_SEQUENCE_BRONZE, REWARD_SEQUENCE_SILVER,
                                          REWARD_SEQUENCE_GOLD};
    if (PartyCliIsHardMode())
        return {MODEL_REWARD_HARD_MODE, medal == 1 ? REWARD_SEQUENCE_HARD_BRONZE : medals[medal - 1]};
    const bool isCountry = MissionCliGetMissionType() == MISSION_TYPE_COUNTRY;
    return {isCountry ? MODEL_REWARD_COUNTRY : MODEL_REWARD_STORY, medals[medal - 1]};
}

constexpr uint32_t FIRST_GOAL = 0x1, SECOND_GOAL = 0x2;

Emblem GetGoals(uint32_t before, uint32_t gained) {
    if (!(gained & (FIRST_GOAL | SECOND_GOAL))) return {};
    if (PartyCliIsHardMode()) {
        const uint32_t all = before | gained;
        return {MODEL_REWARD_HARD_MODE, !(all & SECOND_GOAL)  ? REWARD_SEQUENCE_FIRST_GOAL
                                        : !(all & FIRST_GOAL) ? REWARD_SEQUENCE_SECOND_GOAL
                                                              : REWARD_SEQUENCE_BOTH_GOALS};
    }
    if (gained & FIRST_GOAL)
        return {MODEL_REWARD_MISSION,
                before & SECOND_GOAL ? REWARD_SEQUENCE_FIRST_JOINS : REWARD_SEQUENCE_FIRST_GOAL};
    return {MODEL_REWARD_MISSION,
            before & FIRST_GOAL ? REWARD_SEQUENCE_SECOND_JOINS : REWARD_SEQUENCE_SECOND_GOAL};
}

CodedView DescribeSimple(const UiReward& reward) {
    if (reward.gold && reward.skillPoints)
        return TextEncodeId(TEXT_REWARD_WITH_BOTH, reward.experience, reward.gold, reward.skillPoints);
    if (reward.gold) return TextEncodeId(TEXT_REWARD_WITH_GOLD, reward.experience, reward.gold);
    if (reward.skillPoints)
        return TextEncodeId(TEXT_REWARD_WITH_POINTS, reward.experience, reward.skillPoints);
    return reward.experience ? TextEncodeId(TEXT_REWARD_EXPERIENCE, reward.experience) : CodedView();
}

CodedView DescribeMedals(std::span<const UiReward> rewards) {
    CodedView text = TextEncodeId(TEXT_REWARD_MEDALS);
    for (const UiReward& reward : rewards)
        text = TextConcatId(TextConcatId(text, TEXT_ID_LINE_BREAK), TEXT_REWARD_MEDAL, reward.experience,
                            reward.gold, reward.skillPoints,
                            TextEncodeId(ConstCharGetMissionMedalText(reward.medal)));
    return text;
}

void Post(CodedView text) {
    if (!text.IsEmpty()) CommCliPostCodedText(COMM_TYPE_NOTICE, text);
}

void PostMedals(std::span<const UiReward> rewards) {
    const CodedView mission = TextEncodeId(ConstMissionGetClientData(MissionCliGetMissionId()).name);
    for (const UiReward& reward : rewards)
        Post(TextEncodeId(TEXT_REWARD_MEDAL_OF_MISSION, reward.experience, reward.gold, reward.skillPoints,
                          TextEncodeId(ConstCharGetMissionMedalText(reward.medal)), mission));
}

class CReward final : public CFrameClass {
    // Child codes, and the codes of timers.
    enum : uint32_t { NOTES, REWARDS, TIMER_EMBLEM, TIMER_IS_OVER };
    static constexpr float SHOWN_SECONDS = 7, FADE_SECONDS = 1;
    // An emblem whose file arrives later isn't shown: the player would no longer know what it is for.
    static constexpr float EMBLEM_WAIT_SECONDS = SHOWN_SECONDS;

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_RENDER_3D;
        return {};
    }

    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        FrameSetTimer(m_frame, TIMER_IS_OVER, 1);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_QUEST_REWARD, [&](const UiCompletion& done) {
            Show(done, {MODEL_REWARD_QUEST, REWARD_SEQUENCE_WHOLE}, false);
        });
        msg.On(UI_MSG_QUEST_REWARD_LOGGED, [&](const UiCompletion& done) {
            Show(done, {MODEL_REWARD_QUEST_LOGGED, REWARD_SEQUENCE_WHOLE});
        });
        msg.On(UI_MSG_MISSION_MEDAL, [&](const UiCompletion& done) { Show(done, GetMedal(done.medal)); });
        msg.On(UI_MSG_MISSION_COMPLETE,
               [&](const UiCompletion& done) { Show(done, GetGoals(done.goalsBefore, done.goalsGained)); });
        msg.On(UI_MSG_MISSION_CLEARED, [&](const UiCompletion& done) {
            Show(done, {MODEL_REWARD_HARD_MODE, REWARD_SEQUENCE_CLEARED});
        });
    }

    void OnFrameTimer(const FrameMsgTimer& timer) override {
        if (timer.code == TIMER_EMBLEM) return RemoveEmblem();
        if (timer.code != TIMER_IS_OVER)
            return FrameFadeOpacity(Child(timer.code), 1, 0, FADE_SECONDS, FRAME_FADE_DESTROY);
        if (!m_emblem.file && !Child(NOTES) && !Child(REWARDS)) return FrameDestroy(m_frame);
        FrameRestartTimer(m_frame, TIMER_IS_OVER, 1);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const float bar = GmCinematicGetBarHeight(FrameGetScreenSize());
        const auto place = [&](uint32_t code, auto getY) {
            const Coord2f size = FrameMeasure(Child(code), layout.size);
            FrameSetPosSize(Child(code), {(layout.size.x - size.x) / 2, getY(size.y)}, size);
        };
        if (Child(NOTES)) place(NOTES, [&](float height) { return layout.size.y - bar - 70 - height; });
        if (Child(REWARDS)) place(REWARDS, [&](float) { return bar + 60; });
    }

    void OnFrameRender3d(const FrameMsgRender3d& render) override {
        if (!m_model && !(m_emblem.file && Load())) return;
        constexpr float FOV_RADIANS = 1.308997f, FAR_DISTANCE = 1000;
        constexpr Coord3f EYE = {0, 250, -35};
        const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), view(GR_TRANSFORM_VIEW);
        GrTransformIdentity(GR_TRANSFORM_PROJECTION);
        GrTransformIdentity(GR_TRANSFORM_VIEW);
        GrTransformLookAt(GR_TRANSFORM_VIEW, EYE, {}, MODEL_UP);
        FrameSetProjection(m_frame, FOV_RADIANS, FAR_DISTANCE);
        const CGrHazeScope haze;
        GrDeviceSetHaze(0, 0, 0);
        GrDeviceSetHazeRange(0, 0);
        GrDeviceClear(GR_CLEAR_DEPTH);

        ModelViewPush();
        ModelViewSet(EYE, MathNormalize(Coord3f{} - EYE));
        ModelAnimate(m_model, render.seconds, &m_drawList);
        ModelViewPop();
        GrModelListSetCamera(m_drawList);
        GrModelSetLightZone(m_drawList, m_zone);
        GrDeviceRenderModels(m_drawList);
        m_drawList.Clear();
    }

private:
    void Show(const UiCompletion& done, const Emblem& emblem, bool isLogged = true) {
        RemoveEmblem();
        m_emblem = emblem;
        if (emblem.file) FrameSetTimer(m_frame, TIMER_EMBLEM, EMBLEM_WAIT_SECONDS);

        ShowText(NOTES, done.notes);
        Post(done.notes);
        if (done.goalsGained & FIRST_GOAL) Post(TextEncodeId(TEXT_REWARD_FIRST_GOAL));
        if (done.goalsGained & SECOND_GOAL) Post(TextEncodeId(TEXT_REWARD_SECOND_GOAL));

        const bool hasMedals = !done.rewards.empty() && done.rewards[0].medal != CHAR_MISSION_MEDAL_NONE;
        const CodedView rewards = done.rewards.empty() ? CodedView()
                                  : hasMedals          ? DescribeMedals(done.rewards)
                                                       : DescribeSimple(done.rewards[0]);
        ShowText(REWARDS, rewards);
        if (isLogged) hasMedals ? PostMedals(done.rewards) : Post(rewards);
    }

    void ShowText(uint32_t code, CodedView text) {
        FrameKillTimer(m_frame, code);
        FrameDestroy(Child(code));
        if (text.IsEmpty()) return;
        const FrameId frame = FrameIgnoreMouse(Create(code, CtlTextMlProc(text), FRAME_STYLE_PARENT_LAYOUT));
        FrameAddClass(frame, UiCtlTipProc());
        FrameFadeOpacity(frame, 0, 1, FADE_SECONDS, FRAME_FADE_FROM_SOURCE);
        FrameSetTimer(m_frame, code, SHOWN_SECONDS);
    }

    // Returns false while the emblem's file is being downloaded.
    bool Load() {
        if (!ModelPreload(m_emblem.file)) return false;
        m_model = ModelCreate(m_emblem.file, {}, MODEL_CREATE_NO_IMPOSTOR | MODEL_CREATE_FULL_DETAIL);
        ModelPlaySequence(m_model, m_emblem.sequence, MODEL_PLAY_ONCE);
        const ModelSequenceRange range = ModelGetSequenceRange(m_model, m_emblem.sequence);
        FrameRestartTimer(m_frame, TIMER_EMBLEM,
                          range.count ? ModelQuerySequence(m_model, range.first).seconds : 0);
        if (!m_light) {
            const float strength = ModelGetModulate2x() ? 0.5f : 1;
            m_light = GrLightCreate(GR_LIGHT_DIRECTIONAL, 0xFFFFFFFF, strength, m_zone);
            GrLightSetDirection(m_light, MathNormalize(Coord3f{1, -1, 1}));
            GrLightSetAmbientColor(m_light, 0xFFFFFFFF, 0.5f * strength);
        }
        return true;
    }

    void RemoveEmblem() {
        FrameKillTimer(m_frame, TIMER_EMBLEM);
        m_emblem = {};
        m_model = nullptr;
    }

    Emblem m_emblem;
    HModel m_model;  // null until the emblem's file has arrived
    HGrLightZone m_zone = GrLightZoneCreate(true);
    HGrLight m_light;
    TArray<HGrModel> m_drawList;
};
constinit const TFrameProc<> RewardProc = FrameProcOf<CReward>("GmReward");

}  // namespace

void GmRewardJoin(IGmView& view) {
    for (const auto* message : {&UI_MSG_QUEST_REWARD, &UI_MSG_QUEST_REWARD_LOGGED, &UI_MSG_MISSION_MEDAL,
                                &UI_MSG_MISSION_COMPLETE, &UI_MSG_MISSION_CLEARED})
        view.On(*message, [&, message](const UiCompletion& completion) {
            if (!view.children.Has(CONTROL_REWARD))
                view.children.Create(CONTROL_REWARD, RewardProc(), {FRAME_STYLE_FILL_PARENT, 6});
            view.children.Send(CONTROL_REWARD, *message, completion);
        });
}

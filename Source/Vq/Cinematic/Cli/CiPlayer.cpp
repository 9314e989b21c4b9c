#include "Vq/Cinematic/Cli/CiPlayer.h"

#include "Base/Rtl/Log.h"
#include "Engine/Services/PostProc/PostProc.h"
#include "Engine/Text/Text.h"
#include "Vq/Cinematic/Cli/Assets.h"

namespace {

// Names for the sounds' scripts.
constexpr uint32_t SOUND_FUNCTION_NEXT_TEXT = 0x9F04894D, SOUND_VARIABLE_IS_RUNNING = 808439821;
constexpr uint32_t SOUND_CATEGORIES[] = {SND_TYPE_CATEGORY, SND_TYPE_EFFECT, SND_TYPE_MUSIC, SND_TYPE_DIALOG};
constexpr uint32_t SOUND_END_MS = 500, SOUND_RETURN_MS = 250;

constexpr uint32_t SPEECH_MS = 10'000;
constexpr float USUAL_HEIGHT = 80;  // of a character
constexpr float SHAKE_STEP = 0.32f;

struct Tint {
    uint32_t color;
    EGrTexOp operation;
};
constexpr Tint TINTS[] = {
    {0xFF000000, GR_TEXOP_BLEND},     {0x8C001803, GR_TEXOP_BLEND}, {0x55000000, GR_TEXOP_BLEND},
    {0x23288CFF, GR_TEXOP_ADD_ALPHA}, {0x4600051E, GR_TEXOP_BLEND}, {0x14FF5500, GR_TEXOP_ADD_ALPHA},
    {0x5AF00050, GR_TEXOP_ADD_ALPHA}, {0xFF5E2612, GR_TEXOP_BLEND}, {0xF0FFFFFF, GR_TEXOP_ADD_ALPHA},
    {0xFFFFFFFF, GR_TEXOP_ADD_ALPHA},
};
const Tint& GetTint(uint32_t index) { return TINTS[index < std::size(TINTS) ? index : 0]; }

constexpr ECineStatement REPEATABLE[] = {
    CINE_WAIT,
    CINE_UNCOVER,
    CINE_COVER,
    CINE_COVER_TINTED,
    CINE_CAPTION,
    CINE_SAY,
    CINE_SAY_TWO,
    CINE_ANIMATE,
    CINE_ANIMATE_LOOP,
    CINE_ANIMATE_LOOP_END,
    CINE_MODEL_SEQUENCE,
    CINE_MODEL_SEQUENCE_LOOP,
    CINE_MODEL_SEQUENCE_STOP,
    CINE_MODEL_SEQUENCE_RATE,
    CINE_LABEL,
    CINE_TERRAIN_UPDATES,
};

float ToSeconds(uint32_t ms) { return static_cast<float>(ms) / 1000; }
float FromPercent(uint32_t percent) { return static_cast<float>(percent) / 100; }
float ToShare(uint32_t percent) { return std::min(FromPercent(percent), 1.0f); }

void FadeAllSoundsIn(uint32_t ms) {
    for (uint32_t type = 0; type < SND_NUM_TYPES; ++type) SndFadeType(type, 1, ms);
}

}  // namespace

CCinematicScript::CCinematicScript(ICineHost& host, CineScript script)
    : m_host(host), m_script(std::move(script)), m_cast(host, m_script) {
    // If a sequence number occurs in several runs of statements, only the last run counts.
    std::optional<uint8_t> run;
    for (const CineStatement& statement : m_script.statements) {
        if (statement.IsPoint()) continue;
        if (statement.sequence >= m_sequences.Count()) m_sequences.SetCount(statement.sequence + 1);
        if (std::exchange(run, statement.sequence) != statement.sequence) m_sequences[*run].Clear();
        m_sequences[*run].Add(statement);
    }
    SndSetVariable(SOUND_VARIABLE_IS_RUNNING, 1);
    SndRegisterScriptFunction(SOUND_FUNCTION_NEXT_TEXT, [this] {
        if (!m_laterText.IsEmpty()) FrameBroadcastMsg(UI_MSG_CINEMATIC_CAPTION, {m_laterText, SPEECH_MS});
    });
}

CCinematicScript::~CCinematicScript() {
    for (const HSound& sound : m_sounds) SndFadeOut(sound, SOUND_END_MS);
    SndUnregisterScriptFunction(SOUND_FUNCTION_NEXT_TEXT);
    SndSetVariable(SOUND_VARIABLE_IS_RUNNING, 0);
    FadeAllSoundsIn(SOUND_RETURN_MS);
    PostProcFadeOut(0);
}

void CCinematicScript::Start() {
    m_isStarted = true;
    FadeAllSoundsIn(0);
    m_camera.Start(FrameBroadcastMsg(UI_MSG_CAMERA_GET_VIEW));
}

void CCinematicScript::PlaySequence(uint32_t sequence) {
    if (sequence >= m_sequences.Count()) return;
    if (sequence == 1) {
        m_seconds = 0;
        m_camera.Start(FrameBroadcastMsg(UI_MSG_CAMERA_GET_VIEW));
    }
    if (sequence) m_camera.Pin(m_seconds);
    for (const CineStatement& statement : m_sequences[sequence])
        if (!m_camera.Add(statement, m_seconds + ToSeconds(statement.timeMs))) Schedule(statement, m_seconds);
}

void CCinematicScript::Stop() {
    m_isEnding = true;
    m_actions.clear();
    m_camera.Stop();
}

void CCinematicScript::Advance(float seconds) {
    m_seconds += seconds;
    m_camera.Advance(m_seconds);
    // The limit ends repeats that trigger each other without any delay.
    for (size_t left = CINE_QUEUE_MAX; left && !m_actions.empty() && m_actions.begin()->first <= m_seconds;
         --left) {
        const auto action = m_actions.extract(m_actions.begin());
        Run(action.mapped(), action.key());
        if (action.mapped().kind == CINE_REPEAT) left -= std::min(left - 1, m_script.statements.Count());
    }
}

void CCinematicScript::Schedule(const CineStatement& action, double from) {
    if (m_actions.size() < CINE_QUEUE_MAX) m_actions.emplace(from + ToSeconds(action.timeMs), action);
}

void CCinematicScript::Repeat(const CineStatement& action, double from) {
    if (!action.a) return;
    for (CineStatement statement : m_script.statements) {
        if (statement.trigger != action.trigger) continue;
        if (statement.kind == CINE_REPEAT) statement.a = action.a - 1;
        if (statement.kind == CINE_REPEAT || std::ranges::count(REPEATABLE, statement.kind))
            Schedule(statement, from);
    }
}

void CCinematicScript::Run(const CineStatement& action, double due) {
    const auto [kind, sequence, timeMs, a, b, c, d, trigger] = action;
    switch (kind) {
        case CINE_WAIT: break;
        case CINE_REPEAT: Repeat(action, due); break;

        case CINE_UNCOVER: FrameBroadcastMsg(UI_MSG_CINEMATIC_UNCOVER, ToSeconds(a)); break;
        case CINE_COVER:
        case CINE_COVER_TINTED:
            FrameBroadcastMsg(UI_MSG_CINEMATIC_COVER, {ToSeconds(a), GetTint(b).color, GetTint(b).operation});
            break;
        case CINE_CAPTION: FrameBroadcastMsg(UI_MSG_CINEMATIC_CAPTION, {GetText(a), b * 1000}); break;
        case CINE_LABEL: FrameBroadcastMsg(UI_MSG_CINEMATIC_LABEL, {GetText(a), GetText(b), c}); break;
        case CINE_SAY:
        case CINE_SAY_TWO: Say(action); break;

        case CINE_FADE_SOUNDS:
            if (a < std::size(SOUND_CATEGORIES)) SndFadeType(SOUND_CATEGORIES[a], ToShare(b), c);
            break;
        case CINE_EFFECT: PlaySound(a, SND_TYPE_EFFECT, b); break;
        case CINE_MUSIC: PlaySound(a, SND_TYPE_MUSIC, b); break;
        case CINE_VOICE: PlaySound(a, SND_TYPE_DIALOG, b); break;
        case CINE_EFFECT_AT_POINT: PlaySound(b, SND_TYPE_EFFECT, c, m_cast.FindPoint(a)); break;
        case CINE_EFFECT_AT_CHARACTER: PlaySoundOfActor(action, SND_TYPE_EFFECT); break;
        case CINE_VOICE_OF_CHARACTER: PlaySoundOfActor(action, SND_TYPE_DIALOG); break;

        case CINE_SHAKE:
            FrameBroadcastMsg(UI_MSG_CAMERA_SHAKE, {static_cast<float>(a) * SHAKE_STEP, ToSeconds(b)});
            break;
        case CINE_SHAKE_SMOOTH:
            FrameBroadcastMsg(UI_MSG_CAMERA_SHAKE_SMOOTH,
                              {static_cast<float>(a), FromPercent(b), ToSeconds(c)});
            break;
        case CINE_HEIGHT_RESET: m_camera.SetHeightOffset(0); break;

        case CINE_FADE_ENVIRONMENT: m_host.FadeEnvironment(a, b); break;
        case CINE_TERRAIN_UPDATES: m_host.SetTerrainUpdates(a != 0); break;
        case CINE_POST_PROC_FADE_IN: PostProcFadeIn(ToSeconds(a)); break;
        case CINE_POST_PROC_FADE_OUT: PostProcFadeOut(ToSeconds(a)); break;
        case CINE_POST_PROC_BLOOM: PostProcSetBloomTarget(FromPercent(a)); break;
        case CINE_POST_PROC_FILTER: PostProcSetFilterTarget(FromPercent(a), FromPercent(b)); break;
        case CINE_POST_PROC_TINT:
            PostProcSetTintTarget(FromPercent(a), GetTint(c).color, FromPercent(b));
            break;

        default: RunOnActor(action);
    }
}

void CCinematicScript::RunOnActor(const CineStatement& action) {
    const auto [kind, sequence, timeMs, token, b, c, d, trigger] = action;
    ICineActor* actor = m_cast.FindActor(token);
    if (!actor) {
        if (kind == CINE_HEIGHT_OF_CHARACTER && m_cast.FindName(token))
            LogPrintfThrottled(LOG_ERROR, "Character token %d invalid agent", token);
        return;
    }
    switch (kind) {
        case CINE_HEIGHT_OF_CHARACTER: m_camera.SetHeightOffset(actor->GetHeight() - USUAL_HEIGHT); break;
        case CINE_FADE_CHARACTER: actor->Fade(ToShare(b), c); break;
        case CINE_HIDE_WEAPONS: actor->ShowWeapons(!b); break;
        case CINE_ANIMATE_OFFSET:
        case CINE_ANIMATE_LOOP_OFFSET:
            if (!c)
                LogPrintfThrottled(LOG_ERROR,
                                   "CharacterAnimate%sOffset will choose a random animation if offset is 0!",
                                   kind == CINE_ANIMATE_OFFSET ? "" : "LoopBegin");
            actor->Animate(b, c, kind == CINE_ANIMATE_LOOP_OFFSET);
            break;
        case CINE_ANIMATE:
        case CINE_ANIMATE_LOOP: actor->Animate(b, 0, kind == CINE_ANIMATE_LOOP); break;
        case CINE_ANIMATE_LOOP_END: actor->EndAnimationLoop(); break;
        case CINE_MODEL_SEQUENCE: actor->PlayModelSequence(b, false); break;
        case CINE_MODEL_SEQUENCE_LOOP: actor->PlayModelSequence(b, true); break;
        case CINE_MODEL_SEQUENCE_STOP: actor->StopModelSequence(b); break;
        case CINE_MODEL_SEQUENCE_RATE: actor->SetModelSequenceRate(b, FromPercent(c)); break;
        default: ASSERT_NO_CASE(kind);
    }
}

HSound CCinematicScript::PlaySound(FileId file, uint32_t type, uint32_t volume,
                                   const std::optional<Coord3f>& at) {
    if (!file) return {};
    // A voice's volume moves the speaker's lips.
    const uint32_t flags3d =
        type | SND_FLAG_PRIORITY | (type == SND_TYPE_DIALOG ? uint32_t{SND_FLAG_LEVEL} : 0);
    const HSound sound = at ? SndPlay3d(file, flags3d, *at) : SndPlay(file, type);
    if (!sound) return {};
    if (ToShare(volume) < 1) SndSetVolume(sound, ToShare(volume));
    m_sounds.RemoveIf([](const HSound& old) { return !SndIsActive(old); });
    m_sounds.Add(sound);
    return sound;
}

void CCinematicScript::PlaySoundOfActor(const CineStatement& action, uint32_t type) {
    ICineActor* actor = m_cast.FindActor(action.a);
    const HSound sound =
        PlaySound(action.b, type, action.c, actor ? std::optional(actor->GetPosition()) : std::nullopt);
    if (actor && type == SND_TYPE_DIALOG) actor->SetVoice(sound);
}

void CCinematicScript::Say(const CineStatement& action) {
    const CodedString* name = m_cast.FindName(action.a);
    if (!name) return;
    if (action.kind == CINE_SAY_TWO) m_laterText = GetText(action.c);
    FrameBroadcastMsg(UI_MSG_CINEMATIC_CAPTION,
                      {TextEncodeId(TEXT_CINEMATIC_SPEECH, *name, GetText(action.b)), SPEECH_MS});
}

CodedView CCinematicScript::GetText(uint32_t index) const {
    const Result<CodedView> coded = TextValidateCoded(m_script.texts[index]);
    return coded ? *coded : TextEncodeId(m_script.texts[index].empty() ? TEXT_ID_EMPTY : TEXT_ID_UNKNOWN);
}

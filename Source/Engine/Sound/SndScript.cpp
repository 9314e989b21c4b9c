#include "Engine/Sound/SndScript.h"

#include <algorithm>

#include "Base/File/FileName.h"
#include "Base/Rtl/ByteCursor.h"
#include "Engine/Sound/SndCategory.h"
#include "Engine/Sound/SndScriptFormat.h"
#include "Engine/Sound/SndSound.h"

namespace {

constexpr int INSTRUCTIONS_MAX = 499;  // in one run; a script that needs more never waits
constexpr uint32_t INHERITED_FLAGS =
    SND_FLAG_ORPHAN | SND_FLAG_LEVEL | SND_FLAG_UNINTERRUPTED | SND_FLAG_PRIORITY;
constexpr int32_t MODE3D_CATEGORY = 3;

uint32_t FlagsOfMode(int32_t mode) {
    if (mode == 1) return SND_FLAG_3D | SND_FLAG_RANGE;
    if (mode == 2) return SND_FLAG_3D | SND_FLAG_RANGE | SND_FLAG_3D_FOLLOW;
    return 0;
}

}  // namespace

std::shared_ptr<const CSndScriptCode> CSndScriptCode::Load(const FilePath& path,
                                                           std::span<const std::byte> file) {
    const auto riff = CRiffReader::Open(file);
    if (!riff || riff->GetType() != RIFF_TYPE_SOUND_SCRIPT) return nullptr;
    auto script = std::make_shared<CSndScriptCode>();
    ByteCursor names(riff->Find(SND_SCRIPT_CHUNK_NAMES));
    while (auto name = names.ReadString<char16_t>()) script->m_names.Add(std::move(*name));
    const auto code = riff->Find(SND_SCRIPT_CHUNK_CODE);
    script->m_code.Append({reinterpret_cast<const uint8_t*>(code.data()), code.size()});
    script->m_code.Add(OP_END);
    script->m_path = path;
    return script;
}

FilePath CSndScriptCode::GetFile(int32_t index) const {
    if (index < 0 || static_cast<size_t>(index) >= m_names.Count()) return {};
    return FileResolveName(m_path, m_names[static_cast<size_t>(index)]);
}

CSndScript::CSndScript(std::shared_ptr<const CSndScriptCode> code, const SndPlayInfo& owner)
    : m_code(std::move(code)),
      m_baseFlags((owner.flags & INHERITED_FLAGS) | SND_TYPE_EFFECT),
      m_mode3d(MODE3D_CATEGORY) {
    m_next.position = owner.position;
    m_next.range = owner.range;
    m_next.ownVolume = owner.ownVolume;
    m_next.flags = m_baseFlags;
}

uint32_t CSndScript::Run() {
    for (size_t i = m_children.Count(); i-- > 0;)
        if (!SndIsActive(m_children[i])) m_children.RemoveSwap(i);
    if (!SndMusicIsActive(m_music)) m_music = nullptr;

    m_waitMs = 0;
    const auto code = m_code->GetCode();
    for (int i = 0; !m_isEnded && !m_waitMs; ++i) {
        if (m_pc >= code.size() || i == INSTRUCTIONS_MAX)
            End();
        else
            Execute(code[m_pc++]);
    }
    if (m_waitMs) return m_waitMs;
    constexpr uint32_t lookAgainMs = 100;
    return m_children.IsEmpty() && !m_music ? 0 : lookAgainMs;
}

void CSndScript::Execute(uint8_t op) {
    SndState& state = SndGetState();
    const auto combine = [&](auto function) {
        const int32_t right = Pop(), left = Pop();
        Push(function(left, right));
    };
    // Sums wrap; they are never undefined.
    const auto sum = [](int32_t x, int32_t y) {
        return static_cast<int32_t>(static_cast<uint32_t>(x) + static_cast<uint32_t>(y));
    };
    switch (op) {
        case OP_PUSHL:
        case OP_STOREL: {
            uint32_t local = ReadOperand(1);
            if (local >= LOCALS) End(), local = 0;
            if (op == OP_PUSHL)
                Push(m_locals[local]);
            else if (m_stackCount)
                m_locals[local] = m_stack[m_stackCount - 1];
            else
                End();
            break;
        }
        case OP_PUSHI: Push(static_cast<int32_t>(ReadOperand(4))); break;
        case OP_DROP:
            if (m_stackCount) --m_stackCount;
            break;
        case OP_POP: Pop(); break;
        case OP_ADD: combine(sum); break;
        case OP_SUB: combine([&](int32_t x, int32_t y) { return sum(x, sum(~y, 1)); }); break;
        case OP_LT: combine([](int32_t x, int32_t y) { return x < y; }); break;
        case OP_EQ: combine([](int32_t x, int32_t y) { return x == y; }); break;
        case OP_NE: combine([](int32_t x, int32_t y) { return x != y; }); break;
        case OP_RAND: combine([&](int32_t x, int32_t y) { return state.GetRandom(x, y); }); break;
        case OP_RANDX: {
            const int32_t high = Pop(), low = Pop(), last = Pop();
            int64_t value = state.GetRandom(low, high);
            if (value == last) {
                const int64_t steps = std::max<int64_t>(int64_t(high) - low - 1, 1);
                value += state.GetRandom(1, static_cast<int32_t>(std::min<int64_t>(steps, INT32_MAX)));
                if (value > high) value += int64_t(low) - high - 1;
            }
            Push(static_cast<int32_t>(value));
            break;
        }

        case OP_JZ: Jump(!Pop()); break;
        case OP_JNZ: Jump(Pop()); break;
        case OP_JMP: Jump(true); break;
        case OP_END: End(); break;
        case OP_WAIT: m_waitMs = static_cast<uint32_t>(PopWithin(1, 300000)); break;
        case OP_WAITCHILD:
            if (m_children.IsEmpty() && !m_music) break;
            --m_pc;
            m_waitMs = 500;
            break;

        case OP_PAN:
            m_next.pan = static_cast<float>(PopWithin(-100, 100)) / 100;
            m_next.flags |= SND_FLAG_PAN;
            break;
        case OP_VOLUME:
            m_next.scriptVolume = SndVolumeToDb(static_cast<float>(PopWithin(0, 100)) / 100);
            m_next.flags |= SND_FLAG_KEEP_VOLUME;
            break;
        case OP_VOLDB:
            m_next.scriptVolume = Pop();
            if (m_next.scriptVolume < SND_SILENT || m_next.scriptVolume > 0) m_next.scriptVolume = SND_SILENT;
            m_next.flags |= SND_FLAG_KEEP_VOLUME;
            break;
        case OP_PITCH:
            m_next.pitch = static_cast<float>(PopWithin(20, 200)) / 100;
            m_next.flags |= SND_FLAG_PITCH;
            break;
        case OP_MODE3D: {
            const int32_t mode = Pop();
            m_mode3d = mode;
            if (!(m_next.flags & SND_FLAG_PAN)) m_next.flags |= FlagsOfMode(mode);
            break;
        }
        case OP_DURATION:
            m_next.durationMs = static_cast<uint32_t>(Pop());
            if (m_next.durationMs)
                m_next.flags |= SND_FLAG_TIMED;
            else if (!(m_baseFlags & SND_FLAG_ORPHAN))
                m_next.flags |= SND_FLAG_LOOPING;
            break;
        case OP_VOLKEY: {
            const int32_t value = PopWithin(SND_SILENT, 0);
            m_next.volumeEnvelope.Add(static_cast<uint32_t>(Pop()), value);
            m_next.flags |= SND_FLAG_KEEP_VOLUME | SND_FLAG_VOLUME_ENV;
            break;
        }
        case OP_PANKEY: {
            const float value = static_cast<float>(PopWithin(-100, 100)) / 100;
            m_next.panEnvelope.Add(static_cast<uint32_t>(Pop()), value);
            m_next.flags |= SND_FLAG_PAN | SND_FLAG_PAN_ENV;
            break;
        }
        case OP_PITCHKEY: {
            const float value = static_cast<float>(PopWithin(20, 200)) / 100;
            m_next.pitchEnvelope.Add(static_cast<uint32_t>(Pop()), value);
            m_next.flags |= SND_FLAG_PITCH | SND_FLAG_PITCH_ENV;
            break;
        }
        case OP_CATEGORY:
            m_next.categoryKey = static_cast<uint32_t>(Pop());
            m_next.SetType(static_cast<uint32_t>(SndCategoryGet(m_next.categoryKey).soundType));
            m_next.flags |= SND_FLAG_CATEGORY;
            break;
        case OP_RANGE: m_next.range = 12 * static_cast<float>(std::max(Pop(), 0)); break;
        case OP_LEVEL: m_next.flags |= SND_FLAG_LEVEL; break;
        case OP_REVERB: m_reverbPreset = Pop(); break;
        case OP_PLAY: Play(Pop()); break;

        case OP_MUSIC: {
            const int32_t index = Pop();
            SndMusicStart start;
            for (int32_t& value : start.values) value = Pop();
            PlayMusic(index, start);
            break;
        }
        case OP_PUSHMUSIC: Push(SndMusicIsActive(m_music)); break;
        case OP_MUSICSTOP: SndMusicFadeAll(); break;
        case OP_MUSICFADE: SndMusicFadeAll(static_cast<uint32_t>(std::max(Pop(), 0))); break;

        case OP_PUSHPRIO: Push(static_cast<int32_t>(m_next.flags & SND_FLAG_PRIORITY)); break;
        case OP_PUSHEVENT: Push(SndGetVariable(SND_KEY_EVENT)); break;
        case OP_PUSHEVTARG: Push(SndGetVariable(SND_KEY_EVENT_ARGUMENT)); break;
        case OP_TESTEVTARG:
            Push(static_cast<int32_t>(static_cast<uint32_t>(SndGetVariable(SND_KEY_EVENT_ARGUMENT)) &
                                      1u << (Pop() & 31)));
            break;
        case OP_SETEVENT: SndSetMusicContext(Pop(), 0); break;
        case OP_SETVAR: {
            const auto key = static_cast<uint32_t>(Pop());
            m_variables[key] = Pop();
            break;
        }
        case OP_GETVAR: {
            const auto found = m_variables.find(static_cast<uint32_t>(Pop()));
            Push(found == m_variables.end() ? 0 : found->second);
            break;
        }
        case OP_SETGLOBAL: {
            const auto key = static_cast<uint32_t>(Pop());
            SndSetVariable(key, Pop());
            break;
        }
        case OP_GETGLOBAL: Push(SndGetVariable(static_cast<uint32_t>(Pop()))); break;
        case OP_CALL: {
            const auto found = state.functions.find(static_cast<uint32_t>(Pop()));
            if (found == state.functions.end()) break;
            const auto function = found->second;  // it may unregister itself
            function();
            break;
        }
        case OP_FADETYPE: {
            const int32_t type = PopWithin(0, static_cast<int32_t>(SND_NUM_TYPES) - 1),
                          scale = PopWithin(0, 100);
            SndFadeType(static_cast<uint32_t>(type), static_cast<float>(scale) / 100,
                        static_cast<uint32_t>(std::max(Pop(), 0)));
            break;
        }
        case OP_FADESEND: {
            const int32_t scale = PopWithin(0, 100);
            state.sendFader.FadeTo(state.nowMs, static_cast<float>(scale) / 100,
                                   static_cast<uint32_t>(std::max(Pop(), 0)));
            break;
        }
        default: End();
    }
}

uint32_t CSndScript::ReadOperand(size_t bytes) {
    const auto code = m_code->GetCode();
    uint32_t value = 0;
    if (bytes > code.size() - m_pc) {
        End();
        return 0;
    }
    for (size_t i = 0; i < bytes; ++i) value |= static_cast<uint32_t>(code[m_pc++]) << (8 * i);
    return value;
}

int32_t CSndScript::Pop() {
    if (m_stackCount) return m_stack[--m_stackCount];
    End();
    return 0;
}

void CSndScript::Push(int32_t value) {
    if (m_stackCount < STACK_SIZE) m_stack[m_stackCount++] = value;
}

int32_t CSndScript::PopWithin(int32_t low, int32_t high) {
    const int32_t value = Pop();
    if (value >= low && value <= high) return value;
    End();
    return low;
}

void CSndScript::Jump(bool condition) {
    const uint32_t target = ReadOperand(2);
    if (condition) m_pc = target;
}

void CSndScript::Play(int32_t index) {
    const FilePath file = m_code->GetFile(index);
    if (m_next.GetType() == SND_TYPE_MUSIC) {
        m_next.flags |= SND_FLAG_NO_PLUGIN;
        PlayMusic(index, {});
    } else if (file.IsEmpty()) {
        End();
    } else {
        if (m_mode3d == MODE3D_CATEGORY)
            m_mode3d = SndCategoryGet(m_next.flags & SND_FLAG_CATEGORY ? m_next.categoryKey : SND_KEY_DEFAULT)
                           .mode3d;
        m_next.flags |= FlagsOfMode(m_mode3d);
        if (HSound child = SndCreate(file, m_next)) m_children.Add(std::move(child));
    }
    ResetNext();
}

void CSndScript::PlayMusic(int32_t index, const SndMusicStart& start) {
    const FilePath file = m_code->GetFile(index);
    if (file.IsEmpty()) return;
    m_next.SetType(SND_TYPE_MUSIC);
    m_music = SndMusicPlay(file, m_next, start);
}

void CSndScript::ResetNext() {
    m_next.flags = m_baseFlags;
    m_next.volumeEnvelope.Clear();
    m_next.pitchEnvelope.Clear();
    m_next.panEnvelope.Clear();
}

void CSndScript::Stop(uint32_t ms) {
    End();
    for (const HSound& child : m_children) SndFadeOut(child, ms);
    m_children.Clear();
    m_music = nullptr;
}

void CSndScript::Restart() {
    m_children.Clear();
    m_music = nullptr;
    m_pc = 0;
    m_isEnded = false;
    m_stackCount = 0;
    std::fill(std::begin(m_locals), std::end(m_locals), 0);
    ResetNext();
}

void CSndScript::SetPosition(const Coord3f& position) {
    m_next.position = position;
    for (const HSound& child : m_children) SndSetPosition(child, position);
}

void CSndScript::SetVolume(float volume) {
    m_next.ownVolume = SndVolumeToDb(volume);
    for (const HSound& child : m_children) SndSetVolume(child, volume);
    if (m_music) SndMusicSetVolume(m_music, volume);
}

float CSndScript::GetLevel() const {
    for (const HSound& child : m_children)
        if (const float level = SndGetLevel(child)) return level;
    return 0;
}

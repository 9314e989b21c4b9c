#include "Vq/Cinematic/Cli/CiCast.h"

#include "Engine/Text/Text.h"

static constexpr size_t CHARACTERS_MAX = 1024;

CCineCast::CCineCast(ICineHost& host, const CineScript& script) : m_host(host) {
    const auto toFloat = [](uint32_t value) { return static_cast<float>(static_cast<int32_t>(value)); };
    for (const CineStatement& point : script.statements) {
        if (!point.IsPoint()) continue;
        const Coord2f at = {toFloat(point.b), toFloat(point.c)};
        const float z = point.kind == CINE_POINT ? toFloat(point.d) : host.GetAltitude(at).value_or(0);
        m_points[point.a] = {at.x, at.y, z};
    }
}

CCineCast::~CCineCast() {
    for (const auto& [token, character] : m_characters) {
        ICineActor* actor = m_host.FindActor(character.agent);
        if (!actor) continue;
        actor->SetVoice({});
        actor->Fade(1, 0);
    }
}

void CCineCast::Bind(uint32_t token, AgentId agent, std::u16string_view name) {
    if (m_characters.size() == CHARACTERS_MAX && !m_characters.contains(token)) return;
    const Result<CodedView> coded = TextValidateCoded(name);
    m_characters[token] = {agent,
                           CodedString(TextFlatten(coded ? *coded : TextEncodeId(TEXT_ID_LITERAL, name)))};
}

ICineActor* CCineCast::FindActor(uint32_t token) const {
    const auto found = m_characters.find(token);
    return found == m_characters.end() ? nullptr : m_host.FindActor(found->second.agent);
}

const CodedString* CCineCast::FindName(uint32_t token) const {
    const auto found = m_characters.find(token);
    return found == m_characters.end() ? nullptr : &found->second.name;
}

std::optional<Coord3f> CCineCast::FindPoint(uint32_t token) const {
    const auto found = m_points.find(token);
    return found == m_points.end() ? std::nullopt : std::optional(found->second);
}

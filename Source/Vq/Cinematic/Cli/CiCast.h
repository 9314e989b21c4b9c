// The characters and points that a script's tokens stand for.
#pragma once

#include <map>

#include "Engine/Text/CodedString.h"
#include "Vq/Cinematic/CiScript.h"
#include "Vq/Cinematic/Cli/CiHost.h"

class CCineCast {
public:
    CCineCast(ICineHost& host, const CineScript& script);
    // Leaves the characters opaque and silent.
    ~CCineCast();

    void Bind(uint32_t token, AgentId agent, std::u16string_view name);

    // Null for a token that isn't bound, or whose agent is gone.
    ICineActor* FindActor(uint32_t token) const;
    const CodedString* FindName(uint32_t token) const;
    std::optional<Coord3f> FindPoint(uint32_t token) const;

private:
    struct Character {
        AgentId agent;
        CodedString name;
    };

    ICineHost& m_host;
    std::map<uint32_t, Character> m_characters;
    std::map<uint32_t, Coord3f> m_points;
};

// The characters and points behind a script's tokens.
#pragma once

#include <map>

#include "Engine/Text/CodedString.h"
#include "Vq/Cinematic/CiScript.h"
#include "Vq/Cinematic/Cli/CiHost.h"

class CCineCast {
public:
    CCineCast(ICineHost& host, const CineScript& script);
    // Restores the characters' opacity, and ends their speech.
    ~CCineCast();

    void Bind(uint32_t token, AgentId agent, std::u16string_view name);

    // Null if the token isn't bound, or its agent no longer exists.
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

#include "Sandbox/Server/World/Phrases.h"

#include "Engine/Text/Text.h"

std::u16string_view CPhrases::Translate(std::u16string_view text, uint32_t language) const {
    const auto found = language == TEXT_LANGUAGE_GERMAN ? m_german.find(text) : m_german.end();
    return found != m_german.end() ? found->second : text;
}

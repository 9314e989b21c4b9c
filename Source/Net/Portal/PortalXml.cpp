#include "Net/Portal/PortalXml.h"

#include <pugixml.hpp>

#include "Base/Crypt/Crypt.h"
#include "Base/Rtl/Str.h"

namespace {

constexpr size_t FIELDS_MAX = 256;
constexpr size_t LONGEST_ESCAPE = 5;

// Not done with pugixml, which would leave copies of a password in freed memory.
void AppendEscaped(std::string& xml, std::string_view text) {
    for (const char c : text) {
        const bool isPlain = static_cast<uint8_t>(c) >= ' ' && c != '<' && c != '>' && c != '&';
        if (isPlain)
            xml += c;
        else
            StrAppendf(xml, "&#%u;", static_cast<uint8_t>(c));
    }
}

}  // namespace

CPortalDocument::~CPortalDocument() {
    for (Field& field : m_fields) MemWipe(field.text);
}

Result<CPortalDocument> CPortalDocument::Parse(std::string_view xml, const char* root) {
    if (xml.size() > PORTAL_DOCUMENT_MAX_BYTES) return Fail("the document is too long");
    pugi::xml_document tree;
    const pugi::xml_parse_result parsed = tree.load_buffer(
        xml.data(), xml.size(), pugi::parse_default | pugi::parse_ws_pcdata_single, pugi::encoding_utf8);
    if (!parsed) return Fail("bad XML: %s", parsed.description());
    if (!tree.child(root)) return Fail("the document is no %s", root);

    CPortalDocument document;
    for (const pugi::xml_node field : tree.child(root).children()) {
        if (field.type() != pugi::node_element) continue;
        if (document.m_fields.size() == FIELDS_MAX) return Fail("the document has too many fields");
        document.Add(field.name(), field.child_value());
    }
    return document;
}

std::string CPortalDocument::Write(const char* root) const {
    size_t longest = 2 * (std::string_view(root).size() + sizeof("</>"));
    for (const Field& field : m_fields)
        longest += 2 * (field.name.size() + sizeof("</>")) + LONGEST_ESCAPE * field.text.size();
    std::string xml;
    xml.reserve(longest);

    StrAppendf(xml, "<%s>", root);
    for (const Field& field : m_fields) {
        StrAppendf(xml, "<%s>", field.name);
        AppendEscaped(xml, field.text);
        StrAppendf(xml, "</%s>", field.name);
    }
    StrAppendf(xml, "</%s>", root);
    return xml;
}

CPortalDocument& CPortalDocument::Add(std::string_view name, std::string_view text) {
    Field& field = m_fields.emplace_back();
    field.name = name;
    field.text = text;
    return *this;
}

std::string_view CPortalDocument::Get(std::string_view name) const {
    const auto field = std::ranges::find(m_fields, name, &Field::name);
    return field == m_fields.end() ? std::string_view() : field->text;
}

std::vector<std::string_view> CPortalDocument::GetAll(std::string_view name) const {
    std::vector<std::string_view> texts;
    for (const Field& field : m_fields)
        if (field.name == name) texts.push_back(field.text);
    return texts;
}

CPortalDocument CPortalDocument::FromError(ENetError error) {
    return CPortalDocument().Add(PortalField::ERROR, StrPrintf("%u", error));
}

ENetError CPortalDocument::GetError() const {
    if (GetAll(PortalField::ERROR).empty()) return NET_SUCCESS;
    // A reply with an error field has failed, even if its text isn't a valid code.
    std::string_view text = Get(PortalField::ERROR);
    const uint32_t code = StrToUnsigned(text).value_or(0);
    return code ? static_cast<ENetError>(code) : NET_ERR_PORTAL_REFUSED;
}

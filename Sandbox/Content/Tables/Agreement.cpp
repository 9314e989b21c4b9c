#include "Sandbox/Content/Tables/TableFiles.h"
#include "Vq/Const/ConstEula.h"

namespace {

constexpr char16_t ENGLISH[] =
    u"The Rules of the Yard\n\n"
    u"This world is a sandbox. It runs on your own computer, and nobody else can enter it.\n\n"
    u"1. Your accounts and characters are kept on this computer alone. Nothing that you type or do is sent "
    u"anywhere else.\n\n"
    u"2. The store only pretends. Nothing in it costs money, so never type in the number of a real card.\n\n"
    u"3. The world may be laid anew from one version to the next, and what you have gathered in it may then "
    u"be "
    u"lost.\n\n"
    u"4. It comes as it is, without any promise that it works.\n\n"
    u"On an operator's servers, that operator's agreement stands in the place of this one.";

constexpr char16_t GERMAN[] =
    u"Die Hofordnung\n\n"
    u"Diese Welt ist ein Sandkasten. Sie läuft auf deinem eigenen Rechner, und niemand sonst kann sie "
    u"betreten.\n\n"
    u"1. Deine Konten und Charaktere liegen allein auf diesem Rechner. Nichts, was du schreibst oder tust, "
    u"wird "
    u"anderswohin geschickt.\n\n"
    u"2. Der Shop tut nur so. Nichts darin kostet Geld; gib also nie die Nummer einer echten Karte ein.\n\n"
    u"3. Die Welt kann von einer Version zur nächsten neu angelegt werden, und was du darin gesammelt hast, "
    u"kann "
    u"dabei verloren gehen.\n\n"
    u"4. Sie kommt, wie sie ist, ohne jede Zusage, dass sie funktioniert.\n\n"
    u"Auf den Servern eines Betreibers gilt dessen Vereinbarung anstelle dieser.";

// Includes the terminator.
CatalogMaker MakeText(std::span<const char16_t> text) {
    return [text] { return ByteArray(std::as_bytes(text)); };
}

}  // namespace

void AgreementList(CCatalog& catalog) {
    catalog.Add(CONST_EULA_FILE_ENGLISH, "Tables/Agreement", MakeText(ENGLISH), CATALOG_AT_START);
    catalog.Add(CONST_EULA_FILE_GERMAN, "Tables/AgreementGerman", MakeText(GERMAN), CATALOG_AT_START);
}

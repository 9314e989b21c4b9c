// The portal's documents; and any password arrives as it was typed.
#include "Base/Crypt/Keys.h"
#include "Base/Crypt/Secret.h"
#include "Fuzz/Fuzz.h"
#include "Net/Portal/PortalXml.h"

void FuzzInput(std::span<const std::byte> input) {
    const std::string_view text(reinterpret_cast<const char*>(input.data()), input.size());
    if (const auto document = CPortalDocument::Parse(text, PORTAL_REPLY)) {
        document->GetError();
        document->Write(PORTAL_REPLY);
    }

    const CSecret password = CSecret::FromUtf8(text);
    const std::string xml =
        CPortalDocument().Add(PortalField::PASSWORD, password.Utf8()).Write(PORTAL_REQUEST);
    const auto request = CPortalDocument::Parse(xml, PORTAL_REQUEST);
    ASSERT(request->Get(PortalField::PASSWORD) == password.Utf8());
}

std::vector<ByteArray> FuzzSeeds() {
    return {ByteArray(
        CptBytes("<?xml version='1.0'?><!DOCTYPE r [<!ENTITY a 'b'>]><Reply><Error>11</Error>"
                 "<GameAccount>&a;&#228;</GameAccount><GameAccount><![CDATA[<]]></GameAccount></Reply>"))};
}

#include <filesystem>

#include "Base/File/File.h"
#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Prop.h"
#include "Base/Rtl/Str.h"
#include "Engine/Sound/SndCategory.h"
#include "Engine/Sound/SndScript.h"
#include "Fuzz/Fuzz.h"
#include "Tests/Engine/Sound/Mp3/Mp3Encode.h"

// The first byte says what the rest is: a script's file, or a script's code alone.
void FuzzInput(std::span<const std::byte> input) {
    static PropContext s_context(true);
    static const CPropScope s_scope(&s_context);
    // What scripts play: a sound that is there, and one that isn't.
    static const std::string s_tone = std::filesystem::temp_directory_path() / "FuzzTone.mp3";
    static const bool s_isOn = [] {
        SndSetDeviceChoice(SND_DEVICE_MUTE);
        SndInit(1);
        return bool(FileWrite(FilePath::FromDisk(s_tone), Mp3Encode({22050, 1, 16, MONO}, 0.1)));
    }();
    if (!s_isOn || input.empty()) return;
    ByteArray file(input.subspan(1));
    if (input[0] != std::byte()) {
        CRiffWriter writer(RIFF_TYPE_SOUND_SCRIPT);
        ByteWriter names;
        names.WriteString(StrFromUtf8(s_tone));
        names.WriteString(u"/missing");
        writer.Set(1, names.Take());
        writer.Set(2, file);
        file = writer.Save();
    }
    if (const auto code = CSndScriptCode::Load(FilePath::FromDisk("/script"), file)) {
        CSndScript script(code, {});
        for (int slice = 0; slice < 20 && script.Run(); ++slice) SndUpdate();
        script.Stop(0);
        SndStopAll(0);
    }
}

std::vector<ByteArray> FuzzSeeds() {
    // Every instruction, with a stack to work on.
    ByteWriter writer;
    writer.Write(uint8_t(1));
    for (uint8_t op = 0; op < 48; ++op) {
        for (const int32_t value : {50, 1, 0}) {
            writer.Write(uint8_t(2));
            writer.Write(value);
        }
        if (op != 10) writer.Write(op);
    }
    return {writer.Take()};
}

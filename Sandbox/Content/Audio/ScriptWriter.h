// Writes sound scripts. Operations take their arguments from a stack.
//
//     CScriptWriter script;
//     script.Category("ambient").Push(script.Name(FILE_DRIP)).Do(OP_PLAY);
//     return script.PushRandom(500, 2000).Do(OP_WAIT).Repeat().Save();
#pragma once

#include "Base/Rtl/ByteCursor.h"
#include "Base/Services/Riff.h"
#include "Engine/Sound/Snd.h"
#include "Engine/Sound/SndScriptFormat.h"

// The rooms of SoundSettings.cpp.
enum ESoundRoom { SOUND_ROOM_FIELD, SOUND_ROOM_WOOD, SOUND_ROOM_STREET, SOUND_ROOM_HALL };

class CScriptWriter {
public:
    // Returns the number by which the script refers to the file, counted from 0.
    int32_t Name(const FilePath& file) {
        m_names.WriteString(file.GetCoded());
        return m_nameCount++;
    }

    CScriptWriter& Do(ESndScriptOp op) { return Write(op); }
    CScriptWriter& Push(int32_t value) { return Do(OP_PUSHI).Write(value); }
    CScriptWriter& PushRandom(int32_t low, int32_t high) { return Push(low).Push(high).Do(OP_RAND); }
    // Sets the category of the next sound: see SoundSettings.cpp.
    CScriptWriter& Category(std::string_view name) { return Push(SndKeyFromName(name)).Do(OP_CATEGORY); }
    // While the script plays, everything echoes as in this room. Where several play, their rooms mix.
    CScriptWriter& Room(ESoundRoom room) { return Push(room).Do(OP_REVERB); }
    // The present position in the code, for jumping back to it.
    uint16_t Here() const { return static_cast<uint16_t>(m_code.Bytes().size()); }
    CScriptWriter& Jump(ESndScriptOp jump, uint16_t place) { return Do(jump).Write(place); }
    // Runs the body if the value on the stack isn't 0. The body must have no jumps or names.
    CScriptWriter& If(const CScriptWriter& body) {
        Jump(OP_JZ, static_cast<uint16_t>(Here() + sizeof(ESndScriptOp) + sizeof(uint16_t) + body.Here()));
        for (const std::byte code : body.m_code.Bytes()) Write(std::to_integer<uint8_t>(code));
        return *this;
    }
    CScriptWriter& Load(uint8_t local) { return Do(OP_PUSHL).Write(local); }
    CScriptWriter& Store(uint8_t local) { return Do(OP_STOREL).Write(local).Do(OP_DROP); }
    // Jumps to the start.
    CScriptWriter& Repeat() { return Jump(OP_JMP, 0); }

    ByteArray Save() const {
        CRiffWriter riff(RIFF_TYPE_SOUND_SCRIPT);
        riff.Set(SND_SCRIPT_CHUNK_NAMES, ByteArray(m_names.Bytes()));
        riff.Set(SND_SCRIPT_CHUNK_CODE, ByteArray(m_code.Bytes()));
        return riff.Save();
    }

private:
    CScriptWriter& Write(auto value) {
        m_code.Write(value);
        return *this;
    }

    ByteWriter m_names, m_code;
    int32_t m_nameCount = 0;
};

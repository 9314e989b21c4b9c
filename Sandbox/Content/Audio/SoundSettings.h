// What the sound module reads at its start: the categories that scripts may choose, and the rooms.
#pragma once

// In the order of the reverb file, as scripts name them.
enum ESoundRoom { SOUND_ROOM_FIELD, SOUND_ROOM_WOOD, SOUND_ROOM_STREET, SOUND_ROOM_HALL, SOUND_ROOM_CAVE };

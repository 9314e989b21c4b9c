// The sound module's settings: the categories that scripts can choose, and the reverb of rooms.
#pragma once

// Indices in the reverb file, which scripts use.
enum ESoundRoom { SOUND_ROOM_FIELD, SOUND_ROOM_WOOD, SOUND_ROOM_STREET, SOUND_ROOM_HALL, SOUND_ROOM_CAVE };

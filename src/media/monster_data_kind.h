#pragma once

namespace quav {

class AssetKinds;

// Monsters' looks and voices on an island, `MonsterDataIsland`, as `name.monster.json`:
//
//   { "DefaultAnimation": "monsters/bombu/idle", "SleepAnimation": "monsters/bombu/sleep",
//     "NoteConfig": { "TrackName": "bombu", "notes": [{ "instrument": "voices/bombu/41", "note": 41 }] } }
void registerMonsterDataKind(AssetKinds& kinds);

}  // namespace quav

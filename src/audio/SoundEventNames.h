/*
 * Pairs catalogue numbers with names in a table built at compile time. The names are views of
 * string literals, so they stay valid for the whole run and nobody has to free them. Unlike the
 * table in assets/sounds, the number comes first here, each name already ends in ".snd", and no
 * number is filled in by itself.
 */
#pragma once

#include <cstdint>
#include <string_view>

// Names that say what is heard, for those who write levels. All other events are called after their number.
struct SoundEventName {
    // Rows are filled by position, so the order of the two fields has to match them.
    int32_t entry;
    std::string_view name;
};

// Rows are grouped by kind and not sorted by number: 1407 is followed by 1549, and 1532 comes
// after 1575. Search for the entry; neither its index nor a binary search will find it. Nothing
// here checks for duplicates, so a new row needs a number that isn't taken yet.
inline constexpr SoundEventName SoundEventNames[] = {
    // music
    {1338, "music_calm.snd"},
    {1339, "music_dark.snd"},
    {1340, "music_chase.snd"},
    // recordings with words
    {1387, "grpa/r00.snd"},
    {1388, "grpa/r01.snd"},
    {1389, "grpa/r02.snd"},
    {1390, "grpa/r03.snd"},
    {1391, "grpa/r04.snd"},
    {1392, "grpa/r05.snd"},
    {1393, "grpa/r06.snd"},
    {1394, "grpa/r07.snd"},
    {1395, "grpa/r08.snd"},
    {1396, "grpa/r09.snd"},
    {1397, "grpa/r10.snd"},
    {1398, "grpa/r11.snd"},
    {1399, "grpb/r12.snd"},
    {1400, "grpb/r13.snd"},
    {1401, "grpa/r14.snd"},
    {1402, "grpa/r15.snd"},
    {1403, "grpa/r16.snd"},
    {1404, "grpa/r17.snd"},
    {1405, "grpc/hub/mechaniclune/r18.snd"},
    {1406, "grpc/hub/mechaniclune/r19.snd"},
    {1407, "grpc/hub/mechaniclune/r20.snd"},
    {1549, "grpc/hub/mechaniclune/r21.snd"},
    {1550, "grpc/r22.snd"},
    {1551, "grpc/hub/huba/r23.snd"},
    {1552, "grpd/r24.snd"},
    {1553, "grpb/wardenkrell.snd"},
    {1554, "grpb/r26.snd"},
    {1555, "grpb/r27.snd"},
    {1556, "grpb/r28.snd"},
    {1573, "grpb/r29.snd"},
    {1574, "grpe/r30.snd"},
    {1575, "grpe/r31.snd"},
    // what a place sounds like
    {1532, "wind.snd"},
    {1533, "rain.snd"},
    {1534, "machines.snd"},
    {1535, "fire.snd"},
    {1536, "drips.snd"},
    {1537, "crickets.snd"},
    {1538, "hum.snd"},
    {1539, "waves.snd"},
    {1540, "voices.snd"},
    {1541, "steam.snd"},
    {1542, "gulls.snd"},
    {1543, "bell.snd"},
    {1544, "clock.snd"},
    {1545, "fan.snd"},
    {1546, "night.snd"},
    {1547, "rumble.snd"},
    // things that move
    {1565, "train_loop.snd"},
    {1566, "cart_loop.snd"},
    {1567, "lift_loop.snd"},
};

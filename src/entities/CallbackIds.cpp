/*
 * Translates callback numbers from a save into present ids, so that several saved numbers can lead
 * to one id. The three public functions hand their tables to FromSave, where a number that no
 * entry lists is cast as it is.
 */
#include "entities/CallbackIds.h"

#include <algorithm>
#include <initializer_list>

// The list doesn't own its numbers, so an entry must not outlive the call it is written in.
template <class Id> struct Replaced {
    Id now;
    std::initializer_list<int32_t> before;
};

template <class Id> static Id FromSave(int32_t number, std::initializer_list<Replaced<Id>> all) {
    for (const Replaced<Id>& replaced : all)
        if (std::ranges::count(replaced.before, number) > 0) return replaced.now;
    return static_cast<Id>(number);
}

// Saved 28 and 29 both become CrateBreakThink, while 20 stands in no list and stays 20.
ThinkId ThinkFromSave(int32_t number) {
    return FromSave<ThinkId>(
        number, {{ThinkId::PropThink, {10, 11, 12, 13, 14, 15, 16, 17, 18,  21,  22,  30,  31,  32,  33, 34,
                                       35, 36, 38, 39, 64, 80, 84, 99, 100, 102, 108, 113, 119, 131, 134}},
                 {ThinkId::CrateBreakThink, {28, 29}},
                 {ThinkId::DraggablePropSettleThink, {45, 81, 82}},
                 {ThinkId::CreatureSpawnerThink, {89}}});
}

TouchId TouchFromSave(int32_t number) {
    return FromSave<TouchId>(number, {{TouchId::StoryFlagVolumeTouch, {7, 11, 12}},
                                      {TouchId::MissingItemVolumeTouch, {6}},
                                      {TouchId::RoutePointTouch, {24}},
                                      {TouchId::CrateTouch, {27}},
                                      {TouchId::PushablePropTouch, {30}}});
}

UseId UseFromSave(int32_t number) {
    constexpr int32_t firstProp = 17, lastProp = 41;
    if (number > firstProp && number <= lastProp) return UseId::PropUse;
    return FromSave<UseId>(number, {{UseId::MapLightUse, {15}}});
}

#include "entities/Entity.h"
#include "entities/MapKeys.h"
#include "foundation/Numbers.h"
#include "foundation/StringSwitchHash.h"

#include <algorithm>
#include <variant>

// What the keys of a map block fill, whatever the kind. What only some kinds know their constructors ask for.

namespace {

using Field = std::variant<std::string Entity::*, float Entity::*, int32_t Entity::*, Vector3 Entity::*,
                           int32_t ActorRecord::*, float ActorRecord::*>;

enum class Rule : uint8_t {
    Plain,       // as the field's type says
    Unsigned,    // all 32 bits
    Lenient,     // 0 for what is no number
    WholeNumber, // a float, but the text holds an integer
    Yaw,         // one number, the middle of three angles
};

struct KeyRow {
    std::string_view key;
    Field field;
    Rule rule = Rule::Plain;
    uint32_t oldHash = 0; // of the name that the key has in earlier saves
};

constexpr KeyRow KeyTable[] = {
    {"origin", &Entity::position},
    {"angle", &Entity::eulerAngles, Rule::Yaw},
    {"model", &Entity::modelName},
    {"message", &Entity::message},
    {"prompt", &Entity::prompt},
    {"classname", &Entity::kindName},
    {"options", &Entity::spawnOptions, Rule::Unsigned, 0xfc637ecb},
    {"target", &Entity::targetLabel},
    {"label", &Entity::label, Rule::Plain, 0x61272aeb},
    {"removes", &Entity::removeLabel, Rule::Plain, 0xa571d6ec},
    {"team", &Entity::teamLabel},
    {"path_target", &Entity::pathLabel, Rule::Plain, 0x766cf3e7},
    {"death_target", &Entity::deathLabel, Rule::Plain, 0xb34ef710},
    {"chase_target", &Entity::chaseLabel, Rule::Plain, 0xdda4ff74},
    {"speed", &Entity::moveSpeed},
    {"acceleration", &Entity::moveAcceleration, Rule::Plain, 0xe1971a93},
    {"deceleration", &Entity::moveDeceleration, Rule::Plain, 0xbe2051aa},
    {"mass", &Entity::mass},
    {"health", &Entity::health, Rule::WholeNumber},
    {"halo_size", &Entity::health, Rule::WholeNumber},
    {"map", &Entity::targetMapName},
    {"damage", &Entity::damage, Rule::Plain, 0xf66d5367},
    {"halo", &Entity::damage}, // of a lamp: 2 is warm, 3 cold
    {"radius", &Entity::effectRadius},
    {"sound_set", &Entity::soundSet, Rule::Lenient, 0x0662faa5},
    {"count", &Entity::count, Rule::Lenient},
    {"volume", &Entity::volume},
    {"attenuation", &Entity::attenuation},
    {"wait", &Entity::waitTime},
    {"delay", &Entity::delay},
    {"light", &Entity::lightRadius},
    {"style", &Entity::style},
    {"manner", &ActorRecord::flags, Rule::Unsigned, 0xda51c036},
    {"scale", &ActorRecord::scale},
    {"rotation", &Entity::rotation, Rule::Plain, 0xa5f4fd0a},
    {"colour", &Entity::colour, Rule::Plain, 0xbb006451},
    {"duration", &Entity::duration},
    {"size", &Entity::effectSize, Rule::Plain, 0xc425a37d},
    {"price", &Entity::carriedAmount, Rule::Plain, 0xcd23a31d},
    {"second_label", &Entity::altLabel, Rule::Plain, 0xc7f6d80e},
    {"material", &Entity::materialName, Rule::Plain, 0x5127f14d},
    {"group", &Entity::groupName, Rule::Plain, 0xa04ef531},
    {"interval", &Entity::interval, Rule::Plain, 0x5a93385b},
    {"head", &Entity::modelVariant},
    {"key", &Entity::lockCode},
    {"light_style", &Entity::lightStyle, Rule::Plain, 0x876ae632},
    {"detail", &Entity::detailOption, Rule::Plain, 0xe7e19b94},
    {"leader", &Entity::leaderName, Rule::Plain, 0xfc2e5eb4},
    {"side", &Entity::team, Rule::Plain, 0x6c9805da},
    {"skin", &Entity::skinVariant},
    {"temperament", &Entity::temperament, Rule::Plain, 0x4a40bcc0},
    {"post", &Entity::combatPointLabel, Rule::Plain, 0xd9a61e26},
    {"post_radius", &Entity::postRadius, Rule::Plain, 0xf984be31},
    {"name", &Entity::scriptName},
    {"story_step", &Entity::storyStep, Rule::Plain, 0xdcb68071},
    {"aim", &Entity::aimSpreadShift, Rule::Plain, 0x424a669a},
    {"bullet_damage", &Entity::bulletDamage, Rule::Plain, 0xee74363f},
    {"clothes", &Entity::skinNames, Rule::Plain, 0x97ddad8f},
    {"reaction_delay", &Entity::reactionDelay, Rule::Plain, 0x244b27c8},
    {"health_below", &Entity::healthTriggerLevel, Rule::Plain, 0x777d1563},
    {"health_target", &Entity::healthTriggerLabel},
};

// What only some kinds ask their blocks for.
constexpr std::string_view KeysOfSomeKinds[] = {
    "camera_angles", "camera_place", "drift",    "drift_along_view", "item",  "most",     "pause",    "puff_size",
    "random",        "sky",          "sky_axis", "sky_rotation",     "sound", "strength", "turns_by", "travel_inset",
};

const KeyRow* FindRow(std::string_view key) {
    const KeyRow* row = std::ranges::find(KeyTable, key, &KeyRow::key);
    if (row == std::end(KeyTable)) row = std::ranges::find(KeyTable, StringSwitchHash::Compute(key), &KeyRow::oldHash);
    return row == std::end(KeyTable) ? nullptr : row;
}

template <class Value> void Store(Value& field, std::string_view text, Rule) {
    ReadMapValue(text, field);
}

void Store(float& field, std::string_view text, Rule rule) {
    int32_t whole = 0;
    if (rule != Rule::WholeNumber) return ReadMapValue(text, field);
    ReadMapValue(text, whole);
    field = static_cast<float>(whole);
}

void Store(int32_t& field, std::string_view text, Rule rule) {
    const auto bits = rule == Rule::Unsigned ? ParseUInt32(text) : std::nullopt;
    if (bits) field = static_cast<int32_t>(*bits);
    else if (rule == Rule::Lenient) field = ParseInt32(text).value_or(0);
    else ReadMapValue(text, field);
}

void Store(Vector3& field, std::string_view text, Rule rule) {
    if (rule != Rule::Yaw) return ReadMapValue(text, field);
    field = {};
    ReadMapValue(text, field.y);
}

} // namespace

bool IsMapKey(std::string_view key) {
    return std::ranges::find(KeyTable, key, &KeyRow::key) != std::end(KeyTable) ||
           std::ranges::find(KeysOfSomeKinds, key) != std::end(KeysOfSomeKinds);
}

void Entity::TakeKeys(const MapKeys& keys) {
    spawnKeyMap = std::make_shared<MapKeys>(keys);
    for (const MapKeys::Pair& pair : keys) {
        const KeyRow* row = FindRow(pair.first);
        if (!row) continue;
        const auto store = [&](auto member) {
            if constexpr (requires { this->*member; }) Store(this->*member, pair.second, row->rule);
            else Store(actorState.*member, pair.second, row->rule);
        };
        try {
            std::visit(store, row->field);
        } catch (const BadMapValue& reason) {
            throw BadValueOf(pair, reason);
        }
    }
}

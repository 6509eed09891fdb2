#include "entities/Entity.h"
#include "entities/MapKeys.h"
#include "foundation/Numbers.h"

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
};

constexpr KeyRow KeyTable[] = {
    {"origin", &Entity::position},
    {"angle", &Entity::eulerAngles, Rule::Yaw},
    {"model", &Entity::modelName},
    {"message", &Entity::message},
    {"prompt", &Entity::prompt},
    {"classname", &Entity::kindName},
    {"options", &Entity::spawnOptions, Rule::Unsigned},
    {"target", &Entity::targetLabel},
    {"label", &Entity::label},
    {"removes", &Entity::removeLabel},
    {"team", &Entity::teamLabel},
    {"path_target", &Entity::pathLabel},
    {"death_target", &Entity::deathLabel},
    {"chase_target", &Entity::chaseLabel},
    {"speed", &Entity::moveSpeed},
    {"acceleration", &Entity::moveAcceleration},
    {"deceleration", &Entity::moveDeceleration},
    {"mass", &Entity::mass},
    {"health", &Entity::health, Rule::WholeNumber},
    {"halo_size", &Entity::health, Rule::WholeNumber},
    {"map", &Entity::targetMapName},
    {"damage", &Entity::damage},
    {"halo", &Entity::damage}, // of a lamp: 2 is warm, 3 cold
    {"radius", &Entity::effectRadius},
    {"sound_set", &Entity::soundSet, Rule::Lenient},
    {"count", &Entity::count, Rule::Lenient},
    {"chapter", &Entity::count, Rule::Lenient}, // of the whole level
    {"shop", &Entity::count, Rule::Lenient},    // which of the trader's two
    {"flag", &Entity::count, Rule::Lenient},    // the bit of a story place
    {"volume", &Entity::volume},
    {"attenuation", &Entity::soundDistance},
    {"wait", &Entity::waitTime},
    {"delay", &Entity::delay},
    {"light", &Entity::lightRadius},
    {"style", &Entity::style},
    {"manner", &ActorRecord::flags, Rule::Unsigned},
    {"scale", &ActorRecord::scale},
    {"rotation", &Entity::rotation},
    {"colour", &Entity::colour},
    {"duration", &Entity::duration},
    {"size", &Entity::effectSize},
    {"price", &Entity::carriedAmount},
    {"second_label", &Entity::altLabel},
    {"material", &Entity::materialName},
    {"group", &Entity::groupName},
    {"interval", &Entity::interval},
    {"head", &Entity::modelVariant},
    {"key", &Entity::lockCode},
    {"detail", &Entity::detailOption},
    {"leader", &Entity::leaderName},
    {"side", &Entity::team},
    {"skin", &Entity::skinVariant},
    {"temperament", &Entity::temperament},
    {"post", &Entity::combatPointLabel},
    {"post_radius", &Entity::postRadius},
    {"name", &Entity::scriptName},
    {"story_step", &Entity::storyStep},
    {"aim", &Entity::aimSpreadShift},
    {"bullet_damage", &Entity::bulletDamage},
    {"clothes", &Entity::skinNames},
    {"reaction_delay", &Entity::reactionDelay},
    {"health_below", &Entity::healthTriggerLevel},
    {"health_target", &Entity::healthTriggerLabel},
};

// What only some kinds ask their blocks for.
constexpr std::string_view KeysOfSomeKinds[] = {
    "camera_angles", "camera_place", "drift", "drift_along_view", "item",         "most",  "pause",
    "puff_size",     "random",       "sky",   "sky_axis",         "sky_rotation", "sound", "strength",
    "turns_by",      "travel_inset", "view",
};

const KeyRow* FindRow(std::string_view key) {
    const KeyRow* row = std::ranges::find(KeyTable, key, &KeyRow::key);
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
    return FindRow(key) || std::ranges::find(KeysOfSomeKinds, key) != std::end(KeysOfSomeKinds);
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

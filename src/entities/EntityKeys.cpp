#include "entities/Character.h"
#include "entities/MapKeys.h"
#include "foundation/Numbers.h"

#include <algorithm>
#include <variant>

// What the keys of a map block fill, whatever the kind, and what they fill in characters. What only some kinds know
// their constructors ask for.

namespace {

template <class Record>
using FieldOf = std::variant<std::string Record::*, float Record::*, int32_t Record::*, Vector3 Record::*>;

enum class Rule : uint8_t {
    Plain,       // as the field's type says
    Unsigned,    // all 32 bits
    Lenient,     // 0 for what is no number
    WholeNumber, // a float, but the text holds an integer
    Yaw,         // one number, the middle of three angles
};

template <class Record> struct KeyRow {
    std::string_view key;
    FieldOf<Record> field;
    Rule rule = Rule::Plain;
};

constexpr KeyRow<Entity> KeyTable[] = {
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
    {"mass", &Entity::mass},
    {"health", &Entity::health, Rule::WholeNumber},
    {"damage", &Entity::damage},
    {"wait", &Entity::waitTime},
    {"radius", &Entity::nearEnough},
    {"delay", &Entity::delay},
    {"style", &Entity::lightStyle},
    {"second_label", &Entity::secondLabel},
    {"key", &Entity::lockCode},
    {"side", &Entity::side},
    {"post_radius", &Entity::postRadius},
    {"name", &Entity::givenName},
};

constexpr KeyRow<Character> KeysOfCharacters[] = {
    {"corpse_thinks", &Character::corpseThinks},
    {"manner", &Character::actorFlags, Rule::Unsigned},
    {"scale", &Character::scale},
    {"group", &Character::groupName},
    {"aim", &Character::aimSpreadShift},
    {"bullet_damage", &Character::bulletDamage},
    {"reaction_delay", &Character::reactionDelay},
    {"money", &Character::money},
    {"temperament", &Character::temperament},
    {"interval", &Character::joinDelay},
};

constexpr KeyRow<Outfit> KeysOfOutfits[] = {
    {"clothes", &Outfit::clothes},
    {"head", &Outfit::head},
    {"wears", &Outfit::worn, Rule::Lenient},
};

constexpr KeyRow<LevelPlan> KeysOfPlans[] = {
    {"leader", &LevelPlan::leaderName},
    {"post", &LevelPlan::postLabel},
    {"runs_to", &LevelPlan::alarmLabel},
    {"combat_target", &LevelPlan::combatLabel},
    {"death_target", &LevelPlan::deathLabel},
    {"health_below", &LevelPlan::healthTriggerLevel},
    {"health_target", &LevelPlan::healthTriggerLabel},
};

// What only some kinds ask their blocks for. The level compiler takes no key that stands in none of these lists.
// clang-format off
constexpr std::string_view KeysOfSomeKinds[] = {
    "acceleration", "attenuation", "camera_angles", "camera_place", "cause", "chapter", "colour", "count",
    "deceleration", "detail", "drift", "drift_along_view", "duration", "enemies_of", "flag", "from", "halo", "halo_size", "item",
    "light", "map", "material", "most", "pause", "puff_size", "random", "rotation", "shop", "size", "skin", "sky",
    "sky_axis", "sky_rotation", "sound", "sound_set", "speed", "story_step", "strength", "travel_inset", "turns_by",
    "until", "view", "volume",
};
// clang-format on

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

template <class Record, size_t Count>
void TakeKeysOf(const KeyRow<Record> (&table)[Count], Record& record, const MapKeys& keys) {
    for (const MapKeys::Pair& pair : keys) {
        const auto row = std::ranges::find(table, pair.first, &KeyRow<Record>::key);
        if (row == std::end(table)) continue;
        try {
            std::visit([&](auto member) { Store(record.*member, pair.second, row->rule); }, row->field);
        } catch (const BadMapValue& reason) {
            throw BadValueOf(pair, reason);
        }
    }
}

} // namespace

bool IsMapKey(std::string_view key) {
    const auto isNamed = [key](const auto& row) { return row.key == key; };
    return std::ranges::any_of(KeyTable, isNamed) || std::ranges::any_of(KeysOfCharacters, isNamed) ||
           std::ranges::any_of(KeysOfOutfits, isNamed) || std::ranges::any_of(KeysOfPlans, isNamed) ||
           std::ranges::find(KeysOfSomeKinds, key) != std::end(KeysOfSomeKinds);
}

Entity::Entity(const MapKeys& keys) : Entity() {
    mapKeys = std::make_shared<MapKeys>(keys);
    TakeKeysOf(KeyTable, *this, keys);
}

Character::Character(const MapKeys& keys) : Entity(keys) {
    TakeKeysOf(KeysOfCharacters, *this, keys);
    TakeKeysOf(KeysOfOutfits, outfit, keys);
    TakeKeysOf(KeysOfPlans, plan, keys);
}

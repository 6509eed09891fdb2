/*
 * Turns the text pairs of a map block into typed fields. Each `KeysOf` lays out rows that tie a
 * key to the address of a field in one given object; `TakeKeys` looks up the row for each pair,
 * and the type of that address selects the `Store` that reads the text. A character passes through
 * the block twice: the `Entity` constructor fills the common fields, then its own constructor
 * fills the rest. `IsMapKey` asks the same tables for their names only.
 */
#include "entities/Character.h"
#include "entities/MapKeys.h"
#include "foundation/Numbers.h"

#include <algorithm>
#include <array>
#include <span>
#include <variant>

// What the keys of a map block fill, whatever the kind, and what they fill in characters. What only some kinds know
// their constructors ask for.

namespace {

using Field = std::variant<std::string*, float*, int32_t*, bool*, Vector3*>;

// Only the `Store` overloads for floats, integers and vectors look at this, and each knows just
// its own rules; one that doesn't fit the field's type has no effect.
enum class Rule : uint8_t {
    Plain,       // as the field's type says
    Unsigned,    // all 32 bits
    Lenient,     // 0 for what is no number
    WholeNumber, // a float, but the text holds an integer
    Yaw,         // one number, the middle of three angles
};

// The field is an address inside the object that `KeysOf` was given, so a table must not outlive
// that object.
struct KeyRow {
    std::string_view key;
    Field field;
    Rule rule = Rule::Plain;
};

auto KeysOf(Entity& entity) {
    return std::to_array<KeyRow>({
        {"origin", &entity.position},
        {"angle", &entity.eulerAngles, Rule::Yaw},
        {"model", &entity.model.name},
        {"message", &entity.message},
        {"prompt", &entity.interaction.prompt},
        {"classname", &entity.kindName},
        {"options", &entity.spawnOptions, Rule::Unsigned},
        {"target", &entity.labels.target},
        {"label", &entity.label},
        {"removes", &entity.labels.removed},
        {"team", &entity.team.label},
        {"path_target", &entity.labels.path},
        {"mass", &entity.mass},
        {"health", &entity.health, Rule::WholeNumber},
        {"damage", &entity.damage},
        {"wait", &entity.waitTime},
        {"radius", &entity.asGoal.nearEnough},
        {"delay", &entity.delay},
        {"style", &entity.lighting.style},
        {"second_label", &entity.labels.second},
        {"key", &entity.interaction.lockCode},
        {"side", &entity.side},
        {"post_radius", &entity.asGoal.postRadius},
        {"name", &entity.givenName},
    });
}

auto KeysOf(Character& character) {
    return std::to_array<KeyRow>({
        {"corpse_thinks", &character.death.corpseThinks},
        {"manner", &character.voice.isSilent},
        {"scale", &character.scale},
        {"group", &character.groupName},
        {"aim", &character.attack.spreadShift},
        {"bullet_damage", &character.attack.bulletDamage},
        {"blow_damage", &character.attack.blowDamage},
        {"reaction_delay", &character.reaction.delay},
        {"money", &character.money},
        {"temperament", &character.temperament},
        {"interval", &character.reaction.joinDelay},
        {"clothes", &character.outfit.clothes},
        {"head", &character.outfit.head},
        {"wears", &character.outfit.worn, Rule::Lenient},
        {"leader", &character.plan.leaderName},
        {"post", &character.plan.postLabel},
        {"runs_to", &character.plan.alarmLabel},
        {"combat_target", &character.plan.combatLabel},
        {"death_target", &character.plan.deathLabel},
        {"health_below", &character.plan.healthTriggerLevel},
        {"health_target", &character.plan.healthTriggerLabel},
    });
}

// What only some kinds ask their blocks for. The level compiler takes no key that stands in none of these lists.
// clang-format off
constexpr std::string_view KeysOfSomeKinds[] = {
    "acceleration", "attenuation", "camera_angles", "camera_place", "cause", "chapter", "colour", "count",
    "deceleration", "detail", "drift", "drift_along_view", "duration", "enemies_of", "flag", "from", "halo", "halo_size",
    "home", "item", "lesson", "light", "map", "material", "most", "pause", "puff_size", "random", "rotation", "shop", "size", "skin", "sky",
    "sky_axis", "sky_rotation", "sound", "sound_set", "speed", "story_step", "strength", "travel_inset", "turns_by",
    "unless", "until", "view", "volume",
};
// clang-format on

template <class Value> void Store(Value& field, std::string_view text, Rule) {
    // Only strings get here, because the overloads below win over the template for the other four
    // types.
    ReadMapValue(text, field);
}

void Store(float& field, std::string_view text, Rule rule) {
    int32_t whole = 0;
    if (rule != Rule::WholeNumber) return ReadMapValue(text, field);
    // Read as an integer first, then converted: "100" becomes 100.0.
    ReadMapValue(text, whole);
    field = static_cast<float>(whole);
}

void Store(int32_t& field, std::string_view text, Rule rule) {
    // Large values keep their bit pattern in the signed field: "4294967295" is stored as -1. Text
    // that `ParseUInt32` doesn't accept goes on to the signed reading in the last branch.
    const auto bits = rule == Rule::Unsigned ? ParseUInt32(text) : std::nullopt;
    if (bits) field = static_cast<int32_t>(*bits);
    else if (rule == Rule::Lenient) field = ParseInt32(text).value_or(0);
    else ReadMapValue(text, field);
}

void Store(bool& field, std::string_view text, Rule) {
    int32_t number = 0;
    // Every number but 0 means true, so "2" counts as well as "1".
    ReadMapValue(text, number);
    field = number != 0;
}

void Store(Vector3& field, std::string_view text, Rule rule) {
    if (rule != Rule::Yaw) return ReadMapValue(text, field);
    // Clears the other two angles, so "90" gives (0, 90, 0) whatever stood there before.
    field = {};
    ReadMapValue(text, field.y);
}

void TakeKeys(std::span<const KeyRow> rows, const MapKeys& keys) {
    for (const MapKeys::Pair& pair : keys) {
        const auto row = std::ranges::find(rows, pair.first, &KeyRow::key);
        // A key without a row is no error here: it may belong to the character table or to a
        // single kind.
        if (row == rows.end()) continue;
        try {
            std::visit([&](auto* field) { Store(*field, pair.second, row->rule); }, row->field);
        } catch (const BadMapValue& reason) {
            // The reader saw only the text; the new exception is made from the whole pair. It ends
            // the loop and leaves the constructor, so no half-filled entity remains.
            throw BadValueOf(pair, reason);
        }
    }
}

} // namespace

bool IsMapKey(std::string_view key) {
    // The tables need an object to point into, though only their keys are compared. One default
    // character, made at the first call, serves them all.
    static Character example;
    const auto isNamed = [key](const KeyRow& row) { return row.key == key; };
    // The cast selects the table of common keys; without it the overload for characters would be
    // asked twice.
    return std::ranges::any_of(KeysOf(static_cast<Entity&>(example)), isNamed) ||
           std::ranges::any_of(KeysOf(example), isNamed) ||
           std::ranges::find(KeysOfSomeKinds, key) != std::end(KeysOfSomeKinds);
}

// The default constructor runs first, so a field whose key is absent keeps its default. The keys
// are copied, so they stay available after the caller's own are gone.
Entity::Entity(const MapKeys& keys) : Entity() {
    mapKeys = std::make_shared<MapKeys>(keys);
    TakeKeys(KeysOf(*this), keys);
}

Character::Character(const MapKeys& keys) : Entity(keys) {
    // Must wait until here: the members of `Character` are initialised only after the `Entity`
    // constructor has returned.
    TakeKeys(KeysOf(*this), keys);
    // Neither a missing key nor an explicit "0" can leave the scale at zero.
    if (scale == 0) scale = 1;
}

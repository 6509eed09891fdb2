/*
 * Turns the text pairs of a map block into typed values of an entity, its actor record or the
 * scratch. ApplySpawnKeys looks up each key with FindRow, and the row's member pointer decides at
 * compile time which owner Owners::Get picks and which Store overload reads the text. A row's Rule
 * changes how that overload reads. Text that can't be read travels up as a BadSpawnValue, which
 * gets the key and the text added on its way out.
 */
#include "entities/SpawnKeys.h"

#include "entities/Entity.h"
#include "entities/PairListMap.h"
#include "foundation/Numbers.h"
#include "foundation/StringSwitchHash.h"

#include <fmt/format.h>

#include <optional>
#include <variant>

// What the keys of a map block fill. Every key means the same for every kind.

namespace {

using Field = std::variant<std::string Entity::*, float Entity::*, int32_t Entity::*, Vector3 Entity::*,
                           int32_t ActorRecord::*, float ActorRecord::*, std::string SpawnKeyScratch::*,
                           float SpawnKeyScratch::*, int32_t SpawnKeyScratch::*, Vector3 SpawnKeyScratch::*>;

// Each Store overload heeds only the rules that concern its type and treats the others as Plain,
// so a rule on a row of the wrong type has no effect.
enum class Rule : uint8_t {
    Plain,       // as the field's type says
    Unsigned,    // all 32 bits
    Lenient,     // 0 for what is no number
    WholeNumber, // a float, but the text holds an integer
    Yaw,         // one number, the middle of three angles
};

// The member pointer names a field without an object, so one constant table serves all entities. A
// field of a new type needs an alternative in Field and a Store overload; one of a new class also
// needs a Get in Owners.
struct SpawnKeyRow {
    std::string_view key;
    Field field;
    Rule rule = Rule::Plain;
};

// Two keys may fill the same field, as "count" and "count_a8ezhen" do; the one that comes later in
// the block then wins. They can still differ in rule: the first turns unreadable text into 0, the
// second rejects the block.
constexpr SpawnKeyRow SpawnKeyTable[] = {
    {"origin", &Entity::position},
    {"angle", &Entity::eulerAngles, Rule::Yaw},
    {"model", &Entity::modelName},
    {"message", &Entity::message},
    {"prompt", &Entity::prompt},
    {"classname", &Entity::kindName},
    {"spawnflags", &Entity::spawnOptions, Rule::Unsigned},
    {"target", &Entity::targetLabel},
    {"targetname", &Entity::label},
    {"killtarget", &Entity::removeLabel},
    {"team", &Entity::teamLabel},
    {"pathtarget", &Entity::pathLabel},
    {"deathtarget", &Entity::deathLabel},
    {"combattarget", &Entity::chaseLabel},
    {"speed", &Entity::moveSpeed},
    {"accel", &Entity::moveAcceleration},
    {"decel", &Entity::moveDeceleration},
    {"mass", &Entity::mass},
    {"health", &Entity::health, Rule::WholeNumber},
    {"map", &Entity::targetMapName},
    {"dmg", &Entity::damage},
    {"radius", &Entity::effectRadius},
    {"sounds", &Entity::soundSet, Rule::Lenient},
    {"count", &Entity::count, Rule::Lenient},
    {"count_a8ezhen", &Entity::count},
    {"volume", &Entity::volume},
    {"attenuation", &Entity::attenuation},
    {"wait", &Entity::waitTime},
    {"delay", &Entity::delay},
    {"random", &SpawnKeyScratch::randomExtra},
    {"light", &Entity::lightRadius},
    {"style", &Entity::style},
    {"flags_fy4ndpd", &ActorRecord::flags, Rule::Unsigned},
    {"scale", &ActorRecord::scale},
    {"rotate", &Entity::rotation},
    {"_color", &Entity::colour},
    {"cameraorigin", &SpawnKeyScratch::cameraPlace},
    {"camera_vector_ah8knqc", &SpawnKeyScratch::cameraDrift},
    {"duration", &Entity::duration},
    {"aux_value_g53jzie", &SpawnKeyScratch::strength, Rule::WholeNumber},
    {"aux_count_fxpsyeh", &SpawnKeyScratch::puffSize},
    {"aux_int_pps8sgv", &Entity::effectSize},
    {"carried_amount_dg4ryx2", &Entity::carriedAmount},
    {"aux_limit_a6bmzm4", &SpawnKeyScratch::most},
    {"target2", &Entity::altLabel},
    {"type", &Entity::materialName},
    {"group_name_t695xb", &Entity::groupName},
    {"interval_czctygf", &Entity::interval},
    {"head", &Entity::modelVariant},
    {"key", &Entity::lockCode},
    {"light_style_apbgpzp", &Entity::lightStyle},
    {"option", &Entity::detailOption},
    {"leader_name_ekaxuqt", &Entity::leaderName},
    {"team_bdz4bwt", &Entity::team},
    {"skin", &Entity::skinVariant},
    {"temperament_b6bgdq", &Entity::temperament},
    {"combat_point_label_p4rdaq", &Entity::combatPointLabel},
    {"post_radius_ddkeect", &Entity::postRadius},
    {"name", &Entity::scriptName},
    {"scriptname", &Entity::storyStep},
    {"aim_spread_shift_xij6fq", &Entity::aimSpreadShift},
    {"bullet_damage_m6247fu", &Entity::bulletDamage},
    {"skin_names_ccijkfi", &Entity::skinNames},
    {"reaction_delay_dqtefan", &Entity::reactionDelay},
    {"health_threshold", &Entity::healthTriggerLevel},
    {"health_target", &Entity::healthTriggerLabel},
    {"sky", &SpawnKeyScratch::levelText},
    {"distance_tpjrcv", &SpawnKeyScratch::distance},
    {"distance", &SpawnKeyScratch::angle},
    {"noise", &SpawnKeyScratch::argumentText},
    {"pausetime", &SpawnKeyScratch::argumentValue},
    {"item", &SpawnKeyScratch::itemClassName},
    {"gravity", &SpawnKeyScratch::gravityText},
    {"level_value_a_cnnyrti", &SpawnKeyScratch::skyRotation},
    {"level_vector_a_i4mkgui", &SpawnKeyScratch::skyAxis},
    {"level_value_b_xtb5te", &SpawnKeyScratch::unusedSkyRotation},
    {"level_vector_b_dzufa6k", &SpawnKeyScratch::unusedSkyAxis},
    {"unused_aj6gnxr", &SpawnKeyScratch::cameraDriftAlongView},
    {"cameraangle", &SpawnKeyScratch::cameraAngles},
};

const SpawnKeyRow* FindRow(std::string_view key) {
    // Computed once, on the first call. Hash i belongs to row i of the table, which is why the
    // index found below leads straight to the row.
    static const auto hashes = [] {
        std::array<uint32_t, std::size(SpawnKeyTable)> result{};
        for (size_t i = 0; i < result.size(); ++i)
            result[i] = StringSwitchHash::Compute(SpawnKeyTable[i].key);
        return result;
    }();
    uint32_t hash = StringSwitchHash::Compute(key);
    for (size_t i = 0; i < hashes.size(); ++i)
        if (hashes[i] == hash) return &SpawnKeyTable[i];
    return nullptr;
}

// Turns a failed parse into an exception. The words are the end of a sentence that ApplySpawnKeys
// begins with the key and its text.
template <class T> T Need(std::optional<T> value) {
    if (!value) throw BadSpawnValue("isn't a number that fits");
    return *value;
}

// Takes three numbers with one space between them. From "16 -32 64" the first round reads 16 and
// leaves "-32 64". With "1 2" the second round finds no space after the 2 and throws. Anything
// after a space behind the third number is ignored.
Vector3 ReadVector(std::string_view text) {
    Vector3 result;
    for (int i = 0; i < 3; ++i) {
        size_t end = text.find(' ');
        result[i] = Need(ParseFloat(text.substr(0, end)));
        if (end == std::string_view::npos && i < 2) throw BadSpawnValue("needs three numbers");
        // Without a further space, end is npos and end + 1 wraps round to 0, so nothing is
        // removed; this can only happen in the last round.
        text.remove_prefix(std::min(text.size(), end + 1));
    }
    return result;
}

void Store(std::string& field, std::string_view text, Rule) {
    field = text;
}

// WholeNumber parses as an integer first and then converts, so a "health" of "100" is stored as
// 100.0f.
void Store(float& field, std::string_view text, Rule rule) {
    field = rule == Rule::WholeNumber ? static_cast<float>(Need(ParseInt32(text))) : Need(ParseFloat(text));
}

void Store(int32_t& field, std::string_view text, Rule rule) {
    // Parsed as unsigned so that a set top bit fits: "2147483648" is too large for an int32_t, but
    // here keeps its bits and becomes the lowest negative number.
    if (rule == Rule::Unsigned) field = static_cast<int32_t>(Need(ParseUInt32(text)));
    else if (rule == Rule::Lenient) field = ParseInt32(text).value_or(0);
    else field = Need(ParseInt32(text));
}

// The single number of Yaw goes into y and the other two angles become 0: "90" gives 0, 90, 0.
void Store(Vector3& field, std::string_view text, Rule rule) {
    field = rule == Rule::Yaw ? Vector3{0, Need(ParseFloat(text)), 0} : ReadVector(text);
}

// Binds the member pointers of the table to the objects being filled. It holds references only, so
// it mustn't outlive the call that makes it.
struct Owners {
    Entity& entity;
    SpawnKeyScratch& scratch;

    template <class T> T& Get(T Entity::*member) const { return entity.*member; }
    template <class T> T& Get(T ActorRecord::*member) const { return entity.actorState.*member; }
    template <class T> T& Get(T SpawnKeyScratch::*member) const { return scratch.*member; }
};

} // namespace

void Entity::ApplySpawnKeys(const PairListMap& keys, SpawnKeyScratch& scratch) {
    // Cleared before any key is read, so that a key missing from this block reads as its default
    // and not as the previous entity's value.
    scratch = {};
    // The entity keeps a copy of the whole block, including the keys that the loop below skips
    // because they have no row.
    spawnKeyMap = std::make_shared<PairListMap>(keys);
    Owners owners{*this, scratch};
    for (const auto& [key, text] : keys) {
        const SpawnKeyRow* row = FindRow(key);
        if (!row) continue;
        try {
            // The visitor is compiled for every alternative of Field, so a type without a matching
            // Get or Store fails to build rather than at run time.
            std::visit([&](auto member) { Store(owners.Get(member), text, row->rule); }, row->field);
        } catch (const BadSpawnValue& error) {
            // Gives, for example, "speed" "fast" isn't a number that fits. The loop ends here, and
            // the fields filled by earlier keys keep their values.
            throw BadSpawnValue(fmt::format("\"{}\" \"{}\" {}", key, text, error.what()));
        }
    }
}

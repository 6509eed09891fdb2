/*
 * Turns records into JSON text and back, for saves, summaries, the profile and the settings. Each
 * record type has a Members function that pairs its keys with its fields; Write and FromJson both
 * walk it with a visitor of their own and go down through nested records and lists until they
 * reach numbers and texts. Writing appends straight to one string, while reading parses a Json
 * tree first and fills a default-built record from it. A value of the wrong sort ends the reading
 * with a SaveError, except in settings, where that value alone is given up.
 */
#include "game/saves/SaveFormat.h"

#include "assets/settings/SettingsRecord.h"
#include "entities/MapKeys.h"
#include "entities/ProfileRecord.h"
#include "foundation/Log.h"
#include "game/saves/SaveGameRoot.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <concepts>
#include <fmt/format.h>
#include <nlohmann/json.hpp>
#include <utility>

// Keys keep their order, and fractions are as short as single precision allows.
using Json = nlohmann::basic_json<nlohmann::ordered_map, std::vector, std::string, bool, int64_t, uint64_t, float>;

// Lets one Members function serve both directions: the record is const when written and not when
// read. Naming the exact type keeps each overload to its own record.
template <class T, class Record>
concept Is = std::same_as<std::remove_const_t<T>, Record>;

// --- The members of each record, in the order of the file. The keys are the file format: they never change.

template <class Visit> void Members(Is<Vector3> auto& v, const Visit& member) {
    member("x", v.x);
    member("y", v.y);
    member("z", v.z);
}

template <class Visit> void Members(Is<ObjectiveMasks> auto& r, const Visit& member) {
    member("ActiveMask", r.activeMask);
    // Keys and fields may differ in name, as here, so look up a value by its line and not by its
    // key.
    member("ShownMask", r.failedMask);
    member("DoneMask", r.completedMask);
}

template <class Visit> void Members(Is<PlayerStateSnapshot> auto& r, const Visit& member) {
    // Health has two keys, this one and "Health" further down. Both are written with the same
    // number. On reading, the later line wins: 50 here and 80 there load as 80, and 50 counts only
    // if "Health" is missing. The order of such lines therefore matters. StoryFlags and
    // PersistentIntF share a field in the same way.
    member("PersistentFloatA", r.health);
    member("PersistentFloatB", r.maxHealth);
    // One field fills several places of the file; on reading, the last of its keys that is found
    // stays.
    member("PersistentIntA", r.reserved);
    member("PersistentIntB", r.selectedItem);
    member("StatTable", r.inventory);
    // Six keys and not a list, so a missing one leaves just its own entry at zero.
    member("PersistentValue1", r.ammunitionLimits[0]);
    member("PersistentValue2", r.ammunitionLimits[1]);
    member("PersistentValue3", r.ammunitionLimits[2]);
    member("PersistentValue4", r.ammunitionLimits[3]);
    member("PersistentValue5", r.ammunitionLimits[4]);
    member("PersistentValue6", r.ammunitionLimits[5]);
    member("CurrentWeaponIndex", r.currentWeaponIndex);
    member("PreviousWeaponIndex", r.previousWeaponIndex);
    member("HolsteredWeaponIndex", r.holsteredWeaponIndex);
    member("PendingWeaponIndex", r.pendingWeaponIndex);
    member("PersistentIntC", r.money);
    member("PersistentIntD", r.reservedChoice);
    member("PersistentIntE", r.reserved);
    member("StoryFlags", r.storyFlags);
    member("SmallTable", r.magazine);
    member("ReservedA", r.reserved);
    member("PersistentIntF", r.storyFlags);
    member("WorldFlags", r.worldFlags);
    member("StateFlags", r.stateFlags);
    member("ContentMask", r.contentMask);
    member("LiquidType", r.liquidKind);
    member("VisualFlags", r.drawFlags);
    member("ReservedB", r.reserved);
    member("PersistentIntG", r.reserved);
    member("ReservedC", r.reserved);
    member("DamageMode", r.damageMode);
    member("MoveKind", r.moveKind);
    member("CollisionKind", r.collisionKind);
    member("Health", r.health);
    member("MaxHealth", r.maxHealth);
    member("ShotNoiseUntil", r.shotNoiseUntil);
    member("DeathState", r.deathState);
    member("Position", r.position);
    member("ClientVectorC", r.lookAngles);
    member("Velocity", r.velocity);
    member("AngularVelocity", r.angularVelocity);
    member("ViewOffset", r.viewOffset);
    member("ClientVectorB", r.kickAngles);
    member("ClientVectorA", r.viewAngles);
    member("ClientFloatB", r.messageTime);
    member("ClientFloatC", r.reservedTime);
    member("ClientFloatD", r.talkTime);
    member("ClientFloatA", r.nextWeaponThink);
    member("ClientIntB", r.reserved);
    member("LiquidLevel", r.liquidLevel);
    member("ClientFlag", r.reserved);
    member("ZoneSlot", r.territorySlot);
    member("ZoneTeam", r.territorySide);
    member("ZoneTime", r.borderCrossedAt);
    member("Objectives", r.objectives);
    member("HookValue", r.answer);
    member("HookTargetSlot", r.askedBySlot);
    member("HookTime", r.answerTime);
    member("ClientIntA", r.strikeCount);
    member("Keepsakes", r.keepsakes);
    member("JournalFlag", r.journalFlag);
    member("AirLeft", r.airLeft);
}

template <class Visit> void Members(Is<EntitySaveRecord> auto& r, const Visit& member) {
    // The values in the four lists have no keys of their own, so only their places tell them
    // apart. Lists that are too short get through here; SaveCheck.cpp compares the counts
    // afterwards.
    member("Id", r.id);
    member("Ints", r.ints);
    member("Floats", r.floats);
    member("Strings", r.strings);
    member("Vectors", r.vectors);
}

template <class Visit> void Members(Is<SaveRecordGroup> auto& r, const Visit& member) {
    member("KindId", r.kindId);
    member("SpawnKeys", r.mapKeys);
    member("Records", r.records);
}

template <class Visit> void Members(Is<RelationCellSnapshot> auto& r, const Visit& member) {
    member("Row", r.row);
    member("Column", r.column);
    member("HasRecord", r.hasRecord);
    // The nested relation is laid flat: its fields stand beside Row and Column, with no key for
    // the relation itself.
    member("TargetSlot", r.relation.otherSlot);
    member("LastKnownPosition", r.relation.position);
    member("Flags", r.relation.flags);
    member("State", r.relation.state);
    member("ContactTime", r.relation.stateTime);
    member("Distance", r.relation.distance);
    member("WarnTime", r.relation.graceUntil);
    member("IgnoreUntil", r.relation.ignoredUntil);
    member("Note", r.relation.talkStep);
    member("LastKnownNode", r.relation.otherNode);
    member("Spare", r.relation.question);
}

template <class Visit> void Members(Is<IndexPair> auto& r, const Visit& member) {
    member("Row", r.row);
    member("Column", r.column);
}

template <class Visit> void Members(Is<HuntSnapshot> auto& r, const Visit& member) {
    member("Side", r.side);
    member("Time", r.time);
}

template <class Visit> void Members(Is<LightStyleSnapshot> auto& r, const Visit& member) {
    member("LetterCount", r.letterCount);
    member("Frame", r.frame);
    member("Value", r.value);
    member("Values", r.values);
}

template <class Visit> void Members(Is<LevelSnapshot> auto& r, const Visit& member) {
    member("Groups", r.groups);
    member("LevelTime", r.record.levelTime);
    member("ValueA", r.record.doorReadyTime);
    member("MotionStamp", r.reservedTime);
    member("ValueB", r.record.talkReadyTime);
    member("ValueC", r.record.fadeEndTime);
    member("ValueD", r.record.fadeDuration);
    member("ValueE", r.record.skyRotation);
    member("ValueF", r.unusedSkyRotation);
    member("StepCount", r.record.stepCount);
    member("CountA", r.reservedCount);
    member("FlagA", r.record.fadesToBlack);
    member("VectorA", r.record.skyAxis);
    member("VectorB", r.unusedSkyAxis);
    member("VectorC", r.record.filmViewPosition);
    member("VectorD", r.record.filmViewAngles);
    member("VectorE", r.record.positionBeforeFilm);
    member("VectorF", r.record.anglesBeforeFilm);
    member("LightStyles", r.lightStyles);
    member("RelationCells", r.relationCells);
    member("RelationRecords", r.relationRecords);
    member("ParticipantCount", r.participantCount);
    member("Hunts", r.hunts);
    member("MapChecksum", r.mapChecksum);
}

template <class Visit> void Members(Is<SaveGameRoot> auto& r, const Visit& member) {
    member("MapName", r.mapName);
    member("ProgressFlags", r.progressFlags);
    member("Skill", r.skill);
    member("Player", r.player);
    member("Levels", r.levels);
    // SaveFiles also writes this as a file of its own. The copy in the save lets ReadSummary
    // answer when that file can't be read.
    member("Summary", r.summary);
}

template <class Visit> void Members(Is<SaveSummary> auto& r, const Visit& member) {
    member("MapName", r.mapName);
    member("Skill", r.skill);
    member("DateText", r.dateText);
    member("Version", r.version);
    member("Kind", r.kind);
    member("Number", r.number);
}

template <class Visit> void Members(Is<ProfileRecord> auto& r, const Visit& member) {
    member("DeathCounts", r.deathCounts);
    member("FinishedHardSkill", r.finishedHardSkill);
}

template <class Visit> void Members(Is<DisplaySettings> auto& r, const Visit& member) {
    member("Gamma", r.gamma);
    member("Brightness", r.brightness);
    member("Contrast", r.contrast);
    member("ShadowDetail", r.shadowDetail);
    member("Shadows", r.shadows);
    member("FlaggedLights", r.itemShadows);
    member("FarClip", r.farClip);
    member("FieldOfView", r.fieldOfView);
    member("HorizontalFov", r.horizontalFieldOfView);
    member("VSync", r.vSync);
    member("RenderStyle", r.visualStyle);
    member("Resolution", r.resolution);
    member("FullScreenMode", r.fullScreenMode);
    member("TextureFilter", r.textureFilter);
    // The unused settings are still read and written back, so a file keeps what it holds there.
    member("AdvancedChoice1", r.unusedChoice1);
    member("AdvancedChoice2", r.cornerShading);
    member("AdvancedChoice3", r.unusedChoice3);
    member("AdvancedChoice4", r.colourFilter);
    member("AdvancedToggle1", r.filmTone);
    member("AdvancedToggle2", r.glow);
    member("AdvancedToggle3", r.unusedToggle3);
    member("AdvancedToggle4", r.paneRefraction);
    member("AdvancedToggle5", r.unusedToggle5);
    member("AdvancedToggle6", r.waterRefraction);
}

template <class Visit> void Members(Is<VolumeSettings> auto& r, const Visit& member) {
    member("VolumeA", r.everything);
    member("VolumeB", r.effects);
    member("VolumeC", r.voices);
    member("VolumeD", r.music);
}

template <class Visit> void Members(Is<ControlSettings> auto& r, const Visit& member) {
    member("MouseLook", r.mouseLook);
    member("MouseSensitivity", r.mouseSensitivity);
    member("StickSpeedX", r.stickSpeedX);
    member("StickSpeedY", r.stickSpeedY);
    member("InvertLook", r.invertLook);
    member("GamepadLayout", r.gamepadLayout);
    member("AimAssist", r.aimAssist);
}

template <class Visit> void Members(Is<GeneralSettings> auto& r, const Visit& member) {
    member("Subtitles", r.subtitles);
    member("SubtitleSize", r.subtitleSize);
    member("SubtitleBackdrop", r.subtitleBackdrop);
    member("ObjectivePopups", r.objectivePopups);
    member("PopupTextSize", r.popupTextSize);
    member("PopupBackdrop", r.popupBackdrop);
    member("AlwaysRun", r.alwaysRun);
    member("RunToggles", r.runToggles);
    member("CrouchTogglesKeyboard", r.crouchTogglesKeyboard);
    member("CrouchTogglesGamepad", r.crouchTogglesGamepad);
    member("GeneralToggle", r.unusedToggle);
    member("Language", r.language);
    member("ExtraHudElement", r.showsFrameRate);
    // These two belong to a nested struct, but the file has them beside the other general
    // settings.
    member("GameplayOption", r.fights.classicRules);
    member("DebrisLevel", r.fights.debrisLevel);
    member("GeneralFactor", r.unusedFactor);
    member("ViewBob", r.viewBob);
    member("UiScale", r.uiScale);
}

template <class Visit> void Members(Is<SettingsRecord> auto& r, const Visit& member) {
    // The groups are read like single settings: if Display isn't an object, it keeps all its
    // defaults, and Volume is still read.
    member("Display", r.display);
    member("Volume", r.volume);
    member("Controls", r.controls);
    member("General", r.general);
}

// --- Writing: straight to text, since a save holds some hundred thousand numbers and the game waits for it.

template <class T> static void Write(std::string& text, const T& value);

static void Write(std::string& text, float value) {
    if (!std::isfinite(value)) value = 0; // JSON has no word for it
    // Room enough that the result needs no check: the shortest form of a float has at most 15
    // characters, as in -1.17549435e-38.
    char digits[32];
    const std::string_view written(digits, std::to_chars(digits, std::end(digits), value).ptr);
    text += written;
    // Marks whole numbers as fractions: 3 is written as 3.0, and -0.0 keeps its sign when parsed.
    // 1e+20 has an e and stays as it is.
    if (written.find_first_of(".e") == written.npos) text += ".0";
}

// Texts of maps can hold anything; nearly all are plain.
static void Write(std::string& text, const std::string& value) {
    const auto isPlain = [](char c) { return c >= ' ' && c <= '~' && c != '"' && c != '\\'; };
    // Printable ASCII without quotes or backslashes can stand between quotes as it is. The rest
    // goes through the library, which escapes it; bytes that aren't valid UTF-8 become U+FFFD,
    // where dump would otherwise throw and stop the whole save.
    if (std::ranges::all_of(value, isPlain)) text.append(1, '"').append(value).append(1, '"');
    else text += Json(value).dump(-1, ' ', false, Json::error_handler_t::replace);
}

template <class T, class WriteEntry> static void WriteList(std::string& text, const T& values, WriteEntry writeEntry) {
    // Both the next separator and the sign that nothing was written yet: 1 and 2 give "[1", ",2"
    // and "]", while an empty list leaves the bracket here and gives "[]".
    char before = '[';
    for (const auto& value : values) {
        text += std::exchange(before, ',');
        writeEntry(value);
    }
    text += before == '[' ? "[]" : "]";
}
template <class T> static void Write(std::string& text, const std::vector<T>& values) {
    WriteList(text, values, [&](const T& value) { Write(text, value); });
}
template <class T, size_t size> static void Write(std::string& text, const std::array<T, size>& values) {
    WriteList(text, values, [&](const T& value) { Write(text, value); });
}

// Two lists, since the order of a map's block matters.
static void Write(std::string& text, const std::shared_ptr<const MapKeys>& value) {
    // Null is written as two empty lists, so it comes back as a pointer to empty MapKeys and not
    // as null.
    static const MapKeys none;
    const MapKeys& pairs = value ? *value : none;
    // Entries at the same place belong together: angle 90 and then light 300 give
    // {"Keys":["angle","light"],"Values":["90","300"]}.
    text += R"({"Keys":)";
    WriteList(text, pairs, [&](const auto& pair) { Write(text, pair.first); });
    text += R"(,"Values":)";
    WriteList(text, pairs, [&](const auto& pair) { Write(text, pair.second); });
    text += '}';
}

template <class T> static void Write(std::string& text, const T& value) {
    // Must come before the integers: bool is integral too, but to_chars doesn't take it.
    if constexpr (std::same_as<T, bool>) {
        text += value ? "true" : "false";
    } else if constexpr (std::integral<T>) {
        char digits[24];
        text.append(digits, std::to_chars(digits, std::end(digits), value).ptr);
    } else if constexpr (std::is_enum_v<T>) {
        // Enums are stored as numbers, so renumbering the enumerators would change what existing
        // files mean.
        Write(text, static_cast<std::underlying_type_t<T>>(value));
    } else {
        // The opening brace comes with the first member, so a record needs at least one; all the
        // Members functions here have that. Keys are written without escaping and must be plain.
        char before = '{';
        Members(value, [&](const char* key, const auto& member) {
            text.append(1, std::exchange(before, ',')).append(1, '"').append(key).append("\":");
            Write(text, member);
        });
        text += '}';
    }
}

// --- Reading

template <class T> static void FromJson(const Json& json, T& value);

static void FromJson(const Json& json, std::string& value) {
    value = json.get<std::string>();
}

static void FromJson(const Json& json, std::shared_ptr<const MapKeys>& value) {
    // at() throws if either list is missing, so a block is read whole or not at all.
    const auto keys = json.at("Keys").get<std::vector<std::string>>();
    const auto values = json.at("Values").get<std::vector<std::string>>();
    if (keys.size() != values.size()) throw SaveError("a spawn key has no value");
    std::vector<MapKeys::Pair> pairs;
    for (size_t i = 0; i < keys.size(); ++i)
        pairs.emplace_back(keys[i], values[i]);
    value = std::make_shared<const MapKeys>(std::move(pairs));
}

template <class T> static void FromJson(const Json& json, std::vector<T>& values) {
    constexpr size_t mostLevels = 100; // of a group
    if (std::same_as<T, LevelSnapshot> && json.size() > mostLevels) throw SaveError("it has too many levels");
    // The file's list replaces what the field held and isn't added to it.
    values.clear();
    for (const Json& entry : json)
        FromJson(entry, values.emplace_back());
}
// Takes what fits.
template <class T, size_t size> static void FromJson(const Json& json, std::array<T, size>& values) {
    // For 10 places, a list of 3 fills the first 3 and leaves the others as they were; of a list
    // of 12, the last 2 are dropped.
    for (size_t i = 0; i < std::min(size, json.size()); ++i)
        FromJson(json[i], values[i]);
}

// Settings may be edited by hand: a value that can't be read keeps its default, and the others count.
template <class T>
concept KeepsDefaults = Is<T, DisplaySettings> || Is<T, VolumeSettings> || Is<T, ControlSettings> ||
    Is<T, GeneralSettings> || Is<T, SettingsRecord>;

template <class T> static void ReadMember(const Json& json, const char* key, T& value) {
    // FromJson can throw after it has changed part of value, so the default is copied first and
    // put back whole.
    const T standard = value;
    try {
        FromJson(json, value);
    } catch (const std::exception& error) {
        LogWarning("{} keeps its default: {}", key, error.what());
        value = standard;
    }
}

template <class T> static void FromJson(const Json& json, T& value) {
    if constexpr (std::integral<T> && !std::same_as<T, bool>) {
        // get() would convert without asking, so the range is checked first: 3000000000 is refused
        // for an int32_t, and so is 2.0, which is no integer. Numbers from 0 up are parsed as
        // unsigned and need their own test, since 2^64 - 1 read as int64_t would turn into -1.
        const bool fits = json.is_number_unsigned() ? std::in_range<T>(json.get<uint64_t>())
                                                    : json.is_number_integer() && std::in_range<T>(json.get<int64_t>());
        if (!fits) throw SaveError(fmt::format("a {} stands where another number belongs", json.type_name()));
        value = json.get<T>();
    } else if constexpr (std::is_arithmetic_v<T>) {
        // A float also takes a whole number, 3 for 3.0; a bool takes only true or false. Anything
        // else throws.
        value = json.get<T>();
    } else if constexpr (std::is_enum_v<T>) {
        std::underlying_type_t<T> number = 0;
        // Goes through the integer branch, so the number must fit the underlying type. Whether an
        // enumerator has it isn't asked here.
        FromJson(json, number);
        value = static_cast<T>(number);
    } else {
        // find() on anything but an object finds nothing, so without this a wrong value would pass
        // as a record full of defaults.
        if (!json.is_object()) throw SaveError("a value stands where a record belongs");
        Members(value, [&](const char* key, auto& member) {
            const auto found = json.find(key);
            // null counts as missing. Keys that no member asks for are ignored.
            if (found == json.end() || found->is_null()) return;
            // T is the record around the member, not the member itself: "Gamma": "high" leaves the
            // default with a warning, while "Health": "high" in a save makes the whole save
            // unreadable.
            if constexpr (KeepsDefaults<T>) ReadMember(*found, key, member);
            else FromJson(*found, member);
        });
    }
}

template <class Record> std::string WriteRecord(const Record& record, JsonLayout layout) {
    std::string text;
    Write(text, record);
    // Write knows only the compact form, so the indented one is parsed and dumped again, which
    // costs a second pass.
    return layout == JsonLayout::Indented ? Json::parse(text).dump(4) : text;
}

template <class Record> Record ReadRecord(std::string_view text) {
    try {
        Record record;
        FromJson(Json::parse(text), record);
        return record;
    } catch (const Json::exception& error) {
        // LoadProfile and SaveFiles::ReadSummary catch only SaveError, so the library's own
        // exceptions must not leave here as they are.
        throw SaveError(error.what());
    }
}

// The template bodies are visible only here, so each record type that others write or read needs
// its line below, or the program won't link. A new type also needs a Members function.
template std::string WriteRecord(const SaveGameRoot&, JsonLayout);
template std::string WriteRecord(const SaveSummary&, JsonLayout);
template std::string WriteRecord(const ProfileRecord&, JsonLayout);
template std::string WriteRecord(const SettingsRecord&, JsonLayout);
template SaveGameRoot ReadRecord(std::string_view);
template SaveSummary ReadRecord(std::string_view);
template ProfileRecord ReadRecord(std::string_view);
template SettingsRecord ReadRecord(std::string_view);

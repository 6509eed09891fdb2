/*
 * Reads a level's source into a map by running its statements in order. Each statement is offered
 * to the reader's own forms, then to the brushes, then to the entities, and what nobody claims has
 * to be an entity. Placement, values and target live in the scene that all of them share: groups,
 * repeats and prefabs change them, run their body and put the old state back. Checks and
 * corrections that need the whole map follow after the last statement.
 */
#include "levelreader/LevelReader.h"

#include "levelreader/GroundFinder.h"
#include "levelreader/LevelBrushes.h"
#include "levelreader/LevelEntities.h"
#include "levelreader/LevelForm.h"
#include "levelreader/LevelHints.h"
#include "levelreader/LevelScene.h"
#include "sourcetext/SourceError.h"
#include "toolkit/Files.h"

#include <map>
#include <span>
#include <stdexcept>
#include <utility>

#include <fmt/format.h>

namespace {

// Runs the statements of a source one after another: what they repeat, set and include itself, all else by those who
// make it.
class LevelReader {
public:
    explicit LevelReader(const std::filesystem::path& file) : file(file) {}

    // The order counts: the story can be checked only when all is read, and the hints copy the
    // origin of the player's start, which must stand on the ground by then. The map is moved out,
    // so this works once per reader.
    MapSource Read() {
        RunFile(file);
        entities.CheckStory(file.string());
        LetDownToGround(scene.map);
        PlaceHints(scene.map);
        return std::move(scene.map);
    }

private:
    static const LevelForm<LevelReader> forms[];

    void RunFile(const std::filesystem::path& path);
    void Run(const std::vector<LevelStatement>& statements);
    void RunForm(const LevelStatement& statement);
    void RunInner(const std::vector<LevelStatement>& statements, const Placement& inner);

    void Include(const LevelStatement&, LevelArguments&);
    void SetValue(const LevelStatement&, LevelArguments&);
    void AddPrefab(const LevelStatement&, LevelArguments&);
    void PlacePrefab(const LevelStatement&, LevelArguments&);
    void Repeat(const LevelStatement&, LevelArguments&);
    void Group(const LevelStatement&, LevelArguments&);
    void AddEntity(const LevelStatement&, LevelArguments&);

    LevelValues TakeValues(const LevelStatement& prefab, LevelArguments& arguments) const;
    std::string ValueOf(const std::string& text) const;

    const std::filesystem::path file;
    // Has to stand before the two readers below, which are built with a reference to it.
    LevelScene scene;
    LevelBrushes brushes{scene};
    // The map's name is the file's without folder and ending: `maps/dock.level` is `dock`.
    LevelEntities entities{scene, file.stem().string()};
    std::map<std::string, LevelStatement> prefabs;
};

const LevelForm<LevelReader> LevelReader::forms[] = {
    {"include", &LevelReader::Include},   {"set", &LevelReader::SetValue},  {"prefab", &LevelReader::AddPrefab},
    {"place", &LevelReader::PlacePrefab}, {"repeat", &LevelReader::Repeat}, {"group", &LevelReader::Group},
};

// Included sources come through here too and share all that the scene and the prefabs hold.
void LevelReader::RunFile(const std::filesystem::path& path) {
    const std::optional<std::string> text = ReadWholeFile(path);
    if (!text) throw SourceError({path.string()}, "the file can't be read");
    Run(ReadLevelText(path.string(), *text));
}

void LevelReader::Run(const std::vector<LevelStatement>& statements) {
    for (const LevelStatement& statement : statements) {
        try {
            RunForm(statement);
        } catch (const std::invalid_argument& error) {
            // Only the innermost statement adds its place. SourceError must not be an
            // invalid_argument, or each statement around would catch it and put its own place
            // instead.
            throw SourceError(statement.place, error.what());
        }
    }
}

void LevelReader::RunForm(const LevelStatement& statement) {
    LevelArguments arguments(statement, scene.values);
    // A reader that doesn't know the first word uses up no arguments, so the next one starts from
    // the same state.
    const bool isRead = ReadForm<LevelReader>(*this, forms, statement, arguments) ||
                        brushes.Read(statement, arguments) || entities.Read(statement, arguments);
    if (!isRead) AddEntity(statement, arguments);
}

void LevelReader::AddEntity(const LevelStatement& statement, LevelArguments& arguments) {
    entities.Add(statement, arguments);
    if (!statement.hasBody) return;
    // An index and no pointer, because a portal in the body adds an entity and may move the list.
    scene.target = scene.map.entities.size() - 1;
    // The brushes inside count from the scene's placement and not from the entity's `at`.
    Run(statement.body);
    if (scene.Target().brushes.empty()) throw std::invalid_argument("the entity has no brushes");
    scene.target = 0;
}

void LevelReader::RunInner(const std::vector<LevelStatement>& statements, const Placement& inner) {
    Placement outer = std::exchange(scene.placement, inner);
    Run(statements);
    scene.placement = outer;
}

void LevelReader::Include(const LevelStatement& statement, LevelArguments& arguments) {
    // Looks beside the file that has the statement, which need not be the level's own. Inside a
    // group, what is included is placed like the rest of its body.
    RunFile(std::filesystem::path(statement.place.file).parent_path() / (arguments.Word() + ".level"));
}

void LevelReader::SetValue(const LevelStatement&, LevelArguments& arguments) {
    std::string name = arguments.Word();
    // Worked out at once and kept as text, so later changes to the names in it don't reach it. Set
    // inside a prefab, it is gone when the prefab ends; a group or repeat lets it live on.
    scene.values[name] = fmt::format("{}", arguments.Number());
}

void LevelReader::AddPrefab(const LevelStatement& statement, LevelArguments& arguments) {
    // Copied, because the statements of an included source are gone once that has run. The default
    // values behind the name are read only when the prefab is placed.
    prefabs[arguments.Word()] = statement;
}

void LevelReader::PlacePrefab(const LevelStatement& statement, LevelArguments& arguments) {
    const std::string name = arguments.Text();
    const auto prefab = prefabs.find(name);
    if (prefab == prefabs.end()) throw std::invalid_argument("no prefab is named " + name);
    const LevelPoint position = arguments.PointOrGround();
    // Has to be read before the values, since TakeValues uses up all words that are left.
    const float turn = arguments.Take("turn") ? arguments.Number() : 0;

    // TakeValues runs before the exchange, so what this place hands over is still worked out with
    // the values outside.
    LevelValues outerValues = std::exchange(scene.values, TakeValues(prefab->second, arguments));
    // With prefabs inside prefabs the outermost `place` stays the site.
    const LevelStatement* outerSite = std::exchange(scene.prefabSite, scene.prefabSite ? scene.prefabSite : &statement);
    RunInner(prefab->second.body, scene.placement.Inner(position, turn));
    scene.prefabSite = outerSite;
    scene.values = std::move(outerValues);
}

// What a prefab knows: first what it says itself, then what this place wants else. Both are `name=value` words; a value
// may be a sum or the name of a material. All other words are options, which the prefab passes on as `<options>`.
LevelValues LevelReader::TakeValues(const LevelStatement& prefab, LevelArguments& arguments) const {
    // Starts from a copy of all values outside, so a prefab sees those of the level as well.
    LevelValues inner = scene.values;
    inner.erase("options"); // those of a prefab around it
    std::string options;
    const auto take = [&](const std::string& word, bool isDefault) {
        const size_t equals = word.find('=');
        const std::string value = word.substr(equals + 1);
        // A default is kept as it is written; only what the place hands over is worked out.
        if (equals == std::string::npos) options += word + ' ';
        else inner[word.substr(0, equals)] = isDefault ? value : ValueOf(value);
    };
    // Skips the word `prefab` and the name.
    for (const std::string& word : std::span(prefab.words).subspan(2))
        take(word, true);
    // Emptied here, so that the loop below gathers only the options of this place.
    if (!options.empty()) inner["options"] = std::exchange(options, {});
    const bool hasOptions = inner.contains("options");
    while (!arguments.IsEmpty())
        take(arguments.Text(), false);
    if (!options.empty() && !hasOptions)
        throw std::invalid_argument(prefab.words[1] + " has no options, such as " + options);
    // These replace the prefab's own options and don't join them: if it says `asleep`, placing it
    // with `awake` leaves `awake` alone, and placing it without any leaves `asleep`.
    if (!options.empty()) inner["options"] = options;
    return inner;
}

// Of a name, a sum, or a plain text.
std::string LevelReader::ValueOf(const std::string& text) const {
    // With `wide` as 64, `wide` gives 64 and `wide+8` gives 72, while `oak`, which is neither a
    // value nor a sum, stays `oak`.
    if (auto known = scene.values.find(text); known != scene.values.end()) return known->second;
    try {
        return fmt::format("{}", Evaluate(text, scene.values));
    } catch (const std::invalid_argument&) {
        return text;
    }
}

void LevelReader::Repeat(const LevelStatement& statement, LevelArguments& arguments) {
    int count = static_cast<int>(arguments.Number());
    Vector3 step = arguments.Take("step") ? arguments.Point() : Vector3{};
    float turn = arguments.Take("turn") ? arguments.Number() : 0;
    // Kept for a repeat around this one, whose `i` must be back when the inner one is done.
    std::string outer = scene.values["i"];
    for (int i = 0; i < count; ++i) {
        scene.values["i"] = fmt::format("{}", i);
        auto times = static_cast<float>(i);
        // Each run counts from the placement outside and not from the run before: with a step of
        // 64 0 0 and a turn of 90, the third stands at 128 0 0 and is turned by 180. The first is
        // neither moved nor turned.
        RunInner(statement.body, scene.placement.Inner({step * times}, turn * times));
    }
    scene.values["i"] = outer;
}

void LevelReader::Group(const LevelStatement& statement, LevelArguments& arguments) {
    const LevelPoint position = arguments.PointOrGround();
    float turn = arguments.Take("turn") ? arguments.Number() : 0;
    RunInner(statement.body, scene.placement.Inner(position, turn));
}

} // namespace

MapSource ReadLevel(const std::filesystem::path& file) {
    return LevelReader(file).Read();
}

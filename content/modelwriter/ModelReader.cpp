#include "modelwriter/ModelReader.h"

#include "foundation/Numbers.h"
#include "mapcompiler/SourceError.h"
#include "modelwriter/WeaponMotion.h"

#include <algorithm>
#include <fstream>
#include <sstream>

namespace {

// One line: words, then numbers, then values with keys.
class Line {
public:
    Line(std::string file, int number, const std::string& text) : file(std::move(file)), number(number) {
        std::istringstream words(text);
        for (std::string word; words >> word && word[0] != '#';) {
            const size_t equals = word.find('=');
            if (equals != std::string::npos) values[word.substr(0, equals)] = word.substr(equals + 1);
            else plain.push_back(word);
        }
    }

    bool IsEmpty() const { return plain.empty(); }
    const std::string& Word(size_t i) const {
        if (i >= plain.size()) Fail("something is missing at the end");
        return plain[i];
    }
    float Number(size_t i) const { return Parse(Word(i)); }
    Vector3 Point(size_t i) const { return {Number(i), Number(i + 1), Number(i + 2)}; }
    float Value(const std::string& key, float standard) const {
        const auto found = values.find(key);
        return found == values.end() ? standard : Parse(found->second);
    }
    [[noreturn]] void Fail(const std::string& what) const { throw SourceError(file, number, what); }

private:
    float Parse(const std::string& text) const {
        const auto value = ParseFloat(text);
        if (!value) Fail(text + " isn't a number");
        return *value;
    }

    std::string file;
    int number;
    std::vector<std::string> plain;
    std::map<std::string, std::string> values;
};

class ModelReader {
public:
    explicit ModelReader(const std::map<std::string, int>& materials) : materials(materials) {}

    void Read(const Line& line) {
        const std::string& command = line.Word(0);
        if (command == "model") return Begin(line);
        if (models.empty()) line.Fail("there is no model yet");
        ModelSource& model = models.back();
        ModelShape& shape = model.shape;
        if (command == "mesh") shape.mesh = static_cast<int>(line.Number(1));
        else if (command == "part") shape.part = static_cast<int>(line.Number(1));
        else if (command == "box") shape.AddBox(Material(line), line.Point(2), line.Point(5), line.Value("top", 1));
        else if (command == "rod") AddRod(line, shape);
        else if (command == "ball") AddBall(line, shape);
        else if (command == "use") Use(line, shape);
        else if (command == "tag") AddTag(line, model);
        else line.Fail("nothing is called " + command);
    }
    std::vector<ModelSource> models;

private:
    void Begin(const Line& line) {
        ModelSource& model = models.emplace_back();
        model.name = "models/" + line.Word(1);
        if (const auto weapon = static_cast<int>(line.Value("weapon", 0))) {
            model.frameCount = WeaponFrameCount(weapon);
            model.pose = [weapon](int part, int frame) { return WeaponPose(weapon, part, frame); };
        }
    }

    int Material(const Line& line) const {
        const auto found = materials.find(line.Word(1));
        if (found == materials.end()) line.Fail("there is no material " + line.Word(1));
        return found->second;
    }

    void AddRod(const Line& line, ModelShape& shape) const {
        const float radius = line.Value("radius", 1);
        const auto sides = static_cast<int>(line.Value("sides", 8));
        shape.AddRod(Material(line), line.Point(2), line.Point(5), radius, line.Value("end", radius), sides);
    }

    void AddBall(const Line& line, ModelShape& shape) const {
        const float radius = line.Value("radius", 1);
        const Vector3 radii{line.Value("long", radius), line.Value("wide", radius), line.Value("high", radius)};
        shape.AddBall(Material(line), line.Point(2), radii, static_cast<int>(line.Value("sides", 10)));
    }

    void Use(const Line& line, ModelShape& shape) const {
        const auto found = std::ranges::find(models, "models/" + line.Word(1), &ModelSource::name);
        if (found == models.end() || &found->shape == &shape) line.Fail("there is no earlier model " + line.Word(1));
        const float scale = line.Value("scale", 1);
        const Matrix4x4 turn = TurnMatrix(line.Value("yaw", 0), line.Value("pitch", 0), line.Value("roll", 0));
        const ModelShape other = found->shape;
        shape.Add(other, Matrix4x4::Translate(line.Point(2)) * turn * Matrix4x4::Scale({scale, scale, scale}));
    }

    static void AddTag(const Line& line, ModelSource& model) {
        const int first = static_cast<int>(line.Value("first", 0));
        const int last = static_cast<int>(line.Value("last", static_cast<float>(model.frameCount - 1)));
        model.tags.push_back({static_cast<int>(line.Number(1)), line.Point(2), model.shape.part, first, last});
    }

    const std::map<std::string, int>& materials;
};

} // namespace

std::vector<ModelSource> ReadModels(const std::filesystem::path& file, const std::map<std::string, int>& materials) {
    std::ifstream in(file);
    if (!in) throw std::runtime_error(file.string() + " can't be read");
    ModelReader reader(materials);
    std::string text;
    for (int number = 1; std::getline(in, text); ++number) {
        const Line line(file.filename().string(), number, text);
        if (!line.IsEmpty()) reader.Read(line);
    }
    return std::move(reader.models);
}

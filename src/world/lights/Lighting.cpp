/*
 * Runs the light styles in steps of a tenth of a second and keeps their present brightness in a
 * table with one value for each style number. A number leads to a built-in style, to one of the
 * level's own or to the off style; a number without a style reads as 0. The styles step first and
 * the table is refreshed after them. AddLamp and SetStyle write into the level's table, so
 * SetStyleTable must have been given one before.
 */
#include "world/lights/Lighting.h"

#include "entities/Entity.h"
#include "foundation/SpaceConversions.h"

#include <cmath>

// Style 0 is full light; the others are for lamps that flicker, pulse or fail.
static constexpr std::string_view DefaultPatterns[] = {
    Lighting::OnPattern,
    "mmmkmmmmlmmmmmjmmm",
    "fghijklmnopqponmlkjihg",
    "mmmmmaaaaa",
    "ma",
    "mmmmmmmmmaaaaaaaaa",
    "kmlnmjlnkmolkn",
    "ikhmjlgnkimh",
    "abcdefghijklmmmmlkjihgfedcb",
    "mmmmammmmmmaammmmmmmamm",
    "zaaaaaaaaaaa",
    "mmamaammmmmmmmmmaamammmmmm",
    "jklmnoponmlk",
    "aaaammaaaamm",
    "gggggghgggggfggg",
    "ssssssssrsssss",
    "mmmaaaaaaaaaaaa",
    "nmnonmlmnmonl",
    "zazaaaaaaaaa",
    "aaaaaaaammmmmmmm",
    "mlkjihgfedcba",
};
static constexpr int32_t OffStyle = 63;

Lighting::Lighting() {
    // The loop uses one index for both arrays, so a pattern too many or too few stops the build.
    static_assert(std::size(DefaultPatterns) == std::tuple_size_v<decltype(defaultStyles)>);
    for (size_t i = 0; i < defaultStyles.size(); ++i)
        defaultStyles[i].SetLetters(DefaultPatterns[i]);
    offStyle.SetLetters(OffPattern);
    RefreshStyleValues();
}

void Lighting::SetStyleTable(LevelLights* table) {
    levelLights = table;
    // Without this the values of the former table would stay until the next step.
    RefreshStyleValues();
}

void Lighting::Animate(float seconds) {
    constexpr float stepSeconds = 0.1f, phaseStep = 0.43f, halfTurn = 3.14f;
    pulseTimer -= seconds;
    if (pulseTimer <= 0) {
        // Adding keeps the remainder: 0.03 left and a frame of 0.05 give -0.02, then 0.08. A long
        // frame makes one step only, and the following calls catch up.
        pulseTimer += stepSeconds;
        pulsePhase += phaseStep;
        // Keeps the phase below half a turn, where the sine isn't negative: 3.01 goes to 3.44 and
        // on to 0.30.
        if (pulsePhase >= halfTurn) pulsePhase -= halfTurn;
        pulseValue = 0.2f + std::sin(pulsePhase) * 0.8f;
    }
    styleTimer -= seconds;
    if (styleTimer > 0) return;
    styleTimer += stepSeconds;
    StepStyles();
    RefreshStyleValues();
}

void Lighting::StepStyles() {
    for (LightStyle& style : defaultStyles)
        style.Step();
    offStyle.Step();
    if (!levelLights) return;
    for (LightStyle& style : levelLights->styles)
        style.Step();
}

void Lighting::RefreshStyleValues() {
    for (int32_t style = 0; style < StyleCount; ++style)
        styleValues[style] = GetStyleValue(style);
}

const LightStyle* Lighting::FindStyle(int32_t style) const {
    if (style == OffStyle) return &offStyle;
    if (style >= 0 && static_cast<size_t>(style) < defaultStyles.size()) return &defaultStyles[style];
    // Style 40 is the level's number 8; 21 to 31 come out negative and find nothing.
    const int32_t own = style - LevelLights::FirstStyle;
    const bool isOwn = levelLights && own >= 0 && static_cast<size_t>(own) < levelLights->styles.size();
    return isOwn ? &levelLights->styles[own] : nullptr;
}

float Lighting::GetStyleValue(int32_t style) const {
    const LightStyle* found = FindStyle(style);
    return found ? found->GetValue() : 0;
}

void Lighting::SetStyle(int32_t style, std::string_view letters) {
    const int32_t own = style - LevelLights::FirstStyle;
    if (own >= 0 && static_cast<size_t>(own) < levelLights->styles.size()) levelLights->styles[own].SetLetters(letters);
}

void Lighting::AddLamp(Vector3 place, float radius, int32_t style, Vector3 colour) {
    // Further lamps are dropped when the level is full.
    if (levelLights->lights.size() >= LevelLights::LightLimit) return;
    auto light = std::make_shared<LevelLamp>();
    light->origin = place;
    // A radius of 200 becomes 300, and its square of 90000 is compared with squared distances.
    light->radius = radius * 1.5f;
    light->radiusSquared = light->radius * light->radius;
    light->style = style;
    light->colour = {colour.x, colour.y, colour.z, 0};
    const Vector3 enginePlace = ToEngineAxes(place);
    light->lightPosition = {enginePlace.x, enginePlace.y, enginePlace.z, 0};
    levelLights->lights.push_back(std::move(light));
}

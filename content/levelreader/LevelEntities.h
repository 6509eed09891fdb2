#pragma once

#include "levelreader/LevelForm.h"
#include "levelreader/LevelScene.h"

#include <set>
#include <string_view>

// Reads the entities of a level, and what it says of itself.
class LevelEntities {
public:
    LevelEntities(LevelScene& scene, std::string_view mapName);

    // False when it is another form.
    bool Read(const LevelStatement& statement, LevelArguments& arguments);
    // One that begins with the name of its kind. Its brushes are yet to be read.
    void Add(const LevelStatement& statement, LevelArguments& arguments);
    // Throws when something is missing that the story needs in this level.
    void CheckStory(const std::string& file) const;

private:
    static const LevelForm<LevelEntities> forms[];

    void SetWorldKeys(const LevelStatement&, LevelArguments&);
    void AddWayStart(const LevelStatement&, LevelArguments&);
    void AddSkyWall(const LevelStatement&, LevelArguments&);

    void TakeKeys(SourceEntity& entity, LevelArguments& arguments);
    void TakePlace(SourceEntity& entity, LevelArguments& arguments) const;
    void TakeStoryWord(SourceEntity& entity, LevelArguments& arguments);
    void TakeKey(SourceEntity& entity, LevelArguments& arguments) const;

    LevelScene& scene;
    std::set<std::string_view> storyWords; // that the story asks for here, and nothing has said yet
};

/*
 * Keeps what the brush statements of a level share, the materials named so far and the portals
 * counted, while the brushes themselves go into the scene. One object has to serve the whole
 * level, included sources as well, or names and numbers would start afresh.
 */
#pragma once

#include "levelreader/LevelForm.h"
#include "levelreader/LevelMaterials.h"
#include "levelreader/LevelScene.h"

// Reads the forms that put up walls and all else that is made of brushes.
class LevelBrushes {
public:
    explicit LevelBrushes(LevelScene& scene) : scene(scene) {}

    // False when it is another form.
    bool Read(const LevelStatement& statement, LevelArguments& arguments);

private:
    static const LevelForm<LevelBrushes> forms[];

    void AddMaterial(const LevelStatement&, LevelArguments&);
    void AddShape(const LevelStatement&, LevelArguments&);
    void AddRoom(const LevelStatement&, LevelArguments&);
    void AddStairs(const LevelStatement&, LevelArguments&);
    void Cut(const LevelStatement&, LevelArguments&);
    void AddPortal(const LevelStatement&, LevelArguments&);

    std::vector<SourcePlane> TakeShape(const LevelStatement& statement, const std::string& shape,
                                       LevelArguments& arguments) const;
    const Material& TakeMaterial(LevelArguments& arguments) const;
    SourceBrush& AddBrush(const LevelStatement& statement, const std::vector<SourcePlane>& planes,
                          const Material& material);

    // Not owned; it has to outlive this object.
    LevelScene& scene;
    LevelMaterials materials;
    // The number of the next portal, from 0 on. It never goes back, so no two portals of a level
    // share one.
    int portalCount = 0;
};

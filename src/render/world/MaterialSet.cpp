/*
 * Picks the shaders that depend on the visual style and gives the table of vertex normals, widened
 * to four components, to the five materials that draw models.
 */
#include "render/world/MaterialSet.h"

#include "assets/VertexNormalTable.h"
#include "render/ShaderProperties.h"

#include <vector>

MaterialSet::MaterialSet(int style)
    : surfaces(WorldShaders::surfaces[style]), composite(WorldShaders::composite[style]) {
    std::vector<Vector4> normals;
    for (const Vector3 normal : VertexNormals())
        normals.push_back({normal.x, normal.y, normal.z, 0});
    for (engine::Material* models :
         {&staticModels, &animatedModels, &translucentStaticModels, &translucentAnimatedModels, &heldWeapon})
        models->SetVectorArray(ShaderProperty::VertexNormals, normals);
}

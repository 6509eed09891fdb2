#include "render/WorldRenderer.h"

#include "foundation/Unbuilt.h"

void WorldRenderer::ResetFaceTallies() {
    Unbuilt("WorldRenderer::ResetFaceTallies");
}
void WorldRenderer::ClearSurfaceTallies() {
    Unbuilt("WorldRenderer::ClearSurfaceTallies");
}
void WorldRenderer::CountLevelSurfaces(MapData&) {
    Unbuilt("WorldRenderer::CountLevelSurfaces");
}
void WorldRenderer::BuildMapBatches(MapData&) {
    Unbuilt("WorldRenderer::BuildMapBatches");
}
void WorldRenderer::BuildLevelMeshes(MapData&) {
    Unbuilt("WorldRenderer::BuildLevelMeshes");
}
void WorldRenderer::RebuildFaceLists() {
    Unbuilt("WorldRenderer::RebuildFaceLists");
}
void WorldRenderer::ClearBatchLists() {
    Unbuilt("WorldRenderer::ClearBatchLists");
}
void WorldRenderer::ResetFrameLists() {
    Unbuilt("WorldRenderer::ResetFrameLists");
}
void WorldRenderer::LoadSkyTextures(std::string_view, std::string_view, bool, Vector3, float) {
    Unbuilt("WorldRenderer::LoadSkyTextures");
}
void WorldRenderer::SetFov(float) {
    Unbuilt("WorldRenderer::SetFov");
}
void WorldRenderer::CollectVisibleLights(Entity&) {
    Unbuilt("WorldRenderer::CollectVisibleLights");
}
void WorldRenderer::UpdateView(Entity&, engine::Camera&, float) {
    Unbuilt("WorldRenderer::UpdateView");
}
void WorldRenderer::Render(Entity&, engine::Camera&, float) {
    Unbuilt("WorldRenderer::Render");
}

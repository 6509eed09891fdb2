/*
 * Turns the names of shader properties into integer ids once, when the program starts, so that
 * drawing code can set values by number without looking up a string each time. The variables are
 * inline, so all sources that include this share one variable for each name. The string is what
 * ties an id to a shader: it has to match the name used there letter for letter, while the C++
 * name is only a handle for callers.
 */
#pragma once

#include "engine/drawing/Shader.h"

// The properties that the game's shaders read.
namespace ShaderProperty {

// A plain pointer that can be called like this needs PropertyToID to be a static member. It has to
// be declared ahead of the ids, whose initialisers call through it.
inline const auto Id = &engine::Shader::PropertyToID;

// The ids come from a call at run time, so they cannot serve as case labels or template arguments.
inline const int ModelMatrix = Id("ModelMatrix");
inline const int ViewProjection = Id("ViewProjection");
inline const int ViewPosition = Id("ViewPosition");
inline const int ViewSlopes = Id("ViewSlopes");
inline const int TargetSize = Id("TargetSize");
inline const int SkyTurn = Id("SkyTurn");
inline const int SkyPanorama = Id("SkyPanorama");
inline const int AirColour = Id("AirColour");
inline const int Sun = Id("Sun");
inline const int SunPath = Id("SunPath");
inline const int LightStyleValues = Id("LightStyleValues");
inline const int Gamma = Id("Gamma");
inline const int BillboardMatrix = Id("BillboardMatrix");
inline const int UprightBillboardMatrix = Id("UprightBillboardMatrix");
inline const int Fall = Id("Fall");

inline const int MainTexture = Id("MainTexture");
inline const int GlowTexture = Id("GlowTexture");
// WorldRenderer sets this once, in its constructor, and only on the surfaces of the rich style.
inline const int GrainTexture = Id("GrainTexture");
inline const int GrainDepth = Id("GrainDepth");
// Set anew for each frame by WorldRenderer, because both the image and the material set that
// receives it can change.
inline const int LightImage = Id("LightImage");
inline const int SkyTexture = Id("SkyTexture");
inline const int WaveTexture = Id("WaveTexture");
inline const int WaveParams = Id("WaveParams");
inline const int RefractionTexture = Id("RefractionTexture");
inline const int DistortionTexture = Id("DistortionTexture");
inline const int TintColour = Id("TintColour");
inline const int MirrorStrength = Id("MirrorStrength");
inline const int SkyShare = Id("SkyShare");

inline const int VertexNormals = Id("VertexNormals");
inline const int FrameVertices = Id("FrameVertices");
inline const int FrameBoxes = Id("FrameBoxes");
inline const int TexCoords = Id("TexCoords");
inline const int FrameBlend = Id("FrameBlend");
// This and the next differ only by their prefix, as do the two idle offsets below. All are plain
// ints, so the compiler does not notice when one is passed for another.
inline const int FromFrameOffset = Id("FromFrameOffset");
inline const int FrameOffset = Id("FrameOffset");
inline const int IdleShare = Id("IdleShare");
inline const int IdleBlend = Id("IdleBlend");
inline const int FromIdleOffset = Id("FromIdleOffset");
inline const int IdleOffset = Id("IdleOffset");
inline const int AimSlope = Id("AimSlope");
inline const int Jolt = Id("Jolt");
inline const int OwnBrightness = Id("OwnBrightness");
inline const int FloorLight = Id("FloorLight");
inline const int LightCount = Id("LightCount");
inline const int LightRadii = Id("LightRadii");
inline const int LightStyles = Id("LightStyles");
inline const int LightColours = Id("LightColours");
inline const int LightPositions = Id("LightPositions");

inline const int GroundMatrix = Id("GroundMatrix");
// Not the same property as LightColours above, nor is LightPosition the same as LightPositions; a
// single letter separates the ids.
inline const int LightColour = Id("LightColour");
inline const int LightPosition = Id("LightPosition");
inline const int LightRange = Id("LightRange");
inline const int LightDirection = Id("LightDirection");
inline const int LightViewProjection = Id("LightViewProjection");
inline const int LightFocus = Id("LightFocus");
inline const int ShadowTexture = Id("ShadowTexture");

inline const int LightTexture = Id("LightTexture");
inline const int NormalTexture = Id("NormalTexture");
inline const int DistanceTexture = Id("DistanceTexture");
inline const int OcclusionTexture = Id("OcclusionTexture");
inline const int SourceTexture = Id("SourceTexture");
// An id stands for the name alone and not for one shader, so short names like this can serve
// several shaders, each with the value its own material holds.
inline const int Direction = Id("Direction");
inline const int Offsets = Id("Offsets");
inline const int Weights = Id("Weights");
inline const int TapCount = Id("TapCount");
inline const int ContrastAndBrightness = Id("ContrastAndBrightness");
inline const int ScreenBlend = Id("ScreenBlend");
inline const int HurtBlend = Id("HurtBlend");
inline const int ColourFilter = Id("ColourFilter");

} // namespace ShaderProperty

#pragma once

#include "engine/ui/Rect.h"
#include "engine/ui/TextLayout.h"

#include <memory>
#include <span>
#include <string_view>
#include <vector>

namespace engine {

class Material;
class Mesh;
class Texture;
class Texture2D;
struct Sprite;

// Draws the UI over the finished frame: what comes later covers what came before. The canvas is measured in units that
// have the same size on every screen.
class Painter {
public:
    Painter();
    ~Painter();

    // A frame of so many pixels, with `scale` pixels in a unit.
    void Begin(Vector2 pixels, float scale);
    // Hands everything to the device.
    void End();

    Rect Canvas() const { return {0, 0, pixels.x / scale, pixels.y / scale}; }

    void Fill(Rect place, Colour colour) { Fill(place, colour, colour); }
    // From one colour on the left to another on the right.
    void Fill(Rect place, Colour left, Colour right);
    void FillDown(Rect place, Colour top, Colour bottom);
    void Outline(Rect place, float thickness, Colour colour);
    // A shape without dents, with smooth edges.
    void FillPolygon(std::span<const Vector2> corners, Colour colour);
    void FillRounded(Rect place, float radius, Colour colour);
    void Line(Vector2 from, Vector2 to, float thickness, Colour colour);

    void Draw(const Sprite& sprite, Rect place, Colour colour = Colour::White);
    // All of a picture.
    static Sprite Whole(std::shared_ptr<Texture2D> picture);
    // The largest place inside another one that has the picture's proportions.
    static Rect Fit(const Sprite& sprite, Rect place);

    // Stands in the middle of the place's height; only the place's width counts for the alignment.
    void Draw(std::string_view text, Rect place, const TextStyle& style);
    Vector2 Measure(std::string_view text, const TextStyle& style);

private:
    struct State {
        float alpha = 1;
        Rect clip{}; // in pixels
        float zoom = 1;
        Vector2 offset{};
    };

public:
    // Changes everything that is drawn as long as it lives.
    class Layer {
    public:
        Layer(Painter& painter, float alpha) : Layer(painter, alpha, {}, 1) {}
        Layer(Painter& painter, float alpha, Rect clip);
        // Also smaller or larger, seen from a point.
        Layer(Painter& painter, float alpha, Vector2 centre, float zoom);
        ~Layer() { painter.state = before; }
        Layer(const Layer&) = delete;
        Layer& operator=(const Layer&) = delete;

    private:
        Painter& painter;
        const State before;
    };

private:
    struct Vertex {
        Vector2 position, texel; // in pixels of the frame, in parts of the texture
        Colour colour;
        Rect clip;
    };
    struct Batch {
        std::shared_ptr<Texture> texture;
        std::vector<Vertex> vertices;
        std::vector<int32_t> indices;
    };

    Vector2 ToPixels(Vector2 point) const;
    Rect ToPixels(Rect place) const;
    Batch& BatchOf(const std::shared_ptr<Texture>& texture);
    void AddQuad(Batch& batch, Rect place, Rect texels, Colour topLeft, Colour topRight, Colour bottomRight,
                 Colour bottomLeft);
    void AddVertex(Batch& batch, Vector2 position, Vector2 texel, Colour colour);
    void DrawLine(const TextLine& line, Vector2 pen, const TextStyle& style, bool asShadow);
    void DrawCross(Vector2 centre, float size, Vector2 arm, float alpha);
    void DrawSigns(const TextLine& line, Vector2 pen, const TextStyle& style);

    Font font;
    std::unique_ptr<Material> material;
    std::vector<std::unique_ptr<Mesh>> meshes;
    std::vector<Batch> batches;
    Vector2 pixels{1280, 720};
    float scale = 1;
    State state;
};

} // namespace engine

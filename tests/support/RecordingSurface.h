/*
 * Turns drawing into text that tests can compare. RecordingSupplier makes brushes, pens, shaders,
 * paths and images that keep their description in plain fields; RecordingSurface casts them back,
 * joins the descriptions through Line and appends the result to its lines. The casts are
 * unchecked, so a surface must get objects of these recorded types only. Each surface has lines of
 * its own, even one that is made from another. Paths and text are written in the coordinates they
 * came in, while images go through the transform first.
 */
#pragma once

// A supplier and a surface that write down what they are asked for, one line for each call:
//
//   fill #FF0000FF M0,0 L10,0 L10,10 Z
//   text #000000FF "OK" 10,20 left
//
// Every letter of their fonts is half as wide as the font is high.

#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/SurfaceP.h"

#include <cmath>
#include <cwchar>
#include <sstream>
#include <string>
#include <vector>

namespace zylui::drawbot {

inline std::string AsText(ColorRGBA const& color)
{
    // Channels from 0 to 1 need nine characters and the final null. 1 becomes FF; 0.5 gives 127.5,
    // which rounds to 128 and becomes 80.
    char text[16];
    auto const byte = [](float channel) { return static_cast<int>(std::lround(channel * 255)); };
    std::snprintf(text, sizeof text, "#%02X%02X%02X%02X", byte(color.GetRed()),
        byte(color.GetGreen()), byte(color.GetBlue()), byte(color.GetAlpha()));
    return text;
}

// Joins the arguments; points and rects come as their numbers with commas between.
class Line {
public:
    template <class... Parts> static std::string Of(Parts const&... parts)
    {
        // The fold adds the parts from left to right and overload resolution picks the form of
        // each, so one call can mix strings, colors, points and numbers.
        Line line;
        (line.Add(parts), ...);
        return line.mText.str();
    }

private:
    template <class T> void Add(T const& part) { mText << part; }
    // Rounds to thousandths, so that tiny errors of calculation don't change a line. Adding 0.f
    // turns a negative zero into a plain one: -0.0001 is written as 0, not as -0.
    void Add(float number) { mText << std::round(number * 1000) / 1000 + 0.f; }
    void Add(PointT<float> const& point)
    {
        Add(point.x);
        mText << ',';
        Add(point.y);
    }
    // The origin and then the size, not the opposite corner: a rect at 5,6 that is 10 wide and 20
    // high gives 5,6 10x20.
    void Add(RectT<float> const& rect)
    {
        Add(rect.GetOrigin());
        mText << ' ';
        Add(rect.Width());
        mText << 'x';
        Add(rect.Height());
    }
    void Add(ColorRGBA const& color) { mText << AsText(color); }
    // Keeps the lines in ASCII: each character outside of it becomes a question mark. The text
    // must not be null and must end with a null character.
    void Add(wchar_t const* text)
    {
        for (; *text; ++text)
            mText << (*text < 0x80 ? static_cast<char>(*text) : '?');
    }

    std::ostringstream mText;
};

struct RecordedBrush : BrushInterface {
    std::string text;
};

struct RecordedShader : LinearShaderInterface {
    std::string text;
};

// Only color and width reach a line. The other setters drop what they get and their getters answer
// with fixed values, so a test can't read back a dash, join, cap or miter limit.
struct RecordedPen : PenInterface {
    void SetWidth(float value) override { width = value; }
    float GetWidth() const override { return width; }
    void SetMiterLimit(float) override { }
    float GetMiterLimit() const override { return 3; }
    void SetLineJoin(LineJoinType) override { }
    LineJoinType GetLineJoin() const override { return kLineJoinMiter; }
    void SetLineCap(LineCapType) override { }
    LineCapType GetLineCap() const override { return kLineCapButt; }
    void SetDashArray(float const*, int) override { }
    void GetDashArray(int, float*) const override { }
    int GetDashCount() const override { return 0; }

    std::string color;
    float width = 1;
};

// Each call appends a piece with a space in front, so the surface can put the whole text directly
// after a color. The using lines keep the base's other overloads visible, which the overrides
// would hide.
struct RecordedPath : PathInterface {
    using PathInterface::AddRect;
    using PathInterface::BezierTo;
    using PathInterface::LineTo;
    using PathInterface::MoveTo;

    void MoveTo(PointT<float> const& point) override { text += Line::Of(" M", point); }
    void LineTo(PointT<float> const& point) override { text += Line::Of(" L", point); }
    void BezierTo(PointT<float> const& a, PointT<float> const& b, PointT<float> const& end) override
    {
        text += Line::Of(" C", a, ' ', b, ' ', end);
    }
    void AddRect(RectT<float> const& rect) override { text += Line::Of(" R", rect); }
    void AddArc(PointT<float> const& center, float radius, float start, float sweep) override
    {
        // An arc around 5,5 with radius 3, from 0 over 90, gives A5,5 r3 0+90.
        text += Line::Of(" A", center, " r", radius, ' ', start, '+', sweep);
    }
    void ClosePath() override { text += " Z"; }

    std::string text;
};

struct RecordedFont : FontInterface {
    // Ascent and descent add up to the size, so with no leading a line is just as high as the
    // font.
    float GetAscent() const override { return size * 0.8f; }
    float GetDescent() const override { return size * 0.2f; }
    float GetSize() const override { return size; }
    float GetLeading() const override { return 0; }
    float MeasureStringWidth(wchar_t const* text, Long32 count) const override
    {
        // A negative count means the whole text up to its null. Two letters at size 10 are 2 * 5 =
        // 10 wide.
        auto const length = count < 0 ? std::wcslen(text) : count;
        return size / 2 * static_cast<float>(length);
    }
    float MeasureMultiLineStringHeight(
        wchar_t const* text, float width, Long32 count) const override
    {
        // Counts lines by width alone, without regard to words or line breaks. Seven letters at
        // size 10 are 35 wide, so in a width of 20 they need ceil(35 / 20) = 2 lines and are 20
        // high. The width must be above 0.
        return size * std::ceil(MeasureStringWidth(text, count) / width);
    }

    float size = 10;
};

struct RecordedImage : ImageInterface {
    RecordedImage(std::string imageName, int pixelWidth, int pixelHeight)
        : name(std::move(imageName))
        , width(pixelWidth)
        , height(pixelHeight)
    {
    }
    // Callers get the size through AdjustForScaleRatio(), while DrawImageImpl() reads the fields
    // and so works with the unadjusted pixels.
    int GetWidth() const override { return AdjustForScaleRatio(width); }
    int GetHeight() const override { return AdjustForScaleRatio(height); }

    std::string name;
    int width;
    int height;
};

class RecordingSurface : public SurfaceInterface {
public:
    explicit RecordingSurface(
        SupplierInterface const* supplier, RectT<Long32> const& clipBounds = {0, 0, 1000, 1000})
        : SurfaceInterface(supplier)
        , clip(clipBounds)
    {
    }

    std::vector<std::string> lines;
    RectT<Long32> clip; // Clip() only writes a line
    // Back at 0 when each push has had its pop, which a test can check after drawing.
    int depth = 0; // of the state stack

    // SurfaceInterface
    void PushStateStack() override
    {
        mStates.push_back(mState);
        ++depth;
    }
    void PopStateStack() override
    {
        // Needs an earlier push, as back() of an empty vector is undefined. Transform,
        // anti-aliasing and interpolation return to their old values; lines and clip stay as they
        // are.
        mState = mStates.back();
        mStates.pop_back();
        --depth;
    }
    void PaintRect(ColorRGBA const& color, RectT<float> const& rect) override
    {
        Write("paint ", color, ' ', rect);
    }
    void FillPath(BrushInterface const& brush, PathInterface const& path, FillType) override
    {
        // The fill type isn't written here, only by Clip().
        Write("fill ", static_cast<RecordedBrush const&>(brush).text, TextOf(path));
    }
    void StrokePath(PenInterface const& pen, PathInterface const& path) override
    {
        // A black pen of width 1 without anti-aliasing gives stroke #000000FF w1 sharp and then
        // the path.
        Write("stroke ", static_cast<RecordedPen const&>(pen).color, " w", pen.GetWidth(),
            mState.antiAlias == kAntiAliasNone ? " sharp" : "", TextOf(path));
    }
    void ShadePath(ShaderInterface const& shader, PathInterface const& path, FillType) override
    {
        Write("shade ", static_cast<RecordedShader const&>(shader).text, TextOf(path));
    }
    void GetOutputClipRects(std::vector<RectT<Long32>>* out) const override { *out = {clip}; }
    void Clip(PathInterface const& path, FillType type) override
    {
        Write("clip", type == kFillEvenOdd ? " even-odd" : "", TextOf(path));
    }
    RectT<Long32> GetClipBounds() const override { return clip; }
    void Transform(MatrixT<float> const& matrix) override
    {
        // The new matrix is the left factor, the current one the right. Points stand to the left
        // of the matrix, as in DrawImageImpl(), so the new one applies to them first. The copy is
        // needed because the argument is const.
        MatrixT<float> product = matrix;
        mState.transform = product *= mState.transform;
    }
    void GetTransform(MatrixT<float>* out) const override { *out = mState.transform; }
    float MeasureStringWidth(
        FontInterface const& font, wchar_t const* text, Long32 count) const override
    {
        return font.MeasureStringWidth(text, count);
    }
    float MeasureMultiLineStringHeight(
        FontInterface const& font, wchar_t const* text, float width, Long32 count) const override
    {
        return font.MeasureMultiLineStringHeight(text, width, count);
    }
    boost::intrusive_ptr<ImageInterface> GetSurfaceImage() override
    {
        // Has the size of the clip, but holds nothing of what was drawn.
        return new RecordedImage("surface", clip.Width(), clip.Height());
    }
    void SetInterpolationPolicy(InterpolationPolicy policy) override
    {
        mState.interpolation = policy;
    }
    InterpolationPolicy GetInterpolationPolicy() const override { return mState.interpolation; }
    void SetAntiAliasPolicy(AntiAliasPolicy policy) override { mState.antiAlias = policy; }
    AntiAliasPolicy GetAntiAliasPolicy() const override { return mState.antiAlias; }
    void SetTextDisplayPolicy(TextDisplayPolicy) override { }
    TextDisplayPolicy GetTextDisplayPolicy() const override { return kTextAsSystem; }
    void Flush() override { }
    using SurfaceInterface::DrawImage;

    // Writes where the image lands in device pixels.
    void DrawImageImpl(
        ImageInterface const& image, PointT<float> const& point, float opacity) override;

protected:
    void DrawStringImpl(BrushInterface const& brush, FontInterface const&, wchar_t const* text,
        PointT<float> const& point, TextAlignment alignment) override
    {
        // The font isn't written, so another font shows only where its measurements move
        // something.
        Write("text ", static_cast<RecordedBrush const&>(brush).text, " \"", text, "\" ", point,
            NameOf(alignment));
    }
    void DrawMultiLineStringImpl(BrushInterface const& brush, FontInterface const&,
        wchar_t const* text, RectT<float> const& rect, TextAlignment alignment) override
    {
        Write("lines ", static_cast<RecordedBrush const&>(brush).text, " \"", text, "\" ", rect,
            NameOf(alignment));
    }

private:
    struct State {
        MatrixT<float> transform{true};
        AntiAliasPolicy antiAlias = kAntiAliasNormal;
        InterpolationPolicy interpolation = kInterpolationNearest;
    };

    static std::string const& TextOf(PathInterface const& path)
    {
        return static_cast<RecordedPath const&>(path).text;
    }
    static char const* NameOf(TextAlignment alignment)
    {
        // Whatever is neither left nor center comes out as right.
        return alignment == kTextLeft ? " left" : alignment == kTextCenter ? " center" : " right";
    }
    template <class... Parts> void Write(Parts const&... parts)
    {
        lines.push_back(Line::Of(parts...));
    }

    State mState;
    std::vector<State> mStates;
};

inline void RecordingSurface::DrawImageImpl(
    ImageInterface const& image, PointT<float> const& point, float opacity)
{
    auto const& recorded = static_cast<RecordedImage const&>(image);
    MatrixT<float> const& m = mState.transform;
    // Multiplies the point by a matrix with the translation in its third row. With a scale of 2
    // and a move by 10,20, the point 3,4 lands at 3 * 2 + 10 = 16 and 4 * 2 + 20 = 28.
    PointT<float> const corner(point.x * m[0][0] + point.y * m[1][0] + m[2][0],
        point.x * m[0][1] + point.y * m[1][1] + m[2][1]);
    // Only the diagonal entries scale the size: at a scale of 2, 16 pixels become 32. The rect
    // therefore describes moves and scales, not rotations.
    Write("image ", recorded.name, ' ',
        RectT<float>(corner,
            {static_cast<float>(recorded.width) * m[0][0],
                static_cast<float>(recorded.height) * m[1][1]}),
        " opacity ", opacity);
}

class RecordingSupplier : public SupplierInterface {
public:
    // SupplierInterface
    SurfaceInterface* NewWindowSurface(void*, void*, bool) const override
    {
        return new RecordingSurface(this);
    }
    SurfaceInterface* NewReferenceSurface(
        SurfaceInterface* source, bool, RectT<Long32> const* bounds) const override
    {
        // Without bounds the new surface takes the clip of its source. Nothing else carries over:
        // the state starts afresh, and what is drawn here doesn't appear in the source's lines.
        return new RecordingSurface(this, bounds ? *bounds : source->GetClipBounds());
    }
    SurfaceInterface* NewOffscreenSurface(int width, int height, bool) const override
    {
        return new RecordingSurface(this, {0, 0, width, height});
    }
    SurfaceInterface* NewBufferSurface(
        int width, int height, int, int, void*, boost::intrusive_ptr<DataDeleter>) const override
    {
        // The caller's memory is neither read nor written; only the size counts.
        return new RecordingSurface(this, {0, 0, width, height});
    }
    PenInterface* NewPen(ColorRGBA const& color, float width) const override
    {
        auto* const pen = new RecordedPen;
        pen->color = AsText(color);
        pen->width = width;
        return pen;
    }
    BrushInterface* NewSolidBrush(ColorRGBA const& color) const override
    {
        auto* const brush = new RecordedBrush;
        brush->text = AsText(color);
        return brush;
    }
    // Follows GetShadersEnabled(), so code that asks here can be tested with and without shaders.
    bool SupportsLinearShader() const override { return GetShadersEnabled(); }
    using SupplierInterface::NewLinearShader;
    LinearShaderInterface* NewLinearShader(PointT<float> const& start, PointT<float> const& end,
        ColorRGBA const* colors, float const* positions, int count) const override
    {
        auto* const shader = new RecordedShader;
        // The ends come first, then each stop with its position: 0,0 to 0,10 0:#FF0000FF
        // 1:#0000FFFF. The arrays are read at once and need not outlive the call.
        shader->text = Line::Of(start, " to ", end);
        for (int i = 0; i < count; ++i)
            shader->text += Line::Of(' ', positions[i], ':', colors[i]);
        return shader;
    }
    bool SupportsRadialShader() const override { return false; }
    RadialShaderInterface* NewRadialShader(PointT<float> const&, PointT<float> const&,
        ColorRGBA const&, ColorRGBA const&) const override
    {
        // A plain object without text, as SupportsRadialShader() says no. ShadePath() must not get
        // it, since it would read it as a RecordedShader.
        return new RadialShaderInterface;
    }
    bool SupportsFeature() const override { return true; }
    FontInterface* NewFont(wchar_t const*, wchar_t const*, float size) const override
    {
        // The two strings are dropped, so widths depend on the size and the number of letters
        // alone.
        auto* const font = new RecordedFont;
        font->size = size;
        return font;
    }
    ImageInterface* NewImageFromFile(zylcore::filesupport::File const&) const override
    {
        // The file isn't opened: each one counts as 16 by 16 pixels, whatever it holds.
        return new RecordedImage("file", 16, 16);
    }
    ImageInterface* NewImageFromResource(
        utility::ResourceManager const*, UTF16String const&) const override
    {
        return new RecordedImage("resource", 16, 16);
    }
    ImageInterface* NewImageFromData(
        ImageFileType, unsigned char const*, std::size_t) const override
    {
        return new RecordedImage("data", 16, 16);
    }
    ImageInterface* NewBufferImage(
        int width, int height, int, int, void*, boost::intrusive_ptr<DataDeleter>) const override
    {
        return new RecordedImage("buffer", width, height);
    }
    PathInterface* NewPath() const override { return new RecordedPath; }
};

} // namespace zylui::drawbot

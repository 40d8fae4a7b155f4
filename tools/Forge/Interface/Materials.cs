using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Interface;

enum State { Normal, Hovered, Pressed, Disabled, Selected }

/// <summary>The three materials of every screen: slabs can be pressed, wells hold a value, and sheets carry everything else.</summary>
static class Materials
{
    public static readonly SKColor NoteInk = Rgb(0x4E5D84);
    public static readonly SKColor DisabledInk = Rgb(0x666B90);
    public static readonly SKColor DisabledFill = Rgb(0xEDE6EA);
    public static readonly SKColor DisabledLine = Rgb(0xA9A9C4);
    public static readonly SKColor PageLine = Mix(Blue.Dark, Ink, .45f);

    public static Tone Disabled(this Tone tone) =>
        new(Mix(tone.Light, DisabledFill, .8f), Mix(tone.Base, DisabledFill, .78f), Mix(tone.Dark, Rgb(0xC9C2DA), .82f));

    // ---- slab

    /// <summary>Draws anything that can be pressed. Returns the vertical middle of its face, where the label belongs.</summary>
    public static float Slab(this SKCanvas canvas, float x, float y, float width, float height, float corner, Tone tone, State state,
        float lip, float line = 3, bool gloss = true)
    {
        if (state == State.Disabled) tone = tone.Disabled();
        // the lower edge stays at its place, while the slab rises and sinks by the height of its lip
        var (rise, visibleLip) = state switch
        {
            State.Hovered => (2f, lip + 2),
            State.Pressed => (1 - lip, 1f),
            State.Selected or State.Disabled => (2 - lip, 2f),
            _ => (0f, lip),
        };
        float top = y - rise, bottom = y + height;
        DrawSlabShadow(canvas, x, y, top, width, height, corner, state);
        canvas.Fill(Edges(x, top, x + width, bottom, corner), state == State.Disabled ? Mix(tone.Dark, DisabledInk, .45f) : tone.Line);

        float faceHeight = height - lip - line * 2;
        var lipShape = Rect(x + line, top + line, width - line * 2, faceHeight + visibleLip, corner - line);
        canvas.Fill(lipShape, Down(top + line, bottom, tone.Dark, Mix(tone.Dark, Shade, .18f)));
        DrawFace(canvas, new(x + line, top + line, x + width - line, top + line + faceHeight), corner - line, tone, state, gloss);
        return top + line + faceHeight / 2;
    }

    static void DrawSlabShadow(SKCanvas canvas, float x, float y, float top, float width, float height, float corner, State state)
    {
        switch (state)
        {
            case State.Disabled: break;
            case State.Pressed or State.Selected:
                canvas.Fill(Rect(x + 1, top + 2, width - 2, y + height - top - 1, corner), Shade.Alpha(.22f), 1.5f);
                break;
            default:
                bool hovered = state == State.Hovered;
                canvas.Fill(Rect(x + 1, y + 4, width - 2, height, corner), Shade.Alpha(hovered ? .34f : .28f), hovered ? 5 : 3.5f);
                break;
        }
    }

    static void DrawFace(SKCanvas canvas, SKRect bounds, float corner, Tone tone, State state, bool gloss)
    {
        var face = Edges(bounds.Left, bounds.Top, bounds.Right, bounds.Bottom, corner);
        var (light, dark) = FaceColors(tone, state);
        canvas.Fill(face, Down(bounds.Top, bounds.Bottom, light, dark, dark));
        if (state == State.Pressed) canvas.Rim(face, 0, 3.5f, 2.5f, Mix(tone.Dark, Shade, .3f).Alpha(.6f));
        else if (state != State.Disabled)
        {
            canvas.Rim(face, 0, 2.2f, 0, Mix(tone.Light, White, .6f).Alpha(.9f));
            canvas.Rim(face, 0, -2.5f, 2, tone.Dark.Alpha(.45f));
        }

        if (state == State.Selected)
            canvas.Stroke(Edges(bounds.Left + 2.6f, bounds.Top + 2.6f, bounds.Right - 2.6f, bounds.Bottom - 2.6f, corner - 2.6f),
                tone == Foam ? Blue : White.Alpha(.95f), 2.6f);
        else if (gloss && state is not (State.Pressed or State.Disabled))
        {
            float size = Math.Min(bounds.Height * .15f, 9);
            canvas.Gloss(bounds.Left + corner * .5f + size * 1.75f, bounds.Top + bounds.Height * .2f + 1.5f, size, .92f, -8);
        }
    }

    /// <summary>
    /// Returns the colours of the face. Foam is almost white already, so it becomes pale blue where other tones become lighter.
    /// </summary>
    static (SKColor Light, SKColor Dark) FaceColors(Tone tone, State state) => state switch
    {
        State.Hovered when tone == Foam => (Rgb(0xF4FCFF), Rgb(0xBFECFF)),
        State.Hovered => (Mix(Mix(tone.Base, tone.Light, .62f), White, .35f), Mix(tone.Base, tone.Light, .45f)),
        State.Pressed => (Mix(tone.Base, tone.Dark, .16f), Mix(tone.Base, tone.Dark, .03f)),
        State.Selected when tone == Foam => (Rgb(0xE2F7FF), Rgb(0xC4EEFF)),
        _ => (Mix(tone.Base, tone.Light, .62f), tone.Base),
    };

    // ---- well

    /// <summary>Draws anything that holds a value. It looks sunk in, with a shadow at its upper edge.</summary>
    public static void Well(this SKCanvas canvas, float x, float y, float width, float height, float corner, SKColor fill, SKColor line,
        float lineWidth = 2, float depth = 3, float shade = .3f)
    {
        canvas.Fill(Rect(x, y, width, height, corner), line);
        var ground = Rect(x + lineWidth, y + lineWidth, width - lineWidth * 2, height - lineWidth * 2, corner - lineWidth);
        canvas.Fill(ground, fill);
        canvas.Rim(ground, 0, depth, depth * .7f, Shade.Alpha(shade));
    }

    // ---- sheet

    /// <summary>Draws a calm sheet without gloss, which carries the other parts.</summary>
    public static void Sheet(this SKCanvas canvas, float x, float y, float width, float height, float corner, Tone? tone = null,
        float line = 3, float lip = 5, float shadow = 1)
    {
        tone ??= Paper;
        canvas.Fill(Rect(x + 3, y + 10, width - 6, height, corner), Shade.Alpha(.34f * shadow), 10);
        canvas.Fill(Rect(x, y, width, height, corner), tone == Paper ? Blue.Line : tone.Line);
        canvas.Fill(Rect(x + line, y + line, width - line * 2, height - line * 2, corner - line), tone.Dark);
        canvas.Fill(Rect(x + line, y + line, width - line * 2, height - line * 2 - lip, corner - line),
            Down(y, y + height, Mix(tone.Base, tone.Light, .6f), tone.Base));
    }

    /// <summary>Draws the page of paper inside a window's frame of water.</summary>
    public static void Page(this SKCanvas canvas, SKRect page, float corner = 24)
    {
        canvas.Fill(Edges(page.Left - 2.5f, page.Top - 2.5f, page.Right + 2.5f, page.Bottom + 2.5f, corner + 2.5f), PageLine);
        canvas.Fill(Edges(page.Left, page.Top, page.Right, page.Bottom, corner), Down(page.Top, page.Bottom, Rgb(0xFFFDF7), Paper));
    }

    // ---- signs of a state

    public static void Tick(this SKCanvas canvas, float x, float y, float radius)
    {
        canvas.Fill(Circle(x, y, radius + 2.5f), Blue.Line);
        canvas.Fill(Circle(x, y, radius), Down(y - radius, y + radius, Mix(Blue.Dark, Blue, .35f), Blue.Dark));
        var tick = Svg($"M{x - radius * .45f},{y + radius * .02f} L{x - radius * .1f},{y + radius * .38f} "
            + $"L{x + radius * .48f},{y - radius * .34f}");
        canvas.Stroke(tick, White, radius * .3f);
    }
}

using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;
using static Kiv.Forge.Interface.Materials;

namespace Kiv.Forge.Interface;

/// <summary>
/// The basic parts of all screens, drawn in canvas units and without text. Parts that can be stretched are cut into nine slices.
/// </summary>
static class Kit
{
    const string Folder = "ui/kit";

    /// <summary>The space around a control for its shadow.</summary>
    const float Outset = 20;

    static readonly State[] AllStates = Enum.GetValues<State>();

    static readonly (string Name, Tone Tone)[] Tones = [("sun", Sun), ("foam", Foam), ("leaf", Leaf), ("coral", Coral)];

    static readonly (string Name, float Height, float Corner, float Lip, float Line, float GlossEnd)[] Sizes =
        [("play", 120, 38, 11, 3.5f, 76), ("l", 64, 22, 7, 3, 36), ("m", 48, 17, 5, 2.5f, 27), ("s", 36, 13, 4, 2, 21)];

    public static IEnumerable<Sprite> Sprites() => [.. Buttons(), .. Rings(), .. Fields(), .. Switches(), .. Bars(), .. Marks()];

    static string Name(State state) => state.ToString().ToLowerInvariant();

    /// <summary>Describes a picture that can be stretched between its corners. The drawing starts at 0, 0.</summary>
    static Sprite Part(string name, float width, float height, float left, float top, float right, float bottom, Action<SKCanvas> draw,
        float outset = Outset) =>
        new($"{Folder}/{name}", draw)
        {
            Frame = new(-outset, -outset, width + outset, height + outset),
            Border = new(left + outset, top + outset, right + outset, bottom + outset),
            Outset = outset,
        };

    static Sprite Part(string name, float width, float height, float corner, Action<SKCanvas> draw, float outset = Outset) =>
        Part(name, width, height, corner, corner, corner, corner, draw, outset);

    // ---- buttons

    static IEnumerable<Sprite> Buttons()
    {
        foreach (var state in AllStates)
        {
            foreach (var (tone, size) in Tones.SelectMany(tone => Sizes.Select(size => (tone, size))))
            {
                if (size.Name == "play" && tone.Tone != Sun)
                    continue;
                // The middle is short, as in rows. If narrow buttons had to squeeze it, their outlines would have gaps there.
                float width = size.GlossEnd + 2 + size.Corner + 4;
                var name = size.Name == "play" ? $"button_play_{Name(state)}" : $"button_{tone.Name}_{size.Name}_{Name(state)}";
                yield return Part(name, width, size.Height, size.GlossEnd, size.Height / 2 - 1, size.Corner + 4, size.Height / 2 - 1,
                    canvas => canvas.Slab(0, 0, width, size.Height, size.Corner, tone.Tone, state, size.Lip, size.Line));
            }
            foreach (var (name, tone) in Tones)
                yield return new($"{Folder}/round_{name}_{Name(state)}", canvas => canvas.Slab(0, 0, 54, 54, 21.6f, tone, state, 5.4f, 2.5f))
                    { Frame = new(-Outset, -Outset, 54 + Outset, 54 + Outset), Outset = Outset };
            yield return Part($"card_{Name(state)}", 64, 64, 26, canvas => DrawCard(canvas, state));
            yield return Part($"row_{Name(state)}", 64, 46, 22, canvas => DrawRow(canvas, state));
            yield return Part($"tab_{Name(state)}", 64, 46, 24, 20, 24, 8, canvas => DrawTab(canvas, state), 4);
        }
        yield return Part("entry", 108, 92, 30, canvas => canvas.Slab(0, 0, 108, 92, 26, Foam, State.Normal, 6, 3, gloss: false));
        yield return Part("entry_hovered", 108, 92, 30, canvas => canvas.Slab(0, 0, 108, 92, 26, Foam, State.Hovered, 6, 3, gloss: false));
        yield return Part("entry_pressed", 108, 92, 30, canvas => canvas.Slab(0, 0, 108, 92, 26, Foam, State.Pressed, 6, 3, gloss: false));
        foreach (var (state, strength) in new[] { (State.Hovered, .5f), (State.Pressed, .75f) })
            yield return Part($"light_{Name(state)}", 46, 46, 20, canvas => canvas.Fill(Rect(0, 0, 46, 46, 17), Rgb(0x8FD6F7).Alpha(strength)), 0);
    }

    static void DrawCard(SKCanvas canvas, State state)
    {
        if (state == State.Selected)
        {
            canvas.Fill(Rect(-4, -4, 72, 72, 24), Blue.Dark);
            canvas.Fill(Rect(-1.5f, -1.5f, 67, 67, 21), Blue.Light);
            state = State.Normal; // a chosen card keeps its height, so that what lies on it stays in place
        }
        canvas.Slab(0, 0, 64, 64, 20, Foam, state, 5, 2.5f, gloss: false);
    }

    static void DrawRow(SKCanvas canvas, State state)
    {
        const float corner = 17;
        var (fill, line) = state switch
        {
            State.Hovered => (White, Rgb(0x3FA9DF)),
            State.Pressed => (Rgb(0xBFE8F8), Rgb(0xA5CBE3)),
            State.Selected => (Rgb(0xBDEBFF), Blue.Dark),
            State.Disabled => (Rgb(0xF3EDEC), Rgb(0xCFC9D8)),
            _ => (Rgb(0xF1FAFE), Rgb(0xA5CBE3)),
        };
        if (state == State.Hovered)
            canvas.Fill(Rect(2, 4, 60, 46, corner), Shade.Alpha(.22f), 4);
        canvas.Fill(Rect(0, 0, 64, 46, corner), line);
        float width = state == State.Selected ? 3.5f : 2;
        var face = Rect(width, width, 64 - width * 2, 46 - width * 2, corner - width);
        canvas.Fill(face, fill);
        if (state == State.Pressed)
            canvas.Rim(face, 0, 3, 2.5f, Shade.Alpha(.3f));
    }

    /// <summary>
    /// Draws a tab, which stands on the page that it opens. The chosen tab looks like the page's paper and covers the line below it.
    /// </summary>
    static void DrawTab(SKCanvas canvas, State state)
    {
        float top = state switch { State.Selected => 0, State.Hovered => 3, State.Pressed => 8, _ => 6 };
        bool selected = state == State.Selected;
        canvas.Fill(TabShape(0, top, 64, 46, 16), state == State.Disabled ? Rgb(0x9FC3DD) : PageLine);
        var (light, dark) = state switch
        {
            State.Selected => (Rgb(0xFFFEFA), Rgb(0xFFFDF7)),
            State.Disabled => (Rgb(0xCBE3F0), Rgb(0xC3DEEE)),
            State.Hovered => (Rgb(0xD8F6FF), Rgb(0xB5EBFF)),
            State.Pressed => (Rgb(0x7CCBEB), Rgb(0x8AD6F3)),
            _ => (Rgb(0xBDEBFD), Rgb(0x93DAF6)),
        };
        canvas.Fill(TabShape(2.5f, top + 2.5f, 61.5f, selected ? 48.6f : 46, 13.5f), Down(top, 46, light, dark));
    }

    static SKPath TabShape(float left, float top, float right, float bottom, float corner) => Build(path =>
    {
        path.MoveTo(left, bottom);
        path.LineTo(left, top + corner);
        path.CubicTo(left, top + corner * .4f, left + corner * .4f, top, left + corner, top);
        path.LineTo(right - corner, top);
        path.CubicTo(right - corner * .4f, top, right, top + corner * .4f, right, top + corner);
        path.LineTo(right, bottom);
        path.Close();
    });

    // ---- focus

    /// <summary>
    /// Frames that move from control to control with the focus. There is one for each corner radius. The
    /// white line makes them visible on yellow buttons. It is broad on the largest ones, which are always yellow.
    /// </summary>
    static IEnumerable<Sprite> Rings()
    {
        foreach (var (name, corner) in new[] { ("s", 13f), ("field", 15), ("m", 17), ("card", 20), ("l", 22), ("entry", 26), ("play", 38), ("round", 18) })
        {
            float size = corner * 2 + 8;
            yield return Part("focus_" + name, size, size, corner + 2, canvas =>
            {
                var inner = Rect(0, 0, size, size, corner);
                foreach (var (width, color) in new[] { (7f, Ink), (5, Sun), (name == "play" ? 4 : 2, SKColors.White) })
                    canvas.Fill(Rect(-width, -width, size + 2 * width, size + 2 * width, corner + width).Without(inner), color);
            }, 8);
        }
        // In lists with low rows, a broad ring would cover the rows above and below.
        yield return Part("focus_slim", 36, 36, 16, canvas =>
        {
            var inner = Rect(0, 0, 36, 36, 14);
            canvas.Fill(Rect(-4, -4, 44, 44, 18).Without(inner), Ink);
            canvas.Fill(Rect(-2.5f, -2.5f, 41, 41, 16.5f).Without(inner), Sun);
        }, 8);
    }

    // ---- wells

    static IEnumerable<Sprite> Fields()
    {
        foreach (var state in AllStates)
            yield return Part($"field_{Name(state)}", 46, 46, 20, canvas => DrawField(canvas, state), 0);
        yield return Part("well", 34, 34, 16, canvas => canvas.Well(0, 0, 34, 34, 17, Rgb(0xE3F5FD), Rgb(0x9CCDE8), 2, 1.5f, .1f), 0);
        yield return Part("well_dark", 34, 34, 16, canvas => canvas.Well(0, 0, 34, 34, 17, Rgb(0x12426F), Rgb(0x0D2F57), 2, 3, .55f), 0);
        yield return Part("group", 52, 52, 24, canvas =>
        {
            canvas.Fill(Rect(0, 0, 52, 52, 22), Rgb(0xBFE0F0));
            canvas.Fill(Rect(2, 2, 48, 48, 20), Rgb(0xEFF9FE));
        }, 0);
    }

    static void DrawField(SKCanvas canvas, State state)
    {
        var (fill, line) = state switch
        {
            State.Disabled => (Rgb(0xF1EBEA), Rgb(0xB4B1C6)),
            State.Selected => (Rgb(0xF4FBFF), Blue.Dark),
            State.Hovered => (White, Mix(Blue, Blue.Dark, .6f)),
            State.Pressed => (Rgb(0xDDF3FC), Rgb(0x5E86AE)),
            _ => (Rgb(0xF4FBFF), Rgb(0x5E86AE)),
        };
        canvas.Well(0, 0, 46, 46, 15, fill, line, state == State.Selected ? 3.5f : 2.5f, 3, state == State.Disabled ? .06f : .2f);
    }

    // ---- switches, sliders, scroll bars

    static IEnumerable<Sprite> Switches()
    {
        foreach (var state in AllStates)
        {
            foreach (bool on in new[] { false, true })
                yield return new($"{Folder}/toggle_{(on ? "on" : "off")}_{Name(state)}", canvas => DrawToggle(canvas, on, state)) { Frame = new(0, 0, 68, 36) };
            yield return new($"{Folder}/knob_{Name(state)}", canvas => DrawKnob(canvas, 17, state, Foam)) { Frame = new(-22, -22, 22, 24) };
            yield return new($"{Folder}/slider_knob_{Name(state)}", canvas =>
                DrawKnob(canvas, 15, state, state is State.Pressed or State.Selected ? Blue : Foam))
                { Frame = new(-20, -20, 20, 22) };
            yield return Part($"scroll_thumb_{Name(state)}", 16, 52, 7, 20, 7, 10, canvas => DrawThumb(canvas, state), 3);
        }
        foreach (bool disabled in new[] { false, true })
        {
            var end = disabled ? "_disabled" : "";
            yield return Part("slider" + end, 40, 16, 12, 7.5f, 12, 7.5f, canvas => canvas.Well(0, 0, 40, 16, 8, disabled ? DisabledFill : Rgb(0xD6F1FC),
                disabled ? DisabledLine : Mix(Blue.Dark, Ink, .4f), 2, 2.5f, .25f), 0);
            yield return Part("slider_fill" + end, 44, 12, 32, 5.5f, 6, 5.5f, canvas =>
            {
                canvas.Fill(Rect(0, 0, 44, 12, 6), disabled ? Down(0, 12, Rgb(0xD5D0DE), Rgb(0xCFC9DA)) : Down(0, 12, Rgb(0x63D0FA), Rgb(0x1E9BE0)));
                if (!disabled)
                    canvas.Fill(Rect(7, 2, 22, 2.8f, 1.4f), White.Alpha(.7f));
            }, 0);
            yield return Part("scroll" + end, 16, 40, 7.5f, 10, 7.5f, 10, canvas => canvas.Well(0, 0, 16, 40, 8, disabled ? DisabledFill : Rgb(0xDDEFF7),
                disabled ? Rgb(0xB9B7CC) : Rgb(0x7FA6C6), 2, 2, .15f), 0);
        }
    }

    /// <summary>Draws a tick or a cross, so that players needn't distinguish the colours.</summary>
    static void DrawToggle(SKCanvas canvas, bool on, State state)
    {
        bool disabled = state == State.Disabled;
        SKColor fill = on ? Leaf : Rgb(0xD5D9F0), line = on ? Leaf.Line : Mix(Rgb(0x6F78B4), Ink, .4f);
        if (disabled)
            (fill, line) = (Mix(fill, DisabledFill, .7f), DisabledLine);
        if (state == State.Hovered)
            fill = Mix(fill, White, .3f);
        canvas.Well(0, 0, 68, 36, 18, fill, line, 2.5f, 3.5f, disabled ? .1f : .35f);
        string[] sign = on ? ["M13,18.5 L18,23.5 L27,13"] : ["M43,13 L53,23", "M53,13 L43,23"];
        foreach (var stroke in sign)
            canvas.Stroke(Svg(stroke), disabled ? DisabledInk : on ? Mix(Leaf.Line, Ink, .5f) : Rgb(0x56608F), 3.6f);
    }

    static void DrawKnob(SKCanvas canvas, float radius, State state, Tone tone)
    {
        bool disabled = state == State.Disabled, pressed = state == State.Pressed;
        if (disabled)
            tone = tone.Disabled();
        radius += state switch { State.Pressed or State.Selected => 1, State.Hovered => 1.5f, _ => 0 };
        if (!disabled)
            canvas.Fill(Circle(0, 3, radius), Shade.Alpha(.35f), 2.5f);
        canvas.Fill(Circle(0, 0, radius), disabled ? DisabledLine : Blue.Line);
        canvas.Fill(Circle(0, 0, radius - 2.5f), tone.Dark);
        canvas.Fill(Circle(0, pressed ? 0 : -1.4f, radius - 3.8f),
            Down(-radius, radius, Mix(tone.Base, tone.Light, .8f), pressed ? Mix(tone.Base, tone.Dark, .35f) : tone.Base));
    }

    static void DrawThumb(SKCanvas canvas, State state)
    {
        float wider = state is State.Hovered or State.Pressed or State.Selected ? 2 : 0;
        var (light, dark) = state switch
        {
            State.Hovered => (Rgb(0xB5F0FF), Rgb(0x5FCBF6)),
            State.Pressed or State.Selected => (Rgb(0x2A9EDB), Blue.Dark),
            State.Disabled => (Rgb(0xD5D0DE), Rgb(0xCFC9DA)),
            _ => (Rgb(0x7BDBFD), Blue.Base),
        };
        canvas.Fill(Rect(-wider, 0, 16 + wider * 2, 52, 8 + wider), state == State.Disabled ? DisabledLine : Blue.Line);
        canvas.Fill(Rect(2.5f - wider, 2.5f, 11 + wider * 2, 47, 6 + wider), Linear(0, 0, 16, 0, light, dark));
        canvas.Fill(Rect(4.5f, 7, 2.8f, 10, 1.4f), White.Alpha(.85f));
    }

    // ---- bars

    static IEnumerable<Sprite> Bars()
    {
        yield return Part("bar", 40, 26, 12.5f, canvas =>
            canvas.Well(0, 0, 40, 26, 13, Mix(FoamWhite, Blue.Light, .45f), Mix(Blue.Dark, Ink, .35f), 2, 2.5f), 0);
        yield return Part("bar_water", 40, 16, 7.5f, canvas => canvas.Well(0, 0, 40, 16, 8, Mix(Blue.Dark, Ink, .55f), Blue.Line, 2, 2.5f), 0);
        foreach (var (name, tone) in new[] { ("sun", Sun), ("leaf", Leaf), ("coral", Coral), ("blue", Blue), ("grape", Grape) })
            foreach (var (kind, end, height) in new[] { ("bar", "_small", 12f), ("heading", "", 22) })
                yield return Part($"{kind}_{name}{end}", 60, height, height / 2 + 22, height / 2 - .5f, height / 2, height / 2 - .5f, canvas =>
                {
                    canvas.Fill(Rect(0, 0, 60, height, height / 2),
                        Down(0, height, Mix(tone.Base, tone.Light, .7f), tone.Base, Mix(tone.Base, tone.Dark, .35f)));
                    // A heading gets no highlight, since the sign at its beginning would cover half of it.
                    if (kind == "bar")
                        canvas.Fill(Rect(height * .45f, height * .2f, 22, height * .17f, height * .085f), White.Alpha(.75f));
                }, 0);
    }

    // ---- marks

    static IEnumerable<Sprite> Marks()
    {
        yield return new(Folder + "/tick", canvas => canvas.Tick(0, 0, 10));
        yield return Part("badge", 26, 26, 12.5f, canvas =>
        {
            canvas.Fill(Rect(0, 0, 26, 26, 13), Coral.Line);
            canvas.Fill(Rect(2, 2, 22, 22, 11), Down(2, 24, Mix(Coral.Dark, Coral, .1f), Coral.Dark));
        }, 0);
        yield return new(Folder + "/dot", canvas =>
        {
            canvas.Fill(Circle(0, 0, 9), Coral.Line);
            canvas.Fill(Circle(0, 0, 6.5f), Coral);
        });
        foreach (var (name, tone) in new[] { ("sun", Sun), ("salmon", Salmon), ("leaf", Leaf), ("blue", Blue) })
            yield return Part("tag_" + name, 40, 24, 12, 11, 14, 11, canvas =>
            {
                var tag = Svg("M8,0 L30,0 C40,0 40,24 30,24 L3,24 C0,24 0,20 0,17 L0,8 C0,2 2,0 8,0 Z");
                canvas.Fill(tag.Moved(0, 3), Shade.Alpha(.3f), 2);
                canvas.Stroke(tag, tone.Line, 4);
                canvas.Fill(tag, Down(0, 24, Mix(tone.Base, tone.Light, .55f), tone.Base));
            }, 8);
        yield return Part("underline", 24, 5, 4, 2, 4, 2, canvas => canvas.Fill(Rect(0, 0, 24, 5, 2.5f), Linear(0, 0, 24, 0, Sun, Tangerine)), 0);
    }
}

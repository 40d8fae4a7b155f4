/*
 * Paints one moment of a skill that concerns its caster. The name at the end of the sign's path
 * selects an act, and the act chooses figures, bubbles and water by the moment, which runs from 0
 * to 2. Callers check IsKnown before they call Draw. Acts give positions in cells from the centre
 * of the board, and the helpers at the end turn them into canvas units. Put and PutTrapped also
 * serve the scene itself, which paints the other players with them.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.SkillScenes;

/// <summary>The caster as skill scenes draw them.</summary>
sealed record CasterFigures(SKImage Standing, SKImage Running, SKImage Trapped, SKImage Riding, SKImage Cheering);

/// <summary>
/// The scenes of skills that change only their caster. Their table rows don't tell what that looks like, so each of these
/// skills has its own act with three moments.
/// </summary>
sealed class OwnActs(SpriteStage stage, string sign, CasterFigures caster, int moment)
{
    /// <summary>
    /// Both values are repeated elsewhere: Cell in SkillScenes, and Start as the column of
    /// SkillReach.Caster. If they differ, the acts no longer line up with the board.
    /// </summary>
    const float Cell = 64, Start = -2;
    const string Forest = "ingame/map/forest/object";

    static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear, SKMipmapMode.Linear);

    /// <summary>
    /// The dictionary is shared by all instances, so each entry receives the act to run on. Keys
    /// must be lower case, as the sign is when it arrives here.
    /// </summary>
    static readonly Dictionary<string, Action<OwnActs>> Acts = new()
    {
        ["palm_sprint"] = act => act.Run(steps: 2.5f), ["quick_feet"] = act => act.Run(steps: 1.5f), ["ginseng"] = act => act.Run(steps: 2.5f),
        ["drift"] = act => act.PassBubbles(), ["ghost"] = act => act.PassBubbles(),
        ["puff"] = act => act.SwellUp(), ["bomb_form"] = act => act.Fly(),
        ["toad"] = act => act.Ride(), ["ostrich"] = act => act.Ride(), ["octopus"] = act => act.Ride(), ["hippo"] = act => act.Ride(),
        ["umbrella"] = act => act.StayDry(signY: -70, size: 1), ["shell"] = act => act.StayDry(signY: -8, size: .9f),
        ["freezer"] = act => act.StayDry(signY: -20, size: 1),
        ["not_here"] = act => act.Hide($"{Forest}/box"), ["camouflage"] = act => act.Hide($"{Forest}/rock"), ["robe"] = act => act.Hide(null),
        ["dart"] = act => act.Throw(), ["pin"] = act => act.GetOut(), ["scuba"] = act => act.Swim(),
        ["gulp"] = act => act.Swallow(), ["drum_roll"] = act => act.Kick(),
    };

    /// <summary>Whether the skill has an act of its own.</summary>
    public bool IsKnown => Acts.ContainsKey(Name);

    /// <summary>Whether the cells that the skill can reach are coloured. A dart flies only to the first bubble.</summary>
    public bool ShowsReach => Name != "dart";

    /// <summary>Whether the water of this act reaches the rival.</summary>
    public bool TrapsRival => Name == "bomb_form";

    /// <summary>
    /// Without a slash LastIndexOf returns -1, so the text starts at 0 and the whole sign is the
    /// name.
    /// </summary>
    string Name => sign[(sign.LastIndexOf('/') + 1)..];

    /// <summary>
    /// A name without an entry throws here.
    /// </summary>
    public void Draw() => Acts[Name](this);

    void Run(float steps)
    {
        var x = Start + moment * steps;
        if (moment == 0)
        {
            Put(caster.Standing, x);
            return;
        }
        // The farthest trace comes first, so nearer and stronger ones lie over it. The alphas are
        // .14, .26 and .38, and with 2.5 steps the traces trail by 1.875, 1.25 and .625 cells.
        for (var trace = 3; trace > 0; trace--)
            Put(caster.Running, x - trace * steps / 4, alpha: .5f - .12f * trace, hasShadow: false);
        Put(caster.Running, x);
    }

    void PassBubbles()
    {
        // The caster is at -2, 0 and 2, so the middle moment puts them right on the bubble. They
        // are painted after it and stay visible.
        Bubble(0);
        Put(moment == 0 ? caster.Standing : caster.Running, Start + 2 * moment, alpha: moment == 0 ? 1 : .7f);
    }

    void SwellUp()
    {
        if (moment == 2)
            Splash(0, 0, reach: 2);
        else
            Bubble(0);
        // The swollen caster stands at -1.2 and then at -.2, next to the bubble and then in its
        // water.
        Put(moment == 0 ? caster.Standing : caster.Running, moment == 0 ? Start : moment - 2.2f, size: moment == 0 ? 1 : 1.6f);
    }

    /// <summary>
    /// The caster is seen only at first, then becomes the bubble. The splash around (2, 1) wets
    /// columns 0 to 4 of row 1 and so meets a rival at (4, 1). TrapsRival tells the scene to show
    /// that rival trapped.
    /// </summary>
    void Fly()
    {
        if (moment == 0)
            Put(caster.Standing, Start);
        else if (moment == 1)
            Bubble(1, height: 22, size: 1.3f);
        else
            Splash(2, 1, reach: 2);
    }

    void Ride()
    {
        var x = Start + 2 * moment;
        if (moment == 0)
        {
            Put(caster.Standing, x);
            return;
        }
        // The figure is raised by 38 units and the mount is painted over it, so the caster seems
        // to sit on it.
        Put(caster.Riding, x, height: 38);
        stage.Put(sign, x * Cell, 0, 1.1f);
    }

    /// <summary>A bubble bursts beside the caster, and its water does nothing to them.</summary>
    void StayDry(float signY, float size)
    {
        // A reach of 3 wets columns -3 to 3, so the water passes through the caster's cell at -2.
        if (moment == 2)
            Splash(0, 0, reach: 3);
        else
            Bubble(0);
        Put(caster.Standing, Start);
        if (moment > 0)
            stage.Put(sign, Start * Cell, signY, size, alpha: .9f);
    }

    /// <param name="disguise">What the caster looks like. Null for a caster whom nobody sees.</param>
    void Hide(string? disguise)
    {
        if (moment == 0)
            Put(caster.Standing, Start);
        else if (disguise == null)
            Put(caster.Running, Start + 2 * moment, alpha: moment == 1 ? .45f : .15f, hasShadow: false);
        else
            stage.Put(disguise, Start * Cell, 0);
        // In the middle moment the caster shows faintly over the disguise. In the last one only
        // the disguise is left.
        if (moment == 1 && disguise != null)
            Put(caster.Standing, Start, alpha: .4f, hasShadow: false);
    }

    void Throw()
    {
        Put(caster.Standing, Start);
        if (moment < 2)
            Bubble(1);
        else
            Splash(1, 0, reach: 1);
        // The dart hangs between the caster at -2 and the bubble at 1.
        if (moment == 1)
            stage.Put(sign, -.4f * Cell, -10, .8f);
    }

    void GetOut()
    {
        if (moment < 2)
            PutTrapped(caster.Trapped, Start);
        else
            Put(caster.Cheering, Start);
        if (moment == 1)
            stage.Put(sign, Start * Cell + 34, -40, .8f);
    }

    void Swim() => PutTrapped(caster.Trapped, Start + 2 * moment);

    void Swallow()
    {
        // The bubbles shrink to .6 and are gone in the last moment, when the caster cheers.
        if (moment < 2)
        {
            Bubble(Start + 1, size: moment == 0 ? 1 : .6f);
            Bubble(Start, row: 1, size: moment == 0 ? 1 : .6f);
        }
        Put(moment == 2 ? caster.Cheering : caster.Standing, Start);
    }

    void Kick()
    {
        Put(moment == 1 ? caster.Running : caster.Standing, Start);
        // The bubbles roll from -1 to .5 and then to 2.
        Bubble(Start + 1 + 1.5f * moment);
        Bubble(Start + 1 + 1.5f * moment, row: 1);
    }

    public void Put(SKImage figure, float x, float y = 0, float height = 0, float size = 1, float alpha = 1, bool hasShadow = true)
    {
        if (hasShadow)
            stage.Canvas.Fill(Oval(x * Cell, y * Cell + 20, 24 * size, 9 * size), GroundShade.Alpha(.3f * alpha));
        using var paint = new SKPaint { Color = SKColors.White.WithAlpha((byte)(alpha * 255)) };
        // The lower edge of the picture is fixed at the feet, so a larger size grows upwards. At
        // size 1 on row 0 it spans y from -80 to 28. Height lifts only the figure, while the
        // shadow stays on the ground.
        var feet = y * Cell + 28 - height;
        stage.Canvas.DrawImage(figure, SKRect.Create(x * Cell - 48 * size, feet - 108 * size, 96 * size, 108 * size), Smooth, paint);
    }

    public void PutTrapped(SKImage figure, float x, float y = 0)
    {
        // The figure goes between the back and the front of the bubble to appear inside it. The
        // bubble has its own shadow, so the figure's is left out.
        stage.Put("ingame/bubble/trap_shadow", x * Cell, y * Cell);
        stage.Put("ingame/bubble/trap_back", x * Cell, y * Cell);
        Put(figure, x, y, height: 8, size: .85f, hasShadow: false);
        stage.Put("ingame/bubble/trap_front", x * Cell, y * Cell);
    }

    void Bubble(float x, int row = 0, float height = 0, float size = 1)
    {
        // Height and size apply to the ball alone.
        stage.Put("ingame/bubble/shadow", x * Cell, row * Cell);
        stage.Put("ingame/bubble/ball_0", x * Cell, row * Cell - height, size);
    }

    void Splash(int x, int y, int reach)
    {
        // The middle cell belongs to both arms, and the check on step paints it once. Painted
        // twice, the translucent blue would be darker there. A reach of 2 wets 9 cells.
        for (var step = -reach; step <= reach; step++)
        {
            Wet(x + step, y);
            if (step != 0)
                Wet(x, y + step);
        }
        stage.Put("ingame/burst/crown", x * Cell, y * Cell);

        void Wet(int column, int row) =>
            stage.Canvas.Fill(Rect((column - .45f) * Cell, (row - .45f) * Cell, .9f * Cell, .9f * Cell, 12), Blue.Base.Alpha(.75f));
    }
}

using Kiv.Forge.Drawing;
using Kiv.Forge.Match;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Interface;

/// <summary>Pictures that the game loads by a fixed name. Each one fits into a box of about 64 units around 0, 0.</summary>
static class Catalogue
{
    const string Common = "ui/commons/unclassified/image/slice/", Skills = "ui/icons/skills/image/slice/", Mail = "ui/jovscenes/mail/image/slice/",
        Profiles = "ui/commons/profileimages/image/slice/", Match = "ui/jovscenes/ingame/image/slice/";

    static Action<SKCanvas> Sign(Icon icon) => canvas => canvas.DrawIcon(icon, 0, 0, 1);

    static readonly Dictionary<string, Action<SKCanvas>> Pictures = new()
    {
        [Common + "icon_pet_food"] = DrawFish,
        [Common + "icon_skill_hottime"] = Sign(Icon.Clock), [Common + "icon_skill_bubblepass"] = canvas => DrawTicket(canvas, Blue),

        [Common + "common_loading_ani"] = Sign(Icon.Bubble),
        [Mail + "mail_icon_reward"] = Sign(Icon.Gift), [Mail + "mail_icon_system"] = Sign(Icon.Mail), [Mail + "mail_icon_systemreward"] = Sign(Icon.Gift),
        [Mail + "mail_icon_partner"] = Sign(Icon.Friends),
        [Match + "ingame_icon_kick"] = canvas => Centred(canvas, Powers.DrawBoot), [Match + "ingame_icon_throw"] = canvas => Centred(canvas, Powers.DrawGlove),
        [Skills + "icon_mask"] = DrawUnknown, [Skills + "100"] = DrawUnknown,
    };

    static readonly (string Name, string Rule)[] LockedModes =
    [
        ("normal", "splash"), ("aimatch", "coop"), ("onetoone", "bounty"), ("custommatch", "ball"), ("laddermatch", "pearl"), ("mandu", "pearl"),
        ("spout", "splash"), ("arcade", "tag"), ("delivery", "acorn"), ("survival_individual", "survival"), ("survival", "survival"),
    ];

    static readonly (string Name, Tone Tone)[] Grades = [("n", Foam), ("d", Leaf), ("c", Blue), ("b", Pink), ("a", Grape), ("s", Sun)];

    public static IEnumerable<Sprite> Sprites() =>
    [
        .. Pictures.Select(picture => new Sprite(picture.Key, picture.Value)),
        .. LockedModes.Select(mode => new Sprite($"{Common}lock_{mode.Name}", canvas => DrawLocked(canvas, mode.Rule))),
        .. Grades.Select(grade => new Sprite($"{Common}inven_item_bg_{grade.Name}", canvas => DrawGrade(canvas, grade.Tone)) { Frame = new(-52, -52, 52, 52) }),
        .. new[] { ("normal", Blue), ("max", Sun), ("rotation", Leaf) }.Select(tag =>
        new Sprite($"{Common}level_tag_{tag.Item1}", canvas => DrawTag(canvas, tag.Item2))),
        .. new[] { ("default_user_texture", Blue), ("default_user_unknown", Grape), ("profile_image_userregist", Leaf) }
            .Select(user => new Sprite(Profiles + user.Item1, canvas => DrawUser(canvas, user.Item2)) { Frame = new(-64, -64, 64, 64) }),
        // Teams nine to sixteen use the same eight shapes again.
        .. Enumerable.Range(0, 16).Select(team => new Sprite($"{Match}deathmatch_point_icon_team_{team}", canvas => DrawPoint(canvas, (Team)(team % 8)))),
    ];

    static void Centred(SKCanvas canvas, Action<SKCanvas> draw)
    {
        using (canvas.At(-32, -30))
            draw(canvas);
    }

    static void DrawLocked(SKCanvas canvas, string rule)
    {
        using (canvas.Faded(.55f))
            ModeIcons.Draw(canvas, rule);
        canvas.DrawIcon(Icon.Lock, 14, 14, .62f);
    }

    static void DrawFish(SKCanvas canvas)
    {
        canvas.Toy(Svg("M10,0 C18,-12 26,-15 30,-13 C27,-5 27,5 30,13 C26,15 18,12 10,0 Z"), Blue, 2.4f, 2);
        canvas.Toy(Oval(-5, 0, 23, 15), Blue, 2.4f, 4);
        canvas.Fill(Circle(-17, -3, 3), Props.EyeColor);
        canvas.Fill(Circle(-18, -4, 1.1f), White);
        canvas.Stroke(Svg("M-6,-8 Q-1,0 -6,8"), Blue.Dark, 2.6f);
        canvas.Gloss(-8, -9, 3.4f, .8f);
    }

    static void DrawTicket(SKCanvas canvas, Tone tone)
    {
        using var place = canvas.At(0, 0, 1, -14);
        canvas.Toy(Rect(-28, -17, 56, 34, 7).Without(Circle(-28, 0, 6)).Without(Circle(28, 0, 6)), tone, 2.4f, 3);
        canvas.Dashes(Line(12, -13, 12, 13), White.Alpha(.9f), 2.6f, 3, 5, SKStrokeCap.Round);
        canvas.Fill(Star(-8, 0, 9, 5, 5), White);
    }

    public static void DrawUnknown(SKCanvas canvas)
    {
        Props.Bubble(canvas, 0, 0, 26, Grape, 2.4f);
        var question = Svg("M-8,-8 C-8,-18 9,-18 9,-7 C9,0 0,0 0,8");
        canvas.Stroke(question, Grape.Line, 10.5f);
        canvas.Fill(Circle(0, 16.5f, 5.4f), Grape.Line);
        canvas.Stroke(question, White, 5.4f);
        canvas.Fill(Circle(0, 16.5f, 3), White);
    }

    static void DrawGrade(SKCanvas canvas, Tone tone)
    {
        canvas.Fill(Rect(-52, -52, 104, 104, 17), tone.Line);
        var ground = Rect(-49.5f, -49.5f, 99, 99, 14.5f);
        canvas.Fill(ground, Radial(0, -2, 62, [Mix(tone.Light, White, .72f), Mix(tone.Light, White, .12f), Mix(tone.Light, tone.Base, .62f)], [0, .5f, 1]));
        using (canvas.Inside(ground))
            foreach (var (x, y, radius) in new[] { (-38, 30, 8), (-28, 43, 5), (36, -32, 9), (26, -44, 4), (40, 28, 5) })
                canvas.Fill(Circle(x, y, radius), White.Alpha(.45f));
        canvas.Rim(ground, 0, 2.5f, 2, tone.Dark.Alpha(.4f));
    }

    static void DrawTag(SKCanvas canvas, Tone tone) => canvas.Toy(Rect(-26, -11, 52, 22, 11), tone, 2.2f, 2.4f);

    static void DrawUser(SKCanvas canvas, Tone tone)
    {
        canvas.Fill(Rect(-64, -64, 128, 128), Radial(0, -26, 110, Mix(tone.Light, White, .6f), tone.Light, tone.Base));
        canvas.Toy(Svg("M-42,70 C-42,24 42,24 42,70 Z"), tone, 3, 6);
        foreach (int side in new[] { -1, 1 })
            canvas.Toy(Circle(side * 23, -32, 11), tone, 3, 4);
        canvas.Toy(Oval(0, -9, 35, 32), tone, 3, 7);
        foreach (int side in new[] { -1, 1 })
        {
            canvas.Fill(Oval(side * 13, -8, 5, 7.5f), Props.EyeColor);
            canvas.Fill(Circle(side * 13 - 1.6f, -11, 2.2f), White);
        }
        canvas.Stroke(Svg("M-5,4 Q0,9 5,4"), Props.EyeColor, 2.8f);
        canvas.Gloss(-15, -27, 6, .85f);
    }

    static void DrawPoint(SKCanvas canvas, Team team)
    {
        var sign = team.Sign(0, 0, 20);
        canvas.Stroke(sign, White, 10);
        canvas.Plump(sign, team.Color(), 1, 3);
        canvas.Shine(-6, -8, 4, 2);
    }
}

/*
 * Builds the icon sprites for add-ons, skills and items. Every sign property builds a new path
 * around the origin, so signs can be scaled, turned and combined freely before they are moved. The
 * table All gives each add-on type a large sign and perhaps a small note, and Sprites turns each
 * row into a sprite whose callback runs Draw later. Draw takes the ground colour from ToneOf and
 * lets Raise put the sign on it, while skill and wave item icons go through Bare and have no
 * ground.
 */
using Kiv.Forge.Drawing;
using Kiv.Forge.Skills;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.MonsterMode;

/// <summary>
/// The icons of add-ons, skills and items. The ground shows the family, the large sign what becomes
/// better, and the small one when or against whom.
/// </summary>
static class AddOnIcons
{
    static SKPath Pistol => Union(Edges(-15, -7, 9, 4, 5.5f), Tube("M8,-1.5 H15", 5), Tube("M-7,2 L-10,12", 7), Oval(-5, -12, 7.5f, 4.6f));
    static SKPath Quick => Tube("M-12,-11 L-2,0 L-12,11 M2,-11 L12,0 L2,11", 6.5f);
    static SKPath Burst => Star(0, 0, 18, 9, 8, -90, 1);
    static SKPath Flipper => Svg("M-5,14 Q-6,2 -13,-9 Q-12,-15 -6,-12 Q0,-18 6,-12 Q12,-15 13,-9 Q6,2 5,14 Q0,18 -5,14 Z")
        .Without(Tube("M-2.5,2 L-6,-6 M2.5,2 L6,-6", 2.2f)).Turned(30, 0, 0);
    static SKPath Heart => Supplies.Signs.Heart.Scaled(1.15f, 1.15f, 0, 0);
    static SKPath Plus => Tube("M-10,0 H10 M0,-10 V10", 9);
    static SKPath Drop => Supplies.Signs.Drop;
    static SKPath Shield => Supplies.Signs.Shield;
    static SKPath Bolt => Supplies.Signs.Bolt;
    static SKPath Up => Supplies.Signs.Arrow;
    /// <summary>
    /// Up points to the top, so half a turn around the origin makes it point to the bottom. Other
    /// signs turn Up in the same way, so a new shape for the arrow must stay centred and point up.
    /// </summary>
    static SKPath Down => Up.Turned(180, 0, 0);
    static SKPath Straw => Tube("M-2,6 L2,-8 L12,-13", 4).With(Svg("M-12,-2 H10 L7,15 H-9 Z"));
    static SKPath Wind => Tube("M-14,-5 H5 C14,-5 13,-15 6,-13 M-14,4 H8 C17,4 15,15 8,12 M-10,12 H-2", 4.4f);
    static SKPath Clock => Circle(0, 0, 14).Without(Tube("M0,-8 V0 L6,4", 3.4f));
    static SKPath Three => Tube("M-8,-9 C-3,-15 8,-13 7,-6 C6,-1 1,0 -2,0 C2,0 9,1 8,7 C7,14 -5,14 -9,8", 5);
    /// <summary>
    /// The pips are cut out of the square, not painted on it, so the colour below shows through
    /// them. The other signs with holes work the same way, which lets them serve both as a large
    /// sign and as a note.
    /// </summary>
    static SKPath Die => Edges(-13, -13, 13, 13, 5).Without(Union(Circle(-6, -6, 3), Circle(0, 0, 3), Circle(6, 6, 3)));
    static SKPath Cracked => Heart.Without(Tube("M0,-9 L-4,-2 L3,2 L-1,14", 3.4f));
    static SKPath Flag => Tube("M-9,-13 V14", 4).With(Svg("M-9,-14 L14,-6 L-9,3 Z"));
    /// <summary>
    /// The wedge that opens the claw runs up to y -18, past the top of the circle at -15. If it
    /// ended inside the circle, the rim would stay closed.
    /// </summary>
    static SKPath Claw => Circle(0, -2, 13).Without(Polygon(0, -1, -6, -18, 9, -18)).With(Tube("M0,8 V14", 8));
    /// <summary>
    /// The dot is added after the hole is cut. In the other order the hole of radius 9 would remove
    /// the dot of radius 4.5 as well.
    /// </summary>
    static SKPath Ring => Circle(0, 0, 14).Without(Circle(0, 0, 9)).With(Circle(0, 0, 4.5f));
    static SKPath Wing => Svg("M-14,10 C-14,-8 2,-14 16,-13 C14,-7 10,-5 7,-4 L12,-3 C9,3 4,4 1,4 L5,6 C0,11 -8,11 -14,10 Z");
    static SKPath Paw => Supplies.Signs.Paw;
    static SKPath Foe => Svg("M0,-15 C5,-8 14,-4 14,5 C14,16 -14,16 -14,5 C-14,-4 -5,-8 0,-15 Z").Without(Union(Oval(-5, 4, 2.2f, 3.2f),
        Oval(5, 4, 2.2f, 3.2f)));
    static SKPath Skull => Union(Oval(0, -3, 14, 12), Edges(-7, 4, 7, 14, 3)).Without(Union(Circle(-5.5f, -2, 3.8f), Circle(5.5f, -2, 3.8f)));
    static SKPath Flake => Tube("M0,-14 V14 M-12,-7 L12,7 M-12,7 L12,-7", 4.6f).With(Circle(0, 0, 6));
    static SKPath Waves => Tube("M-14,-5 q4.5,-6 9,0 t9,0 t9,0 M-14,7 q4.5,-6 9,0 t9,0 t9,0", 5);
    static SKPath Bricks => Union(Edges(-14, -12, -1.5f, -1, 2), Edges(1.5f, -12, 14, -1, 2), Edges(-14, 2, 14, 13, 2));
    static SKPath Twinkle => Star(0, 1, 17, 8, 5);
    /// <summary>
    /// The arrow is turned to point right and moved away from the bar at its tail.
    /// </summary>
    static SKPath Push => Up.Turned(90, 0, 0).Moved(4, 0).With(Tube("M-15,-10 V10", 4));
    static SKPath Cloud => SignPen.Cloud(0).Scaled(.6f, .7f, 0, 0);
    static SKPath Pin => Tube("M-12,12 L6,-6", 3.4f).With(Circle(7, -7, 7.5f));
    static SKPath Swirl => Tube("M1,1 C-4,1 -4,-5 2,-5 C10,-5 9,8 0,8 C-14,8 -13,-13 1,-13 C9,-13 14,-7 14,0", 4.2f);

    /// <summary>
    /// Builds one path from several small arrows, each given by its centre and its turn in degrees
    /// from pointing up. Scaling and turning come before the move because they work around the
    /// origin. For (8, 0, -90) the arrow points left and sits at x 8; moved first, it would swing
    /// to (0, -8).
    /// </summary>
    static SKPath Arrows(params (float X, float Y, float Turn)[] arrows) =>
        Union(arrows.Select(arrow => Up.Scaled(.55f, .62f, 0, 0).Turned(arrow.Turn, 0, 0).Moved(arrow.X, arrow.Y)));

    /// <summary>
    /// One row for each add-on. The type number becomes part of the sprite's name, so it must be
    /// unique, and its hundreds choose the ground colour. Gaps in the numbers do no harm. Some rows
    /// differ only in the note: the arrows of 105 point at each other and those of 106 point apart.
    /// </summary>
    static (int Type, SKPath Sign, SKPath? Note)[] All =>
    [
        (101, Pistol, null), (102, Quick, null), (103, Burst, null), (104, Flipper, null),
        (105, Pistol, Arrows((-8, 0, 90), (8, 0, -90))), (106, Pistol, Arrows((-8, 0, -90), (8, 0, 90))), (107, Pistol, Flipper),
        (108, Pistol, Plus), (109, Quick, Plus), (110, Pistol, Claw), (111, Pistol, Ring), (112, Pistol, Paw), (113, Pistol, Wing), (114, Pistol, Three),
        (115, Pistol, Flag), (116, Quick, Flag), (117, Flipper, Flag), (118, Flipper, Pistol),
        (201, Heart, Up), (202, Heart, null), (203, Straw, null), (204, Plus, Up), (205, Pistol, Cracked), (206, Quick, Cracked), (207, Wind, Cracked),
        (208, Plus, Cracked), (209, Heart, Plus), (210, Plus, null), (211, Straw, Plus), (212, Plus, Flag), (213, Plus, Foe),
        (301, Skull, Drop), (302, Flake, null), (303, Bolt, null), (304, Tube("M-13,-11 L0,7 L11,-9 M4,-11 H12 V-3 M-13,14 H13", 4.4f), null),
        (305, Circle(0, 0, 10).Without(Circle(0, 0, 6)).With(Tube("M-14,14 L13,-13 M5,-14 H14 V-5", 4)), null),
        (306, Union(Tube("M-11,10 L-2,-9 L12,6", 3.4f), Circle(-11, 10, 5.5f), Circle(-2, -9, 5.5f), Circle(12, 6, 5.5f)), null), (307, Ring, Skull),
        (401, Twinkle, Up), (402, Shield, Clock), (405, Waves, Flipper), (406, Bricks, Flipper), (407, Wing, Heart), (408, Pin, null), (409, Wind, null),
        (410, Circle(0, 0, 12).Without(Circle(0, 0, 9)).With(Union(Circle(-9, -8, 6.5f), Circle(9, 8, 6.5f))), null), (411, Burst, Up), (412, Clock, Quick),
        (413, Burst, Shield), (414, Push, null), (415, Burst, Die), (416, Wind, Die), (417, Shield, Cracked), (418, Push, Shield), (419, Cloud, Die),
        (420, Ring, Burst), (421, Push, Flag), (422, Swirl, null), (423, Foe, Up),
        (503, Foe, Burst), (505, Ring, Down), (506, Foe, Clock), (507, Claw, Down), (508, Paw, Down), (509, Foe, Skull),
        (601, Arrows((0, -8, 0), (0, 9, 0)), null), (602, Arrows((-8, 0, 0), (8, 0, 0)), null), (603, Arrows((-11, 4, -45), (11, 4, 45), (0, -7, 0)), null),
        (604, Arrows((0, -9, 0), (0, 9, 180)), null), (605, Arrows((-9, 0, -90), (9, 0, 90)), null),
        (701, Shield, null), (702, Shield, Die), (703, Shield, Up), (704, Shield, Claw), (705, Shield, Ring), (706, Shield, Paw), (707, Shield, Wing),
        (708, Shield, Foe),
    ];

    public static IEnumerable<Sprite> Sprites() =>
    [
        .. All.Select(icon => Icon($"addon_{icon.Type}", canvas => Draw(canvas, ToneOf(icon.Type), icon.Sign, icon.Note))),
        Icon("skill_roll", canvas => Bare(canvas, Swirl, White)),
        Icon("skill_shield", canvas => Bare(canvas, Shield, White)),
        Icon("skill_wave", canvas => Bare(canvas, Waves, White)),
        Icon("item_wave", canvas => Bare(canvas, Waves, Blue)),
        Icon("item_turret", canvas =>
        {
            // The barrel and the head come first, so the yellow base, which starts at y -2, covers
            // the lower part of the head, which reaches down to y 4.
            canvas.Part(Leaf, Tube("M0,-10 L20,-20", 11), Circle(0, -8, 12));
            canvas.Part(Sun, Svg("M-21,-2 H21 L16,27 H-16 Z").Rounded(4));
            canvas.Eyes(0, 11, 7, 2.6f);
        }),
    ];

    /// <summary>
    /// The frame spans 72 units and the ground 64, which leaves 4 units on each side for outlines.
    /// </summary>
    static Sprite Icon(string name, Action<SKCanvas> draw) => new($"monstermode/icons/{name}", draw) { Frame = new(-36, -36, 36, 36), Scale = 2.5f };

    /// <summary>
    /// Whole-number division leaves the hundreds, so 407 gives 4 and Blue. The 700s have no case of
    /// their own and take Teal from the default, as would a new family without a case here.
    /// </summary>
    static Tone ToneOf(int type) => (type / 100) switch { 1 => Tangerine, 2 => Coral, 3 => Grape, 4 => Blue, 5 => Pink, 6 => Leaf, _ => Teal };

    /// <summary>
    /// Without a ground the sign can fill the frame, so it is scaled by 1.7, more than either size
    /// in Draw.
    /// </summary>
    static void Bare(SKCanvas canvas, SKPath sign, SKColor color) => canvas.Part(color, sign.Scaled(1.7f, 1.7f, 0, 0));

    /// <summary>
    /// Paints from back to front: ground, large sign, yellow disc, note. A null note leaves the
    /// large sign alone in the middle, at a larger scale.
    /// </summary>
    static void Draw(SKCanvas canvas, Tone tone, SKPath sign, SKPath? note)
    {
        canvas.Toy(Edges(-32, -32, 32, 32, 17), tone, 2.4f, 4);
        if (note == null)
        {
            Raise(canvas, sign.Scaled(1.3f, 1.3f, 0, 0), Paper);
            return;
        }
        // Many icons have the same large sign. So the small one must be large enough to tell them apart.
        Raise(canvas, sign.Scaled(1.1f, 1.1f, 0, 0).Moved(-8, -8), Paper);
        // The disc reaches 15 + 17 = 32, so it just touches the right and bottom edges of the
        // ground. A note is scaled around the origin before it moves to the disc's centre; a clock
        // of radius 14 becomes 11.5 and fits well inside 17.
        Raise(canvas, Circle(15, 15, 17), Sun);
        canvas.Fill(note.Scaled(.82f, .82f, 0, 0).Moved(15, 15), SignPen.Edge);
    }

    /// <summary>Draws a part that stands out from the ground and throws a shadow on it.</summary>
    static void Raise(SKCanvas canvas, SKPath shape, Tone tone)
    {
        // Keeps the shadow from spilling over the rounded corners. The numbers repeat the ground
        // in Draw and must change with it. The limit ends with this using, so the shape itself is
        // drawn without it.
        using (canvas.Inside(Edges(-32, -32, 32, 32, 17)))
            canvas.Stroke(shape.Moved(2, 4), Shade.Alpha(.4f), 5, 1.5f);
        canvas.Toy(shape, tone, 2.7f, 2.6f, SignPen.Edge);
    }
}

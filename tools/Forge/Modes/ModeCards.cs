using Kiv.Forge.Characters;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Motion;
using Kiv.Forge.Characters.Pictures;
using Kiv.Forge.Drawing;
using Kiv.Forge.Match;
using SkiaSharp;
using static Kiv.Forge.Characters.Faces.Expression;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Modes;

/// <summary>
/// Pictures that show what happens in each kind of match. Waves at the bottom leave room for the name or the sign. Screens may cut off
/// the uppermost tenth and a tenth at each side.
/// </summary>
static class ModeCards
{
    const float Cell = 88, Height = 126;
    const int Red = 0, Blue = 1, Green = 2, Yellow = 3, Crab = 12;

    static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear, SKMipmapMode.Linear);

    static readonly (string Name, string Theme, Action<Card> Draw)[] Cards =
    [
        ("splash", "forest", card =>
        {
            card.Burst(62, -44);
            card.Trap(62, 6, 2, Blue);
            card.Player(-78, 42, 0, Red, Poses.Run, Laugh, 62);
        }),
        ("duel", "beach", card =>
        {
            card.Player(-88, 36, 0, Red, Poses.HandsOnHips, Brave, 48);
            card.Player(88, 36, 3, Blue, Poses.HandsOnHips, Brave, -48);
            card.Put("ingame/bubble/ball_0", 0, 2, 1.25f);
        }),
        ("free", "beach", card =>
        {
            card.Player(-104, -16, 4, Green, Poses.Run, Brave, 50, .8f);
            card.Player(104, -16, 5, Yellow, Poses.Run, Angry, -50, .8f);
            card.Put("ingame/bubble/ball_3", 0, -52, 1.1f);
            card.Player(-54, 50, 0, Red, Poses.Run, Laugh, 35, .9f);
            card.Player(54, 50, 2, Blue, Poses.Run, Surprise, -35, .9f);
        }),
        ("survival", "beach", card =>
        {
            card.Water(Edges(-260, -260, 260, 260), Oval(0, 2, 92, 58));
            card.Trap(-132, -60, 3, Blue, .62f);
            card.Trap(132, -52, 5, Yellow, .62f);
            card.Player(0, 34, 0, Red, Poses.Cheer, Joy, 0);
            card.Sign("survival", 0, -118, 1);
        }),
        ("dry", "forest", card =>
        {
            card.Water(Oval(236, -30, 172, 250), new SKPath());
            card.Trap(124, -18, 3, Blue, .85f);
            card.Player(-98, 40, 0, Red, Poses.Cheer, Joy, 20, .9f);
            card.Player(-18, 40, 1, Red, Poses.Cheer, Laugh, -14, .9f);
            card.Sign("dry", -58, -112, 1.5f);
        }),
        ("lives", "beach", card =>
        {
            card.Trap(-88, -4, 3, Blue, .9f);
            card.Player(76, 40, 1, Red, Poses.Run, Joy, -40);
            card.Sign("lives", 76, -116, 1.3f);
        }),
        ("bounty", "forest", card =>
        {
            card.Player(-112, 6, 2, Blue, Poses.Run, Brave, 56, .82f);
            card.Player(-58, 46, 3, Blue, Poses.Run, Angry, 56, .82f);
            card.Player(82, 40, 0, Red, Poses.Run, Surprise, 40);
            card.Sign("bounty", 82, -114, 1.3f);
        }),
        ("pearl", "sea", card =>
        {
            foreach (var (x, y) in new[] { (-130, -70), (-60, -104), (116, -84), (142, 6), (-140, 26) })
                card.Sign("pearl", x, y, .9f);
            card.Player(0, 40, 0, Red, Poses.Run, Love, 30);
            card.Sign("pearl", 62, -10, .9f);
        }),
        ("acorn", "forest", card =>
        {
            card.Put("ingame/mode/base_0", 108, 14, 1.5f);
            card.Player(-44, 40, 0, Red, Poses.Run, Joy, 62);
            card.Sign("acorn", -40, -108, 1.1f);
            card.Player(-140, 30, 3, Blue, Poses.Run, Angry, 62, .75f);
        }),
        ("ball", "beach", card =>
        {
            card.Player(-92, 38, 0, Red, Poses.Run, Brave, 56);
            card.Sign("ball", 2, 14, 1.3f);
            card.Player(98, 38, 3, Blue, Poses.Run, Surprise, -56);
        }),
        ("sandbar", "sea", card =>
        {
            card.Water(Edges(-260, -260, 260, 260), Oval(0, 26, 120, 44));
            card.Put("ingame/mode/banner_0", 62, 20, 1.7f);
            card.Player(-26, 38, 0, Red, Poses.HandsOnHips, Smug, 10);
        }),
        ("tag", "forest", card =>
        {
            card.Player(-86, 40, 3, Blue, Poses.Run, Angry, 60, 1.08f);
            card.Sign("tag", -86, -122, .9f);
            card.Player(42, 34, 1, Red, Poses.Run, Scared, 60, .86f);
            card.Player(112, 6, 5, Red, Poses.Run, Scared, 60, .76f);
        }),
        ("moles", "forest", card =>
        {
            card.Put("ingame/map/forest/object/spout", -106, -6, 1.5f);
            card.Put("ingame/map/forest/object/spout", 108, -22, 1.5f);
            card.Put("ingame/bubble/ball_1", -62, -104, .8f);
            card.Put("ingame/bubble/ball_1", 58, -116, .8f);
            card.Player(0, 42, 0, Red, Poses.Run, Surprise, 25);
        }),
        ("worms", "forest", card =>
        {
            card.Put("ingame/map/forest/monster/worm/front", 40, -10, 1.7f);
            card.Put("ingame/map/forest/monster/worm_purple/front", 124, 12, 1.7f);
            card.Player(-82, 40, 0, Red, Poses.Run, Brave, 60);
        }),
        ("crown", "beach", card =>
        {
            card.Player(0, 50, Crab, Red, Poses.HandsOnHips, Smug, 0, .96f);
            card.Sign("survival", 0, -82, .9f);
            card.Player(-116, 46, 0, Red, Poses.Run, Brave, 50, .72f);
            card.Player(116, 46, 2, Blue, Poses.Run, Brave, -50, .72f);
        }),
        ("coop", "forest", card =>
        {
            card.Put("ingame/map/forest/object/spout", -132, -34, 1.25f);
            card.Put("ingame/map/forest/object/spout", 132, -34, 1.25f);
            card.Player(-42, 40, 0, Red, Poses.Cheer, Joy, 16);
            card.Player(42, 40, 1, Red, Poses.Cheer, Joy, -16);
            card.Sign("coop", 0, -122, .9f);
        }),
    ];

    [Forge("modecards", "tools/Forge/Drawing", "tools/Forge/Match", "tools/Forge/Characters")]
    static void Make(ForgeContext context)
    {
        var sprites = new SpriteSet(MatchArt.Sprites());
        SpriteWriter.Write(context, Cards.Select(card => new Sprite($"ui/commons/modes/image/slice/card_{card.Name}", canvas =>
        {
            var stage = new SpriteStage(canvas, sprites);
            for (int row = -2; row <= 2; row++)
                for (int column = -2; column <= 2; column++)
                    stage.Put($"ingame/map/{card.Theme}/tile/floor_{((column + row) % 2 == 0 ? 'a' : 'b')}", column * Cell, row * Cell - 30, 1.02f * Cell / 64);
            using (canvas.At(0, 14, .86f))
                card.Draw(new Card(stage));
            canvas.Fill(Wave(-326, 101, 440, 9, 118, 200), FoamWhite);
            canvas.Fill(Wave(-326, 107, 440, 9, 118, 200), Rgb(0x53CBF7));
            canvas.Fill(Wave(-258, 125, 500, 8, 150, 200), Rgb(0x2AAEEB));
        })
        { Frame = new(-218, -161, 218, 161) }));
    }

    /// <summary>Draws the things of a match on a card.</summary>
    sealed class Card(SpriteStage stage)
    {
        public void Put(string sprite, float x, float y, float scale) => stage.Put(sprite, x, y, scale);

        public void Sign(string rule, float x, float y, float scale)
        {
            using (stage.Canvas.At(x, y, scale))
                ModeIcons.Draw(stage.Canvas, rule);
        }

        public void Player(float x, float y, int character, int team, Pose pose, Expression face, float yaw, float size = 1)
        {
            stage.Canvas.Fill(Oval(x, y, 34 * size, 11 * size), GroundShade.Alpha(.35f));
            Figure(x, y, character, team, pose, face, yaw, size);
        }

        public void Trap(float x, float y, int character, int team, float size = 1)
        {
            var scale = size * 1.75f;
            stage.Put("ingame/bubble/trap_back", x, y, scale);
            Figure(x, y + 46 * size, character, team, Poses.Trapped, Dizzy, 0, size * .8f);
            stage.Put("ingame/bubble/trap_front", x, y, scale);
        }

        public void Burst(float x, float y)
        {
            foreach (var layer in new[] { "edge", "foam", "stream" })
            {
                foreach (var way in new[] { "left", "right", "up", "down" })
                    stage.Put($"ingame/burst/arm_{way}_{layer}", x + (way == "left" ? -110 : way == "right" ? 110 : 0), y + (way == "up" ? -110 : way == "down" ? 110 : 0), 1.4f);
                stage.Put($"ingame/burst/centre_{layer}", x, y, 1.5f);
            }
        }

        /// <param name="dry">The part that stays above the water.</param>
        public void Water(SKPath area, SKPath dry)
        {
            using var sea = area.Op(dry, SKPathOp.Difference);
            stage.Canvas.Fill(sea, Rgb(0x53CBF7).Alpha(.9f));
            stage.Canvas.Stroke(sea, FoamWhite, 9);
        }

        void Figure(float x, float y, int number, int team, Pose pose, Expression face, float yaw, float size)
        {
            const float pixels = 180;
            var character = Character.All.ElementAt(number);
            using var picture = new FigurePainter(character.Build(TeamColours.All.ElementAt(team)), new FaceImage(character.Face, 256), team)
                .Draw(pose, face, new() { Width = 270, Height = 270, Scale = pixels, Centre = new(0, .55f), Yaw = yaw, Pitch = 14, LiveLight = true });
            using var image = SKImage.FromBitmap(picture);
            var scale = Height * size / pixels;
            stage.Canvas.DrawImage(image, SKRect.Create(x - 135 * scale, y - (135 + .55f * pixels) * scale, 270 * scale, 270 * scale), Smooth);
        }
    }
}

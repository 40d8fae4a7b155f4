/*
 * Makes the pictures that explain each skill, one sprite for each clip name in its description
 * row. Make paints the figures once and shares them among the sprites, while SkillReach works out
 * the cells and players that a skill affects. Draw then layers a scene: floor, coloured cells,
 * objects, players and finally signs. Skills known to OwnActs have their caster painted by that
 * class, and the rest use the general rules here.
 */
using System.Text.Json;
using Kiv.Common;
using Kiv.Forge.Characters;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Motion;
using Kiv.Forge.Characters.Pictures;
using Kiv.Forge.Drawing;
using Kiv.Forge.Match;
using Kiv.Forge.Skills;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.SkillScenes;

/// <summary>
/// Three pictures of each skill on a piece of a board, drawn from its rows in the table: the
/// cast, the cells that it reaches, and the effect.
/// </summary>
static class SkillScenes
{
    const float Cell = 64;
    /// <summary>
    /// These count the cells on each side of the middle one, so the board is 11 cells wide and 5
    /// high. The half cell added in the frame takes in the outer cells completely.
    /// </summary>
    const int Columns = 5, Rows = 2;

    [Forge("skillscenes", "tools/Forge/Drawing", "tools/Forge/Match", "tools/Forge/Skills", "tools/Forge/Characters", "content/tables/json/skill.json",
        "content/tables/json/skilldescription.json")]
    static void Make(ForgeContext context)
    {
        // Where both sources have a sprite with the same path, the one from MatchArt is kept.
        var sprites = new SpriteSet(MatchArt.Sprites().Concat(SkillArt.Sprites()).DistinctBy(sprite => sprite.Path));
        var skills = Table("skill").ToDictionary(row => row.GetProperty("ID").GetInt32());
        // The index is the player's number in Draw: 0 is the caster, 1 the friend and 2 the rival.
        // The trapped figures must keep the same order. The rival belongs to the other team and
        // has the opposite yaw.
        SKImage[] figures = [Paint(0, 0, 40), Paint(1, 0, 40), Paint(2, 1, -40)];
        SKImage[] trapped = [Paint(0, 0, 20, Poses.Trapped), Paint(1, 0, 20, Poses.Trapped), Paint(2, 1, -20, Poses.Trapped)];
        var caster = new CasterFigures(figures[0], Paint(0, 0, 65, Poses.Run), trapped[0], Paint(0, 0, 40, Poses.Ride), Paint(0, 0, 20, Poses.Cheer));
        // Rows without a clip column are skipped. The position of a name in the comma-separated
        // list is its moment, so "a,b,c" gives a the cast, b the reach and c the effect. The sign
        // is put in lower case to match the keys in OwnActs.
        SpriteWriter.Write(context,
            from row in Table("skilldescription")
            where row.TryGetProperty("VideoClipResource", out _)
            let reach = new SkillReach(skills, row.GetProperty("ID").GetInt32())
            let sign = row.GetProperty("IconResource").GetString()!.ToLowerInvariant()
            from name in row.GetProperty("VideoClipResource").GetString()!.Split(',').Index()
            select new Sprite($"ui/jovscenes/detailedskill/image/background/{name.Item}",
                canvas => Draw(new SpriteStage(canvas, sprites), reach, sign, figures, trapped, caster, name.Index))
            { Frame = new(-(Columns + .5f) * Cell, -(Rows + .5f) * Cell, (Columns + .5f) * Cell, (Rows + .5f) * Cell), Scale = .8f });
    }

    /// <summary>
    /// The document isn't disposed, because the returned elements still read from it.
    /// </summary>
    static List<JsonElement> Table(string name) =>
        [.. JsonDocument.Parse(FolderTextSource.OfProject().Read($"tables/json/{name}")).RootElement.EnumerateArray()];

    static SKImage Paint(int number, int team, float yaw, Pose? pose = null)
    {
        var character = Character.All.ElementAt(number);
        using var picture = new FigurePainter(character.Build(TeamColours.All.ElementAt(team)), new FaceImage(character.Face, 256), team)
            .Draw(pose ?? Poses.Stand, Expression.Neutral,
                // A figure that runs or cheers is higher above the ground.
                new() { Width = 160, Height = 180, Scale = 135, Centre = new(0, pose == null ? 0.58f : 0.67f), Yaw = yaw, Pitch = 14, LiveLight = true });
        return SKImage.FromBitmap(picture);
    }

    static void Draw(SpriteStage stage, SkillReach reach, string sign, SKImage[] figures, SKImage[] trapped, CasterFigures caster,
        int moment)
    {
        using var corners = stage.Canvas.Inside(Rect(-(Columns + .5f) * Cell, -(Rows + .5f) * Cell, (2 * Columns + 1) * Cell, (2 * Rows + 1) * Cell, 24));
        var board = (from y in Enumerable.Range(-Rows, 2 * Rows + 1) from x in Enumerable.Range(-Columns, 2 * Columns + 1) select (X: x, Y: y)).ToList();
        // Tiles are 2 percent larger than their cells, so neighbours overlap and leave no seams.
        // For a negative odd sum the remainder is -1, which still gives tile b.
        foreach (var (x, y) in board)
            stage.Put($"ingame/map/forest/tile/floor_{((x + y) % 2 == 0 ? 'a' : 'b')}", x * Cell, y * Cell, 1.02f);
        var act = new OwnActs(stage, sign, caster, moment);
        // Nothing is coloured during the cast. The colour is strong in the second moment and
        // weaker in the third, where the effect matters more. The caster's cell stays plain in
        // acts of their own.
        foreach (var (x, y) in board.Where(cell => moment > 0 && act.ShowsReach && reach.Covers(cell) && !(act.IsKnown && cell == SkillReach.Caster)))
            stage.Canvas.Fill(Rect((x - .45f) * Cell, (y - .45f) * Cell, .9f * Cell, .9f * Cell, 12), Blue.Base.Alpha(moment == 1 ? .75f : .4f));
        var hasActed = moment == 2;
        foreach (var (x, y) in hasActed ? reach.Leaves : [])
            stage.Put(sign, x * Cell, y * Cell, .9f);
        // The boxes come before the players, so a jumping caster passes in front of them.
        foreach (var (x, y) in reach.Hurdles)
            stage.Put("ingame/map/forest/object/box", x * Cell, y * Cell);
        var isHopping = moment == 1 && reach.Hurdles.Length > 0;
        // A skill that touches shows the rival trapped until it acts. Afterwards a burst replaces
        // the rival, who then gets no sign either.
        var isPopped = hasActed && reach.Touches;
        (int Number, (float X, float Y) At, bool HasSign, bool IsTrapped)[] players =
        [
            (0, hasActed ? reach.CasterAfter : isHopping ? HighPoint(reach) : SkillReach.Caster, moment == 0 || hasActed && reach.MeetsCaster && !act.IsKnown,
                reach.IsCasterTrapped && !hasActed),
            (1, SkillReach.Friend, hasActed && reach.MeetsFriend, hasActed ? reach.Soaks(SkillReach.Friend) : reach.IsFriendTrapped),
            (2, hasActed ? reach.RivalAfter : reach.Rival, hasActed && reach.MeetsRival && !isPopped,
                hasActed ? act.TrapsRival || reach.Traps && reach.MeetsRival : reach.Touches),
        ];
        if (act.IsKnown)
            act.Draw();
        // Players lower on the board are painted later and overlap those behind them. The caster
        // is left out when the act has already painted them.
        foreach (var (number, (x, y), _, isTrapped) in players.Where(player => !act.IsKnown || player.Number > 0).OrderBy(player => player.At.Y))
        {
            // The burst is tested first because it replaces the figure whether or not the rival
            // counts as trapped. A hopping caster has no shadow, since Put would paint it at the
            // raised position instead of on the ground.
            if (number == 2 && isPopped)
                stage.Put("ingame/burst/crown", x * Cell, y * Cell);
            else if (isTrapped)
                act.PutTrapped(trapped[number], x, y);
            else
                act.Put(figures[number], x, y, hasShadow: !isHopping || number > 0);
        }
        // Signs have a pass of their own, so that no figure covers them.
        foreach (var (_, (x, y), _, _) in players.Where(player => player.HasSign))
        {
            stage.Canvas.Toy(Circle(x * Cell + 44, y * Cell - 62, 30), Paper, 2.4f, 4);
            stage.Put(sign, x * Cell + 44, y * Cell - 63, .72f);
        }
    }

    /// <summary>
    /// The point is halfway between take-off and landing and .9 cells up. From -2 to 2 it is at x =
    /// 0.
    /// </summary>
    static (float X, float Y) HighPoint(SkillReach reach) => ((SkillReach.Caster.X + reach.CasterAfter.X) / 2f, SkillReach.Caster.Y - .9f);
}

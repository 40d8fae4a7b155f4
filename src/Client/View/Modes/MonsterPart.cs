using System.Numerics;
using Kiv.Client.View.Map;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Monsters;
using Kiv.Tables.Paths;

namespace Kiv.Client.View.Modes;

/// <summary>The creatures of the board. Their pictures are named by the table of animatable sprites, with one for each side.</summary>
public sealed class MonsterPart(MatchView view) : MatchPart(view)
{
    private static readonly string[] Sides = ["front", "left", "right", "back", "front"];

    private readonly Dictionary<(int Kind, EDirectionType Side), Sprite?> _sprites = [];
    private readonly Sprite? _trap = MatchArt.Load("Ingame/bubble/trap_front");
    private readonly Sprite? _shadow = MatchArt.Load("Ingame/mark/shadow");

    public override void Draw(in Painter painter)
    {
        foreach (var monster in Core.Monsters)
        {
            var (at, z) = (monster.Position, Depth.Walker(monster.Position.Y));
            var hop = monster.State == Monster.EMonsterState.kWalk ? MathF.Abs(MathF.Sin(View.Time * 10)) * 0.08f : 0;
            painter.Put(_shadow, at - new Vector2(0, 0.35f), z + 0.6f);
            painter.Put(Find(monster), at + new Vector2(0, hop), z);
            if (monster.State == Monster.EMonsterState.kLock)
                painter.Put(_trap, at, z, order: 2, scale: 0.9f);
        }
    }

    private Sprite? Find(Monster monster)
    {
        var key = (monster.MonsterID, monster.FacingAngle.ToDirection());
        if (!_sprites.TryGetValue(key, out var sprite))
            _sprites[key] = sprite = AnimatableSpriteTable.GetTableRow(monster.MonsterID) is { } row
                ? MatchArt.Load($"Ingame/Map/{Art.Theme}/monster/{row.TemplatePath}_{Sides[(int)key.Item2]}") : null;
        return sprite;
    }
}

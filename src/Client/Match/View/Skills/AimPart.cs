using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Events;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>Draws the cells that a skill would reach while its button is held.</summary>
public sealed class AimPart : MatchPart
{
    private const float EdgeWidth = 0.09f;

    private static readonly Color AimColor = Color.Parse("#FFC24B");
    private static readonly Color ForeignColor = Color.Parse("#FF5C6C50");

    private readonly Sprite? _arrow = MatchArt.Load("Ingame/mark/danger_arrow");
    private StSkillDirectionData? _aim;
    private bool _isCharging;

    public AimPart(MatchView view) : base(view) => Listen<SkillStateChangeEventData>(change =>
    {
        if (change.TargetPlayer.IsMe && SkillTable.GetTableRow(change.SkillId).IsChargingSkill())
            _isCharging = change.ToStateType == ESkillStateType.kCharging && View.IsRecent(change);
    });

    public void Show(StSkillDirectionData aim) => _aim = aim;

    public void Hide() => _aim = null;

    /// <summary>Call this when the user's player cancels a charged skill.</summary>
    public void EndCharge() => _isCharging = false;

    public override void Draw(in Painter painter)
    {
        if (_isCharging && Core.MyPlayer is { } me)
            DrawForeignAreas(painter, me.Team);
        if (_aim is not { } aim)
            return;
        var area = Rect.Between(new Vector2(aim.LeftX, aim.BottomY), new Vector2(aim.RightX + 1, aim.TopY + 1));
        // The frame lies above everything, so that players see the whole reach. The colour inside leaves out the figures.
        for (var row = aim.BottomY; row <= aim.TopY; row++)
            painter.Fill(new Rect(area.X, row, area.Width, 1), AimColor.WithAlpha(0.28f), Depth.Cover(row));
        painter.Frame(area, EdgeWidth, AimColor, Depth.Air, 1);
        if (aim.DirectionType != EDirectionType.kNone)
            painter.Put(_arrow, Tip(aim), Depth.Air, order: 2, scale: 1.3f + 0.15f * MathF.Sin(View.Time * 9), turn: aim.DirectionType.TurnFromUp());
    }

    /// <summary>On boards that are divided between the teams, marks the other teams' areas, where the player can't aim.</summary>
    private void DrawForeignAreas(in Painter painter, int ownTeam)
    {
        for (var team = 0; team < Core.TeamAreaList.Count; team++)
            if (team != ownTeam)
                foreach (var cell in Core.TeamAreaList[team])
                    painter.Fill(Rect.Around(cell.Center, Vector2.One), ForeignColor, Depth.Cover(cell.Y));
    }

    /// <summary>Returns the middle of the side to which the skill points.</summary>
    private static Vector2 Tip(StSkillDirectionData aim)
    {
        var middle = new Vector2(aim.LeftX + aim.RightX + 1, aim.BottomY + aim.TopY + 1) / 2;
        return aim.DirectionType switch
        {
            EDirectionType.kLeft => middle with { X = aim.LeftX + 0.5f },
            EDirectionType.kRight => middle with { X = aim.RightX + 0.5f },
            EDirectionType.kUp => middle with { Y = aim.TopY + 0.5f },
            _ => middle with { Y = aim.BottomY + 0.5f },
        };
    }
}

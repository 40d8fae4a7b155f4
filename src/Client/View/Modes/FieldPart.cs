using System.Numerics;
using Kiv.Client.Util;
using Kiv.Client.View.Effects;
using Kiv.Client.View.Map;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Events;

namespace Kiv.Client.View.Modes;

/// <summary>The zone that closes in survival matches: what is lost already, its moving edge, and where that will stop.</summary>
public sealed class FieldPart : MatchPart
{
    private const float EdgeWidth = 0.14f;

    private static readonly Color Coming = Color.Parse("#FFF3B0");

    private readonly Color _color = GraphicConstant.Instance.MagneticFieldColor;
    private RecvMagneticFieldShrinkEventData? _shrink;

    public FieldPart(MatchView view) : base(view)
    {
        Listen<RecvMagneticFieldShrinkEventData>(shrink => _shrink = shrink);
        Listen<ResetMagneticFieldShrinkEventData>(_ => _shrink = null);
        Listen<MagneticFieldStatusEventData>(OnStatus);
    }

    /// <summary>The cells still open, or all of them.</summary>
    public Rect Open => _shrink == null ? Board : Cells(Between(_shrink.CurrentBottomLeft, _shrink.SafeBottomLeft), Between(_shrink.CurrentTopRight, _shrink.SafeTopRight));

    private Rect Board => new(0, 0, Core.Width, Core.Height);

    public override void Draw(in Painter painter)
    {
        if (_shrink == null)
            return;
        var (open, pulse) = (Open, 0.5f + 0.5f * MathF.Sin(View.Time * 5));
        var lost = _color.WithAlpha(0.42f + 0.08f * pulse);
        painter.Fill(Rect.Between(Board.Min, new Vector2(open.Left, Board.Top)), lost, Depth.Field);
        painter.Fill(Rect.Between(new Vector2(open.Right, 0), Board.Max), lost, Depth.Field);
        painter.Fill(Rect.Between(new Vector2(open.Left, 0), new Vector2(open.Right, open.Bottom)), lost, Depth.Field);
        painter.Fill(Rect.Between(new Vector2(open.Left, open.Top), new Vector2(open.Right, Board.Top)), lost, Depth.Field);

        var next = Cells(_shrink.SafeBottomLeft, _shrink.SafeTopRight);
        if (next != open)
            painter.Frame(next, EdgeWidth / 2, Coming.WithAlpha(0.5f + 0.4f * pulse), Depth.Field, 1);
        painter.Frame(open, EdgeWidth, Color.Lerp(_color, Color.White, 0.35f + 0.4f * pulse), Depth.Field, 2);
    }

    private static Rect Cells(StCellCoord bottomLeft, StCellCoord topRight) =>
        new(bottomLeft.X, bottomLeft.Y, topRight.X - bottomLeft.X + 1, topRight.Y - bottomLeft.Y + 1);

    /// <summary>Whole cells, as the match counts them: the edge arrives a second before the step ends.</summary>
    private StCellCoord Between(StCellCoord from, StCellCoord to)
    {
        var seconds = _shrink!.Duration - 1;
        var share = seconds > 0 ? Math.Clamp((Core.CurrentTime - _shrink.StartTimestamp * 0.001f) / seconds, 0, 1) : 1;
        return new StCellCoord(Vector2.Lerp(new Vector2(from.X, from.Y), new Vector2(to.X, to.Y), share));
    }

    private void OnStatus(MagneticFieldStatusEventData changes)
    {
        foreach (var (player, status) in changes.Status)
        {
            if (View.Players.Find(player.UID) is not { } shown)
                continue;
            shown.Keep(EEffect.InMagneticField, status == MagneticFieldStatus.MFS_START);
            if (status == MagneticFieldStatus.MFS_START && player.IsMe)
                View.PlaySound("survive_magnet_hit", player.Position);
            if (status != MagneticFieldStatus.MFS_DEAD)
                continue;
            shown.PlayEffect(EEffect.DeadInMagneticField);
            View.PlaySound("survive_magnet_dead", player.Position);
        }
    }
}

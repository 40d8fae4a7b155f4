using System.Numerics;
using Kiv.Client.View.Effects;
using Kiv.Client.View.Map;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Protocol;
using Kiv.Simulation.Events;

namespace Kiv.Client.View.Modes;

/// <summary>The zone that closes in survival matches: what is lost already, its moving edge, and where that will stop.</summary>
public sealed class FieldPart : MatchPart
{
    private const float ComingWidth = 0.08f;

    private static readonly Color Coming = Color.Parse("#FFF3B0");

    private readonly Sprite? _tide = MatchArt.Load("Ingame/mode/tide");
    private readonly Sprite? _line = MatchArt.Load("Ingame/mode/tide_line");
    private readonly Sprite? _corner = MatchArt.Load("Ingame/mode/tide_corner");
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
        var open = Open;
        for (var y = 0; y < Core.Height; y++)
            for (var x = 0; x < Core.Width; x++)
                if (!open.Contains(new Vector2(x, y)))
                    painter.Put(_tide, new Vector2(x + 0.5f, y + 0.5f), Depth.Field);
        DrawShore(painter, open);
        var next = Cells(_shrink.SafeBottomLeft, _shrink.SafeTopRight);
        if (next != open)
            painter.Frame(next, ComingWidth, Coming.WithAlpha(0.6f + 0.3f * MathF.Sin(View.Time * 5)), Depth.Field, 1);
    }

    /// <summary>Foam all round what is still dry. Its pictures have the tide above, and at the left.</summary>
    private void DrawShore(in Painter painter, Rect open)
    {
        for (var x = open.Left + 0.5f; x < open.Right; x++)
        {
            painter.Put(_line, new Vector2(x, open.Top), Depth.Field, order: 2);
            painter.Put(_line, new Vector2(x, open.Bottom), Depth.Field, order: 2, turn: 180);
        }
        for (var y = open.Bottom + 0.5f; y < open.Top; y++)
        {
            painter.Put(_line, new Vector2(open.Left, y), Depth.Field, order: 2, turn: 90);
            painter.Put(_line, new Vector2(open.Right, y), Depth.Field, order: 2, turn: -90);
        }
        painter.Put(_corner, new Vector2(open.Left, open.Top), Depth.Field, order: 3);
        painter.Put(_corner, new Vector2(open.Right, open.Top), Depth.Field, order: 3, turn: -90);
        painter.Put(_corner, new Vector2(open.Right, open.Bottom), Depth.Field, order: 3, turn: 180);
        painter.Put(_corner, new Vector2(open.Left, open.Bottom), Depth.Field, order: 3, turn: 90);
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

using System.Numerics;
using Kiv.Client.View.Map;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Players;

namespace Kiv.Client.View.Players;

/// <summary>
/// The bubble round a trapped player: half of it behind whoever is inside, half in front. Its water sinks while the time in it
/// runs out.
/// </summary>
public sealed class PlayerTrap(MatchView view, Player player, PlayerSprites sprites)
{
    private const float CloseSeconds = 0.12f;
    private const float LateShare = 0.35f;

    private static readonly Color TimeLeft = Color.Parse("#FFD23F");
    private static readonly Color TimeRunsOut = Color.Parse("#FF5C6C");

    private float _age;

    /// <summary>How high it floats just now.</summary>
    public float Bob => 0.06f * MathF.Sin(view.Time * MathF.Tau / 1.2f + player.UID);

    public void Update(float delta, bool isTrapped) => _age = isTrapped ? _age + delta : 0;

    /// <param name="showsTime">One's own side has to know how long there is to help.</param>
    public void Draw(in Painter painter, Vector2 at, float z, bool showsTime)
    {
        var wobble = 0.03f * MathF.Sin(view.Time * 5);
        var size = new Vector2(1 + wobble, 1 - wobble) * (1.25f - 0.25f * MathF.Min(1, _age / CloseSeconds));
        var floating = at + new Vector2(0, Bob);
        painter.Put(sprites.TrapShadow, at, z + 0.6f);
        painter.Put(sprites.TrapBack, floating, size, z, -2, 0, Look.Plain);
        var captured = player.CapturedTimeInfo;
        if (captured.TotalDurationInMs > 0)
        {
            var left = Math.Clamp((float)captured.GetTimeLeftInMs(view.Core.CurrentTimestamp) / captured.TotalDurationInMs, 0, 1);
            painter.PutPart(sprites.TrapBack, new Rect(-1, -1, 2, 0.6f + 1.28f * left), default, floating, size, z, -1, 0, 0.7f);
            if (showsTime)
                PlayerSign.DrawBar(painter, at - new Vector2(0, 0.72f), left, left > LateShare ? TimeLeft : TimeRunsOut);
        }
        painter.Put(sprites.TrapFront, floating, size, z, 2, 0, Look.Plain);
    }
}

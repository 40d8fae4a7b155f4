using System.Text;

namespace Kiv.Simulation.World;

/// <summary>
/// Writes a match as text, with the top row first: # solid, + breakable, = pushable, | pipe, ~ passable, ? item, o bubble. The players are
/// A, B and so on, and small letters while they are trapped. Popped players don't appear.
/// </summary>
public static class BoardText
{
    public static string Draw(GameCore core)
    {
        var text = new StringBuilder();
        for (int y = core.Height - 1; y >= 0; y--)
        {
            for (int x = 0; x < core.Width; x++)
                text.Append(Draw(core, new StCellCoord(x, y)));
            text.Append('\n');
        }
        return text.ToString();
    }

    private static char Draw(GameCore core, StCellCoord cell)
    {
        for (int i = 0; i < core.Players.Count; i++)
        {
            var player = core.Players[i];
            if (player.TargetCoord == cell && player.State is not Player.PlayerDeadState)
                return (char)((player.IsInBalloonState ? 'a' : 'A') + i);
        }
        return core.TileAt(cell)?.Objects is [.., var top] ? Draw(top) : '.';
    }

    private static char Draw(TileObjectBase top) => top switch
    {
        Bubble => 'o',
        ItemObject => '?',
        { CanMove: true } => '=',
        { CanPass: true } => '~',
        { CanBreak: true } => '+',
        _ => top.Specialty.IsWaterPipe() ? '|' : '#',
    };
}

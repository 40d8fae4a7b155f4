using System.Numerics;
using Kiv.Client.View.Map;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Text;
using Kiv.Simulation.Players;

namespace Kiv.Client.View.Players;

/// <summary>What floats over a player's head: its team's sign and its name, and an arrow over one's own.</summary>
public sealed class PlayerSign
{
    /// <summary>From the player's position to its name.</summary>
    public const float NameY = 1.0f;

    private const float SignWidth = 0.2f;

    private static readonly TextStyle NameStyle = TextStyle.Default with
    {
        Size = 0.215f, Weight = FontWeight.Bold, Outline = 0.036f, OutlineColor = Color.Parse("#3B2A6B"),
    };

    private static readonly TextStyle OwnNameStyle = NameStyle with { Color = Color.Parse("#FFF3B0") };

    private readonly MatchView _view;
    private readonly Player _player;
    private readonly PlayerSprites _sprites;
    private readonly TextLayout _name;

    public PlayerSign(MatchView view, Player player, PlayerSprites sprites)
    {
        (_view, _player, _sprites) = (view, player, sprites);
        _name = new TextLayout { Align = TextAlign.Center, Style = player.IsMe ? OwnNameStyle : NameStyle, Text = view.Options.Names.GetValueOrDefault(player.UID, "") };
    }

    /// <param name="middle">Where the name stands.</param>
    public void Draw(in Painter painter, Vector2 middle, bool isTrapped)
    {
        var left = (_name.Size.X + SignWidth) / 2;
        painter.Put(_sprites.Teams[MatchArt.Team(_player.Team)], middle - new Vector2(left - SignWidth / 2, 0), Depth.Signs);
        _name.Draw(painter.Renderer, default, Matrix3x2.CreateTranslation(middle + new Vector2(SignWidth / 2, 0)), new SortKey(Layers.Default, Depth.Signs, 1), Color.White);
        if (_player.IsMe)
            painter.Put(_sprites.Arrow, middle + new Vector2(0, 0.28f + 0.05f * MathF.Sin(_view.Time * 6)), Depth.Signs);
    }
}

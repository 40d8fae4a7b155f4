using System.Numerics;
using Kiv.Engine.Text;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>
/// The sign of a player's team and the player's name. The colour shows whether the player is a friend or a rival. For spectators it is the
/// colour of the team.
/// </summary>
public sealed class NameTag(MatchView view, Player player, PlayerSprites sprites)
{
    public static readonly TextStyle Style = TextStyle.Default with
    {
        Size = 0.235f, Weight = FontWeight.Bold, Outline = 0.04f, OutlineColor = Color.Parse("#3B2A6B"),
    };

    private const float SignWidth = 0.24f;

    // Formatting tags are switched off, because players can type them into their names.
    private readonly TextLayout _text = new() { Markup = false, Align = TextAlign.Center, Style = Style };
    private (string Name, int HP, ETeamState Relation, int Color)? _written;

    public float Width => IsShown ? _text.Size.X + SignWidth : SignWidth;

    /// <summary>In modes that count points, the names of rivals may be hidden. In some trainings, nobody has a name.</summary>
    public bool IsShown => _text.Text != ""
        && (view.Mode is not { GameRule: (int)EGameModeType.kScoring, ShowEnemyNickname: false } || Relation == ETeamState.kAlly);

    private ETeamState Relation => view.Eyes == null ? ETeamState.kNone : view.IsRival(player) ? ETeamState.kOpponent : ETeamState.kAlly;

    public void Update()
    {
        var now = (Name: view.Options.Names.GetValueOrDefault(player.UID, ""), HP: player.RezozeroState, Relation, Color: view.ColorOf(player));
        if (_written == now)
            return;
        _written = now;
        // A king who is the smallest still takes one more splash before being trapped.
        _text.Text = now.HP < 0 ? now.Name : $"{now.Name} {new string('♥', now.HP + 1)}";
        var all = GraphicConstant.Instance;
        var (color, outline) = now.Relation switch
        {
            ETeamState.kAlly => (all.AllyNicknameColor.FontColor, all.AllyNicknameColor.OutlineColor),
            ETeamState.kOpponent => (all.EnemyNicknameColor.FontColor, all.EnemyNicknameColor.OutlineColor),
            _ => (all.TeamTextColor.GetOrDefault(now.Color, Color.White), all.TeamTextOutlineColor.GetOrDefault(now.Color, Color.Black)),
        };
        _text.Style = Style with { Color = color, OutlineColor = outline };
    }

    public void Draw(in Painter painter, Vector2 middle)
    {
        var color = view.ColorOf(player);
        if (view.Mode?.UseNameTagBackground == true && Relation == ETeamState.kAlly)
            sprites.DrawPlate(painter, middle, Width, GraphicConstant.Instance.GetTeamColor(color).WithAlpha(0.7f));
        painter.Put(sprites.Teams[color], middle - new Vector2((Width - SignWidth) / 2, 0), Depth.Signs, scale: 1.15f);
        if (IsShown)
            painter.Write(_text, middle + new Vector2(SignWidth / 2, 0));
    }
}

using System.Globalization;
using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Text;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>
/// Shows the reward for popping a player, and the player's own points in modes where each player collects points. The best players get a
/// frame.
/// </summary>
public sealed class WorthSign(MatchView view, Player player, PlayerSprites sprites)
{
    private const float JumpSeconds = 0.5f, SignHeight = 0.32f, Width = 0.6f;

    private readonly TextLayout _text = NewText();

    /// <summary>The points of a player who has a reward too. They are beside it.</summary>
    private readonly TextLayout _points = NewText();
    private readonly Sprite? _counted = new ModeGoal(view.Core).Counted;
    private Sprite? _reward;
    private int? _worth;
    private int _score;
    private float _jumpAge = JumpSeconds;
    private float _jumpSize;
    private int _sparks;

    /// <summary>The place of a player who gets a frame, from 1 to 3. It is 0 for all others.</summary>
    public int Rank
    {
        get
        {
            var own = GetMerit(player);
            if (Style == 0 || own == 0)
                return 0;
            if (Style == ETopScorePlayerStylizingType.kTotallyTopPlayer)
                return view.Core.GetScorePlace(player) is var place && place <= sprites.Ranks.Length ? place : 0;
            foreach (var other in view.Core.Players)
            {
                if (other.Team == player.Team && GetMerit(other) > own)
                    return 0;
            }
            return 1;
        }
    }

    public bool IsShown => _worth > 0;

    private ETopScorePlayerStylizingType Style =>
        view.Core.CurrentGameMode.IsScoring() ? (ETopScorePlayerStylizingType?)view.Mode?.TopScorePlayerStylizingType ?? default : default;

    private bool CountsPoints => view.Core.Type is EGameModeType.kClover or EGameModeType.kScoring;

    /// <summary>What earns a player the frame: a bounty that has grown, or the score in modes without bounties.</summary>
    private long GetMerit(Player other) =>
        other.Bounty is { } bounty ? bounty - view.Core.GameModeConfig.ScoringBountyStart : view.Core.GetUserScore(other.UID);

    public void Update(float delta)
    {
        _jumpAge += delta;
        var score = CountsPoints && view.Core.GameModeConfig.ScoringShowPersonalScore == 1 ? (int)view.Core.GetUserScore(player.UID) : 0;
        if (score != _score)
            (_score, _points.Text) = (score, score.ToString(CultureInfo.InvariantCulture));
        var worth = player.Bounty ?? score;
        if (worth == _worth)
            return;
        if (player.Bounty is { } bounty && _worth != null)
            Jump(bounty >= 5 ? 3 : bounty >= 3 ? 2 : 1);
        _worth = worth;
        _reward = player.Bounty != null ? Pictures.Point(view.ColorOf(player)) : null;
        _text.Text = worth.ToString(CultureInfo.InvariantCulture);
    }

    public void NoteItem(ResPlayerTakeItemEventData taken)
    {
        if (!taken.IsSuccess || !CountsPoints || (EItemTakenEffect)(IngameItemTable.GetTableRow(taken.ItemID)?.ItemTakenEffect ?? 0) is not (> 0 and var cheer))
            return;
        // If an item has several effects, only the strongest one is shown.
        Jump(cheer.HasFlag(EItemTakenEffect.kLucky) ? 4 : cheer.HasFlag(EItemTakenEffect.kHuge) ? 3 : cheer.HasFlag(EItemTakenEffect.kBig) ? 2 : 1);
        if (cheer.HasFlag(EItemTakenEffect.kLucky) && player.IsMe)
            view.PlaySound("clover_lucky_effect", player.Position);
    }

    public void Draw(in Painter painter, Vector2 at)
    {
        if (!IsShown)
            return;
        var hasBoth = player.Bounty != null && _score > 0;
        at.X += view.Camera.ShiftInside(at.X, hasBoth ? 2 * Width : Width);
        if (hasBoth)
        {
            Draw(painter, at + new Vector2(Width / 2, 0), _counted, _points, 1);
            at.X -= Width / 2;
        }
        var done = MathF.Min(1, _jumpAge / JumpSeconds);
        var size = 1 + _jumpSize * MathF.Sin(done * MathF.PI) * (1 - done);
        if (Rank is > 0 and var rank)
        {
            at.Y += 0.06f;
            painter.Put(sprites.Ranks[rank - 1], at, Depth.Signs, order: -1, scale: size);
            painter.Write(_text, at, 1, size);
        }
        else
            Draw(painter, at, _reward ?? _counted, _text, size);
        for (var i = 0; i < _sparks && done < 1; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / _sparks);
            painter.Put(sprites.Star, at + new Vector2(sin, cos) * (0.3f + 0.4f * _jumpSize * MathF.Sqrt(done)), Depth.Signs, 1, 0.7f * (1 - done), 200 * done);
        }
    }

    private static TextLayout NewText() =>
        new() { Align = TextAlign.Center, Style = NameTag.Style with { Size = 0.25f, Color = Color.Parse("#FFD23F") } };

    private void Draw(in Painter painter, Vector2 at, Sprite? sign, TextLayout text, float size)
    {
        // Points lie on the colour of the team, except in modes that compare all players.
        if (sign == _counted && Style != ETopScorePlayerStylizingType.kTotallyTopPlayer)
        {
            var (left, right) = (0.2f + text.Size.X / 3, 0.18f + text.Size.X / 2);
            var color = GraphicConstant.Instance.GetTeamColor(view.ColorOf(player)).WithAlpha(0.8f);
            sprites.DrawPlate(painter, at + new Vector2((right - left) / 2, 0), left + right, color);
        }
        if (sign != null)
        {
            var scale = SignHeight / sign.Size.Y * size;
            painter.Put(sign, at - new Vector2((0.1f + text.Size.X / 3) * size, 0) - sign.Bounds.Center * scale, Depth.Signs, scale: scale);
        }
        painter.Write(text, at + new Vector2(0.12f * size, 0), 1, size);
    }

    /// <param name="strength">From 1 to 4.</param>
    private void Jump(int strength)
    {
        _jumpAge = 0;
        _jumpSize = 0.3f + 0.4f * strength;
        _sparks = 2 + 2 * strength;
    }
}

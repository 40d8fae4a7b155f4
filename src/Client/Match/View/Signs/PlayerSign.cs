using System.Globalization;
using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Items;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// Everything above a player's head: the team's sign, the name, the score, what the player has gained, and what other players can do.
/// </summary>
public sealed class PlayerSign(MatchView view, PlayerView shown, PlayerSprites sprites)
{
    /// <summary>The height of the name above the player's position, in cells.</summary>
    public const float NameY = 1.0f;
    public const float LineHeight = 0.27f;
    public const float TouchCallHeight = 1.6f * LineHeight;

    /// <summary>The height of the middle of a carried flag above the name.</summary>
    public const float FlagY = 0.55f;

    /// <summary>The width of the skill beside a name, and of a bad effect.</summary>
    private const float SkillWidth = 0.4f;

    /// <summary>The height of a carried flag above the name.</summary>
    private const float FlagHeight = 1.05f;

    /// <summary>How much higher a player's mark is while they carry a flag, so that it is above the flag.</summary>
    private const float OverFlag = 0.85f;

    /// <summary>A player outside the safe zone gets weaker step by step. After this number of steps the player is popped.</summary>
    private const float LastStep = 3;

    /// <summary>The gauge goes nine tenths of its way in this time. The beginning of a stalled line also shows for so long.</summary>
    private const float StepSeconds = 0.1f;

    /// <summary>The signs of a player who leaves the picture fade over this distance, in cells. Who stands beside the picture has none.</summary>
    private const float FadeOutside = 0.4f;

    // The latency in milliseconds from which the user's own connection is shown as slow and as bad.
    private const int SlowFrom = 151;
    private const int BadFrom = 301;

    private static readonly Color Gain = Color.Parse("#FFD23F");
    private static readonly Color Loss = Color.Parse("#FF8F9A");
    private static readonly Color Rescue = Color.Parse("#A9F09B");
    private static readonly Color Danger = Color.Parse("#FF5C6C");

    private readonly Player _player = shown.Player;
    private uint _score = view.Core.GetUserScore(shown.Player.UID);
    private (int Id, Sprite? Picture) _skill;

    /// <summary>How much higher than usual the signs are drawn. This follows <see cref="Lift"/> smoothly.</summary>
    private float _lift;

    /// <summary>The part of the gauge for a player outside the safe zone, and how long the user's line has stood still.</summary>
    private float _weakness, _stalledFor;
    private (bool, ETransparentState) _sight;

    public NameTag Name { get; } = new(view, shown.Player, sprites);
    public WorthSign Worth { get; } = new(view, shown.Player, sprites);

    /// <summary>The points that the player has lost.</summary>
    public RisingText Points { get; } = new();

    /// <summary>
    /// The points with what they are for. This text is too long to be beside the player, so it is above them, or below their feet where the
    /// clock would cover it.
    /// </summary>
    public RisingText Deed { get; } = new();

    public RisingText Item { get; } = new(seconds: 1);
    public EmojiBalloon Emoji { get; } = new(view);

    /// <summary>
    /// True while a skill hides all signs of the player. If several skills hide them, the match sets this again when one of them begins or
    /// ends.
    /// </summary>
    public bool IsHidden { get; set; }

    public bool IsShown => view.Players.ShowsSigns && !IsHidden && shown is { IsVisible: true, IsDead: false }
        && view.Fog.Shows(shown.Motion.Position) && (!view.IsRival(_player) || (shown.Disguise == null && !_player.HasGhostCapeBuff));

    /// <summary>The area that all signs together cover if the name is at its usual height. It is empty while they are hidden.</summary>
    internal Rect Area { get; private set; }

    /// <summary>How much higher than usual the signs have to be, so that they don't cover those of others.</summary>
    public float Lift { get; private set; }

    private Vector2 NamePlace => shown.Head + new Vector2(0, _lift + (shown.IsTrapped ? 0.1f : 0));

    /// <summary>If the clock or the scores would cover the name, the score or the flag of the player, the name and the score are drawn here.</summary>
    private Vector2 BelowFeet => shown.Place + PlayerView.Feet
        - new Vector2(0, 0.3f + (view.Camera.IsUnderClock(shown.Head) ? _lift : 0));

    private bool IsBelowFeet => view.Camera.IsUnderClock(NamePlace + new Vector2(0, _player.HasFlag ? FlagY : shown.IsWatched ? LineHeight : 0));

    private bool IsFriend => !_player.IsMe && view.Eyes != null && !view.IsRival(_player);

    private bool HasTouchCall => shown.IsTrapped && !_player.IsMe;

    private bool ShowsSkill => (IsFriend || _player.IsMe) && Name.IsShown && _skill.Picture != null;

    // The heights of the lines above the name, from the lowest to the highest. A line that isn't shown has none.
    private float CallHeight => HasTouchCall ? TouchCallHeight : 0;
    private float ArrowHeight => shown.IsWatched ? 1.6f * LineHeight : 0;
    private float BadHeight => shown.Buffs.HasBad ? 1.3f * LineHeight : 0;
    private float WorthHeight => !Worth.IsShown ? 0 : (Worth.Rank == 1 ? 2.1f : 1.2f) * LineHeight;

    /// <summary>The height of the name and all lines above it. A carried flag doesn't count.</summary>
    private float Height => LineHeight + CallHeight + ArrowHeight + BadHeight + WorthHeight;

    /// <param name="ease">The part of the way that the signs go now, from 0 to 1.</param>
    internal void Rise(float lift, float ease)
    {
        Lift = lift;
        _lift += (lift - _lift) * ease;
    }

    public void Update(float delta)
    {
        Name.Update();
        Worth.Update(delta);
        Points.Update(delta);
        Deed.Update(delta);
        Item.Update(delta);
        var sight = (shown.IsTrapped, shown.CurrentTransparentState);
        if (sight != _sight)
            Item.End();
        _sight = sight;
        _stalledFor = _player.IsMoveStalled ? _stalledFor + delta : 0;
        _weakness = _player.MagneticFieldStepProgress <= 0 ? 0
            : float.Lerp(MathF.Min(1, _player.MagneticFieldStepProgress / LastStep), _weakness, MathF.Pow(0.1f, delta / StepSeconds));
        Emoji.Update(delta);
        if (_skill.Id != _player.SuperSkillId)
            _skill = (_player.SuperSkillId, _player.SuperSkillId > 0 ? Pictures.Skill(_player.SuperSkillId) : null);
        Area = !IsShown ? default
            : new Rect(shown.Head.X - Name.Width / 2, shown.Head.Y, Name.Width + (ShowsSkill ? SkillWidth : 0), Height);
    }

    /// <summary>Shows an item that the player keeps after the match. Only the user sees this, and only for their own player.</summary>
    public void ShowGain(AcquiredItemEventdata gain)
    {
        if (_player.IsMe && gain.Count > 0 && ItemTable.GetTableRow(gain.ItemID) != null)
            Item.Show(string.Create(CultureInfo.InvariantCulture, $" +{gain.Count}"), Gain, ItemPicture(gain.ItemID));
    }

    public void NoteScore(ScoreInfoEventData scores)
    {
        var (before, now) = (_score, _score = scores.GetUserScore(_player.UID));
        if (now == before || !view.IsRecent(scores))
            return;
        if (now < before)
            Points.Show(string.Create(CultureInfo.InvariantCulture, $"-{before - now}"), Loss);
        else if (scores.ScoreChangeReason != ScoreChangeReason.SCR_UNKNOWN)
            Deed.Show(I18N.Format($"ZOMBIE:WORD_{scores.ScoreChangeReason}", now - before), ColorOf(scores.ScoreChangeReason));
    }

    public void Draw(in Painter shared)
    {
        var outside = view.Camera.DistanceTo(shown.Motion.Position);
        if (!IsShown || outside >= FadeOutside)
            return;
        var behind = outside == 0 ? shared.AboveFrame() : shared.Faded(1 - outside / FadeOutside);
        var painter = shown.IsWatched ? behind.InFront() : behind;
        // The crown of the best players is above their number.
        var (name, below) = (NamePlace, BelowFeet - new Vector2(0, Worth.Rank > 0 ? LineHeight : 0));
        var top = name + new Vector2(0, LineHeight);
        if (IsBelowFeet)
            (name, top, below) = (BelowFeet, shown.Head, below - new Vector2(0, LineHeight));
        var skillWidth = ShowsSkill ? SkillWidth : 0;
        DrawNameLine(painter, name + new Vector2(view.Camera.ShiftInside(name.X + skillWidth / 2, Name.Width + skillWidth), 0));
        DrawMark(behind, top);
        var line = top + new Vector2(0, CallHeight + ArrowHeight + (_player.HasFlag ? FlagHeight : 0));
        if (shown.Buffs.HasBad)
            shown.Buffs.DrawBad(painter, line + new Vector2(view.Camera.ShiftInside(line.X, SkillWidth), 0.04f));
        line.Y += BadHeight;
        Worth.Draw(painter, view.Camera.IsUnderClock(line) ? below : line);
        // The user's own points rise beside the arrow, because others may stand beside the user. They are on the left, because a popped rival's
        // emoji is on the right.
        if (shown.IsWatched && !IsBelowFeet)
            Points.Draw(painter, top + new Vector2(-0.35f, 0.1f), side: -1);
        else
            Points.Draw(painter, shown.Head + new Vector2(0.45f, -0.75f), side: 1);
        var rise = new Vector2(0, RisingText.Rise);
        var deed = view.Camera.IsUnderClock(line + rise) ? below - rise : line + new Vector2(0, 0.2f);
        Deed.Draw(painter, deed + new Vector2(view.Camera.ShiftInside(deed.X, Deed.Width), 0));
        // The text about the points is in the same place.
        Item.Draw(painter, top + new Vector2(0, Deed.Text == null ? 0.65f : 1.05f));
        DrawEmoji(behind);
    }

    /// <summary>Draws the player's emoji. It is the only sign that a popped player still has.</summary>
    public void DrawEmoji(in Painter painter, float alpha = 1)
    {
        if (view.Players.ShowsSigns && view.Fog.Shows(shown.Motion.Position))
            Emoji.Draw(painter, shown.Head + new Vector2(0.5f, 0.1f), alpha);
    }

    private static Sprite? ItemPicture(int itemId) => JOVResources.Load<Sprite>($"UI/Commons/Unclassified/image/slice/{itemId}");

    private static Color ColorOf(ScoreChangeReason reason) => reason switch
    {
        ScoreChangeReason.SCR_SAVE => Rescue,
        ScoreChangeReason.SCR_SURVIVE or ScoreChangeReason.SCR_HUMAN_SURVIVAL => Gain,
        _ => Loss,
    };

    private void DrawNameLine(in Painter painter, Vector2 at)
    {
        Name.Draw(painter, at);
        var beside = at + new Vector2(Name.Width / 2 + 0.2f, 0);
        if (ShowsSkill)
        {
            DrawSkill(painter, _skill.Picture!, beside);
            beside.X += SkillWidth;
        }
        if (_player is { IsMe: true, Role.P2PLatency: >= SlowFrom and var delay })
            painter.Put(delay >= BadFrom || _stalledFor is > 0 and <= StepSeconds ? sprites.PingBad : sprites.PingMedium, beside, Depth.Signs);
        if (_player.IsSaveBonusActive)
            painter.Put(view.Art.Item("speed"), at - new Vector2(Name.Width / 2 + 0.2f, 0.03f * MathF.Sin(view.Time * 12)), Depth.Signs, scale: 0.5f);
        if (_weakness > 0)
            painter.Bar(at - new Vector2(0, 0.2f), _weakness, Danger);
    }

    /// <summary>Draws the call to touch a trapped player, and the arrow above the player whom the user steers or watches.</summary>
    private void DrawMark(in Painter painter, Vector2 at)
    {
        var over = at + new Vector2(0, _player.HasFlag ? OverFlag : 0);
        // In the top row of the picture the mark is on the player or their bubble, not on the frame or the clock.
        var free = over with { Y = MathF.Min(over.Y, view.Camera.FreeTopAt(at.X) - TouchCallHeight) };
        if (HasTouchCall)
            sprites.DrawTouchCall(painter, free, IsFriend, view);
        // Two arrows at one place would look like one.
        if (shown.IsWatched && !view.Guides.HasArrowAt(over + new Vector2(0, LineHeight)))
            // In the top row, names and scores are below the feet. There, the arrow of the player below is large enough to be seen behind them.
            painter.Put(sprites.Arrow, free + new Vector2(0, CallHeight + 0.04f + 0.05f * MathF.Sin(view.Time * 6)), Depth.Signs, order: -2, scale: 1.7f);
    }

    /// <summary>Draws the player's super skill as a small button. It is dim until the skill is ready.</summary>
    private void DrawSkill(in Painter painter, Sprite skill, Vector2 at)
    {
        var isReady = _player.TryGetSkillAvailability(_player.SuperSkillId, out _, out var charged) && charged >= 1;
        painter.Put(isReady ? sprites.SkillReady : sprites.SkillDim, at, Depth.Signs);
        painter.Put(skill, at, Depth.Signs, order: 2, scale: 0.26f / MathF.Max(skill.Size.X, skill.Size.Y), alpha: isReady ? 1 : 0.45f);
    }
}

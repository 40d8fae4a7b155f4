/*
 * Lays out and draws the texts, pictures and bars around a player's name. Update ages the two
 * passing messages, the gain and the called skill, and turns a rise in score into a gain. ShowGain
 * and Call start a message by setting its age to zero, and Draw shows it until its time is over.
 * Draw builds upwards from line, moving it on for each sign that takes up room, and reads the
 * player's present state each time.
 */
using System.Globalization;
using System.Numerics;
using Kiv.Client.Hud;
using Kiv.Client.View.Map;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Text;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;
using Kiv.Tables.Texts;
using SortKey = Kiv.Engine.Drawing.SortKey;

namespace Kiv.Client.View.Players;

/// <summary>What floats over a player's head: its team's sign and name, what it is worth, and what to do about it.</summary>
public sealed class PlayerSign
{
    /// <summary>From the player's position to its name.</summary>
    public const float NameY = 1.0f;

    private const float SignWidth = 0.2f;
    /// <summary>
    /// PlayerPart also uses this as the distance between names it stacks.
    /// </summary>
    public const float LineHeight = 0.27f;
    private const float GainSeconds = 1;
    private const float CallSeconds = 1.3f;

    /// <summary>Steps of exhaustion outside the field after which a player is popped.</summary>
    private const float LastStep = 3;

    private static readonly TextStyle NameStyle = TextStyle.Default with
    {
        Size = 0.215f, Weight = FontWeight.Bold, Outline = 0.036f, OutlineColor = Color.Parse("#3B2A6B"),
    };

    private static readonly TextStyle OwnNameStyle = NameStyle with { Color = Color.Parse("#FFF3B0") };
    private static readonly TextStyle NumberStyle = NameStyle with { Size = 0.24f, Color = Color.Parse("#FFD23F") };
    private static readonly Color Ready = Color.Parse("#FFD23F");
    private static readonly Color Plate = Color.Parse("#5A43A8");
    private static readonly Color Well = Color.Parse("#3B2A6BC0");
    private static readonly Color Danger = Color.Parse("#FF5C6C");

    private readonly MatchView _view;
    private readonly Player _player;
    private readonly PlayerSprites _sprites;
    private readonly TextLayout _name;
    private readonly TextLayout _worth = new() { Align = TextAlign.Center, Style = NumberStyle };
    private readonly TextLayout _gain = new() { Align = TextAlign.Center, Style = NumberStyle with { Size = 0.34f } };
    private readonly TextLayout _call = new() { Align = TextAlign.Center, Style = NameStyle with { Size = 0.26f } };
    private readonly Sprite? _skill;
    /// <summary>
    /// Holds the number that _worth was last set to. DrawWorth is called only for numbers above 0,
    /// so -1 makes the first one count as new.
    /// </summary>
    private int _shownWorth = -1;
    /// <summary>
    /// Null until the first Update, so points a player already has then do not fly up as a gain.
    /// </summary>
    private int? _score;
    /// <summary>
    /// Starts at its end, as _callAge does, so nothing shows before the first message.
    /// </summary>
    private float _gainAge = GainSeconds;
    private Sprite? _called;
    private float _callAge = CallSeconds;

    public PlayerSign(MatchView view, Player player, PlayerSprites sprites)
    {
        (_view, _player, _sprites) = (view, player, sprites);
        // A name may hold whatever its owner typed.
        _name = new TextLayout { Markup = false, Align = TextAlign.Center, Style = player.IsMe ? OwnNameStyle
            : NameStyle, Text = view.Options.Names.GetValueOrDefault(player.UID, "") };
        _skill = player.SuperSkillId > 0 ? Pictures.Skill(player.SuperSkillId) : null;
    }

    public void Update(float delta)
    {
        _gainAge += delta;
        _callAge += delta;
        var score = (int)_view.Core.GetUserScore(_player.UID);
        // Only a rise is shown: 10 to 13 gives +3, while 13 to 8 is merely remembered as the new
        // base.
        if (_score is { } before && score > before)
        {
            ShowGain((uint)(score - before));
        }
        _score = score;
    }

    /// <summary>A number that flies up: points, or things gained.</summary>
    public void ShowGain(uint count)
    {
        _gain.Text = string.Create(CultureInfo.InvariantCulture, $"+{count}");
        _gainAge = 0;
    }

    /// <summary>The sign of a skill that was just used; friends read its name, too.</summary>
    public void Call(int skillId)
    {
        // Without a row for the skill or its description the previous call simply runs on.
        if (SkillTable.GetTableRow(skillId) is not { } skill || SkillDescriptionTable.GetTableRow(skill.SkillDescriptionID) is not { } description)
            return;
        _called = Pictures.Skill(skillId);
        // Rivals get an empty text, which also clears the name left from an earlier call.
        _call.Text = _player.IsMe || _view.Core.GetTeamState(_player.Team) == ETeamState.kAlly ? I18N.Get(description.Name) : "";
        _callAge = 0;
    }

    /// <param name="middle">Where the name stands.</param>
    /// <param name="line">Where the rest begins, upwards.</param>
    public void Draw(in Painter painter, Vector2 middle, Vector2 line, bool isTrapped)
    {
        var isFriend = !_player.IsMe && _view.Core.GetTeamState(_player.Team) == ETeamState.kAlly;
        // Sign and name are centred as one. For a name 0.8 wide half is 0.5: the sign's middle
        // lies at -0.4 and the name's at 0.1, so the name spans -0.3 to 0.5.
        var half = (_name.Size.X + SignWidth) / 2;
        painter.Put(_sprites.Teams[MatchArt.Team(_player.Team)], middle - new Vector2(half - SignWidth / 2, 0), Depth.Signs);
        Write(painter, _name, middle + new Vector2(SignWidth / 2, 0), 1);
        if (isFriend && _skill != null && IsSkillReady)
            DrawSkill(painter, _skill, middle + new Vector2(half + 0.22f, 0));

        // Kept before line moves, so the call and the gain start at the same height with or
        // without an arrow or trap sign.
        var top = line;
        // Tested before the trap, so one's own player keeps the arrow while trapped, unless it has
        // the flag.
        if (_player.IsMe && !_player.HasFlag)
        {
            painter.Put(_sprites.Arrow, line + new Vector2(0, 0.02f + 0.05f * MathF.Sin(_view.Time * 6)), Depth.Signs);
            line.Y += LineHeight;
        }
        else if (isTrapped)
        {
            // Free friends, pop the others: both by a touch.
            painter.Put(isFriend ? _sprites.Heart
                : _sprites.Pop, line + new Vector2(0, 0.08f), Depth.Signs, scale: (isFriend ? 1.1f : 0.4f) * (1 + 0.15f * MathF.Sin(_view.Time * 9)));
            line.Y += 1.4f * LineHeight;
        }
        // The pattern rejects null as well as 0 and less. Whoever has the flag shows no worth.
        if (!_player.HasFlag && FindWorth() is > 0 and var worth)
            DrawWorth(painter, line, worth);
        // Progress is counted in steps: 1.5 of 3 fills half the bar, and DrawBar clamps whatever
        // exceeds the last step.
        if (_player.MagneticFieldStepProgress > 0)
            DrawBar(painter, middle - new Vector2(0, 0.2f), _player.MagneticFieldStepProgress / LastStep, Danger);
        if (_callAge < CallSeconds)
            DrawCall(painter, top + new Vector2(0, 0.35f));
        // Rises and fades with age: after half a second it is 0.48 above top with an alpha of
        // 0.75.
        if (_gainAge < GainSeconds)
            Write(painter, _gain, top + new Vector2(0, 0.23f + 0.5f * _gainAge), 1 - _gainAge * _gainAge);
    }

    /// <summary>A friend's great skill, once it can be used: a small button beside the name.</summary>
    private static void DrawSkill(in Painter painter, Sprite skill, Vector2 at)
    {
        painter.Fill(Rect.Around(at, new Vector2(0.38f)), Ready, Depth.Signs);
        painter.Fill(Rect.Around(at, new Vector2(0.32f)), Plate, Depth.Signs, 1);
        // Dividing by the longer side fits a picture of any shape into 0.27, inside the plate of
        // 0.32.
        painter.Put(skill, at, new Vector2(0.27f / MathF.Max(skill.Size.X, skill.Size.Y)), Depth.Signs, 2, 0, Look.Plain);
    }

    private void DrawCall(in Painter painter, Vector2 at)
    {
        var size = _callAge < 0.25f ? JOVEasing.BackOut(_callAge, 0.3f, 0.7f, 0.25f) : 1;
        // Full until 1 second, then fading over the last 0.3: at 1.15 seconds alpha is 0.5.
        var alpha = Math.Clamp((CallSeconds - _callAge) / 0.3f, 0, 1);
        var look = new Look(Color.White.WithAlpha(alpha));
        // The soft back is optional; the call is drawn without it if the sprite is null.
        if (_sprites.Soft is { } back)
            painter.Put(back, at, new Vector2(1.5f * size) / back.Size, Depth.Signs, 4, 0, new Look(Well.WithAlpha(0.8f * alpha)));
        if (_called != null)
            painter.Put(_called, at, new Vector2(0.72f * size / _called.Size.Y), Depth.Signs, 5, 0, look);
        Write(painter, _call, at + new Vector2(0, 0.52f), alpha);
    }

    /// <summary>
    /// A skill whose availability cannot be had counts as not ready.
    /// </summary>
    private bool IsSkillReady => _player.TryGetSkillAvailability(_player.SuperSkillId, out _, out var ready) && ready >= 1;

    /// <summary>The price on its head, or its points where every player counts its own.</summary>
    private int? FindWorth() => _player.Bounty
        ?? (_view.Core is { Type: EGameModeType.kClover or EGameModeType.kScoring, GameModeConfig.ScoringShowPersonalScore: 1 } ? _score : null);

    private void DrawWorth(in Painter painter, Vector2 at, int worth)
    {
        // The text is set only when the number changes, since this runs with every Draw.
        if (worth != _shownWorth)
            _worth.Text = worth.ToString(CultureInfo.InvariantCulture);
        _shownWorth = worth;
        painter.Put(_sprites.Star, at - new Vector2(0.14f, 0), Depth.Signs, scale: 0.8f);
        Write(painter, _worth, at + new Vector2(0.12f, 0), 1);
    }

    /// <param name="share">From 0 to 1.</param>
    public static void DrawBar(in Painter painter, Vector2 middle, float share, Color color)
    {
        // The dark plate extends Rim beyond the bar on each side. The bar fills from the left: a
        // share of 0.5 covers 0.45 of the 0.9. PlayerTrap draws its remaining time with this, too.
        const float Width = 0.9f, Height = 0.09f, Rim = 0.03f;
        painter.Fill(Rect.Around(middle, new Vector2(Width + 2 * Rim, Height + 2 * Rim)), Well, Depth.Signs);
        painter.Fill(new Rect(middle.X - Width / 2, middle.Y - Height / 2, Width * Math.Clamp(share, 0, 1), Height), color, Depth.Signs, 1);
    }

    /// <summary>
    /// The layout draws through the renderer itself, so the place goes in as a translation and the
    /// depth as a sort key.
    /// </summary>
    private static void Write(in Painter painter, TextLayout text, Vector2 at, float alpha) =>
        text.Draw(painter.Renderer, default, Matrix3x2.CreateTranslation(at), new SortKey(Layers.Default, Depth.Signs, 3), Color.White.WithAlpha(alpha));
}

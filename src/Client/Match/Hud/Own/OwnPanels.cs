using System.Numerics;
using Kiv.Simulation.Players;
using static Kiv.Client.Ui.ProxyData.JOVRectTransformField;

namespace Kiv.Client.Match;

/// <summary>
/// The panels that every match shows for the user's own player, no matter which parts its mode lists: stats, goal, role, hints and the
/// countdown after a pop.
/// </summary>
public sealed class OwnPanels : IDisposable
{
    private const float RoleSeconds = 4;

    /// <summary>
    /// How far the lower edge of the hints is below the top of the screen while they are at the top. The first value leaves room for one
    /// line of news. If the news takes more room, the second value is added to its height instead.
    /// </summary>
    private const float HintsBelowTop = 196, HintsBelowNews = 172;

    /// <summary>How far the news is below the top of the screen, and how far it moves aside for the user's player.</summary>
    private const float NewsBelowTop = 74, NewsAside = 240;

    /// <summary>The room for the hints below the news while it is at the lower edge.</summary>
    private const float NewsAboveBottom = 56;

    /// <summary>
    /// The news covers a player within these distances of its middle and of its lower edge. It returns to the middle a little later.
    /// </summary>
    private const float NewsHalfWidth = 220, FigureHeight = 75, NewsSlack = 40;

    private readonly HudToken _token;
    private readonly PlayerStatsView _stats;
    private readonly OwnPlayerEffects _effects;
    private readonly RebirthUI? _rebirth;
    private readonly ModeGoal? _goal;
    private readonly HowToPlay? _howTo;
    private (string? Role, int Score)? _told;
    private float _roleLeft;
    private bool _areHintsUp, _hadTip, _hasRoleFace;
    private float _hintsBelowTop, _newsAside;
    private Vector2 _newsPlace = new(0, -NewsBelowTop);

    public OwnPanels(HudToken token, ISuperSkillChoice? superSkills, bool explains)
    {
        _token = token;
        _stats = new PlayerStatsView(token.Info.PlayerStatsViewHolder.Open<ProxyData_IngameStatsView>(), () => token.Watched, token.View);
        _effects = new OwnPlayerEffects(token);
        // In a replay there is no countdown for the user.
        _rebirth = token.PadView == null ? null : new RebirthUI(token, superSkills);
        if (explains)
        {
            _goal = new ModeGoal(token.Core);
            _howTo = token is { PadView: { } pad, Core.MyPlayer: { } me } ? new HowToPlay(token, me, pad.Config.Keys) : null;
        }
        IsActivated = false;
    }

    public bool ShowsStats { get; set; } = true;

    public bool IsActivated
    {
        get;
        set
        {
            field = value;
            (value && ShowsStats ? _token.Info.PlayerStatsViewHolder.Activate : _token.Info.PlayerStatsViewHolder.Inactivate)();
            if (!value)
                _rebirth?.Hide();
            Update(0);
        }
    }

    /// <summary>Call this once a frame, after the match has been updated.</summary>
    public void Update(float delta)
    {
        var me = IsActivated && _token.PadView != null ? _token.Core.MyPlayer : null;
        _stats.Update();
        _effects.Update(me);
        _rebirth?.Update(delta);
        _token.Info.SkillInfoPopupActive.Value = me != null && _token.View.Tasks.ShowsChargingGuide
            && _token.PadView is { IsArmed: false } && !_token.Info.HintActive;
        _howTo?.Update(IsActivated);
        PlaceNews();
        PlaceHints();
        if (_goal != null)
            ShowGoal(_goal, _token.Core.MyPlayer, delta);
    }

    public void Dispose()
    {
        _effects.Update(null);
        _stats.Dispose();
        _rebirth?.Dispose();
        _howTo?.Dispose();
    }

    /// <summary>Moves the news aside while it would cover the user's player in the middle.</summary>
    private void PlaceNews()
    {
        var (view, news) = (_token.View, _token.Info.NewsPlace);
        var place = view.Watcher is { } me ? view.ToCanvas(me.Position) : default;
        var lowest = view.Host.Screen.CanvasSize.Y / 2 - NewsBelowTop - news.GetRect().Height - FigureHeight;
        var aside = place.Y <= lowest || Math.Abs(place.X) > NewsHalfWidth + NewsSlack ? 0
            : Math.Abs(place.X - _newsAside) > NewsHalfWidth ? _newsAside
            : place.X > 0 ? -NewsAside : NewsAside;
        _newsAside = aside;
        // The card about a new role is so wide that it would cover the ranking at the side. It moves to the lower edge instead.
        var newsPlace = aside != 0 && _token.Info.RoleActive
            ? new Vector2(0, news.GetRect().Height + NewsAboveBottom - view.Host.Screen.CanvasSize.Y) : new Vector2(aside, -NewsBelowTop);
        if (newsPlace == _newsPlace)
            return;
        _newsPlace = newsPlace;
        news.SetValue(ERectTransformCommand.kAnchorPosition, newsPlace);
    }

    /// <summary>
    /// Places the hints at the lower edge of the screen. They move up below the news while they would cover the user's player or a trapped
    /// player, or while the user waits to return.
    /// </summary>
    private void PlaceHints()
    {
        var (view, info) = (_token.View, _token.Info);
        var upper = MathF.Max(HintsBelowTop, HintsBelowNews + info.NewsPlace.GetRect().Height);
        // Hints that the user is reading stay at the top, unless they cover the user's player there.
        var wouldHideMe = view.Watcher is { } me && view.IsBehindHints(me, view.Host.Screen.CanvasSize.Y - upper, wasBehind: !_areHintsUp);
        // On a large board, the hints lie on its frame and cover nobody.
        _areHintsUp = _rebirth is { IsActivated: true } || !view.Camera.IsFramed && (view.IsWatcherLow(_areHintsUp)
            || !wouldHideMe && (view.IsAnyoneTrappedLow(_areHintsUp) || _areHintsUp && _hadTip && info.HasTutorialTip));
        _hadTip = info.HasTutorialTip;
        var belowTop = _areHintsUp ? upper : 0;
        if (belowTop == _hintsBelowTop)
            return;
        _hintsBelowTop = belowTop;
        var (place, edge) = (info.HintsPlace, new Vector2(0.5f, _areHintsUp ? 1 : 0));
        place.SetValue(ERectTransformCommand.kAnchorMin, edge);
        place.SetValue(ERectTransformCommand.kAnchorMax, edge);
        place.SetValue(ERectTransformCommand.kAnchorPosition, new Vector2(0, -belowTop));
    }

    private void ShowGoal(ModeGoal goal, Player? me, float delta)
    {
        var info = _token.Info;
        _roleLeft -= delta;
        info.GoalActive.Value = IsActivated && goal.Mode != null && !_token.HasEscaped;
        info.RoleActive.Value = IsActivated && _roleLeft > 0;
        // The portrait takes a moment to change its clothes.
        if (info.RoleActive && _hasRoleFace)
            info.RolePicture.Value = _stats.Portrait;
        var role = goal.GetRole(me, areExitsOpen: _token.View.Spitters.OpenDoors.Count > 0);
        // In tag, a popped player is told their role again when they come back, because hunters then have to wait once more. A player who joins the
        // match while popped has no task yet and gets one.
        if (_told is { } told && goal.Kind == "TAG" && me?.State is Player.PlayerDeadState)
            _told = told with { Role = null };
        else if ((role, goal.Score) != _told)
        {
            (info.GoalTask.Value, info.GoalEnd.Value) = (goal.GetTask(role), goal.GetEnd(role));
            info.GoalIcon.Value = role is ModeGoal.Escaping or ModeGoal.Guarding ? _token.View.Spitters.DoorPicture : goal.Icon;
            if (me != null && _told is var (before, _) && role != before)
                ShowRole(role == ModeGoal.Guarding && before != ModeGoal.Hunter ? ModeGoal.Hunter : role);
            _told = (role, goal.Score);
        }
    }

    /// <summary>
    /// Shows a card about the player's new role if the role has a text. Otherwise the card of the previous role disappears at once.
    /// </summary>
    private void ShowRole(string? role)
    {
        var (info, key) = (_token.Info, $"GOAL:ROLE_{role}");
        _roleLeft = I18N.Contains(key) ? RoleSeconds : 0;
        if (_roleLeft == 0)
            return;
        (info.RoleName.Value, info.RoleText.Value) = (I18N.Get(key), I18N.Get($"{key}_TEXT"));
        _hasRoleFace = role is not (ModeGoal.Crowned or ModeGoal.Escaping or ModeGoal.Guarding);
        info.RolePicture.Value = info.GoalIcon.Value;
    }
}

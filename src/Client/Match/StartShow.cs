using System.Collections;
using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;
using static Kiv.Client.Match.GameViewServant;
using Command = Kiv.Client.Ui.ProxyData.JOVRectTransformField.ERectTransformCommand;

namespace Kiv.Client.Match;

/// <summary>
/// The start of a match. It shows the whole board with a light on the user's player, the rule of the mode, the arrival of the players and
/// the countdown. In a game of tag, a scene with the first hunter replaces the light, but not in a replay. The players' names appear at its
/// end.
/// </summary>
public sealed class StartShow(HudToken token) : IDisposable
{
    public const float CountdownSeconds = 3;

    private const float BoardAlone = 0.5f, EndSeconds = 0.9f, GoSeconds = 2;

    /// <summary>The distance between the rule and the middle of the screen, in units of the interface.</summary>
    private const float RuleOffset = 215;

    private ProxyData_StartShow _model = null!;
    private ZombieCutsceneStart? _cutscene;
    private Routine? _fading;

    /// <summary>Raised after each step has been shown. The value is the name of the step in <see cref="GameViewServant"/>.</summary>
    public event Action<string>? OnStep;

    /// <summary>Whether the rule of the mode is shown. Lessons switch this off.</summary>
    public bool ShowsRule { get; set; } = true;

    /// <summary>Runs the sequence until "Go!". If there is less time than the whole sequence needs, its first steps are skipped.</summary>
    public IEnumerator Run(float seconds = CountdownSeconds)
    {
        Open(seconds);
        var steps = new Queue<(float Left, string Name)>(new[]
        {
            (float.PositiveInfinity, EM_SHOWMAP), (Math.Max(seconds, CountdownSeconds) - BoardAlone, EM_SHOWCHARACTERS),
            (3, EM_COUNT3), (2, EM_COUNT2), (1, EM_COUNT1),
        }.OrderByDescending(static step => step.Item1));
        for (var left = seconds; left > 0; left = CountDown(left))
        {
            while (steps.TryPeek(out var step) && step.Left >= left)
            {
                steps.Dequeue();
                // In a short countdown or after a long frame, the second of this number may already be over.
                if (step.Name is EM_SHOWMAP or EM_SHOWCHARACTERS || step.Left < left + 1)
                    Show(step.Name);
            }
            FollowPlayer();
            yield return null;
        }
        // Without a countdown, or after a long frame, there was no "1", which moves the camera.
        if (steps.Count > 0)
            GoToPlayer();
        Show(EM_SHOWMESHES);
        token.Info.WinningRuleActive.Value = false;
        _cutscene?.End();
        if (seconds > 0)
        {
            token.View.Players.ShowsSigns = true;
            Show(EM_GAMESTART);
        }
        _fading = token.View.Host.StartRoutine(Close());
    }

    /// <summary>
    /// Returns the seconds until the start after this frame. A server doesn't wait for a player whose frame takes long, so in an online
    /// match its clock counts.
    /// </summary>
    public float CountDown(float left) => token.Core is RemoteGameCore { IsGameStartedServerWallclockSpecified: true } core
        ? core.PlayStart - core.UnbufferedCurrentTime : left - token.View.Host.Clock.Delta;

    public void Dispose()
    {
        _fading?.Stop();
        DisposableHelper.Emptify(ref _cutscene);
        token.Info.WinningRuleActive.Value = false;
        token.Info.StartShowHolder.Unload();
    }

    private void Open(float seconds)
    {
        Dispose();
        var (info, goal) = (token.Info, new ModeGoal(token.Core));
        _model = info.StartShowHolder.Open<ProxyData_StartShow>();
        info.WinningRule.Value = goal.Rule;
        info.GameModeIcon.Value = goal.Icon;
        info.WinningRuleActive.Value = ShowsRule && goal.Mode != null;
        if (token.Core.ScoringMatchType == ScoringMatchType.SMT_ZOMBIE && token.PadView != null && seconds > 0)
        {
            var templates = new TemplateFactory(token.View.Host.Resources, typeof(ZombieCutsceneStart).Assembly, typeof(SpriteRenderer).Assembly);
            _cutscene = templates.Create(ZombieCutsceneStart.TEMPLATE_PATH)!.Get<ZombieCutsceneStart>()!;
            _model.Cutscene.SetObject(_cutscene.Object);
            _model.Cutscene.RefreshOrders();
        }
        _model.LightShown.Value = _cutscene == null && token.Core.MyPlayer != null && seconds > 0 && !token.View.Options.KeepsWholeBoard;
        // If several people play here, names and arrows show them from the start where they are, in place of the light.
        if (seconds > 0 && !token.View.Options.KeepsWholeBoard)
            token.View.Players.ShowsSigns = false;
    }

    /// <summary>
    /// Keeps the light on the player while the camera moves. The text with the rule stays in the other half of the screen.
    /// </summary>
    private void FollowPlayer()
    {
        var place = token.Core.MyPlayer?.Position;
        if (place != null)
            SpotLightMoveTo(token.View, place.Value, _model.Light);
        var seen = place == null ? Vector2.Zero : token.View.ToCanvas(place.Value);
        var rule = new Vector2(0, token.View.Options.KeepsWholeBoard ? FindFreeHeight() : seen.Y > RuleOffset / 3 ? -RuleOffset : RuleOffset);
        token.Info.WinningRulePlace.SetValue(Command.kAnchorPosition, rule);
        // On a large board the player may be in the middle of the screen. The countdown then moves, so that it doesn't cover the player.
        _model.CountPlace.SetValue(Command.kAnchorPosition, rule.Y == 0 ? new Vector2(0, -RuleOffset)
            : place != null && seen.Length() < RuleOffset * 0.6f ? -rule : Vector2.Zero);
        _model.CutscenePlace.SetValue(Command.kAnchorPosition, new Vector2(seen.X > 0 ? -RuleOffset : RuleOffset, 0));
    }

    /// <summary>Returns the height at which the rule is farthest from all people who play on this screen.</summary>
    private float FindFreeHeight()
    {
        var people = token.Core.Players.Where(token.View.IsPlayedHere).Select(player => token.View.ToCanvas(player.Position).Y).ToList();
        return new[] { RuleOffset, -RuleOffset, 0 }.MaxBy(height => people.Min(person => Math.Abs(person - height)));
    }

    private void Show(string step)
    {
        var isCount = step is EM_COUNT3 or EM_COUNT2 or EM_COUNT1;
        if (step == EM_COUNT3 && _cutscene != null)
            _cutscene.StartCountdown();
        else if (!isCount || _cutscene is not { IsCounting: true })
            ShowGameStartEffect(step, token.View);
        if (step == EM_COUNT1)
            GoToPlayer();
        if (isCount || step == EM_GAMESTART)
        {
            _model.Count.Value = isCount ? step[^1..] : I18N.Get("INGAMEUI:WORD_GO");
            _model.Animator.SendTriggerCondition(isCount ? "Count" : "Go");
        }
        OnStep?.Invoke(step);
    }

    /// <summary>Moves the camera to the player before "Go!", so that it doesn't move any more when the match starts.</summary>
    private void GoToPlayer()
    {
        if (token.View.Options.StartsWithWholeBoard)
            token.View.Camera.ReturnToPlayer();
    }

    private IEnumerator Close()
    {
        yield return Wait.Seconds(EndSeconds);
        OnStep?.Invoke(EM_END);
        yield return Wait.Seconds(GoSeconds - EndSeconds);
        token.Info.StartShowHolder.Unload();
    }
}

public sealed class ProxyData_StartShow : ProxyData
{
    public readonly AnimatorField Animator = new();
    public readonly StringField Count = new();
    public readonly BoolField LightShown = new();
    public readonly JOVRectTransformField Light = new(), CountPlace = new();
    public readonly ObjectAnchorField Cutscene = new();
    public readonly JOVRectTransformField CutscenePlace = new();
}

/*
 * Shows the screens of a minigame and waits for the input that closes its results. MinigameUI
 * opens the slot and must exist first, because the loading, countdown, clock and result classes
 * open their views in its holders. The clock is more than a display: games poll its SecondsLeft
 * and IsOver to decide when a match ends. Its time must be set before the timer is started.
 */
using System.Collections;
using Kiv.Client.Match;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Minigames;

/// <summary>The slot that contains all screens of a minigame. Disposing this object closes them.</summary>
public sealed class MinigameUI : IDisposable
{
    private readonly CompositeDisposable _subscriptions = [];

    public ProxyData_MinigameUI Holders { get; } = KivUIs.Instance.Open<ProxyData_MinigameUI>(UISlotType.kMinigame_MinigameUI);

    public void ShowScore(Observable<int> score)
    {
        var view = Holders.CurrentScoreUIHolder.Open<ProxyData_MinigameCurrentScoreUI>();
        view.VisualActive.Value = true;
        // A ReactiveProperty sends its current value on subscription, so the label is filled at
        // once and then follows each change.
        _subscriptions.Add(score.Subscribe(value => view.ScoreLabel.Value = $"{value}"));
    }

    public void ShowLife(Observable<int> life)
    {
        var view = Holders.LifeUIHolder.Open<ProxyData_MinigameLifeUI>();
        view.VisualActive.Value = true;
        _subscriptions.Add(life.Subscribe(value => view.LifeCountLabel.Value = $"{value}"));
    }

    public void Dispose()
    {
        // The subscriptions end first, so that no late value is written to a screen that is
        // already unloaded.
        _subscriptions.Dispose();
        KivUIs.Instance.UnloadUI(Holders);
    }
}

/// <summary>
/// The loading screen is visible from construction until Dispose, which only hides it. The view
/// itself is unloaded together with the slot of MinigameUI.
/// </summary>
public sealed class MinigameLoadingUI : IDisposable
{
    private readonly ProxyData_MinigameLoadingTutorial _view;

    public MinigameLoadingUI(MinigameUI screens, Minigame.EMinigameType type)
    {
        _view = screens.Holders.LoadingUIHolder.Open<ProxyData_MinigameLoadingTutorial>();
        _view.VisualActive.Value = true;
        // Without a table row, the screen stays open and the progress bar still works, but title,
        // description and image are not set.
        if (MinigameLoadingTutorialTable.GetTableRow((int)type) is not { } row)
            return;
        (_view.Title.Value, _view.Desc.Value) = (I18N.Get(row.Title), I18N.Get(row.Description));
        _view.Image.Value = JOVResources.Load<Sprite>(row.ImagePath);
    }

    /// <summary>
    /// Nothing changes until the routine is run. The value is limited to 0 to 1, and the pause of
    /// one frame lets the new progress be drawn before loading goes on.
    /// </summary>
    public IEnumerator SetProgressSlider(float value)
    {
        _view.ProgressSlider.Value = Math.Clamp(value, 0, 1);
        yield return null;
    }

    public void Dispose() => _view.VisualActive.Value = false;
}

public sealed class MinigameGameStartUI(MinigameUI screens)
{
    /// <summary>Runs the countdown, which takes six seconds.</summary>
    public IEnumerator Run()
    {
        var view = screens.Holders.GameStartUIHolder.Open<ProxyData_MinigameGameStartUI>();
        view.VisualActive.Value = true;
        view.Animator.SendTriggerCondition("GameStart_time");
        yield return Wait.Seconds(2);
        view.Animator.SendTriggerCondition("GameStartCount");
        // Four sounds of one second each follow the two seconds above, which makes six.
        foreach (var sound in (string[])["count_3", "count_2", "count_1", "game_start"])
        {
            SoundClipController.Instance.PlayFXClip(sound);
            yield return Wait.Seconds(1);
        }
        view.VisualActive.Value = false;
    }
}

/// <summary>A clock that counts down whole seconds.</summary>
public sealed class MinigameTopClockUI(MinigameUI screens, Host host) : IDisposable
{
    private readonly ProxyData_MinigameTopClockUI _view = screens.Holders.TopClockUIHolder.Open<ProxyData_MinigameTopClockUI>();
    private Routine? _timer;

    public int SecondsLeft { get; private set; }
    /// <summary>
    /// Also true before SetTime is called, because SecondsLeft starts at 0. A timer started then
    /// would end without counting.
    /// </summary>
    public bool IsOver => SecondsLeft <= 0;

    public void SetTime(int seconds)
    {
        SecondsLeft = seconds;
        _view.VisualActive.Value = true;
        // For example, 180 seconds are shown as 03:00 and 65 as 01:05.
        _view.ClockLabbel.Value = $"{seconds / 60 % 60:D2}:{seconds % 60:D2}";
    }

    /// <summary>Starts the clock. It stops when the returned object is disposed.</summary>
    public IDisposable StartTimer()
    {
        // An earlier count must stop first, or two routines would each take a second off the same
        // clock.
        _timer?.Stop();
        _timer = host.StartRoutine(Count());
        // The clock returns itself, so disposing the result stops the count but leaves the view
        // and the remaining time as they are.
        return this;
    }

    public void Dispose() => _timer?.Stop();

    private IEnumerator Count()
    {
        // The next tick is planned from the previous one and not from the current time, so late
        // frames don't add up. After a pause of three seconds, the missed ticks are made up in one
        // frame.
        for (var next = host.Clock.Time + 1; !IsOver; next++)
        {
            while (host.Clock.Time < next)
                yield return null;
            SetTime(SecondsLeft - 1);
        }
    }
}

public sealed class MinigameResultUI(MinigameUI screens, InputState input)
{
    private const float DeafSeconds = 2;

    private readonly ProxyData_MinigameResultUI _view = screens.Holders.ResultUIHolder.Open<ProxyData_MinigameResultUI>();

    // For Escape, the release of the key counts. Otherwise the next screen would react to the release and close itself.
    private bool IsKeyPressed =>
        input.WasPressed(Key.Return) || input.WasPressed(Key.Space) || input.WasReleased(Key.Escape) || input.WasPressed(PadButton.South);

    public void SetClearOrFailed(bool isClear)
    {
        Show(withScore: false);
        (_view.ClearGroupActive.Value, _view.FailedGroupActive.Value) = (isClear, !isClear);
    }

    public void SetWithScore(string clearConditionKey, int goalScore, string myResultKey, int myScore)
    {
        Show(withScore: true);
        _view.ClearConditionLabel.Value = I18N.Format(clearConditionKey, goalScore);
        _view.MyScoreLabel.Value = I18N.Format(myResultKey, myScore);
        // Reaching the goal exactly is enough: 20 of 20 is cleared, 19 of 20 is failed.
        _view.WithScoreClearActive.Value = myScore >= goalScore;
        _view.WithScoreFailedActive.Value = myScore < goalScore;
    }

    /// <summary>Waits until the player clicks or presses a key. During the first two seconds, both are ignored.</summary>
    public IEnumerator WaitForAnyClick()
    {
        var isClicked = false;
        // The button gets its handler only after this wait. In a second call, the handler of the
        // first is still set meanwhile, but it changes only the variable of that earlier call.
        yield return Wait.RealSeconds(DeafSeconds);
        (_view.TouchButton.Value, _view.PromptActive.Value) = (() => isClicked = true, true);
        yield return Wait.Until(() => isClicked || IsKeyPressed);
        _view.PromptActive.Value = false;
    }

    /// <summary>
    /// The two groups exclude each other, so a second result replaces the first one in the same
    /// view.
    /// </summary>
    private void Show(bool withScore)
    {
        _view.VisualActive.Value = true;
        _view.ClearFailedGroupActive.Value = !withScore;
        _view.WithScoreGroupActive.Value = withScore;
    }
}

using System.Collections;
using Kiv.Client.Match;
using R3;

namespace Kiv.Client.Minigames;

/// <summary>
/// The usual course of a minigame: loading card, countdown, play and result. Each game defines its board, its players and its script.
/// </summary>
public abstract class PlayedMinigame : Minigame
{
    protected const float ResultPause = 1.5f;

    private readonly CompositeDisposable _inPlay = [];

    public bool IsPlaying { get; private set; }

    protected MinigameUI Screens { get; private set; } = null!;
    protected MinigameTopClockUI TopClockUI => field ??= Own(new MinigameTopClockUI(Screens, Host));
    protected MinigameResultUI ResultUI => field ??= new(Screens, Host.Input);

    /// <summary>Null for a game in which the music of the screen before goes on.</summary>
    protected abstract string? Music { get; }

    /// <summary>False to start the game without a countdown.</summary>
    protected virtual bool HasIntro => true;

    /// <summary>Whether the player has cleared the game. It is read once, after <see cref="Play"/> has ended.</summary>
    protected abstract bool IsCleared { get; }

    /// <summary>Whether a player who leaves now has cleared the game: true in a game that goes on after its goal.</summary>
    protected virtual bool IsClearedOnLeaving => false;

    /// <summary>Adds all players and opens the screens of this game.</summary>
    protected abstract void SetPlayers();

    /// <summary>Plays the game. The routine ends when the result is decided.</summary>
    protected abstract IEnumerator Play();

    /// <summary>Runs after the game is decided and before the result is shown.</summary>
    protected abstract IEnumerator End();

    /// <summary>Shows the result and waits until the player closes it.</summary>
    protected virtual IEnumerator ShowResult(bool isCleared)
    {
        ResultUI.SetClearOrFailed(isCleared);
        yield return Wait.Seconds(ResultPause);
        yield return ResultUI.WaitForAnyClick();
    }

    /// <summary>Runs a routine at the same time as the script, until the game is decided.</summary>
    protected Routine Meanwhile(IEnumerator steps)
    {
        var routine = Run(steps);
        InPlay(Disposable.Create(routine.Stop));
        return routine;
    }

    protected void InPlay(IDisposable part) => _inPlay.Add(part);

    protected IEnumerator Together(IEnumerable<IEnumerator> steps)
    {
        var routines = steps.Select(Meanwhile).ToList();
        return Until(() => routines.TrueForAll(static routine => routine.IsDone));
    }

    protected sealed override IEnumerator MainRoutine()
    {
        Screens = Own(new MinigameUI());
        yield return Load();
        Own(_inPlay);
        var menu = Own(new LeaveMenu(Host, () => Finish(IsClearedOnLeaving ? EFinishType.kCleared : EFinishType.kFailed)));
        (Screens.Holders.StopButton.Value, Screens.Holders.CanStop.Value) = (menu.Open, true);
        RaiseLoadFinished();
        if (HasIntro)
            yield return new MinigameGameStartUI(Screens).Run();
        yield return null;
        StartMatch();
        IsPlaying = true;
        RaiseStart();
        yield return Play();
        var result = IsCleared ? EFinishType.kCleared : EFinishType.kFailed;
        IsPlaying = false;
        // The result is decided now, so pressing Escape must not change it any more.
        menu.Dispose();
        Screens.Holders.CanStop.Value = false;
        _inPlay.Dispose();
        yield return End();
        RaiseResult(result);
        RemovePad();
        yield return ShowResult(result == EFinishType.kCleared);
        Finish(result);
    }

    private IEnumerator Load()
    {
        using var card = HasIntro ? new MinigameLoadingUI(Screens, MinigameType) : null;
        yield return card?.SetProgressSlider(0);
        if (Music != null)
            SoundClipController.Instance.PlayBGM(Music);
        SetupGame();
        yield return card?.SetProgressSlider(0.5f);
        SetPlayers();
        yield return card?.SetProgressSlider(0.8f);
        Game.ShowCharactersManually();
        yield return card?.SetProgressSlider(1);
        if (HasIntro)
            yield return Wait.Seconds(0.5f);
        Game.SetPlayerVisible(MyPlayer, true);
    }
}

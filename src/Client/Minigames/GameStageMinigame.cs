using System.Collections;
using Kiv.Client.Widgets;

namespace Kiv.Client.Minigames;

/// <summary>Plays one minigame, reports its start and its result, and then returns to the previous screen.</summary>
[Stage(StageEnum.kMinigame)]
public sealed class GameStageMinigame : GameStage
{
    private const float MessageSeconds = 2;

    /// <summary>Raised when the countdown is over.</summary>
    public static event Action<Minigame.EMinigameType>? OnMinigameStart;

    /// <summary>Raised before the stage is left. This also happens if the player quits the game, even before its start.</summary>
    public static event Action<Minigame.EMinigameType, Minigame.EFinishType>? OnMinigameFinished;

    public static GameStageMinigame Instance => (GameStageMinigame)GameStageContainer.GetScene(StageEnum.kMinigame)!;

    public Minigame? Current { get; private set; }

    /// <summary>The start value for random numbers. A fixed value makes the game repeatable; null chooses a random one.</summary>
    public int? Seed { get; set; }

    public override InviteAnswer? AnswerToInvitations => InviteAnswer.INVITE_REFUSE_IN_MINIGAME;

    public override void EnterStage(StageContext? context)
    {
        base.EnterStage(context);
        KivUIs.Instance.InactivateSlot(UISlotType.kGlobal_TopUserInfo);
        var option = context as MinigameStageOption ?? new() { PrevStage = StageEnum.kLobby };
        try
        {
            Play(Minigame.Create(option.MinigameType, option.Difficulty, Seed), option);
        }
        catch (ArgumentException error)
        {
            GiveUp(error, option.PrevStage);
        }
    }

    public override void ExitStage()
    {
        base.ExitStage();
        StopRoutines();
        Current?.Dispose();
        Current = null;
    }

    private void Play(Minigame game, MinigameStageOption option)
    {
        Current = game;
        game.OnMinigameStart += () => OnMinigameStart.SafeInvoke(game.MinigameType);
        game.OnMinigameFinished += result => OnMinigameFinished.SafeInvoke(game.MinigameType, result);
        game.OnMinigameFinished += _ => StartRoutine(GoBack(option.PrevStage));
        game.OnBroken += error => GiveUp(error, option.PrevStage);
        game.Start();
    }

    private void GiveUp(Exception error, StageEnum back)
    {
        Debug.LogException(error);
        StartRoutine(GoBack(back, "MINIGAME:MSG_CANNOT_PLAY"));
    }

    private static IEnumerator GoBack(StageEnum back, string? message = null)
    {
        // The change to this stage must have finished before the next change can start.
        do
            yield return null;
        while (UISceneManager.MoveState != UISceneManager.EMoveState.kNotMoving);
        if (message != null)
            yield return Shared1LineMessagePopup.Instance.WaitForTask(Shared1LineMessagePopup.Instance.AddTask(I18N.Get(message), MessageSeconds));
        if (!UISceneManager.Rewind(back))
            UISceneManager.Rewind(StageEnum.kLobby);
    }

    /// <summary>
    /// The arguments of this stage. If <see cref="StageContext.PrevStage"/> isn't set, the player returns to the last screen.
    /// </summary>
    public sealed class MinigameStageOption : StageContext
    {
        public Minigame.EMinigameType MinigameType { get; set; }
        public int Difficulty { get; set; } = 1;
    }
}

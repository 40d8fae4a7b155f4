using System.Collections;
using Kiv.Client.Results;
using Kiv.Client.Widgets;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Client.MonsterMode;

// The end of a run: the player has won, lost or left.
public sealed partial class MMGameLauncher
{
    private PartialPanelImpl? _resultPopup;

    /// <summary>Announces the player's level in this mode if a run has raised it.</summary>
    /// <param name="before">The level before the run was paid.</param>
    /// <param name="onOpen">Gets the window, which must not outlive its stage.</param>
    public static IEnumerator ShowLevelUp(int before, int characterID, Action<PartialPanelImpl> onOpen)
    {
        int now = DataManager.MMUser.ServerData.MMLevel;
        if (before >= now)
            yield break;
        var popup = new PopupImplLevelUp { ShowsUnlockedFeatures = false };
        onOpen(popup);
        var character = DataManager.Characters.GetLocalCharacterData(characterID);
        yield return popup.Present(before, now, new StSlotCharacter
        {
            Id = characterID, ColorID = character?.ColorID ?? 0, Parts = character?.PartIDs ?? [], Balloons = [.. character?.BalloonIDs ?? []],
        });
    }

    private IEnumerator ProcessResult()
    {
        var (run, reply) = (Run!, default(SCMMExitGame));
        var hasClearedRoom = run.Level.Result == EGameLevelResult.kCleared;
        var isCleared = run.IsLastStage && hasClearedRoom;
        var stage = run.Level.Map.Stage;
        var rooms = hasClearedRoom ? stage.StageNo : stage.StageNo - 1;
        var isNewRecord = _config.UserID != null && SavedRuns.NoteEnd(_config.UserID, stage.ChapterID, rooms);
        Exit();
        yield return Wait.Until(() => reply != null);
        CloseInterface();
        var result = new MMGameResultPopup
        {
            Chapter = stage.ChapterID, Rooms = Math.Max(rooms - 1, 0), IsCleared = isCleared, IsNewRecord = isNewRecord,
            RewardItems = reply!.rewards.Select(reward => reward.item),
            AccountExp = reply.ShouldSerializeexp() ? reply.exp : DataManager.MMUser.ServerData.MMExp, AccountExpDelta = reply.exp_delta,
        };
        _resultPopup = result;
        yield return result.Present();
        yield return ShowLevelUp();
        GameResult = isCleared ? EGameResultType.kCleared : EGameResultType.kFailed;

        // If the server refuses, the player can try again or leave. If they leave, the run stays open on the server, and the lobby offers
        // to continue it.
        void Exit() => run.Hooks.ExitStageRequest(new CSMMExitGame(), answer =>
        {
            if (answer.result == ErrorCode.EC_OK)
                reply = answer;
            else if (this.IsAlive())
                PromptWindows.OfferRetry(answer.result, Exit, () => reply = answer);
        });
    }

    private IEnumerator ShowLevelUp()
    {
        if (!Run!.IsStandAlone)
            yield return ShowLevelUp(DataManager.MMUser.CustomData.BackupMMLevel, _config.CharacterID, popup => _resultPopup = popup);
    }

    /// <summary>Leaves the run. If the server refuses, the run continues.</summary>
    private void Quit()
    {
        _isPlaying = false;
        Run!.Hooks.ExitStageRequest(new CSMMExitGame { is_force_quit = true }, reply =>
        {
            if (!this.IsAlive())
                return;
            if (reply.result == ErrorCode.EC_OK)
                StartRoutine(Leave());
            else
                SharedOkMessageBox.Instance.Add(reply.result.ConvertToI18N(), () => _isPlaying = true);
        });

        IEnumerator Leave()
        {
            // The new level is stored only after the callback for the reply.
            yield return null;
            CloseInterface();
            yield return ShowLevelUp();
            GameResult ??= EGameResultType.kAbandonded;
        }
    }
}

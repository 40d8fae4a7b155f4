using System.Collections;
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Match;

/// <summary>
/// Downloads a recorded match, plays it, and then shows its result. If anything fails, the user sees a message and returns to the previous
/// screen.
/// </summary>
[Stage(StageEnum.kGameReplay)]
public sealed class GameStageGameReplay : GameStage
{
    private const int LargestFile = 16 << 20;

    private readonly CompositeDisposable _held = [];
    private bool _isLeaving;

    public override bool HasAsyncLoadSequence => true;
    public override InviteAnswer? AnswerToInvitations => InviteAnswer.INVITE_REFUSE_IN_TRIAL;

    /// <summary>Null until the replay file has arrived.</summary>
    public GameReplayComponent? Replayer { get; private set; }

    public override void EnterStage(StageContext? context)
    {
        base.EnterStage(context);
        (_isLeaving, IsLoadComplete) = (false, false);
        if (context is not StartupParameter start)
        {
            UISceneManager.MoveNext(StageEnum.kLaunch);
            return;
        }
        KivUIs.Instance.InactivateSlot(UISlotType.kGlobal_TopUserInfo);
        StartRoutine(MainRoutine(start.ReplayData).Catch(OnError));
    }

    public override void ExitStage()
    {
        base.ExitStage();
        _held.Clear();
        Replayer = null;
        Host.Clock.Scale = 1;
    }

    /// <summary>Whether the user has played in the match. Otherwise nothing may call its player "You".</summary>
    private static bool IsOwn(StReplayInfo info) => info.SlotDatas.Find(slot => slot.UID == info.OwnerPlayerSlotIndex) is not { } owner
        || owner.OpenId == DataManager.User.ServerData.LoginID;

    private static MatchEnd ReadResult(StReplayInfo info, HudToken token)
    {
        if (info.MatchResultToken is { } result)
        {
            var end = new MatchVerdict(token.Core).Read(result, watchedUID: null, hasQuit: false) with { SlowMotionOn = null };
            return IsOwn(info) ? end : end with { Result = end.Result with { IsObserverMode = true, IsWatching = true } };
        }
        var scores = new Dictionary<uint, int> { [(uint)token.OtherTeam] = info.OpponentTeamScore, [(uint)token.MyTeam] = info.PlayerTeamScore };
        return new MatchEnd(new(IsObserverMode: false, info.ResultType.ToClient()) { TeamScores = scores });
    }

    private IEnumerator MainRoutine(StReplayInfo info)
    {
        List<PlayerSlotData> slots = [.. info.SlotDatas.Where(static slot => !slot.IsEmptySlot())];
        var cancel = new CancellationDisposable().AddTo(_held);
        var download = Web.Instance.GetFromServerAsync(info.BinaryUrl, LargestFile, cancel.Token);
        var colors = TeamColorHelper.CalculateTeamColors(info.GameMode, slots, info.OwnerPlayerSlotIndex, isTreasureIsland: false);
        // The card begins with the side of the first player, unless the user is one of them.
        slots = [.. slots.OrderBy(slot => slot.UID != info.OwnerPlayerSlotIndex)];
        var versus = new MatchingInfoUI(new(info.GameMode, slots, IsOwn(info) ? info.OwnerPlayerSlotIndex : -1, colors)).AddTo(_held);
        yield return versus.RoutineMatchingInfo();

        yield return Wait.Until(() => download.IsCompleted);
        if (!download.IsCompletedSuccessfully)
        {
            GiveUp("WATCH:MSG_REPLAY_MISSING", download.Exception);
            yield break;
        }
        var replayer = GameReplayComponent.Create(GameReplayContext.ParseProtobuf(download.Result)).AddTo(_held);
        replayer.Initialize(Host, MatchFiles.OpenMaps(Host), new()
        {
            View = new()
            {
                StartsWithWholeBoard = true,
                TeamColorData = colors,
                Names = slots.ToDictionary(static slot => (uint)slot.UID, static slot => slot.Name),
                Slots = [.. slots.Select(static slot => new StSlotInfo((uint)slot.UID) { BalloonIDs = slot.Character.Balloons ?? [] })],
            },
            SlotsByPlaceIndex = slots.ToDictionary(static slot => slot.SlotIndex),
            LeaveGameAction = QuitReplay,
        });
        Replayer = replayer;
        yield return versus.HideMatchingInfoUI();
        GameStageGamePlay.InitializeSoundPack().AddTo(_held);
        yield return Play(replayer, info);
    }

    private IEnumerator Play(GameReplayComponent replayer, StReplayInfo info)
    {
        var presentation = replayer.Presentation;
        _ = new ReplayControls(presentation.Hud.Token, replayer.SetTimeScale, QuitReplay);
        var (hasBegun, isOver) = (false, false);
        presentation.StartShow.ShowsRule = false;
        presentation.StartShow.OnStep += step => hasBegun |= step == GameViewServant.EM_END;
        yield return presentation.StartShow.Run();
        yield return Wait.Until(() => hasBegun);
        CompleteLoadSequence();

        replayer.Play(() => isOver = true, OnError);
        yield return Wait.Until(() => isOver);
        replayer.SetTimeScale(1);
        presentation.Finished += () => (presentation.Info.ResultOkButton.Value, presentation.Info.ResultOkButtonActive.Value) = (QuitReplay, true);
        replayer.End = ReadResult(info, presentation.Hud.Token);
    }

    private void OnError(Exception error)
    {
        if (error is FileNotFoundException)
        {
            QuitReplay();
            Tell.Line("PROFILE:MSG_REPLAY_TIMED_OUT", 1.5f);
        }
        else
            GiveUp("WATCH:MSG_REPLAY_DAMAGED", error);
    }

    private void GiveUp(string message, Exception? error)
    {
        Debug.LogWarning($"The replay can't be played: {error?.Message}");
        Host.Clock.Scale = 1;
        SharedOkMessageBox.Instance.Add(I18N.Get(message), QuitReplay);
    }

    private void QuitReplay()
    {
        if (_isLeaving || !IsMyStageEnabled())
            return;
        _isLeaving = true;
        // MoveBack would only close an open popup, so all popups are closed first.
        UISceneManager.ForceCloseAllPopups();
        if (UISceneManager.MoveBack() != UISceneManager.EMoveBackResult.kSucceeded)
            UISceneManager.Rewind(StageEnum.kLobby);
    }

    /// <summary>
    /// Pass <c>ignoreGlobalBackBtnVisibility</c> when you move to this stage. The user then returns to the list of replays that they came
    /// from.
    /// </summary>
    public sealed class StartupParameter : StageContext
    {
        public StReplayInfo ReplayData { get; set; } = new();
    }
}

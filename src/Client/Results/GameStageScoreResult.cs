using System.Collections;
using Kiv.Client.Chat;
using Kiv.Client.Match;
using Kiv.Client.Platform;
using Kiv.Client.Rooms;
using Kiv.Client.Tutorials;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Results;

/// <summary>
/// The result of a match on a server. It shows the best player, the rating, a new level, and the panel with scores and rewards, and then
/// leaves.
/// </summary>
[Stage(StageEnum.kGameScoreResult)]
public sealed class GameStageScoreResult : GameStage
{
    private readonly CompositeDisposable _held = [];
    private GameResultInfo _latency = new();
    private FinishedMatch? _match;
    private PanelImplResult? _panel;

    private static MatchData.CustomDataDef Match => DataManager.Match.CustomData;

    /// <summary>Whether the present page shows speech bubbles and emotions over the players.</summary>
    public bool ShowsBubbles => _panel is not { DisabledChatBubble: true };

    public static bool HasPanel(GameMode mode) => FinishedMatch.TypeOf(mode) != EResultType.kNone;

    public override void InitializeOnceAtStartup() => NetworkUIView!.KeepAlive = true;

    public override void EnterStage(StageContext? context)
    {
        base.EnterStage(context);
        _latency = context as GameResultInfo ?? _latency;
        if (GameStageContainer.Instance.PreviousStage != StageEnum.kGameFlashback)
            _match = null;
        KivUIs.Instance.InactivateSlot(UISlotType.kGlobal_TopUserInfo);
        SoundClipController.Instance.PlayBGM("bgm_lobby");
        StartRoutine(Present().Catch(OnError));
        TutorialManager.Instance.TrackMatchAfterTraining("A10. EN_NormalMatchAfterGetShockwave");
    }

    public override void ExitStage()
    {
        base.ExitStage();
        _held.Clear();
        _panel = null;
        if (Match.Data.Value.KickOut)
            Tell.Line("CUSTOMMATCH:MSG_KICKOUT");
    }

    /// <summary>There is no way back to the match, so the key leads on, as Enter does.</summary>
    public override bool TakeBackKey()
    {
        (EventSystem.FindDefaultButton() as ISubmit)?.OnSubmit();
        return true;
    }

    private static void Track(string step) => OfferwallWrapper.TrackEvent(step, DataManager.User.ServerData.LoginID);

    private IEnumerator Present()
    {
        if (_match != null)
            _match.IsRevisited = true;
        else if (Match.BackUpData.Value is { } room && DataManager.Match.ServerData.MatchResult.Value is { } result)
            _match = new FinishedMatch(room, result);
        if (_match != null)
            yield return Present(_match);
        Leave();
    }

    /// <summary>Leaves the stage after an error, because without the panel there is no button to leave.</summary>
    private void OnError(Exception error)
    {
        Debug.LogException(error);
        Leave();
    }

    private IEnumerator Present(FinishedMatch match)
    {
        // The server keeps only players who have played on together.
        var chat = match is { Me: not null, Mode.EnableChatAtResult: true } && HasPlayedOn(match) ? GetStageImpl<StageImplChatWindow>() : null;
        chat?.LoadUI(OnReceiveChatMessage, logless: true);
        chat?.SwitchToMatchroomChatMode();
        if (!match.IsRevisited)
            yield return PresentHonors(match, chat);
        if ((_panel = PanelImplResult.Create(match, this)) != null)
        {
            _panel.AddPlayerQuitMessage = line => chat?.AddSystemLine(line);
            chat?.ShowLines();
            chat?.OpenLog();
            // The panel stays until the next stage opens, so that the screen isn't black.
            yield return Hold(_panel).Present();
        }
    }

    private IEnumerator PresentHonors(FinishedMatch match, StageImplChatWindow? chat)
    {
        // There is none yet if the player has left and the match goes on.
        if (match.FindMvp() is { } best)
        {
            if (best == match.Me)
                chat?.OpenLog();
            yield return GetStageImpl<StageImplMVP>()!.Present(match, best);
            chat?.CloseChatLog();
        }
        if (match.Me is { } me && match.ResultOf(me) is var mine)
        {
            if (mine is { old_ladder_profile: not null, ladder_profile: not null })
                yield return GetStageImpl<StageImplLadderResult>()!.Present(match, mine);
            if (mine.user_level > me.UserLevel)
                yield return PresentLevel(match, me, mine.user_level);
        }
    }

    private static bool HasPlayedOn(FinishedMatch match) =>
        match.Me == null || match.OutcomeOf(match.Me) is not (EGameResultType.kRetire or EGameResultType.kUndecided);

    private IEnumerator PresentLevel(FinishedMatch match, PlayerSlotData me, int level)
    {
        if (level is >= 5 and <= 10)
            Track($"A{level + 9}. MainLevelUp{level}");
        // A player who left the island at once hasn't seen the level that its battle brought. Both levels are shown here, and not again there.
        var island = DataManager.User.CustomData.LevelBeforeIslandBattle;
        var before = island > 0 ? Math.Min(island, me.UserLevel) : me.UserLevel;
        island.Value = 0;
        return Hold(new PopupImplLevelUp()).Present(before, level, me.Character, match.Backdrop, isPaid: true);
    }

    private void OnReceiveChatMessage(string loginID, string text, bool isTeamChat, ChatActing? acting)
    {
        GetStageImpl<StageImplMVP>()!.ShowChatBubble(loginID, text, acting);
        _panel?.ShowChatBubble(loginID, text, isTeamChat, acting);
    }

    private T Hold<T>(T panel) where T : PartialPanelImpl
    {
        _held.Add(Disposable.Create(panel.CloseIfOpen));
        return panel;
    }

    private void Leave()
    {
        if (Match.Data.Value is { Type: GameType.GT_CUSTOM, ExitDuringGame: false, KickOut: false })
            GameStageGamePlay.StayInRoom(_latency, GoToLobby);
        else
            GoToLobby();
    }

    private void GoToLobby() => _held.Add(GameStageGamePlay.QuitRoom(_latency, GameStageGamePlay.GoToLobby));
}

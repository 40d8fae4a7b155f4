using System.Collections;
using Kiv.Client.Platform;
using Kiv.Client.Rooms;
using Kiv.Client.Widgets;
using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Lobby;

/// <summary>
/// Takes the player from the lobby to the room that the match data names. For the treasure island, and for a match that has begun before the
/// player could enter the room, goes straight to the match.
/// </summary>
internal sealed class RoomTransition
{
    private readonly GameStageLobby _lobby;
    private StageEnum _nextStage;

    public RoomTransition(GameStageLobby lobby)
    {
        _lobby = lobby;
        Match.State.OnChanged += OnMatchStateChanged;
    }

    /// <summary>True from the beginning of a move until the player enters the lobby again.</summary>
    public bool IsLeaving { get; private set; }

    private static MatchData.CustomDataDef Match => DataManager.Match.CustomData;

    /// <summary>
    /// If a move was requested while the player was outside the lobby, it takes place only if they are still in the room.
    /// </summary>
    public void OnLobbyEntered()
    {
        IsLeaving = false;
        if (Match.State != MatchData.EStageID.kMatchingRoom)
            _nextStage = StageEnum.kNone;
    }

    public void HandleStageTransition()
    {
        (var next, _nextStage) = (_nextStage, StageEnum.kNone);
        if (IsLeaving || next == StageEnum.kNone)
            return;
        IsLeaving = true;
        if (next == StageEnum.kGamePlay)
            GotoMatch();
        else if (next == StageEnum.kCustomMatchingRoom)
            GotoCustomMatchingRoom();
        else
            _lobby.StartRoutine(GotoScoringMatchingRoom());
    }

    private static void GotoMatch()
    {
        var room = Match.Data.Value;
        var match = new MatchingInfo { MatchId = room.MatchId, SlotInfos = room.Copy().Slots };
        UISceneManager.MoveNext(StageEnum.kGamePlay, match, ignoreGlobalBackBtnVisibility: true);
    }

    private static void GotoCustomMatchingRoom()
    {
        SoundClipController.Instance.PlayFXClip("lobby_matched");
        // The way back from the room leads to the list of ways to practise if the player came from there, and otherwise to the lobby.
        if (UISceneManager.GetLastScene() is not StageImplPractice)
            UISceneManager.Rewind(StageEnum.kLobby);
        UISceneManager.MoveNext(StageEnum.kCustomMatchingRoom);
    }

    private IEnumerator GotoScoringMatchingRoom()
    {
        while (_lobby.Matching.IsPendingRandomEffect)
            yield return null;
        SoundClipController.Instance.PlayFXClip("lobby_matched");
        var curtain = new PopupImplCrossTransition();
        curtain.Load();
        // The lobby disposes the curtain, unless the room has taken it over.
        var (isDrawn, isHandedOver) = (false, false);
        _lobby.Disposables.Add(curtain.ShowAsync().Subscribe(_ => isDrawn = true));
        _lobby.Disposables.Add(Disposable.Create(() =>
        {
            if (isHandedOver)
                return;
            curtain.Unload();
            KivUIs.Instance.UnloadUI(UISlotType.kMatchingRoom_Scoring_Main);
        }));
        while (!isDrawn)
            yield return null;
        // PERF: create the room's view in a frame of its own, because the next frame closes the lobby and fills the room.
        KivUIs.Instance.GetProxyBySlotType<ProxyData_BaseMatchingRoom>(UISlotType.kMatchingRoom_Scoring_Main);
        yield return null;
        isHandedOver = true;
        UISceneManager.Rewind(StageEnum.kLobby);
        var room = new GameStageScoringMatchingRoom.Args { FinalizeTransitionAsync = curtain.HideAsync().Do(_ => curtain.Unload()) };
        UISceneManager.MoveNext(StageEnum.kScoringMatchingRoom, room);
    }

    private void OnMatchStateChanged(MatchData.EStageID stage)
    {
        // Whether to go to the match directly. In all other cases, the player's room does this.
        var leadsToMatch = Match.IsTreasureIsland || (_lobby.IsMyStageEnabled() && !IsLeaving);
        if (Match.Mode.Value.Row() == null || (stage == MatchData.EStageID.kGamePlaying && !leadsToMatch))
            return;
        if (_lobby.IsMyStageEnabled())
            PopupImplLockedContent.Instance.Hide();
        _nextStage = stage switch
        {
            MatchData.EStageID.kGamePlaying => StageEnum.kGamePlay,
            MatchData.EStageID.kMatchingRoom when !Match.IsTreasureIsland =>
                Match.Mode.Value.IsCustomType() ? StageEnum.kCustomMatchingRoom : StageEnum.kScoringMatchingRoom,
            _ => StageEnum.kNone,
        };
        if (_nextStage == StageEnum.kScoringMatchingRoom)
            JOVHandHeld.Vibrate();
    }
}

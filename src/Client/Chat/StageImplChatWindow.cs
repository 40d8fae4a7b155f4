using Kiv.Client.Lobby;
using Kiv.Client.Rooms;
using Kiv.Client.Widgets;
using Kiv.Tables.Menus;
using static Kiv.Client.Net.KivGameServerManager;
using static Kiv.Client.Stages.StageEnum;

namespace Kiv.Client.Chat;

/// <param name="text">The text as the player typed it; empty for an emotion.</param>
public delegate void ShowChatBubble(string loginID, string text, bool isTeamChat, ChatActing? acting);

/// <summary>
/// The chat of a stage: a small log that is always visible, and a window that opens over the stage. The lobby and the rooms get it
/// automatically. Other stages call <see cref="LoadUI"/>, choose a mode and call <see cref="OpenLog"/>. The chat ends with the stage.
/// </summary>
[LobbyScreen(ELobbyScreen.kChat), ScreenOf(kPlaza), ScreenOf(kGameScoreResult), ScreenOf(kMMLobby), ScreenOf(kGuideMatchingRoom)]
[ScreenOf(kMatchingRoom), ScreenOf(kScoringMatchingRoom), ScreenOf(kCustomMatchingRoom), ScreenOf(kSurvivalMatchingRoom)]
public sealed class StageImplChatWindow : StageImpl
{
    /// <summary>Null until the lobby has chosen the chat's mode.</summary>
    private bool? _wasInParty;
    private IDisposable? _countdown;

    /// <summary>Null until <see cref="LoadUI"/>.</summary>
    internal ChatVisit? Visit { get; private set; }

    public override void InitializeOnce() => KivGameServerManager.Instance.SessionOpened += SharedContext.Purge;

    /// <param name="logless">True if the mini log shows only its buttons until <see cref="ShowLines"/>.</param>
    /// <param name="showMessage">Shows a message that the player has no megaphones. Used where no shop can be opened.</param>
    public void LoadUI(ShowChatBubble? showChatBubble, Action<StOpenShopData>? openShop = null, bool logless = false, Action? showMessage = null)
    {
        UnloadUI();
        Visit = new ChatVisit(SharedContext.Instance, new ChatHost(Stage, showChatBubble, openShop, showMessage), logless);
    }

    public void UnloadUI()
    {
        Visit?.Dispose();
        Visit = null;
    }

    public void OpenLog() => Visit?.Log.IsWanted = true;

    public void ShowLines() => Visit?.Log.ShowsLines = true;

    public void CloseChatLog() => Visit?.Log.IsWanted = false;

    public void OpenChatWindow() => Visit?.Window.Open();

    public void SwitchToLobbyChannelChatMode() => Visit?.SwitchTo(EChatMode.kChannel);

    public void SwitchToMMChatMode() => Visit?.SwitchTo(EChatMode.kChannel);

    public void SwitchToLobbyPartyChatMode() => Visit?.SwitchTo(EChatMode.kParty);

    public void SwitchToMatchroomChatMode() => Visit?.SwitchTo(EChatMode.kMatchroom);

    public void SwitchToPlazaMode() => Visit?.SwitchTo(EChatMode.kPlaza);

    /// <summary>Adds a system message to the room's tab, unless it repeats the previous one.</summary>
    public void AddSystemLine(string text) => Visit?.Intake.AddSystemLine(text, ChatTarget_ChatWnd.kMatchroom);

    /// <summary>Opens the friends' tab, and the chat with this friend if there is one.</summary>
    public void OpenPrivateChat(FollowFriendInfo? friend) => Visit?.Friends.Open(friend);

    public override void EnterStage()
    {
        _wasInParty = null;
        if (Stage is GameStageLobby lobby)
        {
            LoadUI((id, text, _, acting) => lobby.Figures?.OnShowChatBubble(id, TypedText.WithEmoji(text), acting), lobby.Shops.OpenShop);
            OpenLog();
        }
        else if (Stage is GameStageBaseMatching room)
        {
            LoadUI(room.ShowChatBubble);
            SwitchToMatchroomChatMode();
            OpenLog();
            // The chat closes in the last seconds of the countdown, so that the player can see the opponents.
            _countdown = DataManager.Match.CustomData.CountDown.Listen(countdown =>
            {
                var isCommitted = BaseMatchingComponent.IsCommitted(countdown);
                Visit?.Log.IsWanted = !isCommitted;
                if (isCommitted)
                    Close();
            });
        }
    }

    public override void ExitStage(StageEnum targetStage)
    {
        base.ExitStage(targetStage);
        DisposableHelper.Emptify(ref _countdown);
        UnloadUI();
        if (targetStage is kLaunch or kLogin)
            SharedContext.Purge();
    }

    public override void UpdateImpl()
    {
        if (Stage is GameStageLobby lobby && _wasInParty != lobby.Party.HasFriend)
        {
            _wasInParty = lobby.Party.HasFriend;
            Visit?.SwitchTo(lobby.Party.HasFriend ? EChatMode.kParty : EChatMode.kChannel);
        }
        Visit?.Update();
        (Stage as GameStageLobby)?.LobbyUI?.IsWriting.Value = Visit?.Log.IsWriting == true;
        // The flag is in the top bar, because some screens hide the mini log.
        KivUIs.Instance.FindProxyBySlotType<ProxyData_TopUserInfo>(UISlotType.kGlobal_TopUserInfo)?.ShowNewMessageFlag.Value =
            SharedContext.Instance.HasUnread[(int)ChatTarget_ChatWnd.kFriend];
    }

    public override void Open(StageContext? context)
    {
        UpdateQuestCondition(-1);
        if (context is LobbyRequest { Command: ELobbyCommandType.kOpenChatFriends } request)
            OpenPrivateChat((request.Args as FriendChatCommandArgs)?.FriendInfo);
        else
            Visit?.Window.Open(context is LobbyRequest { Command: ELobbyCommandType.kOpenChatGlobal } ? ChatTarget_ChatWnd.kChannel : null);
    }

    public override bool Close()
    {
        Visit?.Window.Close();
        return true;
    }
}

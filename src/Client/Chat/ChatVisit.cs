using Kiv.Client.Lobby;
using Kiv.Client.Results;
using Kiv.Client.Rooms;
using static Kiv.Client.Net.KivGameServerManager;

namespace Kiv.Client.Chat;

internal enum EChatMode { kChannel, kParty, kMatchroom, kPlaza }

/// <summary>The stage that hosts the chat, and the callbacks that it provides.</summary>
internal sealed record ChatHost(GameStage Stage, ShowChatBubble? ShowChatBubble, Action<StOpenShopData>? OpenShop, Action? ShowMessage)
{
    public bool IsRoom => Stage is GameStageBaseMatching or GameStageGuideMatchingRoom;

    /// <summary>Whether the stage has figures that act emotions. Some pages of a result show only what the players write.</summary>
    public bool ShowsEmotions => Stage is not GameStageScoreResult { ShowsBubbles: false };

    /// <summary>True when no other screen of the stage covers the chat.</summary>
    public bool IsOnTop => Stage.MyStage == StageEnum.kGameScoreResult || UISceneManager.GetLastScene() is not StageImpl;
}

/// <summary>The parts of the chat. They are created when the player enters a stage and disposed when the player leaves it.</summary>
internal sealed class ChatVisit : IDisposable
{
    public ChatVisit(SharedContext shared, ChatHost host, bool logless)
    {
        (Shared, Host) = (shared, host);
        Sender = new ChatSender(this);
        Friends = new FriendChats(this);
        Voice = new VoicePlayback(this);
        Window = new ChatWindow(this);
        Log = new MiniChatLog(this, logless);
        Banner = new MegaphoneBanner(this);
        Intake = new ChatIntake(this);
    }

    public SharedContext Shared { get; }
    public ChatHost Host { get; }
    public ChatSender Sender { get; }
    public ChatIntake Intake { get; }
    public FriendChats Friends { get; }
    public VoicePlayback Voice { get; }
    public ChatWindow Window { get; }
    public MiniChatLog Log { get; }
    public MegaphoneBanner Banner { get; }
    public EChatMode Mode { get; private set; }

    /// <summary>The tab that belongs to the current chat mode. Phrases from the mini log are sent to this tab.</summary>
    public ChatTarget_ChatWnd HomeTab => Mode switch
    {
        EChatMode.kChannel => ChatTarget_ChatWnd.kChannel,
        EChatMode.kParty => ChatTarget_ChatWnd.kParty,
        _ => ChatTarget_ChatWnd.kMatchroom,
    };

    /// <summary>
    /// Changes the mode, but not the tab of an open window: if the partner leaves, what the player is typing to them must not go to
    /// everybody.
    /// </summary>
    public void SwitchTo(EChatMode mode)
    {
        Mode = mode;
        if (!Window.IsOpen)
            Window.ChooseChatTarget(HomeTab);
    }

    public void Update()
    {
        Shared.Channel.Update();
        Friends.Update();
        Voice.Update();
        Window.Update();
        Log.Update();
        Banner.Update();
    }

    public void Dispose()
    {
        Intake.Dispose();
        Voice.Stop();
        Window.Dispose();
        Banner.Dispose();
        Log.Dispose();
        Shared.FlushOldChatMessages();
        Shared.Channel.LeaveFromChannel();
    }
}

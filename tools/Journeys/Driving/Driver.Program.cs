using Kiv.Client.Launch;
using Kiv.Client.Net;
using Kiv.Client.Platform;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Engine.Scene;
using Kiv.Server;
using Kiv.Tables;
using Kiv.Wire;

namespace Kiv.Journeys.Driving;

public partial class Driver
{
    public const string Nickname = "Tester";

    private const int FramesForAnswer = 30;

    private SteppedServer? _server;
    private bool _isWholeProgram;

    /// <summary>
    /// The real server, which takes a step before each frame. Its data is in the user folder,
    /// and it goes on running when the client restarts.
    /// </summary>
    public SteppedServer Server => _server ??= StartServer();

    /// <summary>The program's own connection to the server. If a journey slows it down or cuts it, other players don't notice.</summary>
    public MemoryNetwork.Line Line => field ??= new MemoryNetwork.Line(Server.Network);

    /// <summary>Classes with listeners, or with handlers that replace the server's own. Set this before the server is first used.</summary>
    public Type[] ServerHandlers { get; set; } = [];

    /// <summary>Answers the program's web requests. This is the server, unless a <see cref="WebFolder"/> has taken its place.</summary>
    public HttpMessageHandler Http
    {
        get => field ??= Server.Http;
        set;
    }

    /// <summary>
    /// Whether pages about modes are shown. Set this before the launch. They are off by default, since the
    /// time of day decides which mode a search finds.
    /// </summary>
    public bool ShowsModeGuides { get; set; }

    /// <summary>Whether tutorials and guides start by themselves, and matches show hints. Set this before the launch.</summary>
    public bool ShowsTutorials { get; set; }

    /// <summary>Whether a match pauses while the player looks away, as when playing alone. Set this before the launch.</summary>
    public bool PausesServer { get; set; }

    /// <summary>
    /// Whether new seasons are announced. This is off by default, since the popup would disturb journeys that move the clock.
    /// </summary>
    public bool ShowsSeasons { get; set; }

    /// <summary>
    /// Whether the server's calendar has events, and the pass's season is announced. If not,
    /// there are no popups at the entry and no hot times.
    /// </summary>
    public bool ShowsEvents { get; set => field = Server.Server.Options.HoldsEvents = value; }

    /// <summary>Whether the platform has a page to show in the lobby. Set this before the launch.</summary>
    public bool ShowsPromotions { get; set; }

    /// <summary>Starts the whole program without waiting for anything.</summary>
    /// <param name="showsFilms">Whether the splash is shown, and the film at the first start.</param>
    public void Launch(bool showsFilms = false, Client.Platform.AutoLoginResolver? autoLogin = null) => Start(host =>
    {
        _isWholeProgram = true;
        GameTables.LoadOnce(host.Resources);
        (ClientNetwork.Instance.Sockets, ClientNetwork.Instance.Http) = (Line, Http);
        if (!showsFilms)
            host.Preferences.Set("HAS_VIDEO_SHOWN", 0);
        foreach (var guide in Tables.Guides.GameModeGuidePopupTable.Get()!.Rows.Where(_ => !ShowsModeGuides))
            host.Preferences.Set(Client.Rooms.PopupImplGameModeGuidePopup.GUIDEPOPUP_KEY + guide.ID, "");
        foreach (var page in Tables.Menus.PromotionPageTable.Get()!.Rows.Where(_ => !ShowsPromotions))
            host.Preferences.Set(Client.Platform.LocalPlatform.PageKey + page.Occasion, int.MaxValue);
        foreach (var stage in Enum.GetValues<StageEnum>())
            Client.Tutorials.TutorialManager.Instance.AddCondition(stage, _ => ShowsTutorials);
        if (!ShowsTutorials)
            host.Preferences.Set(Client.Tutorials.BeginnerTipsUISystem.PLAYERPREF_KEY, "{}");
        Bootstrap.Bootup(host, new BootOptions
        {
            OwnServer = entry => Task.FromResult(WithServer(entry)), PauseOwnServer = PausesServer ? Server.Pause : null,
            ShowsSplash = showsFilms, AutoLoginResolver = autoLogin,
        });
        if (!ShowsEvents)
            Client.Models.DataManager.BubblePass.ServerData.BubblePassInfo.OnChanged += static _ => Client.Events.PopupImplBubblePassSeasonStart.MarkAsShown();
        if (!ShowsSeasons)
        {
            Client.Models.DataManager.Season.ServerData.CurrentSeason.OnChanged += static season =>
                Client.Rankings.StageImplSeason.SetLastShownSeason(Client.Models.DataManager.User.ServerData.LoginID, season);
        }
    });

    /// <summary>Starts the program, signs up and waits for the lobby.</summary>
    /// <param name="build">Gives the new account more than a beginner has. The player then logs in again,
    /// so that the client has the new values.</param>
    public void LogIn(Action<Account>? build = null, string nickname = Nickname)
    {
        Launch();
        SignUp(nickname);
        if (build == null)
            return;
        Server.Server.Run(call => build(call.FindByNickname(nickname)!));
        // The running seasons count as known after the first visit. For the player of a prepared account, they are still news.
        Client.Rankings.StageImplSeason.SetLastShownSeason(Client.Models.DataManager.User.ServerData.LoginID, 0);
        Client.Events.PopupImplBubblePassSeasonStart.LastShownSeason = 0;
        Relaunch();
    }

    /// <summary>Signs up in a program that starts for the first time, and waits for the lobby.</summary>
    public void SignUp(string nickname = Nickname)
    {
        See(UISlotType.kLogin_SignUp);
        Type("SignUp/InputName", nickname);
        Click("SignUp/OnSignup");
        UntilStage(StageEnum.kLobby);
    }

    /// <summary>Starts the program again, and waits for the lobby.</summary>
    public void Relaunch() => Days(0);

    /// <summary>Lets the player come back after this many days, and waits for the lobby.</summary>
    public void Days(double days)
    {
        Server.Restart(TimeSpan.FromDays(days));
        Restart();
        UntilStage(StageEnum.kLobby);
    }

    /// <summary>Reads or changes the player's account on the server, in one transaction.</summary>
    public T WithAccount<T>(Func<Account, T> work) => Server.Server.Run(call => work(call.FindByNickname(Nickname)!));

    public void WithAccount(Action<Account> work) => Server.Server.Run(call => work(call.FindByNickname(Nickname)!));

    /// <summary>
    /// Waits until this stage is entered, and a moment longer. On the way into a match, accepts the match that was found. On the way to the
    /// board, also presses Ready in the waiting room.
    /// </summary>
    public void UntilStage(StageEnum stage, float atMost = 30)
    {
        var framesShown = 0;
        Until(() =>
        {
            // On some days the server has news before the login.
            if (ShowsEvents && IsShown(UISlotType.kNotice_NoticeTextPopup))
                Click("OkayButton");
            // A button that the journey has just pressed itself disappears only when the server has answered.
            var button = ButtonOnTheWayTo(stage);
            framesShown = button == null ? 0 : framesShown + 1;
            if (framesShown == FramesForAnswer)
                Click(button!);
            return GameStageContainer.Instance is { BInitialized: true } stages && stages.CurrentStage == stage;
        }, atMost, $"the stage {stage}");
        Run(0.1f);
    }

    /// <summary>Returns an entry for the list of hosts that leads to <see cref="Server"/>.</summary>
    public HostSetting WithServer(HostSetting entry) =>
        entry with { Address = Server.Address.Host, Port = Server.Address.Port, PublicKey = Server.Address.PublicKey };

    private string? ButtonOnTheWayTo(StageEnum stage) => stage switch
    {
        StageEnum.kScoringMatchingRoom or StageEnum.kGamePlay when IsShown("MatchingConfirm/Accept") => "MatchingConfirm/Accept",
        StageEnum.kGamePlay when GameStageContainer.Instance.CurrentStage == StageEnum.kScoringMatchingRoom && IsShown("Button_Ready") => "Button_Ready",
        _ => null,
    };

    private SteppedServer StartServer()
    {
        GameTables.LoadOnce(Host.Resources);
        var server = new SteppedServer(Path.Combine(UserFolder, "server"), Time, ServerHandlers);
        Stepping += server.Step;
        Ended += server.Dispose;
        return server;
    }
}

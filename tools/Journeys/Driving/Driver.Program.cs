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

    private SteppedServer? _server;
    private bool _isWholeProgram;

    /// <summary>The real server, stepped before each frame. It keeps its data in the user folder and runs on through the client's restarts.</summary>
    public SteppedServer Server => _server ??= StartServer();

    /// <summary>The program's own line to the server. Other players don't notice what happens to it.</summary>
    public MemoryNetwork.Line Line => field ??= new MemoryNetwork.Line(Server.Network);

    /// <summary>Classes with listeners, or with handlers that replace the server's own. Set it before the server is first used.</summary>
    public Type[] ServerHandlers { get; set; } = [];

    /// <summary>Answers the program's web requests: the server, unless a <see cref="WebFolder"/> stands before it.</summary>
    public HttpMessageHandler Http
    {
        get => field ??= Server.Http;
        set;
    }

    /// <summary>Set before the launch. Otherwise they count as seen, since the time of day decides which mode a search finds.</summary>
    public bool ShowsModeGuides { get; set; }

    /// <summary>Set before the launch. Otherwise no tutorial or guide starts by itself, and there are no hints in matches.</summary>
    public bool ShowsTutorials { get; set; }

    /// <summary>Set before the launch. Otherwise a match goes on while the player looks away, as if others played along.</summary>
    public bool PausesServer { get; set; }

    /// <summary>Otherwise every season counts as announced, so that no popup stands in the way of a journey that moves the clock.</summary>
    public bool ShowsSeasons { get; set; }

    /// <summary>Otherwise the server's calendar is empty and the pass's season counts as announced: no popups at entry, no hot times.</summary>
    public bool ShowsEvents { get; set => field = Server.Server.Options.HoldsEvents = value; }

    /// <summary>Set before the launch. Otherwise the platform has no page to show in the lobby.</summary>
    public bool ShowsPromotions { get; set; }

    /// <summary>The whole program from its start, without waiting for anything.</summary>
    /// <param name="showsFilms">Whether the splash and, at the first start, the opening are shown.</param>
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

    /// <summary>Starts the program, signs up, and ends in the lobby.</summary>
    /// <param name="build">Makes the new account richer. The player then logs in once more, so that the client has the new values.</param>
    public void LogIn(Action<Account>? build = null, string nickname = Nickname)
    {
        Launch();
        SignUp(nickname);
        if (build == null)
            return;
        Server.Server.Run(call => build(call.FindByNickname(nickname)!));
        Relaunch();
    }

    /// <summary>From a program that is starting for the first time to the lobby.</summary>
    public void SignUp(string nickname = Nickname)
    {
        See(UISlotType.kLogin_SignUp);
        Type("SignUp/InputName", nickname);
        Click("SignUp/OnSignup");
        UntilStage(StageEnum.kLobby);
    }

    /// <summary>Starts the program again, and ends in the lobby.</summary>
    public void Relaunch() => Days(0);

    /// <summary>The player comes back so many days later, and ends in the lobby.</summary>
    public void Days(double days)
    {
        Server.Restart(TimeSpan.FromDays(days));
        Restart();
        UntilStage(StageEnum.kLobby);
    }

    /// <summary>Reads or changes the player's account on the server, in one transaction.</summary>
    public T WithAccount<T>(Func<Account, T> work) => Server.Server.Run(call => work(call.FindByNickname(Nickname)!));

    public void WithAccount(Action<Account> work) => Server.Server.Run(call => work(call.FindByNickname(Nickname)!));

    /// <summary>Waits until the stage is entered, and a moment more.</summary>
    public void UntilStage(StageEnum stage, float atMost = 30)
    {
        Until(() => GameStageContainer.Instance is { BInitialized: true } stages && stages.CurrentStage == stage, atMost, $"the stage {stage}");
        Run(0.1f);
    }

    /// <summary>The entry of a host list that leads to <see cref="Server"/>.</summary>
    public HostSetting WithServer(HostSetting entry) =>
        entry with { Address = Server.Address.Host, Port = Server.Address.Port, PublicKey = Server.Address.PublicKey };

    private SteppedServer StartServer()
    {
        GameTables.LoadOnce(Host.Resources);
        var server = new SteppedServer(Path.Combine(UserFolder, "server"), Time, ServerHandlers);
        Stepping += server.Step;
        Ended += server.Dispose;
        return server;
    }
}

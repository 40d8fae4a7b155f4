/*
 * Boots the client against a server that runs in the same process, signs up a guest and then
 * starts the chosen guide in the lobby. Open picks the guide, Boot connects client and server, and
 * Lead is a routine that waits for each stage of the login before it acts. The server steps once
 * at the end of each frame and takes its time from the host's clock through FrameTime. Its data
 * lies in a temporary folder that goes away with the component.
 */
using System.Collections;
using Kiv.Client.Events;
using Kiv.Client.Launch;
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Platform;
using Kiv.Client.Rankings;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Kiv.Server;
using Kiv.Tables;
using Kiv.Tables.Menus;

namespace Kiv.Lab.Tutorials;

/// <summary>Runs the whole program with a temporary server, and starts one guide in the lobby.</summary>
internal sealed class GuideScene : Component
{
    private const int Level = 20, TwirlaPiece = 140002, ShockwavePiece = 130018;

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("kiv-guide");
    /// <summary>
    /// Set by Boot, which has to run before Lead or OnDestroy use it.
    /// </summary>
    private SteppedServer _server = null!;

    private static GameStageLobby Lobby => GameStageLobby.Instance;
    /// <summary>
    /// Searches anew at each call and is null as long as the button does not exist, so Lead can
    /// wait for it.
    /// </summary>
    private static Button? SignUp => TutorialController_UI.Find("OnSignup")?.Get<Button>();
    private static bool IsInLobby => GameStageContainer.Instance is { BInitialized: true, CurrentStage: StageEnum.kLobby };

    /// <summary>
    /// The server was given this folder to work in, so it is disposed before the folder is deleted.
    /// </summary>
    protected override void OnDestroy()
    {
        _server.Dispose();
        _folder.Delete(recursive: true);
    }

    /// <summary>Starts the guide whose name ends with this word, such as <c>--name CoreLab</c> or <c>--name Tutorial2</c>.</summary>
    [LabScene("Tutorial/Guide")]
    private static void Open(Host host)
    {
        // Trainings also begin in the lobby, but show nothing there.
        var guide = LabOptions.Pick(LabOptions.Find("--name") ?? "CoreLab",
            Tutorial.All.Where(static one => Tutorial.Factory.Create(one, isForce: true)!.Steps[0].ScriptType.IsSubclassOf(typeof(GuideScript))));
        var scene = new SceneObject("Guide").Add<GuideScene>();
        scene.Boot(host);
        scene.StartRoutine(scene.Lead(guide));
    }

    /// <summary>
    /// The sockets and HTTP of the client are replaced before Bootup, so that the boot already
    /// talks to the local server.
    /// </summary>
    private void Boot(Host host)
    {
        GameTables.LoadOnce(host.Resources);
        _server = new SteppedServer(_folder.FullName, new FrameTime(host));
        host.On(FramePhase.End, _server.Step);
        (ClientNetwork.Instance.Sockets, ClientNetwork.Instance.Http) = (_server.Network, _server.Http);
        host.Preferences.Set("HAS_VIDEO_SHOWN", 0);
        TutorialManager.Instance.AddCondition(StageEnum.kLogin, static _ => false);
        TutorialManager.Instance.AddCondition(StageEnum.kLobby, static _ => false);
        var at = _server.Address;
        // Keeps the rest of the server entry and changes only its address, port and key to those
        // of the local server.
        Bootstrap.Bootup(host, new BootOptions
        {
            OwnServer = entry => Task.FromResult(entry with { Address = at.Host, Port = at.Port, PublicKey = at.PublicKey }),
            ShowsSplash = false, AutoLoginResolver = new GuestAutoLoginResolver(),
        });
    }

    /// <summary>
    /// Signs up, raises the new account to the level and pieces above, logs in again and starts the
    /// guide. Each wait guards the step after it, so the order matters.
    /// </summary>
    private IEnumerator Lead(ETutorialType guide)
    {
        yield return Wait.Until(static () => Bootstrap.IsBootDone && SignUp != null);
        yield return Wait.Seconds(0.5f);
        SignUp!.OnSubmit();
        // Besides the lobby it waits for open replies, so that the account is not changed in the
        // middle of a request.
        yield return Wait.Until(static () => IsInLobby && !KivGameServerManager.Instance.IsWaitingReply);
        _server.Server.Run(static call =>
            call.FindByNickname(DataManager.User.ServerData.Nickname)!.AtLevel(Level).With(TwirlaPiece, 10).With(ShockwavePiece, 5));
        // Marks the season popup and the season as seen for this account, before the lobby opens
        // the second time.
        PopupImplBubblePassSeasonStart.MarkAsShown();
        StageImplSeason.SetLastShownSeason(DataManager.User.ServerData.LoginID, DataManager.Season.ServerData.CurrentSeason);
        // The client has to log in again to see the account's new items.
        NetworkUIComponent.ReturnToLauncher();
        // The old lobby has to be gone first. Otherwise the next wait could be met at once by the
        // lobby that is about to close.
        yield return Wait.Until(static () => !IsInLobby);
        yield return Wait.Until(static () => IsInLobby && Lobby.IsIdle);
        // These two guides get their screen opened first, the profile for the partner and the
        // character screen for the other.
        if (guide is ETutorialType.kGuideChangeCharacter or ETutorialType.kGuidePartner)
            Lobby.ExecuteLobbyCommand(guide == ETutorialType.kGuidePartner ? ELobbyCommandType.kOpenMyProfile : ELobbyCommandType.kOpenCharacter);
        Lobby.StartRoutine(TutorialManager.Instance.Start(guide, Lobby.Disposables));
    }

    /// <summary>
    /// Gives the server the unscaled time of the host in ticks. Half a second is 5,000,000 ticks,
    /// which fits the frequency of 10,000,000 per second.
    /// </summary>
    private sealed class FrameTime(Host host) : TimeProvider
    {
        public override long TimestampFrequency => TimeSpan.TicksPerSecond;

        public override long GetTimestamp() => TimeSpan.FromSeconds(host.Clock.UnscaledTime).Ticks;
    }
}

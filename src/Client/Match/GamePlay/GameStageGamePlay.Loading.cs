using System.Collections;
using Kiv.Client.Developer;
using Kiv.Client.Launch;
using Kiv.Client.Tutorials;
using Kiv.Tables.Guides;
using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Match;

// Everything that the stage does from its entry to the countdown.
public sealed partial class GameStageGamePlay
{
    private const int ProgressStep = 5, Complete = 100;
    private const float GuideSeconds = 5;

    /// <summary>
    /// The seconds to wait for the server's clock. A connection that delivers no reading in this time is too slow for a match.
    /// </summary>
    private const float ClockPatience = 20;

    private const float TreasureIslandPause = 2;

    private MatchingInfoUI? _versus;
    private LoadingUI? _guide;

    private static MatchData.EStageID State => DataManager.Match.CustomData.State;

    private static bool IsTreasureIsland => DataManager.Match.CustomData.IsTreasureIsland;

    private static bool IsAlone => Room.IsForOne && !Room.Mode.IsCustomType();

    /// <summary>
    /// From 0 to 100; the other players wait until it is 100. While the player reads a guide, the loaded board counts for 50, and the pages
    /// that they have read for the rest. A player who is alone starts earlier: the screen then closes when the countdown begins.
    /// </summary>
    private int LoadProgress => SecondsToRead <= (IsAlone ? IntroBeforeCountdown : 0) ? Complete : (int)((1 + (_guide?.Progress ?? 0)) * Complete / 2);

    private float SecondsToRead => _guide?.SecondsLeft ?? _versus?.SecondsLeft ?? 0;

    /// <summary>The seconds between the start of the match's clock and the "3" of the countdown.</summary>
    private static float IntroBeforeCountdown => (GameModesTable.GetTableRow((int)Room.Mode)?.IntroDurationInMs ?? 0).MsToSec() - StartShow.CountdownSeconds;

    /// <summary>Loads the sounds that only matches need. Disposing the result frees them.</summary>
    public static IDisposable InitializeSoundPack()
    {
        var sounds = SoundClipController.Instance;
        sounds.FlushUnusedSoundClips();
        sounds.LoadSoundClipPackage("Ingame_Preload").Dispose();
        return Disposable.Create(sounds.FlushUnusedSoundClips);
    }

    private static void ReportMatchPrefsToServer()
    {
        var device = DevicePreferences.Instance;
        var controls = device.InterfaceControllerType != DevicePreferences.EControllerType.kJoystick ? 2
            : device.InterfaceJoyStickType == DevicePreferences.EJoyStickType.kPad0 ? 0 : 1;
        Server.SendCSMatchUpdateUserPref(new() { pref_info = { new() { pref_type = MatchPreferenceType.MPT_CONTROLL, pref_value = controls } } });
    }

    private IEnumerator DoMainRoutine(MatchingInfo info)
    {
        Server.IsWallclockSyncEnabled = true;
        ReportMatchPrefsToServer();
        var cast = new MatchCast(Room);
        DataManager.Preferences.IncreaseMathcingCount((int)Room.Mode, immediateSave: true);
        yield return ShowLoadingScreen(cast);

        yield return Wait.Until(static () => State is MatchData.EStageID.kGamePlaying or MatchData.EStageID.kGameResult);
        if (State == MatchData.EStageID.kGameResult)
        {
            LeaveEndedMatch();
            yield break;
        }

        var cacher = Hold(new GamePlayMessageCacher());
        cacher.Initialize(Server);
        if (IsTreasureIsland)
            yield return Wait.Seconds(TreasureIslandPause);
        // A match that begins in the lobby first moves the session to another server, which clears the known server time.
        yield return Wait.Until(static () => Server is { Flavor: "pvp", IsRedirecting: false });
        SCMatchInitData? init = null;
        Server.SendCSSCMatchInitData(new CSMatchInitData(), reply => init = reply);
        yield return Wait.Until(() => init != null);
        if (!CanStart(init!))
            yield break;

        var files = new MatchFiles(Host, Room);
        yield return files.PatchTablesFromGameServer(init!.match_snapshot.game_config_hash);
        // If the match began in the lobby, as on the treasure island, the move to another server has switched this off.
        Server.IsWallclockSyncEnabled = true;
        for (var patience = ClockPatience; !Server.IsWallclockAvailable; patience -= Server.IsConnected ? Host.Clock.UnscaledDelta : 0)
        {
            if (patience < 0)
            {
                GiveSeatBack();
                yield break;
            }
            yield return null;
        }
        Server.IsWallclockSyncEnabled = false;

        Hold(InitializeSoundPack());
        // PERF: the music, the board and the presentation are each loaded in a frame of their own. Otherwise the loading screen would
        // freeze.
        if (MapsTable.GetTableRow(Room.MapId)?.BGM is { } music)
            SoundClipController.Instance.PlayBGM(music);
        yield return null;
        var core = Hold(RemoteGameCore.Create(files.ReadMap(), InGameConfigTable.Get()!, Room.MapId));
        if (DeveloperView.Instance.IsOpen)
            Hold(new LocalPlayerMoveValidator()).Init(core);
        var configure = OnlineMatch.SetUp(core, cast, init, cacher, info.RoomRejoinedToken);
        yield return null;
        var view = Hold(new MatchView(Host, core, cast.ToViewOptions() with { StartsHidden = true, StartsWithWholeBoard = true }));
        yield return null;
        Match = Hold(new OnlineMatch(view, core, configure, cast, init));
        Match.Presentation.Failed += Fail;
        var playsAlone = cast.Slots.TrueForAll(slot => slot.State.IsAI || slot.UID == Room.PlayerIndex);
        if (Match.Presentation.Pad is { } pad)
        {
            var menu = new LeaveMenu(Host, playsAlone ? Match.Leave : null, pad)
            {
                IsBeforeStart = () => Match is { Core.HasStarted: false }, IsAllowed = IsPlaying, PauseServer = OwnServerPause,
            };
            _leaveMenu = pad.Menu = menu;
        }
        Recording.Instance.Recorder = Match.Recorder;
        yield return init.started ? JoinLate(Match) : StartWithAll(Match);
        CompleteLoadSequence();
    }

    /// <summary>Pauses the match on the game's own server, where nobody else plays. Null on any other server.</summary>
    private static Action<bool>? OwnServerPause => KivVersionServerManager.Instance.Host is not { IsOwnServer: true }
        || Bootstrap.Options.PauseOwnServer is not { } pause ? null : isPaused =>
        {
            pause(isPaused);
            Server.HoldWallclock(isPaused);
        };

    private IEnumerator ShowLoadingScreen(MatchCast cast)
    {
        (_versus, _guide) = (null, null);
        if (IsTreasureIsland)
            _guide = Hold(LoadingUIForTutorial.Create());
        else if (LoadingUIWithTutorial.GetTutorialIdToShow(Room.Mode) is > 0 and var page)
            _guide = Hold(LoadingUIWithTutorial.Create(page, GuideSeconds));
        else
        {
            var custom = Room.Mode.IsCustomType() ? Room.Config : null;
            _versus = Hold(new MatchingInfoUI(new(Room.Mode, cast.Slots, Room.PlayerIndex, cast.Colors)
            {
                WithLoadingInfo = true,
                LoadingTip = LoadingTipsTable.Get().GetTip((int)Room.Mode),
                UseSuperSkill = custom == null ? Room.Mode.IsSuperSkillEnabled() : custom.SuperSkillCoolTimeId != 0,
                UserGameItem = custom?.SkillCoolTimeId != 0,
            }));
            var reading = _versus.RoutineMatchingInfo();
            if (IsAlone)
                StartRoutine(reading);
            else
                yield return reading;
        }
    }

    private void GiveSeatBack()
    {
        // The first message leaves the match, the second one leaves the room.
        Server.SendCSQuitMatch();
        Server.SendCSQuitMatch();
        BreakOff("INGAMEUI:MSG_LINE_TOO_SLOW");
    }

    private void LeaveEndedMatch()
    {
        if (_result == null && DataManager.User.CustomData.IsWatching)
            Server.SendCSSCWatchQuit(new CSWatchQuit());
        BreakOff(MatchOver);
    }

    private bool CanStart(SCMatchInitData init)
    {
        switch (init.result)
        {
            case ErrorCode.EC_OK or ErrorCode.EC_GAME_MATCH_IN_LOBBY:
                // If the player restarts the game during this match, the splash screen is skipped.
                SplashSkipperUtility.SetSkipSplashUntil(DateTime.Now.AddMilliseconds(-(double)(init.match_snapshot.game_duration - init.match_snapshot.ts)));
                return true;
            case ErrorCode.EC_GAME_MATCH_BANNED_USER:
                Server.CloseSession(ESessionEventType.kMatchBannedUser);
                return false;
            default:
                BreakOff(init.result.ToString());
                return false;
        }
    }

    private IEnumerator StartWithAll(OnlineMatch match)
    {
        for (var told = 0; told < Complete || _loading is not { completed: true };)
        {
            if (LoadProgress is var progress && progress > told && (progress == Complete || progress >= told + ProgressStep))
                Server.SendCSMatchLoadingComplete(told = progress);
            _versus?.DoIdleMatchingInfoUI(_loading);
            yield return null;
        }
        yield return HideLoadingScreen();
        yield return Wait.Until(() => _lastPing != null);
        match.Begin((long)_lastPing!.time_reference_ms);
    }

    /// <summary>Starts the match behind the loading screen and waits until the player can be steered.</summary>
    private IEnumerator JoinLate(OnlineMatch match)
    {
        yield return Wait.Until(() => _lastPing != null && LoadProgress == Complete);
        if (match.Begin((long)_lastPing!.time_reference_ms, showsCountdown: false) == 0)
            yield return Wait.Until(() => match.Core.MyPlayer == null || match.Core.IsInitialControlAllocationComplete);
        yield return HideLoadingScreen();
    }

    private IEnumerator HideLoadingScreen()
    {
        _guide?.IsLoadingFinished = true;
        yield return Wait.Until(() => _guide is not { IsDisposed: false });
        if (_versus != null)
            yield return _versus.HideMatchingInfoUI();
    }
}

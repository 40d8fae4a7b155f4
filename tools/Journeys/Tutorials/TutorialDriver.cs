using Kiv.Client.Lobby;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Journeys.Lobby;
using Kiv.Server;

namespace Kiv.Journeys.Tutorials;

internal static class TutorialDriver
{
    public static TutorialManager Manager => TutorialManager.Instance;

    /// <summary>Plays a tutorial to its end, without other stages or a server.</summary>
    public static PlayerBot PlayAlone(this Driver game, ETutorialType type, PlayerBot? bot = null)
    {
        game.Prepare();
        game.ShootsNewScreens = false;
        var step = Tutorial.Factory.Create(type, isForce: true)!.Steps.First(static step => step.Container == StageEnum.kTutorial);
        bot = game.Play(TutorialScript.Factory.Create(step.ScriptType, type), bot);
        game.CheckTidy();
        return bot;
    }

    public static PlayerBot Play(this Driver game, TutorialScript script, PlayerBot? bot = null)
    {
        bot ??= new PlayerBot(game);
        script.StartRoutine(script.Run());
        bot.PlayUntil(() => script.IsEnded);
        game.Shot("end");
        script.Dispose();
        return bot;
    }

    /// <summary>Starts a training from the lobby, as the menu does.</summary>
    public static void StartTraining(this Driver game, ETutorialType type)
    {
        GameStageLobby.Instance.StartRoutine(Trainings.Start(type));
        game.UntilStage(StageEnum.kTutorial);
    }

    /// <summary>Enters the lobby without any completed guide. No guide starts by itself.</summary>
    public static void EnterLobbyUnguided(this Driver game, Action<Account>? build = null, int level = 8)
    {
        game.ShootsNewScreens = false;
        game.EnterLobby(level, account =>
        {
            account.Profile.TutorialFlags = [0, 0];
            build?.Invoke(account);
        });
    }

    /// <summary>Enters the lobby, and waits until the guide for this level has begun.</summary>
    public static void EnterLobbyAsNewPlayer(this Driver game, int level, Action<Account>? build = null)
    {
        game.EnterLobbyUnguided(build, level);
        game.Host.Preferences.Set(TutorialManager.ClearedKey(ETutorialType.kTutorial1), "");
        game.Host.Preferences.Save();
        game.ShowsTutorials = true;
        game.Relaunch();
        game.PassEntryPopups();
    }

    /// <summary>Closes the windows that the lobby shows before its guide, and returns how many there were.</summary>
    public static int PassEntryPopups(this Driver game)
    {
        game.Run(0.3f);
        var windows = 0;
        for (; !Manager.IsRunning && !GameStageLobby.Instance.IsIdle; windows++)
        {
            game.Check(windows < 20, "the lobby's popups can be closed");
            game.Key(Key.Escape);
            game.Run(0.5f);
        }
        return windows;
    }

    public static void StartGuide(ETutorialType type) => GameStageLobby.Instance.StartRoutine(Manager.Start(type, GameStageLobby.Instance.Disposables));

    public static PlayerBot PlayGuide(this Driver game, ETutorialType type)
    {
        var bot = new PlayerBot(game);
        StartGuide(type);
        game.Run();
        bot.PlayUntil(static () => !Manager.IsRunning);
        game.Run(0.2f);
        game.CheckTidy();
        return bot;
    }

    /// <summary>The player has already got the gifts for the characters, the skills and the cores.</summary>
    public static void HearAnnouncements(Account account) =>
        account.Profile.TutorialFlags = [0, 0x7 << (int)(ETutorialType.kTutorialNarration1 - 65)];

    /// <summary>Makes a friend to whom the player can propose.</summary>
    public static void Befriend(Account account)
    {
        var neighbour = Neighbours.All(account.Call).First();
        account.Follow(neighbour);
        neighbour.Follow(account);
    }

    /// <summary>Clicks one of several controls that are offered at the same time.</summary>
    public static void ClickTarget(this Driver game, string name)
    {
        game.MovePointer(Looks.AreaOf(TutorialController_UI.Find(name)!).Center);
        game.PressPointer();
        game.Release();
    }

    /// <summary>Checks that a tutorial has left nothing running, locked, frozen or on the screen.</summary>
    public static void CheckTidy(this Driver game)
    {
        game.Run();
        game.Check(!Manager.IsRunning && OpenRequest.Current == null);
        game.Check(game.Host.Clock is { IsPaused: false, Scale: 1 } && EventSystem.Current!.UsesKeys);
        game.Equal("", string.Join(", ", game.ShownSlots.Select(static slot => slot.SlotType).Where(static slot =>
            slot is UISlotType.kTutorial_Main or UISlotType.kTutorial_GameStartLoading or UISlotType.kInGame_InGameInfo || $"{slot}".StartsWith("kGuide_"))));
    }
}

using Kiv.Client.Lobby;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Engine.Ui;

namespace Kiv.Journeys.Tutorials;

internal static class TutorialDriver
{
    public static TutorialManager Manager => TutorialManager.Instance;

    /// <summary>Plays a tutorial's match to its end, without stages or a server.</summary>
    public static PlayerBot PlayAlone(this Driver game, ETutorialType type)
    {
        game.Prepare();
        game.ShootsNewScreens = false;
        var step = Tutorial.Factory.Create(type, isForce: true)!.Steps.First(static step => step.Container == StageEnum.kTutorial);
        var bot = game.Play(TutorialScript.Factory.Create(step.ScriptType, type));
        game.CheckTidy();
        return bot;
    }

    public static PlayerBot Play(this Driver game, TutorialScript script)
    {
        var bot = new PlayerBot(game);
        script.StartRoutine(script.Run());
        bot.PlayUntil(() => script.IsEnded);
        game.Shot("end");
        script.Dispose();
        return bot;
    }

    /// <summary>From the lobby into a training, as the menu does it.</summary>
    public static void StartTraining(this Driver game, ETutorialType type)
    {
        GameStageLobby.Instance.StartRoutine(Trainings.Start(type));
        game.UntilStage(StageEnum.kTutorial);
    }

    /// <summary>Nothing is left running, locked, frozen or on screen.</summary>
    public static void CheckTidy(this Driver game)
    {
        game.Run();
        game.Check(!Manager.IsRunning && OpenRequest.Current == null);
        game.Check(game.Host.Clock is { IsPaused: false, Scale: 1 } && EventSystem.Current!.UsesKeys);
        game.Equal("", string.Join(", ", game.ShownSlots.Select(static slot => slot.SlotType).Where(static slot =>
            slot is UISlotType.kTutorial_Main or UISlotType.kTutorial_GameStartLoading or UISlotType.kInGame_InGameInfo || $"{slot}".StartsWith("kGuide_"))));
    }
}

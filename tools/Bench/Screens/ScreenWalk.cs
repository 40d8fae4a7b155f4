using Kiv.Client.Lobby;
using Kiv.Client.Match;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Journeys.Driving;
using Kiv.Tables.Menus;

namespace Kiv.Bench.Screens;

/// <summary>One round from the lobby through a match, the plaza, every screen with its tabs, and Monster Mode's lobby.</summary>
internal sealed class ScreenWalk(Driver game)
{
    /// <summary>The name of the first part, from the splash to the lobby. The loading picture covers it.</summary>
    public const string Start = "start";

    private const float LookSeconds = 0.7f;

    /// <summary>The name of the screen that is opening. Null during a match, which other benchmarks measure.</summary>
    public string? Opening { get; private set; } = Start;

    /// <summary>The screens of the lobby that haven't been shown yet.</summary>
    public HashSet<ELobbyScreen> Unseen { get; } = [.. Enum.GetValues<ELobbyScreen>()];

    private static GameStageLobby Lobby => GameStageLobby.Instance;
    private static GameStageContainer Stages => GameStageContainer.Instance;

    public void Run()
    {
        ReturnToLobby();
        // The match and the plaza show other figures and maps each time. They come first, so that all rounds end in the same way.
        PlayMatch();
        Visit("plaza", Lobby.LobbyUI!.PlazaButton.Value!);
        // Menu commands come before the plain screens, since some screens need an answer from the server before they open.
        foreach (var command in Enum.GetValues<ELobbyCommandType>())
            Visit($"{command}", () => Lobby.ExecuteLobbyCommand(command));
        foreach (var screen in Enum.GetValues<ELobbyScreen>())
            if (Visit($"{screen}", () => Lobby.Screens.OpenAlone(screen, RichAccount.Friend)))
                Unseen.Remove(screen);
        VisitMonsterMode();
    }

    /// <summary>Opens a screen and its tabs. Returns false if nothing was shown.</summary>
    private bool Visit(string name, Action open)
    {
        var before = game.ShownSlots.ToArray();
        Open(name, open);
        var isSeen = game.ShownSlots.Except(before).Any();
        OpenTabs(name);
        ReturnToLobby();
        return isSeen;
    }

    /// <summary>Opens the screen during a frame, as a click would.</summary>
    private void Open(string name, Action open)
    {
        Opening = name;
        using (game.Host.On(FramePhase.Update, open))
            game.Run();
        game.Run(LookSeconds);
    }

    /// <summary>Opens all tabs, including those that appear only on another tab.</summary>
    private void OpenTabs(string screen)
    {
        var pressed = new HashSet<string>();
        while (Tabs().FirstOrDefault(tab => pressed.Add(PathOf(tab.Object))) is { } tab)
            Open($"{screen}/{tab.Object.Name}", tab.ExecuteToggle);
    }

    private IEnumerable<JOVToggle> Tabs() => game.Host.Root.FindAll<JOVToggle>()
        .Where(static toggle => toggle.Interactable && toggle.Object.Get<ControlLook>()?.Look == "tab")
        // Inner tabs come later in the template. They are pressed first, since they disappear with the next outer tab.
        .Reverse();

    private static string PathOf(SceneObject at) =>
        at.Parent is { } parent ? $"{PathOf(parent)}/{parent.Children.TakeWhile(child => child != at).Count()}" : "";

    private void VisitMonsterMode()
    {
        Open("monsters", Lobby.MatchEntry.OnTryMonsterMode);
        game.UntilStage(StageEnum.kMMLobby);
        foreach (var door in (string[])["Equipment", "Growth", "Rewards", "Shop"])
        {
            Opening = $"monsters/{door}";
            game.Click(door);
            game.Run(LookSeconds);
            OpenTabs(Opening);
            Open("monsters", static () => UISceneManager.Rewind(StageEnum.kMMLobby));
        }
        ReturnToLobby();
    }

    private void PlayMatch()
    {
        Open("search", Lobby.LobbyUI!.LastMatchButtonField.Value!);
        game.Until(static () => Lobby.Matching.MembersToJoin.Count > 0);
        Open("room", Lobby.Matching.AcceptMatching);
        game.UntilStage(StageEnum.kScoringMatchingRoom);
        game.Until(static () => Stages.CurrentStage == StageEnum.kGamePlay, atMost: 90);
        Opening = "match";
        game.Until(static () => Stages.CurrentStageComponent is GameStageGamePlay { Match.Presentation.IsActivated: true });
        game.Run(LookSeconds);
        Opening = null;
        while (Stages.CurrentStageComponent is GameStageGamePlay { Match.End: null })
            game.Step(0.1);
        Opening = "result";
        game.UntilStage(StageEnum.kGameScoreResult);
        Press(Key.Return, every: 1.5f, until: static () => Stages.CurrentStage != StageEnum.kGameScoreResult);
        ReturnToLobby();
    }

    private void ReturnToLobby()
    {
        Opening = "lobby";
        for (var presses = 0; !Lobby.IsIdle || game.ShownSlots.Any(static slot => slot.IsPopup); presses++)
        {
            game.Check(presses < 40, "the lobby can be reached again");
            if (Stages.CurrentStage == StageEnum.kPlaza)
                game.Click("Exit");
            else
                game.Key(presses % 3 == 2 ? Key.Return : Key.Escape);
            game.Run(0.4f);
        }
        Open("lobby", Lobby.Screens.ResetAllStageImpls);
    }

    private void Press(Key key, float every, Func<bool> until)
    {
        for (var presses = 0; !until(); presses++)
        {
            game.Check(presses < 40, $"{key} leads on");
            game.Key(key);
            game.Run(every);
        }
    }
}

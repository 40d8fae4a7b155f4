/*
 * Checks that a player can return to an idle lobby from wherever random play has led. Walk tests
 * for the lobby, makes one attempt and waits a second, in turns, until it arrives or throws a
 * DeadEnd fault. Monkey mends the network first and creates a new instance for each walk, so the
 * counts in _tried start empty. Presses go through the shared Hands and count towards the run's
 * total.
 */
using System.Text.RegularExpressions;
using Kiv.Client.Lobby;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Journeys.Driving;

namespace Kiv.Bench.Monkey;

/// <summary>
/// Looks for the way to the lobby as a player would: first by Escape and buttons that look like exits, then by
/// any control. Restarting the game isn't allowed.
/// </summary>
internal sealed partial class WayHome(Driver game, Random random, Diary diary, Hands hands)
{
    /// <summary>With one press a second, this takes longer than any match.</summary>
    private const int MostTries = 700;

    /// <summary>The minimum number of lobby controls that are reachable when nothing covers the lobby.</summary>
    private const int LobbyControls = 8;

    private readonly Dictionary<string, int> _tried = [];

    public void Walk()
    {
        diary.Note("looks for the lobby");
        // The walk's own presses would soon push the events that led here out of the log. When the
        // walk fails, LetGo is skipped, so the fault still gets this copy.
        diary.Hold();
        for (var tries = 0; !IsHome(); tries++)
        {
            if (tries == MostTries)
                throw new FaultException(FaultKind.DeadEnd, Describe());
            Try(tries);
            hands.Wait(1);
        }
        diary.LetGo();
    }

    /// <summary>
    /// Matches anywhere in an object's name, with exact case. Lobby(?!_) accepts a name that ends
    /// in Lobby, but not Lobby followed by an underscore.
    /// </summary>
    [GeneratedRegex("Close|Cancel|Back|Exit|Leave|Quit|Out|GiveUp|Skip|Lobby(?!_)|O[Kk]|Confirm|Next|Pause|Signup")]
    private static partial Regex WayOut();

    private bool IsHome()
    {
        if (!SeemsHome())
            return false;
        // After the session is lost, the lobby takes some seconds to notice.
        hands.Wait(2);
        return SeemsHome();
    }

    private bool SeemsHome() => Hands.Stage == StageEnum.kLobby && GameStageLobby.Instance is { IsIdle: true, Matching.IsUnderWay: false }
        && !UISceneManager.HasOpenPopup && !TutorialManager.Instance.IsRunning && KivGameServerManager.Instance is { IsConnected: true, IsWaitingReply: false }
        && EventSystem.Current!.UsesKeys && Target.AllWithinReach(game).Count(target => target.Slot == UISlotType.kLobby_Main) >= LobbyControls;

    private void Try(int tries)
    {
        var targets = Target.AllWithinReach(game).FindAll(target => target.IsClicked);
        // Confirming this popup would quit the game instead of leading to the lobby. Its other
        // buttons stay available.
        if (game.IsShown(UISlotType.kGlobal_QuitGamePopup))
            targets.RemoveAll(target => target.Slot == UISlotType.kGlobal_QuitGamePopup && target.Name.Contains("Confirm"));
        // The first 20 tries click only these, if there are any. Later, a third of the clicks
        // choose among all targets, in case the exits lead in a circle.
        var waysOut = targets.FindAll(target => WayOut().IsMatch(target.Object.Name) || target.Object.Get<Selectable>() is { IsCancel: true });
        if (OpenRequest.Current is GoalRequest && random.Next(2) == 0)
            hands.DoAsTold();
        else if (InputField.Focused != null && Hands.Stage == StageEnum.kLogin)
            hands.Type(hands.NewName());
        else if (random.Next(3) == 0)
            hands.Hold(Key.Escape);
        else if (Seldom(waysOut.Count > 0 && (tries < 20 || random.Next(3) != 0) ? waysOut : targets) is { } target)
            hands.Click(target);
        else if (!game.IsShown(UISlotType.kGlobal_QuitGamePopup))
            hands.Hold(Key.Return);
    }

    private Target? Seldom(List<Target> targets)
    {
        // The random part stays below 2.5, so a control with two more tries than another may still
        // win, but not one with three more. For an empty list MinBy returns null.
        var chosen = targets.MinBy(target => _tried.GetValueOrDefault(target.Name) + 2.5 * random.NextDouble());
        if (chosen != null)
            _tried[chosen.Name] = _tried.GetValueOrDefault(chosen.Name) + 1;
        return chosen;
    }

    /// <summary>
    /// Collects the state now, since the program is restarted after the fault.
    /// </summary>
    private string Describe() => $"No way to the lobby from {Hands.Stage}."
        + $"\n  History: {string.Join(", ", UISceneManager.Scenes.Select(scene => scene.GetType().Name))}"
        + $"\n  Shown: {string.Join(", ", game.ShownSlots.Select(slot => slot.SlotType))}"
        + $"\n  Replies due: {KivGameServerManager.Instance.SummarizeExpectingRepliesWithDigit()}; a popup is listed: {UISceneManager.HasOpenPopup}"
        + $"; tutorial: {TutorialManager.Instance.CurrentTutorial?.TutorialType}"
        + $"\n  Says: {string.Join(" | ", game.View.Texts.TakeLast(12))}";
}

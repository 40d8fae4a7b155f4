/*
 * Checks the training ground by logging in, entering the stage and then comparing the match's
 * state with what clicks and keys should have done to it. Both journeys go through LogIn and
 * Enter, and Enter hands back the match behind the stage, so they can read the board directly as
 * well as the screen. Values are captured before the steps that may change them, and a second
 * Enter returns a match with the starting settings again.
 */
using Kiv.Client.Match;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;

namespace Kiv.Journeys.Online;

internal static class TrainingJourneys
{
    private const UISlotType Popup = UISlotType.kTrainingGround_SettingPopup;

    [Journey("Online")]
    private static void Trains_with_every_setting(Driver game)
    {
        LogIn(game);
        var match = Enter(game);
        game.Shot("training ground");
        // Choosing a character puts another player object into match.Me, so the former one is kept
        // here for comparison and match.Me is read anew each time.
        var (before, cell) = (match.Me, match.Me.TargetCoord);

        game.Key(Key.Tab);
        // Read while the popup is open and compared after all the settings are made, which shows
        // that the match's clock stands still meanwhile.
        var time = match.Core.CurrentTime;
        game.Click("Peaceful");
        game.Check(!match.Bot.IsAllowedToPutBubble);
        game.Row(4, "ListCharacters").Click();
        // A new character stands on the old one's cell, and the change also lifts the ban on the
        // bot's bubbles, which is why Peaceful is clicked again below.
        game.Check(match.Me.CharacterType != before.CharacterType && match.Me.TargetCoord == cell && match.Bot.IsAllowedToPutBubble);
        game.Click("Peaceful");

        game.Row(0, "ListSuperSkills").Click();
        game.Row(3, "ListBasicSkills1").Click();
        game.Row(5, "ListBasicSkills2").Click();
        game.Check(match is { SuperSkillId: not 1003011, BasicSkillId01: not 2001011, BasicSkillId02: not 2002011 });
        game.Equal(match.BasicSkillId02, match.Me.GetSkillIdFromInputType(EInputType.kNormalSkill02Button));

        var (power, speed) = (match.Me.PowerStatLevel, match.Me.SpeedStatLevel);
        // Clicks beyond the maximum must leave the level there. Speed goes up and down again, so
        // from power 2 and speed 3 the result is 3 and 3.
        for (var i = 0; i < 9; i++)
            game.Click("Bubble/More");
        game.Click("Power/More");
        game.Click("Speed/More");
        game.Click("Speed/Less");
        game.Equal((match.Me.MaxBubbleLevel, power + 1, speed), (match.Me.BubbleStatLevel, match.Me.PowerStatLevel, match.Me.SpeedStatLevel));
        game.Check(!match.Bot.IsAllowedToPutBubble);
        game.Equal(time, match.Core.CurrentTime);
        game.Shot("training settings");

        game.Key(Key.Escape);
        game.Press(Key.Right);
        game.Run(1.5f);
        game.Release(Key.Right);
        game.Check(!game.IsShown(Popup) && match.Me.TargetCoord != cell, "the keys steer the new character");
        game.Key(Key.Space);
        game.Run(0.3f);
        game.Check(match.Core.GetAllBubbles().Exists(bubble => bubble.OwnerUID == match.Me.UID));
        game.Run(1);
        game.Shot("red cells have faded");

        game.Click("Back");
        game.UntilStage(StageEnum.kLobby);
        game.Check(Enter(game) is { SuperSkillId: 1003011 } again && again.Me.CharacterType == before.CharacterType, "the next visit starts afresh");
    }

    [Journey("Online")]
    private static void Comes_back_after_a_pop_in_training(Driver game)
    {
        LogIn(game);
        var match = Enter(game);
        match.Bot.IsAllowedToPutBubble = false;
        ((SingleGameCore)match.Core).TryPop(match.Me);
        game.Run(1.5f);
        game.Equal("2", game.Find("RespawnTimer").Text);
        game.Shot("training popped");

        game.Click("GameSetting");
        // These 3 seconds are longer than the 2 allowed for the rest of the wait after closing, so
        // a running timer would be noticed.
        game.Run(3);
        game.Check(match.Me.State is Player.PlayerDeadState, "the wait stands still under the popup");
        game.Click("ButtonCloseWindow");
        game.Until(() => match.Me.State is not Player.PlayerDeadState, atMost: 2);

        game.Run(2);
        ((SingleGameCore)match.Core).TryPop(match.Me);
        // Without this run, the wait below could end on the state from before the pop.
        game.Run();
        game.Until(() => match.Me.State is not Player.PlayerDeadState, atMost: 4);
        // Taken after the return, so that a change of place by the return itself doesn't count as
        // walking.
        var cell = match.Me.TargetCoord;
        game.Press(Key.Right);
        game.Run(1);
        game.Release(Key.Right);
        game.Check(match.Me.TargetCoord != cell, "the keys work as soon as the player is back");
    }

    private static void LogIn(Driver game)
    {
        game.ShootsNewScreens = false;
        game.LogIn();
    }

    private static TrainingMatch Enter(Driver game)
    {
        // Goes to the stage without the lobby's buttons. The cast below needs the stage to be
        // current, hence the waits before it.
        UISceneManager.MoveNext(StageEnum.kTrainingGround);
        game.UntilStage(StageEnum.kTrainingGround);
        game.See("TRAINING:WORD_FREE_TRAINING", atMost: 10);
        return ((GameStageTrainingGround)GameStageContainer.Instance.CurrentStageComponent!).Match;
    }
}

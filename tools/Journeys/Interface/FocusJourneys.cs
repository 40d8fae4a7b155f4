using System.Collections;
using Kiv.Client.Stages;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.MonsterMode;
using Kiv.Journeys.Tutorials;
using Kiv.Server;

namespace Kiv.Journeys.Interface;

/// <summary>Tests where the focus begins on a new screen, with mouse and keys in turn.</summary>
internal static class FocusJourneys
{
    private const string Feature = "Errands";

    [Journey(Feature)]
    private static void No_new_screen_begins_on_the_top_bar(Driver game)
    {
        game.Hands = Hands.Mouse;
        MonsterLobbyJourneys.Arrive(game);
        GoToBar(game);
        game.Click("Rewards");
        game.Run(1);
        game.Key(Key.Return);
        game.CheckFocus("Milestone");
        // The player chooses the way back on the bar itself.
        while (game.Focused!.Object.Name != "Back")
            game.Key(game.Focused.Object.FindAbove<FocusAside>() is { IsBar: true } ? Key.Left : Key.Up);
        game.Key(Key.Return);
        game.CheckFocus("EnterGameButton");
        game.Back();
        game.UntilStage(StageEnum.kLobby);
        game.CheckFocus("Play");
        GoToBar(game);
        game.Key(Key.Home);
        game.CheckFocus("Play");
    }

    [Journey(Feature)]
    private static void Arrows_in_the_lobby_jump_over_nothing_on_their_way(Driver game)
    {
        game.LogIn(static account => account.AtLevel(4).WithTutorialsDone());
        game.Until(static () => LobbyDriver.TheLobby.IsIdle);
        game.Hands = Hands.Keys;
        game.Steer(game.Find("Lobby/ComingUp").Object);
        game.Shot("coming up");
        game.Key(Key.Right);
        game.CheckFocus("DailyShopOpen");
        game.Steer(game.Find("Lobby/Pass").Object);
        game.Shot("pass");
        game.Steer(game.Find("Lobby/Invite").Object);
        game.Key(Key.Down);
        game.Shot("below invite");
        game.Check(game.Focused!.Object.Parent == game.Find("Lobby/Shop").Object.Parent, "Down leads to the row below");
    }

    [Journey(Feature)]
    private static void Pages_follow_the_focus(Driver game)
    {
        game.LogIn(static account => account.AtLevel(12).WithTutorialsDone());
        game.Until(static () => LobbyDriver.TheLobby.IsIdle);
        game.Hands = Hands.Keys;
        foreach (var button in (string[])["Shop", "SkillOpen", "PetOpen", "GrowthGuideButton", "Pass", "Modes", "Practice", "Ranking", "NewbieQuestButton",
            "EventOpen", "CoreLabOpen", "DailyShopOpen", "Friends", "CharacterChange", "Button_Gacha", "Profile", "Mail"])
        {
            game.Click(button);
            game.Run(1);
            if (button == "Shop")
                game.Click("Recommend");
            foreach (var key in (Key[])[Key.Down, Key.Up, Key.Right, Key.Down])
                for (var step = 0; step < 12; step++)
                {
                    game.Key(key);
                    game.CheckFocusIsWhole();
                }
            while (!game.IsShown("Lobby/Shop") || FocusStop.Of(game.Find("Lobby/Shop").Object) == null)
            {
                game.Back();
                game.Run(1);
            }
        }
    }

    [Journey(Feature)]
    private static void Up_and_Down_follow_the_path_of_levels_and_Left_returns_to_the_open_tab(Driver game)
    {
        game.LogIn(static account => account.AtLevel(9).WithTutorialsDone());
        game.Until(static () => LobbyDriver.TheLobby.IsIdle);
        game.Hands = Hands.Keys;
        game.Click("GrowthGuideButton");
        game.Run(1);
        game.CheckFocus("ClaimLevel");
        game.Key(Key.Left);
        foreach (var (key, level) in ((Key, int)[])[(Key.Down, 9), (Key.Down, 8), (Key.Down, 7), (Key.Up, 8), (Key.Up, 9)])
        {
            game.Key(key);
            game.Run(0.5f);
            game.Check(game.Focused!.Shows($"{level}"), $"{key} leads to level {level}, and not to {game.Focused.Text}");
        }
        game.Click("Tabs/Daily");
        game.Steer(game.Find("DailyQuests/Go").Object);
        while (game.Focused!.Object.Parent != game.Find("Tabs/Daily").Object.Parent)
            game.Key(Key.Left);
        game.CheckFocus("Daily");
    }

    [Journey(Feature)]
    private static void Arrows_lead_a_newcomer_to_neighbours_lessons_and_other_players(Driver game)
    {
        game.LogIn();
        game.Server.Server.Options.ServesOnePlayer = true;
        game.Relaunch();
        game.Until(static () => LobbyDriver.TheLobby.IsIdle);
        game.Hands = Hands.Keys;
        game.Key(Key.Left);
        game.Key(Key.Left);
        game.CheckFocus("TreasureIslandOpen");
        game.Key(Key.Left);
        game.CheckFocus("ComingUp");
        game.Click("Lobby/Modes");
        game.CheckFocus("CASUAL");
        game.Back();
        game.Click("Lobby/Practice");
        game.Run(1);
        game.Check(game.Focused!.Shows("TRAINING:WORD_TRAINING_GROUND"), "the focus begins at the lessons");
        game.Back();
        game.Click("Lobby/Friends");
        game.Click("FollowFriend/Discover");
        game.Run(1);
        game.Steer(game.Find("FollowFriendManagement/Profile").Object);
        game.Key(Key.Down);
        game.CheckFocus("Chat");
        game.Key(Key.Up);
        game.CheckFocus("Profile");
    }

    [Journey(Feature)]
    private static void Right_leads_from_mode_to_mode(Driver game)
    {
        game.LogIn(static account => account.AtLevel(12));
        game.Server.Server.Options.ServesOnePlayer = true;
        game.Relaunch();
        game.Until(static () => LobbyDriver.TheLobby.IsIdle);
        game.Hands = Hands.Keys;
        game.Click("Lobby/Modes");
        game.Run(1);
        string[] cards = ["REVIVAL", "SURVIVAL", "CASUAL", "LAB"];
        // The focus begins at the chosen group.
        game.CheckFocus("CASUAL");
        game.Key(Key.Left);
        game.Key(Key.Left);
        foreach (var card in cards)
        {
            game.CheckFocus(card);
            game.Key(Key.Right);
        }
        foreach (var card in cards.Reverse())
        {
            game.CheckFocus(card);
            // Down leads to the list of modes on the card and then to its Play button, and Up back.
            game.Key(Key.Down);
            game.CheckFocus("Choose");
            game.Key(Key.Down);
            game.CheckFocus("Start");
            game.Key(Key.Up);
            game.CheckFocus("Choose");
            game.Key(Key.Up);
            game.CheckFocus(card);
            game.Key(Key.Left);
        }
        // From list to list, Right never leads to a whole card, where Enter would start a match.
        game.Key(Key.Down);
        for (var i = 1; i < cards.Length; i++)
        {
            var list = game.Focused!.Object;
            game.Key(Key.Right);
            game.CheckFocus("Choose");
            game.Check(list != game.Focused?.Object);
        }
    }

    [Journey(Feature)]
    private static void A_window_begins_at_its_main_button_each_time(Driver game)
    {
        game.LogIn(static account => account.AtLevel(8));
        game.Until(static () => LobbyDriver.TheLobby.IsIdle);
        game.Hands = Hands.Keys;
        game.Key(Key.Down);
        // The second window opens before the player has moved the focus anywhere else.
        Show(() => Show(null));
        game.CheckFocus("OkButton");
        game.Key(Key.Up);
        game.CheckFocus("Reward");
        game.Key(Key.Return);
        game.Back();
        game.CheckFocus("OkButton");

        static void Show(Action? onClose) => new PopupImplCommonReward([new() { item = new() { item_id = 1001, count_delta = 1 } }],
            onClose == null ? null : () => Host.Current.StartRoutine(Later(onClose))).Show();

        static IEnumerator Later(Action action)
        {
            yield return null;
            action();
        }
    }

    [Journey(Feature)]
    private static void The_way_back_into_the_lobby_leads_to_the_button_of_each_screen(Driver game)
    {
        game.LogIn(static account => account.AtLevel(12).WithTutorialsDone());
        game.Until(static () => LobbyDriver.TheLobby.IsIdle);
        game.Hands = Hands.Keys;
        foreach (var button in (string[])["Shop", "Friends", "CharacterChange", "SkillOpen", "PetOpen", "GrowthGuideButton", "Pass", "Button_Gacha", "Modes",
            "Practice", "Ranking", "SuperSkill", "Profile", "Mail", "Chat", "NewbieQuestButton", "EventOpen", "CoreLabOpen", "DailyShopOpen", "Plaza"])
        {
            game.Click(button);
            game.Run(1);
            game.Key(Key.Down);
            game.Back();
            game.Run(1);
            game.CheckFocus(button);
        }
    }

    [Journey(Feature)]
    private static void A_new_day_begins_with_the_ring_and_loses_no_Enter(Driver game)
    {
        game.LogIn(static account => account.AtLevel(5).WithTutorialsDone());
        game.ShowsEvents = true;
        game.Until(static () => LobbyDriver.TheLobby.IsIdle);
        game.Key(Key.Down);
        game.Days(1);
        game.CheckFocus("Claim");
        game.Key(Key.Return);
        game.Until(() => game.Focused?.Object.Name == "OkButton");
        game.Key(Key.Return);
        game.PassEntryPopups();
        game.Run(0.8f);
        game.CheckFocus("Play");
        game.Key(Key.Left);
        game.Key(Key.Home);
        game.Key(Key.Return);
        game.Until(static () => LobbyDriver.TheLobby.Matching.IsUnderWay, atMost: 1);
    }

    private static void GoToBar(Driver game)
    {
        while (game.Focused?.Object.FindAbove<FocusAside>() is not { IsBar: true })
            game.Key(Key.Up);
    }
}

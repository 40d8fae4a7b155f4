/*
 * Plays through the record pages of a profile, once for the player's own account and once for a
 * neighbour's. Both journeys first write records straight into the server's account data, then
 * click through statistics, match list and match details and compare what is shown. The first also
 * saves, plays and deletes a replay, so its later steps depend on the match it plays at the start.
 * The second opens the profile by its id and needs no match of its own.
 */
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Journeys.Online;
using Kiv.Journeys.Results;
using Kiv.Journeys.Social;
using Kiv.Journeys.Tutorials;
using Kiv.Protocol;
using Kiv.Server;

namespace Kiv.Journeys.Profiles;

internal static class RecordJourneys
{
    [Journey("Profile")]
    private static void Finds_their_match_in_the_records_and_watches_its_replay(Driver game)
    {
        ServedMatch.LogIn(game, static account =>
        {
            // Together with the replay saved later, this entry would make two. One deletion must
            // still leave "0/5" at the end, so the entry with id -1 has to drop out by itself.
            account.AtLevel(6).Get<SavedReplays>().Entries.Add(new(-1, "gone", "gone"));
            // The win rates differ, so each percentage below points to one mode: 1 of 2 gives
            // 50.0%, 1 of 5 gives 20.0%, and 3 of 4 gives 75.0%, which is looked for after the
            // click on Seasons0.
            account.Get<MatchRecords>().Statistics.AddRange(
            [
                new() { game_mode_id = (int)GameMode.GM_21_CLASSIC_4V4, play_count = 2, win = 1 },
                new() { game_mode_id = (int)GameMode.GM_STANDARD, play_count = 4, win = 3 },
                new() { game_mode_id = (int)GameMode.GM_AI_EASY, play_count = 5, win = 1, ai_easy_win = 1 },
            ]);
        });
        ResultJourneys.Play(game, GameMode.GM_21_INDIV_EAT_DUMPLING, popped: []);
        ServedMatch.ShowLastPage(game);
        game.Click("SaveReplay");
        game.See("REPLAY:MSG_SAVE_REPLAY_CONFIRM");
        game.Run(3);
        game.Click("Okay");
        game.UntilStage(StageEnum.kLobby);
        game.PassEntryPopups();
        game.Click("Lobby/Friends");
        game.Click("FollowFriend/Search");
        // The player looks up their own name. The profile thus opens from the friends screen, and
        // the last step can check that going back ends at this search box.
        game.Type("FollowFriend/Nickname", Driver.Nickname);
        game.Click("FollowFriend/Find");
        game.Row(0, "Players").Click("Profile");
        game.Click("GameData");
        game.See("PROFILE:WORD_CURRENT_TIERS");
        game.Shot("tiers");
        game.Click("ToggleBtn_02");
        game.Row(0, "Modes");
        game.Shot("statistics");
        game.Wheel("Modes", 60);
        game.See("50.0%");
        game.See("20.0%");
        game.Shot("other modes");
        game.Click("Seasons0");
        game.See("75.0%");
        game.Shot("old modes");
        game.Click("ToggleBtn_03");
        game.Row(0, "Matches").Click("Detail");
        game.Until(() => game.IsShown("kProfile_Popup_BattleDetailInfo"));
        game.GoBack();
        game.Click("ToggleBtn_04");
        game.Row(0, "SavedList");
        game.Shot("replays");
        game.Row(0, "SavedList").Click("Play");
        game.UntilStage(StageEnum.kGameReplay);
        game.See("INGAMEUI:WORD_YOU");
        game.Run(1);
        UISceneManager.MoveBack();
        game.UntilStage(StageEnum.kLobby);
        game.Click("Editing");
        game.Row(0, "SavedList").Click("Delete");
        game.Confirm("REPLAY:MSG_DELETE_REPLAY_CONFIRM");
        game.See("0/5");
        game.GoBack();
        game.Find("FollowFriend/Nickname");
    }

    [Journey("Profile")]
    private static void Reads_a_neighbours_records(Driver game)
    {
        game.LogIn();
        game.Visit(game.Server.Server.Run(static call =>
        {
            var neighbour = Neighbours.All(call).Last();
            // Row 0 becomes a match decided by lives while row 3 keeps its points, so the details
            // of both kinds can be compared.
            neighbour.Get<MatchRecords>().History[0].game_mode = GameMode.GM_21_ELIMINATION_3V3;
            return neighbour.OpenId;
        }));
        game.Click("GameData");
        game.Click("ToggleBtn_02");
        game.Row(0, "Modes");
        game.Shot("statistics");
        game.Click("ToggleBtn_03");
        game.Row(3, "Matches");
        game.Shot("history");
        game.Row(3, "Matches").Click("Detail");
        game.See(UISlotType.kProfile_Popup_BattleDetailInfo);
        game.Check(ResultOf(game).Any(char.IsDigit), "the points of both teams");
        game.GoBack();
        game.Row(0, "Matches").Click("Detail");
        game.Check(!ResultOf(game).Any(char.IsDigit), "pops say nothing about a match that lives decide");
        game.Shot("match for lives");
        game.GoBack();
        game.Click("HallOfFame");
        game.Click("ToggleBtn_03");
        game.Row(5, "Seasons");

        static string ResultOf(Driver game) => game.Find("BattleDetailInfo/MatchResultLabel").Text;
    }
}

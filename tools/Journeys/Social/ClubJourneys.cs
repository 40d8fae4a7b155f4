/*
 * Plays through the life of a club in the real client windows: looking for one, joining, founding,
 * ruling, leaving and disbanding. A journey enters the lobby, clicks and types through the driver,
 * and waits for texts or objects that prove the outcome. Other people act by requests sent
 * straight to the server, so their effects reach the open windows from outside. Search,
 * EnterWithGems and Found hold the steps that several journeys share, and Found depends on the
 * balance that EnterWithGems sets.
 */
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.Online;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Texts;

namespace Kiv.Journeys.Social;

internal static class ClubJourneys
{
    /// <summary>
    /// Goes through the three answers to a wish to join: refused by a private club, an application
    /// to a club that approves its members, and entry at once. The rest uses the membership gained
    /// last, up to the moment when leaving is allowed.
    /// </summary>
    [Journey("Social")]
    private static void Looks_for_a_club_joins_and_leaves_it(Driver game)
    {
        // Choosy has to exist before the search below, and its approval policy turns the click on
        // Join into an application that can be cancelled.
        game.AddPerson("Ann", static account => Club.Found(account, "Choosy", "We pick with care.", ClubOpenType.COT_APPROVE));
        game.EnterLobby(level: 11);
        game.Click("Lobby/ClubOpen");
        game.Click("Look");
        game.RowWith("Clubs", "BlueLagoon").Click("Details");
        game.RowWith("Popup_Detail/People", "CLUB:WORD_CLUB_LEADER");
        game.Click("Popup_Detail/ByPoints");
        game.GoBack();
        // Search already ends with a click on Join, so the next line sees the answer to that
        // click.
        Search(game, "PearlDivers");
        game.See("CLUB:MSG_CANNOT_JOIN_PRIVATE");
        Search(game, "Choosy");
        game.Confirm("You have applied to Choosy.");
        game.Click("Panel_Main/Applications");
        game.RowWith("Clubs", "Choosy").Click("Cancel");
        game.See("CLUB:MSG_NO_APPLICATIONS");

        game.Click("Panel_Main/Browse");
        game.Type("Panel_Main/Wanted", "Squad");
        game.Click("Panel_Main/Search");
        // Waits for the old list to go. "Squad" is only a part of "SplashSquad" and must find
        // nothing, so the search wants more than a fragment from the end of a name.
        game.Until(() => !game.IsShown("BlueLagoon"));
        game.See("CLUB:MSG_NO_CLUBS");
        game.Type("Panel_Main/Wanted", "SplashSquad");
        game.Click("Panel_Main/Search");
        game.RowWith("Clubs", "SplashSquad").Click("Choose");
        // Join acts on the chosen club, so its name has to be showing before the click.
        game.Until(() => game.Find("ClubName").Shows("SplashSquad"));
        game.Shot("browse");
        game.Click("Panel_Main/Join");
        game.Confirm("SplashSquad");
        game.Click("Panel_Main/Attend");
        game.Click("ReceiveSuccess/Ok");
        // The draft contains a size tag. The board must show "size=99>all" as readable text, which
        // fails if the tag is taken as markup.
        game.Type("Panel_Main/Draft", "Hi <<size=99>all ");
        game.Click("Panel_Main/Emojis");
        game.Settle();
        game.Shot("palette");
        game.Row(2, "Palette").Click();
        game.Click("Panel_Main/Post");
        game.Until(() => game.Find("Posts").Shows("size=99>all"));
        game.Shot("board");
        game.Click("Panel_Main/Members");
        game.Click("Panel_Main/ByPoints");
        game.Shot("members");
        game.Click("Panel_Main/Ranking");
        game.RowWith("MyRank", "SplashSquad");
        game.Shot("ranking");
        game.Click("Panel_Main/Rewards");
        game.Shot("season-rewards");
        game.GoBack();
        game.Click("Panel_Main/MyClub");
        game.Click("Panel_Main/Leave");
        // The first attempt to leave comes too early and only brings the warning about 24 hours.
        // The player stays a member.
        game.Confirm(I18N.Format("CLUB:MSG_WARNING_LEAVE_TIME_MINIMUM", 24));

        // 1.1 days are 26.4 hours, just past the minimum of 24.
        game.Days(1.1);
        game.See("[SplashSquad]");
        game.Click("Lobby/ClubOpen");
        // The post from the day before must still be on the board.
        game.Until(() => game.Find("Posts").Shows("size=99>all"));
        game.Click("Panel_Main/Leave");
        game.Confirm("CLUB:MSG_CONFIRM_LEAVE");
        game.Confirm("You have left SplashSquad.");
        // After leaving, the lobby must drop the club label that was seen above as [SplashSquad].
        game.Check(!LobbyDriver.TheLobby.LobbyUI!.ClubLabelActive);
    }

    /// <summary>
    /// Follows the focus rather than the pointer: it must land on a useful button when a page
    /// opens, move on after a choice, and step back one level at a time.
    /// </summary>
    [Journey("Social")]
    private static void Chooses_a_club_by_keys(Driver game)
    {
        game.EnterLobby(level: 11);
        game.Hands = Hands.Keys;
        game.Click("Lobby/ClubOpen");
        game.Click("Look");
        game.Until(() => game.Focused?.Object.Name == "Choose");
        game.Key(Key.Left);
        game.Until(() => game.Focused?.Object.Name == "Join");
        game.RowWith("Clubs", "SplashSquad").Click("Choose");
        // Waits for both the focus and the name, since Escape is only meaningful here once the
        // choice has taken full effect.
        game.Until(() => game.Focused?.Object.Name == "Join" && game.Find("ClubName").Shows("SplashSquad"));
        // In a slow frame, the key is pressed and released at once.
        game.Tell(new KeyEvent(Key.Escape, IsDown: true), new KeyEvent(Key.Escape, IsDown: false));
        // Gives a second, wrong step back time to happen. One press may only move the focus from
        // Join to Choose; if it counted twice, the page would already be closed.
        game.Run(1);
        game.Equal("Choose", game.Focused?.Object.Name);
        game.Back();
        game.Until(() => game.Focused?.Object.Name == "Look");
    }

    /// <summary>
    /// Covers a change of membership that the player didn't cause: the window is open on the club
    /// search when the acceptance arrives, and must turn into the view of a member by itself.
    /// </summary>
    [Journey("Social")]
    private static void Is_welcomed_while_they_look_at_their_applications(Driver game)
    {
        game.EnterLobby(level: 11);
        // Ann is kept in a variable because she leads Choosy and has to accept the application
        // later.
        var ann = game.AddPerson("Ann", static account => Club.Found(account, "Choosy", "We pick with care.", ClubOpenType.COT_APPROVE));
        game.Click("Lobby/ClubOpen");
        game.Click("Look");
        Search(game, "Choosy");
        game.Confirm("You have applied to Choosy.");
        // Accepts on the server without any click in the client, so the welcome can only come from
        // a notification.
        ann.Succeed<SCClubAcceptMember>(new CSClubAcceptMember { open_id = SocialDriver.MyId });
        game.Confirm("Welcome to Choosy!");
        game.Find("Panel_Main/Members");
    }

    /// <summary>
    /// Takes a leader through applicants, the board, the settings, an expulsion and the handover.
    /// The steps build on each other: the accepted applicants are the people who are expelled and
    /// made leader later.
    /// </summary>
    [Journey("Social")]
    private static void Founds_a_club_rules_it_and_hands_it_over(Driver game)
    {
        EnterWithGems(game);
        game.Click("Lobby/ClubOpen");
        Found(game, "OnApproval");
        game.Run(2.5f);
        game.Click("Panel_Main/Applicants");
        // Rows count from 0, so this waits until a third applicant is listed. Two are accepted and
        // one declined below, which must leave the list empty.
        game.Row(2, "People");
        game.Shot("applicants");
        foreach (var _ in Enumerable.Range(0, 2))
        {
            // Takes the first row again, because the accepted person leaves the list and the next
            // one moves up.
            game.Row(0, "People").Click("Accept");
            game.Confirm("is now a member");
            game.Run(0.3f);
        }
        game.Row(0, "People").Click("Decline");
        game.See("CLUB:MSG_NO_APPLICANTS");
        // Late applies while the list is open and empty, so the row must appear without reopening
        // the page.
        game.AddPerson("Late").Succeed<SCClubJoin>(new CSClubJoin { club_name = "Otters" });
        game.RowWith("People", "Late");
        game.Click("Panel_Main/Board");
        game.Type("Panel_Main/Draft", "Match at eight!");
        game.Key(Key.Return);
        game.RowWith("Posts", "Match at eight!").Click("Pin");
        game.Check(game.Find("Pinned").Shows("Match at eight!"));
        game.Shot("pinned");
        game.Click("Pinned/Unpin");
        game.Until(() => !game.IsShown("Pinned"));

        game.Click("Panel_Main/Manage");
        game.Type("Management/Name", "Otters2");
        game.Click("Management/Rename");
        // Renaming asks first and reports afterwards, so two boxes have to be confirmed.
        game.Confirm("CLUB:MSG_CONFIRM_CHANGE_NAME");
        game.Confirm("The club is now called");
        game.Click("Management/Hidden");
        game.See("CLUB:MSG_PRIVATE");
        game.Shot("private");
        game.Click("Management/Free");
        // The note about a private club must follow the selected policy at once, before anything
        // is saved.
        game.Until(() => !game.IsShown("CLUB:MSG_PRIVATE"));
        game.Click("Management/Save");
        game.Confirm("CLUB:MSG_CONTENT_CHANGED");
        game.Click("Management/ExpelTab");
        // Two people were accepted, so one is still there for the handover after this expulsion.
        game.Row(0, "Others").Click("Expel");
        game.Confirm("from the club?");
        game.Confirm("has been removed");
        game.Click("Management/HandOverTab");
        game.Shot("hand-over");
        game.Row(0, "Others").Click("HandOver");
        game.Confirm("the leader?");
        game.Click("MessageBox/Confirm");
        // A leader is offered Disband, as Disbands_a_club shows. Finding Leave instead proves that
        // the leadership has passed on.
        game.Find("Panel_Main/Leave");
        game.GoBack();
        // The 2 can only come from the new name Otters2, so the lobby label has followed the
        // renaming.
        game.Check(LobbyDriver.TheLobby.LobbyUI!.ClubLabel.Value!.Contains('2'));
    }

    /// <summary>
    /// Guards against a view left over from browsing: after the club list was opened and closed,
    /// founding must lead to the player's own board with its Post button.
    /// </summary>
    [Journey("Social")]
    private static void A_founder_sees_their_club_even_after_a_look_at_others(Driver game)
    {
        EnterWithGems(game);
        game.Click("Lobby/ClubOpen");
        game.Click("Look");
        game.Find("Clubs");
        game.Key(Key.Escape);
        Found(game, "Free");
        game.Find("Panel_Main/Post");
    }

    /// <summary>
    /// Founds a hidden club and tries to disband it twice. The first try passes the question but
    /// meets the limit of 24 hours; the second comes after 26.4 hours and succeeds.
    /// </summary>
    [Journey("Social")]
    private static void Disbands_a_club(Driver game)
    {
        EnterWithGems(game);
        game.Click("Lobby/ClubOpen");
        Found(game, "Hidden");
        game.Click("Panel_Main/Disband");
        game.Confirm("CLUB:MSG_CONFIRM_DISBAND_WARNING");
        game.Confirm(I18N.Format("CLUB:MSG_WARNING_DISBAND_TIME_MINIMUM", 24));
        game.Days(1.1);
        game.Click("Lobby/ClubOpen");
        game.Click("Panel_Main/Disband");
        game.Confirm("CLUB:MSG_CONFIRM_DISBAND_WARNING");
        game.Confirm("CLUB:MSG_CLUB_DISBANDED");
        // Losing the club also has to close the window, so this waits for an idle lobby as well as
        // for the missing label.
        game.Until(static () => LobbyDriver.TheLobby.IsIdle && !LobbyDriver.TheLobby.LobbyUI!.ClubLabelActive);
    }

    /// <summary>
    /// Lets the client's picture of the club go stale: the server removes the player while the
    /// board is open, and the next click must bring the error and lead back to the lobby without a
    /// club label.
    /// </summary>
    [Journey("Social")]
    private static void Is_expelled_while_they_read_the_board(Driver game)
    {
        game.EnterLobby(build: static account => account.InClub());
        game.Click("Lobby/ClubOpen");
        game.Find("Panel_Main/Attend");
        game.Run(0.5f);
        game.WithAccount(static account => Club.Of(account)!.Dismiss(account));
        game.Click("Panel_Main/Attend");
        game.See("EC_CLUB_NOT_A_MEMBER");
        game.Until(static () => LobbyDriver.TheLobby.IsIdle && !LobbyDriver.TheLobby.LobbyUI!.ClubLabelActive);
    }

    /// <summary>
    /// Checks that the button for attendance becomes usable again at the change of day while the
    /// window stays open.
    /// </summary>
    [Journey("Social")]
    private static void Checks_in_again_when_the_day_changes(Driver game)
    {
        game.EnterLobby(build: static account => account.InClub());
        // Moves the clock to 20 seconds before the end of the server's day. With 5 hours left, it
        // moves by 4:59:40.
        game.Server.MoveClock(TimeSpan.FromSeconds(game.Server.Server.Run(static call => call.Calendar.Day.End - call.Now) - 20));
        game.Relaunch();
        game.Click("Lobby/ClubOpen");
        game.Click("Panel_Main/Attend");
        game.Click("ReceiveSuccess/Ok");
        // Waits for the button to lock first. Otherwise the next wait could pass at once on a
        // button that hasn't reacted yet.
        game.Until(() => !CanAttend());
        // The day ends within about 20 seconds, so 30 leave some room for the steps before and for
        // the refresh.
        game.Until(CanAttend, atMost: 30);
        game.Click("Panel_Main/Attend");
        game.Click("ReceiveSuccess/Ok");

        // Looks the button up anew on each call, so the result stays right even if the page is
        // rebuilt between two checks.
        bool CanAttend() => game.Find("Panel_Main/Attend").Object.Get<Selectable>()!.Interactable;
    }

    /// <summary>
    /// Needs more posts than fit at once, and two club mates who are busy in different ways: Ben in
    /// a mini game, Ann in a match. Only Ann's row may offer Watch.
    /// </summary>
    [Journey("Social")]
    private static void Reads_older_posts_and_watches_a_club_mate(Driver game)
    {
        ServedMatch.LogIn(game, static account => account.AtLevel(11).WithTutorialsDone().InClub());
        var ann = game.AddPerson("Ann", static account => account.InClub());
        foreach (var number in Enumerable.Range(1, 25))
            ann.Succeed<SCClubArticleCreate>(new CSClubArticleCreate { content = $"Post {number}." });
        game.Click("Lobby/ClubOpen");
        game.See("Post 25.");
        // The full stop matters: "Post 1." doesn't match "Post 10." or "Post 19.", so only the
        // oldest post ends the scrolling.
        game.ScrollTo("Posts", "Post 1.", -5);
        game.AddPerson("Ben", static account => account.InClub()).Succeed<SCStartMiniGame>(new CSStartMiniGame());
        _ = new ServedMatch(game, GameMode.GM_STANDARD, player: ann.OpenId);
        game.Click("Panel_Main/Members");
        game.Check(!game.RowWith("People", "Ben").Has("Watch"), "only a match can be watched");
        // Ann hides her profile before it is opened. The small popup with Block must still come up
        // for her.
        ann.Succeed<SCProfileChange>(new CSProfileChange { can_show_profile = false });
        game.RowWith("People", "Ann").Click("Profile");
        game.Find("UserInfoMiniPopup/Block");
        game.GoBack();
        game.RowWith("People", "Ann").Click("Watch");
        game.UntilStage(StageEnum.kGamePlay);
    }

    /// <summary>
    /// Fills the ranking with enough clubs that the wanted row has to be reached by scrolling.
    /// </summary>
    [Journey("Social")]
    private static void Scrolls_through_a_long_ranking(Driver game)
    {
        game.EnterLobby(level: 11);
        // The second argument is a count, so this makes twenty clubs, Club10 to Club29.
        foreach (var number in Enumerable.Range(10, 20))
            game.AddPerson($"P{number}", account => account.InClub($"Club{number}")).Succeed<SCClubAttendance>(new CSClubAttendance());
        game.Click("Lobby/ClubOpen");
        game.Click("Look");
        game.Click("Panel_Main/Ranking");
        game.ScrollTo("Ranks", "24", 5);
    }

    /// <summary>
    /// The name of the club carries a size tag, and the message box must show it as the plain text
    /// that TypedText.Plain yields.
    /// </summary>
    [Journey("Social")]
    private static void A_name_of_a_club_is_no_markup(Driver game)
    {
        game.AddPerson("Ann", static account => account.InClub("<size=99>A"));
        game.EnterLobby(build: static account => account.InClub("<size=99>A"));
        game.Click("Lobby/ClubOpen");
        game.Until(() => game.Find("OkMessageBox").Shows(TypedText.Plain("<size=99>A")));
    }

    /// <summary>
    /// The client lets a player of level 6 go through the whole dialog; the refusal comes from the
    /// server, and its error must reach the screen.
    /// </summary>
    [Journey("Social")]
    private static void The_server_says_when_a_founder_is_a_beginner(Driver game)
    {
        // The 500 gems rule out a lack of money as the reason for the refusal.
        game.EnterLobby(level: 6, build: static account => account.With(1009, 500));
        game.Click("Lobby/ClubOpen");
        game.Click("Found");
        game.Type("CreateNewClub/Name", "Otters");
        game.Click("CreateNewClub/Create");
        game.Click("ConfirmCreate/Confirm");
        game.See("EC_CLUB_CREATE_NOT_QUALIFIED");
        game.Shot("too-early");
    }

    /// <summary>
    /// Expects the page for browsing clubs to be open. It presses Join but leaves the answer to the
    /// caller, since that depends on the policy of the club: a refusal for PearlDivers, an
    /// application for Choosy.
    /// </summary>
    private static void Search(Driver game, string name)
    {
        game.Click("Panel_Main/RefreshClubs");
        game.Type("Panel_Main/Wanted", name);
        game.Click("Panel_Main/Search");
        // Without this wait, Join could still act on the club that was chosen before the search.
        game.Until(() => game.Find("ClubName").Shows(name));
        game.Click("Panel_Main/Join");
    }

    private static void EnterWithGems(Driver game) => game.EnterLobby(build: static account => account.With(1009, 500));

    /// <summary>
    /// Expects the window of a player without a club. The policy is the last part of the button's
    /// name: "OnApproval", "Free" or "Hidden".
    /// </summary>
    private static void Found(Driver game, string policy)
    {
        game.Click("Found");
        // Tries without a name first. The dialog must name the allowed length and stay open, as
        // the next steps go on in it.
        game.Click("CreateNewClub/Create");
        game.See("2 to 12 characters");
        game.Type("CreateNewClub/Name", "Otters");
        game.Type("CreateNewClub/Introduction", "We float together, hold hands while we sleep and lose no friend to the current.");
        game.Click($"CreateNewClub/{policy}");
        game.Click("CreateNewClub/Create");
        game.Click("ConfirmCreate/Confirm");
        game.See("[Otters]");
        // Ties in with EnterWithGems: 500 gems minus 70 for founding leave 430. A caller with
        // another balance would wait here in vain.
        game.Until(static () => DataManager.User.ServerData.Diamond == 430);
    }
}

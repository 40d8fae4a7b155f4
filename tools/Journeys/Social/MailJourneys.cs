/*
 * Checks the mailbox and the invitation center by clicking through the client, with mails posted
 * straight into the account on the server. Most mails are posted while the account is built,
 * before the login; others come from a host command, a server call or the server's own doings
 * during play. Rewards are judged by the windows that announce them and by the coin balance in
 * DataManager.User, which has to be read before anything is received. The later scenarios add
 * invitations from other players that were put aside and are answered from their list.
 */
using Kiv.Client.Models;
using Kiv.Client.Social;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Journeys.Interface;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.MonsterMode;
using Kiv.Journeys.Rooms;
using Kiv.Journeys.Widgets;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Items;
using static Kiv.Journeys.Social.SocialDriver;

namespace Kiv.Journeys.Social;

internal static class MailJourneys
{
    /// <summary>
    /// Item number of the coins in a mail, paired with an amount. What is received under it is
    /// added to Virir.
    /// </summary>
    private const int Coins = 1001;

    /// <summary>
    /// The coins come as 1, 10 and 100, so the final balance of before + 111 shows that each mail
    /// has paid exactly once. A mail left out or paid twice would give another sum, such as 110 or
    /// 112.
    /// </summary>
    [Journey("Social")]
    private static void Reads_receives_and_deletes_mail(Driver game)
    {
        game.EnterLobby(build: static account =>
        {
            account.PostMail(RegularMailing.MAINTENANCE, MailContentType.MCT_NONE, [new(Coins, 1)]);
            account.PostMail(RegularMailing.REDEEM_COUPON_REWARD, MailContentType.MCT_COUPON, [new(Coins, 10)]);
            account.PostMail(RegularMailing.CLUB_RANKING_REWARDS, MailContentType.MCT_CLUB_RANKING, [new(Coins, 100), new(120001, 1440)], "3");
            account.PostMail(RegularMailing.SUCCESS_PARTNER, MailContentType.MCT_PARTNER, [], "Ann");
        });
        var before = DataManager.User.ServerData.Virir.Value;
        game.Check(LobbyDriver.TheLobby.TopUserInfo.NewMarkMailBoxActive);
        game.Click("TopUserInfo/Mail");
        // The newest mail stands first. The partner mail was posted last, so it has no Previous,
        // and Next leads to the club ranking mail posted just before it, whose argument "3"
        // appears in the text.
        game.RowWith("Mails", "You and Ann are partners!").Click("Open");
        game.Check(!game.IsShown("DetailMail/Previous") && game.IsShown("DetailMail/Partner"));
        game.Click("DetailMail/Next");
        game.See("last season: 3");
        game.Shot("reward");
        game.Click("DetailMail/Receive");
        game.Click("ReceiveSuccess/Ok");
        game.Click("Mail_Main/ReceiveAll");
        // Each of the two mails has a window of its own.
        for (var mail = 0; mail < 2; mail++)
        {
            game.Click("ReceiveSuccess/Ok");
            game.Run(0.3f);
        }
        // Posts to everybody as the host would, from the server's command line. The key
        // COMMON:WORD_SHOP has to reach the list as the word Shop, and the quoted text has to
        // arrive whole, blanks included.
        game.Server.Server.Run(call => Commands.Run(call, "mail all COMMON:WORD_SHOP \"News: the plaza has a fountain\""));
        game.RowWith("Mails", "Shop").Click("Open");
        game.See("News: the plaza has a fountain");
        game.Shot("from the host");
        game.Click("DetailMail/Close");
        game.Click("Mail_Main/Close");
        // The visit to a tab reaches the server's usage report with a delay, so the report is
        // fetched again on each poll.
        game.Until(() => Usage().Contains("mail/0", StringComparison.Ordinal), atMost: 120);
        game.Check(!Usage().Contains("mail: ", StringComparison.Ordinal), "only the visits to its tabs count");

        // After a relaunch the balance and the mark come from the server, which rules out a sum
        // that only the running client believed in.
        game.Relaunch();
        game.Equal(before + 111, DataManager.User.ServerData.Virir.Value);
        game.Check(!LobbyDriver.TheLobby.TopUserInfo.NewMarkMailBoxActive);
        game.Click("TopUserInfo/Mail");
        // With keys the focus matters: when the last row has been deleted, it has to land on
        // Notices, since no row is left to hold it.
        game.Hands = Hands.Keys;
        game.Click("Mail_Main/DeleteRead");
        game.Confirm("MAILBOX:MSG_DELETE_READ_CONFIRM");
        game.See("MAILBOX:MSG_NO_SYSTEM");
        game.Run(0.3f);
        game.CheckFocus("Notices");
        game.Shot("empty");
        // This mail is posted while the empty mailbox is open, and its row has to appear without a
        // click.
        game.Server.Server.Run(static call => call.Find(MyId)!.PostMail(RegularMailing.MAINTENANCE, MailContentType.MCT_NONE, [new(Coins, 1)]));
        game.RowWith("Mails", "TITLE_MAINTENANCE");

        string Usage() => game.Server.Server.Run(static call => Commands.Run(call, "usage"));
    }

    /// <summary>
    /// Three mails give three reward windows, and only the one for 1 coin is confirmed before the
    /// room. The other two must stay away while the player is in the room and come back in the
    /// lobby, 100 before 10, each of them once.
    /// </summary>
    [Journey("Social")]
    private static void What_all_mails_brought_is_shown_after_a_room(Driver game)
    {
        game.EnterLobby(build: static account =>
        {
            foreach (var coins in new[] { 1, 10, 100 })
                account.PostMail(RegularMailing.MAINTENANCE, MailContentType.MCT_NONE, [new(Coins, coins)]);
        });
        game.Click("TopUserInfo/Mail");
        game.Click("Mail_Main/ReceiveAll");
        game.Click("ReceiveSuccess/Ok");
        game.Until(() => game.Find("ReceiveSuccess").Shows("10"));
        game.EnterCustomRoom();
        game.Run(1);
        game.Check(!game.IsShown(UISlotType.kQuest_ReceiveSuccessPopup));
        game.GoBack();
        game.UntilStage(StageEnum.kLobby);
        foreach (var coins in new[] { "100", "10" })
        {
            game.See(UISlotType.kQuest_ReceiveSuccessPopup);
            game.ShotAtRest($"{coins} coins after the room");
            game.Check(game.Find("ReceiveSuccess").Shows(coins));
            game.Click("ReceiveSuccess/Ok");
            game.Run(0.3f);
        }
        game.Check(!game.IsShown(UISlotType.kQuest_ReceiveSuccessPopup));
    }

    [Journey("Social")]
    private static void Finds_yesterdays_quest_rewards_in_the_mail(Driver game)
    {
        // The 95 points leave the account so close to the next rank that the points in the late
        // reward carry it over. That is why the rank-up is expected at the end.
        game.EnterLobby(build: static account => account.AtLevel(10).With((int)EBubblePassIds.kBubblePoint, 95));
        var before = DataManager.User.ServerData.Virir.Value;
        // The first login has fulfilled the quest "Come and play today", but nobody claims it.
        // Once the day has changed, the reward is found in the mail after the next login.
        game.Server.MoveClock(TimeSpan.FromDays(1));
        game.Relaunch();
        game.Check(LobbyDriver.TheLobby.TopUserInfo.NewMarkMailBoxActive);
        game.Click("TopUserInfo/Mail");
        game.RowWith("Mails", "Rewards you hadn't claimed").Click("Open");
        game.See("Come and play today");
        game.Shot("late reward");
        game.Click("DetailMail/Receive");
        game.See(UISlotType.kQuest_ReceiveSuccessPopup);
        game.GoBack();
        game.See("BPASS:WORD_RANK_UP");
        game.Check(DataManager.User.ServerData.Virir > before, "the mail has paid the coins");
    }

    [Journey("Social")]
    private static void Gets_a_gift_a_wish_and_an_invitation_from_a_neighbour(Driver game)
    {
        game.EnterLobby();
        // Following this computer account sets off everything below: it sends a gift, a wish and a
        // party invitation, with no message from the scenario on its behalf.
        StageImplAddFriend.CSFollowFriend($"{ComputerAccount.Prefix}08");
        game.Until(static () => LobbyDriver.TheLobby.TopUserInfo.NewMarkMailBoxActive);
        game.Click("TopUserInfo/Mail");
        game.RowWith("Mails", "A gift from").Click("Open");
        game.Settle();
        game.Shot("gift");
        game.Click("DetailMail/Receive");
        game.Click("ReceiveSuccess/Ok");
        // The invitation comes up over the mailbox and has to be put aside before the Wishes tab
        // can be used.
        game.See(UISlotType.kGlobal_InvitePartyPopup);
        game.GoBack();
        game.Click("Mail_Main/Wishes");
        game.RowWith("Mails", "has a wish").Click("Open");
        game.Run(0.5f);
        game.Shot("wish");
        game.Check(!game.Find("DetailMail").Shows("SHOP:WORD_SHELF_LIFE_PERMANENT"));
        game.Click("DetailMail/Decline");
        game.Confirm("Turn down");
        game.See("MAILBOX:MSG_NO_REQUESTS");
    }

    /// <summary>
    /// Three windows lie on each other: "Really?" first, the invitation over it, and "A late
    /// answer", which arrives last but may not cover the invitation. The first step back therefore
    /// removes the invitation alone, and the next two remove the boxes.
    /// </summary>
    [Journey("Social")]
    private static void An_invitation_that_was_put_aside_waits_behind_its_button(Driver game)
    {
        game.EnterLobby(level: 3);
        SharedOkCancelMessagebox.Instance.Add("", "Really?", static () => { });
        game.AddPerson("Ann").Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = MyId });
        game.See("Ann invites you to a party.");
        SharedOkMessageBox.Instance.Add("A late answer");
        game.GoBack();
        game.Check(!game.IsShown(UISlotType.kGlobal_InvitePartyPopup) && game.IsShown("Really?") && game.IsShown("A late answer"),
            "the invitation was in front of both boxes");
        game.GoBack();
        game.GoBack();
        game.Click("TopUserInfo/Invitations");
        game.Row(0, "Received").Click("Accept");
        game.Until(() => game.Find("Lobby/Partner").Shows("Ann"));
    }

    [Journey("Social")]
    private static void Has_mail_and_invitations_in_monster_mode(Driver game)
    {
        MonsterLobbyJourneys.Arrive(game, static account => account.PostMail(RegularMailing.MAINTENANCE, MailContentType.MCT_NONE, [new(Coins, 1)]));
        game.Click("TopUserInfo/Mail");
        game.Check(!game.IsShown("Mail_Main/Gifts"));
        game.Click("Mail_Main/ReceiveAll");
        game.Click("ReceiveSuccess/Ok");
        game.Click("Mail_Main/Close");
        var ann = game.AddPerson("Ann");
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = MyId });
        game.See("Ann invites you to a party.");
        game.GoBack();
        game.Click("TopUserInfo/Invitations");
        game.Row(0, "Received").Click("Profile");
        game.See(UISlotType.kGlobal_UserInfoMiniPopup);
        game.GoBack();
        game.Row(0, "Received").Click("Accept");
        // Accepting a party from monster mode takes the player to the main lobby, where the
        // leader's choice is shown.
        game.UntilStage(StageEnum.kLobby);
        game.See("LOBBY:MSG_LEADER_CHOOSES");
        game.Until(() => game.Find("Lobby/Partner").Shows("Ann"));
        ann.Send(new CSPairingQuit());
        game.See("COMMON:MSG_PARTY_DROP_OUT");

        // The first acceptance has led out of monster mode, so the mode is switched again. The
        // second invitation, this time to a room, must lead from there straight into that room.
        MonsterLobbyJourneys.SwitchMode(game);
        ann.Send(new CSJoinMatch { game_mode = GameMode.GM_STANDARD_CUSTOM });
        ann.Take<SCMatchRoomJoined>();
        ann.Succeed<SCMatchInvite>(new CSMatchInvite { invitee_id = MyId });
        game.Click("InvitePartyPopup/Accept");
        game.UntilStage(StageEnum.kCustomMatchingRoom);
    }
}

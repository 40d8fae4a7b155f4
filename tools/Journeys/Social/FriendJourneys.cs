/*
 * Plays through everything between the player and other people: following, searching, fans, news,
 * online notices, chat, flowers and the picker of friends. The player acts through the client's
 * windows, while people made by AddPerson or AddFriend send their requests straight to the server.
 * The journeys then wait for the client to show the change, or check what the other person
 * received. Ids of such people are "id-" plus the nickname, which some checks spell out.
 */
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Social;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Journeys.Lobby;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Menus;
using static Kiv.Journeys.Social.SocialDriver;

namespace Kiv.Journeys.Social;

internal static class FriendJourneys
{
    /// <summary>
    /// Follows one relationship from start to end: found, followed, mutual, favourite, unfollowed
    /// and followed again. The later steps depend on Ann's state from the earlier ones.
    /// </summary>
    [Journey("Social")]
    private static void Finds_follows_and_favours_players(Driver game)
    {
        game.EnterLobby();
        // Ann's deed is posted before the player follows her. The news must be empty at first and
        // show it once she is followed, with tier 5 written as LADDER:NAME_SILVER_2.
        var ann = game.AddPerson("Ann", static account => News.Post(account, SocialActionType.SAT_RANK_UP_CASUAL, tier: (LadderTierType)5));
        game.Click("Lobby/Friends");
        game.See("FRIEND:MSG_NO_NEWS");
        game.Shot("no news");
        game.Click("TopUserInfo/Info");
        game.See("HELP:FRIENDS_1");
        game.Shot("help");
        game.Key(Key.Escape);
        game.Click("FollowFriend/Discover");
        game.Row(0, "Cards");
        game.Run(0.3f);
        game.Shot("discover");
        game.Click("FollowFriend/Gender");
        game.Run(0.3f);
        game.Shot("genders");
        game.Row(2, "Genders").Click();
        game.Run(0.3f);
        // TrueForAll also holds for an empty list. The click on the first card below makes sure
        // that the filter has left someone.
        game.Check(DataManager.Friend.GetFriendList(DataManager.Friend.CustomData.CurrentSocialUsers.Value)
            .TrueForAll(one => one.Gender == Gender.GENDER_FEMALE));
        game.Row(0, "Cards").Click("Follow");

        game.Click("FollowFriend/Search");
        game.Type("FollowFriend/Nickname", Driver.Nickname);
        game.Click("FollowFriend/Find");
        game.RowWith("Players", Driver.Nickname);
        game.Run(1.5f);
        game.Type("FollowFriend/Nickname", "Ann");
        game.Click("FollowFriend/Find");
        game.RowWith("Players", "Ann").Click("Follow");
        game.Shot("found");
        // Checks the other side as well: Ann must have been told who follows her.
        game.Equal(MyId, ann.Take<SCFollowNotification>().id);
        ann.Succeed<SCFollowUser>(new CSFollowUser { follow_open_id = MyId });
        game.RowWith("Players", "Ann").Find("Mutual");
        game.Run(2.5f);
        game.Click("FollowFriend/Fans");
        game.RowWith("Players", "Ann").Find("New");
        game.Shot("fans");
        game.Click("FollowFriend/News");
        game.Check(game.RowWith("Deeds", "Ann").Shows("LADDER:NAME_SILVER_2"), "the news name her new tier");
        game.Shot("news");
        // Follows Ben while the news are open. This happens if the answer to "Follow" comes late.
        StageImplAddFriend.CSFollowFriend(game.AddPerson("Ben").OpenId);
        game.Until(static () => DataManager.Friend.GetFriendList(FriendsData.EFriendType.kGameFriend).Exists(static friend => friend.NickName == "Ben"));
        // Ben's arrival among the friends mustn't throw the open news page away, so Ann's deed has
        // to be there still.
        game.RowWith("Deeds", "Ann");
        game.Click("FollowFriend/Following");
        game.RowWith("Players", "Ann").Click("Favourite");
        game.Click("FollowFriend/FavouritesOnly");
        // Ben is followed too but isn't a favourite, so with the filter on, Ann comes first.
        game.Check(game.Row(0, "Players").Shows("Ann"));

        game.GoBack();
        game.Click("Lobby/Friends");
        game.Run(0.6f);
        game.Check(!game.Find("Players").Has("Favourite"));
        // Ann enters the plaza while the window is open. It is closed and opened again before her
        // new state is looked for.
        ann.Succeed<SCPlazaJoin>(new CSPlazaJoin());
        game.GoBack();
        game.Click("Lobby/Friends");
        game.Click("FollowFriend/Following");
        game.Until(() => game.RowWith("Players", "Ann").Shows("PS_IN_PLAZA"));
        game.Shot("in the plaza");
        game.Relaunch();
        game.Click("Lobby/Friends");
        game.Click("FollowFriend/Following");
        // The button reads Unfavourite after a relaunch, so the mark has outlived the client's
        // session.
        game.RowWith("Players", "Ann").Find("Unfavourite");
        game.Shot("following");
        game.RowWith("Players", "Ann").Click("Unfollow");
        // Unfollowing starts a wait before the same person can be followed again. It has to show
        // up in GetFollowAvailable first; then 30 seconds pass and the second follow must succeed.
        game.Until(static () => StageImplFriendBase.GetFollowAvailable("id-Ann") > 0);
        game.Run(30);
        game.RowWith("Players", "Ann").Click("Follow");
        game.Until(static () => DataManager.Friend.IsGameFriend("id-Ann"));
    }

    /// <summary>
    /// Searches for the same name before and after the person exists. The first, empty answer
    /// mustn't be kept for the second search.
    /// </summary>
    [Journey("Social")]
    private static void Finds_a_friend_who_has_just_signed_up(Driver game)
    {
        game.EnterLobby();
        game.Click("Lobby/Friends");
        game.Click("FollowFriend/Search");
        game.Type("FollowFriend/Nickname", "Ann");
        game.Click("FollowFriend/Find");
        game.See("COMMON:MSG_NO_SATISFIED_FRIENDS");
        game.AddPerson("Ann");
        game.Run(3);
        game.Click("FollowFriend/Find");
        game.RowWith("Players", "Ann");
    }

    /// <summary>
    /// Checks the order and the loading of a long list: the newest fan is on top and the oldest is
    /// reached only by scrolling. Afterwards the open list must follow live changes.
    /// </summary>
    [Journey("Social")]
    private static void Scrolls_to_the_first_of_many_fans(Driver game)
    {
        game.EnterLobby(build: static account =>
        {
            // TheFirst is created before the loop and so becomes the oldest fan. With the numbers
            // 2 to 205, there are 205 fans in all.
            NewAccount.Create(account.Call, "first", "TheFirst", Gender.GENDER_NONE).Follow(account);
            for (var number = 2; number <= 205; number++)
                NewAccount.Create(account.Call, $"fan{number}", $"Fan{number}", Gender.GENDER_NONE).Follow(account);
        });
        game.Click("Lobby/Friends");
        game.Click("FollowFriend/Fans");
        game.RowWith("Players", "Fan205");
        game.ScrollTo("Players", "TheFirst", 40);
        // Leaves the page and returns, so the live changes below meet a list that was opened a
        // second time after deep scrolling.
        game.Click("FollowFriend/Following");
        game.Click("FollowFriend/Fans");
        var ann = game.AddPerson("Ann");
        ann.Succeed<SCFollowUser>(new CSFollowUser { follow_open_id = MyId });
        game.RowWith("Players", "Ann");
        ann.Succeed<SCUnFollowUser>(new CSUnFollowUser { open_id = MyId });
        // The row must vanish soon after the unfollow, within 2 seconds and without reopening the
        // page.
        game.Until(() => !game.Find("Players").Shows("Ann"), atMost: 2);
    }

    /// <summary>
    /// Covers the notice in the lobby that names friends who are online, first with two friends and
    /// then with one who leaves together with the party.
    /// </summary>
    [Journey("Social")]
    private static void Friends_who_are_online_are_named_in_turn(Driver game)
    {
        game.EnterLobby();
        var (ann, ben) = (game.AddFriend("Ann"), game.AddFriend("Ben"));
        List<string> named = [];
        for (var turn = 0; turn < 3; turn++)
        {
            named.Add(game.Find("Lobby/OnlineUserNoticeLabel").Text);
            game.Run(30);
        }

        // Two friends are named one after the other, and the last name then stays: Ann, Ben, Ben
        // passes, while Ann, Ben, Ann fails.
        game.Check(named[0] != named[1] && named[1] == named[2], string.Join(", ", named));
        // With Ben gone, only Ann could still be named in the notice.
        ben.Send(new CSLogout());
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = MyId });
        game.Click("InvitePartyPopup/Accept");
        game.Until(static () => StageImplParty.HasParty);
        game.Run(1);
        ann.Send(new CSLogout());
        game.Until(static () => !StageImplParty.HasParty);
        // Looks at 60 single frames, because a notice that flashes up for one frame would slip
        // through a check at the end.
        for (var frames = 0; frames < 60; frames++)
        {
            game.Run();
            game.Check(!game.IsShown("Lobby/OnlineUserNoticeLabel"), "a friend who has left with the party isn't called online");
        }
    }

    /// <summary>
    /// Clicks Follow twice before the first answer can arrive, and expects no complaint that the
    /// player is already a friend.
    /// </summary>
    [Journey("Social")]
    private static void A_double_click_follows_a_player_once(Driver game)
    {
        game.EnterLobby();
        game.AddPerson("Ann");
        game.Click("Lobby/Friends");
        game.Click("FollowFriend/Search");
        game.Type("FollowFriend/Nickname", "Ann");
        game.Click("FollowFriend/Find");
        // The delay is set after the search, right before the clicks. It keeps the first request
        // on its way while the second click happens.
        game.Server.Network.Latency = TimeSpan.FromMilliseconds(200);
        game.RowWith("Players", "Ann").Click("Follow");
        game.PressPointer();
        game.Release();
        game.Run(1);
        game.Check(!game.IsShown("EC_FRIEND_ALREADY_FRIEND"));
    }

    /// <summary>
    /// Sharing works in both directions: while it is on, the player sees Ann and Ann sees the
    /// player; when it is off, neither list may show the other.
    /// </summary>
    [Journey("Social")]
    private static void Finds_players_on_the_same_network_while_they_can_find_the_player(Driver game)
    {
        game.EnterLobby();
        var ann = game.AddFriend("Ann");
        // The same request is sent three times in this journey, before, during and after sharing,
        // so the answers can be compared.
        var look = new CSFriendList { list_type = FriendListType.FLT_NEAR };
        ann.Succeed<SCFriendList>(look);
        game.Click("Lobby/Friends");
        game.Click("FollowFriend/Discover");
        game.Click("FollowFriend/Nearby");
        game.See("FRIEND:MSG_NOT_SHARING");
        game.Shot("not sharing");
        game.Click("FollowFriend/Sharing");
        // While sharing is off there may be no Cards to search, so Has comes first and && skips
        // the row until the list exists.
        game.Until(() => game.Find("FollowFriend").Has("Cards") && game.RowWith("Cards", "Ann").Shows("FRIEND:WORD_SAME_NETWORK"));
        game.Check(game.RowWith("Cards", "Ann").Shows("FRIEND:WORD_MUTUAL"), "the card marks a friend");
        game.RowWith("Cards", "Ann").Find("Costume");
        game.Shot("nearby");
        // Single fails on an empty list as well as on a second entry, so Ann must see the player
        // and nobody else.
        game.Equal(MyId, ann.Succeed<SCFriendList>(look).friends.Single().open_id);
        game.Click("FollowFriend/Sharing");
        game.See("FRIEND:MSG_NOT_SHARING");
        // Sends the request again at each check, until the server has stopped listing the player.
        game.Until(() => ann.Succeed<SCFriendList>(look).friends.Count == 0);
    }

    /// <summary>
    /// Follows messages and notices across stages. The unread line must stay visible in the room,
    /// and the news of a new fan, which arrives there, must be seen back in the lobby.
    /// </summary>
    [Journey("Social")]
    private static void Hears_of_friends(Driver game)
    {
        game.EnterLobby();
        var (ann, bob) = (game.AddFriend("Ann"), game.AddPerson("Bob"));
        ann.Send(new CSChatMessage { chat_type = ChatType.CT_FRIEND, to_open_id = MyId, chat_msg = new() { msg = "An old line" } });
        game.See("An old line");
        game.Shot("unread");
        LobbyDriver.TheLobby.ExecuteLobbyCommand(ELobbyCommandType.kTryCustomMatch);
        game.UntilStage(StageEnum.kCustomMatchingRoom);
        // Bob follows while the player is in the room. The notice is looked for only after GoBack.
        bob.Succeed<SCFollowUser>(new CSFollowUser { follow_open_id = MyId });
        game.Run(1);
        game.Shot("unread in a room");
        game.See("An old line");
        game.GoBack();
        game.See("Bob is now following you!");
        game.Run(1);
        game.Shot("followed");
        game.Click("NewPrivateMessage");
        game.Until(() => game.Find("ChatWindow").Shows("An old line"));
        game.Click("ChatWindow/Close");

        ann.Succeed<SCPlazaJoin>(new CSPlazaJoin());
        game.Click("Lobby/Invite");
        // Stores the row in the pattern so that both checks read the same lookup: Ann's state and
        // the button to invite her.
        game.Until(() => game.RowWith("Players", "Ann") is var row && row.Shows("PS_IN_PLAZA") && row.Has("Invite"));
        game.Shot("a friend in the plaza");
    }

    /// <summary>
    /// Types without clicking into a field first. The words only arrive if the search page and the
    /// chat window take the focus themselves.
    /// </summary>
    [Journey("Social")]
    private static void Writes_at_once_where_a_window_asks_for_words(Driver game)
    {
        game.EnterLobby();
        game.AddFriend("Ann");
        game.Click("Lobby/Friends");
        game.Click("FollowFriend/Search");
        game.Run(0.3f);
        game.Type("Ann");
        game.Equal("Ann", game.Find("FollowFriend/Nickname").Text);
        game.Click("FollowFriend/Following");
        game.Run(0.5f);
        game.Hands = Hands.Mouse;
        game.RowWith("Players", "Ann").Click("Chat");
        game.Run(0.12f);
        // The second click follows after 0.12 seconds at the same spot, as in a double click. It
        // mustn't take the focus away from the chat window that is opening.
        game.ClickPointer();
        game.See(UISlotType.kChatting_ChatWindow);
        game.Run(0.5f);
        game.Type("Hello");
        game.Equal("Hello", game.Find("ChatWindow/ChatText").Text);
    }

    /// <summary>
    /// Sends flowers in three ways, then receives some, and follows the balance and both histories.
    /// The amounts are linked: changing the 3 flowers or 500 gems at the start changes the numbers
    /// expected below.
    /// </summary>
    [Journey("Social")]
    private static void Sends_flowers_and_gets_some(Driver game)
    {
        game.EnterLobby(build: static account => account.With(1009, 500).With(Flowers.ItemId, 3));
        var ann = game.AddFriend("Ann", static account => account.With(Flowers.ItemId, 1000));
        game.Click("Lobby/Friends");
        game.Click("FollowFriend/Following");
        game.RowWith("Players", "Ann").Click("Flowers");
        game.See("To Ann");
        game.Hover("PresentFlower/About");
        game.See("GIFT:MSG_ABOUT_FLOWERS");
        game.Shot("about");
        game.Click("PresentFlower/Free");
        game.Confirm("Flowers sent to Ann: 1");
        game.Click("PresentFlower/kHundred/Send");
        // The free flower doesn't touch the stock of 3, so 100 - 3 = 97 are missing and have to be
        // bought.
        game.Confirm("Flowers missing: 97");
        game.Confirm("Flowers sent to Ann: 100");
        // The 97 flowers cost 164 gems: 500 - 164 = 336.
        game.Equal(336, (int)DataManager.User.ServerData.Diamond.Value);
        // Ann gets one notification for each gift. Adding them gives 1 + 100 = 101, whichever
        // comes first.
        game.Equal(101, ann.Take<SCSocialNotification>().flower_count + ann.Take<SCSocialNotification>().flower_count);
        game.Click("PresentFlower/AnyNumber");
        game.Click("PresentFlower/kIncrease10");
        // The number starts at 1, and the button adds 10.
        game.See("Charm +11");
        game.Shot("number");
        game.Type("PresentFlower/Number", "25");
        game.See("Charm +25");
        game.GoBack();
        game.GoBack();

        // Ann gives away all of the 1000 flowers she was set up with, and the effect must open
        // wherever the player is.
        ann.Succeed<SCSendFlower>(new CSSendFlower { target_open_id = MyId, flower_count = 1000 });
        game.See(UISlotType.kGlobal_ReceiveFlowerEffect);
        game.Run(0.8f);
        game.Shot("rain");
        // Writes the gift into the history on the server. After the relaunch, it must appear under
        // GiftsGot, apart from the flowers.
        game.Server.Server.Run(static call => GiftHistory.RecordItem(call.FindByNickname("Ann")!, call.Find(MyId)!, 120001, 90));
        game.Relaunch();
        LobbyDriver.TheLobby.OpenPresentFlower(ann.OpenId);
        game.See("Free (2)");
        game.GoBack();
        new PopupImplFlowerList().Open(MyId);
        game.RowWith("History", "Flowers from Ann: 1000").Find("New");
        game.Click("FlowerList/GiftsGot");
        game.RowWith("History", "From Ann");
        game.Shot("presents");
    }

    /// <summary>
    /// Opens the picker twice: once to see that only mutual friends are offered, and once with a
    /// filter that leaves out friends who have a partner.
    /// </summary>
    [Journey("Social")]
    private static void Picks_among_mutual_friends_only(Driver game)
    {
        game.EnterLobby();
        // The player follows Bob, but Bob doesn't follow back, so he mustn't be offered.
        game.AddPerson("Bob", static account => account.Call.Find(MyId)!.Follow(account));
        game.AddFriend("Ann");
        // Names are appended, so a callback that ran twice would give "AnnAnn" and fail the check.
        var picked = "";
        new PopupImplSelectFriendPopupUI().Show(friend => picked += friend.NickName);
        game.Run(0.5f);
        game.Shot("picker");
        game.Check(!game.Find("SelectFriend").Shows("Bob"));
        game.Row(0, "Friends").Click("Choose");
        game.Equal("Ann", picked);

        // Cat is a mutual friend like Ann and differs only in having a partner, so only the filter
        // can keep her out.
        game.AddFriend("Cat", static account => account.Get<Circle>().PartnerId = "id-Bob");
        var picker = new PopupImplSelectFriendPopupUI();
        picker.SetExcludeFilter(PopupImplSelectFriendPopupUI.EFriendExcludeFilter.kPartner);
        picker.Show(static _ => { });
        // Waits for Ann first. On a list that is still empty, the check for Cat would pass without
        // proving anything.
        game.RowWith("SelectFriend/Friends", "Ann");
        game.Check(!game.Find("SelectFriend").Shows("Cat"));
    }
}

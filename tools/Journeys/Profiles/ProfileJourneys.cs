/*
 * Plays the profile screens through the client's user interface, one journey for each method
 * marked with Journey. A journey logs in with a prepared account, adds other people such as Ann or
 * Bob, clicks and types, and waits with See or Until for the result. The other people send their
 * requests straight to the server, so their actions can reach the player while a screen or an
 * editor is open. The steps build on each other: row numbers, counters and balances follow from
 * what was done before, so a step that is added or moved changes the values expected further down.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Profile;
using Kiv.Client.Social;
using Kiv.Client.Ui;
using Kiv.Client.Util;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Sound;
using Kiv.Engine.Ui;
using Kiv.Journeys.Chat;
using Kiv.Journeys.Social;
using Kiv.Journeys.Widgets;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;
using Kiv.Tables.Menus;
using Kiv.Tables.Texts;

namespace Kiv.Journeys.Profiles;

internal static class ProfileJourneys
{
    [Journey("Profile")]
    private static void Writes_a_greeting_and_changes_their_name(Driver game)
    {
        // The 100 of item 1009 are the gems that pay for the second change of the profile below.
        game.LogIn(static account => account.With(1009, 100).InClub());
        game.OpenMyProfile();
        game.Click("Greeting");
        game.Write("Bubbles forever", button: null);
        game.Until(() => !game.IsShown("SpeechPopup"));
        game.Click("Greeting");
        // Gives the editor time to open, so that Enter reaches it and not the screen below.
        game.Run(0.5f);
        game.Key(Key.Return);
        // A wrongly pressed button would open its window in this time. Without the pause, the
        // check for its absence would pass too early.
        game.Run(0.5f);
        game.Check(!game.IsShown("SpeechPopup") && !game.IsShown("Apply"), "Enter closes the editor and presses nothing below it");
        game.Click("Rename");
        game.Write("Splashy", "Apply");
        game.See("COMMON:MSG_INFO_CHANGE_SUCCESSFUL");
        // The new name must reach the file on disk, not just the screen.
        game.Check(File.ReadAllText(Path.Combine(game.UserFolder, "accounts.json")).Contains("Splashy", StringComparison.Ordinal),
            "the list of players on this computer has the new name");
        game.Click("Rename");
        game.Click("Female");
        game.Click("Apply");
        // The first change went through without a question; this second one asks before it takes
        // gems.
        game.Confirm("CLUB:MSG_CONFIRM_CHANGE_INFO");
        // 100 gems less the price of 20 leave 80. A charge for the first change as well would
        // leave less, and the wait would fail.
        game.Until(static () => DataManager.User.ServerData.Diamond == 80);
        game.Run(1.5f);
        game.Hover("CostumePoints");
        game.Run(1);
        game.Shot("own");
        // A higher sorting order is drawn later, so the tooltip must have the larger number to lie
        // on top of the panel.
        game.Check(OrderOf<ProxyData_GameControl_CostumePointTooltip>() > OrderOf<ProxyData_Profile_SocialProfile>(), "the panel is behind the explanation");
        game.Click("FrameWnd/Gifts");
        game.See("PROFILE:MSG_FLOWER_LOG_NONE_RECEIVED");
        // After the restart the greeting has to come from what was saved, not from the memory of
        // the running client.
        game.Relaunch();
        game.OpenMyProfile();
        game.See("Bubbles forever");
        var fan = game.AddPerson("Ann", static account => account.With(Flowers.ItemId, 3));
        // Send does not check an answer, so the wait for the fan count below shows that the follow
        // has arrived.
        fan.Send(new CSFollowUser { follow_open_id = SocialDriver.MyId });
        game.Until(() => game.Find("FansCount").Text == "1");
        game.Click("FrameWnd/Gifts");
        // The gift window is already open when the flowers come, so the row has to appear in it
        // live, with its mark for new entries.
        fan.Succeed<SCSendFlower>(new CSSendFlower { target_open_id = SocialDriver.MyId, flower_count = 3 });
        game.RowWith("History", "Flowers from Ann: 3").Find("New");
        game.GoBack();
        // Three flowers make three charm points.
        game.Until(() => game.Find("CharmPoint").Text == "3");
        // Two edits were made, the name and then the gender, and the name from the first must
        // survive the second.
        game.Equal(("Splashy", 2L), (DataManager.User.ServerData.Nickname.Value, DataManager.User.ServerData.ProfileEditCount.Value));
        game.GoBack();
        game.Until(static () => GameStageLobby.Instance.IsIdle);

        // Finds the open view of the type and climbs to the canvas above it. Both views must be
        // open at the time of the call, or the lookup fails.
        int OrderOf<T>() where T : ProxyData => game.Host.Root.Find<T>()!.Object.FindAbove<Canvas>()!.SortingOrder;
    }

    [Journey("Profile")]
    private static void Changes_picture_and_frame(Driver game)
    {
        game.LogIn(static account => account.AtLevel(10).With(7000002, 3000));
        game.OpenMyProfile();
        game.Click("ChangePicture");
        // Row 4 of the choices leads to picture index 3, so rows and indices are one apart here.
        game.Row(4, "Choices").Click();
        game.Click("Use");
        game.Until(static () => DataManager.User.ServerData.ProfileImageIndex == 3);
        // Row 0 stands for the player's own photo, and Use then leads to the choice of a file.
        game.Row(0, "Choices").Click();
        game.Click("Use");
        game.PreviewPhoto();
        // Leaves the preview without a confirmation. The popup must close, and the next Use must
        // be able to start over.
        game.GoBack();
        game.Check(!game.IsShown(UISlotType.kProfile_PicUploadPopup));
        game.Click("Use");
        game.PickPhoto();
        game.Confirm("PROFILE:MSG_PROFILE_PIC_UPLOAD_SUCCESSFUL");
        game.Click("Frames");
        game.Row(2, "Choices").Click();
        game.Click("Use");
        game.See("COMMON:WORD_IN_USE");
        game.Shot("frames");
        game.GoBack();
        game.Click("SocialProfile/Picture");
        game.Until(() => game.IsShown("kProfile_Popup_EnlargedProfileImage"));
        game.Run(0.5f);
        game.GoBack();
        game.Click("ChangePicture");
        game.Click("Delete");
        game.Confirm("COMMON:MSG_DELETE_CONFIRM");
        // Deleting the photo puts the picture index back to 0.
        game.Until(static () => DataManager.User.ServerData.ProfileImageIndex == 0);
        game.Click("Frames");
        // The account was given just the frame that was used above. Use on this other frame leads
        // to the shop, at the frame with the shells.
        game.Row(3, "Choices").Click();
        game.Click("Use");
        game.Until(() => game.IsShown("kShop_Main"));
        game.See("WARDROBE:NAME_FRAME_SHELLS");
        game.GoBack();
        game.See("PROFILE:WORD_ALBUM");
    }

    [Journey("Profile")]
    private static void Fills_their_album_and_looks_at_a_friends(Driver game)
    {
        game.LogIn();
        // Picture 99 already has two reporters, so a single report by the player makes three,
        // which hides it.
        var ann = game.AddPerson("Ann", static account => account.Get<Album>().Pictures.AddRange(
        [
            new() { Id = 98, Time = 1, File = account.StorePhoto() }, new() { Id = 99, Time = 2, File = account.StorePhoto(), Reporters = ["one", "two"] },
        ]));
        game.OpenMyProfile();
        foreach (var (place, count) in ((string, int)[])[("Photo0", 1), ("Photo1", 2)])
        {
            game.Click(place);
            game.PickPhoto();
            // The picture enters the profile only when the upload has been answered. Waiting for
            // count 1 before the second upload keeps the two apart.
            game.Until(() => DataManager.Profiles.CustomData.GetMyProfile()!.social_data.picture_list.Count == count);
        }
        game.Click("Photo1");
        game.Click("Delete");
        game.Confirm("COMMON:MSG_DELETE_CONFIRM");
        // Two pictures less the deleted one leave one, shown as the first of one.
        game.See("1/1");
        game.Visit(ann.OpenId);
        game.Click("Photo0");
        game.Click("Heart");
        game.Until(() => (game.Find("Likes").Text, game.Find("Views").Text) == ("1", "1"));
        game.Shot("liked");
        // Goes to the other picture and back, so that the first one is looked at again and its
        // views rise from 1 to 2.
        game.Click("Small1");
        game.Click("Small0");
        game.Until(() => game.Find("Views").Text == "2");
        // The same person's second heart must not count, so the likes stay at 1 while the views
        // have grown.
        game.Click("Heart");
        game.Equal("1", game.Find("Likes").Text);
        game.Click("PersonalAlbumPopup/Report");
        game.Write("Not a nice one", "Submit");
        game.See("REPORT:MSG_PENALTY_PHOTO_HIDDEN");
        game.Run(1.5f);
        game.Shot("hidden");
    }

    [Journey("Profile")]
    private static void A_late_answer_hides_the_picture_that_was_reported(Driver game)
    {
        game.LogIn();
        // The same album as in the journey above: one more report on the picture with two
        // reporters hides it.
        var ann = game.AddPerson("Ann", static account => account.Get<Album>().Pictures.AddRange(
        [
            new() { Id = 98, Time = 1, File = account.StorePhoto() }, new() { Id = 99, Time = 2, File = account.StorePhoto(), Reporters = ["one", "two"] },
        ]));
        game.Visit(ann.OpenId);
        game.Click("Photo0");
        game.Click("PersonalAlbumPopup/Report");
        // The profile is loaded again while the player writes the report.
        var profiles = DataManager.Profiles.CustomData.UserProfiles;
        // Keeps the profile object that the open album started with, so that the wait below can
        // tell when a newly loaded one has replaced it.
        var old = profiles.Value[ann.OpenId];
        // The notification makes the client load the profile again. The lookup in the wait allows
        // for the entry being absent in the meantime.
        game.WithAccount(static account => account.Push(new SCPartnerNotification()));
        game.Until(() => profiles.Value.GetValueOrDefault(ann.OpenId) is { } loaded && loaded != old);
        // Slows the line after the reload, so that the answer to the report comes when the player
        // has already moved on to the other picture.
        game.Line.Latency = TimeSpan.FromMilliseconds(400);
        game.Write("Not a nice one", "Submit");
        game.Back();
        game.Click("Small1");
        game.See("REPORT:MSG_REPORT_SUCCESSFUL", atMost: 3);
        // The late answer must neither move the player away from the second picture nor cover it
        // with the notice about the hidden one.
        game.See("2/2");
        game.Check(!game.IsShown("REPORT:MSG_PENALTY_PHOTO_HIDDEN"));
        // Back at the reported picture, the notice has to be there, although the answer came while
        // another was shown.
        game.Click("Small0");
        game.See("REPORT:MSG_PENALTY_PHOTO_HIDDEN");
    }

    [Journey("Profile")]
    private static void Meets_somebody_through_their_card(Driver game)
    {
        const int partyHat = 120001;
        game.LogIn(static account => account.AtLevel(9).Rich());
        var ann = game.AddPerson("Ann", static account =>
        {
            // Takes the first hat on sale that fits any character, so the journey does not depend
            // on a certain item number. First throws if the shop has none.
            var hat = ShopTable.Get()!.Rows.First(row =>
                row.IsOnSale && row.CharacterID == 0 && ItemTable.GetTableRow(row.ItemID)?.Type3 == (int)SlotType.ST_HAT
                && ItemTable.GetItemType(row.ItemID) == EItemType1.kEquip).ItemID;
            // The daily shop has an offer for the party hat, too.
            account.With(hat).With(partyHat).WithCharacter(3, 4).Get<Loadout>().Outfits[1] =
                new() { Worn = { [SlotType.ST_HAT] = hat, [SlotType.ST_HEAD] = partyHat } };
        });
        GameStageLobby.Instance.OpenMiniProfile(ann.OpenId);
        game.Click("UserInfoMiniPopup/Follow");
        game.Click("UserInfoMiniPopup/Block");
        game.Confirm("PROFILE:MSG_CONFIRM_BLOCK");
        game.See("SETTINGS:WORD_UNBLOCK");
        game.Click("UserInfoMiniPopup/Profile");
        // The follow came before the block, and the fan count still shows it.
        game.Until(() => game.Find("FansCount").Text == "1");
        // A follow cannot be undone right away, so this waits until the client allows the next
        // change.
        game.Until(() => StageImplFriendBase.IsFollowAvailable(ann.OpenId), atMost: 31);
        game.Click("FrameWnd/Unfollow");
        game.Until(() => game.Find("FansCount").Text == "0");
        game.Click("ToggleBtn_02");
        game.Click("FrameWnd/Flowers");
        game.Click("Free");
        game.Confirm("Flowers sent to Ann: 1");
        game.Click("PresentFlowerPopup/Close");
        game.Click("ToggleBtn_01");
        // The free flower must also show up in the list of senders on the first tab.
        game.Until(() => game.Find("Senders").Has("Profile"));
        game.Run(2);
        game.Shot("other");
        game.Click("BuyOutfit");
        game.ShotAtRest("outfit");
        game.Click("PurchasePopup/Buy");
        game.Confirm("SHOP:DRESS_AUTO_EQUIP");
        // Asks the server, not the screen: the purchase must have dressed the player's own
        // character 1 in both pieces, with the party hat in the head slot.
        game.Until(() => game.OnServer(static me => me.DescribeCharacter(1) is { item_hat: not null, item_head.item_id: partyHat }));
        game.Click("HisShowRoom");
        game.Run(1.5f);
        game.Shot("showroom");
        game.Drag("Stands", new(-500, 0));
        // Leaves the showroom for another screen by way of the money display, to see that going
        // back restores the showroom and its stands.
        game.Click("TopUserInfo/Money1009");
        game.Until(() => !game.IsShown("Stands"));
        game.Run(1);
        game.GoBack();
        game.Until(() => game.IsShown("Stands") && game.IsShown("PROFILE:WORD_SHOWROOM"));
        game.GoBack();
        game.See("PROFILE:WORD_ALBUM");
    }

    [Journey("Profile")]
    private static void Talks_on_the_message_boards(Driver game)
    {
        game.LogIn();
        var ann = game.AddPerson("Ann");
        // The markup in the text checks that a post from somebody else can contain tags.
        ann.Succeed<SCCreateArticle>(new CSCreateArticle { target_open_id = SocialDriver.MyId, content = "Good <b>game</b>!" });
        game.OpenMyProfile();
        game.Check(game.IsShown("NewPosts"));
        game.Click("ToggleBtn_02");
        game.Row(0, "Posts").Click("Reply");
        game.Type("Thanks!");
        game.Click("Send");
        // Ann's post and the reply make two.
        game.See("2/100");
        game.Row(1, "Posts").Click("Pin");
        // The pinned post is shown as an extra row on top, without a Reply button. Row 0 is now
        // Ann's pinned post, row 1 the reply and row 2 Ann's post in its usual place.
        game.Until(() => game.Row(0, "Posts").Shows("Ann") && !game.Row(0, "Posts").Has("Reply"));
        game.Row(2, "Posts").Click("Heart");
        // The heart was given in row 2 but is read in row 0, so both rows of the same post must be
        // updated.
        game.Until(() => game.Row(0, "Posts").Find("Heart").Text == "1");
        game.Shot("pinned");
        // Row 1 is the reply, so Ann's post remains and the counter falls from 2 to 1.
        game.Row(1, "Posts").Click("Delete");
        game.Confirm("PROFILE:MSG_DELETE_MESSAGE_CONFIRM");
        game.See("1/100");
        game.Check(ann.Succeed<SCArticleList>(new CSArticleList { target_open_id = SocialDriver.MyId, include_notice = true }).notice_article.like_count == 1);
        game.GoBack();
        game.OpenMyProfile();
        game.Click("ToggleBtn_02");
        // With the reply gone, row 1 is Ann's post in its usual place, which the player has
        // already liked.
        game.Row(1, "Posts").Click("Heart");
        game.Run(1);
        game.Check(!game.IsShown("EC_INVALID_ARTICLE_AUTH") && game.Row(0, "Posts").Find("Heart").Text == "1", "a second like changes nothing");
        game.Visit(ann.OpenId);
        game.Click("ToggleBtn_02");
        game.Type("MessageInput", "Hi <Reply>Ann</Reply>");
        game.Click("Send");
        // The tags typed by the player are left out of the shown text, and their content stays.
        game.See("Hi Ann");
        game.Equal(SocialNotificationType.SNT_ARTICLE, ann.Take<SCSocialNotification>().type);

        // From here a sentence is typed in three pieces, with an invitation and a lost connection
        // between them. The editor must keep both its focus and its text.
        game.Type("MessageInput", "And ");
        game.AddPerson("Bob").Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = SocialDriver.MyId });
        game.Until(() => game.IsShown(UISlotType.kGlobal_InvitePartyPopup));
        // Nobody answers the invitation, so this waits for the popup to go away by itself.
        game.Until(() => !game.IsShown(UISlotType.kGlobal_InvitePartyPopup));
        game.Type("good ");
        game.Server.Network.Cut();
        game.See(UISlotType.kGlobal_NetworkPendingUI);
        game.Run(0.2f);
        // Type without a target goes to the focused field, so this text is lost if the network
        // notice has taken the focus.
        game.Type("bye");
        game.Equal("And good bye", InputField.Focused!.Text);
    }

    [Journey("Profile")]
    private static void Pages_through_their_board_and_reports_a_post(Driver game)
    {
        game.LogIn();
        var ann = game.AddPerson("Ann");
        ann.Succeed<SCCreateArticle>(new CSCreateArticle { target_open_id = SocialDriver.MyId, content = "The oldest" });
        game.See("SETTINGS:MSG_NOTICE_SPC_PROFILE");
        // Sends the 24 posts without the screen, which is quicker than typing. With Ann's post the
        // board holds 25.
        foreach (var number in Enumerable.Range(1, 24))
            KivGameServerManager.Instance.SendRequestCreateArticle(null, $"Post {number}.", static _ => { });
        game.Run(3);
        game.OpenMyProfile();
        game.Click("ToggleBtn_02");
        game.See("25/100");
        game.Row(0, "Posts").Click("Reply");
        game.Find("Replying");
        // Deletes the very post that is being replied to.
        game.Row(0, "Posts").Click("Delete");
        game.Confirm("PROFILE:MSG_DELETE_MESSAGE_CONFIRM");
        game.See("24/100");
        game.Check(!game.IsShown("Replying"), "nobody replies to what is gone");
        game.Type("MessageInput", "Still here");
        game.Click("Send");
        // The short limit demands that the player's own post appears promptly at the top.
        game.Until(() => game.Row(0, "Posts").Shows("Still here"), atMost: 2);
        game.AddPerson("Bob").Succeed<SCCreateArticle>(new CSCreateArticle { target_open_id = SocialDriver.MyId, content = "Me too" });
        game.See("Me too");
        // The board is open, so Bob's post is shown directly and needs no mark for new posts.
        game.Check(!game.IsShown("NewPosts"));
        // Bob's post is in row 0, so row 1 is "Still here". The count runs 25, 24, 25, 26 and now
        // 25 again.
        game.Row(1, "Posts").Click("Delete");
        game.Confirm("PROFILE:MSG_DELETE_MESSAGE_CONFIRM");
        game.ScrollTo("Posts", "The oldest", 5);
        // Scrolling down to the oldest post has to load the remaining pages, without gaps or
        // doubles: 25 posts, the last of them in row 24.
        game.Equal(25, DataManager.Profiles.CustomData.ArticleDataMap.Value.Count);
        game.Row(24, "Posts").Click("Report");
        game.Write("Not a nice one", "Submit");
        // This is the first report on Ann's post, so it is accepted but the post is not hidden.
        game.See("REPORT:MSG_REPORT_SUCCESSFUL");
    }

    [Journey("Profile")]
    private static void Reports_a_post_while_another_arrives(Driver game)
    {
        game.LogIn();
        game.AddPerson("Ann").Succeed<SCCreateArticle>(new CSCreateArticle { target_open_id = SocialDriver.MyId, content = "Boo" });
        // Two reports are already there, so the player's own is the third and hides the post.
        game.WithAccount(static account => account.Get<MessageBoard>().Posts[0].Reporters.UnionWith(["one", "two"]));
        game.OpenMyProfile();
        game.Click("ToggleBtn_02");
        game.Row(0, "Posts").Click("Report");
        // Bob's post arrives while the report is being written and pushes Ann's from row 0 to row
        // 1. The report must stay with Ann's post: Bob's has no other reporters and would not be
        // hidden.
        game.AddPerson("Bob").Succeed<SCCreateArticle>(new CSCreateArticle { target_open_id = SocialDriver.MyId, content = "Hello" });
        game.Until(static () => DataManager.Profiles.CustomData.ArticleDataMap.Value.Count == 2);
        game.Write("Not a nice one", "Submit");
        game.See("PROFILE:MSG_POST_HIDDEN");
    }

    [Journey("Profile")]
    private static void Loses_a_frame_that_runs_out(Driver game)
    {
        // The amount of 1 gives the frame a short life, so that it ends during the journey while
        // it is still worn.
        game.LogIn(static account => account.With(7000002, 1).Profile.Border = 7000002);
        game.OpenMyProfile();
        game.Click("ChangePicture");
        game.Click("Frames");
        game.Equal(7000002, DataManager.User.ServerData.ProfileBorderImageIndex.Value);
        // The client must fall back to the default frame by itself, with the list of frames open.
        game.Until(static () => DataManager.User.ServerData.ProfileBorderImageIndex == Profile.DefaultBorder, atMost: 65);
        game.See("COMMON:WORD_IN_USE");
    }

    [Journey("Profile")]
    private static void Finds_a_partner_and_breaks_up(Driver game)
    {
        game.LogIn(static account => account.AtLevel(9).Rich());
        // Ann is added as a friend, because a proposal between people who are not friends is
        // refused, as shown further down.
        var ann = game.AddFriend("Ann", static account => account.Rich().WithCharacter(2).Get<Loadout>().Character = 2);
        GameStageLobby.Instance.ExecuteLobbyCommand(ELobbyCommandType.kOpenMyProfilePartner);
        game.See("0/100");
        ann.Succeed<SCProposePartner>(new CSProposePartner { target_open_id = SocialDriver.MyId, ring_id = 10020002, love_letter = "Be my partner!" });
        game.See("1/100");
        game.Click("Propose");
        game.Click("SelectFriendPopup/Choose");
        // Now one proposal goes each way. The player takes back the own one and declines Ann's,
        // which brings the counter back to 0.
        Give("PARTNER:MSG_REQUEST_PARTNER_CONFIRM");
        game.Run(1.5f);
        game.Shot("proposals");
        game.Click("TakeBack");
        game.Click("MessageBox/Confirm");
        game.Click("Proposals/Decline");
        game.Click("MessageBox/Confirm");
        game.See("0/100");
        // Ann no longer follows the player, which ends the friendship, so the next proposal must
        // fail.
        ann.Send(new CSUnFollowUser { open_id = SocialDriver.MyId });
        game.Visit(ann.OpenId);
        game.Click("ToggleBtn_03");
        game.Click("Propose");
        game.See("EC_ONLY_FRIENDS_CAN_PROPOSE");
        // Restores the friendship on the server itself, without a request from Ann's side.
        game.Server.Server.Run(call => call.Find(ann.OpenId)!.Follow(call.Find(SocialDriver.MyId)!));
        game.Run(1.5f);
        game.Click("Propose");
        Give("PARTNER:MSG_REQUEST_PARTNER_CONFIRM");
        game.See("PARTNER:WORD_TAKE_BACK");
        // Single also checks that the proposal taken back earlier is gone, since two entries would
        // make it throw.
        var proposal = ann.Succeed<SCShowPartner>(new CSShowPartner { target_open_id = ann.OpenId }).receive_propose.Single();
        ann.Succeed<SCAnswerPropose>(new CSAnswerPropose { propose_id = proposal.propose_id });
        game.Until(() => game.IsShown(UISlotType.kProfile_Panel_PartnerCoupled));
        // The ring of the proposal already brings the second level.
        game.Click("BecamePartner/Confirm");
        // The second confirmation is for the level reached through the ring, after the one for
        // becoming partners.
        game.Click("BecamePartner/Confirm");
        game.Click("Back");
        game.OpenMyProfile();
        game.Click("ToggleBtn_03");
        game.Click("PartnerCoupled/Greeting");
        game.Write("Best team ever");
        game.Click("ReplaceRing");
        game.Row(1, "Rings").Click();
        // Changing the ring uses the same letter window as a proposal, but asks another question.
        Give("PARTNER:MSG_SWITCH_RING_CONFIRM");
        game.Run(1.5f);
        game.Shot("level up");
        game.Click("BecamePartner/Confirm");
        game.See("Best team ever");
        game.Shot("pair");
        game.See("0/400");
        GameStageLobby.Instance.OpenPresentFlower(ann.OpenId);
        game.Click("Free");
        // The free flower is worth 10 points, which moves the bar from 0/400 to 10/400.
        game.Confirm("Partner experience +10");
        game.Click("PresentFlowerPopup/Close");
        game.See("10/400");
        game.Click("Divorce");
        game.Confirm("PARTNER:MSG_BREAKUP_CONFIRM");
        // Breaking up takes two confirmations in a row, and afterwards the page for proposals is
        // back.
        game.Confirm("PARTNER:MSG_BREAKUP_CONFIRM_AGAIN");
        game.See("PARTNER:WORD_YOUR_PROPOSAL");

        // Fills in the letter and sends it, then answers the question that follows. It expects the
        // letter window to be open.
        void Give(string question)
        {
            game.Write("For you", "RequestPartner/Send");
            game.Confirm(question);
        }
    }

    [Journey("Profile")]
    private static void Keeps_words_and_money_while_muted(Driver game)
    {
        const string reason = "EC_CANNOT_CREATE_ARTICLE_BY_BAN";
        game.LogIn(static account => account.AtLevel(9).Rich());
        game.AddFriend("Ann", static account => account.AtLevel(9));
        game.OnServer(static me => Commands.Run(me.Call, $"mute {me.Profile.Nickname} 24"));
        // The mute is set on the server, so the client must hear of it before the refusals below
        // can be expected.
        game.Until(static () => DataManager.User.IsChatBanned());
        game.OpenMyProfile();
        game.Click("Greeting");
        game.Write("Read this");
        game.See(reason);
        game.Shot("greeting");
        // Enter dismisses the error message. The editor below must stay open with its text, so
        // that the words are not lost.
        game.Key(Key.Return);
        game.Equal("Read this", game.Find("SpeechPopup/Editor").Text);
        game.Click("SpeechPopup/Cancel");

        game.Click("ToggleBtn_03");
        game.Click("Propose");
        game.Click("SelectFriendPopup/Choose");
        // Noted before the letter is sent. The refused proposal must cost nothing, although the
        // player has confirmed it.
        var gems = DataManager.User.ServerData.Diamond.Value;
        game.Write("Read this", "RequestPartner/Send");
        game.Confirm("PARTNER:MSG_REQUEST_PARTNER_CONFIRM");
        game.See(reason);
        game.Shot("letter");
        game.Key(Key.Return);
        game.Equal(gems, DataManager.User.ServerData.Diamond.Value);

        game.Click("Back");
        game.Click("TopUserInfo/Mail");
        game.RowWith("Mails", I18N.Get("TITLE_REPORT_CHAT_BLOCKED")).Click("Open");
        // The 24 from the mute command must come back in the mail as its duration.
        game.See(I18N.Format("BODY_REPORT_CHAT_BLOCKED", "24 h"));
        game.Run(0.5f);
        game.Shot("mail");
    }

    [Journey("Profile")]
    private static void Wins_a_trophy_and_claims_its_reward(Driver game)
    {
        // Puts seasons 15 and 16 into the history, in this order, and reuses the number of the
        // season as the tier.
        game.LogIn(static account => account.AtLevel(8).Get<Scores>().History.AddRange(
            ((int[])[15, 16]).Select(season =>
                new SCLadderHistory.Entry { season = season, ranking_mode = RankingMode.RM_LADDER_CASUAL, ladder_tier = (LadderTierType)season })));
        game.Click("Lobby/Friends");
        game.Click("FollowFriend/Search");
        game.Type("FollowFriend/Nickname", "An");
        // The progress of 500 arrives while the player is typing, and brings up notices for three
        // grades.
        game.Server.Server.Run(static call => call.Find(SocialDriver.MyId)!.Report(EQuestType.kSaveMyTeam, 500));
        game.Run(1);
        // The letter goes to the focused field. "An" and "n" give "Ann", so the notices must not
        // have taken the focus.
        game.Type("n");
        game.Equal("Ann", InputField.Focused?.Text);
        game.Key(Key.Escape);
        // The three grades are announced one after another, so three notices have to be closed
        // before the way back is free.
        for (var grade = 0; grade < 3; grade++)
            game.Click("AchievementNoticePopup/Close");
        game.GoBack();
        game.Run(1);
        game.OpenMyProfile();
        game.Check(game.IsShown("NewReward"));
        game.Click("HallOfFame");
        game.Row(1, "Cups").Click();
        game.See("0 / 50");
        game.GoBack();
        game.Click("Achievements/Info");
        game.GoBack();
        game.Hover("Claim");
        game.See("ITEM:NAME_GEM");
        game.Run(0.5f);
        game.Shot("next-reward");
        game.Click("Claim");
        game.Until(static () => DataManager.User.ServerData.Diamond == 35);
        game.Click("ReceiveSuccessPopup/OkButton");
        // Once the reward is claimed, the display starts over for the next one, and the mark for
        // new rewards must be gone.
        game.See("0/3");
        game.Hover("NextReward");
        game.See("ITEM:NAME_GEM");
        game.Run(0.5f);
        game.Shot("reward-to-come");
        game.Check(!game.IsShown("NewReward"));
        game.Click("ToggleBtn_02");
        game.See("HONOR:NAME_MVP");
        game.Click("ToggleBtn_03");
        // The later season, 16, comes first, although it was added last.
        game.Until(() => game.Row(0, "Seasons").Shows(I18N.Format("RANKED:WORD_SEASON_NUMBER", 16)));
    }

    [Journey("Profile")]
    private static void Shows_the_region_until_it_is_hidden(Driver game)
    {
        game.LogIn();
        var ann = game.AddPerson("Ann");
        game.OpenMyProfile();
        game.See("REGION:REGION_NAME_NONPUBLIC");
        game.Click("Card/Region");
        // Reads the name from the list, so the journey works with whatever country is in row 1.
        var country = game.Row(1, "ListLocations").Find("Name").Text;
        game.Row(1, "ListLocations").Click();
        game.Shot("region");
        game.Click("BtnConfirm");
        game.Until(() => game.Find("RegionName").Text == country);
        game.Shot("with a region");
        // The server keeps a text key and not the name, so it has to be translated before it is
        // compared.
        game.Equal(country, I18N.Get(Ask()));
        game.Click("Card/Region");
        game.Click("DetectAgain");
        // The detection shows its progress in a window that must close before Hide can be clicked.
        game.Until(() => !game.IsShown(UISlotType.kCancellableProgressUI));
        game.Click("Hide");
        game.Click("BtnConfirm");
        game.Until(() => Ask() == "");

        // Ann does the asking, so this tests what other people learn about the player, not what
        // the player's own screen shows.
        string Ask() => ann.Succeed<SCUserProfile>(new CSUserProfile { profile_id = SocialDriver.MyId }).user_profile.region;
    }

    [Journey("Profile")]
    private static void Speaks_a_greeting_and_listens_to_a_friend(Driver game)
    {
        game.LogIn();
        // The microphone is replaced by a generated hum, which must be in place before the
        // recording starts.
        var (ann, microphone) = (game.AddFriend("Ann"), new ChatJourneys.Hum(game));
        ((HeadlessPlatform)game.Host.Platform).Microphone = microphone.Open;
        game.OpenMyProfile();
        game.Click("RecordVoice");
        game.Click("RecordingPopup/Record");
        // Three seconds of recording give the length of 3 that the screen and the server must both
        // report below.
        game.Run(3);
        game.Shot("recording");
        game.Click("RecordingPopup/Record");
        game.Check(!microphone.IsOpen, "the microphone closes with the recording");
        game.Click("RecordingPopup/Play");
        // The music is silent while the recording plays, so its volume tells that playback has
        // begun.
        ChatJourneys.UntilWorkerIsDone(game, static () => SoundClipController.Instance.BgmVolume == 0);
        game.Click("Upload");
        ChatJourneys.UntilWorkerIsDone(game, () => game.IsShown("PlayVoice"));
        game.Equal(I18N.Format("COMMON:WORD_SECOND", 3), game.Find("PlayVoice/Length").Text);
        game.Shot("with a greeting");
        var mine = ann.Succeed<SCUserProfile>(new CSUserProfile { profile_id = SocialDriver.MyId, profile_type = UserProfileType.UPT_SOCIAL });
        game.Equal(3, mine.user_profile.social_data.voice_info.voice_length);
        // Ann is the first to listen. The player's own playback before the upload does not count.
        game.Equal(1, (int)ann.Succeed<SCVoicePlay>(new CSVoicePlay { user_id = SocialDriver.MyId }).count);
        game.Click("RecordVoice");
        game.Run(0.3f);
        game.Shot("recording again");
        game.Click("RecordingPopup/Delete");
        game.Click("MessageBox/Confirm");
        game.Until(() => !game.IsShown("PlayVoice"));
        // Ask returns the answer even if it is an error, which is what the deleted recording has
        // to give.
        game.Equal(ErrorCode.EC_FILE_NOT_FOUND, ann.Ask<SCVoicePlay>(new CSVoicePlay { user_id = SocialDriver.MyId }).result);
        game.GoBack();

        // Prepares a recording for Ann without a microphone. She needs a connected client, because
        // the address of the file is made for it.
        var url = game.Server.Server.Run(call =>
        {
            var owner = call.Find(ann.OpenId)!;
            var file = FileStore.Reserve(owner, "voice", 64 << 10);
            // An array of Rate samples is one second of silence, which matches the length of 1
            // announced below.
            FileStore.Write(call, file, SpeechCodec.Encode(new float[SpeechCodec.Rate]));
            return FileStore.UrlOf(call, owner.Client!, file);
        });
        ann.Succeed<SCFileUploadComplete>(
            new CSFileUploadComplete { file_upload_type = FileUploadType.FUT_VOICE, voice_file_length = 1, is_greeting = true, upload_url = { url } });
        game.Click("Lobby/Friends");
        game.Click("FollowFriend/Following");
        game.RowWith("Players", "Ann").Click("Profile");
        game.Click("PlayVoice");
        ChatJourneys.UntilWorkerIsDone(game, static () => SoundClipController.Instance.BgmVolume == 0);
        game.Shot("listening");
        game.Until(() => game.Find("PlayVoice/PlayCount").Text == "1");
        // When the second of silence has played, the music must come back by itself.
        game.Until(static () => SoundClipController.Instance.BgmVolume > 0, atMost: 3);
        game.Equal("Removed.", game.Server.Server.Run(static call => Commands.Run(call, "remove greeting Ann")));
        // The command must remove the stored file as well, so reading it by its id has to give
        // null.
        game.Check(game.Server.Server.Run(call => FileStore.Read(call, FileStore.IdOf(url)!) == null), "the host can remove the recording");
    }
}

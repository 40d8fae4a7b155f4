/*
 * Opens profiles from the friends screen, the club, the ranking, a match result, the plaza, a room
 * and a mail, and checks what can be done there. Second players are set up on the server with
 * AddPerson, AddFriend or PlayWithAnn, and some of them then act through their own connection.
 * Where a visit to Ann has to end where it began, ComeBack checks the profile and the way back.
 * Other journeys follow what a profile holds elsewhere, such as names in records, bought clothes
 * and photos.
 */
using System.Text;
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Plaza;
using Kiv.Client.Profile;
using Kiv.Client.Social;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.Results;
using Kiv.Journeys.Rooms;
using Kiv.Journeys.Social;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Texts;

namespace Kiv.Journeys.Profiles;

/// <summary>Tests the ways from other screens into a profile and back.</summary>
internal static class VisitJourneys
{
    /// <summary>
    /// Seconds of game time after which an unanswered party invitation is taken to have lapsed. It
    /// has to stay above the lifetime of an invitation, since the journey goes on to the plaza with
    /// Bob's still unanswered.
    /// </summary>
    private const float LongerThanAnInvitation = 20;

    [Journey("Profile")]
    private static void Visits_a_friend_from_the_friends_screen(Driver game)
    {
        game.LogIn();
        game.AddFriend("Ann", static account =>
        {
            (account.Profile.PhotoId, account.Profile.Image) = (account.StorePhoto(), Profile.UploadedImage);
            account.Get<Album>().Pictures.Add(new() { Id = 99, File = account.StorePhoto() });
            // The news refers to the first picture of the album, so the picture has to be added
            // before.
            News.Post(account, SocialActionType.SAT_UPLOAD_PICTURE, account.Get<Album>().Pictures[0].File);
            // This record is what the last step finds as "From Ann" among the gifts received.
            GiftHistory.RecordItem(account, account.Call.Find(SocialDriver.MyId)!, 120001, 90);
        });
        game.Click("Lobby/Friends");
        game.RowWith("Deeds", "Ann");
        game.Run(0.5f);
        game.Shot("news");
        game.RowWith("Deeds", "Ann").Click("Picture0");
        game.See(UISlotType.kProfile_PersonalAlbumPopup);
        game.Shot("a picture in the news");
        game.GoBack();
        // The picture opens right above the friends screen without a profile window in between, so
        // one step back must end there.
        game.Check(game.IsShown("FollowFriend") && !game.IsShown("FrameWnd"), "the album was above the friends");
        game.Click("FollowFriend/Following");
        game.RowWith("Players", "Ann").Click("Profile");
        ComeBack(game, "FollowFriend/Following");
        game.GoBack();
        game.OpenMyProfile();
        game.Click("FrameWnd/Gifts");
        game.Click("FlowerList/GiftsGot");
        game.RowWith("History", "From Ann");
    }

    [Journey("Profile")]
    private static void Visits_a_player_from_the_club_and_the_ranking(Driver game)
    {
        game.LogIn(static account => account.AtLevel(11).WithTutorialsDone().InClub());
        // Ann needs both: the club puts her among the members, and the rating of 3000 gives her a
        // row in the ranking.
        game.AddPerson("Ann", static account => account.InClub().Rated(RankingMode.RM_LADDER_CASUAL, 3000));
        game.Click("Lobby/ClubOpen");
        game.Click("Panel_Main/Members");
        game.RowWith("People", "Ann").Click("Profile");
        ComeBack(game, "Panel_Main/Members");
        game.GoBack();
        game.Click("Lobby/Ranking");
        game.RowWith("RankingData", "Ann").Click();
        ComeBack(game, "RankingData");
        game.GoBack();
        game.Until(static () => GameStageLobby.Instance.IsIdle);
    }

    [Journey("Profile")]
    private static void Visits_a_team_mate_from_the_result(Driver game)
    {
        var ann = PanelJourneys.PlayWithAnn(game, 2001);
        game.See(UISlotType.kScoreResult_Team);
        // Climbs two parents from the label with Ann's name to the stand around it, so that both
        // clicks on Profile hit hers. If the nesting of that screen changes, this climb has to
        // change too.
        var stand = new Place(game, game.Find("Ann").Object.Parent!.Parent!);
        stand.Click("Profile");
        game.Click("UserInfoMiniPopup/Flowers");
        game.Click("PresentFlower/Free");
        game.Confirm("Flowers sent to Ann: 1");
        game.Equal(1, ann.Take<SCSocialNotification>().flower_count);
        // The player has none of the thousand flowers, so all 1000 are missing. Confirming leads
        // on to a purchase that their diamonds do not cover.
        game.Click("PresentFlower/kThousand/Send");
        game.Confirm("Flowers missing: 1000");
        game.Confirm("EC_SHOP_NOT_ENOUGH_DIAMOND");
        game.GoBack();
        stand.Click("Profile");
        game.Click("UserInfoMiniPopup/Profile");
        game.See("PROFILE:WORD_ALBUM");
        game.Run(0.5f);
        game.Shot("over the result");
        ComeBack(game, "Okay");
    }

    /// <summary>
    /// Raises TracesRemoved by hand and does not delete an account. Both places that keep the name
    /// are then checked: the stored replay and the match history.
    /// </summary>
    [Journey("Profile")]
    private static void Finds_no_name_of_a_deleted_team_mate_in_their_records(Driver game)
    {
        var ann = PanelJourneys.PlayWithAnn(game, 2001, static account => account.AtLevel(6));
        game.Click("Okay");
        game.Click("SaveReplay");
        game.See("REPLAY:MSG_SAVE_REPLAY_CONFIRM");
        ann.Send(new CSQuitMatch());
        game.Run(1);
        game.Server.Server.Run(call =>
        {
            // The records still say Ann while the account is now called Annie, so the removal has
            // to go by the id and not by the current name.
            call.Find(ann.OpenId)!.Rename("Annie");
            call.Raise(new TracesRemoved(call.FindByNickname(Driver.Nickname)!, [ann.OpenId]));
        });
        game.OnServer(me =>
        {
            var json = Encoding.UTF8.GetString(FileStore.Read(me.Call, me.Get<SavedReplays>().Entries.Single().Info)!);
            // The quotation marks limit the search to the whole value Ann, so a longer name such
            // as Annie would not match. The second condition makes sure that the slot is still
            // there under the replacement name.
            game.Check(!json.Contains("\"Ann\"") && StReplayInfo.FromJson(json).SlotDatas.Exists(static slot => slot.Name == AccountDeleted.FormerName));
            game.Equal(AccountDeleted.FormerName, me.Get<MatchRecords>().History.Single().team_snapshots.Single().nickname);
            return true;
        });
    }

    /// <summary>
    /// The card looks the same in each place, but its Invite does not do the same: in the lobby Bob
    /// receives an invitation to a party, in the room Ann receives one to the match.
    /// </summary>
    [Journey("Profile")]
    private static void Invites_and_visits_from_the_card_in_lobby_room_and_plaza(Driver game)
    {
        game.LogInAsVeteran();
        var ann = game.AddPerson("Ann");
        var bob = game.AddPerson("Bob");
        OpenCard(bob).Click("Invite");
        game.See(I18N.Format("COMMON:MSG_PARTY_REQUEST_SENT", "Bob"));
        bob.Take<SCPairingReceiveInvitation>();
        game.Run(LongerThanAnInvitation);
        game.Click("UserInfoMiniPopup/Close");

        game.Click("Lobby/Plaza");
        game.UntilStage(StageEnum.kPlaza);
        OpenCard(ann).Click("Profile");
        ComeBack(game, "Exit");
        game.Click("Exit");
        game.UntilStage(StageEnum.kLobby);

        game.EnterCustomRoom();
        OpenCard(ann).Click("Invite");
        var inviter = ann.Take<SCMatchReceiveInvitation>().inviter_id;
        // Ann accepts while her card is still open, so the click on Profile below uses the card of
        // a player who has been invited into the room.
        ann.Succeed<SCMatchInviteAnswer>(new CSMatchInviteAnswer { answer = InviteAnswer.INVITE_ACCEPT, inviter_id = inviter });
        game.Run(1.5f);
        game.Shot("card in a room");
        game.Click("UserInfoMiniPopup/Profile");
        ComeBack(game, "AddBot");

        // Asks whichever stage is current, so one call serves lobby, plaza and room. The returned
        // place limits the next click to the card.
        Place OpenCard(ProtocolClient player)
        {
            GameStageContainer.Instance.CurrentStageComponent!.OpenMiniProfile(player.OpenId);
            return game.Find("UserInfoMiniPopup");
        }
    }

    [Journey("Profile")]
    private static void Buys_clothes_in_a_profile_and_wears_them_in_the_room_and_in_the_plaza(Driver game)
    {
        const int goggles = 120008, beachBall = 121002;
        game.LogInAsVeteran();
        game.Click("Lobby/Plaza");
        game.UntilStage(StageEnum.kPlaza);
        BuyOutfit("Ann", static () => new() { Worn = { [SlotType.ST_FACE] = goggles } });
        // Waits for the player's own figure in the plaza to change, so the purchase must take
        // effect without leaving the stage.
        game.Until(static () => ((GameStagePlaza)GameStageContainer.Instance.CurrentStageComponent!).View!.MyPlayer!.Profile.parts.Contains(goggles));
        game.Shot("new clothes in the plaza");
        game.Click("Exit");
        game.UntilStage(StageEnum.kLobby);

        game.EnterCustomRoom();
        BuyOutfit("Bob", static () => new() { Bubbles = [beachBall] });
        // The goggles bought in the plaza must still be worn here together with the new bubble, so
        // the second purchase may not undo the first.
        game.Until(static () => Visit.MyRoom.MySlot!.Character is var me && me.Parts.Contains(goggles) && me.Balloons.Contains(beachBall));
        game.Shot("new bubble in a room");
        Open(SocialDriver.MyId);
        // The button is disabled in a room, yet a click on it must still say why.
        game.Find("Rename").Click(evenDisabled: true);
        game.See("PROFILE:MSG_ONLY_IN_LOBBY");
        game.Shot("no new name in a room");

        // Gives the wearer both items and the outfit, then buys that outfit from their profile.
        // The outfit is built by a function, so the object is created within the set-up of the
        // account that will own it.
        void BuyOutfit(string wearer, Func<Outfit> outfit)
        {
            Open(game.AddPerson(wearer, account => account.With(goggles).With(beachBall).Get<Loadout>().Outfits[1] = outfit()).OpenId);
            game.Click("BuyOutfit");
            game.Click("PurchasePopup/Buy");
            game.Confirm("SHOP:DRESS_AUTO_EQUIP");
            game.Run(1);
            game.GoBack();
        }

        // Leaves the profile open above the current stage; closing it is up to the caller, as
        // BuyOutfit does.
        void Open(string openId)
        {
            GameStageContainer.Instance.CurrentStageComponent!.OpenMiniProfile(openId);
            game.Click("UserInfoMiniPopup/Profile");
            game.See("PROFILE:WORD_ALBUM");
            game.Run(1);
        }
    }

    [Journey("Profile")]
    private static void Follows_a_proposal_from_its_mail(Driver game)
    {
        game.LogIn(static account => account.AtLevel(9));
        game.AddFriend("Ann", static account => account.Rich())
            .Succeed<SCProposePartner>(new CSProposePartner { target_open_id = SocialDriver.MyId, ring_id = 10020002, love_letter = "Be my partner!" });
        game.Click("TopUserInfo/Mail");
        game.RowWith("Mails", "Ann").Click("Open");
        game.Click("DetailMail/Partner");
        game.Click("Proposals/Accept");
        game.Click("MessageBox/Confirm");
        game.Click("BecamePartner/Confirm");
        game.See(UISlotType.kProfile_Panel_PartnerCoupled);
    }

    [Journey("Profile")]
    private static void Leaves_a_profile_that_is_closed_for_maintenance(Driver game)
    {
        game.LogIn();
        game.OpenMyProfile();
        game.Click("ToggleBtn_02");
        game.Type("MessageInput", "Hello");
        // The content is closed after the profile has been opened and the text typed, so Send is
        // the step that runs into the closure.
        game.Server.Server.Switches.ClosedContents.Add(MaintenanceContent.MC_PROFILE);
        game.Click("Send");
        // Nothing is clicked to close the window: the client has to leave the profile by itself
        // and come to rest in the lobby.
        game.Until(() => !game.IsShown("FrameWnd") && GameStageLobby.Instance.IsIdle);
        game.Until(() => GameStageLobby.Instance.TopUserInfo.ProfileBlockedActive, atMost: 1);
        game.Shot("closed for maintenance");
    }

    [Journey("Profile")]
    private static void Knows_a_friend_by_their_photo_before_a_match(Driver game)
    {
        game.EnterLobby();
        var ann = game.AddFriend("Ann", static account => (account.Profile.PhotoId, account.Profile.Image) = (account.StorePhoto(), Profile.UploadedImage));
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = SocialDriver.MyId });
        game.Click("InvitePartyPopup/Accept");
        // Ann starts the search for both, so the party has to exist before she does.
        game.Until(static () => StageImplParty.HasParty);
        ann.Succeed<SCPairingJoinMatch>(new CSPairingJoinMatch { game_mode = GameMode.GM_21_RANDOM_MODE });
        // A portrait counts once it has a texture other than the default picture. One that is
        // still empty or shows the default keeps the wait going.
        game.Until(() => game.IsShown("MatchingConfirm") && game.Find("MatchingConfirm").Object.FindAll<Portrait>()
            .Exists(static portrait => portrait.Picture.Texture is { } photo && photo != UIResourceWrapper.LoadDefaultProfileImage()), atMost: 60);
        game.Shot("match found");
    }

    /// <summary>
    /// Checks that Ann's profile is open and that one step back shows origin again with the profile
    /// window gone. The name is fixed, so it serves visits to Ann only. As origin, pass an element
    /// of the screen from which the visit began.
    /// </summary>
    private static void ComeBack(Driver game, string origin)
    {
        game.See("PROFILE:WORD_ALBUM");
        game.Check(game.Find("FrameWnd").Shows("Ann"));
        game.Back();
        game.Until(() => game.IsShown(origin) && !game.IsShown("FrameWnd"), what: origin);
    }
}

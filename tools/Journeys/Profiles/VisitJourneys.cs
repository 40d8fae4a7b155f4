using Kiv.Client.Lobby;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Journeys.Results;
using Kiv.Journeys.Social;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Server.Rankings;
using Kiv.Server.Testing;

namespace Kiv.Journeys.Profiles;

/// <summary>The ways from other screens into a profile, and back.</summary>
internal static class VisitJourneys
{
    [Journey("Profile")]
    private static void Visits_a_friend_from_the_friends_screen(Driver game)
    {
        game.LogIn();
        game.AddFriend("Ann", static account =>
        {
            (account.Profile.PhotoId, account.Profile.Image) = (account.StorePhoto(), Profile.UploadedImage);
            account.Get<Album>().Pictures.Add(new() { Id = 99, File = account.StorePhoto() });
            News.Post(account, SocialActionType.SAT_UPLOAD_PICTURE, account.Get<Album>().Pictures[0].File);
            GiftHistory.RecordItem(account, account.Call.Find(SocialDriver.MyId)!, 120001, 90);
        });
        game.Click("Lobby/Friends");
        game.RowWith("Deeds", "Ann");
        game.Run(0.5f);
        game.Shot("news");
        game.RowWith("Deeds", "Ann").Click("Picture0");
        game.See(UISlotType.kProfile_PersonalAlbumPopup);
        game.GoBack();
        ComeBack(game, "FollowFriend/Following");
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
        game.LogIn(static account => account.AtLevel(8).WithTutorialsDone().InClub());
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
        var stand = new Place(game, game.Find("Ann").Object.Parent!.Parent!);
        stand.Click("Profile");
        game.Click("UserInfoMiniPopup/Flowers");
        game.Click("PresentFlower/Free");
        game.Confirm("Flowers sent to Ann: 1");
        game.Equal(1, ann.Take<SCSocialNotification>().flower_count);
        game.GoBack();
        stand.Click("Profile");
        game.Click("UserInfoMiniPopup/Profile");
        game.See("PROFILE:WORD_ALBUM");
        game.Run(0.5f);
        game.Shot("over the result");
        ComeBack(game, "Okay");
    }

    private static void ComeBack(Driver game, string origin)
    {
        game.See("PROFILE:WORD_ALBUM");
        game.Check(game.Find("FrameWnd").Shows("Ann"));
        game.GoBack();
        game.Until(() => game.IsShown(origin) && !game.IsShown("FrameWnd"), what: origin);
    }
}

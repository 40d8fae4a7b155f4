namespace Kiv.Client.Social;

public sealed class StageImplRequestAddFriendDC(string loginId) : StageImplDataContext
{
    public string LoginId => loginId;
}

/// <summary>Follows a player for another screen. This class has no view; the result is written to the data of friends.</summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplAddFriend : StageImplFriendBase
{
    public static void CSFollowFriend(string openID) => Server.SendCSFollow(new CSFollowUser { follow_open_id = openID });

    public override void HandleDataContext(StageImplDataContext data)
    {
        if (data is StageImplRequestAddFriendDC request)
            CSFollowFriend(request.LoginId);
    }
}

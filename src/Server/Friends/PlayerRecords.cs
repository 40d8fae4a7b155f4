using Kiv.Tables.Match;
using static Kiv.Protocol.PlayerStatus;

namespace Kiv.Server;

/// <summary>A player as other players' lists show him.</summary>
public static class PlayerRecords
{
    public static PlayerStatus Status(this Account account)
    {
        if (account.IsComputer ? !Neighbours.IsAwake(account) : account.Client == null)
            return PS_DISCONNECTED;
        if (account.Client is { IsLost: true })
            return PS_CONNECTION_LOST;
        if (Room.Of(account) is { } room)
            return StatusIn(room, account);
        if (Matches.Find(account.Call.Server, account.OpenId) is { } viewer)
            return viewer.Seat == null ? PS_ON_WATCH_GAME : PS_NORMAL_MATCH_PLAY;
        return account.Client?.Session.Flavor == "pvp" ? PS_MATCH_RESULT
            : Matchmaker.IsSearching(account) ? PS_NORMAL_MATCHING
            : Plazas.Of(account) != null ? PS_IN_PLAZA
            : SoloActivity.Of(account) ?? (Parties.MateOf(account) != null ? PS_PAIRING : PS_CONNECTED);
    }

    public static FriendInfo DescribeTo(this Account account, Account viewer)
    {
        var (profile, settings) = (account.Profile, account.Get<Settings>());
        var info = new FriendInfo
        {
            open_id = account.OpenId,
            nickname = profile.Nickname,
            level = (uint)profile.Level,
            gender = profile.Gender,
            profile_image_idx = profile.Image,
            uploaded_picture_url = Album.PhotoOf(account),
            profile_border = profile.Border,
            greeting = profile.Greeting,
            status = account.Status(),
            club_name = Club.Of(account)?.Name,
            has_partner = account.Get<Circle>().PartnerId != null,
            can_friend = settings.CanFriend,
            can_show_profile = settings.CanShowProfile,
            follow_status = viewer.RelationTo(account),
            is_favourite = viewer.Get<Circle>().Favourites.Contains(account.OpenId),
        };
        info.ladder_profiles.AddRange(account.Get<Standing>().Ladders);
        return info;
    }

    public static PbSimpleUserProfile DescribeSimply(this Account account)
    {
        var profile = account.Profile;
        var info = new PbSimpleUserProfile
        {
            openid = account.OpenId,
            nickname = profile.Nickname,
            level = profile.Level,
            gender = profile.Gender,
            profile_image_idx = profile.Image,
            uploaded_picture_url = Album.PhotoOf(account),
            profile_border = profile.Border,
            status = account.Status(),
            can_show_profile = account.Get<Settings>().CanShowProfile,
            last_logout_ts = profile.LastSeenAt,
        };
        info.ladder_profiles.AddRange(account.Get<Standing>().Ladders);
        return info;
    }

    private static PlayerStatus StatusIn(Room room, Account account)
    {
        var (waiting, playing) = room.SeatOf(account).Slot == Room.Observing ? (PS_CUSTOM_OBSERVING_ROOM, PS_CUSTOM_OBSERVING_PLAY)
            : room.IsCustom ? (PS_CUSTOM_MATCH_ROOM, PS_CUSTOM_MATCH_PLAY)
            : room.Mode.IsAgainstComputer() ? (PS_AI_MATCH_ROOM, PS_AI_MATCH_PLAY)
            : (PS_NORMAL_MATCH_ROOM, PS_NORMAL_MATCH_PLAY);
        return Matches.IsIn(account) ? playing : waiting;
    }
}

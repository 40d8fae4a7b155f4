using Kiv.Tables.Match;
using static Kiv.Protocol.PlayerStatus;

namespace Kiv.Server;

/// <summary>Describes players for other players' lists.</summary>
public static class PlayerRecords
{
    /// <summary>Added to the status of a search, these give the status in the match's room and in the match.</summary>
    private const int Waiting = 1, Playing = 2;

    /// <param name="ignoresLine">Whether a player whose connection is lost still counts as online.</param>
    public static PlayerStatus Status(this Account account, bool ignoresLine = false)
    {
        if (account.IsComputer ? !Neighbours.IsAwake(account) : account.Client == null)
            return PS_DISCONNECTED;
        if (Room.Of(account) is { } room)
            return StatusIn(room, account);
        if (Matches.Find(account.Call.Server, account.OpenId) is { } viewer)
            return viewer.Seat == null ? PS_ON_WATCH_GAME : SearchFor(viewer.Match.Order.Mode) + Playing;
        return !ignoresLine && account.Client is { IsLost: true } ? PS_DISCONNECTED
            : account.Client?.Session.Flavor == "pvp" ? PS_MATCH_RESULT
            : account.Call.Data.Get<Searches>().TicketOf(account.OpenId) is { } ticket ? SearchFor(ticket.Mode)
            : Plazas.Of(account) != null ? PS_IN_PLAZA
            : SoloActivity.Of(account) ?? (Parties.MateOf(account) != null ? PS_PAIRING : PS_CONNECTED);
    }

    /// <summary>
    /// The status that another player sees. It shows whether an invitation would be refused, but not whether the viewer is blocked.
    /// </summary>
    public static PlayerStatus StatusFor(this Account account, Account viewer) =>
        account.Status() is var status && status == PS_CONNECTED && account != viewer && !account.Blocks(viewer) && !account.TakesInvitationsOf(viewer)
            ? PS_REFUSE : status;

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
            status = account.StatusFor(viewer),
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
            status = account.StatusFor(account.Call.Me),
            can_show_profile = account.Get<Settings>().CanShowProfile,
            // A player whose game has crashed was here just now.
            last_logout_ts = account.Client == null ? profile.LastSeenAt : account.Call.Now,
        };
        info.ladder_profiles.AddRange(account.Get<Standing>().Ladders);
        return info;
    }

    private static PlayerStatus StatusIn(Room room, Account account)
    {
        var (seat, isPlaying) = (room.SeatOf(account), Matches.IsIn(account));
        var isAtResult = room.IsCustom && !isPlaying && !seat.IsPresent && account.Client is { Session: { Flavor: "pvp", IsRedirecting: false } };
        if (seat.Slot == Room.Observing)
            return isPlaying ? PS_CUSTOM_OBSERVING_PLAY : isAtResult ? PS_CUSTOM_OBSERVING_RESULT : PS_CUSTOM_OBSERVING_ROOM;
        return isAtResult ? PS_MATCH_RESULT : (room.IsCustom ? PS_CUSTOM_MATCHING : SearchFor(room.Mode)) + (isPlaying ? Playing : Waiting);
    }

    /// <summary>
    /// The status of a player who searches for a match of this mode. The next two values are for the match's room and for the match.
    /// </summary>
    private static PlayerStatus SearchFor(GameMode mode) => mode.IsAgainstComputer() ? PS_AI_MATCHING
        : (GameMode?)GameModesTable.GetTableRow((int)mode)?.ModeGroup switch
        {
            _ when mode == GameMode.GM_21_RANDOM_MODE => PS_21_RANDOM_MATCHING,
            GameMode.GM_21_REVIVAL_MODE => PS_21_REVIVAL_MATCHING,
            GameMode.GM_21_SURVIVAL_MODE => PS_21_SURVIVAL_MATCHING,
            GameMode.GM_21_CASUAL_MODE => PS_21_CASUAL_MATCHING,
            GameMode.GM_21_EXPERIMENTAL_MODE => PS_21_EXPERIMENTAL_MATCHING,
            _ => PS_NORMAL_MATCHING,
        };
}

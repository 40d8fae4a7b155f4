/*
 * Turns player data into what a card draws, such as name, level, picture, tier and status. A
 * PbSimpleUserProfile is first wrapped in a FollowFriendInfo, so both kinds follow the same rules.
 * Ages are measured by the server's clock.
 */
using Kiv.Client.Widgets;

namespace Kiv.Client.Social;

/// <summary>Converts the data of other players into a <see cref="PlayerCard"/>.</summary>
public static class PlayerCards
{
    /// <summary>
    /// Without a partner the left side is null and matches no login id.
    /// </summary>
    public static bool IsPartner(this FollowFriendInfo friend) => DataManager.Friend.CustomData.PartnerInfo.Value?.open_id == friend.OpenID;

    public static PlayerPicture Picture(this FollowFriendInfo friend) =>
        new(friend.ProfileImageIndex, friend.ProfileBorderIndex, friend.PlatformPicture, friend.UploadedPicture);

    /// <summary>
    /// Tiers 2 and 5 give 5; a player without ladders gets 0.
    /// </summary>
    public static int HighestTier(this PbSimpleUserProfile player) => player.ladder_profiles.Select(ladder => (int)ladder.ladder_tier).DefaultIfEmpty().Max();

    /// <summary>
    /// CanInvite is tested before IsOnline, so kPlaying is left for players who are online but
    /// can't be invited.
    /// </summary>
    public static PlayerCardInfo Card(this FollowFriendInfo friend, bool showsStatus = true) => new(friend.NickName, (int)friend.Level, friend.Picture())
    {
        Tier = friend.GetHigherTier(),
        Gender = friend.Gender,
        IsComputer = ComputerAccount.Is(friend.OpenID),
        Note = showsStatus ? friend.PlayerStatus.GetString() : null,
        Status = !showsStatus ? EPlayerStatus.kHidden
            : friend.PlayerStatus.CanInvite() ? EPlayerStatus.kOnline
            : friend.PlayerStatus.IsOnline() ? EPlayerStatus.kPlaying
            : EPlayerStatus.kOffline,
    };

    public static PlayerCardInfo Card(this PbSimpleUserProfile player, bool showsStatus = true) => new FollowFriendInfo(player, null).Card(showsStatus);

    /// <summary>How long ago the time was, as text such as "3 hours ago".</summary>
    public static string Age(long timestamp) => DateTimeUtility.ElapsedTimeToString(Since(timestamp));

    /// <summary>
    /// A timestamp ahead of the server's clock counts as now: 3 seconds in the future gives zero,
    /// not -3.
    /// </summary>
    public static TimeSpan Since(long timestamp) => TimeSpan.FromSeconds(Math.Max(0, ServerTime.UtcNow.ToTimestamp() - timestamp));
}

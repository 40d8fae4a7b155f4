/*
 * Holds what the client knows about one other player, merged from two kinds of server record. The
 * constructors and later updates go through the two Set methods, which overwrite the same object,
 * so whoever holds a reference sees new data without a new lookup. The FriendInfo overload also
 * takes in relation, recommendation and match data, while the PbSimpleUserProfile overload covers
 * the profile and leaves the rest as it was. When just the relation changes, SetFollowStatus
 * updates the follow status and the favourite mark together.
 */
namespace Kiv.Client.Models;

public enum EInvitationState { kNone, kWaitingResponse, kShowResult, kOnInvitation, kNotAvailable }

/// <summary>Another player, as the friend lists show them. All lists share one object for each player.</summary>
public sealed class FollowFriendInfo
{
    public FollowFriendInfo()
    {
    }

    public FollowFriendInfo(FriendInfo info) => Set(info);

    public FollowFriendInfo(PbSimpleUserProfile info, string? clubName) => Set(info, clubName);

    /// <summary>The player's login id.</summary>
    public string OpenID { get; set; } = "";
    public Gender Gender { get; set; }
    public string NickName { get; set; } = "";
    public string ClubName { get; set; } = "";
    public PlayerStatus PlayerStatus { get; set; }
    public string GreetingMsg { get; set; } = "";
    public bool HasPartner { get; set; }
    public List<PbLadderProfile> LadderProfiles { get; set; } = [];
    public uint Level { get; set; }
    public string PlatformPicture { get; set; } = "";
    public string UploadedPicture { get; set; } = "";
    public int ProfileImageIndex { get; set; }
    public int ProfileBorderIndex { get; set; }
    public string PlatformNickName { get; set; } = "";
    public FollowStatus FollowStatus { get; set; }
    public bool IsRecommendedFriend { get; set; }
    /// <summary>
    /// Valid only while IsRecommendedFriend is true. A record without a reason clears that flag but
    /// leaves the old reason here.
    /// </summary>
    public RecommendReason RecommendedReason { get; set; }
    /// <summary>
    /// Neither Set method touches this. The friend list callback writes it for players the platform
    /// reports as nearby; for others the last distance stays.
    /// </summary>
    public int DistanceMeter { get; set; }
    public bool CanShowProfile { get; set; } = true;
    public bool CanFriend { get; set; } = true;
    public bool IsFavourite { get; set; }

    // True if the other player was an opponent in the last match that both played. The next properties describe the same match.
    public bool IsEnemy { get; set; }
    public GameMode GameModeType { get; set; }
    public MatchResult.MatchResultType MatchResult { get; set; }
    public int? MatchScore { get; set; }
    public int Order { get; set; }
    public int MatchIndex { get; set; }

    // Screens set this text.
    public string LastPlayTimeStr { get; set; } = "";
    public DateTime LastPlayDateTime { get; set; }
    public uint FollowerCount { get; set; }
    public uint FollowCount { get; set; }
    public string MainPictureUrl { get; set; } = "";
    public bool IsCanInvite { get; set; } = true;
    public float WaitingAccumSec { get; set; }
    public EInvitationState InvState { get; set; }
    public string InvResultMsg { get; set; } = "";
    public float InvResultShowTime { get; set; }
    public int GameSortIndex { get; set; }

    /// <summary>Fields that are missing in the record keep their values.</summary>
    public void Set(FriendInfo info)
    {
        // These first assignments are unconditional: a text missing from the record becomes empty
        // instead of keeping its old value, so readers get no null from it.
        OpenID = info.open_id ?? "";
        NickName = info.nickname ?? "";
        ClubName = info.club_name ?? "";
        PlatformNickName = info.platform_nickname ?? "";
        Gender = info.gender;
        Level = info.level;
        LadderProfiles = [.. info.ladder_profiles];
        PlayerStatus = info.status;
        HasPartner = info.has_partner;
        PlatformPicture = info.platform_picture ?? "";
        UploadedPicture = info.uploaded_picture_url ?? "";
        (ProfileImageIndex, ProfileBorderIndex) = (info.profile_image_idx, info.profile_border);
        CanFriend = info.can_friend;
        CanShowProfile = info.can_show_profile;
        // Each refresh discards the text, so a screen has to set it again afterwards.
        LastPlayTimeStr = "";
        // The mere presence of a reason in the record marks the player as recommended, whatever
        // the reason is.
        IsRecommendedFriend = info.ShouldSerializerecomm_reason();
        RecommendedReason = IsRecommendedFriend ? info.recomm_reason : RecommendedReason;
        // From here on a field that the record lacks keeps its value, because different lists
        // refill the same object. An entry with FS_BOTH stays FS_BOTH after a record without
        // follow_status. Testing the value alone could not tell a missing field from a default
        // that was sent, such as false.
        GreetingMsg = info.ShouldSerializegreeting() ? info.greeting : GreetingMsg;
        FollowStatus = info.ShouldSerializefollow_status() ? info.follow_status : FollowStatus;
        IsFavourite = info.ShouldSerializeis_favourite() ? info.is_favourite : IsFavourite;
        GameModeType = info.ShouldSerializegame_mode() ? info.game_mode : GameModeType;
        IsEnemy = info.ShouldSerializeis_enemy() ? info.is_enemy : IsEnemy;
        MatchResult = info.ShouldSerializematch_result() ? info.match_result : MatchResult;
        MatchScore = info.ShouldSerializematch_score() ? info.match_score : MatchScore;
        Order = info.ShouldSerializeorder() ? info.order : Order;
        MatchIndex = info.ShouldSerializematch_index() ? info.match_index : MatchIndex;
    }

    /// <summary>
    /// HasPartner, CanFriend, the follow status, the favourite mark and the match data are not
    /// assigned here, so they survive from an earlier FriendInfo record.
    /// </summary>
    public void Set(PbSimpleUserProfile info, string? clubName)
    {
        OpenID = info.openid ?? "";
        NickName = info.nickname ?? "";
        ClubName = clubName ?? "";
        PlatformNickName = info.platform_nickname ?? "";
        Gender = info.gender;
        Level = (uint)info.level;
        LadderProfiles = [.. info.ladder_profiles];
        PlayerStatus = info.status;
        PlatformPicture = info.platform_picture ?? "";
        UploadedPicture = info.uploaded_picture_url ?? "";
        (ProfileImageIndex, ProfileBorderIndex) = (info.profile_image_idx, info.profile_border);
        (CanShowProfile, LastPlayTimeStr) = (info.can_show_profile, "");
    }

    /// <summary>Only friends can be favourites. The server removes the mark when one of the two stops following the other.</summary>
    public void SetFollowStatus(FollowStatus status) => (FollowStatus, IsFavourite) = (status, IsFavourite && status.IsEachOtherFriend());

    public void SetPlayerStatus(PlayerStatus status) => PlayerStatus = status;

    /// <summary>
    /// Stores the mark without looking at the follow status. A later SetFollowStatus keeps it only
    /// for FS_BOTH: a favourite whose status becomes FS_FOLLOW loses the mark.
    /// </summary>
    public void SetFavourite(bool isFavourite) => IsFavourite = isFavourite;

    /// <summary>A LadderTierType value.</summary>
    public int GetHigherTier() => LadderProfiles.Select(profile => (int)profile.ladder_tier).DefaultIfEmpty().Max();
}

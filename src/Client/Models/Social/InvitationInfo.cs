namespace Kiv.Client.Models;

/// <summary>An invitation that the player has received, and who sent it.</summary>
public sealed class InvitationInfo
{
    public enum EInvitationType { kNone, kParing, kCustomMatch }

    public enum EAnswerStatus { kNonAnswer, kAccept, kRefuse }

    /// <summary>Counted on this client, from 0.</summary>
    public uint IssuedID { get; init; }

    /// <summary>Unix seconds.</summary>
    public long InvitationTime { get; init; }
    public bool IsNew { get; set; } = true;

    /// <summary>The player has closed its popup or let the time run out, and finds it in the list.</summary>
    public bool HasPoppedUp { get; set; }
    public string LoginID { get; init; } = "";
    public string NickName { get; init; } = "";
    public string ProfileImageUrl { get; init; } = "";
    public string UploadedImageUrl { get; init; } = "";
    public int ProfileImageIndex { get; init; }
    public int ProfileBoardIndex { get; init; }
    public EInvitationType InvitationType { get; init; }
    public EAnswerStatus AnswerStatus { get; set; }

    public static InvitationInfo Create(uint issueID, SCMatchReceiveInvitation message) => new()
    {
        IssuedID = issueID,
        InvitationType = EInvitationType.kCustomMatch,
        InvitationTime = message.now_ts,
        LoginID = message.inviter_id ?? "",
        NickName = message.inviter_nickname ?? "",
        ProfileImageUrl = message.profile_url ?? "",
        UploadedImageUrl = message.uploaded_picture_url ?? "",
        ProfileImageIndex = message.profile_image_index,
        ProfileBoardIndex = message.profile_border,
    };

    public static InvitationInfo Create(uint issueID, SCPairingReceiveInvitation message) => new()
    {
        IssuedID = issueID,
        InvitationType = EInvitationType.kParing,
        InvitationTime = message.now_ts,
        LoginID = message.inviter_id ?? "",
        NickName = message.inviter_nickname ?? "",
        ProfileImageUrl = message.profile_url ?? "",
        UploadedImageUrl = message.uploaded_picture_url ?? "",
        ProfileImageIndex = message.profile_image_index,
        ProfileBoardIndex = message.profile_border,
    };
}

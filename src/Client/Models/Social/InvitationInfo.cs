namespace Kiv.Client.Models;

/// <summary>An invitation that the player has received, and the player who sent it.</summary>
public sealed class InvitationInfo
{
    public enum EInvitationType { kNone, kParing, kCustomMatch }

    public enum EAnswerStatus { kNonAnswer, kAccept, kRefuse, kFailed }

    /// <summary>A number that this client assigns, counting from 0.</summary>
    public uint IssuedID { get; init; }

    /// <summary>Unix seconds.</summary>
    public long InvitationTime { get; init; }
    public bool IsNew { get; set; } = true;

    /// <summary>
    /// True once the player has closed the invitation's popup or let its time run out. The invitation then stays in the list.
    /// </summary>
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

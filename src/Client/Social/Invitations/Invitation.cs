/*
 * Turns a received invitation record into an object that knows its message, whether it is still
 * open and how to answer it. CreateFrom picks the subclass by type, and Accept and Refuse both end
 * in that subclass's Answer, which sends its own kind of request. Both subclasses store the
 * outcome through Record, but at different moments: the party answer at once, the match answer
 * only when the server replies.
 */
using Kiv.Client.Widgets;
using EAnswerStatus = Kiv.Client.Models.InvitationInfo.EAnswerStatus;

namespace Kiv.Client.Social;

/// <summary>An invitation that the player has received. It can be accepted or refused, and the data stores the answer.</summary>
public abstract class Invitation(InvitationInfo info, string messageKey)
{
    public InvitationInfo Info => info;

    /// <summary>Whether the player can still answer.</summary>
    public bool IsOpen => info.AnswerStatus == EAnswerStatus.kNonAnswer
        && PlayerCards.Since(info.InvitationTime).TotalSeconds < InvitationScrollItemData.InvalidInvitationTime;

    public string InvitationMessage => I18N.Format(messageKey, TypedText.Plain(info.NickName));

    protected static KivGameServerManager Server => KivGameServerManager.Instance;

    /// <summary>
    /// Every type other than kParing becomes a custom match invitation, so a new type needs its own
    /// case here.
    /// </summary>
    public static Invitation CreateFrom(InvitationInfo info) =>
        info.InvitationType == InvitationInfo.EInvitationType.kParing ? new PartyInvitation(info) : new CustomMatchInvitation(info);

    public void Accept() => Answer(InviteAnswer.INVITE_ACCEPT, null);
    public void Refuse(string refuseMessage) => Answer(InviteAnswer.INVITE_REFUSE_BY_USER, refuseMessage);

    protected abstract void Answer(InviteAnswer answer, string? refuseMessage);

    /// <summary>
    /// The stored invitation is found by IssuedID, whereas the requests to the server name the
    /// inviter by LoginID.
    /// </summary>
    protected void Record(InviteAnswer answer) =>
        DataManager.Invitations.Answer(info.IssuedID, answer == InviteAnswer.INVITE_ACCEPT ? EAnswerStatus.kAccept : EAnswerStatus.kRefuse);
}

public sealed class PartyInvitation(InvitationInfo info) : Invitation(info, "COMMON:MSG_INVITE_PARTY")
{
    protected override void Answer(InviteAnswer answer, string? refuseMessage)
    {
        Record(answer);
        Server.SendCSPairingAnswer(new() { inviter_id = Info.LoginID, answer = answer, refuse_message = refuseMessage });
    }
}

public sealed class CustomMatchInvitation(InvitationInfo info) : Invitation(info, "CUSTOMMATCH:MSG_INVITE_FRIEND")
{
    public static void ShowErrorMessageOnError(ErrorCode result, string? inviterID, string? nickName)
    {
        if (result == ErrorCode.EC_OK)
            return;
        // Apart from expiry, the name of the error code itself is the text key.
        var key = result == ErrorCode.EC_EXPIRED_INVITATION ? "ARENA:MSG_INVITE_EXPIRATION" : $"{result}";
        Shared1LineMessagePopup.Instance.AddTask(I18N.Format(key, TypedText.Plain(string.IsNullOrEmpty(nickName) ? inviterID ?? "" : nickName)), 1);
    }

    protected override void Answer(InviteAnswer answer, string? refuseMessage) =>
        Server.SendCSSCMatchInvitation(new() { inviter_id = Info.LoginID, answer = answer, refuse_message = refuseMessage }, reply =>
        {
            // Record runs before Fail, so that for a rejected acceptance the failure is the last
            // thing written. A refusal stays recorded as refused even if the server reports an
            // error.
            Record(answer);
            if (answer == InviteAnswer.INVITE_ACCEPT && reply.result != ErrorCode.EC_OK)
                DataManager.Invitations.Fail(Info.LoginID);
            ShowErrorMessageOnError(reply.result, Info.LoginID, Info.NickName);
        });
}

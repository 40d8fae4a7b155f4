/*
 * Holds one immutable snapshot of an invitation and turns it into the text that a player sees. The
 * Create methods store a time and, for failures, a text; the clock then decides what State
 * reports. StateMsg reads State, so its text changes with time although nobody replaces the
 * snapshot. ErrorMessage words a result code and passes the specific cases to Explain.
 */
using static Kiv.Protocol.ErrorCode;

namespace Kiv.Client.Models;

public enum EInvitationStateType { kNone, kInviting, kErrored, kResposeTimeout }

/// <summary>The state of an invitation into a custom room. Times are seconds of uptime.</summary>
public readonly record struct StInvitationState(
    EInvitationStateType StateField, float LastInvitedTime = 0, float LastErroredTime = 0, string ErrorReason = "", string? RefuseMessage = null)
{
    public const float RereshStateSec = 1;
    /// <summary>
    /// An error made at 10 s lasts until 11.5 s; then State gives kNone and StateMsg an empty text.
    /// A time-out does not expire like this.
    /// </summary>
    public const float ResponseResultDutationSec = 1.5f;
    public const float MaxInvitationResponTime = 30;

    /// <summary>An error counts as over after a few seconds.</summary>
    public EInvitationStateType State =>
        StateField == EInvitationStateType.kErrored && LastErroredTime + ResponseResultDutationSec <= (float)Uptime.ElapsedSeconds
            ? EInvitationStateType.kNone
            : StateField;

    /// <summary>
    /// Cut to whole seconds: invited at 20 s and read at 23.9 s gives 3. The failure states leave
    /// LastInvitedTime at 0, so the result has a meaning only for snapshots that set it.
    /// </summary>
    public int ElapsedSec => (int)((float)Uptime.ElapsedSeconds - LastInvitedTime);

    public string StateMsg => State switch
    {
        EInvitationStateType.kInviting => I18N.Format("ARENA:MSG_INVITING_PARTNER_TIME_LIMIT_{0}", I18N.Format("COMMON:WORD_SECOND", ElapsedSec)),
        EInvitationStateType.kErrored => ErrorReason,
        EInvitationStateType.kResposeTimeout => I18N.Get("ARENA:MSG_NO_ANSWER"),
        _ => "",
    };

    public static StInvitationState CreateInviting(float time) => new(EInvitationStateType.kInviting, time);

    public static StInvitationState CreateComplete(float time) => new(EInvitationStateType.kNone, time);

    public static StInvitationState CreateErrored(float time, ErrorCode reason, string? nickName, string? refuseMessage) =>
        new(EInvitationStateType.kErrored, 0, time, ErrorMessage(reason, nickName), refuseMessage);

    public static StInvitationState CreateErrored(float time, string message) => new(EInvitationStateType.kErrored, 0, time, message);

    public static StInvitationState CreateTimeOut(float time, string message) => new(EInvitationStateType.kResposeTimeout, 0, time, message);

    /// <summary>Whether the invitation was refused because an earlier one to the same player is still open.</summary>
    public static bool IsOverlapErrorMessage(ErrorCode reason) => reason == EC_ALREADY_SENT_INVITATION;

    /// <summary>
    /// The order of the cases matters. A refusal, or a failure without a name to insert, gets the
    /// general text for a declined invitation. Explain uses the code's own name as the text key,
    /// except for EC_ALREADY_INVITER_INGAME, so renaming a code changes the key.
    /// </summary>
    public static string ErrorMessage(ErrorCode resultCode, string? inviteeName) => resultCode switch
    {
        EC_OK => "",
        _ when resultCode == EC_REFUSED_INVITE || string.IsNullOrEmpty(inviteeName) => I18N.Get("COMMON:WORD_DECLINE_PAST"),
        _ => Explain(resultCode, inviteeName),
    };

    /// <summary>Tells the player who has sent an invitation why it failed.</summary>
    public static string Explain(ErrorCode resultCode, string inviteeName) =>
        I18N.Format(resultCode == EC_ALREADY_INVITER_INGAME ? "PARTY:MSG_INVITER_BUSY" : $"{resultCode}", inviteeName);
}

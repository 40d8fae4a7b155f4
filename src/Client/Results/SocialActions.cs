/*
 * Tracks which social requests the user has made in a match and keeps the buttons beside the
 * players in step. Offer binds a player's buttons to Send, which passes the request on and records
 * it in the match's SentRequests. Each record raises Changed, and every offered set of buttons
 * then refreshes itself through IsOpen. Replies to follow and unfollow requests arrive separately
 * and can reopen the follow buttons. The record belongs to the match, so it outlives this object.
 */
using Kiv.Client.Reports;
using Kiv.Client.Social;
using Kiv.Client.Widgets;
using static Kiv.Client.Ui.ProxyData;

namespace Kiv.Client.Results;

public enum ESentHistoryType { kRequestFriend, kReport, kLike }

/// <summary>Lets the user like, follow and report the other players, each only once for a match.</summary>
public sealed class SocialActions : IDisposable
{
    private readonly FinishedMatch _match;
    private readonly Lifetime _life = new();

    public SocialActions(FinishedMatch match)
    {
        _match = match;
        // The user can also follow and unfollow players on their small cards, so handle these replies too.
        _life.Follow(DataManager.Friend.ServerData.AddFollow, answer => OnFollowChanged(answer.result != ErrorCode.EC_OK));
        _life.Follow(DataManager.Friend.ServerData.UnFollow, answer => OnFollowChanged(answer.result == ErrorCode.EC_OK));
    }

    public event Action? Changed;

    /// <summary>
    /// The user's own slot is closed for every type. A follow is also closed for someone who is
    /// already a game friend, even if no request was sent in this match.
    /// </summary>
    public bool IsOpen(PlayerSlotData player, ESentHistoryType type) => player != _match.Me && !_match.SentRequests.Contains((player, type))
        && !(type == ESentHistoryType.kRequestFriend && DataManager.Friend.IsGameFriend(player.OpenId));

    /// <summary>Computer players can only be liked.</summary>
    public static bool IsOffered(PlayerSlotData player, ESentHistoryType type) =>
        type == ESentHistoryType.kLike || player.State.PlayerType == MatchSlotUserType.MUT_USER;

    public void Send(PlayerSlotData player, ESentHistoryType type)
    {
        if (type == ESentHistoryType.kLike)
        {
            // Being open to a report marks a human player here. A like for a computer player is
            // recorded without a message to the server.
            if (IsOffered(player, ESentHistoryType.kReport))
                KivGameServerManager.Instance.SendCSSendPraise(new() { open_id = player.OpenId });
            Note();
        }
        else if (type == ESentHistoryType.kRequestFriend)
        {
            StageImplAddFriend.CSFollowFriend(player.OpenId);
            Note();
        }
        else
        {
            // Opening the popup records nothing. The report counts as sent only in OnSubmitted, so
            // a user who cancels can try again.
            _life.Own(PopupImplReportAbuse.Open(new(EReportAbuseType.kIngame, player.OpenId, player.Name)
            {
                IsSameTeam = player.Team == _match.Me?.Team,
                OnSubmitted = _ =>
                {
                    Tell.Line("REPORT:MSG_REPORT_SUCCESSFUL");
                    Note();
                },
            }));
        }

        void Note()
        {
            // Record first, then notify, because the refresh handlers read SentRequests.
            _match.SentRequests.Add((player, type));
            Changed?.Invoke();
        }
    }

    /// <summary>Sets up the buttons beside a player.</summary>
    public void Offer(PlayerSlotData player, PersonalRequest set, bool isFollowOnly = false)
    {
        (set.ActiveRoot.Value, set.ActiveLikeAndReport.Value) = (true, !isFollowOnly);
        set.ButtonRoot.Value = () => set.ActivePopup.Value = true;
        set.RequestMiniPopup.Value = () => set.ActivePopup.Value = false;
        (ButtonField Button, ESentHistoryType Type)[] buttons =
            [(set.ButtonLike, ESentHistoryType.kLike), (set.ButtonAddFriend, ESentHistoryType.kRequestFriend), (set.ButtonReport, ESentHistoryType.kReport)];
        foreach (var (button, type) in buttons)
            button.Value = () => Send(player, type);
        // Later changes refresh the buttons through the event, and the direct call sets their
        // first state.
        Changed += Refresh;
        Refresh();

        void Refresh()
        {
            // A fake user's follow button is disabled without a check mark, since the mark depends
            // on IsOpen alone.
            foreach (var (button, type) in buttons)
                button.Enable = IsOpen(player, type) && !(type == ESentHistoryType.kRequestFriend && player.IsFakeUser);
            set.ActiveAddFriendCheckMark.Value = !IsOpen(player, ESentHistoryType.kRequestFriend);
        }
    }

    public void Dispose() => _life.Dispose();

    /// <summary>
    /// Updates the marks of followed players. If the player refuses followers or was unfollowed, the button can be used again.
    /// </summary>
    private void OnFollowChanged(bool isOver)
    {
        // This clears the follow requests for all players, not just the one in the reply. Those
        // who are game friends remain closed through the IsGameFriend test in IsOpen.
        if (isOver)
            _match.SentRequests.RemoveWhere(static sent => sent.Type == ESentHistoryType.kRequestFriend);
        Changed?.Invoke();
    }
}

/// <summary>
/// The fields that Offer binds for one player. ButtonRoot opens the small popup and
/// RequestMiniPopup closes it.
/// </summary>
public sealed class PersonalRequest
{
    public readonly BoolField ActiveRoot = new(), ActivePopup = new(), ActiveLikeAndReport = new(), ActiveAddFriendCheckMark = new();
    public readonly ButtonField ButtonRoot = new(), ButtonLike = new(), ButtonAddFriend = new(), ButtonReport = new();
    public readonly MiniPopupField RequestMiniPopup = new();
}

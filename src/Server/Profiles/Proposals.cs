/*
 * Runs proposals from the paid ring to their end by acceptance, denial, withdrawal or expiry. The
 * sender's account holds the Proposal and the receiver's only the sender's open id, so Propose
 * writes both sides and Remove clears both. CatchUp runs at login and before Propose and Answer
 * read the stored state, to settle what time has already decided. Proposals that fail go through
 * Return, which mails the ring back. Accept instead removes the proposal, ends whatever else the
 * two have open and passes the rings to Partners.Join.
 */
using Kiv.Tables.Economy;
using static Kiv.Protocol.RegularMailing;

namespace Kiv.Server;

/// <summary>
/// From and To are open ids. Time is in seconds, on the same clock as call.Now.
/// </summary>
public sealed record Proposal(string Id, string From, string To, int Ring, string Letter, long Time);

/// <summary>
/// The one proposal that a player may have sent, and the proposals that the player hasn't answered yet. If a
/// proposal isn't accepted, its ring is mailed back.
/// </summary>
[Stored("proposals")]
public sealed class Proposals
{
    /// <summary>
    /// The pause is in seconds.
    /// </summary>
    private const int MostReceived = 100, NeighbourPause = 60;

    /// <summary>
    /// Null when no proposal is open. Propose refuses a second one until this is cleared.
    /// </summary>
    public Proposal? Sent { get; set; }

    /// <summary>The open ids of the players who have sent this one a proposal.</summary>
    public List<string> Suitors { get; set; } = [];

    /// <summary>
    /// Adds the proposals that the viewer may see. Owners see all of their own. On another player's page, the viewer sees
    /// only the proposal that they sent to that player.
    /// </summary>
    internal static void Describe(Account owner, SCShowPartner reply)
    {
        var (call, me) = (owner.Call, owner.Call.Me);
        if (me.Get<Proposals>().Sent is { } sent && (owner == me || sent.To == owner.OpenId))
            reply.send_propose = Describe(call, sent, sent.To);
        if (owner == me)
            reply.receive_propose.AddRange(ReceivedBy(me).Select(proposal => Describe(call, proposal, proposal.From)));
    }

    /// <summary>Ends proposals that have waited too long. A neighbour accepts a proposal after a minute.</summary>
    internal static void CatchUp(Account account)
    {
        var call = account.Call;
        // The setting is in days and is converted to seconds to match Time: 3 days give 259200.
        var lifetime = TimeSpan.FromDays(ConfigGlobalTable.GetInt("Partner:RequestMessageLifetime")).TotalSeconds;
        if (account.Get<Proposals>().Sent is { } sent && ComputerAccount.Is(sent.To) && !call.IsWithin(sent.Time, NeighbourPause))
            Accept(call, sent);
        // Involving builds a new list, so Return can change Sent and Suitors during the loop. It
        // is read after the neighbour's acceptance, which may have removed proposals.
        foreach (var proposal in Involving(account).Where(proposal => call.Now >= proposal.Time + lifetime))
            Return(call, proposal, NONRESPONSE_PROPOSE);
    }

    /// <summary>
    /// Relies on the rule that a player listed in Suitors has a Sent proposal to this account.
    /// Clearing one side without the other would put a null or a stranger's proposal in this list.
    /// </summary>
    private static List<Proposal> ReceivedBy(Account account) =>
        [.. account.Call.FindAll(account.Get<Proposals>().Suitors).Select(suitor => suitor.Get<Proposals>().Sent!)];

    private static List<Proposal> Involving(Account account) => [.. ReceivedBy(account).Append(account.Get<Proposals>().Sent).OfType<Proposal>()];

    private static bool IsOldEnough(Account account) => account.HasUnlocked(ContentsUnlockTable.EContentType.kContents, (int)EUnlockIdForContents.kPartner);

    private static SCShowPartner.ProposeInfo Describe(Call call, Proposal proposal, string otherId) => new()
    {
        propose_id = proposal.Id, ring_id = proposal.Ring, love_letter = proposal.Letter, propose_date_ts = proposal.Time,
        profile = Partners.Describe(new Account(call, otherId)),
    };

    [Handler]
    private static SCProposePartner Propose(Call call, CSProposePartner request)
    {
        var me = call.Me;
        var target = call.Find(request.target_open_id) ?? throw new Refusal(EC_USER_TARGET_NO_EXIST);
        // Both sides are settled before the checks, so an expired proposal neither blocks the
        // sender nor fills the target's box.
        CatchUp(me);
        CatchUp(target);
        Refusal.Unless(IsOldEnough(me), EC_USER_PARTNER_CONTENTS_LOCKED);
        Refusal.Unless(IsOldEnough(target), EC_TARGET_PARTNER_CONTENTS_LOCKED);
        Refusal.Unless(me.IsFriendOf(target) && !target.Blocks(me), EC_ONLY_FRIENDS_CAN_PROPOSE);
        Refusal.If(Partners.Of(me) != null || Partners.Of(target) != null, EC_ALREADY_EXIST_PARTNER);
        Refusal.If(me.Get<Proposals>().Sent != null, EC_ALREADY_SENT_PROPOSE);
        Refusal.If(target.Get<Proposals>().Suitors.Count >= MostReceived, EC_ALREADY_FULL_PROPOSE_BOX);
        // The ring is paid for only after the checks on both players have passed.
        var (ring, money) = Partners.PayForRing(me, request.ring_id);
        var letter = Partners.CheckLetter(call, request.love_letter);
        var proposal = me.Get<Proposals>().Sent = new($"{call.Data.NextId("proposal")}", me.OpenId, target.OpenId, request.ring_id, letter, call.Now);
        target.Get<Proposals>().Suitors.Add(me.OpenId);
        Partners.Mail(target, REQUEST_PROPOSE, me, proposal.Ring, letter);
        // Runs one second after the pause, when CatchUp can accept. The callback keeps only the
        // open id and loads the account through the later call. If the proposal is gone by then,
        // there is nothing to accept.
        if (target.IsComputer)
            call.Later(TimeSpan.FromSeconds(NeighbourPause + 1), later => CatchUp(new Account(later, proposal.From)));
        return new() { send_propose = Describe(call, proposal, proposal.To), ring_info = ring, money_result = money };
    }

    [Handler]
    private static SCCancelPropose Cancel(Call call, CSCancelPropose request)
    {
        Withdraw(call, call.Me.Get<Proposals>().Sent ?? throw new Refusal(EC_NO_EXIST_PROPOSE));
        return new();
    }

    [Handler]
    private static SCAnswerPropose Answer(Call call, CSAnswerPropose request)
    {
        // An expired proposal is returned here first, so answering it is refused as not existing.
        CatchUp(call.Me);
        var proposal = ReceivedBy(call.Me).Find(one => one.Id == request.propose_id) ?? throw new Refusal(EC_NO_EXIST_PROPOSE);
        // Any answer but acceptance counts as a denial.
        if (request.answer != InviteAnswer.INVITE_ACCEPT)
        {
            Return(call, proposal, DENY_PROPOSE);
            return new();
        }
        // Refusing here leaves the proposal open, whereas the same test in Accept returns the
        // ring. That one matters for neighbours, who accept through CatchUp.
        Refusal.Unless(call.Me.IsFriendOf(new Account(call, proposal.From)), EC_ONLY_FRIENDS_CAN_PROPOSE);
        Accept(call, proposal);
        return new() { partner_info = Partners.DescribePair(call.Me) };
    }

    [Listener]
    private static void OnLogin(Call call, LoggedIn login) => CatchUp(login.Account);

    [Listener]
    private static void Forget(Call call, AccountDeleted deleted) => EndAll(deleted.Account);

    private static void Accept(Call call, Proposal proposal)
    {
        var (suitor, chosen) = (new Account(call, proposal.From), new Account(call, proposal.To));
        if (!suitor.IsFriendOf(chosen))
        {
            Return(call, proposal, DENY_PROPOSE);
            return;
        }
        // Must come before EndAll, which would otherwise mail back the ring that is being
        // accepted.
        Remove(call, proposal);
        // If both have proposed, the second ring comes back with the good news.
        var mutual = chosen.Get<Proposals>().Sent is { } sent && sent.To == suitor.OpenId ? sent : null;
        if (mutual != null)
            Remove(call, mutual);
        // Proposals to or from other players end here, and their rings go back to their senders.
        EndAll(suitor);
        EndAll(chosen);
        Partners.Join(suitor, chosen, proposal.Ring, mutual?.Ring);
    }

    private static void EndAll(Account account)
    {
        // ReceivedBy returns a copy, so Return can remove suitors while it is walked.
        ReceivedBy(account).ForEach(proposal => Return(account.Call, proposal, DENY_PROPOSE));
        if (account.Get<Proposals>().Sent is { } sent)
            Withdraw(account.Call, sent);
    }

    /// <summary>
    /// Sends two mails: the receiver learns of the withdrawal, and the sender gets the ring back
    /// through Return.
    /// </summary>
    private static void Withdraw(Call call, Proposal proposal)
    {
        Partners.Mail(new Account(call, proposal.To), CANCEL_PROPOSE, new Account(call, proposal.From));
        Return(call, proposal, CANCEL_PROPOSE);
    }

    /// <summary>
    /// The mail goes to the sender in the other player's name, with the ring enclosed. Removing the
    /// proposal first means it can't be returned twice.
    /// </summary>
    private static void Return(Call call, Proposal proposal, RegularMailing reason)
    {
        Remove(call, proposal);
        Partners.Mail(new Account(call, proposal.From), reason, new Account(call, proposal.To), proposal.Ring, enclosed: proposal.Ring);
    }

    private static void Remove(Call call, Proposal proposal)
    {
        new Account(call, proposal.From).Get<Proposals>().Sent = null;
        new Account(call, proposal.To).Get<Proposals>().Suitors.Remove(proposal.From);
    }
}

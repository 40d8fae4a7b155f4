/*
 * Runs a partnership from its start to its end. Two things make up a pair: the PartnerId in each
 * one's circle, and a shared Partnership record with ring, experience, greetings and celebrated
 * levels. Join sets both ids and fills the record, the handlers change it through Own, which
 * refuses callers without a partnership, and Part ends it after a divorce or a deleted account.
 * Both and Mail let the same step run for each side.
 */
using Kiv.Tables.Economy.Clubs;
using static Kiv.Protocol.RegularMailing;

namespace Kiv.Server;

/// <summary>The requests of partners: how a partnership begins, rings, greetings, ceremonies and how it ends.</summary>
public static class Partners
{
    private static int LongestText => ConfigGlobalTable.GetInt("Partner:CoupleGreetingMessageMaxLength");

    /// <summary>The account's partner, or null if there is none.</summary>
    public static Account? Of(Account account) => account.Call.Find(account.Get<Circle>().PartnerId);

    /// <param name="returned">The ring that the other one had sent, too.</param>
    public static void Join(Account one, Account other, int ring, int? returned = null)
    {
        // Both sides must point at each other before the record is fetched and filled below.
        one.Get<Circle>().PartnerId = other.OpenId;
        other.Get<Circle>().PartnerId = one.OpenId;
        var pair = Partnership.Of(one)!;
        pair.Ring = ring;
        pair.Since = one.Call.Now;
        // The experience starts at the ring's value, so the ring can decide the first level. The
        // ring needs a row in the table.
        pair.Exp = PartnerItemTable.GetTableRow(ring)!.PartnerExp;
        foreach (var (account, partner) in Both(one, other))
        {
            account.Push(new SCPartnerNotification { accomplished = true, partner_friend_info = partner.DescribeTo(account) });
            // Just the second account gets the returned ring enclosed; the first one's mail has no
            // item.
            Mail(account, SUCCESS_PARTNER, partner, ring, enclosed: account == other ? returned : null);
        }
    }

    /// <summary>Adds experience to the partnership, and notifies both partners of a new level.</summary>
    public static void Grow(Account account, int exp)
    {
        var pair = Partnership.Of(account)!;
        var before = pair.Level.PartnerLevel;
        // Adds as long and caps the sum: 2,147,483,600 plus 100 gives 2,147,483,647, where int
        // would wrap to a negative number.
        pair.Exp = (int)Math.Min(int.MaxValue, (long)pair.Exp + exp);
        // Compares the levels before and after, so a gain that passes several levels still sends
        // one mail to each partner.
        if (pair.Level.PartnerLevel == before)
            return;
        foreach (var (one, other) in Both(account, Of(account)!))
            Mail(one, UPGRADE_PARTNER, other);
    }

    internal static PbPartnerProfile Describe(Account account) => new()
    {
        open_id = account.OpenId, nickname = account.Profile.Nickname, gender = account.Profile.Gender, level = account.Profile.Level,
        profile_image = account.Profile.Image, profile_border = account.Profile.Border, uploaded_picture_url = Album.PhotoOf(account),
        profile_picture = "", main_picture = "",
    };

    /// <summary>
    /// Null if the owner has no partner who can be found, or no partnership record.
    /// </summary>
    internal static SCShowPartner.PartnerInfo? DescribePair(Account owner)
    {
        if (Of(owner) is not { } partner || Partnership.Of(owner) is not { } pair)
            return null;
        var info = new SCShowPartner.PartnerInfo
        {
            ring_id = pair.Ring, partner_level = pair.Level.PartnerLevel, partner_exp = pair.Exp, start_date_ts = owner.Call.Past(pair.Since),
            own_profile = Describe(owner), own_greeting = pair.Greetings.GetValueOrDefault(owner.OpenId, ""),
            other_profile = Describe(partner), other_greeting = pair.Greetings.GetValueOrDefault(partner.OpenId, ""),
        };
        // Only the partners themselves get these fields. Other players' clients would show the couple's ceremony.
        if (owner.Call.Me is var me && (owner == me || partner == me))
        {
            // Compares the level that this player last celebrated with the present one. No entry
            // means the first ceremony is still due. With 2 stored and level 3 reached, the status
            // is PES_LEVEL_UP until Celebrate stores 3.
            info.shown_status = !pair.CelebratedLevels.TryGetValue(me.OpenId, out var level) ? PartnerEventStatus.PES_MATCHING
                : level < info.partner_level ? PartnerEventStatus.PES_LEVEL_UP : PartnerEventStatus.PES_SHOWN;
        }
        return info;
    }

    /// <summary>Takes the ring from the inventory. If the player has none, it charges the ring's price.</summary>
    internal static (PbAddedItem? Ring, PbMoneyInfo? Money) PayForRing(Account account, int id)
    {
        // The id must be a ring in the table, even if the player owns an item with that id.
        var ring = PartnerItemTable.Get()!.GetRings().FirstOrDefault(row => row.ItemID == id) ?? throw new Refusal(EC_ITEM_INVALID);
        // One half of the result is null: either a ring was taken or money was charged.
        return account.Inventory.Count(id) > 0 ? (account.Inventory.Take(id, 1), null)
            : (null, account.Inventory.Charge((EMoneyType)ring.MoneyType, ring.Price));
    }

    internal static string CheckLetter(Call call, string? letter)
    {
        call.RefuseIfMuted(letter);
        // A missing letter counts as empty, and spaces at the ends don't help to reach the
        // minimum. CheckText gets the upper limit.
        Refusal.If((letter ?? "").Trim().Length < ConfigGlobalTable.GetInt("Partner:RequestMessageMinLength"), EC_INVALID_TEXT_LENGTH);
        return call.CheckText(letter, LongestText);
    }

    /// <summary>
    /// Computer players get no mail, so callers needn't check for them.
    /// </summary>
    internal static void Mail(Account receiver, RegularMailing kind, Account about, int ring = 0, string words = "", int? enclosed = null)
    {
        if (!receiver.IsComputer)
        {
            // The order of the arguments is a contract: Forget finds the name at index 0, the
            // words at 3 and the open id at 4. Mails that are already stored rely on it, too.
            receiver.PostMail(kind, MailContentType.MCT_PARTNER, enclosed is { } item ? [new ItemCount(item, 1)] : [],
                about.Profile.Nickname, $"{ring}", $"{Partnership.Of(receiver)?.Level.PartnerLevel}", words, about.OpenId);
        }
    }

    private static (Account, Account)[] Both(Account one, Account other) => [(one, other), (other, one)];

    private static Partnership Own(Call call) => Partnership.Of(call.Me) ?? throw new Refusal(EC_NO_EXIST_PARTNER_INFO);

    [Handler]
    private static SCShowPartner Show(Call call, CSShowPartner request)
    {
        var owner = UserProfiles.Visit(call, request.target_open_id);
        // Runs before anything is described, so the reply shows the state after it.
        Proposals.CatchUp(call.Me);
        var reply = new SCShowPartner { partner_info = DescribePair(owner) };
        Proposals.Describe(owner, reply);
        return reply;
    }

    [Handler]
    private static SCSetShownPartner Celebrate(Call call, CSSetShownPartner request)
    {
        // Stored for the caller alone; the partner still gets their own ceremony.
        Own(call).CelebratedLevels[call.Me.OpenId] = Own(call).Level.PartnerLevel;
        return new();
    }

    [Handler]
    private static SCChangePartnerGreeting Greet(Call call, CSChangePartnerGreeting request)
    {
        call.RefuseIfMuted(request.greeting);
        Own(call).Greetings[call.Me.OpenId] = call.CheckText(request.greeting, LongestText);
        return new() { partner_info = DescribePair(call.Me) };
    }

    [Handler]
    private static SCChangePartnerRing ChangeRing(Call call, CSChangePartnerRing request)
    {
        // Own refuses a caller without a partnership before anything is paid.
        Own(call).Ring = request.ring_id;
        var (ring, money) = PayForRing(call.Me, request.ring_id);
        // Added to the present experience, unlike in Join, where the ring's value sets it.
        var exp = PartnerItemTable.GetTableRow(request.ring_id)!.PartnerExp;
        // Sent before Grow, so this mail names the level before the gain, and a mail about a new
        // level follows it.
        Mail(Of(call.Me)!, CHANGE_PARTNER_RING, call.Me, request.ring_id, CheckLetter(call, request.msg));
        Grow(call.Me, exp);
        // Described after Grow, so the experience and level already include the gain.
        var info = DescribePair(call.Me)!;
        info.partner_exp_delta = exp;
        return new() { partner_info = info, ring_info = ring, money_result = money };
    }

    [Handler]
    private static SCDivorcePartner Divorce(Call call, CSDivorcePartner request)
    {
        Part(call.Me, Of(call.Me) ?? throw new Refusal(EC_NO_EXIST_PARTNER_INFO));
        return new();
    }

    private static void Part(Account one, Account other)
    {
        // Ends the record while both accounts still name each other; the loop then clears the ids.
        Partnership.End(one);
        foreach (var (account, partner) in Both(one, other))
        {
            account.Get<Circle>().PartnerId = null;
            account.Push(new SCPartnerNotification { accomplished = false });
            // The partner comes from the pair, since Of can't find them once PartnerId is null.
            Mail(account, DIVORCE_PARTNER, partner);
        }
    }

    [Listener]
    private static void Forget(Call call, AccountDeleted deleted)
    {
        if (Of(deleted.Account) is { } partner)
            Part(deleted.Account, partner);
    }

    [Listener]
    private static void Forget(Call call, TracesRemoved removed)
    {
        foreach (var mail in removed.Account.Get<Mailbox>().Boxes.Values.SelectMany(box => box))
        {
            // Matches mails with exactly five arguments whose last is a deleted id. The name and
            // the letter are overwritten in the mail itself, which stays in the mailbox.
            if (mail is { mail_type: MailContentType.MCT_PARTNER, regular_body.argument: [_, _, _, _, var about] words } && removed.DeletedIds.Contains(about))
                (words[0], words[3]) = (AccountDeleted.FormerName, "");
        }
    }

    [Listener]
    private static void Describe(Call call, ProfileDescribed shown)
    {
        // A profile that isn't open doesn't reveal the partner.
        if (!UserProfiles.IsOpen(shown.Account) || Of(shown.Account) is not { } partner)
            return;
        var loadout = partner.Get<Loadout>();
        shown.Profile.partner_profile = Describe(partner);
        shown.Profile.partner_character = partner.DescribeCharacter(loadout.Character);
        // A pet id of 0 isn't copied, so the field stays unset.
        if (loadout.Pet != 0)
            shown.Profile.partner_pet_id = loadout.Pet;
    }
}

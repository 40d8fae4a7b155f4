/*
 * Lets neighbours answer when a player follows them, gives them flowers or whispers to them. The
 * listeners filter the events and pass a reaction to Answer, which runs it after a delay on
 * freshly loaded accounts. FollowBack starts a longer chain: a first post, a present with a wish,
 * and later an invitation to a party. The two stored flags belong to the player's account, so
 * present and invitation come once per player and not once per neighbour.
 */
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Texts;

namespace Kiv.Server;

/// <summary>
/// How neighbours respond to a player's social actions. So a player who plays alone can still use all features for friends.
/// </summary>
[Stored("neighbour-manners")]
internal sealed class NeighbourReactions
{
    private const int WelcomeFlowers = 5, Posts = 6;

    private static readonly TimeSpan InvitationDelay = TimeSpan.FromSeconds(8);

    /// <summary>
    /// Codes for emoticons in the chat: joy, laughter, a wink, love and a star. Everybody understands these, whatever their language.
    /// </summary>
    private static readonly string[] Smiles = ["%3", "%4", "%12", "%14", "%32"];

    public bool HasGotPresent { get; set; }
    public bool HasGotInvitation { get; set; }

    [Listener]
    private static void OnFollowed(Call call, Followed followed)
    {
        // The fan must be a person. Otherwise the follow in FollowBack could set off another
        // answer.
        if (followed is { Idol.IsComputer: true, Fan.IsComputer: false })
            Answer(followed.Idol, followed.Fan, Neighbours.AnswerDelay, FollowBack);
    }

    [Listener]
    private static void OnFlowers(Call call, FlowersGiven given)
    {
        // The claim stands last, so gifts between other accounts don't use it up. It names the day
        // but no neighbour, so flowers to several neighbours on one day share one claim.
        if (given is { Receiver.IsComputer: true, Sender.IsComputer: false } && given.Sender.TryClaim("returned-flower", call.Calendar.Day))
            Answer(given.Receiver, given.Sender, Neighbours.AnswerDelay, static (neighbour, player) => Flowers.Give(neighbour, player, 1));
    }

    [Listener]
    private static void OnWhisper(Call call, ChatSaid said)
    {
        if (said.Request.chat_type == ChatType.CT_FRIEND && call.Find(said.Request.to_open_id) is { IsComputer: true } friend && Neighbours.IsAwake(friend))
            Answer(friend, said.Sender, Neighbours.AnswerDelay, Smile);
    }

    private static void Answer(Account neighbour, Account player, TimeSpan delay, Action<Account, Account> answer)
    {
        // Only the ids are kept for later, because the accounts belong to the current call.
        var (neighbourId, playerId) = (neighbour.OpenId, player.OpenId);
        neighbour.Call.Later(delay, later =>
        {
            // In the meantime the player may have been deleted or may have blocked the neighbour;
            // then there is no answer.
            if (later.Find(playerId) is { } still && !still.Blocks(new Account(later, neighbourId)))
                answer(new Account(later, neighbourId), still);
        });
    }

    private static void Smile(Account neighbour, Account player)
    {
        var smile = new TinyChatMessage { msg = Smiles[neighbour.Call.Random.Next(Smiles.Length)] };
        // The check takes the message by reference and may alter it, so the player gets the
        // message as it is afterwards.
        if (ChatRules.Admit(neighbour, ref smile, player.OpenId) == EC_OK)
            player.Push(new SCChatMessage { chat_type = ChatType.CT_FRIEND, chat_msg = smile });
    }

    private static void FollowBack(Account neighbour, Account player)
    {
        // The player may have unfollowed during the delay, so this is checked again.
        if (!player.Follows(neighbour) || neighbour.Follows(player) || neighbour.Get<Circle>().Followed.Count >= Following.MostFollowed)
            return;
        neighbour.Follow(player);
        // Only a neighbour without any news writes a post, one of POST_1 to POST_6.
        if (neighbour.Get<News>().Items.Count == 0)
            News.Post(neighbour, SocialActionType.SAT_WRITE_ARTICLE, Text($"POST_{neighbour.Call.Random.Next(Posts) + 1}"));
        if (!player.Get<NeighbourReactions>().HasGotPresent)
            Welcome(neighbour, player);
        // The invitation comes about ten seconds after the player's follow: two until this method
        // runs, and eight more.
        Answer(neighbour, player, InvitationDelay, InviteOnce);
    }

    private static void InviteOnce(Account neighbour, Account player)
    {
        var done = player.Get<NeighbourReactions>();
        // Once the flag is set, no further invitation is tried. A failed one leaves it unset, so
        // the next neighbour who follows back can try again.
        done.HasGotInvitation = done.HasGotInvitation || PartyInvitations.Invite(neighbour, player) == EC_OK;
    }

    /// <summary>Sends the player a present, and asks for the first item of clothing in the shop.</summary>
    private static void Welcome(Account neighbour, Account player)
    {
        player.Get<NeighbourReactions>().HasGotPresent = true;
        player.PostMail(MailboxType.MBT_GIFT, Letter(RegularMailing.SHOP_GIFT, "GIFT"), [new ItemCount(Flowers.ItemId, WelcomeFlowers)], neighbour);
        var wish = Letter(RegularMailing.SHOP_PESTER, "WISH");
        // Without any clothing in the shop the id is 0, and the wish isn't sent.
        wish.shop_id = player.Call.Server.Service<ServedTables>().Get<ShopTable>().Rows
            .FirstOrDefault(row => ItemTable.GetItemType(row.ItemID) == EItemType1.kEquip)?.ID ?? 0;
        if (wish.shop_id != 0)
            player.PostMail(MailboxType.MBT_REQUEST, wish, [], neighbour);

        PbMail Letter(RegularMailing kind, string key) => Gifts.Letter(neighbour, kind, Neighbours.Translate(neighbour.OpenId, Text(key), player));
    }

    /// <summary>
    /// The text must be the English one, because Translate finds its key by comparing with the
    /// English column.
    /// </summary>
    private static string Text(string key) => I18N.Get($"NEIGHBOUR:MSG_{key}", I18N.Localization.kEnglish);
}

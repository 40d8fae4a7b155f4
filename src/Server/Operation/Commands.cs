/*
 * Reads a line that the operator typed, carries out the command and returns the answer as text.
 * Run splits the line into words, Obey matches commands about the server, and ObeyAboutPlayers
 * matches those about accounts and reports. A command whose arguments don't fit a pattern falls
 * through both and ends in Explain, which quotes the matching lines of Help. Commands for one
 * player go through With, which finds the account by nickname.
 */
using System.Net;
using System.Text.RegularExpressions;

namespace Kiv.Server;

/// <summary>The commands that the operator can type while the server runs.</summary>
public static partial class Commands
{
    /// <summary>
    /// Explain also reads this text by its layout. A command starts in the first column, its
    /// description at column 34, and a line that continues a description starts with a space. A new
    /// command needs its line here, or a mistyped one brings up the whole help.
    /// </summary>
    public const string Help = """
        players                           who is online, and from where
        kick NAME                         sends a player away
        restrict NAME DAYS [REASON]       keeps a player out for that time; 0 lets the player in again
        restrict NAME forever             keeps a player out for good
        ban ADDRESS, unban ADDRESS        takes no connections from an address, or takes them again
        delete NAME                       deletes an account with all that it has
        mute NAME HOURS                   the player can't chat or post for that time; 0 lifts it
        reports [NAME]                    what players have reported, and pictures that wait for a review
        restore post|picture NUMBER       shows it again, and tells its owner; the reports were unfounded
        restore chat|match|photo NAME     the reports about it were unfounded; for the chat it also lifts the mute
        remove post|picture NUMBER        takes it away, and tells its owner and those who reported it
        remove photo|greeting NAME        the same for a profile picture, and for the greetings of a player
        review on|off                     whether new pictures of albums wait until you restore or remove them; off at first
        mail NAME|all SUBJECT BODY [ITEM COUNT]
                                          sends a mail, with a present if you like; put texts with spaces in "quotes"
                                          ITEM is 1001 for coins, 1002 for shells, 1009 for gems; all are in content/tables/json/item
        coupon CODE ITEM COUNT            gives out a code that every account can redeem once
                                          clothes, frames, emoticons and boosters last COUNT minutes; 0 is for good, except for boosters
        reload                            reads the tables of the shops anew while everybody plays on; all others need a restart
        maintenance on|off                sends everybody away and lets nobody in, or opens again
        close CONTENT, open CONTENT       closes a part of the game, such as the shop, or opens it again
        capacity N|none                   more players than that wait in the login queue
        usage                             what clients report of their use and connections
        quit                              stops the server
        """;

    /// <summary>
    /// Runs a command and returns the answer. It contains texts from players, so characters that could control the terminal are removed.
    /// </summary>
    public static string Run(Call call, string line) => Unprintable().Replace(Obey(call, [.. Word().Matches(line).Select(TextOf)]), " ");

    /// <summary>
    /// The order of the cases matters only for the first, which must see the verb before the others
    /// compare it with lower-case words. Values are checked in the guards, so a wrong number counts
    /// as a mistyped command.
    /// </summary>
    private static string Obey(Call call, string[] words)
    {
        var switches = call.Server.Switches;
        switch (words)
        {
            // Only the name of the command: a player or a text may need capitals.
            case [var verb, .. var rest] when verb.ToLowerInvariant() is var lower && lower != verb:
                // The second pass gets a verb that is in lower case already, so this case doesn't
                // match again.
                return Obey(call, [lower, .. rest]);
            case ["players"]:
                // A client whose account isn't found is still listed, with an empty name before
                // the address.
                var names = call.Server.Online.Select(client => $"{call.Find(client.OpenId)?.Profile.Nickname} ({client.Session.Origin.Address})");
                return $"{call.Server.Online.Count} online: {string.Join(", ", names)}";
            case ["maintenance", "on"]:
                Switches.BeginMaintenance(call);
                return "Everybody was sent away, and nobody can log in.";
            case ["maintenance", "off"]:
                switches.IsUnderMaintenance = false;
                return "Players can log in.";
            case [var verb and ("close" or "open"), var name]:
                return SetContent(switches, name, verb == "open");
            // A number must fit into 0 to 65535; -1 or 70000 leads to the help. The word none is
            // stored as null, which means no limit.
            case ["capacity", var text] when text == "none" || ushort.TryParse(text, out _):
                switches.Capacity = text == "none" ? null : int.Parse(text);
                return $"Capacity: {text}.";
            case [var verb and ("ban" or "unban"), var text] when IPAddress.TryParse(text, out var address):
                Switches.Ban(call, address, verb == "ban");
                return verb == "ban" ? "Nobody can connect from there." : "Players can connect from there.";
            // ReadGoods returns null for goods that aren't numbers, and then the case doesn't
            // match. Whether the item exists and the count is allowed is checked in IssueCoupon.
            case ["coupon", var code, var item, var amount] when ReadGoods(item, amount) is { } goods:
                return IssueCoupon(call, code, goods);
            case ["mail", var name, var subject, var body]:
                return Mail(call, name, subject, body, []);
            case ["mail", var name, var subject, var body, var item, var amount] when ReadGoods(item, amount) is { } goods:
                // The goods are checked once before anything is sent. If there is a fault, it
                // becomes the answer and nobody gets the mail.
                return FaultOf(goods) ?? Mail(call, name, subject, body, [goods]);
            case ["reload"]:
                return Reload(call);
            case ["usage"]:
                return Usage.Describe(call);
            default:
                return ObeyAboutPlayers(call, words);
        }
    }

    private static string ObeyAboutPlayers(Call call, string[] words)
    {
        switch (words)
        {
            case ["kick", var name]:
                // Kick returns nothing, so this picks the overload of With that answers "Done."
                return With(call, name, Switches.Kick);
            case ["restrict", var name, "forever"]:
                return With(call, name, account => Switches.Restrict(account, null, UserBanReason.UBR_PERMANENT_BAN));
            // The slice accepts no further word or a single one, so a reason of several words has
            // to be typed in quotes or with its underscores. With two or more extra words the case
            // doesn't match, and the help is shown.
            case ["restrict", var name, var text, .. { Length: <= 1 } reason] when ushort.TryParse(text, out var days):
                // A reason that isn't known changes nothing; the answer lists those that can be
                // typed.
                return ReadReason(reason.FirstOrDefault()) is { } why
                    ? With(call, name, account => Switches.Restrict(account, TimeSpan.FromDays(days), why))
                    : $"Reasons: {string.Join(", ", Reasons.Select(NameOf))}";
            case ["delete", var name]:
                // TryDelete reports whether it worked, so this command gives its own answer
                // instead of "Done."
                return With(call, name, account => AccountDeletion.TryDelete(account)
                    ? "Deleted." : $"{name} is in a match. Kick the player, and delete the account a minute later.");
            case ["mute", var name, var text] when ushort.TryParse(text, out var hours):
                return With(call, name, account => Moderation.Mute(account, hours));
            case ["reports"]:
                return Moderation.Describe(call);
            case ["reports", var name]:
                return With(call, name, account => Moderation.Describe(call, account));
            case ["review", var text and ("on" or "off")]:
                call.Data.Get<PictureReview>().IsOn = text == "on";
                return text == "on" ? "New pictures wait for you: type \"reports\" to see them." : "New pictures are shown at once.";
            case [var verb and ("restore" or "remove"), var kind and ("post" or "picture"), var text] when int.TryParse(text, out var number):
                // Both verbs settle the same reports: remove means that they were right, restore
                // that they weren't.
                return Moderation.Settle(call, kind, number, isFounded: verb == "remove");
            case ["restore", var kind and ("chat" or "match" or "photo"), var name]:
                return With(call, name, account => Moderation.Acquit(account, kind));
            case ["remove", "photo", var name]:
                return With(call, name, Moderation.RemovePhoto);
            case ["remove", "greeting", var name]:
                return With(call, name, Moderation.RemoveGreetings);
            default:
                // An empty line has no first word, so the verb is null and the whole help is
                // returned.
                return Explain(words.FirstOrDefault());
        }
    }

    /// <summary>The lines of the help about a command that was mistyped; the whole help if there is no such command.</summary>
    private static string Explain(string? verb)
    {
        // The width of the column with the commands in Help. Both have to change together, and a
        // line that starts with a command must be at least this long, or the slice below throws.
        const int column = 34;
        var (lines, isAbout) = (new List<string>(), false);
        foreach (var line in Help.Split('\n'))
        {
            // One line can hold several commands: "ban ADDRESS, unban ADDRESS" is found under ban
            // and under unban. Lines that start with a space keep the last result, so the four
            // lines about mail are shown together.
            if (line[0] != ' ')
                isAbout = line[..column].Split(", ").Any(command => command.Split(' ')[0] == verb);
            if (isAbout)
                lines.Add(line);
        }
        return lines.Count == 0 ? Help : $"Nothing was done. This is how to type it:\n{string.Join('\n', lines)}";
    }

    /// <summary>The reasons that the operator can name. A permanent ban has a reason of its own, which is set automatically.</summary>
    private static IEnumerable<UserBanReason> Reasons => Enum.GetValues<UserBanReason>()
        .Where(reason => reason is > UserBanReason.UBR_NORMAL and <= UserBanReason.UBR_DISTURB_GAME_ORDER and not UserBanReason.UBR_PERMANENT_BAN);

    /// <summary>
    /// UBR_VIOLATE_POLICY becomes violate_policy, which is the form that the operator types and
    /// reads.
    /// </summary>
    private static string NameOf(UserBanReason reason) => $"{reason}"["UBR_".Length..].ToLowerInvariant();

    /// <summary>
    /// Without a word the reason is a violated policy. The cast to a nullable type matters: without
    /// it, an unknown word would give the enum's default value instead of null. Capitals aren't
    /// accepted, since only the verb of a command is put in lower case.
    /// </summary>
    private static UserBanReason? ReadReason(string? text) =>
        text == null ? UserBanReason.UBR_VIOLATE_POLICY : Reasons.Cast<UserBanReason?>().FirstOrDefault(reason => NameOf(reason!.Value) == text);

    /// <summary>
    /// A count of 0 passes here, because it can mean goods that last for good; FaultOf decides
    /// whether it makes sense for the item.
    /// </summary>
    private static ItemCount? ReadGoods(string item, string amount) =>
        int.TryParse(item, out var id) && int.TryParse(amount, out var count) && count >= 0 ? new ItemCount(id, count) : null;

    // The limits are those of the balance that the item counts for, but the mailbox needs a row of the item itself.
    private static string? FaultOf(ItemCount goods) =>
        (ItemTable.GetTableRow(goods.ItemID) is { } own ? ItemTable.GetTableRow(Inventory.Pooled(own.ID)) : null) switch
    {
        null => $"There is no item {goods.ItemID}.",
        var row when goods.Count == 0 && (!row.IsExpirable() || row.Type1 == (int)EItemType1.kBoost) => $"0 of item {row.ID} is nothing.",
        var row when !row.IsExpirable() && row.MaxCount > 0 && goods.Count > row.MaxCount => $"Nobody can have more than {row.MaxCount} of item {row.ID}.",
        _ => null,
    };

    private static string IssueCoupon(Call call, string code, ItemCount goods)
    {
        // Players can't type spaces around a code.
        code = code.Trim();
        // Measured after trimming, with both ends included: codes of 3 and of 42 characters are
        // accepted.
        if (code.Length is < 3 or > 42)
            return "A code has 3 to 42 characters.";
        // Checked before the code is issued, since an issued code can't be given other goods with
        // this command.
        if (FaultOf(goods) is { } fault)
            return fault;
        return Coupon.TryIssue(call, code, goods) ? $"Every account can redeem {code} once." : $"{code} has been issued before, and stays as it is.";
    }

    /// <summary>Sends a mail. If subject and body are keys of the game's texts, all players read them in their own language.</summary>
    private static string Mail(Call call, string name, string subject, string body, ItemCount[] goods)
    {
        // The word all is reserved, so a player with that nickname can't be written to alone.
        if (name != "all")
            return With(call, name, Send);
        // Computer accounts get no mail, and With keeps them out in the same way when a single
        // name is given.
        var receivers = call.Accounts.Where(account => !account.IsComputer).ToList();
        receivers.ForEach(Send);
        // A player without room still gets the mail. This only counts them for the answer, so that
        // the operator knows who has to make room first.
        var full = receivers.Count(account => !Mailbox.Fits(account.Inventory, goods));
        return $"Sent to {receivers.Count}." + (full > 0 ? $" {full} of them can't open it yet, because they have no room for the present." : "");

        // Shared by both ways of sending. A new letter is built for each account, so no two
        // accounts are handed the same object.
        void Send(Account account) => account.PostMail(MailboxType.MBT_SYSTEM, new() { from_nickname = "SYSTEM", subject = subject, body = body }, goods);
    }

    private static string Reload(Call call)
    {
        // Faults in one table don't hold back the others: those that could be read are in use, and
        // only the faulty ones stay as they were.
        var faults = call.Server.Service<ServedTables>().Reload();
        var names = string.Join(", ", call.Server.Service<ServedTables>().Reloadable);
        return faults.Count == 0 ? $"The tables of the shops were read anew: {names}.\nAll other tables need a restart."
            : $"These have mistakes, and stay as they were:\n{string.Join('\n', faults)}\nThe other tables of the shops were read anew.";
    }

    private static string SetContent(Switches switches, string name, bool isOpen)
    {
        // The operator types shop for MC_SHOP, in any case. The prefix also keeps out plain
        // numbers, which TryParse would otherwise accept as values of the enum.
        if (!Enum.TryParse<MaintenanceContent>($"MC_{name}", ignoreCase: true, out var content))
            return $"Contents: {Names(Enum.GetValues<MaintenanceContent>())}";
        // Closing something twice or opening what is open changes nothing. The result is dropped,
        // because the answer lists all that is closed now.
        _ = isOpen ? switches.ClosedContents.Remove(content) : switches.ClosedContents.Add(content);
        return switches.ClosedContents.Count == 0 ? "Everything is open." : $"Closed: {Names(switches.ClosedContents)}";

        // Cuts off the three characters of "MC_", so the names in the answer can be typed as they
        // are.
        static string Names(IEnumerable<MaintenanceContent> contents) => string.Join(", ", contents.Select(one => $"{one}"[3..].ToLowerInvariant()));
    }

    /// <summary>
    /// Wraps an action that has no answer of its own, so that the search for the player exists only
    /// once, in the overload below.
    /// </summary>
    private static string With(Call call, string nickname, Action<Account> action) => With(call, nickname, account =>
    {
        action(account);
        return "Done.";
    });

    /// <summary>
    /// The action runs only for an account that was found and belongs to a person. A neighbour's
    /// name gets the same answer as an unknown one, so these commands can't kick or delete
    /// neighbours.
    /// </summary>
    private static string With(Call call, string nickname, Func<Account, string> action) =>
        call.FindByNickname(nickname) is { IsComputer: false } account ? action(account) : $"No player is called {nickname}.";

    /// <summary>
    /// A quoted word is returned without its quotes. The group also succeeds when it is empty, so
    /// "" gives an empty text and not two quote characters; a word without quotes is taken whole.
    /// </summary>
    private static string TextOf(Match word) => word.Groups["text"] is { Success: true } text ? text.Value : word.Value;

    // Text editors and phones write curly quotes.
    [GeneratedRegex("""
        "(?<text>[^"]*)"|[“”„](?<text>[^“”„]*)[“”„]|\S+
        """)]
    private static partial Regex Word();

    /// <summary>
    /// Matches control characters, such as escape and tab, and the marks that change the direction
    /// of text. The subtraction at the end spares the line feed, which answers of several lines
    /// need.
    /// </summary>
    [GeneratedRegex(@"[\p{Cc}\u202A-\u202E\u2066-\u2069-[\n]]")]
    private static partial Regex Unprintable();
}

/*
 * Carries out the operator's commands on the running server and answers each with a text to show.
 * Run splits a line into words and picks the case by their number, their content and whether the
 * numbers in them parse. Simple switches are set on the spot, while coupons, contents and actions
 * on one account go through the helpers below. A line that fits no case, or has a value out of
 * range, changes nothing and gets the help text.
 */
using System.Net;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Items;

namespace Kiv.Serve;

/// <summary>What the operator types while the server runs.</summary>
internal static class Commands
{
    public const string Help =
        "Commands: players, maintenance on|off, close CONTENT, open CONTENT, capacity N|none, kick NAME, restrict NAME DAYS (0 lifts it), " +
        "ban ADDRESS, unban ADDRESS, " +
        "coupon CODE ITEM COUNT, usage, quit";

    /// <summary>Returns the answer.</summary>
    public static string Run(Call call, string line)
    {
        var switches = call.Server.Switches;
        switch (line.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            case ["players"]:
                // The name stays blank if no account is found for the open id.
                var names = call.Server.Online.Select(client => $"{call.Find(client.OpenId)?.Profile.Nickname} ({client.Session.Origin.Address})");
                return $"{call.Server.Online.Count} online: {string.Join(", ", names)}";
            case ["maintenance", "on"]:
                Switches.BeginMaintenance(call);
                return "Everybody was sent away, and nobody can log in.";
            case ["maintenance", "off"]:
                // Ending maintenance only needs the flag, whereas beginning it also sends the
                // players away.
                switches.IsUnderMaintenance = false;
                return "Players can log in.";
            case [var verb and ("close" or "open"), var name]:
                return SetContent(switches, name, verb == "open");
            // The guard limits the number to 0 to 65535, so the int.Parse below can't fail.
            case ["capacity", var text] when text == "none" || ushort.TryParse(text, out _):
                switches.Capacity = text == "none" ? null : int.Parse(text);
                return $"Capacity: {text}.";
            case ["kick", var name]:
                return With(call, name, Switches.Kick);
            // "restrict NAME 7" gives a span of seven days and 0 an empty one. A negative number
            // doesn't parse as ushort and leads to the help text.
            case ["restrict", var name, var text] when ushort.TryParse(text, out var days):
                return With(call, name, account => Switches.Restrict(account, TimeSpan.FromDays(days)));
            case [var verb and ("ban" or "unban"), var text] when IPAddress.TryParse(text, out var address):
                Switches.Ban(call, address, verb == "ban");
                return verb == "ban" ? "Nobody can connect from there." : "Players can connect from there.";
            case ["coupon", var code, var item, var amount] when int.TryParse(item, out var id) && int.TryParse(amount, out var count) && count >= 0:
                return IssueCoupon(call, code, new ItemCount(id, count));
            case ["usage"]:
                return Usage.Describe(call);
            default:
                return Help;
        }
    }

    /// <summary>
    /// The checks run before TryIssue, so a bad length or an unknown item doesn't use up the code.
    /// A code that was issued before keeps its first goods.
    /// </summary>
    private static string IssueCoupon(Call call, string code, ItemCount goods)
    {
        if (code.Length is < 3 or > 42)
            return "A code has 3 to 42 characters.";
        if (ItemTable.GetTableRow(goods.ItemID) == null)
            return $"There is no item {goods.ItemID}.";
        return Coupon.TryIssue(call, code, goods) ? $"Every account can redeem {code} once." : $"{code} has been issued before, and stays as it is.";
    }

    private static string SetContent(Switches switches, string name, bool isOpen)
    {
        // The prefix lets the operator leave out MC_, and it also keeps a bare number from being
        // parsed as an enum value: "5" becomes "MC_5".
        if (!Enum.TryParse<MaintenanceContent>($"MC_{name}", ignoreCase: true, out var content))
            return $"Contents: {Names(Enum.GetValues<MaintenanceContent>())}";
        // The result, whether the set changed, is dropped because the answer lists everything
        // closed in either case.
        _ = isOpen ? switches.ClosedContents.Remove(content) : switches.ClosedContents.Add(content);
        return $"Closed: {Names(switches.ClosedContents)}";

        // Cuts off the three characters of "MC_", so that the names shown can be typed back as
        // they are.
        static string Names(IEnumerable<MaintenanceContent> contents) => string.Join(", ", contents.Select(one => $"{one}"[3..].ToLowerInvariant()));
    }

    /// <summary>
    /// Looks up the account for commands that name a player, and runs the action only if there is
    /// one. The action returns nothing, so "Done." means just that it ran without an exception.
    /// </summary>
    private static string With(Call call, string nickname, Action<Account> action)
    {
        if (call.FindByNickname(nickname) is not { } account)
            return $"Nobody is called {nickname}.";
        action(account);
        return "Done.";
    }
}

/*
 * Turns a chat command into a change to the sender's inventory, level or current match, and
 * answers with a text. Run checks that the server accepts such commands, splits the request into
 * words and picks a method by their pattern. A null from that method means unusable arguments and
 * becomes the help text, while a refusal from InMatch carries its own message.
 */
using System.Net;
using Kiv.Tables.Economy.Growth;

namespace Kiv.Server;

/// <summary>
/// Commands that developers type into the chat of the game. Every player could send them, so the server
/// runs them only if no other computer can reach it.
/// </summary>
internal static class DeveloperCommands
{
    private const string Help = "give ITEM [COUNT], level N, end, monster, predict";

    [Handler]
    private static SCCheatMessage Run(Call call, CSCheatMessage request)
    {
        if (!call.Server.Options.TakesDeveloperCommands || !IPAddress.IsLoopback(call.Server.Options.Address.Address))
            return new() { result = false, msg = "This server takes no developer commands." };
        string[] words = [request.cheat_cmd, .. request.cheat_params];
        // The patterns fix the number of words, so "end now" matches none and gets the help text.
        var answer = words switch
        {
            ["give", var item] => Give(call.Me, item, "1"),
            ["give", var item, var count] => Give(call.Me, item, count),
            ["level", var level] => SetLevel(call.Me, level),
            ["end"] => InMatch(call, static viewer => viewer.Match.Judged.End()),
            ["monster"] => InMatch(call, static viewer => viewer.Match.Judged.TrySpawnMonster()),
            ["predict"] => InMatch(call, static viewer =>
            {
                viewer.SeesPredictions = !viewer.SeesPredictions;
                return true;
            }),
            _ => (SCCheatMessage?)null,
        };
        return answer ?? new() { result = false, msg = Help };
    }

    private static SCCheatMessage? Give(Account me, string item, string amount)
    {
        // Text that is no number or overflows an int fails here too. A count of 0 passes.
        if (!int.TryParse(item, out var id) || !int.TryParse(amount, out var count) || count < 0 || ItemTable.GetTableRow(id) == null)
            return null;
        var added = me.Inventory.Grant(id, count);
        Tell(me, added);
        return Done($"You have {added.item.item_count} of item {added.item.item_id}.");
    }

    /// <summary>Grants the missing experience, so that the new level also brings its usual rewards.</summary>
    private static SCCheatMessage? SetLevel(Account me, string text)
    {
        if (!int.TryParse(text, out var level) || UserExpTable.GetTableRow(level) is not { } row)
            return null;
        var experience = EMoneyType.kExp.ToItemID();
        // Going down starts over from level 1 with no experience, so the grant below then covers
        // the target row's whole AccrueExp. Going up grants only the difference, and Math.Max
        // keeps it from turning negative.
        if (level < me.Profile.Level)
            (me.Inventory.Edit(experience).Count, me.Profile.Level) = (0, 1);
        Tell(me, me.Inventory.Grant(experience, Math.Max(0, row.AccrueExp - me.Inventory.Count(experience))));
        return Done($"You have level {me.Profile.Level}.");
    }

    private static SCCheatMessage Done(string text) => new() { result = true, msg = text };

    private static void Tell(Account me, PbAddedItem added) => me.Push(new SCInventoryUpdate { update_count = 1, updates = { added } });

    private static SCCheatMessage InMatch(Call call, Func<Viewer, bool> deed)
    {
        if (Matches.Find(call.Server, call.Client.OpenId) is not { } viewer)
            return new() { result = false, msg = "You are in no match." };
        // Stays false unless the deed has run and returned true by the time Guard returns.
        var isDone = false;
        viewer.Match.Guard(() => isDone = deed(viewer));
        return isDone ? Done("Done.") : new() { result = false, msg = "This match can't do that now." };
    }
}

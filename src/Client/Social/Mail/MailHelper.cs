/*
 * Turns a mail's type and its list of string arguments into a localized title and body. The type's
 * name forms the text key, and the arguments fill the text's placeholders. Lookups go through At,
 * so a short list gives empty words instead of an exception.
 */
using Kiv.Client.Rankings;
using Kiv.Tables.Items;
using static Kiv.Protocol.RegularMailing;
using static Kiv.Protocol.RegularMailingIndex;

namespace Kiv.Client.Social;

/// <summary>Builds the text of mails that arrive as a type and a few arguments.</summary>
public static class MailHelper
{
    /// <summary>
    /// Compares enum values, so it relies on the partner types being declared next to each other. A
    /// type inserted between the two bounds counts as a partner message.
    /// </summary>
    public static bool IsPartnerRegularMessage(RegularMailing type) => type is >= REQUEST_PROPOSE and <= UPGRADE_PARTNER;

    /// <summary>The text of an argument. For a ring, its name. Empty if the argument is missing.</summary>
    public static string GetArgument(RegularMailingIndex index, List<string> arguments) => index != RING_ID_INDEX ? At(arguments, (int)index)
        : int.TryParse(At(arguments, (int)index), out var id) && ItemTable.GetTableRow(id) is { } ring ? I18N.Get(ring.Name) : "";

    public static string GetRegularTitle(RegularMailing type, List<string> arguments) =>
        I18N.Format($"TITLE_{type}", At(arguments, 0), type == RANKING_SEASON_REWARDS ? RankingName(arguments) : "");

    public static string GetRegularBody(RegularMailing type, List<string> arguments)
    {
        var (first, message) = (At(arguments, 0), GetArgument(PARTNER_MESSAGE_INDEX, arguments));
        // The order of the words must match the placeholders of the type's BODY_ text.
        object[] words = type switch
        {
            REQUEST_PROPOSE => [first, message],
            CHANGE_PARTNER_RING => [first, GetArgument(RING_ID_INDEX, arguments), message],
            UPGRADE_PARTNER => [GetArgument(PARTNER_GRADE_INDEX, arguments)],
            RANKING_SEASON_REWARDS => [first, RankingName(arguments), At(arguments, 2)],
            _ => [first],
        };
        return I18N.Format($"BODY_{type}", words);
    }

    private static string At(List<string> arguments, int index) => arguments.ElementAtOrDefault(index) ?? "";

    /// <summary>
    /// Argument 1 holds the mode as a number. If it is missing or unreadable, mode 0 is used.
    /// </summary>
    private static string RankingName(List<string> arguments) => ((RankingMode)(int.TryParse(At(arguments, 1), out var mode) ? mode : 0)).Name();
}

using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using Kiv.Tables.Texts;

namespace Kiv.Server;

/// <summary>
/// Accounts that the computer runs, so that a player who is alone still finds rankings, friends
/// and clubs. They only react to what players do.
/// </summary>
public static class Neighbours
{
    public const int Count = 24;

    internal static readonly TimeSpan AnswerDelay = TimeSpan.FromSeconds(2);

    public static IEnumerable<Account> All(Call call) => Enumerable.Range(1, Count).Select(number => call.Find(IdOf(number))).OfType<Account>();

    /// <summary>A few neighbours are always offline, as some people would be.</summary>
    internal static bool IsAwake(Account neighbour) => NumberOf(neighbour) % 6 != 0;

    /// <summary>The key of the name that computer players have in rooms.</summary>
    internal static string NameKeyOf(Account neighbour) => AIFakeUserAsiaTable.Get()!.Rows[NumberOf(neighbour) - 1].Nickname;

    internal static Account? Named(Call call, string? name) =>
        All(call).FirstOrDefault(neighbour => NameKeyOf(neighbour) == name || neighbour.Profile.Nickname == name);

    /// <summary>
    /// Translates a neighbour's text into the reader's language. Such texts are stored in English. People's texts stay as they are.
    /// </summary>
    internal static string Translate(string writerId, string text, Account reader)
    {
        if (!ComputerAccount.Is(writerId))
            return text;
        var known = I18NAllTable.Get()!.Rows.FirstOrDefault(row => row.English == text && row.Key.StartsWith("NEIGHBOUR:", StringComparison.Ordinal));
        return known == null ? text : I18N.Get(known.Key, I18N.ToClientType(reader.Profile.Language));
    }

    /// <summary>
    /// On the game's own server neighbours are called in lists what the player's language calls them in matches, and their clubs have names in
    /// that language, too. A name that is taken stays with its owner.
    /// </summary>
    internal static void FollowLanguage(Call call, Account player)
    {
        if (!call.Server.Options.ServesOnePlayer)
            return;
        var language = I18N.ToClientType(player.Profile.Language);
        foreach (var neighbour in All(call))
        {
            var name = I18N.Get(NameKeyOf(neighbour), language);
            if (Nicknames.OwnerOf(call, name) == null)
                neighbour.Rename(name);
        }
        NeighbourClubs.Rename(call, language);
    }

    [Listener]
    private static void Greet(Call call, LoggedIn login) => FollowLanguage(call, login.Account);

    private static int NumberOf(Account neighbour) => int.Parse(neighbour.OpenId.AsSpan(ComputerAccount.Prefix.Length));

    private static string IdOf(int number) => $"{ComputerAccount.Prefix}{number:00}";

    // Runs before the features that give the neighbours clubs and records.
    [Listener(Order = -100)]
    private static void MoveIn(Call call, WorldCreated created)
    {
        var (supers, basics) = (Bots.Skills(ESkillClassType.kSuperSkill), Bots.Skills(ESkillClassType.kNormalSkill));
        foreach (var (index, row) in AIFakeUserAsiaTable.Get()!.Rows.Take(Count).Index())
        {
            var account = NewAccount.Create(call, IdOf(index + 1), I18N.Get(row.Nickname, I18N.Localization.kEnglish), (Gender)(index % 3));
            var (level, loadout) = (UserExpTable.GetTableRow(row.PlayerLevel)!, account.Get<Loadout>());
            (loadout.Character, loadout.SuperSkill) = (row.CharacterId, supers[index % supers.Count]);
            (account.Profile.Level, account.Profile.Image) = (level.Level, Profile.PictureOf(loadout.Character));
            account.Inventory.Edit(EMoneyType.kExp.ToItemID()).Count = level.AccrueExp;
            account.Inventory.Edit(CharacterTable.GetTableRow(loadout.Character)!.CharacterPieceId).Grade = 1;
            loadout.Skills = [basics[index % basics.Count], basics[(index + 1) % basics.Count]];
        }
    }
}

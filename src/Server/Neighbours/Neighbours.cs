using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Match;
using Kiv.Tables.Texts;

namespace Kiv.Server;

/// <summary>The accounts that the computer plays, so that a player alone finds rankings, friends and clubs. They only ever answer.</summary>
public static class Neighbours
{
    public const int Count = 24;

    public static IEnumerable<Account> All(Call call) => Enumerable.Range(1, Count).Select(number => call.Find(IdOf(number))).OfType<Account>();

    private static string IdOf(int number) => $"{ComputerAccount.Prefix}{number:00}";

    // Before the features that give them clubs and records.
    [Listener(Order = -100)]
    private static void MoveIn(Call call, WorldCreated created)
    {
        foreach (var (index, row) in AIFakeUserAsiaTable.Get()!.Rows.Take(Count).Index())
        {
            var account = NewAccount.Create(call, IdOf(index + 1), I18N.Get(row.Nickname, I18N.Localization.kEnglish), (Gender)(index % 3));
            var level = UserExpTable.GetTableRow(row.PlayerLevel)!;
            account.Profile.Level = level.Level;
            account.Inventory.Edit(EMoneyType.kExp.ToItemID()).Count = level.AccrueExp;
            account.Inventory.Edit(CharacterTable.GetTableRow(row.CharacterId)!.CharacterPieceId).Grade = 1;
            account.Get<Loadout>().Character = row.CharacterId;
        }
    }
}

using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Growth;

namespace Kiv.Server;

/// <summary>
/// Gives test accounts more than a beginner has: <c>account.AtLevel(10).With(1009, 500).Rich()</c>. A
/// client sees the changes after its next login.
/// </summary>
public static class AccountBuilder
{
    public static Account AtLevel(this Account account, int level) =>
        account.With(EMoneyType.kExp.ToItemID(), Math.Max(0, UserExpTable.GetTableRow(level)!.AccrueExp - account.Inventory.Count(EMoneyType.kExp)));

    /// <summary>Grants the item. The count means the same as in <see cref="Inventory.Grant(int, long)"/>.</summary>
    public static Account With(this Account account, int itemId, int count = 0)
    {
        account.Inventory.Grant(itemId, count);
        return account;
    }

    /// <summary>Fills up every kind of money that can buy something.</summary>
    public static Account Rich(this Account account)
    {
        foreach (var price in Enum.GetValues<ShopPriceType>().Select(type => ((EMoneyType)type).ToItemID()).Where(id => ItemTable.GetTableRow(id) != null))
            account.Inventory.Grant(price, Math.Max(0, 100_000 - account.Inventory.Count(price)));
        return account;
    }

    public static Account WithCharacter(this Account account, int characterId, int grade = 1)
    {
        account.Inventory.Edit(CharacterTable.GetTableRow(characterId)!.CharacterPieceId).Grade = grade;
        return account;
    }

    /// <summary>Adds the account to this club. The first account founds it, as a club that everybody may join.</summary>
    public static Account InClub(this Account account, string name = "Testers")
    {
        if (Club.Find(account.Call, name) is { } club)
            club.Admit(account);
        else
            Club.Found(account, name, "", ClubOpenType.COT_FREE);
        return account;
    }

    public static Account WithTutorialsDone(this Account account)
    {
        account.Profile.TutorialFlags = [-1, -1];
        return account;
    }
}

using Kiv.Tables.Economy.Rewards;

namespace Kiv.Server;

public static class NewAccount
{
    /// <summary>
    /// Creates an account with the items that every beginner gets. Refuses a name that is taken. The caller makes all other checks.
    /// </summary>
    public static Account Create(Call call, string openId, string nickname, Gender gender)
    {
        call.Data.Put(openId, new Profile
        {
            Gender = gender,
            HasNewLevels = true,
            HasEarlyGifts = true,
            RegisteredAt = call.Now,
            LastSeenAt = call.Now,
            CreditPoint = ConfigGlobalTable.GetInt("CreditPoint:MaxCreditPoint"),
        });
        var account = new Account(call, openId);
        account.Rename(nickname);
        foreach (var row in RewardNewAccountTable.Get()!.Rows)
            Equip(account, ItemTable.GetTableRow(row.ItemID)!, row.Count);
        call.Raise(new AccountCreated(account));
        return account;
    }

    // Adds the item without a grant, so that no quest counts it.
    private static void Equip(Account account, ItemTable.ItemData item, int count)
    {
        var holding = account.Inventory.Edit(item.ID);
        var loadout = account.Get<Loadout>();
        holding.Count = count;
        switch ((EItemType1)item.Type1)
        {
            case EItemType1.kCharacterPiece:
                holding.Grade = 1;
                loadout.Character = loadout.Character == 0 ? item.Type2 : loadout.Character;
                break;
            case EItemType1.kSkillPiece:
                holding.Grade = 1;
                loadout.SuperSkill = loadout.SuperSkill == 0 ? item.Type2 : loadout.SuperSkill;
                break;
            case EItemType1.kSkillTicket when loadout.Skills.Count < 2:
                loadout.Skills.Add(item.ID);
                break;
        }
    }
}

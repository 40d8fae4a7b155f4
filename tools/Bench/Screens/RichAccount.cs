/*
 * Listens for new accounts and fills the one with the driver's nickname: level, items, gear,
 * letters and friends. Accounts with another nickname are left as they are.
 */
using Kiv.Client.Lobby;
using Kiv.Journeys.Driving;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Items;
using Kiv.Tables.Monster;

namespace Kiv.Bench.Screens;

/// <summary>
/// Gives the player everything that makes lists long. This happens at the sign-up, so that the first lobby shows as much as all later ones.
/// </summary>
internal static class RichAccount
{
    private const int People = 25, Letters = 40, Gear = 100;

    /// <summary>
    /// Has the id and nickname of the first friend that Enrich creates, so the two must change
    /// together.
    /// </summary>
    public static PlayerCommandArgs Friend { get; } = new("friend-0", "Friend0");

    [Listener]
    private static void Enrich(Call call, AccountCreated created)
    {
        var account = created.Account;
        if (account.Profile.Nickname != Driver.Nickname)
            return;
        account.AtLevel(UserExpTable.Get()!.Rows.Count - 1).Rich().WithTutorialsDone().InClub();
        foreach (var item in ItemTable.Get()!.Rows)
            Give(account, item);
        // Takes rows 0, 3, 6 and so on up to 297, if the table is that long.
        foreach (var gear in MMPartsTable.Get()!.Rows.Where(static (_, index) => index % 3 == 0).Take(Gear))
            account.With(gear.ID, 1);
        // The amounts run from 1 to 40, so no two letters carry the same one.
        for (var i = 0; i < Letters; i++)
            account.PostMail(RegularMailing.MAINTENANCE, MailContentType.MCT_NONE, [new((int)EMoneyItemIds.kItem_Virir, 1 + i)]);
        for (var i = 0; i < People; i++)
        {
            var friend = NewAccount.Create(call, $"friend-{i}", $"Friend{i}", Gender.GENDER_NONE).AtLevel(9).InClub();
            friend.Follow(account);
            account.Follow(friend);
        }
    }

    private static void Give(Account account, ItemTable.ItemData item)
    {
        // The first matching case decides. An expirable boost fails this one and matches none of
        // the others, so it isn't given, like any item of a type not named here.
        if (item.IsExpirable() && item.Type1 != (int)EItemType1.kBoost)
            account.With(item.ID);
        else if ((EItemType1)item.Type1 is EItemType1.kCharacterPiece or EItemType1.kSkillPiece or EItemType1.kPetPiece or EItemType1.kCore)
            account.With(item.ID, 20).Inventory.Edit(item.ID).Grade = 1;
        else if ((EItemType1)item.Type1 is EItemType1.kSkillTicket or EItemType1.kPetFood)
            account.With(item.ID, 100);
    }
}

/*
 * Gives price checks one view of a player's balances, read by the kind of money that a table row
 * names.
 */
namespace Kiv.Tables.Economy;

/// <summary>The money of a player.</summary>
public interface IWallet
{
    long Virir { get; }
    long Cash { get; }
    long SkillPowder { get; }
    long CharacterPowder { get; }
    long CorePowder { get; }
    long Diamond { get; }
    long PetPowder { get; }
}

/// <summary>
/// A new kind of money needs both a property in IWallet and a case here. Without the case its
/// balance reads as 0, and checks such as CanLevelUp refuse each price above 0.
/// </summary>
public static class WalletExtension
{
    /// <summary>Returns 0 for a kind of money that players can't have.</summary>
    public static long GetMoneyQuantity(this IWallet wallet, EMoneyType money) => money switch
    {
        EMoneyType.kVirir => wallet.Virir,
        EMoneyType.kCash => wallet.Cash,
        EMoneyType.kSuperSkillPowder => wallet.SkillPowder,
        EMoneyType.kCharacterPowder => wallet.CharacterPowder,
        EMoneyType.kCorePowder => wallet.CorePowder,
        EMoneyType.kDiamond => wallet.Diamond,
        EMoneyType.kPetPowder => wallet.PetPowder,
        _ => 0,
    };
}

using Kiv.Tables.Config;

namespace Kiv.Tables.Economy.Rewards;

/// <summary>The rewards for levels that a player has gained in a match or a lesson.</summary>
public static class LevelRewards
{
    public static List<ItemCount> Between(int oldLevel, int newLevel) => newLevel <= oldLevel ? [] :
    [
        new(EMoneyType.kVirir.ToItemID(), (newLevel - oldLevel) * ConfigGlobalTable.GetInt("MatchReward:LevelVirir")),
        new(EMoneyType.kDiamond.ToItemID(), (newLevel - oldLevel) * ConfigGlobalTable.GetInt("MatchReward:LevelDiamond")),
    ];
}

/*
 * Holds the ranking season's values from the server as plain fields without callbacks, so setting
 * one rebuilds nothing here; the custom data and the manager add no members, and readers go
 * straight to ServerData.
 */
namespace Kiv.Client.Models;

/// <summary>The ranking season, and the season's event.</summary>
public static class SeasonData
{
    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<SCCheckRankingSeason> LastCheckRankingSeason = new();
        public readonly DataField<int> CurrentSeason = new();
        public readonly DataField<long> SeasonStardTs = new();
        public readonly DataField<long> SeasonEndTs = new();
        public readonly DataField<SCSeasonEventInfo> SeasonEventInfo = new();
    }

    public sealed class CustomDataDef : CustomDataBase;

    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>;
}

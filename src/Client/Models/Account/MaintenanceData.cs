namespace Kiv.Client.Models;

/// <summary>The parts of the lobby that the server has switched off.</summary>
public static class MaintenanceData
{
    public sealed class ServerDataDef : ServerDataBase;

    public sealed class CustomDataDef : CustomDataBase
    {
        public readonly DataField<Dictionary<MaintenanceContent, bool>> ContentsAvailabilities = new();
    }

    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>
    {
        public bool IsAvailableContent(MaintenanceContent contentType) => CustomData.ContentsAvailabilities.Value.GetValueOrDefault(contentType, true);

        /// <summary>Replaces the list: contents that it doesn't name become available again.</summary>
        public void SetUnavailableContents(IReadOnlyCollection<int> contents)
        {
            foreach (var content in EnumUtility.GetEnumEntries<MaintenanceContent>())
                CustomData.ContentsAvailabilities.Value[content] = !contents.Contains((int)content);
            CustomData.ContentsAvailabilities.Announce();
        }
    }
}

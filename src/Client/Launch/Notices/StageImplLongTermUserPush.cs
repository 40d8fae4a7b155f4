using Kiv.Client.Lobby;
using Kiv.Client.Platform;
using Kiv.Tables.Config;

namespace Kiv.Client.Launch;

/// <summary>Reminders for a player who stays away. Each visit to the lobby puts them off again.</summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplLongTermUserPush : StageImpl, ILocalPush
{
    public override void EnterStage() => PlatformManager.Instance.RegisterLocalPush(GetLocalPushList());

    public IEnumerable<int> LocalPushIds => LocalPushTable.Get()!.Rows.Select(static row => row.ID);

    // They don't matter any more once the player is back.
    public IEnumerable<PlatformManager.LocalPushData> GetLocalPushList() =>
        from row in LocalPushTable.Get()?.Rows ?? []
        where DevicePreferences.Instance.EnableLongTermLoginPush
        select new PlatformManager.LocalPushData(row.ID, ServerTime.UtcNow.AddSeconds(row.Delay), I18N.Get(row.Title), I18N.Get(row.Message),
            MattersFor: TimeSpan.FromMinutes(1));
}

using Kiv.Client.Lobby;
using Kiv.Client.Platform;
using Kiv.Tables.Config;

namespace Kiv.Client.Launch;

/// <summary>Reminders for players who haven't played for a long time. Each visit to the lobby postpones them.</summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplLongTermUserPush : StageImpl, ILocalPush
{
    public override void EnterStage() => PlatformManager.Instance.RegisterLocalPush(GetLocalPushList());

    public IEnumerable<int> LocalPushIds => LocalPushTable.Get()!.Rows.Select(static row => row.ID);

    // A reminder matters only for a minute after its time, because it makes no sense when the player is back.
    public IEnumerable<PlatformManager.LocalPushData> GetLocalPushList() =>
        from row in LocalPushTable.Get()?.Rows ?? []
        where DevicePreferences.Instance.EnableLongTermLoginPush
        select new PlatformManager.LocalPushData(row.ID, ServerTime.UtcNow.AddSeconds(row.Delay), I18N.Get(row.Title), I18N.Get(row.Message),
            MattersFor: TimeSpan.FromMinutes(1));
}

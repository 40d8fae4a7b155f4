using Kiv.Client.Platform;

namespace Kiv.Client.Social;

/// <summary>Hands the server an invitation that came through the platform's messenger, as soon as the player is in the lobby.</summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplOfflineInvitation : StageImpl
{
    /// <summary>The server then delivers it like any other.</summary>
    public override void UpdateImpl()
    {
        if (PlatformManager.Instance.TakeInvitation() is { } invitation && !DataManager.User.IsMe(invitation.inviter_id))
            KivGameServerManager.Instance.SendCSSCOfflineInvitation(invitation);
    }
}

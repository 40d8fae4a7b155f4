using Kiv.Client.Platform;

namespace Kiv.Client.Social;

/// <summary>Sends an invitation from the platform's messenger to the server as soon as the player is in the lobby.</summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplOfflineInvitation : StageImpl
{
    /// <summary>Sends the invitation. The server then treats it like any other.</summary>
    public override void UpdateImpl()
    {
        if (PlatformManager.Instance.TakeInvitation() is { } invitation && !DataManager.User.IsMe(invitation.inviter_id))
            KivGameServerManager.Instance.SendCSSCOfflineInvitation(invitation);
    }
}

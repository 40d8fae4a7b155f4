namespace Kiv.Client.Platform;

/// <summary>Logs the player in as a guest, without a platform.</summary>
public sealed class BasicPlatformManager : PlatformManager
{
    public override PlatformType PlatformType => PlatformType.kIndependent;
    public override bool IsGuestLoginIn => true;

    public void SetLoginId(string loginId) => LoginID = loginId;

    public override void Login(Action<LoginToken> callback)
    {
        var token = new LoginToken { LoginID = LoginID ?? "", AuthTokens = AuthTokenFactory.CreateTokenArray(UserCustomLoginId.Secret) };
        InvokeLogin(token);
        callback.SafeInvoke(token);
    }

    public override void Logout(Action? callback = null)
    {
        InvokeLogout();
        callback.SafeInvoke();
    }
}

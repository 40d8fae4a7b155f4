/*
 * Logs a guest in with the id and secret that UserCustomLoginId keeps; the secret travels as the
 * login's authentication token.
 */
namespace Kiv.Client.Platform;

/// <summary>Logs the player in as a guest, without a platform.</summary>
public sealed class BasicPlatformManager : PlatformManager
{
    public override PlatformType PlatformType => PlatformType.kIndependent;
    public override bool IsGuestLoginIn => true;

    public override void Login(Action<LoginToken> callback) => TokenLogin(
        new LoginToken { LoginID = UserCustomLoginId.Value, AuthTokens = AuthTokenFactory.CreateTokenArray(UserCustomLoginId.Secret) }, callback);

    public override void Logout(Action? callback = null)
    {
        // Runs before the callback, so the logout is already announced when the caller goes on.
        InvokeLogout();
        callback.SafeInvoke();
    }
}

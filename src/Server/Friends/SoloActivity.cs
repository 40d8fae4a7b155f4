namespace Kiv.Server;

/// <summary>What a player does alone, as their client reports it. Other players see it as the player's status.</summary>
[Stored("pastime", IsTransient = true)]
internal sealed class SoloActivity
{
    /// <summary>After this time the activity counts as ended, since clients don't report a guide that was broken off.</summary>
    private const int LongestInSeconds = 15 * 60;

    public PlayerStatus Status { get; set; }

    public long Expiry { get; set; }

    /// <summary>Null unless the player is doing something alone.</summary>
    public static PlayerStatus? Of(Account account) => account.Get<SoloActivity>() is var own && own.Expiry > account.Call.Now ? own.Status : null;

    public static void Begin(Account account, PlayerStatus status)
    {
        account.Get<SoloActivity>().Status = status;
        account.Get<SoloActivity>().Expiry = account.Call.Now + LongestInSeconds;
    }

    public static void End(Account account) => account.Get<SoloActivity>().Expiry = 0;

    [Listener]
    private static void OnLogin(Call call, LoggedIn login) => End(login.Account);
}

using System.Security.Cryptography;

namespace Kiv.Server;

/// <summary>The second password, which protects gifts. Five wrong tries in a row lock it for three days.</summary>
[Stored("giftpassword")]
public sealed class GiftPassword
{
    private const int Shortest = 6, Longest = 12, MostTries = 5, Rounds = 10_000;
    private const long LockSeconds = 72 * 3600;

    public byte[] Salt { get; set; } = [];

    /// <summary>Empty until the player has chosen a password.</summary>
    public byte[] Hash { get; set; } = [];

    public int WrongTries { get; set; }
    public long LockedUntil { get; set; }

    /// <summary>
    /// Checks the password and counts a wrong try. Return the error code in a reply: a <see cref="Refusal"/> would undo the count.
    /// </summary>
    public ErrorCode Try(Call call, string? password)
    {
        if (call.Now < EndOfLock(call))
            return EC_SECONDARY_PASS_LOCK;
        if (Hash.Length > 0 && CryptographicOperations.FixedTimeEquals(Hash, HashOf(password ?? "")))
        {
            WrongTries = 0;
            return EC_OK;
        }
        if (++WrongTries < MostTries)
            return EC_SECONDARY_PASS_WRONG;
        (WrongTries, LockedUntil) = (0, call.Now + LockSeconds);
        return EC_SECONDARY_PASS_LOCK;
    }

    public long EndOfLock(Call call) => LockedUntil = call.EndOf(LockedUntil, LockSeconds);

    [Handler]
    private static SCCheckSecondaryPass Check(Call call, CSCheckSecondaryPass request) =>
        new() { result = call.Me.Get<GiftPassword>().Try(call, request.current_pass) };

    [Handler]
    private static SCChangeSecondaryPass Change(Call call, CSChangeSecondaryPass request)
    {
        var (kept, wanted) = (call.Me.Get<GiftPassword>(), request.change_pass ?? "");
        Refusal.Unless(wanted.Length is >= Shortest and <= Longest && wanted.All(char.IsAsciiLetterOrDigit), EC_SECONDARY_PASS_INVALID);
        if (kept.Hash.Length > 0 && kept.Try(call, request.current_pass) is not EC_OK and var refused)
            return new() { result = refused };
        kept.Salt = RandomNumberGenerator.GetBytes(16);
        kept.Hash = kept.HashOf(wanted);
        // The client only checks whether this text is empty.
        return new() { changed_pass = "*" };
    }

    private byte[] HashOf(string password) => Rfc2898DeriveBytes.Pbkdf2(password, Salt, Rounds, HashAlgorithmName.SHA256, 32);
}

using Kiv.Tables.Economy.Quests;

namespace Kiv.Server;

/// <summary>
/// The account of a player or neighbour, to be used during one call. Each feature keeps a document of its own in it: <see cref="Get{T}"/>.
/// </summary>
public sealed record Account(Call Call, string OpenId)
{
    public Profile Profile => Get<Profile>();

    public Inventory Inventory => new(this);

    public bool IsComputer => ComputerAccount.Is(OpenId);

    /// <summary>Whether the player can't write to others for a while.</summary>
    public bool IsMuted => Profile.ChatBannedUntil > Call.Now;

    /// <summary>Null unless the player is logged in.</summary>
    public Client? Client => Call.Server.FindClient(OpenId);

    /// <summary>Returns the account's document of this class, or a new one if there is none.</summary>
    public T Get<T>() where T : class, new() => Call.Data.GetOwn<T>(OpenId);

    /// <summary>
    /// Sends the message after the commit if the player is logged in then. A lost connection delays it, but doesn't lose it. Refuses a request
    /// that sends messages to another player if too many have come from the same address.
    /// </summary>
    public void Push(object message)
    {
        Call.CountMessageTo(OpenId);
        var envelope = SessionEnvelope.Of(message);
        Call.AfterCommit(() => Client?.Session.Send(envelope));
    }

    /// <summary>Reports a <see cref="Deed"/> to quests, achievements and the pass.</summary>
    public void Report(EQuestType type, long amount = 1, int subject = 0) => Call.Raise(new Deed(this, type, amount, subject));
}

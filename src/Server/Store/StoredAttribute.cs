namespace Kiv.Server;

/// <summary>
/// A class whose objects are kept in the database, each under a key, as the JSON of its public settable properties (messages among them too).
/// A property may be added at any time. The kind must never change; renaming a property loses what it held.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class StoredAttribute(string kind) : Attribute
{
    public string Kind => kind;

    /// <summary>Forgotten when the server stops, and still undone with a failed request: for parties, invitations and the like.</summary>
    public bool IsTransient { get; init; }
}

/// <summary>A stored class that is kept as plain bytes, not as JSON.</summary>
public abstract class RawDocument
{
    public byte[] Bytes { get; set; } = [];
}

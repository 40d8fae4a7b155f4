namespace Kiv.Server;

/// <summary>
/// A class whose objects are stored in the database, each under a key. Their public properties with setters are written as JSON, including
/// protocol messages. You may add properties at any time, but never change the kind. If you rename a property, its stored values are lost.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class StoredAttribute(string kind) : Attribute
{
    public string Kind => kind;

    /// <summary>
    /// The objects are lost when the server stops, as for parties and invitations. A failed request still undoes its changes to them.
    /// </summary>
    public bool IsTransient { get; init; }
}

/// <summary>A stored class that is written as plain bytes instead of JSON.</summary>
public abstract class RawDocument
{
    public byte[] Bytes { get; set; } = [];
}

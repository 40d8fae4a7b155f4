namespace Kiv.Client.Models;

public interface IResettable
{
    void Reset();
}

/// <summary>A group of fields that are reset together: all public <see cref="DataField{T}"/> members of the derived class.</summary>
public abstract class DataGroup : IResettable
{
    private readonly IResettable[] _fields;

    // The derived class has already run its field initialisers here, so all fields exist.
    protected DataGroup()
    {
        _fields = [.. GetType().GetFields().OrderBy(member => member.MetadataToken).Select(member => member.GetValue(this)).OfType<IResettable>()];
        Reset();
    }

    public virtual void Reset()
    {
        foreach (var field in _fields)
            field.Reset();
    }
}

/// <summary>The part of a model that the server's replies and pushes fill.</summary>
public abstract class ServerDataBase : DataGroup;

/// <summary>The part of a model that the client works out or remembers itself.</summary>
public abstract class CustomDataBase : DataGroup;

/// <summary>The base of all models: one group of fields from the server and one of the client. Derived classes add the rules.</summary>
public abstract class DataManagerImplBase<TServerData, TCustomData> : IResettable
    where TServerData : ServerDataBase, new()
    where TCustomData : CustomDataBase, new()
{
    public TServerData ServerData { get; } = new();

    public TCustomData CustomData { get; } = new();

    public virtual void Reset()
    {
        ServerData.Reset();
        CustomData.Reset();
    }
}

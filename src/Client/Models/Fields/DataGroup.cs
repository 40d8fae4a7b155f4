namespace Kiv.Client.Models;

public interface IResettable
{
    void Reset();
}

/// <summary>Fields that are reset together: all public <see cref="DataField{T}"/> members of the derived class.</summary>
public abstract class DataGroup : IResettable
{
    private readonly IResettable[] _fields;

    // The derived class has run its field initialisers by now.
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

/// <summary>The part of a model that replies and pushes write.</summary>
public abstract class ServerDataBase : DataGroup;

/// <summary>The part of a model that the client derives or remembers.</summary>
public abstract class CustomDataBase : DataGroup;

/// <summary>A model: its two groups of fields, and in the derived class its rules.</summary>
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

namespace Kiv.Client.Ui;

/// <summary>
/// Marks the member of a control that contains the path of its view-model field, and names the accepted kind of field. Templates write it
/// as <c>=Path</c>.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class FieldPathAttribute(Type kind) : Attribute
{
    public Type Kind { get; } = kind;
}

namespace Kiv.Client.Ui;

/// <summary>
/// Marks the member of a control that holds the path of its view-model field, with the kind of field it accepts.
/// In templates it is written <c>=Path</c>.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class FieldPathAttribute(Type kind) : Attribute
{
    public Type Kind { get; } = kind;
}

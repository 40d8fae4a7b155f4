using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>
/// Marks the <see cref="GameUISystem"/> that is created for table rows of this type. The class needs a constructor without parameters.
/// </summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class HudSystemAttribute(EGameUISystemType type) : Attribute
{
    public EGameUISystemType Type => type;
}

using Kiv.Client.Ui.Framework.Binding;

namespace Kiv.Client.Hud;

/// <summary>Everything that lies over a running match; larger parts are templates of their own behind holders.</summary>
public sealed class ProxyData_InGameInfo : ProxyData
{
    public readonly BoolField TimeActive = new();
    public readonly StringField RemainTime = new();

    public readonly GameControlHolderField PlayerStatsViewHolder = new();
}

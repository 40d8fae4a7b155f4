using Kiv.Client.Ui.Framework.Lists;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Ui.Framework.Texts;
using Kiv.Engine.Scene;

namespace Kiv.Client.Widgets.Growth;

/// <summary>A table of what each level costs and brings.</summary>
public abstract class SharedGrowthInfoPopup() : SharedPopup<ProxyData_GrowthInfoPopup>(UISlotType.kGlobal_GrowthInfoPopup)
{
    protected void InitializeUI()
    {
        Proxy.InfoActive.Value = Proxy.TopPaddingActive.Value = false;
        foreach (var view in Proxy.GrowthInfoViewSets)
            view.EnableRoot.Value = false;
        Proxy.OkButton.Value = Close;
    }
}

public sealed class GrowthInfoScrollItemData : JOVScrollItemData
{
    public enum EMode { kCharacter, kCore, kSkill, kPetSkill }

    public EMode Mode { get; init; }
    public int Level { get; init; }
    public int PieceCount { get; init; }
    public string StatText { get; init; } = "";

    /// <summary>Counts for skills only.</summary>
    public bool IsEmphasized { get; init; }
}

public sealed class GrowthInfoScrollItem : JOVScrollItem<GrowthInfoScrollItemData>
{
    public SceneObject BlueBgObject = null!, GreenBgObject = null!;
    public JOVText Level = null!, PieceCount = null!, Stat = null!;

    protected override void Show(GrowthInfoScrollItemData data)
    {
        BlueBgObject.ActiveSelf = data.DataIndex % 2 == 1;
        GreenBgObject.ActiveSelf = data is { IsEmphasized: true, Mode: GrowthInfoScrollItemData.EMode.kSkill or GrowthInfoScrollItemData.EMode.kPetSkill };
        (Level.Text, PieceCount.Text, Stat.Text) = ($"{data.Level}", $"{data.PieceCount}", data.StatText);
    }
}

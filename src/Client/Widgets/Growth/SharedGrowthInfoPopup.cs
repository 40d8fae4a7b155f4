/*
 * Shows a scrolling table with one row per level of a growth plan, giving the pieces for the step
 * and a text for its effect. Derived popups call the protected Open with a callback that describes
 * a level; it resets the shared view model, enables the view of the mode, shows the popup, fills
 * the list and scrolls to the current level. Each row's data is then drawn by
 * GrowthInfoScrollItem.
 */
using Kiv.Engine.Drawing;
using Kiv.Tables.Economy.Growth;

namespace Kiv.Client.Widgets;

/// <summary>A table of the costs and effects of each level.</summary>
public abstract class SharedGrowthInfoPopup() : SharedPopup<ProxyData_GrowthInfoPopup>(UISlotType.kGlobal_GrowthInfoPopup)
{
    /// <summary>Shows all levels, with the current one in the middle.</summary>
    protected void Open(GrowthInfoScrollItemData.EMode mode, GrowthPlan plan, int level, string infoKey, Sprite? icon,
        Func<int, (string Text, bool IsEmphasized)> describe)
    {
        InitializeUI();
        Proxy.InfoActive.Value = true;
        Proxy.InfoString.Value = I18N.Get(infoKey);
        Proxy.InfoIcon.Value = icon;
        // Works only while EMode and EView list their members in the same order.
        var view = Proxy.GrowthInfoViewSets[(int)mode];
        view.EnableRoot.Value = true;
        Open();
        view.ItemDatas.Value =
        [
            .. from index in Enumerable.Range(0, plan.MaxLevel)
               let step = describe(index + 1)
               select new GrowthInfoScrollItemData
               {
                   // Row 0 is level 1 and shows the pieces for the step from level 0 to 1, so the
                   // cost uses the index and not the level.
                   DataIndex = index, Mode = mode, Level = index + 1, PieceCount = plan.PiecesFrom(index), StatText = step.Text,
                   IsEmphasized = step.IsEmphasized,
               },
        ];
        // Comes after the rows are set, because it addresses one of them. Level 3 is at index 2;
        // level 0 has no row and goes to the first.
        view.ItemDatas.JumpDataIndex(Math.Max(level - 1, 0), centerFocusing: true);
    }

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

    /// <summary>Whether the text is highlighted. Only used for skills.</summary>
    public bool IsEmphasized { get; init; }
}

public sealed class GrowthInfoScrollItem : JOVScrollItem<GrowthInfoScrollItemData>
{
    public SceneObject BlueBgObject = null!, GreenBgObject = null!;
    public JOVText Level = null!, PieceCount = null!, Stat = null!;

    protected override void Show(GrowthInfoScrollItemData data)
    {
        // Odd indexes are even levels, so levels 2, 4 and so on get the blue background.
        BlueBgObject.ActiveSelf = data.DataIndex % 2 == 1;
        // Set on each call in both directions, so an item that is shown again with other data
        // loses its old highlight.
        GreenBgObject.ActiveSelf = data is { IsEmphasized: true, Mode: GrowthInfoScrollItemData.EMode.kSkill or GrowthInfoScrollItemData.EMode.kPetSkill };
        Level.Text = $"{data.Level}";
        PieceCount.Text = $"{data.PieceCount}";
        Stat.Text = data.StatText;
    }
}

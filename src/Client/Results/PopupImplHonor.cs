/*
 * Opens a popup with the honours that the table marks for display, sorted by grade. Present
 * filters and sorts the rows of HonorTable, wraps them in item data and hands the list to the
 * view, where a row fills its icon and texts in Show. Sorting rests on ConvertHonorGrade, so the
 * grades in the table have to match the names in EHonorGrade.
 */
using Kiv.Engine.Drawing;
using Kiv.Tables.Economy.Growth;

namespace Kiv.Client.Results;

/// <summary>
/// The order of the members is the order in the popup, because Present sorts by their numbers. Rows
/// of equal grade stay in table order.
/// </summary>
public enum EHonorGrade { kNone, kGradeS, kGradeA, kGradeB, kGradeC }

/// <summary>Explains the honours that players can earn in a match, with the greatest first.</summary>
public sealed class PopupImplHonor() : PopupImpl<AllowBackBtn>(UISlotType.kResult_HonorExplanationPopup)
{
    /// <summary>
    /// Looks for a member named kGrade plus the text, in the same case: "A" gives kGradeA, while
    /// "a", null or an unknown grade gives kNone.
    /// </summary>
    public static EHonorGrade ConvertHonorGrade(string? grade) => Enum.TryParse($"kGrade{grade}", out EHonorGrade known) ? known : EHonorGrade.kNone;

    public void Present()
    {
        var view = Open<ProxyData_HonorExplanationPopup>();
        view.ButtonClose.Value = Unload;
        view.HonorListScroll.Value =
        [
            .. HonorTable.Get()!.Rows.Where(honor => honor.ShowInExplPopup).OrderBy(honor => ConvertHonorGrade(honor.Grade))
                .Select(honor => new HonorExplanationScrollItemData { Honor = honor }),
        ];
    }
}

public sealed class ProxyData_HonorExplanationPopup : ProxyData
{
    public readonly ItemDataListField HonorListScroll = new();
    public readonly ButtonField ButtonClose = new();
}

public sealed class HonorExplanationScrollItemData : JOVScrollItemData
{
    public required HonorTable.HonorData Honor { get; init; }
}

public sealed class HonorExplanationScrollItem : JOVScrollItem<HonorExplanationScrollItemData>
{
    public JOVImage HonorIcon = null!;
    public JOVText HonorGrade = null!, HonorTitle = null!, HonorDesc = null!;

    protected override void Show(HonorExplanationScrollItemData data)
    {
        HonorIcon.Sprite = JOVResources.Load<Sprite>(data.Honor.IconPath);
        HonorGrade.Text = data.Honor.Grade;
        HonorTitle.Text = I18N.Get(data.Honor.NameKey);
        HonorDesc.Text = I18N.Get(data.Honor.DescriptionKey);
    }
}

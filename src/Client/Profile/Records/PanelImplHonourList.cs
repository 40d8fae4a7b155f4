/*
 * Builds the honour list from two sources: HonorTable gives the rows and their order, the server's
 * fame data give the counts. Each pair becomes a HonourRecordListItemData, which
 * HonourRecordListItem draws with its translated name, count and icon.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Economy.Growth;

namespace Kiv.Client.Profile;

/// <summary>Shows every honour, and how often the player has earned it.</summary>
public sealed class PanelImplHonourList() : ProfilePanelImplBase(UISlotType.kProfile_Panel_HonorList)
{
    /// <summary>
    /// Honours are matched by ID. Without fame data, or without an entry for the honour, the count
    /// is 0, so honours not yet earned are listed too.
    /// </summary>
    protected override void Begin() => Life.Add(Server.SendRequestFameData(LoginId, profile => Open<ProxyData_Profile_List>().Show(
        HonorTable.Get()!.Rows.OrderBy(row => row.Order)
            .Select(row => new HonourRecordListItemData(row, profile.fame_data?.honors.Find(honor => honor.id == row.ID)?.count ?? 0))), onError: ShowError));
}

public sealed class HonourRecordListItemData(HonorTable.HonorData honour, int count) : JOVScrollItemData
{
    public HonorTable.HonorData Honour => honour;
    public int Count => count;
}

public sealed class HonourRecordListItem : JOVScrollItem<HonourRecordListItemData>
{
    public JOVText NameText = null!, CountText = null!;
    public JOVImage IconSprite = null!;
    public JOVButtonEx DescriptionButton = null!;

    public override void Init()
    {
        // Set once in Init, but the icon, name and Data are read when the button is held, so the
        // tooltip fits the honour shown then.
        DescriptionButton.OnPointerHoldHandler = () =>
            SharedTooltip.OpenContentsTooltip(IconSprite.Sprite, NameText.Text, I18N.Get(Data.Honour.DescriptionKey));
        DescriptionButton.OnPointerReleaseHandler = SharedTooltip.CloseTooltip;
    }

    protected override void Show(HonourRecordListItemData data)
    {
        NameText.Text = I18N.Get(data.Honour.NameKey);
        CountText.Text = $"{data.Count}";
        IconSprite.Sprite = JOVResources.Load<Sprite>(data.Honour.IconPath);
    }
}

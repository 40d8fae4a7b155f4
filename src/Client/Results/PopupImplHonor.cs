using Kiv.Client.Hud;
using Kiv.Client.Rooms;
using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Controls;
using Kiv.Client.Ui.Framework.Lists;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Ui.Framework.Texts;
using Kiv.Client.Util;
using Kiv.Client.Util.Sound;
using Kiv.Client.View.Mesh;
using Kiv.Client.Widgets;
using Kiv.Client.Widgets.Boxes;
using Kiv.Client.Widgets.Characters;
using Kiv.Client.Widgets.Parts;
using Kiv.Client.Widgets.Popups;
using Kiv.Client.Widgets.Rows;
using Kiv.Client.Widgets.Tooltips;
using Kiv.Client.Widgets.TopBar;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Kiv.Tables;
using Kiv.Tables.Config;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Rankings;
using Kiv.Tables.Economy.Rewards;
using Kiv.Tables.Items;
using Kiv.Tables.Match;
using Kiv.Tables.Menus;
using Kiv.Tables.Texts;
using R3;

namespace Kiv.Client.Results;

public enum EHonorGrade { kNone, kGradeS, kGradeA, kGradeB, kGradeC }

/// <summary>The honours that a match can bring, the greatest first.</summary>
public sealed class PopupImplHonor() : PopupImpl<AllowBackBtn>(UISlotType.kResult_HonorExplanationPopup)
{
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
        (HonorIcon.Sprite, HonorGrade.Text) = (JOVResources.Load<Sprite>(data.Honor.IconPath), data.Honor.Grade);
        (HonorTitle.Text, HonorDesc.Text) = (I18N.Get(data.Honor.NameKey), I18N.Get(data.Honor.DescriptionKey));
    }
}

using System.Collections;
using System.Numerics;
using Kiv.Client.Hud.Dev;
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
using Kiv.Client.Widgets.Help;
using Kiv.Client.Widgets.Parts;
using Kiv.Client.Widgets.Popups;
using Kiv.Client.Widgets.Rows;
using Kiv.Client.Widgets.Tooltips;
using Kiv.Client.Widgets.TopBar;
using Kiv.Client.Widgets.Unlocks;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Kiv.Protocol;
using Kiv.Tables.Characters;
using Kiv.Tables.Chat;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Guides;
using Kiv.Tables.Items;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using Kiv.Tables.Texts;
using R3;

namespace Kiv.Client.Rooms;

/// <summary>Explains a mode the first time that this device enters its room.</summary>
public sealed class PopupImplGameModeGuidePopup() : PopupImpl(UISlotType.kGameMode_GuidePopup)
{
    public const string GUIDEPOPUP_KEY = "GameModeGuidePopup - ";

    public void ShowOnce(GameMode mode)
    {
        var preferences = Host.Current.Preferences;
        if (GameModeGuidePopupTable.Get()?.GetForMode((int)mode) is not { } guide || preferences.Has(GUIDEPOPUP_KEY + guide.ID))
            return;
        var (view, hasTwo) = (Open<ProxyData_GameModeGuidePopup>(), guide.Image2Path != "");
        (view.Title.Value, view.Desc.Value, view.OkButton.Value) = (I18N.Get(guide.Title), I18N.Get(guide.Desc), Unload);
        (view.ActiveOneImageGroup.Value, view.ActiveTwoImageGroup.Value) = (!hasTwo, hasTwo);
        view.OneImage.Value = view.TwoImage1.Value = UIResourceWrapper.Load<Sprite>(guide.Image1Path);
        view.TwoImage2.Value = hasTwo ? UIResourceWrapper.Load<Sprite>(guide.Image2Path) : null;
        preferences.Set(GUIDEPOPUP_KEY + guide.ID, "");
        preferences.Save();
    }
}

public sealed class ProxyData_GameModeGuidePopup : ProxyData
{
    public readonly StringField Title = new(), Desc = new();
    public readonly BoolField ActiveOneImageGroup = new(), ActiveTwoImageGroup = new();
    public readonly SpriteField OneImage = new(), TwoImage1 = new(), TwoImage2 = new();
    public readonly ButtonField OkButton = new();
}

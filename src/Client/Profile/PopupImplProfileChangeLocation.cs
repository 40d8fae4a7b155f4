/*
 * Holds the choice as a region key in _region, where an empty string means that no region is
 * shown. Open builds the list and selects the present region. A click in the list, the button for
 * no region and a successful detection all go through Select, which keeps the key, the buttons,
 * the label and the check marks in step. The server learns of the choice only when the player
 * confirms.
 */
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Engine.Text;
using Kiv.Tables.Config;
using static Kiv.Client.Platform.PlatformManager;

namespace Kiv.Client.Profile;

/// <summary>Lets the player choose the region on their profile: one from a list, the one that the platform suggests, or none.</summary>
public sealed class PopupImplProfileChangeLocation() : OwningPopup(UISlotType.kProfile_Popup_ChangeLocation)
{
    private ProxyData_Profile_ChangeLocation _view = null!;
    private string _region = "";

    public void Open(string? region)
    {
        _view = Open<ProxyData_Profile_ChangeLocation>();
        (_view.BtnClose.Value, _view.BtnMakeNonpublicLocale.Value) = (Unload, () => Select(""));
        _view.BtnAutoDetectLocale.Value = _view.BtnAutoDetectLocaleRefresh.Value = Detect;
        // False sorts before true, so the key "Unknown" comes last, and the others follow their
        // translated names in the order of the player's language.
        _view.ListLocations.Value = [.. ConfigHostByCountryTable.Get()!.Rows.Select(static country => country.Region)
            .OrderBy(static key => key == "Unknown").ThenBy(StringUtility.GetTranslatedLocaleName, NameOrder.Of(I18N.Tag))
            .Select(key => new RegionScrollItemData(key) { OnClick = () => Select(key), IsSelected = () => key == _region })];
        _view.BtnConfirm.Value = () =>
        {
            // The popup closes right after sending, so both callbacks are static and use nothing
            // of it. Success requests the player's own social profile again, to bring in the new
            // region.
            Server.SendRequestChangeRegion(DataManager.User.ServerData.LoginID, _region,
                static () => Server.SendRequestMySocialProfile(null, true), static code => Tell.Line(code));
            Unload();
        };
        Select(region ?? "");
    }

    private void Select(string region)
    {
        _region = region;
        // Of these two buttons just one is enabled: detection while no region is chosen, and
        // removal once there is one.
        _view.BtnAutoDetectLocale.Enable = region == "";
        _view.BtnMakeNonpublicLocale.Enable = region != "";
        _view.StringSelectedRegion.Value = StringUtility.GetTranslatedLocaleName(region);
        _view.ListLocations.RefreshVisibleItemViews();
    }

    private void Detect()
    {
        // Detection has a lifetime of its own, so that the cancel button can end it while the
        // popup stays open. It is also added to Life, so that it ends with the popup.
        var (progress, detection) = (Life.Own(new PopupImplCancellableProgress()), new Lifetime());
        Life.Add(detection);
        progress.Load();
        progress.Setup(I18N.Get("COMMON:MSG_LOADING_REGION_DATA"), detection.Dispose);
        progress.Show();
        detection.Add(PlatformManager.Instance.GetMyLocatedCityName(place =>
        {
            progress.CloseIfOpen();
            if (place.Result == EPlatformResultType.kSucceed)
            {
                Select(place.CityName);
                // Must follow Select, which writes the plain name to the same label.
                _view.StringSelectedRegion.Value = I18N.Format("REGION:REGION_NAME_AUTO", StringUtility.GetTranslatedLocaleName(place.CityName));
                return;
            }
            Tell.Line(place.Result == EPlatformResultType.kLbsNeedOpenLocationService ? "REGION:MSG_GPS_DISABLED" : "REGION:MSG_NOT_FOUND", 2);
        }));
    }
}

public sealed class ProxyData_Profile_ChangeLocation : ProxyData
{
    public readonly StringField StringSelectedRegion = new();
    public readonly ItemDataListField ListLocations = new();
    public readonly ButtonField BtnClose = new(), BtnConfirm = new(), BtnMakeNonpublicLocale = new(), BtnAutoDetectLocale = new(),
        BtnAutoDetectLocaleRefresh = new();
}

public sealed class RegionScrollItemData(string region) : JOVScrollItemData
{
    public string Region => region;
    public required Action OnClick { get; init; }
    /// <summary>
    /// A function and not a stored value, so that an item which is shown again after Select
    /// compares itself with the present choice.
    /// </summary>
    public required Func<bool> IsSelected { get; init; }
}

public sealed class RegionScrollItem : JOVScrollItem<RegionScrollItemData>
{
    public JOVText Name = null!;
    public SceneObject Check = null!;

    public void OnClick() => Data.OnClick();

    protected override void Show(RegionScrollItemData data) =>
        (Name.Text, Check.ActiveSelf) = (StringUtility.GetTranslatedLocaleName(data.Region), data.IsSelected());
}

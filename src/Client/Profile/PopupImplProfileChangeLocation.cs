using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using static Kiv.Client.Platform.PlatformManager;

namespace Kiv.Client.Profile;

/// <summary>Chooses the region on the player's profile: the one that the platform detects, or none. Profiles show no region, so nothing opens it.</summary>
public sealed class PopupImplProfileChangeLocation() : OwningPopup(UISlotType.kProfile_Popup_ChangeLocation)
{
    private ProxyData_Profile_ChangeLocation _view = null!;
    private string _region = "";

    public void Open(string? region, Action<string> onMessage, Action<string> onRegionUpdated)
    {
        _view = Open<ProxyData_Profile_ChangeLocation>();
        (_view.BtnClose.Value, _view.BtnMakeNonpublicLocale.Value) = (Unload, () => Select(""));
        _view.BtnAutoDetectLocale.Value = _view.BtnAutoDetectLocaleRefresh.Value = () => Detect(onMessage);
        _view.BtnConfirm.Value = () =>
        {
            Server.SendRequestChangeRegion(DataManager.User.ServerData.LoginID, _region,
                () => Server.SendRequestMySocialProfile(profile => onRegionUpdated(profile.region), true), code => onMessage(code.ConvertToI18N()));
            Unload();
        };
        Select(region ?? "");
    }

    private void Select(string region)
    {
        _region = region;
        _view.BtnAutoDetectLocale.Enable = region == "";
        _view.BtnMakeNonpublicLocale.Enable = region != "";
        _view.AutoDetectButtonLabelText.Value =
            region == "" ? I18N.Get("COMMON:WORD_AUTO") : I18N.Format("REGION:REGION_NAME_AUTO", StringUtility.GetTranslatedLocaleName(region));
    }

    private void Detect(Action<string> onMessage)
    {
        var (progress, detection) = (Life.Own(new PopupImplCancellableProgress()), new Lifetime());
        Life.Add(detection);
        progress.Load();
        progress.Setup(I18N.Get("COMMON:MSG_LOADING_REGION_DATA"), detection.Dispose);
        progress.Show();
        detection.Add(PlatformManager.Instance.GetMyLocatedCityName(place =>
        {
            progress.CloseIfOpen();
            if (place.Result == EPlatformResultType.kLbsNeedOpenLocationService)
                onMessage(I18N.Get("REGION:MSG_GPS_DISABLED"));
            else if (place.Result == EPlatformResultType.kSucceed)
                Select(place.CityName);
        }));
    }
}

public sealed class ProxyData_Profile_ChangeLocation : ProxyData
{
    public readonly StringField AutoDetectButtonLabelText = new();
    public readonly ButtonField BtnClose = new(), BtnConfirm = new(), BtnMakeNonpublicLocale = new(), BtnAutoDetectLocale = new(),
        BtnAutoDetectLocaleRefresh = new();
}

/*
 * Prompts for a country name, starting from the name passed to Open. The OK and Cancel buttons and
 * ClosePopup all end in Close, which unloads the popup and then reports to the callback that Open
 * stored.
 */
namespace Kiv.Client.Widgets;

/// <summary>Asks the player for the name of a country.</summary>
public sealed class PopupImplCustomCountry() : PopupImpl<AllowBackBtn>(UISlotType.kLauncher_CustomCountry)
{
    private Action<bool, string>? _inputCallback;

    /// <param name="inputCallback">Receives whether the player confirmed, and the text.</param>
    public void Open(string currentCountryName, Action<bool, string>? inputCallback)
    {
        Load();
        Show();
        _inputCallback = inputCallback;
        var view = (ProxyData_LauncherCustomCountry)ProxyRef!;
        view.CustomCountryInput.Value = currentCountryName;
        view.OkButton.Value = () => Close(true);
        view.CancelButton.Value = () => Close(false);
    }

    public void Close(bool isOk)
    {
        // Read before Unload, while the proxy that holds the input is still in place. Without such
        // a proxy the text is empty.
        var text = (ProxyRef as ProxyData_LauncherCustomCountry)?.CustomCountryInput.Value ?? "";
        Unload();
        // Cancelling reports false with an empty text, even if the player had typed something.
        _inputCallback?.Invoke(isOk, isOk ? text : "");
    }

    public override bool ClosePopup()
    {
        Close(false);
        return true;
    }
}

public sealed class ProxyData_LauncherCustomCountry : ProxyData
{
    public readonly StringField TitleLabel = new(), ExplainLabel = new();
    public readonly InputField CustomCountryInput = new();
    public readonly ButtonField OkButton = new(), CancelButton = new();
}

/*
 * Fills one entry for each language and marks the current one. A click on an entry closes this
 * popup and leaves the decision to a shared message box. Once confirmed, Change stores the
 * language on the device, tells the server and ends the session.
 */
using Kiv.Client.Widgets;

namespace Kiv.Client.Launch;

/// <summary>Lets the player choose a language, and then restarts the game in that language.</summary>
public sealed class PopupImplChangeLanguage() : PopupImpl<AllowBackBtn>(UISlotType.kPreference_ChangeLanguagePopup)
{
    public override void Show()
    {
        Load();
        var view = (ProxyData_ChangeLanguagePopup)ProxyRef!;
        view.TitleText.Value = I18N.Get("SETTINGS:WORD_LANGUAGE_SETTING");
        view.CloseButton.Value = Hide;
        foreach (var (index, entry) in view.Localizations.Index())
        {
            // The position of an entry is cast to the enum, so the entries must keep the order of
            // the enum's values. Being declared inside the loop, the variable also gives each
            // button its own language.
            var locale = (I18N.Localization)index;
            entry.Active.Value = GameLanguage.CanBeChosen(locale);
            entry.Check.Value = locale == I18N.Locale;
            entry.ConfirmButtonText.Value = I18N.GetName(locale);
            entry.ConfirmButton.Value = () => Ask(locale);
        }
        base.Show();
    }

    private static void Change(I18N.Localization locale)
    {
        // Sets both the language in use now and the one stored in the device's preferences.
        I18N.Locale = DevicePreferences.Instance.Localization = locale;
        // The session is closed in the reply's handler, not right after sending, so that the
        // request isn't cut off. The content of the reply makes no difference.
        var server = KivGameServerManager.Instance;
        server.SendCSSCSetLanguageType(new CSSetLanguageType { language_type = I18N.ToServerType(locale) },
            _ => server.CloseSession(ESessionEventType.kClosedByClient));
    }

    private void Ask(I18N.Localization locale)
    {
        SharedOkCancelMessagebox.Instance.Add(
            I18N.Get("SETTINGS:WORD_LANGUAGE_SETTING"), I18N.Format("SETTINGS:MSG_POPUP_CHANGE_LANGUAGE", I18N.GetName(locale)), () => Change(locale));
        Unload();
    }
}

public sealed class ProxyData_ChangeLanguagePopup : ProxyData
{
    public readonly StringField TitleText = new();
    public readonly ButtonField CloseButton = new();

    /// <summary>The index is the number of the language.</summary>
    [FieldCapacity((int)I18N.Localization.kMaxLocal)]
    public readonly LocalizationUI[] Localizations = Populate<LocalizationUI>((int)I18N.Localization.kMaxLocal);

    public sealed class LocalizationUI
    {
        public readonly BoolField Active = new(), Check = new();
        public readonly ButtonField ConfirmButton = new();
        public readonly StringField ConfirmButtonText = new();
    }
}

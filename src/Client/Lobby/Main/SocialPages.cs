using Kiv.Client.Platform;
using Kiv.Tables.Config;

namespace Kiv.Client.Lobby;

/// <summary>The game's web pages. Their addresses are in a table. The button of a page that isn't in the table is hidden.</summary>
internal static class SocialPages
{
    private const int VideoPage = 101, NewsPage = 102, CommunityPage = 103;

    public static Uri? Videos => URLsTable.GetPage(VideoPage);
    public static Uri? News => IsKorean ? null : URLsTable.GetPage(NewsPage);
    public static Uri? Community => IsKorean ? URLsTable.GetPage(CommunityPage) : null;

    private static bool IsKorean => I18N.Locale == I18N.Localization.kKorean;

    /// <param name="menu">The small menu, which closes when the page opens.</param>
    public static void Bind(Uri? page, ProxyData.BoolField isShown, ProxyData.ButtonField button, ProxyData.MiniPopupField menu)
    {
        isShown.Value = page != null;
        button.Value = menu.Value + (() => Web.OpenPage(page?.AbsoluteUri));
    }

    public static void SetSocialMiniPopupArea(ProxyData_Lobby view)
    {
        view.ButtonSocialPlus.Value = () => view.ActiveMiniPopupSocial.Value = true;
        view.MiniPopupSocial.Value = () => view.ActiveMiniPopupSocial.Value = false;
        Bind(IsKorean ? Videos : null, view.ActiveButtonKivTv, view.ButtonKivTv, view.MiniPopupSocial);
        Bind(News, view.ActiveButtonFacebook, view.ButtonFacebook, view.MiniPopupSocial);
        Bind(Community, view.ActiveButtonPortalCafe, view.ButtonPortalCafe, view.MiniPopupSocial);
        view.ActiveButtonSocialPlus.Value = view.ActiveButtonKivTv || view.ActiveButtonFacebook || view.ActiveButtonPortalCafe;
    }

    /// <summary>
    /// Shows the button for the survey that belongs to the player's level. The button is marked until the player has opened the survey.
    /// </summary>
    public static void ShowSurvey(ProxyData_Lobby view)
    {
        var survey = ConfigSurveyTable.Get()?.GetForLevel(DataManager.User.ServerData.Level);
        view.ActiveSurveyButton.Value = survey != null;
        if (survey == null)
            return;
        var (preferences, key) = (Host.Current.Preferences, $"{survey.Url}_cleared");
        view.ActiveSurveyNewTag.Value = !preferences.Has(key);
        view.SurveyOpen.Value = () =>
        {
            preferences.Set(key, 0);
            preferences.Save();
            view.ActiveSurveyNewTag.Value = false;
            Web.OpenPage(survey.Url);
        };
    }
}

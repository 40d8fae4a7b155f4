/*
 * Shows a mode's guide with one or two pictures and remembers in the player's preferences that it
 * was shown. ShowOnce looks up the guide, opens the view, fills its fields and stores the mark,
 * while the OK button unloads the popup.
 */
using Kiv.Client.Match;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Guides;

namespace Kiv.Client.Rooms;

/// <summary>Explains a mode when the player enters its room for the first time.</summary>
public sealed class PopupImplGameModeGuidePopup() : PopupImpl<AllowBackBtn>(UISlotType.kGameMode_GuidePopup)
{
    public const string GUIDEPOPUP_KEY = "GameModeGuidePopup - ";

    public void ShowOnce(GameMode mode)
    {
        // The mark belongs to the guide's ID, not to the mode: guide 7 is stored under
        // "GameModeGuidePopup - 7". Modes with the same guide would therefore show it once between
        // them.
        if (GameModeGuidePopupTable.Get()?.GetForMode((int)mode) is not { } guide || PlayerPreferences.Has(GUIDEPOPUP_KEY + guide.ID))
            return;
        var (view, hasTwo) = (Open<ProxyData_GameModeGuidePopup>(), guide.Image2Path != "");
        view.Title.Value = I18N.Get(guide.Title);
        view.Desc.Value = I18N.Get(guide.Desc);
        view.OkButton.Value = Unload;
        (view.ActiveOneImageGroup.Value, view.ActiveTwoImageGroup.Value) = (!hasTwo, hasTwo);
        // The first picture goes to both layouts, because only one of the two groups is active.
        view.OneImage.Value = view.TwoImage1.Value = UIResourceWrapper.Load<Sprite>(guide.Image1Path);
        view.TwoImage2.Value = hasTwo ? UIResourceWrapper.Load<Sprite>(guide.Image2Path) : null;
        // Only the key's presence is checked later. It is set on opening, so the guide counts as
        // seen even if OK is never pressed.
        PlayerPreferences.Set(GUIDEPOPUP_KEY + guide.ID, "");
        LoadingUIWithTutorial.Skip(guide.Desc);
    }
}

public sealed class ProxyData_GameModeGuidePopup : ProxyData
{
    public readonly StringField Title = new(), Desc = new();
    public readonly BoolField ActiveOneImageGroup = new(), ActiveTwoImageGroup = new();
    public readonly SpriteField OneImage = new(), TwoImage1 = new(), TwoImage2 = new();
    public readonly ButtonField OkButton = new();
}

/*
 * Holds the bindable fields of the notice windows, the scrolling bar and the notice board.
 * StageImplPopupNotice fills the first two views and StageImplBoardNotice the board; the classes
 * themselves decide nothing.
 */
using Kiv.Engine.Ui;

namespace Kiv.Client.Launch;

/// <summary>A notice that consists of a picture or a web page.</summary>
public sealed class ProxyData_NoticePopupUI : ProxyData
{
    public readonly StringField Title = new();
    /// <summary>
    /// StageImplPopupNotice turns on either the image or the web view, never both: the web view
    /// serves notices without a loaded picture.
    /// </summary>
    public readonly BoolField ImageActivation = new(), WebViewActivation = new(), HideTodayToggleActivation = new();
    public readonly BoolField LeftButtonVisibility = new(), RightButtonVisibility = new(), CloseButtonVisibility = new();
    public readonly TextureField Image = new();
    /// <summary>
    /// LeftButton and ImageButton follow the notice's link and get a handler only if there is one;
    /// RightButton and CloseButton both close the window.
    /// </summary>
    public readonly ButtonField ImageButton = new(), LeftButton = new(), RightButton = new(), CloseButton = new();
    public readonly WebViewField WebView = new();
    public readonly ToggleField HideTodayToggle = new();
}

public sealed class ProxyData_NoticeTextPopupUI : ProxyData
{
    public readonly StringField Title = new(), Body = new();
    public readonly ButtonField OkayButton = new();
}

public sealed class ProxyData_NoticeRollingUI : ProxyData
{
    public readonly StringField Message = new();
    public readonly TextTweenerField Tweener = new();
    public readonly BoolField ViewActivation = new(), HasLink = new();
    public readonly ButtonField ViewButton = new();

    /// <summary>The place of the bar on the screen.</summary>
    public UiRect Place = null!;
}

public sealed class ProxyData_NoticeBoardUI : ProxyData
{
    public readonly StringField Title = new(), TextNoNotice = new();
    public readonly ItemDataListField Notices = new();
    /// <summary>
    /// PageButton's handler relies on a page address, so the button is usable only while this is
    /// true.
    /// </summary>
    public readonly BoolField HasPage = new();
    public readonly ButtonField CloseButton = new(), PageButton = new();
}

/*
 * Lists the names it is given, with a button for a new player and one for closing, and reports the
 * player's decision through one of three callbacks. Clicks on a row, both buttons and the back
 * action all end in Answer, which unloads the menu before it runs the callback.
 */
namespace Kiv.Client.Platform;

/// <summary>Asks which of this computer's players wants to play.</summary>
internal sealed class PopupImplAccountMenu() : PopupImpl<AllowBackBtn>(UISlotType.kGuxAccountMenu)
{
    /// <summary>
    /// Kept from Open because ClosePopup has no parameters but must give the same answer as the
    /// close button.
    /// </summary>
    private Action? _onClosed;

    public void Open(IEnumerable<string> names, Action<int> onChosen, Action onNew, Action onClosed)
    {
        _onClosed = onClosed;
        var menu = Open<ProxyData_AccountMenu>();
        menu.Accounts.Value = [.. names.Select(name => new ServerNameServerItemData(name, index => Answer(() => onChosen(index))))];
        menu.NewButton.Value = () => Answer(onNew);
        menu.CloseButton.Value = () => Answer(onClosed);
    }

    public override bool ClosePopup()
    {
        Answer(_onClosed);
        return true;
    }

    private void Answer(Action? answer)
    {
        // Unloading comes first, so a callback that opens this menu again doesn't have its new
        // menu unloaded here.
        Unload();
        answer?.Invoke();
    }
}

public sealed class ProxyData_AccountMenu : ProxyData
{
    public readonly ItemDataListField Accounts = new();
    public readonly ButtonField NewButton = new(), CloseButton = new();
}

/// <summary>A row with the name of a server or an account.</summary>
public sealed class ServerNameServerItemData(string serverName, Action<int> selectAction) : JOVScrollItemData
{
    public string ServerName => serverName;
    public Action<int> SelectAction => selectAction;
}

public sealed class ServerNameScrollItem : JOVScrollItem<ServerNameServerItemData>
{
    public JOVText Name = null!;

    public void OnClick() => Data.SelectAction(DataIndex);

    protected override void Show(ServerNameServerItemData data) => Name.Text = data.ServerName;
}

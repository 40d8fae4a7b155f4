namespace Kiv.Client.Tactics;

/// <summary>
/// Shows messages and questions. The player must answer each one before the game continues, because the answer starts the next step.
/// </summary>
public static class MessagePopupPanel
{
    private const string Ok = "TACTICS:WORD_OK", Yes = "TACTICS:WORD_YES", No = "TACTICS:WORD_NO";

    public static void ShowOk(string message, Action? then = null) => Show(message, (Ok, then));

    public static void ShowOkCancel(string message, Action ok) => Show(message, (Ok, ok), canCancel: true);

    public static void ShowYesNo(string message, Action yes) => Show(message, (Yes, yes), (No, null));

    public static void ShowYesNoCancel(string message, Action yes, Action no) => Show(message, (Yes, yes), (No, no), canCancel: true);

    /// <param name="canCancel">Adds a button that only closes the message.</param>
    public static void Show(string message, (string Key, Action? Then) yes, (string Key, Action? Then)? no = null, bool canCancel = false)
    {
        var view = KivUIs.Instance.Open<ProxyData_TacticsMessage>(UISlotType.kTactics_Message);
        (view.MessageText.Value, view.NoActive.Value, view.CancelActive.Value) = (message, no != null, canCancel);
        (view.YesText.Value, view.ButtonYes.Value) = (I18N.Get(yes.Key), () => Answer(yes.Then));
        view.ButtonCancel.Value = () => Answer(null);
        if (no is { } other)
        {
            view.NoText.Value = I18N.Get(other.Key);
            view.ButtonNo.Value = () => Answer(other.Then);
        }
    }

    private static void Answer(Action? then)
    {
        KivUIs.Instance.UnloadUI(UISlotType.kTactics_Message);
        then?.Invoke();
    }
}

namespace Kiv.Client.Tactics;

/// <summary>
/// Shows messages and questions. The player must answer each one before the game continues, because the answer starts the next step.
/// </summary>
internal static class MessagePopupPanel
{
    public static void ShowOk(string message, Action? then = null) => Show(message, ("TACTICS:WORD_OK", then), null);

    public static void ShowYesNo(string message, Action yes) => Show(message, ("TACTICS:WORD_YES", yes), ("TACTICS:WORD_NO", null));

    public static void Show(string message, (string Key, Action? Then) yes, (string Key, Action? Then)? no)
    {
        var view = KivUIs.Instance.Open<ProxyData_TacticsMessage>(UISlotType.kTactics_Message);
        (view.MessageText.Value, view.NoActive.Value) = (message, no != null);
        (view.YesText.Value, view.ButtonYes.Value) = (I18N.Get(yes.Key), () => Answer(yes.Then));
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

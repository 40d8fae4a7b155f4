using Kiv.Engine.Ui;

namespace Kiv.Client.Widgets;

/// <summary>Remembers where the player was typing when a window opened by itself. Create it just before the window opens.</summary>
internal sealed class InterruptedTyping
{
    private readonly InputField? _field = InputField.Focused;

    public bool IsCovered => _field.IsAlive() && FocusStop.Of(_field.Object) == null;

    /// <summary>Lets the player go on with the text.</summary>
    public void Resume()
    {
        if (!_field.IsAlive())
            return;
        EventSystem.Current?.Select(_field.Object);
        _field.Activate();
    }
}

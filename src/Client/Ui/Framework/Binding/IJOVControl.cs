namespace Kiv.Client.Ui;

/// <summary>A component of a template that follows a field of the template's view model.</summary>
public interface IJOVControl
{
    /// <summary>Set-up, once after the template was instantiated and before any binding.</summary>
    void Init() { }

    /// <summary>Finds the field and follows it. May be called any number of times.</summary>
    /// <returns>Whether the control is bound; each kind says what counts.</returns>
    bool UpdateBindingProxy();
}

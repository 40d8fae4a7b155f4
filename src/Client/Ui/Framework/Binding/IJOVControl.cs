namespace Kiv.Client.Ui;

/// <summary>A component of a template that is bound to a field of the template's view model.</summary>
public interface IJOVControl
{
    /// <summary>Sets the control up. Runs once, after the template was created and before it is bound.</summary>
    void Init() { }

    /// <summary>Finds the field and follows its changes. May be called several times.</summary>
    /// <returns>True if the control is bound. What that requires depends on the control.</returns>
    bool UpdateBindingProxy();
}

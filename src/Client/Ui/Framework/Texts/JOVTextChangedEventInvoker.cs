using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>Restarts a motion when a text changes.</summary>
public interface ITweenTrigger
{
    void OnTweenTriggered(JOVTextChangedEventInvoker invoker);
}

/// <summary>
/// Notifies a list of objects when the text on its own object changes. If the list is empty, it notifies only its own object. The first
/// text counts as a change too.
/// </summary>
[TemplateKind("notify")]
public sealed class JOVTextChangedEventInvoker : Component, ILateUpdate
{
    private string? _text;

    public readonly List<SceneObject?> BroadcastTarget = [];

    public void LateUpdate()
    {
        if (Object.Get<Label>() is not { } view || view.Text == _text)
            return;
        _text = view.Text;
        if (BroadcastTarget.Count == 0)
            Tell(Object);
        foreach (var target in BroadcastTarget)
            if (target.IsAlive())
                Tell(target);
    }

    private void Tell(SceneObject target)
    {
        foreach (var component in target.Components.ToArray())
            (component as ITweenTrigger)?.OnTweenTriggered(this);
    }
}

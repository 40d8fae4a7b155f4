using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>Starts something anew whenever a text near to it changes.</summary>
public interface ITweenTrigger
{
    void OnTweenTriggered(JOVTextChangedEventInvoker invoker);
}

/// <summary>Tells chosen objects, or without any its own, that the text it stands on has changed. The first text counts as a change too.</summary>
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

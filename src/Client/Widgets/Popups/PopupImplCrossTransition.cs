using R3;

namespace Kiv.Client.Widgets;

/// <summary>
/// Fades the screen to white and back. Load this popup first. Each fade starts when the returned stream gets a subscriber.
/// </summary>
public sealed class PopupImplCrossTransition() : PopupImpl<DiscardBackBtn>(UISlotType.kCrossTransitionPopup)
{
    public override bool OutlivesStage => true;

    public Observable<Unit> ShowAsync() => Observable.Defer(() =>
    {
        Show();
        return Play("WhiteInTrigger");
    });

    public Observable<Unit> HideAsync() => Observable.Defer(() => Play("WhiteOutTrigger")).Do(_ => Hide());

    private Observable<Unit> Play(string trigger)
    {
        var animator = (ProxyRef as ProxyData_CrossTransition)?.TransitionAnimation;
        animator?.SendTriggerCondition(trigger);
        var clock = Host.Current.Clock;
        var end = clock.UnscaledTime + (animator?.GetCurrentAnimatorStateInfo().Length ?? 0);
        return Observable.EveryUpdate().Where(_ => clock.UnscaledTime >= end).Take(1);
    }
}

public sealed class ProxyData_CrossTransition : ProxyData
{
    public readonly AnimatorField TransitionAnimation = new();
}

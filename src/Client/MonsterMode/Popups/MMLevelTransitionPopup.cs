using System.Collections;

namespace Kiv.Client.MonsterMode;

/// <summary>Covers the screen while the next room replaces the current one. The look is chosen at random from several.</summary>
public sealed class MMLevelTransitionPopup() : PopupImpl<DiscardBackBtn>(UISlotType.kMMLevelTransition)
{
    private ProxyData.AnimatorField _animator = null!;

    public override bool OutlivesStage => true;

    /// <summary>Covers the screen. The routine ends when it is fully covered.</summary>
    public IEnumerator ShowAsync()
    {
        var layouts = Open<ProxyData_MMLevelTransition>().Transitions;
        var chosen = layouts[GlobalRandom.Source.Next(layouts.Length)];
        foreach (var layout in layouts)
            layout.Active.Value = layout == chosen;
        _animator = chosen.TransitionAnimation;
        yield return Play("WhiteInTrigger");
    }

    /// <summary>Uncovers the screen. The routine ends when the popup is unloaded.</summary>
    public IEnumerator HideAsync()
    {
        yield return Play("WhiteOutTrigger");
        Unload();
    }

    private Wait Play(string trigger)
    {
        _animator.SendTriggerCondition(trigger);
        return Wait.RealSeconds(_animator.GetCurrentAnimatorStateInfo().Length);
    }
}

public sealed class ProxyData_MMLevelTransition : ProxyData
{
    public const int TRANSITION_KINDS = 2;

    [FieldCapacity(TRANSITION_KINDS)] public readonly TransitionSet[] Transitions = Populate<TransitionSet>(TRANSITION_KINDS);

    public sealed class TransitionSet
    {
        public readonly BoolField Active = new();
        public readonly AnimatorField TransitionAnimation = new();
    }
}

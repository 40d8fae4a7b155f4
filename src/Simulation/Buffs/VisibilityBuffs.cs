/*
 * Controls what can be seen of a player or by them: buff effects, the display above the head, fog,
 * navigation marks and the player's own figure. The tasks keep no state of their own between
 * calls; they push view tasks or send events when a buff begins, is applied or ends. Where buffs
 * of one type can overlap, the end is handled with care: the policy task works out the result
 * again from the buffs that are left, while fog and hiding are lifted only if remainSameType is
 * false. The two zombie tasks also poll in Update and end themselves once the player has the
 * zombie polymorph buff.
 */
namespace Kiv.Simulation.Buffs;

/// <summary>Decides who can see a player's buff effects or, for the other type, the display above the player's head.</summary>
public sealed class PlayerEffectVisibilityPolicyBuffTask(EBuffType type) : BuffTask
{
    public override EBuffType Type => type;

    /// <summary>
    /// Whether the buffs of this type let the effects be seen. The one with the highest priority decides; if
    /// several have it, the first of them.
    /// </summary>
    public static bool IsVisible(Player player, EBuffType type) => IsVisible(player, type, null, null);

    /// <summary>
    /// The beginning buff is passed separately, so it counts whether or not the player's containers
    /// already list it.
    /// </summary>
    public override void OnBeginAbnormality(Player player, float duration, uint timestamp) =>
        Show(player, IsVisible(player, type, beginning: this, ending: null));

    public override void OnEndAbnormality(Player player, bool remainSameType)
    {
        base.OnEndAbnormality(player, remainSameType);
        // The ending buff is left out of the search even if a container still lists it. The next
        // policy in line then takes over, or the default if there is none.
        Show(player, IsVisible(player, type, beginning: null, ending: this));
    }

    protected override bool ActOn(in StBuffCast cast, Player target) => true;

    private static bool IsVisible(Player player, EBuffType type, BuffTask? beginning, BuffTask? ending)
    {
        BuffTask? policy = null;
        foreach (var container in player.AbnormalityContainers)
        {
            foreach (var buff in container.Buffs)
            {
                // The strict comparison lets the first of several equals win: with priorities 5, 5
                // and 7 the third decides, with 5 and 5 the first. Buffs of the other policy type
                // are passed over, so the two displays don't affect each other.
                if (buff.Type == type && buff != ending && (policy == null || buff.Priority > policy.Priority))
                    policy = buff;
            }
        }
        // A beginning buff must outrank the present policy; with equal priority the older one
        // stays in force.
        if (beginning != null && (policy == null || beginning.Priority > policy.Priority))
            policy = beginning;
        // No policy gives null and a row without parameters gives 0. Both fall through to the last
        // case, so the default is visible. The answer depends on whose machine this runs on, as 1
        // asks for an ally and 2 for the local player.
        return policy?.Row?.Params.FirstOrDefault() switch
        {
            1 => player.CoreLogic!.GetTeamState(player.Team) == ETeamState.kAlly,
            2 => player.IsMe,
            3 => false,
            _ => true,
        };
    }

    /// <summary>
    /// One class serves two buff types, and the type given to the constructor picks which of the
    /// two displays is switched.
    /// </summary>
    private void Show(Player player, bool isVisible) => player.CoreLogic!.PushViewTask(type == EBuffType.kPlayerEffectVisibilityPolicy
        ? new PlayerViewSetBuffEffectVisibilityTask(player.UID, isVisible)
        : new PlayerViewSetHeadUpDisplayVisibilityTask(player.UID, isVisible));
}

/// <summary>Covers the player's view with smoke.</summary>
public sealed class FogBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kFog;

    public override void OnBeginAbnormality(Player player, float duration, uint timestamp)
    {
        if (!player.IsAI)
            player.CoreLogic!.PushViewTask(new PlayerViewSmokeShowTask(player.UID, timestamp));
    }

    public override void OnEndAbnormality(Player player, bool remainSameType)
    {
        base.OnEndAbnormality(player, remainSameType);
        // Hide the smoke for computer players, too: a computer may have taken over from a player whose connection was lost.
        if (!remainSameType)
            player.CoreLogic!.PushViewTask(new PlayerViewSmokeHideTask(player.UID));
    }

    /// <summary>
    /// The local player gets no lasting particle on their own figure; it is for the others to see.
    /// </summary>
    public override bool CanAttachMaintainParticle(Player player) => !player.IsMe;

    protected override bool ActOn(in StBuffCast cast, Player target) => cast.Caster != null;
}

/// <summary>Narrows the view of a player until they turn into a zombie.</summary>
public sealed class ZombieFogBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kZombieFog;

    public override void OnBeginAbnormality(Player player, float duration, uint timestamp)
    {
        // Two scales of two parameters each: the first at indexes 0 and 1, the second at 2 and 3.
        if (!player.IsAI)
            player.CoreLogic!.PushViewTask(new PlayerViewZombieFogShowTask(player.UID, GetScale(0), GetScale(2)));
    }

    public override void OnEndAbnormality(Player player, bool remainSameType)
    {
        base.OnEndAbnormality(player, remainSameType);
        if (!remainSameType)
            player.CoreLogic!.PushViewTask(new PlayerViewZombieFogHideTask(player.UID));
    }

    public override bool CanAttachMaintainParticle(Player player) => !player.IsMe;

    /// <summary>
    /// The fog is meant only for the time before the change, so it is given up as soon as the
    /// polymorph buff shows, whatever duration is left.
    /// </summary>
    public override EAbnormalityResult Update(float timeDelta, Player player)
    {
        if (!player.HasZombiePolymorphBuff)
            return EAbnormalityResult.kNone;
        CanRemoveAll = true;
        return EAbnormalityResult.kForceEndAllContainer;
    }

    protected override bool ActOn(in StBuffCast cast, Player target) => cast.Caster != null;

    /// <summary>
    /// Parameters are thousandths, so 1500 and 800 give (1.5, 0.8). Both must be present: index 2
    /// needs a row of at least four, and a shorter one gives the neutral scale (1, 1).
    /// </summary>
    private Vector2 GetScale(int index) => Row!.Params.Length > index + 1 ? new Vector2(Param(index), Param(index + 1)) / 1000 : Vector2.One;
}

/// <summary>Shows the zombies the way to the player, until the player turns into a zombie, too.</summary>
public sealed class ZombieTargetNavigationVisiblityBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kZombieTargetNavigationVisible;

    public override void OnBeginAbnormality(Player player, float duration, uint timestamp) =>
        player.CoreLogic!.Events.SendEvent(new TargetNavigationChangedEventData(player.UID, Param(0), Include: true));

    public override void OnEndAbnormality(Player player, bool remainSameType)
    {
        base.OnEndAbnormality(player, remainSameType);
        // The player's UID is enough to say who is taken off the navigation, so the parameter is
        // sent as 0.
        player.CoreLogic!.Events.SendEvent(new TargetNavigationChangedEventData(player.UID, 0, Include: false));
    }

    /// <summary>
    /// Ends the whole container, not only this buff, so anything else in it goes too.
    /// </summary>
    public override EAbnormalityResult Update(float timeDelta, Player player) =>
        player.HasZombiePolymorphBuff ? EAbnormalityResult.kForceEndAllContainer : EAbnormalityResult.kNone;

    protected override bool ActOn(in StBuffCast cast, Player target) => true;
}

/// <summary>
/// Hides the player when the buff is applied, in ActOn, and shows them again in OnEndAbnormality.
/// </summary>
public sealed class HideBuffTask : BuffTask
{
    public override EBuffType Type => EBuffType.kHide;

    public override void OnEndAbnormality(Player player, bool remainSameType)
    {
        // While another hiding buff remains, the player must stay hidden, so only the last one to
        // end makes them visible.
        if (!remainSameType)
            player.CoreLogic!.PushViewTask(new PlayerViewChangeVisibleTask(player.UID, true));
        base.OnEndAbnormality(player, remainSameType);
    }

    protected override bool ActOn(in StBuffCast cast, Player target)
    {
        cast.World.PushViewTask(new PlayerViewChangeVisibleTask(target.UID, false));
        return true;
    }
}

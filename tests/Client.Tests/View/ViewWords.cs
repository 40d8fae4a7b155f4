/*
 * Turns what a view shows of one player into named values, so that two views can be compared entry
 * by entry. Most values come from the player's own view, others from the charges, pets, fog and
 * effects of the match view, and a few straight from the simulated player.
 */
using Kiv.Client.Match;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;

namespace Kiv.Client.Tests.View;

/// <summary>
/// Describes in words what a view shows of a player. The position is left out, since a player who walks against a
/// wall may stand at another place in each view.
/// </summary>
internal static class ViewWords
{
    public static Dictionary<string, object?> Of(MatchView view, Player player)
    {
        // The player must already be in the view, or the first entry below fails on null.
        var shown = view.Players.Find(player.UID)!;
        // A dead, standing or skywalking player is given the state kWalk, so these do not count as
        // differences. Effects are sorted by id, which makes their playing order irrelevant, and a
        // player without a pet has null there.
        return new()
        {
            ["visible"] = shown.IsVisible, ["alpha"] = shown.Alpha, ["sight"] = shown.CurrentTransparentState, ["gone"] = shown.IsGone,
            ["sign"] = shown.Sign.IsShown, ["sign hidden"] = shown.Sign.IsHidden, ["buffs hidden"] = shown.Buffs.IsHidden, ["harm"] = shown.Buffs.HasBad,
            ["disguise"] = shown.Disguise != null, ["size"] = shown.Growth.Value, ["bubble"] = shown.Figure.IsBubble, ["hunter"] = shown.Figure.IsHunter,
            ["cloud"] = shown.Figure.IsOnCloud, ["ride"] = shown.Figure.Vehicle != null, ["trap"] = shown.Trap.IsActive,
            ["charge"] = view.Charges.PoseOf(shown), ["held"] = !shown.IsDead && shown.Motion.IsHeld, ["glow"] = shown.Glow.IsMarked,
            ["state"] = shown.IsDead || shown.Figure.State is EPlayerAnimState.kStand or EPlayerAnimState.kSkywalk
                ? EPlayerAnimState.kWalk : shown.Figure.State,
            ["figure"] = shown.Figure.Root.ActiveSelf, ["pet"] = view.Pets.Find(player.UID)?.Mesh.Object.ActiveSelf,
            ["fog"] = !view.Fog.Shows(new(-50, -50)), ["super"] = player.SuperSkillId, ["speed"] = player.Speed,
            ["effects"] = string.Join(' ', view.Effects.Playing
                .Where(effect => !effect.IsStopped && effect.Owner == shown && effect.Id is not (EEffect.Footdust or EEffect.SaveBonusDust))
                .Select(effect => effect.Id).Order()),
        };
    }
}

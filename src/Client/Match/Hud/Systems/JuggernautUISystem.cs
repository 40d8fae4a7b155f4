using Kiv.Simulation.Players;
using Kiv.Tables.Guides;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// Shows which player is the juggernaut, and how long they have been it. Every juggernaut match has this part, although no
/// table row lists it.
/// </summary>
public sealed class JuggernautUISystem : GameUISystem
{
    private uint? _holder;
    private float _since;
    private int _tenths;

    public override void Update(float delta)
    {
        // Before the start, the clock of a match that the user joins late isn't set yet.
        var holder = Core.HasStarted ? Core.GetPlayerByUID(Core.CurrentRezozeroPlayerUID) : null;
        Info.JuggernautActive.Value = IsActivated && holder != null;
        if (holder?.UID != _holder)
            (_holder, _since, _tenths) = (holder?.UID, StartOf(holder), -1);
        var tenths = (int)((Core.CurrentTime - _since) * 10);
        if (holder == null || tenths == _tenths)
            return;
        _tenths = tenths;
        Info.JuggernautInfo.Value = I18N.Format("INGAMEUI:WORD_JUGGERNAUT", Token.GetName(holder), tenths / 600, tenths % 600 / 10, tenths % 10);
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row) { }

    /// <summary>Returns when the player became the juggernaut. That can be long before the user has joined the match.</summary>
    private float StartOf(Player? holder) =>
        holder?.AbnormalityContainers.Find(static buffs => buffs.HasAbnormalityType(EBuffType.kPolymorph))?.StartTimestamp.MsToSec() ?? Core.CurrentTime;
}

using System.Numerics;
using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>
/// Shows which other player is the juggernaut, and where they are. Every juggernaut match has this part, although no table row lists it.
/// </summary>
public sealed class JuggernautUISystem : GameUISystem
{
    private uint? _holder;

    public override void Update(float delta)
    {
        var holder = Core.GetPlayerByUID(Core.CurrentRezozeroPlayerUID);
        Info.JuggernautActive.Value = IsActivated && holder is { IsMe: false };
        if (holder?.UID == _holder)
            return;
        _holder = holder?.UID;
        if (holder == null)
            return;
        Info.JuggernautInfo.Value = I18N.Format("INGAMEUI:WORD_JUGGERNAUT", Token.GetName(holder));
        if (IsActivated)
            SoundClipController.Instance.PlayFXClip("flag-taken");
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row) => Token.View.Guides.Others[this] = (GetPlace, Pictures.Hud("crown"), null);

    private Vector2? GetPlace() => _holder is { } uid ? Token.View.Players.Find(uid)?.Motion.Position : null;
}

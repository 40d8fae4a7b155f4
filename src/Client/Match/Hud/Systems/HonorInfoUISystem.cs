/*
 * Honours reach this system as events, which a handler puts into a queue. Update takes the next
 * one when the time of the last has run out, and Show fills the model and restarts the time.
 * Pushes of the server are sent on as the same event, so they take this path too.
 */
using Kiv.Engine.Drawing;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Guides;
using R3;

namespace Kiv.Client.Match;

/// <summary>
/// Shows the honours that players earn, one after another. The server awards them. Without a server, or if the row's flag is set, this
/// client awards them.
/// </summary>
[HudSystem(EGameUISystemType.kHonorInfo)]
public sealed class HonorInfoUISystem : GameUISystem
{
    private const float Seconds = 2;

    /// <summary>
    /// Honours wait here in order of arrival. Three that arrive together take about six seconds to
    /// show.
    /// </summary>
    private readonly Queue<(Player Player, HonorTable.HonorData Honor)> _waiting = new();
    private ProxyData_HonorView _model = null!;
    private float _left;

    public override void Update(float delta)
    {
        _left -= delta;
        // The time is checked first, because TryDequeue removes the entry and an honour would be
        // lost if it couldn't be shown yet.
        if (_left <= 0 && _waiting.TryDequeue(out var next))
            Show(next.Player, next.Honor);
        _model.HonorActive.Value = IsActivated && _left > 0;
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        _model = Info.HonorUIHolder.Open<ProxyData_HonorView>();
        Listen<HonerAchieveEventData>(OnHonorPublished);
        // Only the first flag counts: [true, false] matches, while [false, true] and an empty list
        // don't.
        if (row.Flags is [true, ..] || Token.Server == null)
        {
            Hold(new LocalHonorProvider(Core));
            // Leaves before the subscription below, so that the server's honours aren't announced
            // next to the local ones.
            return;
        }
        Hold(Token.Server.Honors.Subscribe(push =>
        {
            foreach (var honor in push.achieve_honors)
                Core.Events.SendEvent(new HonerAchieveEventData(honor, push.user_id, push.ts));
        }));
    }

    private void OnHonorPublished(HonerAchieveEventData achieved)
    {
        // An unknown player or an honour without a table row is skipped here, so Show can rely on
        // both.
        if (Core.GetPlayerByUID(achieved.PlayerID) is { } player && HonorTable.GetTableRow(achieved.HonorID) is { } honor)
            _waiting.Enqueue((player, honor));
    }

    private void Show(Player player, HonorTable.HonorData honor)
    {
        var (colors, color) = (GraphicConstant.Instance, Token.GetColor(player));
        // Any team state other than opponent gets the ally colours.
        var name = Core.GetTeamState(player.Team) == ETeamState.kOpponent ? colors.EnemyNicknameColor : colors.AllyNicknameColor;
        _model.HonorProfileImage.Value = Pictures.Head(player.CharacterType, color);
        _model.HonorProfileFrameImage.ColorValue = colors.TeamCharacterMeshColors[color].MainColor;
        _model.HonorProfileNickname.Value = Token.GetName(player);
        _model.HonorProfileNickname.ColorValue = name.FontColor;
        _model.HonorProfileNickname.OutlineColorValue = name.OutlineColor;
        _model.HonorText.Value = I18N.Get(honor.NameKey);
        _model.HonorIconImage.Value = JOVResources.Load<Sprite>(honor.IconPath);
        _left = Seconds;
    }
}

public sealed class ProxyData_HonorView : ProxyData
{
    public readonly BoolField HonorActive = new();
    public readonly SpriteField HonorProfileImage = new();
    public readonly SpriteField HonorProfileFrameImage = new();
    public readonly StringField HonorProfileNickname = new();
    public readonly SpriteField HonorIconImage = new();
    public readonly StringField HonorText = new();
}

using System.Numerics;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Projectiles;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>
/// Draws a decoy that looks like its owner trapped in a bubble. Rivals and spectators can't see the difference. Friends can, because the
/// decoy doesn't call for help.
/// </summary>
public sealed class CharacterBomb : IDisposable
{
    private readonly MatchView _view;
    private readonly SkillTileObject _bomb;
    private readonly NameTag _name;
    private readonly WorthSign _worth;

    public CharacterBomb(MatchView view, SkillTileObject bomb)
    {
        (_view, _bomb) = (view, bomb);
        _name = new NameTag(view, bomb.Owner, view.Players.Sprites);
        _worth = new WorthSign(view, bomb.Owner, view.Players.Sprites);
        var worn = view.Players.Find(bomb.Owner.UID)?.Figure.Worn ?? [];
        Figure = new PlayerFigure(view, bomb.Owner, PlayerFigure.Create(bomb.Owner.CharacterType, worn)) { Scale = PlayerView.TrappedScale };
        Figure.Play(EPlayerAnimState.kLock);
        Bubble = new InBubbleEffectHandler(view.Core.CurrentGameMode.CheckNeedFillBubbleUp());
        var seconds = MathF.Max(0.001f, bomb.LeftTime);
        Bubble.StartEffect(() => bomb.LeftTime / seconds);
    }

    public PlayerFigure Figure { get; }
    public InBubbleEffectHandler Bubble { get; }

    /// <summary>True if the owner's name and a call are shown, as at a player who is really trapped.</summary>
    public bool IsConvincing => _view.Eyes == null || _view.IsRival(_bomb.Owner);

    private Vector2 Place => _bomb.Coordinate.Center;

    public void Update(float delta)
    {
        Bubble.Update(delta);
        _name.Update();
        _worth.Update(delta);
        Figure.Root.ActiveSelf = _view.Bubbles.Shows(_bomb);
        Figure.Paint(1, 1, Color.Clear, Color.Clear, _view.OutlineOf(_bomb.Owner), hasShadow: false);
        Figure.Update(delta, new Vector3(Place + PlayerView.TrappedFeet + new Vector2(0, Bubble.Bob), Depth.Walker(Place.Y)), StFacingAngle.Down);
    }

    public void Draw(in Painter painter)
    {
        if (!Figure.Root.ActiveSelf)
            return;
        Bubble.Draw(painter, Place, Depth.Walker(Place.Y));
        if (!IsConvincing || !_view.Players.ShowsSigns || !_view.Fog.Shows(Place))
            return;
        var name = Place + new Vector2(0, PlayerSign.NameY + 0.1f);
        _name.Draw(painter, name);
        var call = name + new Vector2(0, PlayerSign.LineHeight);
        _view.Players.Sprites.DrawTouchCall(painter, call, isFriend: false, _view);
        _worth.Draw(painter, call + new Vector2(0, PlayerSign.TouchCallHeight));
    }

    public void Dispose() => Figure.Root.Destroy();
}

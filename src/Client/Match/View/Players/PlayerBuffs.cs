using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// Shows the effects of skills and items on a player. Icons of good effects circle around the player, those of bad effects are above the
/// player's head.
/// </summary>
public sealed class PlayerBuffs(MatchView view, PlayerView shown)
{
    /// <summary>How fast the icons move to make room for a new one, in radians per second.</summary>
    private const float GlideSpeed = 5.2f;

    private readonly HashSet<int> _effects = [];
    private readonly HashSet<int> _buffs = [];
    private readonly List<int> _kept = [];
    private readonly List<CirclingIcon> _good = [];
    private readonly List<Sprite> _bad = [];
    private float _turn;
    private bool _wereHidden;

    /// <summary>
    /// True while a skill hides the icons. If several skills hide them, the match sets this again when one of them begins or ends.
    /// </summary>
    public bool IsHidden { get; set; }

    public bool HasBad => _bad.Count > 0 && !AreHidden;

    /// <summary>Icons would also reveal a rival who is disguised as a block.</summary>
    private bool AreHidden => IsHidden || (shown.Disguise != null && view.IsRival(shown.Player));

    public void Update(float delta)
    {
        _turn += delta * MathF.Tau / MathF.Max(0.1f, GraphicConstant.Instance.BuffEffectConfig.BuffAroundInterval);
        for (var i = 0; i < _good.Count; i++)
            _good[i].Angle += Math.Clamp(i * MathF.Tau / _good.Count - _good[i].Angle, -GlideSpeed * delta, GlideSpeed * delta);
        var areHidden = AreHidden;
        if (!shown.Player.TryGetAbnormalityViewData(_effects, _buffs) && areHidden == _wereHidden)
            return;
        _wereHidden = areHidden;
        foreach (var effect in _kept)
            if (!_effects.Contains(effect))
                shown.StopEffect((EEffect)effect);
        _kept.Clear();
        _kept.AddRange(_effects);
        foreach (var effect in _kept)
            shown.Keep((EEffect)effect, !areHidden);

        _good.RemoveAll(icon => !_buffs.Contains(icon.Buff));
        _bad.Clear();
        foreach (var id in _buffs)
        {
            var row = SkillBuffTable.GetTableRow(id);
            if (view.Art.Picture(row.GetIconSprite(view.Art.Theme) ?? "") is not { } icon)
                continue;
            if (!row!.IsGoodBuff)
                _bad.Add(icon);
            else if (!_good.Exists(known => known.Buff == id))
                Lead(new CirclingIcon(id, icon));
        }
    }

    public void Draw(in Painter painter, Vector2 at, float z)
    {
        if (AreHidden)
            return;
        var config = GraphicConstant.Instance.BuffEffectConfig;
        var radius = config.BuffAroundRadius;
        var tilt = MathF.Sin(float.DegreesToRadians(shown.Player.Riding.RotX));
        for (var i = 0; i < _good.Count; i++)
        {
            // On foot, the ring is seen from above. On a vehicle, it leans with the rider.
            var (sin, cos) = MathF.SinCos(_turn + _good[i].Angle);
            var place = at + new Vector2(-radius * sin, 0.1f + tilt * radius * cos);
            painter.Put(_good[i].Picture, place, z, cos > 0 ? 3 : -3, config.BuffIconScaleSize);
        }
    }

    /// <summary>Adds an icon in front of the player. The others begin where they are now.</summary>
    private void Lead(CirclingIcon icon)
    {
        foreach (var other in _good)
            other.Angle = (other.Angle + _turn) % MathF.Tau;
        _turn = 0;
        _good.Insert(0, icon);
    }

    /// <summary>Draws the icons of bad effects in a row above the player's head.</summary>
    public void DrawBad(in Painter painter, Vector2 middle)
    {
        var size = GraphicConstant.Instance.BuffEffectConfig.DebuffIconSize / 100;
        for (var i = 0; i < _bad.Count; i++)
            painter.Put(_bad[i], middle + new Vector2((i - (_bad.Count - 1) / 2f) * 0.85f * size, 0), Depth.Signs, 2, size);
    }

    private sealed class CirclingIcon(int buff, Sprite picture)
    {
        public int Buff => buff;
        public Sprite Picture => picture;

        /// <summary>The position on the ring, as an angle behind the newest icon.</summary>
        public float Angle { get; set; }
    }
}

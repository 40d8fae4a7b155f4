using System.Numerics;
using Kiv.Client.Match;
using Kiv.Engine.Text;

namespace Kiv.Client.MonsterMode;

/// <summary>A unit's health bar. The hero's bar also shows the numbers.</summary>
public sealed class MMOverHeadView(bool showsNumbers)
{
    public static readonly Color NormalDamageColor = Color.White;
    public static readonly Color CriticalDamageColor = Color.Parse("#FF5C6C");
    public static readonly Color PoisonDamageColor = Color.Parse("#B6F04A");
    public static readonly Color LighteningDamageColor = Color.Parse("#FFD23F");
    public static readonly Color HealColor = Color.Parse("#5BE07B");
    public static readonly Color LevelUpColor = Color.Parse("#FFE98A");

    private const float HPTransDuration = 0.08f;
    private const float EmptySeconds = 0.2f;
    private const float LeastShare = 0.04f;

    private static readonly Color Well = Color.Parse("#2C2468E0");

    /// <summary>The colours of the bar. The index is the result of <see cref="DangerOf"/>.</summary>
    private static readonly Color[] Colors = [HealColor, LighteningDamageColor, CriticalDamageColor];

    private readonly TextLayout? _numbers = showsNumbers ? new() { Align = TextAlign.Center, Style = NameTag.Style with { Size = 0.22f } } : null;
    private (int HP, int MaxHP) _shown = (-1, 1);
    private float _shareBefore;
    private float _sinceChange;

    private float Share => ShareOf(_shown.HP, _shown.MaxHP);

    /// <summary>The filled share of the bar. The bar looks empty only if the unit has no health left.</summary>
    public static float ShareOf(int hp, int maxHP) => hp <= 0 ? 0 : Math.Clamp((float)hp / maxHP, LeastShare, 1);

    /// <param name="share">The share of the health that is left.</param>
    /// <returns>0 for at least half of the health, 1 for at least a fifth, and 2 for less.</returns>
    private static int DangerOf(float share) => share >= 0.5f ? 0 : share >= 0.2f ? 1 : 2;

    public void Update(float delta, int hp, int maxHP)
    {
        _sinceChange += delta;
        if (_shown == (hp, Math.Max(1, maxHP)))
            return;
        _shareBefore = _shown.HP < 0 ? 1 : Share;
        _sinceChange = 0;
        _shown = (hp, Math.Max(1, maxHP));
        _numbers?.Text = $"{hp}/{maxHP}";
    }

    public void Draw(in Painter painter, Vector2 at)
    {
        if (_shown.HP <= 0 && _sinceChange >= EmptySeconds)
            return;
        var size = _numbers == null ? new Vector2(0.76f, 0.09f) : new Vector2(1.1f, 0.13f);
        var part = MathF.Min(1, _sinceChange / HPTransDuration);
        var bar = Rect.Around(at, size);
        var color = Color.Lerp(Colors[DangerOf(_shareBefore)], Colors[DangerOf(Share)], part);
        painter.Fill(Rect.Around(at, size + new Vector2(0.06f)), Well, Depth.Signs);
        painter.Fill(bar with { Width = size.X * float.Lerp(_shareBefore, Share, part) }, color, Depth.Signs, 1);
        if (_numbers != null)
            painter.Write(_numbers, at + new Vector2(0, 0.19f));
    }
}

using System.Numerics;
using Kiv.Engine.Drawing;

namespace Kiv.Client.Match;

/// <summary>Shows the icon of a skill that a player has just used.</summary>
internal sealed class SkillCall(PlayerSprites sprites)
{
    private const float Seconds = 1.3f, PopSeconds = 0.2f;

    private Sprite? _picture;
    private float _age = Seconds;

    public void Show(int skillId) => (_picture, _age) = (Pictures.Skill(skillId), 0);

    public void Update(float delta) => _age += delta;

    public void Draw(in Painter painter, Vector2 at)
    {
        if (_age >= Seconds || _picture == null)
            return;
        var size = JOVEasing.BackOut(MathF.Min(PopSeconds, MathF.Min(_age, Seconds - _age)), 0, 1, PopSeconds);
        painter.Put(sprites.SkillReady, at, Depth.Signs, 4, 1.7f * size);
        painter.Put(_picture, at, Depth.Signs, 5, 0.45f * size / _picture.Size.Y);
    }
}

/*
 * Shows the picture of a skill, on request with its name, and fades it out; Show sets the age to
 * zero, Update advances it and Draw derives size and opacity from it.
 */
using System.Numerics;
using Kiv.Client.Hud;
using Kiv.Client.View.Map;
using Kiv.Client.View.Players;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Text;
using Kiv.Tables.Skills;
using Kiv.Tables.Texts;

namespace Kiv.Client.View.Signs;

/// <summary>The sign of a skill that was just used.</summary>
internal sealed class SkillCall(PlayerSprites sprites)
{
    private const float Seconds = 1.3f;

    private readonly TextLayout _name = new() { Align = TextAlign.Center, Style = NameTag.Style with { Size = 0.26f } };
    private Sprite? _picture;
    /// <summary>
    /// Starts at the full time, so that nothing is drawn before the first Show.
    /// </summary>
    private float _age = Seconds;

    public void Show(int skillId, bool withName)
    {
        // A skill without a row in either table leaves the running sign and its age as they are.
        if (SkillTable.GetTableRow(skillId) is { } skill && SkillDescriptionTable.GetTableRow(skill.SkillDescriptionID) is { } description)
            (_picture, _name.Text, _age) = (Pictures.Skill(skillId), withName ? I18N.Get(description.Name) : "", 0);
    }

    public void Update(float delta) => _age += delta;

    public void Draw(in Painter painter, Vector2 at)
    {
        if (_age >= Seconds || _picture == null)
            return;
        var size = _age < 0.25f ? JOVEasing.BackOut(_age, 0.3f, 0.7f, 0.25f) : 1;
        // Opaque for the first second, then fading: at 1.15 s it is 0.5.
        var alpha = Math.Clamp((Seconds - _age) / 0.3f, 0, 1);
        painter.Put(sprites.SkillReady, at, Depth.Signs, 4, 2.1f * size, alpha: alpha);
        painter.Put(_picture, at, Depth.Signs, 5, 0.56f * size / _picture.Size.Y, alpha: alpha);
        painter.Write(_name, at + new Vector2(0, 0.56f), alpha);
    }
}

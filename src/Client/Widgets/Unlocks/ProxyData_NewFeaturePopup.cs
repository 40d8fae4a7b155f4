/*
 * Fills an unlock popup from the contents unlock table: SetContent looks up the entry for a type
 * and id, writes its texts, and lets the type decide which message and which of two icons appear.
 */
using Kiv.Engine.Drawing;
using static Kiv.Tables.Economy.ContentsUnlockTable;

namespace Kiv.Client.Widgets;

/// <summary>Announces a feature or basic skill that the player has just unlocked. The template is <c>UI/Widgets/Unlocks/new</c>.</summary>
public sealed class ProxyData_NewFeaturePopup : ProxyData
{
    public readonly StringField MessageString = new(), ContentNameString = new(), DescriptionString = new(), TitleLabelString = new();
    public readonly BoolField SkillIconActive = new(), SupskillFrameActive = new(), CharacterIconActive = new();
    public readonly SpriteField SkillIconSprite = new(), CharacterIconSprite = new();
    public readonly ButtonField Confirm = new();

    public void SetContent(EContentType type, int id)
    {
        TitleLabelString.Value = I18N.Get("OPEN:MSG_NEW_FUNCTION");
        SupskillFrameActive.Value = false;
        // Without an entry only the title and the hidden frame have been set, so the other fields
        // keep whatever they held before.
        if (GetDefault().GetContentsUnlock(type, id) is not { } content)
            return;
        ContentNameString.Value = I18N.Get(content.Name);
        DescriptionString.Value = I18N.Get(content.ContentsDescrption);
        // Other types end with name and description; message, sprites and icon flags stay
        // untouched.
        if (type is not (EContentType.kSkill or EContentType.kContents))
            return;
        var isSkill = type == EContentType.kSkill;
        MessageString.Value = I18N.Get(isSkill ? "OPEN:MSG_NEW_BASIC_SKILL" : "OPEN:MSG_NEW_CONTENTS");
        (isSkill ? SkillIconSprite : CharacterIconSprite).Value = JOVResources.Load<Sprite>(content.Spritepath);
        (SkillIconActive.Value, CharacterIconActive.Value) = (isSkill, !isSkill);
    }
}

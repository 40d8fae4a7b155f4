/*
 * Holds the anchors and switches of a character's stand, and creates two helpers on first use: a
 * decoration that works on this model, and a slot set for code that expects that type. Both are
 * kept, so repeated calls return the same object.
 */
namespace Kiv.Client.Widgets;

/// <summary>A character on a stand, with bubble and pet. The template is <c>UI/Widgets/Slot/stand</c>, and can have any size.</summary>
public sealed class ProxyData_GameControl_PlayerSlot_DecorationSet : ProxyData
{
    public const string KEY_CHARACTER_ANC_ANIM_STAND = "Stand", KEY_CHARACTER_ANC_ANIM_WALK = "Walk";

    public readonly BoolField ActiveRoot = new(), ActiveBasicFoothold = new(), ActiveBasicFootholdEnabled = new(), ActiveBasicFootholdDisabled = new(),
        ActiveOwnFoothold = new(), ActivePetAnc = new();
    public readonly ObjectAnchorField CharacterAnc = new(), BalloonAnc = new(), PetAnc = new(), OwnFootholdAnc = new();
    public readonly AnimatorField CharacterAncAnimator = new();
    public readonly JOVRectTransformField PetPlace = new();

    private CharacterDecoration? _decoration;
    private CommonProxySets.CharacterSlotSet? _characterSlotSet;

    public CharacterDecoration GetDecoration() => _decoration ??= new CharacterDecoration(this);

    /// <summary>
    /// The set receives the same field objects, not copies, so a value written through it also
    /// changes this model.
    /// </summary>
    public CommonProxySets.CharacterSlotSet GetCharacterSlotSet() => _characterSlotSet ??= new()
    {
        ActiveRoot = ActiveRoot,
        CharacterAnc = CharacterAnc,
        BalloonAnc = BalloonAnc,
        PetAnc = PetAnc,
        ActivePetAnc = ActivePetAnc,
        ActiveBasicFoothold = ActiveBasicFoothold,
        ActiveOwnFoothold = ActiveOwnFoothold,
        OwnFootholdAnc = OwnFootholdAnc,
    };

    /// <summary>
    /// Destroys the decoration only if one was requested. Clearing the field keeps a second call
    /// from destroying it twice.
    /// </summary>
    protected override void OnDestroy()
    {
        _decoration?.Destroy();
        _decoration = null;
    }
}

using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Figures;

/// <summary>
/// An invisible area for screens whose character stands in the background, where the pointer can't reach it. Dragging inside the area turns
/// that character.
/// </summary>
[TemplateKind("previewinput")]
public sealed class PreviewCharacterController : Graphic, IBeginDrag, IDrag, IEndDrag, IUpdate
{
    private readonly MeshTurner _turner = new();
    private MeshUIInputter? _inputter;

    public PreviewCharacterController() => IsHit = true;

    public enum PreviewType { None, BubblePassPreview, ShopCostumePreview, BasicCostumePreview }

    [Authored("type")] public PreviewType Type { get; set; }

    public void OnBeginDrag(PointerEvent pointer)
    {
        // Finds the character again for each drag, because trying on clothes for another character replaces it.
        var character = FindCharacter();
        _inputter = character?.Object.FindAbove<MeshUIInputter>();
        _turner.Begin(_inputter == null ? character : null, pointer.Position.X);
        _inputter?.OnBeginDrag(pointer);
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (_inputter.IsAlive())
            _inputter.OnDrag(pointer);
        else
            _turner.Drag(pointer.Position.X);
    }

    public void OnEndDrag(PointerEvent pointer)
    {
        if (_inputter.IsAlive())
            _inputter.OnEndDrag(pointer);
        else
            _turner.End(pointer.Position.X);
    }

    public void Update() => _turner.Update();

    private JOVMeshCharacter? FindCharacter()
    {
        UISlotType? slot = Type switch
        {
            PreviewType.BubblePassPreview => UISlotType.kBackground_BubblePass_CharacterSlot,
            PreviewType.ShopCostumePreview => UISlotType.kBackground_Shop_CharacterSlot,
            PreviewType.BasicCostumePreview => UISlotType.kBackground_Preview_CharacterSlot,
            _ => null,
        };
        return slot == null ? null : KivUIs.Instance.GetSlotFromAllBones(slot.Value)?.Object.Find<JOVMeshCharacter>();
    }
}

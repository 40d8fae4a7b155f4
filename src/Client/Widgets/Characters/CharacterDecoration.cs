using Kiv.Client.Figures;
using Kiv.Tables.Characters;
using Kiv.Tables.Config;
using Kiv.Tables.Items;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.Widgets;

/// <summary>
/// A character in the interface, with their costume. This object owns the character, pet, bubble and foothold that it shows in a template.
/// </summary>
/// <param name="proxy">The places in the template. If null, the character exists but isn't shown.</param>
public sealed class CharacterDecoration(CommonProxySets.CharacterSlotSet? proxy)
{
    public const int DEFAULT_ID = 0;
    private const int DefaultPictureSide = 512;

    private static readonly EPartsEquipRegion[] WornRegions =
    [
        EPartsEquipRegion.kBody, EPartsEquipRegion.kBodyRear, EPartsEquipRegion.kEffect, EPartsEquipRegion.kHead, EPartsEquipRegion.kHeadFront,
        EPartsEquipRegion.kHeadTop, EPartsEquipRegion.kProps,
    ];

    private JOVMeshCharacter? _character;
    private SceneObject? _balloon, _foothold;
    private int[] _configuredBalloonIDs = [];

    public CharacterDecoration(ProxyData_GameControl_PlayerSlot_DecorationSet set) : this(set.GetCharacterSlotSet()) { }

    public JOVMeshPet? Pet { get; set; }

    /// <summary>The key in <see cref="ConfigGlobalTable"/> that limits the pixels of the character's picture. By default there is no limit.</summary>
    public string PictureSideKey { get; set; } = "";

    public bool Enable
    {
        set => proxy?.ActiveRoot.Value = value;
    }

    /// <summary>Shows a character with their costume, bubbles and pet, and optionally in the colour of a team.</summary>
    public void Show(int characterId, IEnumerable<int> partIds, IEnumerable<int>? balloonIds = null, int? petId = null, int? teamColor = null)
    {
        Enable = true;
        if (GetcharacterID() != characterId)
            ChangeCharacter(characterId);
        if (_character != null)
            SetTeamColor(teamColor ?? _character.DefaultColor);
        EquipParts(partIds);
        SetBalloons(balloonIds);
        SetPet(petId);
    }

    // ---- Character

    public JOVMeshCharacter? GetCharacter() => _character;

    public int GetcharacterID() => _character?.ID ?? DEFAULT_ID;

    /// <summary>Does nothing if a character already exists.</summary>
    public void CreateCharacter(int characterId)
    {
        if (_character == null)
            BindCharacter(JOVMeshCreator.Instance.CreateCharacter(characterId));
    }

    /// <summary>Replaces the character. The new one appears with its entrance animation and without a costume.</summary>
    public void ChangeCharacter(int characterId)
    {
        ReturnCharacter()?.Object.Destroy();
        if (JOVMeshCreator.Instance.CreateCharacter(characterId) is not { } mesh)
            return;
        mesh.SetTeamColor(mesh.DefaultColor);
        mesh.SetAnimations(JOVMeshCharacter.EAnimationPreset.kLobby, JOVMeshCharacter.EAnimationPreset.kEmotion);
        BindCharacter(mesh);
        mesh.PlayAnimation(JOVMeshCharacter.EState.kSpawn);
    }

    /// <summary>Shows this character. The previous one isn't destroyed, so call <see cref="ReturnCharacter"/> first and keep it.</summary>
    public void BindCharacter(JOVMeshCharacter? mesh)
    {
        if (mesh == null)
            return;
        _character = mesh;
        mesh.SetShadow(JOVPartedMesh.EShadowType.kUI);
        mesh.SetPictureSide(PictureSideKey == "" ? 0 : ConfigGlobalTable.GetInt(PictureSideKey, DefaultPictureSide));
        proxy?.CharacterAnc.SetObject(mesh);
    }

    public bool SetCharacetrFromStorage(string key)
    {
        if (!MeshesStorage.Instance.IsStored(key))
            return false;
        BindCharacter(MeshesStorage.Instance.PopMesh(key) as JOVMeshCharacter);
        return true;
    }

    /// <summary>Gives the character back to the caller without destroying it.</summary>
    public JOVMeshCharacter? ReturnCharacter()
    {
        var character = _character;
        _character = null;
        return character;
    }

    public void PlayAnimation(JOVMeshCharacter.EState state) => _character?.PlayAnimation(state);

    public void SetDefaultAnimation(JOVMeshCharacter.EState state) => _character?.SetDefaultAnimation(state);

    public void SetMeshAnimationPreset(params IEnumerable<JOVMeshCharacter.EAnimationPreset> presets) => _character?.SetAnimations(presets);

    public void SetTeamColor(int teamIndex) => _character?.SetTeamColor(teamIndex);

    // ---- Costume, foothold and bubbles

    /// <summary>Replaces all costume parts and the foothold. For bubbles, use <see cref="SetBalloons"/>.</summary>
    public void EquipParts(IEnumerable<int> itemIds)
    {
        foreach (var region in WornRegions)
            _character?.RemoveItem(region);
        SetFoothold(DEFAULT_ID);
        foreach (var id in itemIds)
            EquipPart(id);
        proxy?.CharacterAnc.RefreshOrders();
    }

    public void EquipPart(int itemId)
    {
        if (ItemTable.GetTableRow(itemId) is not { } item || !item.IsPartsItem() || item.CheckBalloonItem())
            return;
        if (item.Type3 == (int)EPartsEquipRegion.kFootHold)
        {
            SetFoothold(itemId);
        }
        else if (_character != null && JOVMeshCreator.Instance.CreateItemResource(itemId) is { } part)
        {
            _character.AddItem(part);
            proxy?.CharacterAnc.RefreshOrders();
        }
    }

    public void RemovePart(EPartsEquipRegion region)
    {
        if (region == EPartsEquipRegion.kFootHold)
            SetFoothold(DEFAULT_ID);
        else if (region == EPartsEquipRegion.kBubble)
            SetBalloons([DEFAULT_ID]);
        else
            _character?.RemoveItem(region);
    }

    public void SetFoothold(int itemId)
    {
        _foothold?.Destroy();
        _foothold = proxy == null ? null : UIResourceWrapper.CreateFootholdUI(itemId);
        proxy.SetFoothold(_foothold);
    }

    /// <summary>If the ids are the same as before, the bubbles continue their sequence.</summary>
    public void SetBalloons(IEnumerable<int>? balloonIds)
    {
        int[] ids = [.. balloonIds ?? []];
        if (_balloon.IsAlive() && ids.SequenceEqual(_configuredBalloonIDs))
            return;
        _balloon?.Destroy();
        _balloon = proxy == null ? null : UIResourceWrapper.CreateBalloonUI(ids);
        proxy?.BalloonAnc.SetObject(_balloon);
        _configuredBalloonIDs = ids;
    }

    /// <summary>Removes all bubbles, including the default one.</summary>
    public void RemoveBalloons()
    {
        _balloon?.Destroy();
        _balloon = null;
    }

    public bool GotoAndReplayBalloonRotation(int balloonId) => _balloon?.Get<MultiBalloonUIComponent>()?.GotoAndRestartPlay(balloonId) == true;

    // ---- Pet

    public void SetPet(int? petId)
    {
        if (petId is null or DEFAULT_ID)
        {
            Pet?.Object.Destroy();
            Pet = null;
            DecidePetAnchorActive();
        }
        else if (PetTable.GetTableRow(petId.Value) != null)
        {
            var mesh = JOVMeshCreator.Instance.CreatePet(petId.Value);
            mesh.SetShadow(JOVPartedMesh.EShadowType.kUI);
            mesh.SetDefaultAnimation(JOVMeshPet.EState.kStand);
            mesh.PlayAnimation(JOVMeshPet.EState.kStand);
            BindPetMesh(mesh);
        }
    }

    public void BindPetMesh(JOVMeshPet? mesh)
    {
        if (mesh == null || mesh == Pet)
            return;
        Pet?.Object.Destroy();
        Pet = mesh;
        proxy?.PetAnc.SetObject(mesh);
        DecidePetAnchorActive();
    }

    public void DecidePetAnchorActive() => proxy?.ActivePetAnc.Value = Pet != null;

    /// <summary>Destroys everything that this object owns. The template then shows its basic foothold without a character.</summary>
    public void Destroy()
    {
        ReturnCharacter()?.Object.Destroy();
        SetPet(null);
        RemoveBalloons();
        _foothold?.Destroy();
        _foothold = null;
        proxy.SetFoothold(null);
    }
}

using Kiv.Client.Match;
using Kiv.Tables.Characters;
using Kiv.Tables.Items;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.Widgets;

/// <summary>A dressed character in the interface. It owns the mesh, pet, bubble and foothold that it puts into a template's anchors.</summary>
/// <param name="proxy">Without it the meshes are kept, but shown nowhere.</param>
public sealed class CharacterDecoration(CommonProxySets.CharacterSlotSet? proxy)
{
    public const int DEFAULT_ID = 0;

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

    public bool Enable
    {
        set => proxy?.ActiveRoot.Value = value;
    }

    /// <summary>All at once: the character, in a team's colour if one is given, with all that it wears and its pet.</summary>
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

    // ---- the character

    public JOVMeshCharacter? GetCharacter() => _character;

    public int GetcharacterID() => _character?.ID ?? DEFAULT_ID;

    /// <summary>Does nothing when there is one already.</summary>
    public void CreateCharacter(int characterId)
    {
        if (_character == null)
            BindCharacter(JOVMeshCreator.Instance.CreateCharacter(characterId));
    }

    /// <summary>The new one makes its entrance, wearing nothing of the old one's.</summary>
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

    /// <summary>A character that is already there remains owned by the caller of <see cref="ReturnCharacter"/>.</summary>
    public void BindCharacter(JOVMeshCharacter? mesh)
    {
        if (mesh == null)
            return;
        _character = mesh;
        mesh.SetShadow(JOVPartedMesh.EShadowType.kUI);
        proxy?.CharacterAnc.SetObject(mesh);
    }

    public bool SetCharacetrFromStorage(string key)
    {
        if (!MeshesStorage.Instance.IsStored(key))
            return false;
        BindCharacter(MeshesStorage.Instance.PopMesh(key) as JOVMeshCharacter);
        return true;
    }

    /// <summary>Hands the character over without destroying it.</summary>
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

    // ---- what it wears

    /// <summary>Replaces all parts and the foothold. Bubbles go through <see cref="SetBalloons"/>.</summary>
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

    /// <summary>The same ids as before leave the bubbles turning as they are.</summary>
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

    /// <summary>Takes away even the default bubble.</summary>
    public void RemoveBalloons()
    {
        _balloon?.Destroy();
        _balloon = null;
    }

    public bool GotoAndReplayBalloonRotation(int balloonId) => _balloon?.Get<MultiBalloonUIComponent>()?.GotoAndRestartPlay(balloonId) == true;

    // ---- the pet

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

    /// <summary>Leaves the empty basic foothold.</summary>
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

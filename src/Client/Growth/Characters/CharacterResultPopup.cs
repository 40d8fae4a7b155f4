using System.Collections;
using Kiv.Client.Figures;
using Kiv.Client.Widgets;
using Kiv.Tables.Characters;

namespace Kiv.Client.Growth;

public sealed class AcquireResultCharacterPopup() : AcquireUpgradeResultCharacterPopup(isUpgrade: false);

public sealed class UpgradeResultCharacterPopup() : AcquireUpgradeResultCharacterPopup(isUpgrade: true);

/// <summary>Shows a new character, or one that has risen a grade. Hides the calling screen and the top bar meanwhile.</summary>
public abstract class AcquireUpgradeResultCharacterPopup(bool isUpgrade) : PopupImpl<AllowBackBtn>(UISlotType.kCharacter_UpgradeResultPopup)
{
    private static readonly string[] StatNames = ["BUBBLE", "POWER", "SPEED"];

    private UISlotType _caller;
    private JOVMeshCharacter? _mesh;

    /// <param name="grade">The grade after the change.</param>
    public void Open(int characterId, int grade, int balloonSlotsBefore, UISlotType currentSlotType, int colorIndex)
    {
        if (CharacterTable.GetTableRow(characterId) is not { } row)
            return;
        (_caller = currentSlotType).inactivate();
        UISlotType.kGlobal_TopUserInfo.inactivate();
        var ground = KivUIs.Instance.Open<ProxyData_CharacterUpgradeResultCharacterSlotBackground>(UISlotType.kBackground_CharacterUpgradeResult);
        ground.Tint.ColorValue = DataTableWrapper.GetTeamColor(colorIndex);
        var view = Open<ProxyData_CharacterUpgradeResultPopup>();
        view.OkButton.Value = Unload;
        view.TitleString.Value = I18N.Get(isUpgrade ? "CORE:WORD_UPGRADE_COMPLETE" : "CHARACTER:WORD_NEW_CHARACTER");
        view.NameString.Value = I18N.Get(row.DispName);
        foreach (var (index, star) in view.GradeIconActive.Index())
            star.Value = index < Math.Max(grade, 1);
        var stats = row.GetCharacterStatActiveList(Math.Max(grade - (isUpgrade ? 2 : 1), 0), isUpgrade);
        CharacterPopupHelper.SetGauges(stats, view.BubbleStat, view.PowerStat, view.SpeedStat);
        view.DescString.Value = isUpgrade ? DescribeGain(stats) : I18N.Get(row.Desc);
        var slots = DataManager.Characters.GetLocalCharacterData(characterId)?.BalloonSlotReleasedCount ?? balloonSlotsBefore;
        CharacterPopupHelper.SetBalloonStatus(view.BalloonSlots, balloonSlotsBefore, slots);
        Present(row, colorIndex);
    }

    public override void Unload()
    {
        if (!IsShowing)
            return;
        _mesh?.Object.Destroy();
        base.Unload();
        KivUIs.Instance.UnloadUI(UISlotType.kBackground_CharacterUpgradeResult_CharacterSlot);
        KivUIs.Instance.UnloadUI(UISlotType.kBackground_CharacterUpgradeResult);
        _caller.Activate();
        UISlotType.kGlobal_TopUserInfo.Activate();
    }

    /// <summary>Names all that the upgrade has improved, each in its own line.</summary>
    private static string DescribeGain(StGaugeSegment[][] stats) => string.Join('\n',
        from stat in stats.Index()
        from isStart in stat.Item.Where(static segment => segment.IsAdded).Select(static segment => segment.IsMax).Distinct()
        select I18N.Get($"CHARACTER:MSG_UPGRADE_{(isStart ? "BASIC" : "MAX")}_{StatNames[stat.Index]}"));

    private void Present(CharacterTable.CharacterData row, int colorIndex)
    {
        var stand = KivUIs.Instance.Open<ProxyData_CharacterUpgradeResultCharacterSlot>(UISlotType.kBackground_CharacterUpgradeResult_CharacterSlot);
        (stand.ActiveUpgradeFx.Value, stand.ActiveAcquireFx.Value) = (isUpgrade, !isUpgrade);
        if (isUpgrade)
            SoundClipController.Instance.PlayFXClip("character_upgrade");
        if ((_mesh = JOVMeshCreator.Instance.CreateCharacter(row.ID)) == null)
            return;
        _mesh.SetAnimations(JOVMeshCharacter.EAnimationPreset.kLobby, JOVMeshCharacter.EAnimationPreset.kEmotion);
        _mesh.SetShadow(JOVPartedMesh.EShadowType.kUI);
        _mesh.SetTeamColor(colorIndex);
        stand.CharacterAnchor.SetObject(_mesh);
        stand.StartRoutine(Rejoice(_mesh, row));
    }

    private IEnumerator Rejoice(JOVMeshCharacter mesh, CharacterTable.CharacterData row)
    {
        mesh.PlayAnimation(isUpgrade ? JOVMeshCharacter.EState.kSpawn : JOVMeshCharacter.EState.kStand);
        yield return Wait.Seconds(mesh.GetAnimationLength(JOVMeshCharacter.EState.kSpawn));
        mesh.PlayAnimation(isUpgrade ? JOVMeshCharacter.EState.kHappy : JOVMeshCharacter.EState.kPraise);
        if (!isUpgrade)
            SoundClipController.Instance.PlayFXClip($"emo_praise_{row.Name}");
    }
}

public sealed class ProxyData_CharacterUpgradeResultPopup : ProxyData_CharacterStats
{
    public readonly StringField TitleString = new(), NameString = new(), DescString = new();
    [FieldCapacity(5)] public readonly BoolField[] GradeIconActive = Populate<BoolField>(5);
    [FieldCapacity(5)] public readonly ProxyData_UpgradePopup.BalloonSet[] BalloonSlots = Populate<ProxyData_UpgradePopup.BalloonSet>(5);
    public readonly ButtonField OkButton = new();
}

/// <summary>A view with the three gauges of a character's stats.</summary>
public abstract class ProxyData_CharacterStats : ProxyData
{
    private const int Steps = CharacterTableUtility.STAT_COUNT;

    [FieldCapacity(Steps)]
    public readonly ProxyData_CharacterDescription.Stat[] BubbleStat = Populate<ProxyData_CharacterDescription.Stat>(Steps),
        PowerStat = Populate<ProxyData_CharacterDescription.Stat>(Steps), SpeedStat = Populate<ProxyData_CharacterDescription.Stat>(Steps);
}

public sealed class ProxyData_CharacterUpgradeResultCharacterSlot : ProxyData
{
    public readonly ObjectAnchorField CharacterAnchor = new();
    public readonly BoolField ActiveAcquireFx = new(), ActiveUpgradeFx = new();
}

public sealed class ProxyData_CharacterUpgradeResultCharacterSlotBackground : ProxyData
{
    public readonly SpriteField Tint = new();
}

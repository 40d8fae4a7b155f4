namespace Kiv.Client.Match;

public sealed class ProxyData_MatchingInfoUI : ProxyData
{
    [FieldCapacity(MatchDataContainer.SlotCount)] public readonly CharacterPlace[] CharacterPlaces = Populate<CharacterPlace>(MatchDataContainer.SlotCount);

    /// <summary>The user's team comes first and stands on the left; the other team stands on the right.</summary>
    [FieldCapacity(2)] public readonly TeamInfo[] TeamInfos = Populate<TeamInfo>(2);

    public readonly BoolField HasSides = new(), LoadingTipActive = new();
    public readonly StringField ModeTypeLabel = new(), ModeLabel = new(), LoadingTip = new();
    public readonly SpriteField MatchModeSprite = new();
    public readonly AnimatorField AnimatorControllers = new();

    public sealed class TeamInfo
    {
        public readonly SpriteField TeamBgSprite = new();
        public readonly StringField TeamNameString = new();
    }

    public sealed class CharacterPlace
    {
        public readonly JOVRectTransformField Rect = new();
        public readonly BoolField InfoGroupActive = new(), TagMeActive = new(), SkillGroupActive = new(), LoadingActive = new(), LoadingCompleteActive = new(),
            SuperSkillActive = new(), SuperSkillLevelActive = new(), SuperSkillRotationActive = new(), LadderActive = new();
        public readonly StringField LvString = new(), NickNameString = new(), SuperSkillLevel = new(), ClubTagLabel = new(), LadderRating = new();
        public readonly SpriteField LadderSpprite = new(), SuperSkillLevelBgSprite = new();
        public readonly ObjectAnchorField CharacterAnc = new(), PetAnc = new();

        /// <summary>The super skill first, then the two basic skills.</summary>
        [FieldCapacity(3)] public readonly Skill[] Skills = Populate<Skill>(3);

        public void ShowLoaded(bool isLoaded) => (LoadingActive.Value, LoadingCompleteActive.Value) = (!isLoaded, isLoaded);
    }

    public sealed class Skill
    {
        public readonly BoolField Locked = new();
        public readonly SpriteField Sprite = new();
    }
}

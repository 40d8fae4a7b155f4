
/*
 * Gives names to the numbers by which table rows, the animator and the worn items refer to states,
 * bones and presets. The rest of the class casts between these enums and int, so a member's
 * position is part of the data format: insert or reorder one and existing rows point to something
 * else. State names matter too, because ParseState reads them and TriggerOf cuts off the "k" to
 * get an accessory's trigger, so kWalk sends "Walk".
 */
namespace Kiv.Client.Figures;

public sealed partial class JOVMeshCharacter
{
    /// <summary>The animation states. Their values are the column StateID in the animation tables.</summary>
    public enum EState
    {
        /// <summary>
        /// Must stay 0: Animate takes state 0 to mean that nothing has started and plays the
        /// default animation.
        /// </summary>
        kNone,
        kAngry,
        kBombingCharge,
        kBombingDrop,
        kBombingEnd,
        kBombingStart,
        kDeath,
        kDraw,
        kEscape,
        kGreatdescentDrop,
        kGreatdescentEnd,
        kGreatdescentJump,
        kGreatdescentStart,
        kHappy,
        kIntoVehicle,
        kJump,
        kLoading,
        kLock,
        kLose,
        kOutVehicle,
        kPolymophbombAgain,
        kPolymophbombChange,
        kPortal,
        kPraise,
        kReadyEnd,
        kReadyJump,
        kReadyStart,
        kRidingStand,
        kRidingStun,
        kRidingWalk,
        kSad,
        kShockwave,
        kSpawn,
        kStand,
        kStun,
        kWalk,
        kWallup,
        kWin,
        kHelp,
        kSurprised,
        kLevelUp,
        kChaos,
        kSkywalk,
        kDancing,
        kRush,
        kRushEnd,
        kWaterWave,
        kWaterWaveCharge,
        kGreeting,
        kHammer,
        kSquashed,
        kElectricShocked,
        kTutorialEnding,
        kPush,
        kSwing,
        kGuidedBomb,
        kDurad,
        kDuradCharge,
        kNoItem,
        kIntoToad,
        kSlide,
        kScuba,
        kPartner,
        kFrozen,
        kWalkOnGettingCharacter,
        kKnockOnGettingCharacter,
        kReplyOnGettingCharacter,
        kGripOnGettingCharacter,
        kIntoWarpMachine,
        kOutOfWarpMachine,
        kPassiveAction,
        kLoadingRight,
        kFart,
        kFartCharge,
        kSlowStand,
        kSlowWalk,
        /// <summary>
        /// Numbering restarts here, so kMMWalk is 10002, while kSlowWalk before the gap is 75.
        /// </summary>
        kMMStand = 10001,
        kMMWalk,
        kMMShot,
        kMMShotKeeping,
        kMMSkill01 = 10101,
    }

    /// <summary>The bones to which items and effects can be attached.</summary>
    public enum EBoneType
    {
        /// <summary>
        /// kNone means no choice: Hang skips it and tries the next source for an accessory's bone.
        /// </summary>
        kNone, kHead, kBody, kBodyrear, kDummyTail, kHeadFront, kHeadTop, kDummyFxBg, kHeadtopEffect, kBodyFx,
        kShadowPoint, kPelvis, kLeftHand, kRightHand, kDummyHeadtop, kShotPoint,
    }

    /// <summary>Groups of animation states that are needed together, such as in the lobby or during a match.</summary>
    public enum EAnimationPreset
    {
        /// <summary>
        /// Each value but kNone is a key in ReadCharacterPresets, so a new preset needs an entry
        /// there.
        /// </summary>
        kNone, kLobby, kMatchingRoom, kIngame, kResult, kEmotion, kLoading, kGettingCharacter,
    }
}

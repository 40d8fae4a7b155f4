/*
 * Overwrites the user, inventory, pet and character models with the account from a login or signup
 * reply. EnterAccount calls UpdatePbUser first, for balances, progress, profile, limits and
 * equipment, and then UpdatePossessions for items and characters. Most values are copied even if
 * they are zero or empty, so that they replace those of an earlier player. Fields behind a check
 * keep their old value when the server leaves them out.
 */
namespace Kiv.Client.Net;

// Copies the account's data from the login reply into the models.
public sealed partial class KivGameServerManager
{
    public static void UpdatePbUser(PbUser user)
    {
        var account = DataManager.User.ServerData;
        account.Virir.Value = user.virir;
        account.Cash.Value = user.cash;
        account.Diamond.Value = user.diamond;
        account.Level.Value = user.level;
        account.Exp.Value = user.exp;
        account.VIPLevel.Value = user.vip_level;
        account.VIPExp.Value = user.vip_exp;
        // A missing name is stored as an empty text, so that readers don't get null.
        account.Nickname.Value = user.nick_name ?? "";
        account.TutorialFlags.Value = user.tutorial_flags;
        account.SavedReplayCount.Value = user.current_replay_upload_count;
        account.ClubName.Value = user.club_name;
        account.SkillPowder.Value = user.skill_powder;
        account.CharacterPowder.Value = user.character_powder;
        account.CorePowder.Value = user.core_powder;
        account.PetPowder.Value = user.pet_powder;
        account.LadderProfiles.Value = user.ladder_profiles;
        UpdateProfile(account, user);
        UpdateLimits(account, user);
        account.CurruentMiniGameType.Value = user.mini_game_type;
        account.MiniGameTopRecord.Value = user.mini_game_top_record;
        var inventory = DataManager.Inventory.ServerData;
        // Without skill_info, the model keeps the equipped skills it has instead of receiving
        // null.
        if (user.skill_info != null)
            inventory.EquippedSkill.Value = user.skill_info;
        inventory.Skills.Value = user.skill_list;
        inventory.CostumeCount.Value = user.costume_count;
        inventory.GachaInfos.Value = user.gacha_infos;
        // The message uses 0 for "no pet", but the model uses null. So 0 becomes null, and 7 stays
        // 7.
        DataManager.Pet.CustomData.EquipedPetId.Value = user.current_pet_id == 0 ? null : (int)user.current_pet_id;
        account.RegisterTime.Value = user.register_ts;
    }

    private static void UpdateProfile(UserData.ServerDataDef account, PbUser user)
    {
        // An unset gender would read as the field's default and overwrite the known one.
        if (user.ShouldSerializegender())
            account.Gender.Value = user.gender;
        // The requests after the login read this value as their target_open_id, so it must be set
        // before they are built.
        account.LoginID.Value = user.open_id ?? "";
        account.ProfileImageIndex.Value = user.profile_image_idx;
        account.ProfileBorderImageIndex.Value = user.profile_border;
        account.ProfileUrl.Value = user.profile_url ?? "";
        account.UploadedPictureUrl.Value = user.uploaded_picture_url ?? "";
        // Without a profile box, both lists become empty, so the images and borders of an earlier
        // account don't remain.
        account.ProfileBoxImages.Value = user.profile_box?.profile_images ?? [];
        account.ProfileBoxBorders.Value = user.profile_box?.profile_borders ?? [];
        account.ProfileEditCount.Value = user.profile_edit_count;
    }

    private static void UpdateLimits(UserData.ServerDataDef account, PbUser user)
    {
        account.DailyVirirEarned.Value = user.daily_earned_virir;
        account.DailyVirirLimit.Value = user.daily_virir_limit;
        account.DailyVirirLimitResetTimestamp.Value = user.virir_limit_next_reset_ts;
        account.CostumePointTotal.Value = user.total_costume_point;
        account.DiceCount.Value = user.treasure_island_dice_count;
        account.DailyReportLimit.Value = user.daily_report_limit;
        account.ReportCounts.Value = user.report_counts;
        account.CreditPoint.Value = user.credit_point;
        account.ChatBannedUntilTs.Value = user.chat_banned_until_ts;
    }

    private static void UpdatePossessions(PbUser user)
    {
        DataManager.Inventory.SetParts(user.inven);
        user.etc_inven.ForEach(DataManager.Inventory.UpdateEtcItem);
        var characters = DataManager.Characters.CustomData;
        // The lines below add to the existing collections. Without these resets, a second login
        // would keep the former player's characters. OtherCharacters is only emptied here, not
        // filled.
        characters.Characters.Reset();
        characters.AvailableCharacterIDs.Reset();
        characters.OtherCharacters.Reset();
        characters.Characters.Value.AddRange(user.character.Select(character => new CharacterDataContainer(character)));
        // Holds the ids of exactly the characters added above, so change the two together.
        characters.AvailableCharacterIDs.Value.UnionWith(user.character.Select(character => character.char_id));
        // The id is 0 if the account has no current character.
        DataManager.Characters.ServerData.CurrentCharacterID.Value = user.current_character?.char_id ?? 0;
    }
}

namespace Kiv.Client.Models;

public enum EMailType { kNone = -1, kSystem, kGift, kRequested, kMax }

/// <summary>The player's mailboxes.</summary>
public static class MailData
{
    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<SCMailNotification> MailNotification = new(Manager.Callbacks.OnMailNotification, true);
        public readonly DataField<SCMailList> MailList = new(Manager.Callbacks.OnMailList, true);
        public readonly DataField<SCMailReceive> ReceivedMail = new(Manager.Callbacks.OnReceivedMail, true);
        public readonly DataField<SCExpiredMailReward> ExpiredMailReward = new(Manager.Callbacks.OnExpiredMailReward, true);
    }

    public sealed class CustomDataDef : CustomDataBase
    {
        /// <summary>The mails of each mailbox by id. The value is null for a mailbox that the client has to fetch again.</summary>
        public readonly DataField<Dictionary<EMailType, Dictionary<long, MailInfo>?>> CachedMailLists = new();

        /// <summary>
        /// The ids of the unread mails in each mailbox. Negative ids stand for mails that the server has announced but not sent.
        /// </summary>
        public readonly DataField<Dictionary<EMailType, HashSet<long>>> CachedNewLists = new();

        /// <summary>The mailbox that the screen shows.</summary>
        public readonly DataField<EMailType> ReadMailType = new();

        /// <summary>
        /// The login id of the player who asked for a present. The next fields hold the mail with the request and the requested shop row.
        /// </summary>
        public readonly DataField<string> PestererLoginID = new();
        public readonly DataField<long> PesterMailID = new();
        public readonly DataField<int> PesteredShopID = new();

        public override void Reset()
        {
            base.Reset();
            for (var type = EMailType.kSystem; type < EMailType.kMax; type++)
                (CachedMailLists.Value[type], CachedNewLists.Value[type]) = ([], []);
        }
    }

    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>
    {
        public bool IsNewMail => CustomData.CachedNewLists.Value.Keys.Any(IsNewCategory);

        public static MailboxType ConvertToMailBoxType(EMailType type) => type switch
        {
            EMailType.kGift => MailboxType.MBT_GIFT,
            EMailType.kRequested => MailboxType.MBT_REQUEST,
            _ => MailboxType.MBT_SYSTEM,
        };

        public static EMailType ConvertToMailType(MailboxType type) => type switch
        {
            MailboxType.MBT_SYSTEM => EMailType.kSystem,
            MailboxType.MBT_GIFT => EMailType.kGift,
            MailboxType.MBT_REQUEST => EMailType.kRequested,
            _ => EMailType.kNone,
        };

        public bool IsNewCategory(EMailType type) => CustomData.CachedNewLists.Value.GetValueOrDefault(type) is { Count: > 0 };

        public void AnswerWish(MailInfo? wish) => (CustomData.PestererLoginID.Value, CustomData.PesterMailID.Value, CustomData.PesteredShopID.Value) =
            wish == null ? ("", 0, 0) : (wish.FromOpenID, wish.MailID, wish.RequestedShopID);

        /// <summary>Also removes the mail's unread mark, because the player could no longer clear it.</summary>
        public void OnRemoveMail(EMailType mailType, long mailID)
        {
            CustomData.CachedMailLists.Value.GetValueOrDefault(mailType)?.Remove(mailID);
            CustomData.CachedNewLists.Value.GetValueOrDefault(mailType)?.Remove(mailID);
        }

        public void SetMailList(EMailType type, IEnumerable<PbMail> mailList)
        {
            if (!CustomData.CachedNewLists.Value.ContainsKey(type))
                return;
            var mails = new Dictionary<long, MailInfo>();
            foreach (var mail in mailList)
                mails[mail.mail_id] = new MailInfo(mail);
            CustomData.CachedMailLists.Value[type] = mails;
            CustomData.CachedNewLists.Value[type] = [.. mails.Values.Where(mail => mail.ReadDate == 0).Select(mail => mail.MailID)];
        }

        internal static class Callbacks
        {
            private const int MaxAnnounced = 100;

            private static Manager Mail => DataManager.Mail;

            public static void OnMailNotification(SCMailNotification push)
            {
                var type = ConvertToMailType(push.mailbox_type);
                if (!Mail.CustomData.CachedNewLists.Value.TryGetValue(type, out var unread))
                    return;
                Mail.CustomData.CachedMailLists.Value[type] = null;
                unread.Add(-Math.Min(unread.Count(id => id < 0) + 1, MaxAnnounced));
            }

            public static void OnMailList(SCMailList reply)
            {
                if (reply.result == ErrorCode.EC_OK)
                    Mail.SetMailList(ConvertToMailType(reply.mailbox_type), reply.mails);
            }

            /// <summary>The reply doesn't name its mailbox, and the player may have opened another one in the meantime.</summary>
            public static void OnReceivedMail(SCMailReceive reply)
            {
                if (reply.result != ErrorCode.EC_OK)
                    return;
                foreach (var type in Mail.CustomData.CachedNewLists.Value.Keys)
                    reply.done_list.ForEach(mail => Mail.OnRemoveMail(type, mail.mail_id));
            }

            public static void OnExpiredMailReward(SCExpiredMailReward push) => Mail.OnRemoveMail(ConvertToMailType(push.mailbox_type), push.mail_id);
        }
    }
}

namespace NetMsg.Mail;

[Request<GetMailP>(199)] public partial class GetMailQ(int Start, int Limit);
[Request(200)] public partial class ReadMailQ;
[Request(201)] public partial class GetMailRewardQ(int MailId);
[Request(202)] public partial class BatchDeleteQ;
[Request(203)] public partial class GetAllMailRewardQ;

/// <summary>A push in spite of its name: unread mail waits.</summary>
[Reply(153)] public partial class NoticeHasUnReadMailQ;
[Reply(154)] public partial class GetMailP(List<MailInfo> Mails);

/// <summary><c>Reward</c> is a JSON array of rewards; <c>Geted</c> once they were collected.</summary>
[Record]
public partial class MailInfo(
    int MailId, string Title, [Compressible] string Content, [Compressible] string Reward, bool Geted, bool Readed, int CreateTime);

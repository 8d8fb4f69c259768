namespace NetMsg.Gate;

/// <summary>Sent every 30 seconds; the reply sets the clock.</summary>
[Request<HeartP>(0)] public partial class HeartQ;
/// <summary>Carries what the account service answered.</summary>
[Request<LoginP>(1)] public partial class LoginQ(int GameId, string Account, int TimeStamp, string Token);
[Request<CreateP>(2)] public partial class CreateQ(string Account, string Name, Sex Sex);
[Request(3)] public partial class UnLoginQ;

/// <summary>The server's clock in whole seconds.</summary>
[Reply(0)] public partial class HeartP(int TimeStamp);
/// <summary>After a success the player's data follows as a push.</summary>
[Reply(1)] public partial class LoginP(LoginResult Result);
[Reply(2)] public partial class CreateP(CreateResult Result, long PlayerId);
/// <summary>The same account has logged in elsewhere.</summary>
[Reply(3)] public partial class KickByReloginP;
[Reply(4)] public partial class KickByTimeFullP;
/// <summary>The server shuts down.</summary>
[Reply(5)] public partial class KickByGmP(string Reason);

public enum LoginResult { Success, Timeout, InvalidToken, NotExists }
public enum CreateResult { Succ, Again }
public enum Sex { Female, Male }

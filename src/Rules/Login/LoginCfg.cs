/*
 * Holds the limits, messages, sounds and timings for login and registration. The two length tests
 * share their bounds with the messages that explain a failure, so the rule and its text can be fed
 * from the same numbers. The rest is plain data that starts empty or with a default.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>Accounts, registration and the first steps of a new player.</summary>
public sealed partial class LoginCfg
{
    [Stored] public int NameLenMin;
    [Stored] public int NameLenMax;
    [Stored] public int PWLenMin;
    [Stored] public int PWLenMax;

    /// <summary>Seconds in which the greeting types itself.</summary>
    [Stored] public float HelloTime = 5;

    /// <summary>Seconds that the greeting stays.</summary>
    [Stored] public float WaitTime = 3;
    [Stored] public string LoginFailed = "";
    [Stored] public string AccountNotExists = "";
    [Stored] public string PasswordError = "";
    [Stored] public string ServerFull = "";
    [Stored] public string LoginClosed = "";
    [Stored] public string ConfirmFailed = "";
    /// <summary>
    /// Two values go in, {0} and {1}, as many as the name length has bounds.
    /// </summary>
    [Stored, Slots(2)] public string NameLenFailed = "";
    [Stored, Slots(2)] public string PassWordLenFailed = "";
    [Stored] public string AccountFull = "";
    [Stored] public string InvalidTime = "";
    [Stored] public string RegisterFailed = "";
    [Stored] public string AccountAlreadExists = "";
    [Stored] public string InvalidToken = "";
    [Stored] public string LoginAgain = "";
    [Stored] public string ConnectFailed = "";
    [Stored] public string NameCannotEmpty = "";
    [Stored] public string RoleCreatedMsg = "";
    [Stored, Sound] public string LoginMusic = "";
    [Stored, Sound] public string QuestionMusic = "";
    [Stored, Sound] public string StartClickVoice = "";
    [Stored, Video] public string OpenVideo = "";
    [Stored] public string NetExceptionTitle = "";
    [Stored, Sprite] public string NetExceptionImage = "";
    [Stored] public string NetException = "";

    /// <summary>For services on this machine, which no network can cut off.</summary>
    [Stored] public string ServicesSilentTitle = "";
    [Stored] public string ServicesSilent = "";

    /// <summary>
    /// Both bounds are allowed: with 2 and 8, lengths 2 and 8 pass while 1 and 9 fail. The caller
    /// decides what is counted, characters or bytes. If the minimum exceeds the maximum, no name
    /// passes.
    /// </summary>
    public bool IsNameLength(int length) => length >= NameLenMin && length <= NameLenMax;

    /// <summary>
    /// Inclusive at both ends, like the test for names, but with bounds of its own.
    /// </summary>
    public bool IsPasswordLength(int length) => length >= PWLenMin && length <= PWLenMax;
}

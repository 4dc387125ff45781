/*
 * Checks rules of the login that need no connection: names, passwords, waiting times and the
 * reading of answers. The tests pass plain values to static methods and compare the results, so
 * they do without LoginFixture. Only the guest test touches stored state, the preferences.
 */
using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Engine.Platform;

namespace Orrin.Client.Tests.Login;

public sealed class LoginRulesTests
{
    /// <summary>
    /// Passwords are compared with their case, and five characters are too few where six pass.
    /// </summary>
    [Theory]
    [InlineData("12345", "secret", "secret", "LoginPanel_Tip1")]
    [InlineData("wei魏", "secret", "secret", "LoginPanel_Tip4")]
    [InlineData("wei", "secret", "Secret", "LoginPanel_Tip2")]
    [InlineData("wei", "short", "short", "LoginPanel_Tip3")]
    [InlineData("wei", "secret", "secret", null)]
    public void ChecksNewAccounts(string name, string password, string repeatedPassword, string? error) =>
        Assert.Equal(error, LoginPanel.FindError(name, password, repeatedPassword));

    /// <summary>
    /// Emoji, symbols and private characters go, while Chinese and Korean ones stay. The 15 letters
    /// are cut to 12.
    /// </summary>
    [Theory]
    [InlineData("Lan😀\u2705\uE000兰란", "Lan兰란")]
    [InlineData("abcdefghijklmno", "abcdefghijkl")]
    [InlineData("  Lan  Vale", "Lan Vale")]
    public void RoleNamesOnlyKeepCharactersThatAllPlayersCanSee(string typed, string expected) =>
        Assert.Equal(expected, CreateRolePanel.CleanName(typed));

    [Fact]
    public void AGuestIsRecognisedWithoutSavedPreferences()
    {
        string name = Config.GetMacAddress();
        // A name that was only kept in the preferences would be a different one after this.
        Preferences.Delete("DeviceID");
        Assert.Equal(name, Config.GetMacAddress());
    }

    /// <summary>
    /// Without an earlier position, or when the place went back from 40 to 60, a guess is used.
    /// From 300 to 250 are 50 places in 3 seconds, so the remaining 250 take 15.
    /// </summary>
    [Theory]
    [InlineData(50, 0, "30,60,300,900", 30)]
    [InlineData(120, 0, "30,60,300,900", 300)]
    [InlineData(501, 0, "30,60,300,900", 900)]
    [InlineData(501, 0, "", 0)]
    [InlineData(250, 300, "30,60,300,900", 15)]
    [InlineData(60, 40, "30,60,300,900", 60)]
    public void TheWaitingTimeIsAGuessUntilTheQueueHasMoved(int position, int positionThreeSecondsAgo, string guesses, int seconds) =>
        Assert.Equal(seconds, LineUpPanel.Estimate(position, positionThreeSecondsAgo, 3, guesses));

    /// <summary>
    /// The code may be a number or a string, but an account needs both the code 10000 and an object
    /// in obj.
    /// </summary>
    [Theory]
    [InlineData("""{ "code": 10000, "obj": { "token": "t" } }""", "10000", true)]
    [InlineData("""{ "code": "10000", "obj": 5 }""", "10000", false)]
    [InlineData("""{ "code": "10002", "obj": {} }""", "10002", false)]
    [InlineData("""{ "code": 1, "code": 2 }""", "", false)]
    [InlineData("[]", "", false)]
    [InlineData("<html>", "", false)]
    public void OnlySuccessfulAnswersContainAnAccount(string answer, string code, bool hasAccount)
    {
        var result = WebLoginStage.ReadAnswer(answer);
        Assert.Equal((code, hasAccount), (result.Code, result.Account != null));
    }

    /// <summary>
    /// The value of extra has to be a string that itself holds JSON; an object in its place gives
    /// no ticket.
    /// </summary>
    [Theory]
    [InlineData("""{ "extra": "{ \"ticket\": \"t\" }" }""", "t")]
    [InlineData("""{ "extra": { "ticket": "t" } }""", "")]
    [InlineData("", "")]
    public void ReadsTheTicketOfAnAnswer(string answer, string ticket) =>
        Assert.Equal(ticket, LoginPanel.GetTicketByJson(answer));
}

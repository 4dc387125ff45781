using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Engine.Platform;

namespace Orrin.Client.Tests.Login;

/// <summary>What the login's windows make of what players type and services answer.</summary>
public sealed class LoginRulesTests
{
    [Theory]
    [InlineData("12345", "secret", "secret", "LoginPanel_Tip1")]
    [InlineData("wei魏", "secret", "secret", "LoginPanel_Tip4")]
    [InlineData("wei", "secret", "Secret", "LoginPanel_Tip2")]
    [InlineData("wei", "short", "short", "LoginPanel_Tip3")]
    [InlineData("wei", "secret", "secret", null)]
    public void A_new_account_can_be_typed_again(string name, string password, string again, string? fault) =>
        Assert.Equal(fault, LoginPanel.FindError(name, password, again));

    [Theory]
    [InlineData("Lan😀\u2705\uE000兰란", "Lan兰란")]
    [InlineData("abcdefghijklmno", "abcdefghijkl")]
    [InlineData("  Lan  Vale", "Lan Vale")]
    public void A_roles_name_keeps_what_everybody_can_see(string typed, string kept) =>
        Assert.Equal(kept, CreateRolePanel.CleanName(typed));

    [Fact]
    public void A_guest_is_known_without_his_preferences()
    {
        string name = Config.GetMacAddress();
        Preferences.Delete("DeviceID");
        Assert.Equal(name, Config.GetMacAddress());
    }

    [Theory]
    [InlineData(50, 0, "30,60,300,900", 30)]
    [InlineData(120, 0, "30,60,300,900", 300)]
    [InlineData(501, 0, "30,60,300,900", 900)]
    [InlineData(501, 0, "", 0)]
    [InlineData(250, 300, "30,60,300,900", 15)]
    [InlineData(60, 40, "30,60,300,900", 60)]
    public void The_wait_is_guessed_until_the_queue_has_moved(int place, int threeSecondsAgo, string guesses, int seconds) =>
        Assert.Equal(seconds, LineUpPanel.Estimate(place, threeSecondsAgo, 3, guesses));

    [Theory]
    [InlineData("""{ "code": 10000, "obj": { "token": "t" } }""", "10000", true)]
    [InlineData("""{ "code": "10000", "obj": 5 }""", "10000", false)]
    [InlineData("""{ "code": "10002", "obj": {} }""", "10002", false)]
    [InlineData("""{ "code": 1, "code": 2 }""", "", false)]
    [InlineData("[]", "", false)]
    [InlineData("<html>", "", false)]
    public void Only_a_success_of_the_account_platform_brings_an_account(string answer, string code, bool hasAccount)
    {
        var read = WebLoginStage.ReadAnswer(answer);
        Assert.Equal((code, hasAccount), (read.Code, read.Account != null));
    }

    [Theory]
    [InlineData("""{ "extra": "{ \"ticket\": \"t\" }" }""", "t")]
    [InlineData("""{ "extra": { "ticket": "t" } }""", "")]
    [InlineData("", "")]
    public void A_ticket_is_a_text_within_the_answer(string answer, string ticket) =>
        Assert.Equal(ticket, LoginPanel.GetTicketByJson(answer));
}

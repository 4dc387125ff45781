/*
 * Drives the bridge between the game and its platform through PlatformUtils, and checks the
 * panels, preferences and stored orders that follow. The tests of the launch put a ReluctantSdk in
 * place before the game runs, so that they meet the permission question and a failed first start.
 * PlatformUtils holds its middleware and device statically, and the fixture's Dispose replaces
 * both, so one test's choice doesn't reach the next.
 */
using System.Collections.Concurrent;
using System.Linq;
using Orrin.Client.App;
using Orrin.Client.Features.Shop;
using Orrin.Client.Login;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;

namespace Orrin.Desktop.Tests.Updating;

/// <summary>What a platform does for the game, such as permissions, sign-in and payments.</summary>
public sealed class PlatformTests : StartFixture
{
    [Fact]
    public void AFailedStartOfThePlatformCanBeRepeated()
    {
        PlatformUtils.sdkMiddleware = new ReluctantSdk();
        Start("reluctant");
        WaitForText("needs your permission");
        Player.TakeScreenshot("1-permission");
        ClickButton("Go on");
        WaitForText("InitSDKError");
        ClickButton("ReTryBtn");
        Player.WaitFor<LoginPanel>();
    }

    [Fact]
    public void TwoPointsOfThePolicyMustBeAccepted()
    {
        PlatformUtils.sdkMiddleware = new ReluctantSdk();
        Start("policy");
        WaitForText("needs your permission");
        GuideUI.ShowPermissionPanel(false);
        GuideUI.ShowPolicyPanel(true);
        var (points, confirm) = (FindAll<Toggle>(), FindAll<Button>().Single(button => button.Node.Name == "PolicyConfirmBtn"));
        // Points 0 and 2 leave the button locked, while 0 and 1 free it, so the third point is
        // optional.
        points[0].IsOn = points[2].IsOn = true;
        Assert.False(confirm.Usable);
        (points[1].IsOn, points[2].IsOn) = (true, false);
        Assert.True(confirm.Usable);
        Player.Wait(0.5);
        Player.TakeScreenshot("1-policy");

        ClickButton("Begin");
        // The first Init of ReluctantSdk fails, so this error shows that confirming the policy led
        // on to the platform's start.
        WaitForText("InitSDKError");
        Assert.Equal(1, Preferences.GetInt("PolicyShow"));
    }

    [Fact]
    public void ThePlatformSignsTheDeviceInAndOut()
    {
        Start("platform", options => options with { PlatformSignsIn = true, UsesWebSignIn = true });
        Player.WaitFor<LoginPanel>();
        PlatformUtils.Login("""{"loginType":"GooglePlay"}""");
        Player.WaitUntil(() => PlatformUtils.currentSDKUser.token.Length > 0, "the token");
        Assert.Equal(Preferences.GetText("DeviceID"), PlatformUtils.currentSDKUser.uid);

        Player.Click<LoginPanel>("LoginInBtn");
        Player.WaitFor<CreateRolePanel>();
        PlatformUtils.Logout();
        Player.WaitFor<LoginPanel>();
        Assert.Equal("", PlatformUtils.currentSDKUser.token);
    }

    [Fact]
    public void APurchaseWhoseCheckFailedIsCheckedAgainLater()
    {
        var paid = new ConcurrentQueue<string>();
        Start("purchase", options => options with { Paid = paid.Enqueue });
        Player.WaitFor<LoginPanel>();
        string check = Config.GetStringHttpVal("CheckPay");

        // With a changed path the purchase still gets its receipt, but its check doesn't reach the
        // payment page, so the order stays stored.
        SetCheck(check.Replace("/pay/", "/nowhere/"));
        Buy("lost");
        Player.WaitUntil(() => LocalOrders.Read().infos.Single().receipt.Length > 0, "the receipt");
        SetCheck(check);
        // The plus and the ampersand have a meaning in queries and form data, so this order only
        // arrives unchanged if it is escaped on the way.
        Buy("a+b&c");
        Player.WaitUntil(() => paid.Count == 1, "the second purchase");

        PlatformUtils.RequestCheckOrders();
        Player.WaitUntil(() => paid.Count == 2, "the first purchase");
        Assert.Equal(["a+b&c", "lost"], paid);
        // Both orders must be accepted before the stored ones are expected to be gone. All stops
        // at the first false, which would leave later orders untouched.
        Assert.True(paid.All(PlatformUtils.UpdateOrderId));
        Assert.Empty(LocalOrders.Read().infos);

        static void Buy(string order) => PlatformUtils.PayOrder(order, "gold", "gold", 6.5f, 1, "7", "Wei", "1", "Valley", "1", "DEVELOP");

        // The address goes into the JSON as it is, so it must hold no quotes or backslashes.
        static void SetCheck(string address) =>
            Config.SetHttpInfo($$"""{ "httpInfoList": [{ "Key": "CheckPay", "Value": "{{address}}" }] }""");
    }

    [Fact]
    public void AnOrderWithItsOwnPageIsPaidThere()
    {
        const string page = "http://127.0.0.1:7/pay/7";
        Start("page");
        Player.WaitFor<LoginPanel>();
        PlatformUtils.PayOrder("7", "gold", "gold", 6, 1, "7", "Wei", "1", "Valley", "1", "DEVELOP",
            new Dictionary<string, object?> { ["orderInfo"] = $$"""{"page":"{{page}}"}""" });
        Assert.Equal([page], Device.OpenedPages);
        Assert.Equal("", LocalOrders.Read().infos.Single().receipt);
    }

    [Fact]
    public void TheScreenIsDimmedWithoutInputExceptInTheShop()
    {
        Start("resting");
        Player.EnterWorld();
        Player.WaitUntil(() => IsDimmedAfter(seconds: 10), "the dark");
        Player.TakeScreenshot("1-dark");
        PayShoppingPanel.Show();
        Player.WaitFor<PayShoppingPanel>();
        Assert.False(IsDimmedAfter(seconds: 0.1));

        // Each call moves the world on before it looks for the veil, so the first wait above lets
        // ten seconds pass per try.
        static bool IsDimmedAfter(double seconds)
        {
            World.Current.Step(seconds);
            return World.Current.Find("Veil") != null;
        }
    }

    /// <summary>Grants no permission by itself, and fails at its first start.</summary>
    private sealed class ReluctantSdk : DesktopSdk
    {
        private int _starts;

        public override void CheckPermission(PlatformUtils bridge) => bridge.OnPermissionChecked("{}");

        /// <summary>
        /// The count is raised after the comparison: the first call answers 1, a failure, and later
        /// ones 0, which lets the launch go on.
        /// </summary>
        public override void Init(PlatformUtils bridge) => bridge.OnInitSDKResult($$"""{ "result": "{{(_starts++ == 0 ? 1 : 0)}}" }""");
    }
}

using System.Collections.Concurrent;
using System.Linq;
using Orrin.Client.App;
using Orrin.Client.Features.Shop;
using Orrin.Client.Login;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;

namespace Orrin.Desktop.Tests.Updating;

/// <summary>The desktop as a platform, with the local services as its store.</summary>
public sealed class PlatformTests : StartFixture
{
    [Fact]
    public void A_platform_that_refuses_at_first_is_asked_until_it_starts()
    {
        PlatformUtils.sdkMiddleware = new ReluctantSdk();
        Start("reluctant");
        Read("needs your permission");
        Player.Photograph("1-permission");
        Choose("Go on");
        Read("InitSDKError");
        Choose("ReTryBtn");
        Player.WaitFor<LoginPanel>();
    }

    [Fact]
    public void Two_points_of_the_policy_must_be_agreed_to()
    {
        PlatformUtils.sdkMiddleware = new ReluctantSdk();
        Start("policy");
        Read("needs your permission");
        GuideUI.ShowPermissionPanel(false);
        GuideUI.ShowPolicyPanel(true);
        var (points, begin) = (Live<Toggle>(), Live<Button>().Single(button => button.Node.Name == "PolicyConfirmBtn"));
        points[0].IsOn = points[2].IsOn = true;
        Assert.False(begin.Usable);
        (points[1].IsOn, points[2].IsOn) = (true, false);
        Assert.True(begin.Usable);
        Player.Watch(0.5);
        Player.Photograph("1-policy");

        Choose("Begin");
        Read("InitSDKError");
        Assert.Equal(1, Preferences.GetInt("PolicyShow"));
    }

    [Fact]
    public void The_platform_signs_the_device_in_and_out()
    {
        Start("platform", options => options with { PlatformSignsIn = true, UsesWebSignIn = true });
        Player.WaitFor<LoginPanel>();
        PlatformUtils.Login("""{"loginType":"GooglePlay"}""");
        Player.WaitUntil(() => PlatformUtils.currentSDKUser.token.Length > 0, "his token");
        Assert.Equal(Preferences.GetText("DeviceID"), PlatformUtils.currentSDKUser.uid);

        Player.Press<LoginPanel>("LoginInBtn");
        Player.WaitFor<CreateRolePanel>();
        PlatformUtils.Logout();
        Player.WaitFor<LoginPanel>();
        Assert.Equal("", PlatformUtils.currentSDKUser.token);
    }

    [Fact]
    public void A_purchase_whose_check_got_lost_is_checked_at_the_next_visit()
    {
        var paid = new ConcurrentQueue<string>();
        Start("purchase", options => options with { Paid = paid.Enqueue });
        Player.WaitFor<LoginPanel>();
        string check = Config.GetStringHttpVal("CheckPay");

        SetCheck(check.Replace("/pay/", "/nowhere/"));
        Buy("lost");
        Player.WaitUntil(() => LocalOrders.Read().infos.Single().receipt.Length > 0, "the receipt");
        SetCheck(check);
        Buy("a+b&c");
        Player.WaitUntil(() => paid.Count == 1, "the second purchase");

        PlatformUtils.RequestCheckOrders();
        Player.WaitUntil(() => paid.Count == 2, "the first purchase");
        Assert.Equal(["a+b&c", "lost"], paid);
        Assert.True(paid.All(PlatformUtils.UpdateOrderId));
        Assert.Empty(LocalOrders.Read().infos);

        static void Buy(string order) => PlatformUtils.PayOrder(order, "gold", "gold", 6.5f, 1, "7", "Wei", "1", "Valley", "1", "DEVELOP");

        static void SetCheck(string address) =>
            Config.SetHttpInfo($$"""{ "httpInfoList": [{ "Key": "CheckPay", "Value": "{{address}}" }] }""");
    }

    [Fact]
    public void An_order_with_a_page_of_its_own_is_paid_there()
    {
        const string page = "http://127.0.0.1:7/pay/7";
        Start("page");
        Player.WaitFor<LoginPanel>();
        PlatformUtils.PayOrder("7", "gold", "gold", 6, 1, "7", "Wei", "1", "Valley", "1", "DEVELOP",
            new Dictionary<string, object?> { ["orderInfo"] = $$"""{"page":"{{page}}"}""" });
        Assert.Equal([page], Device.Pages);
        Assert.Equal("", LocalOrders.Read().infos.Single().receipt);
    }

    [Fact]
    public void The_window_grows_dark_for_a_player_who_rests_unless_he_is_shopping()
    {
        Start("resting");
        Player.EnterWorld();
        Player.WaitUntil(() => IsDarkAfter(seconds: 10), "the dark");
        Player.Photograph("1-dark");
        PayShoppingPanel.Show();
        Player.WaitFor<PayShoppingPanel>();
        Assert.False(IsDarkAfter(seconds: 0.1));

        static bool IsDarkAfter(double seconds)
        {
            World.Current.Step(seconds);
            return World.Current.Find("Veil") != null;
        }
    }

    /// <summary>Grants nothing unasked, and fails at its first start.</summary>
    private sealed class ReluctantSdk : DesktopSdk
    {
        private int _starts;

        public override void CheckPermission(PlatformUtils bridge) => bridge.OnPermissionChecked("{}");

        public override void Init(PlatformUtils bridge) => bridge.OnInitSDKResult($$"""{ "result": "{{(_starts++ == 0 ? 1 : 0)}}" }""");
    }
}

namespace Orrin.Client.Features.Activities;

/// <summary>Rewards that are always there. Each has a page of its own.</summary>
[Page(typeof(WelfarePanel), WelfarePanel.ActivityTab.Welfare, "Welfare_Always", Tab = "Tab01")]
public sealed class WonderfulActivityPanel : Page
{
    protected override void OnInit() => Pages = new(this, Need("Middle"), Need("Tab"));
}

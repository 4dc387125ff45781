using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Engine.Platform;

namespace Orrin.Client.Tests.Activities;

public sealed class DrawTests : RoleFixture
{
    [Fact]
    public void EnterClosesTheResultWithoutAnotherDraw()
    {
        WaitForServer();
        MakeRoleReady();
        int draws = 0;
        LuckyRewardPanel.ShowWish(AwardManager.ConvertToList("CapitalWishScore:10,Item1010001:10", bSort: false), _ => draws++, 20, 0);
        FinishLoading();
        PressKey(Key.Enter);
        FinishLoading();
        Assert.Equal((0, false), (draws, UIManager.HasPanel<LuckyRewardPanel>()));
    }
}

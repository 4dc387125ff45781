using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Engine.Platform;

namespace Orrin.Client.Tests.Activities;

public sealed class DrawTests : RoleFixture
{
    [Fact]
    public void EnterAfterADrawPaysForNoOther()
    {
        WaitForServer();
        MakeRoleReady();
        int again = 0;
        LuckyRewardPanel.ShowWish(AwardManager.ConvertToList("CapitalWishScore:10,Item1010001:10", bSort: false), _ => again++, 20, 0);
        FinishLoading();
        PressKey(Key.Enter);
        FinishLoading();
        Assert.Equal((0, false), (again, UIManager.HasPanel<LuckyRewardPanel>()));
    }
}

/*
 * Checks how two prize screens behave for a ready role: Enter must close a wish result and not
 * draw again, and a prize of the wheel must reach the system chat even while another welfare page
 * is open.
 */
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Engine.Platform;
using static Orrin.Data.Protocol.MessageDefine;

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
        // The callback counts repeated draws, so one comparison covers both that none was asked
        // for and that the panel is gone.
        Assert.Equal((0, false), (draws, UIManager.HasPanel<LuckyRewardPanel>()));
    }

    [Fact]
    public void APrizeOfTheWheelIsReportedOnAnotherPageToo()
    {
        LoadTexts();
        Execute("level 20");
        WaitForServer();
        MakeRoleReady();
        UIManager.CreatePanel<ItemPickPanel>();
        WelfarePanel.Show(WelfarePanel.ActivityTab.Welfare, (int)DynamicActType.Roulette);
        FinishLoading();
        WelfarePanel.Show(WelfarePanel.ActivityTab.Welfare, (int)DynamicActType.Snatch);
        FinishLoading();
        // Raised after the switch from Roulette to Snatch, so the chat line can't come from the
        // wheel's page being on view.
        Role.Get<Roulette>().rouletteResultCallback.Raise((EmRouletteResult.EM_ROULETTE_RESULT_SUCCEED, 1));
        Wait(0.1);
        Assert.Single(ChatModule.GetShowList(ChatType.System));
    }
}

using Orrin.Client.Objects.Stages;
using Orrin.Client.Quests;
using Orrin.Client.Role.Stages;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Data.Protocol;
using Orrin.Engine.Input;
using Orrin.Engine.Platform;

namespace Orrin.Client.Tests.Quests;

/// <summary>The lantern of the story, cleaned without a mouse.</summary>
public sealed class LanternTests : PanelFixture
{
    [Fact]
    public void TheWalkingKeysCleanTheLantern()
    {
        TemplateManager.Init(null);
        FinishLoading();
        SampleRole.Enter();
        int wins = 0;
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_ANSWER, _ => wins++);
        TaskGamePanel.Play(new() { answerId = 1, gameType = (int)TaskGamePanel.GameType.Eraser });
        Wait(3);
        Assert.Equal(0, wins);

        var hand = new Hand(World);
        foreach (var key in (Key[])[Key.W, Key.D, Key.S, Key.A, Key.S, Key.D])
        {
            hand.HoldKey(key);
            Wait(key is Key.A or Key.D ? 1.5 : 0.3);
            hand.ReleaseKey(key);
        }
        Wait(3);
        Assert.Equal(1, wins);
    }

    public override void Dispose()
    {
        SampleRole.Leave();
        base.Dispose();
    }
}

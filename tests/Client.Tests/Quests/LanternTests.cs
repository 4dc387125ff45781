/*
 * Plays the lantern game in TaskGamePanel with the keyboard and counts the wins that reach the
 * server. The constructor registers an answer for the server message that raises _wins and then
 * opens the game, so both tests start with the lantern on screen.
 */
using Orrin.Client.Objects.Stages;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Games;
using Orrin.Client.Role.Stages;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Engine.Input;
using Orrin.Engine.Platform;

namespace Orrin.Client.Tests.Quests;

/// <summary>The lantern of the story, cleaned without a mouse.</summary>
public sealed class LanternTests : PanelFixture
{
    private int _wins;

    public LanternTests()
    {
        TemplateManager.Init(null);
        FinishLoading();
        SampleRole.Enter();
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_ANSWER, _ => _wins++);
        TaskGamePanel.Play(new() { answerId = 1, gameType = (int)TaskGamePanel.GameType.Eraser });
    }

    [Fact]
    public void TheWalkingKeysCleanTheLantern()
    {
        Wait(3);
        // Merely waiting wins nothing, so the win below comes from the keys.
        Assert.Equal(0, _wins);

        var hand = new Hand(World);
        foreach (var key in (Key[])[Key.W, Key.D, Key.S, Key.A, Key.S, Key.D])
        {
            hand.HoldKey(key);
            // The strokes zigzag over the lantern: long ones of 1.5 seconds sideways, short ones
            // of 0.3 seconds up or down to the next row.
            Wait(key is Key.A or Key.D ? 1.5 : 0.3);
            hand.ReleaseKey(key);
        }
        Wait(3);
        Assert.Equal(1, _wins);
    }

    /// <summary>As when the role is taken to another scene right after the game.</summary>
    [Fact]
    public void AWinCountsAlsoIfTheWindowIsClosedEarly()
    {
        Wait(0.5);
        UIManager.GetPanelScript<TaskGamePanel>()!.Node.FindBelow("Eraser")!.GetComponent<EraserGame>()!.Won!();
        Wait(0.5);
        // The win is reported with a delay. Closing the window within it must neither lose the
        // report nor send it twice, hence exactly 1 at the end.
        Assert.Equal(0, _wins);
        UIManager.HideAllPanelAboveNormal(true);
        Wait(3);
        Assert.Equal(1, _wins);
    }

    public override void Dispose()
    {
        SampleRole.Leave();
        base.Dispose();
    }
}

/*
 * Opens the death prompt in a melee battle, clicks the button for reviving on the spot and checks
 * which request goes out. The scene mode is static and would outlive the test, so Dispose sets it
 * back to Normal.
 */
using Orrin.Client.Combat;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;
using Orrin.Client.Scene;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Engine.Windows;

namespace Orrin.Client.Tests.Combat;

public sealed class DeadPromptTests : PanelFixture
{
    public DeadPromptTests()
    {
        AuthoredTables.Register();
        SampleRole.Enter();
        SampleServer.Connect();
    }

    public override void Dispose()
    {
        SetMode(SceneMode.Normal);
        base.Dispose();
    }

    [Fact]
    public void InABattlePlayersWhoCannotPayStillReviveAutomatically()
    {
        SetMode(SceneMode.MeleeBattle);
        UIManager.CreatePanel<DeadPromptPanel>(static prompt => prompt.ShowKilledContent(new("0,1", 2, "Quill", 20)));
        FinishLoading();
        var reviveHere = NodeOf("DeadPromptPanel")!.FindBelow("PlaceBtn")!.GetComponent<Button>()!;
        reviveHere.Clicked.Raise(reviveHere.Node);
        // 150 steps of 1/60 s give the prompt 2.5 s. The whole request list is compared
        // afterwards, so a second request would fail the test too.
        for (int i = 0; i < 150; i++)
            World.Step(1 / 60.0);
        Assert.Equal(["CH_CLIENT_CUSTOMMSG_REQUEST_RELIVE 1"], SampleServer.Requests);
    }

    private static void SetMode(SceneMode mode) =>
        typeof(GameSceneManager).GetProperty(nameof(GameSceneManager.mode))!.SetValue(null, mode);
}

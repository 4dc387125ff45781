/*
 * Fills the revenge record with five or six rows, opens the result panel for a won revenge fight
 * and checks whether its award node is active: with five victories it is, with six it is not.
 */
using Orrin.Client.Features.Rivals;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;

namespace Orrin.Client.Tests.Combat;

public sealed class ChallengeResultTests : PanelFixture
{
    /// <summary>The server only gives awards for some victories a day.</summary>
    [Theory]
    [InlineData(5, true)]
    [InlineData(6, false)]
    public void TheResultShowsNoAwardThatTheServerDoesNotGive(int victories, bool hasAward)
    {
        AuthoredTables.Register();
        SampleRole.Enter();
        // One row counts as one victory, so the number of rows is what decides about the award.
        for (int i = 0; i < victories; i++)
            SampleServer.AddRow(DataViewRecordNameDefine.revengePlayer, $"enemy {i}");
        UIManager.CreatePanel<EnemyChallengeOverPanel>(static window => window.Show(isWon: true, isAvenger: true));
        FinishLoading();
        Assert.Equal(hasAward, NodeOf("EnemyChallengeOverPanel")!.FindBelow("Award")!.Active);
    }
}

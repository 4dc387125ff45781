using Orrin.Client.Scene;
using Orrin.Client.Tests.Util;
using Orrin.Data.Tables;

namespace Orrin.Client.Tests.Role;

/// <summary>What the kind of a scene means for a role that becomes ready in it.</summary>
public sealed class SceneModeTests : ServedRole
{
    private const int Jail = 450;

    private readonly int _sceneBefore = GameSceneManager.sceneID;

    public override void Dispose()
    {
        GameSceneManager.sceneID = _sceneBefore;
        base.Dispose();
    }

    [Theory]
    [InlineData(7, "", true)]
    [InlineData(7, "SecretScene", false)]
    [InlineData(7, "ArenaScene", false)]
    [InlineData(7, "TeamScene", true)]
    [InlineData(7, "EnemyChallenge", false)]
    [InlineData(7, "FrontierTreasuryScene", false)]
    [InlineData(7, "GuildChaosFightScene", true)]
    [InlineData(Jail, "ArenaScene", true)] // the first kind that fits counts
    [InlineData(3001, "BattleGuide", true)]
    public void TheSceneSaysWhetherOneMayLeap(int id, string script, bool mayLeap)
    {
        using var scenes = new TestTable<SceneClientData>(new SceneClient { id = id, script = script, BornPos = "0,0,0" });
        GameSceneManager.sceneID = id;
        Role.canUseQinggong = !mayLeap;
        BecomeReady();
        Assert.Equal(mayLeap, Role.canUseQinggong);
    }
}

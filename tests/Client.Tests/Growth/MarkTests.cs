using System.Linq;
using Orrin.Client.Features;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.LocalServer.Features.Shared;

namespace Orrin.Client.Tests.Growth;

/// <summary>The mark at the player's side, with a role of the local server.</summary>
public sealed class MarkTests : RoleFixture
{
    private const string Refining = "Root/Side/ConcisePanel";

    private static Mark Own => Marks.OwnMark!;

    private static List<Attri> Attributes =>
        TemplateManager.GetTemplateData<MarkPropGrowData>()!.GetMarkPropById(Own.id)!.attrDic[Own.level];

    [Fact]
    public void ItComesWithItsFunctionAndGrowsToTheNextStar()
    {
        Assert.Equal(("", 0), (Role.markSkinID, View<MarkDataView>().markLevel));
        Prepare(crystals: 400, scales: 3);
        Assert.Equal(("mark_seal_jade", true, 1), (Role.markSkinID, Own.isHave, Own.level));
        long health = ReadPlayer(static player => player.MaxHP);

        UIManager.CreatePanel<MarkerPanel>();
        FinishLoading();
        int owned = Crystals();
        Click(nameof(MarkerPanel), $"{Refining}/ConciseNode/TenConciseBtn");
        WaitUntil(() => Crystals() == owned - 10);
        Assert.InRange(Attributes.Sum(static attribute => attribute.value), 10, int.MaxValue);

        // No more than ten, however long one waits.
        WaitForServer();
        WaitForServer();
        Assert.Equal(owned - 10, Crystals());

        while (!Attributes.TrueForAll(static attribute => attribute.canBreak))
        {
            int before = Crystals();
            Click(nameof(MarkerPanel), $"{Refining}/ConciseNode/OnceConciseBtn");
            WaitUntil(() => Crystals() < before);
        }
        FinishLoading();
        Click(nameof(MarkerPanel), $"{Refining}/BreakBtn");
        WaitUntil(() => Own.level == 2);
        Assert.Equal(120, Attributes.Find(static attribute => attribute.propName == "HPAdd")!.value); // what was refined stays
        Assert.InRange(ReadPlayer(static player => player.MaxHP), health + 200, long.MaxValue);
        FinishLoading();
        Assert.Equal(2, ChildrenOf("activeStarContainer").Count(static star => star.Active));
    }

    [Fact]
    public void ALookIsWonOnceItsConditionsAreMet()
    {
        Prepare(crystals: 1, scales: 5);
        UIManager.CreatePanel<MarkerPanel>();
        FinishLoading();
        TplMarkApperance gold = TemplateManager.GetTemplateData<MarkApperanceData>()!.Find("mark_seal_gold")!;

        // A scale too few, then a star too few.
        Win(gold);
        ChangePlayer(player => Bag.Add(player, "Item8050002", 1));
        Win(gold);
        WaitForServer();
        Assert.False(Role.Get<Marks>().Owns(gold.SkinID));

        ChangePlayer(player => player.Container(21)[1]!.Set("Level", 2));
        Win(gold);
        WaitUntil(() => Role.Get<Marks>().Owns(gold.SkinID));
        Assert.Equal(0, View<Features.Character.PackageDataView>().GetPackItemCountByItemId("Item8050002"));

        Marks.WearSkin(gold);
        WaitUntil(() => Role.markSkinID == gold.SkinID);
        FinishLoading();
        Assert.Equal([false, true, false], ChildrenOf("TabContainer").Select(static icon => icon.FindBelow("curUse")!.Active));
    }

    [Fact]
    public void ARunEndsWithTheMaterialAndTheWindowOpensAgainAndAgain()
    {
        Prepare(crystals: 4, scales: 0);
        UIManager.CreatePanel<MarkerPanel>();
        FinishLoading();
        Click(nameof(MarkerPanel), $"{Refining}/ConciseNode/TenConciseBtn");
        WaitUntil(() => Crystals() == 0);
        WaitForServer();
        WaitForServer();
        ChangePlayer(player => Bag.Add(player, "Item8050001", 5));
        WaitForServer();
        Assert.Equal(5, Crystals());

        // The scene changes, which closes the window, and a new role has the same mark.
        ChangePlayer(static player => player.GoTo(player.Scene!));
        for (int left = 4; left > 2; left--)
        {
            UIManager.CreatePanel<MarkerPanel>();
            FinishLoading();
            Click(nameof(MarkerPanel), $"{Refining}/ConciseNode/OnceConciseBtn");
            WaitUntil(() => Crystals() == left);
            UIManager.HidePanel<MarkerPanel>();
            FinishLoading();
        }
    }

    private static IEnumerable<Node> ChildrenOf(string name)
    {
        Node parent = NodeOf(nameof(MarkerPanel))!.FindBelow(name)!;
        return Enumerable.Range(0, parent.ChildCount).Select(parent.GetChild);
    }

    private static int Crystals() => View<Features.Character.PackageDataView>().GetPackItemCountByItemId("Item8050001");

    private void Prepare(int crystals, int scales)
    {
        LoadTexts();
        ChangePlayer(player =>
        {
            player.Set("Level", 8);
            Purse.Change(player, Currency.Copper, 100_000);
            Bag.Add(player, "Item8050001", crystals);
            if (scales > 0)
                Bag.Add(player, "Item8050002", scales);
        });
    }

    private void Win(TplMarkApperance skin)
    {
        UIManager.CreatePanel<MarkUnlockPanel>(window => window.ShowSkin(skin));
        FinishLoading();
        Click(nameof(MarkUnlockPanel), "unlockBtn");
        FinishLoading();
    }
}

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
public sealed class MarkTests : ServedRole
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
        long health = Ask(static player => player.MaxHP);

        UIManager.CreatePanel<MarkerPanel>();
        FinishLoading();
        int owned = Crystals();
        Press(nameof(MarkerPanel), $"{Refining}/ConciseNode/TenConciseBtn");
        Until(() => Crystals() == owned - 10);
        Assert.InRange(Attributes.Sum(static attribute => attribute.value), 10, int.MaxValue);

        // No more than ten, however long one waits.
        Serve(_ => { });
        Serve(_ => { });
        Assert.Equal(owned - 10, Crystals());

        while (!Attributes.TrueForAll(static attribute => attribute.canBreak))
        {
            int before = Crystals();
            Press(nameof(MarkerPanel), $"{Refining}/ConciseNode/OnceConciseBtn");
            Until(() => Crystals() < before);
        }
        FinishLoading();
        Press(nameof(MarkerPanel), $"{Refining}/BreakBtn");
        Until(() => Own.level == 2);
        Assert.Equal(120, Attributes.Find(static attribute => attribute.propName == "HPAdd")!.value); // what was refined stays
        Assert.InRange(Ask(static player => player.MaxHP), health + 200, long.MaxValue);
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
        Serve(player => Bag.Add(player, "Item8050002", 1));
        Win(gold);
        Serve(_ => { });
        Assert.False(Role.Get<Marks>().Owns(gold.SkinID));

        Serve(player => player.Container(21)[1]!.Set("Level", 2));
        Win(gold);
        Until(() => Role.Get<Marks>().Owns(gold.SkinID));
        Assert.Equal(0, View<Features.Character.PackageDataView>().GetPackItemCountByItemId("Item8050002"));

        Marks.WearSkin(gold);
        Until(() => Role.markSkinID == gold.SkinID);
        FinishLoading();
        Assert.Equal([false, true, false], ChildrenOf("TabContainer").Select(static icon => icon.FindBelow("curUse")!.Active));
    }

    [Fact]
    public void ARunEndsWithTheMaterialAndTheWindowOpensAgainAndAgain()
    {
        Prepare(crystals: 4, scales: 0);
        UIManager.CreatePanel<MarkerPanel>();
        FinishLoading();
        Press(nameof(MarkerPanel), $"{Refining}/ConciseNode/TenConciseBtn");
        Until(() => Crystals() == 0);
        Serve(_ => { });
        Serve(_ => { });
        Serve(player => Bag.Add(player, "Item8050001", 5));
        Serve(_ => { });
        Assert.Equal(5, Crystals());

        // The scene changes, which closes the window, and a new role has the same mark.
        Serve(static player => player.GoTo(player.Scene!));
        for (int left = 4; left > 2; left--)
        {
            UIManager.CreatePanel<MarkerPanel>();
            FinishLoading();
            Press(nameof(MarkerPanel), $"{Refining}/ConciseNode/OnceConciseBtn");
            Until(() => Crystals() == left);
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
        Serve(player =>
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
        Press(nameof(MarkUnlockPanel), "unlockBtn");
        FinishLoading();
    }
}

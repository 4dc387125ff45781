/*
 * Tests the mark's window: refining spends crystals to raise the attributes of the current star,
 * breaking through leads to the next star, and skins are unlocked with scales and a minimum star.
 * Prepare gives the role the level at which it receives the mark, together with the materials.
 * Each refining costs one crystal, so the tests use the number of crystals in the client's bag to
 * notice that the server has answered.
 */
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

    private static Mark OwnMark => Marks.OwnMark!;

    /// <summary>
    /// Holds the attributes of the current level only. After a breakthrough, the same property
    /// reads the list of the next level.
    /// </summary>
    private static List<Attri> Attributes =>
        TemplateManager.GetTemplateData<MarkPropGrowData>()!.GetMarkPropById(OwnMark.id)!.attrDic[OwnMark.level];

    [Fact]
    public void TheMarkComesWithItsFunctionAndReachesTheNextStar()
    {
        // Below the required level, there is neither a skin nor a mark.
        Assert.Equal(("", 0), (Role.markSkinID, View<MarkDataView>().markLevel));
        Prepare(crystals: 400, scales: 3);
        Assert.Equal(("mark_seal_jade", true, 1), (Role.markSkinID, OwnMark.isHave, OwnMark.level));
        long health = ReadPlayer(static player => player.MaxHP);

        UIManager.CreatePanel<MarkerPanel>();
        FinishLoading();
        int owned = CrystalCount();
        Click(nameof(MarkerPanel), $"{Refining}/ConciseNode/TenConciseBtn");
        WaitUntil(() => CrystalCount() == owned - 10);
        Assert.InRange(Attributes.Sum(static attribute => attribute.value), 10, int.MaxValue);

        // The series ends after ten refinings.
        WaitForServer();
        WaitForServer();
        // One crystal for each of the ten refinings. A series that went on would have spent more
        // during the waits.
        Assert.Equal(owned - 10, CrystalCount());

        // An attribute can only be refined up to a limit, and the breakthrough needs all of them
        // there. The loop waits for each answer before the next click. The 400 crystals must
        // suffice, as the count would otherwise stop falling and the wait would fail.
        while (!Attributes.TrueForAll(static attribute => attribute.canBreak))
        {
            int before = CrystalCount();
            Click(nameof(MarkerPanel), $"{Refining}/ConciseNode/OnceConciseBtn");
            WaitUntil(() => CrystalCount() < before);
        }
        FinishLoading();
        Click(nameof(MarkerPanel), $"{Refining}/BreakBtn");
        WaitUntil(() => OwnMark.level == 2);
        Assert.Equal(120, Attributes.Find(static attribute => attribute.propName == "HPAdd")!.value); // what was refined stays
        Assert.InRange(ReadPlayer(static player => player.MaxHP), health + 200, long.MaxValue);
        FinishLoading();
        Assert.Equal(2, ChildrenOf("activeStarContainer").Count(static star => star.Active));
    }

    [Fact]
    public void ASkinIsUnlockedOnceItsConditionsAreMet()
    {
        // One scale less than the price of six, so the first attempt fails for lack of material.
        // After another scale was added and the skin unlocked, none are left.
        Prepare(crystals: 1, scales: 5);
        UIManager.CreatePanel<MarkerPanel>();
        FinishLoading();
        TplMarkApperance skin = TemplateManager.GetTemplateData<MarkApperanceData>()!.Find("mark_seal_gold")!;

        // First, a scale is missing, then a star.
        Unlock(skin);
        ChangePlayer(player => Bag.Add(player, "Item8050002", 1));
        Unlock(skin);
        WaitForServer();
        Assert.False(Role.Get<Marks>().Owns(skin.SkinID));

        // Sets the star directly in the server's record of the mark, which saves the refining that
        // would lead there.
        ChangePlayer(player => player.Container(DataViewRecordNameDefine.MarkViewID)[1]!.Set("Level", 2));
        Unlock(skin);
        WaitUntil(() => Role.Get<Marks>().Owns(skin.SkinID));
        Assert.Equal(0, View<Features.Character.PackageDataView>().GetPackItemCountByItemId("Item8050002"));

        Marks.WearSkin(skin);
        WaitUntil(() => Role.markSkinID == skin.SkinID);
        FinishLoading();
        // The second icon belongs to the golden skin. The others must have lost their sign of
        // being in use.
        Assert.Equal([false, true, false], ChildrenOf("TabContainer").Select(static icon => icon.FindBelow("curUse")!.Active));
    }

    [Fact]
    public void ASeriesEndsWithTheMaterialAndTheWindowCanBeReopened()
    {
        // Too few for a series of ten, so it has to stop after four refinings.
        Prepare(crystals: 4, scales: 0);
        UIManager.CreatePanel<MarkerPanel>();
        FinishLoading();
        Click(nameof(MarkerPanel), $"{Refining}/ConciseNode/TenConciseBtn");
        WaitUntil(() => CrystalCount() == 0);
        WaitForServer();
        WaitForServer();
        // A series that was only paused would continue with these five crystals. That all of them
        // remain shows that it has ended.
        ChangePlayer(player => Bag.Add(player, "Item8050001", 5));
        WaitForServer();
        Assert.Equal(5, CrystalCount());

        // Entering the same scene again closes the window. The role's new object has the same mark.
        ChangePlayer(static player => player.GoTo(player.Scene!));
        // Leads from 5 crystals to 4 and then 3. The second round opens the window again after it
        // was hidden, and its button must still work.
        for (int remaining = 4; remaining > 2; remaining--)
        {
            UIManager.CreatePanel<MarkerPanel>();
            FinishLoading();
            Click(nameof(MarkerPanel), $"{Refining}/ConciseNode/OnceConciseBtn");
            WaitUntil(() => CrystalCount() == remaining);
            UIManager.HidePanel<MarkerPanel>();
            FinishLoading();
        }
    }

    private static IEnumerable<Node> ChildrenOf(string name)
    {
        Node parent = NodeOf(nameof(MarkerPanel))!.FindBelow(name)!;
        return Enumerable.Range(0, parent.ChildCount).Select(parent.GetChild);
    }

    private static int CrystalCount() => View<Features.Character.PackageDataView>().GetPackItemCountByItemId("Item8050001");

    /// <summary>
    /// Level 8 brings the mark. The copper is for costs other than crystals and scales. Without
    /// scales, nothing is added, so that the bag isn't asked for zero items.
    /// </summary>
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

    /// <summary>
    /// Only sends the request. Whether it succeeds depends on the conditions, so the caller waits
    /// for the skin or checks that it is missing.
    /// </summary>
    private void Unlock(TplMarkApperance skin)
    {
        UIManager.CreatePanel<MarkUnlockPanel>(window => window.ShowSkin(skin));
        FinishLoading();
        Click(nameof(MarkUnlockPanel), "unlockBtn");
        FinishLoading();
    }
}

/*
 * Puts up sample scenes that each show one tab of the character window with prepared data. The
 * base stage fills the sample bag, dresses two slots and registers fixed answers for refining and
 * recasting, and only then creates the panel, so that the window finds its data when it opens. The
 * derived stages differ in the tab, the slot and the soul they pass on. Two of them also send a
 * request once the panel has been asked for, and the fixed answer then brings a result to show.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Character.Stages;
using Orrin.Client.Objects.Stages;
using EquipPanelTab = Orrin.Client.Features.Character.CharacterMainPanel.EquipPanelTab;

namespace Orrin.Client.Features.Equipment;

/// <summary>An upgrade page, for a role with an orange necklace in a slot with a gem, and red trousers with stars.</summary>
public abstract class EquipPageStage(EquipPanelTab tab, int slot, string soul = "") : PanelStage
{
    /// <summary>
    /// The derived stages pass this slot as the literal 2, so a new number here has to be repeated
    /// there.
    /// </summary>
    private const int NecklaceSlot = 2;
    private const int TrousersSlot = 7;

    protected override void Open()
    {
        SampleBag.Enter();
        Wear(NecklaceSlot, "Equip0220001", (int)ItemQuality.Orange, 0);
        Wear(TrousersSlot, "Equip0720001", (int)ItemQuality.Red, 2);
        SampleServer.AddRow(DataViewRecordNameDefine.EquStrengthenRecordId, NecklaceSlot, 12, soul, 20, "Jewel20102", "", "", "");
        SampleServer.AddItem<PackageDataView>(30, ("Config", "Item2020003"), ("Amount", 40), ("UniqueID", "pearls"));
        SampleServer.AddItem<PackageDataView>(31, ("Config", "Item2020004"), ("Amount", 1), ("UniqueID", "moons"));
        // The answer ignores what was asked: whatever refining type or slot the request names, the
        // same numbers come back.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_Click,
            _ => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_BAPTISE_RESULT, 4, 69, 33, 25, 610));
        // Lock requests share this header and differ only in the sub-message, so the answer is
        // registered for the recast one.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_RECAST, MessageDefine.C2S_RECAST_SUBMSG.C2S_RECAST_SUBMSG_RECAST,
            _ => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_RECAST, 1, 1, "420:31,220:70,720:12,520:22"));
        UIManager.CreatePanel<CharacterMainPanel>(window => window.OnClickEquip(slot, (int)tab));
    }

    /// <summary>
    /// Both pieces get the same four extra attributes. The slot in the unique ID keeps them apart,
    /// as in "worn 2" and "worn 7".
    /// </summary>
    private static void Wear(int slot, string id, int quality, int stars) => SampleServer.AddItem<RoleEquipDataView>(slot,
        ("Config", id), ("Amount", 1), ("ColorLevel", quality), ("UniqueID", $"worn {slot}"),
        ("AddPackageModify", "220:61,320:38,620:25,120:540"), ("EquipStarLevel", stars));
}

public sealed class StrengthenStage() : EquipPageStage(EquipPanelTab.Strengthen, 1);

public sealed class CastStage() : EquipPageStage(EquipPanelTab.Cast, 1);

public sealed class GemMountStage() : EquipPageStage(EquipPanelTab.GemMount, 2);

/// <summary>A slot without a soul.</summary>
public sealed class EnchantStage() : EquipPageStage(EquipPanelTab.Enchant, 2);

/// <summary>A soul that can be fed.</summary>
public sealed class PerfuseStage() : EquipPageStage(EquipPanelTab.Enchant, 2, soul: "Soul2102");

/// <summary>A soul that can advance to the next class.</summary>
public sealed class AdvanceStage() : EquipPageStage(EquipPanelTab.Enchant, 2, soul: "Soul2103");

public sealed class RefineStage() : EquipPageStage(EquipPanelTab.Refine, 2);

public sealed class RecastStage() : EquipPageStage(EquipPanelTab.Recast, 2);

/// <summary>
/// Uses slot 7 because the trousers are worn with 2 stars, while the necklace has 0.
/// </summary>
public sealed class StarUpgradeStage() : EquipPageStage(EquipPanelTab.StarUpgrade, 7);

/// <summary>A refining result that isn't saved yet.</summary>
public sealed class RefinedStage() : EquipPageStage(EquipPanelTab.Refine, 2)
{
    protected override void Open()
    {
        base.Open();
        // Has to follow the base call, which registers the answer to this request. The 2 is the
        // slot given to the constructor.
        Forge.OnLogicRefine((int)RefinePage.ChooseRefineType.Normal, 2);
    }
}

/// <summary>A recasting result that isn't saved yet.</summary>
public sealed class RecastedStage() : EquipPageStage(EquipPanelTab.Recast, 2)
{
    protected override void Open()
    {
        base.Open();
        Forge.OnLogicRecast(2);
    }
}

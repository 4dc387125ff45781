/*
 * Sums up what the formed bonds of the two camps grant, and links to the window of each camp's
 * bonds. GetBondPackages adds the attributes up from the templates and the player's records;
 * ShowCamp turns the sums into lines and sets the camp's red dot. Nothing is cached, so each
 * paint, on getting the role or after a change in the bond records, counts afresh.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.Partners;

/// <summary>What the bonds of each side grant together, with links to the bonds.</summary>
public sealed class PartnerBondPrePanel : PanelLogic
{
    private const int MaxLines = 6;

    /// <summary>The attributes that the formed bonds of a side grant, by name.</summary>
    public static OrderedDictionary<string, float> GetBondPackages(CampType campType)
    {
        // Keeps the attributes in the order they are first met, which also settles the order of
        // equal sums when they are sorted later.
        var sum = new OrderedDictionary<string, float>();
        foreach (PartnerBondTpl bond in TemplateManager.GetTemplateData<PartnerBondData>()?.GetBondsByCampType((int)campType) ?? [])
        {
            // Also skips a bond without a record, so the result is empty while there is no role.
            if (RecordOf(bond) is not { BondState: BondState.BOND_STATE_ACTIVED } record)
                continue;
            // Attributes are joined by name: two bonds that grant 5 and 3 of the same one give a
            // single entry of 8.
            foreach (PartnerBondAddProperty attribute in Companions.GetBondPackageAddValue(
                Companions.GetBondPackageAddID(bond.bondID, record.BondLevel)))
                sum[attribute.propertyName] = sum.GetValueOrDefault(attribute.propertyName) + attribute.propertyValue;
        }
        return sum;
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("Root/ClosedBtn"), HideSelf);
        BindButton(Need<Button>("Back"), HideSelf, ButtonAniType.none);
        BindButton(Need<Button>("Root/Jiang/JiangBtn"),
            static () => UIManager.CreatePanel<PartnerBondPanel>(static bonds => bonds.ShowCamp(CampType.JIANG)), ButtonAniType.none);
        BindButton(Need<Button>("Root/Chao/ChaoBtn"),
            static () => UIManager.CreatePanel<PartnerBondPanel>(static bonds => bonds.ShowCamp(CampType.CHAO)), ButtonAniType.none);
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Companions>().partnerBondRecordData.Changed.Add(this, Repaint);
        Paint();
    }

    private static PartnerBondDataRecordItem? RecordOf(PartnerBondTpl bond) =>
        ObjectManager.mRole?.Get<Companions>().partnerBondRecordData.GetPartnerBondItem(bond.bondID);

    public override void Paint()
    {
        ShowCamp(CampType.JIANG, Need<Text>("Root/Jiang/JiangDescList"), Need("Root/Jiang/JiangBtn/RedPoint"));
        ShowCamp(CampType.CHAO, Need<Text>("Root/Chao/ChaoDescList"), Need("Root/Chao/ChaoBtn/RedPoint"));
    }

    private static void ShowCamp(CampType camp, Text lines, Node dot)
    {
        // Only the largest sums are shown: with eight attributes, the two smallest are left out
        // without a sign.
        string[] attributes = [.. GetBondPackages(camp).OrderByDescending(static attribute => attribute.Value).Take(MaxLines)
            .Select(static attribute =>
                UtilTools.FormatWith(TextManager.GetUIString("RolePanel_BondFormat2_1"), attribute.Key, attribute.Value))];
        lines.Content = attributes.Length > 0 ? string.Join("\n", attributes) : TextManager.GetUIString("PartnerNoBonds");
        // The dot depends on bonds that can be formed, not on those summed above. The comparison
        // with true makes a missing table or list count as no dot.
        dot.Active = TemplateManager.GetTemplateData<PartnerBondData>()?.GetBondsByCampType((int)camp)
            ?.Exists(static bond => RecordOf(bond)?.BondState == BondState.BOND_STATE_CAN_ACTIVE) == true;
    }
}

/*
 * Shows the bonds of one camp as a list on the left and the chosen bond in detail on the right.
 * ShowCamp sets the camp, clears the choice and paints; a click on a row changes the choice and
 * paints again, as does a change in the bond records. Paint is the one place that sorts the bonds
 * and makes the choice valid, before it fills the rows and the details from it.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.Partners;

/// <summary>The bonds of one nation. Those that can be formed come first.</summary>
public sealed class PartnerBondPanel : PanelLogic
{
    private NodeCopies _rows = null!;
    private NodeCopies _partners = null!;
    private CampType _camp;
    /// <summary>
    /// The id of the chosen bond, not its index, so the choice survives when the bonds are sorted
    /// anew.
    /// </summary>
    private string _chosen = "";

    /// <summary>
    /// Null without a role. The property hides the type of the same name, which is why static
    /// members are reached through Partners.Companions here.
    /// </summary>
    private static Companions? Companions => ObjectManager.mRole?.Get<Companions>();

    [OpenWith]
    public void ShowCamp(CampType camp)
    {
        (_camp, _chosen) = (camp, "");
        Paint();
    }

    protected override void OnInit()
    {
        _rows = new(Need("BondRow"), Need("Root/Left/Bonds/Viewport/Content"));
        _partners = new(Need("Partner"), Need("Root/Right/ConditionContainer"));
        BindButton(Need<Button>("Root/CloseBtn"), HideSelf);
        BindButton(Need<Button>("Back"), HideSelf, ButtonAniType.none);
        // The handler reads the choice at the click, so this one binding serves whichever bond is
        // chosen later.
        BindButton(Need<Button>("Root/Right/ActivityBtn"),
            () => Partners.Companions.OnLoginRequestActivePartnerBond(_chosen), coolTime: 0.5f);
    }

    protected override void OnRole(CRoleObject role) => role.Get<Companions>().partnerBondRecordData.Changed.Add(this, Repaint);

    private static PartnerBondDataRecordItem? RecordOf(PartnerBondTpl bond) =>
        Companions?.partnerBondRecordData.GetPartnerBondItem(bond.bondID);

    /// <summary>
    /// A bond without a record counts as not formed, as do all bonds while there is no role.
    /// </summary>
    private static BondState StateOf(PartnerBondTpl bond) => RecordOf(bond)?.BondState ?? BondState.BOND_STATE_NONE;

    public override void Paint()
    {
        // The sort is stable, so bonds of equal state keep the table's order. States formed, none,
        // can be formed come out as third, second, first.
        PartnerBondTpl[] bonds =
        [
            .. (TemplateManager.GetTemplateData<PartnerBondData>()?.GetBondsByCampType((int)_camp) ?? [])
                .OrderBy(
                    static bond => StateOf(bond) switch { BondState.BOND_STATE_CAN_ACTIVE => 0, BondState.BOND_STATE_NONE => 1, _ => 2 }),
        ];
        // Keeps a choice that is still listed, so a bond just formed stays chosen though its row
        // moves down. Otherwise the first sorted bond is taken, or an empty id if the camp has
        // none.
        if (!Array.Exists(bonds, bond => bond.bondID == _chosen))
            _chosen = bonds.FirstOrDefault()?.bondID ?? "";
        _rows.Show(bonds, ShowRow);
        BindTextFormat(Need<Text>("Root/Left/ActivityNum"), "PartnerBondPanel_ActivityNum",
            bonds.Count(static bond => StateOf(bond) == BondState.BOND_STATE_ACTIVED));
        Need("Root/Right").Active = bonds.Length > 0;
        if (Array.Find(bonds, bond => bond.bondID == _chosen) is { } chosen)
            ShowBond(chosen);
    }

    private void ShowRow(Node row, PartnerBondTpl bond)
    {
        row.FindChild("BondName")!.GetComponent<Text>()!.Content = TextManager.GetNameString(bond.bondID);
        row.FindChild("haveComplete")!.Active = StateOf(bond) == BondState.BOND_STATE_ACTIVED;
        row.FindChild("canActivity")!.Active = StateOf(bond) == BondState.BOND_STATE_CAN_ACTIVE;
        Button button = row.GetComponent<Button>()!;
        button.IsChosen = bond.bondID == _chosen;
        // Each row's handler captures its own bond. The whole window is painted, since the row
        // chosen before must lose its mark too.
        BindButton(button, () =>
        {
            _chosen = bond.bondID;
            Paint();
        }, ButtonAniType.none);
    }

    private void ShowBond(PartnerBondTpl bond)
    {
        (BondState state, int level) = (StateOf(bond), RecordOf(bond)?.BondLevel ?? 0);
        bool isFormed = state == BondState.BOND_STATE_ACTIVED;
        Need<Text>("Root/Right/Name").Content = TextManager.GetNameString(bond.bondID);
        BindText(Need<Text>("Root/Right/Intro"), "BondDesc" + bond.bondID);
        Need<Text>("Root/Right/Lv").Content = isFormed
            ? UtilTools.FormatWith(TextManager.GetUIString("PartnerBondPanel_Lv"), level)
            : TextManager.GetUIString("PartnerBondPanel_NoActivity");
        // For a formed bond this text is about the next level, while PropValue below holds what
        // the present level grants.
        Need<Text>("Root/Right/ConditionIntro").Content = PartnerTexts.ShowBondDesc(bond.bondID, state, level);
        (Need("Root/Right/PropGo").Active, Need("Root/Right/ActivityBtn").Active) = (isFormed, state == BondState.BOND_STATE_CAN_ACTIVE);
        Need<Text>("Root/Right/PropGo/PropValue").Content =
            string.Join("   ", Partners.Companions.GetBondPackageAddValue(Partners.Companions.GetBondPackageAddID(bond.bondID, level))
                .Select(PartnerTexts.Describe));
        _partners.Show(bond.bondPetArray, (head, partner) => SubPartnerLife.ShowHead(this, head, partner));
    }
}

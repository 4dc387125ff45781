/*
 * Shows the chosen partner's story and a row for each of its bonds, with the heads of the partners
 * that form the bond. Paint fills the rows through ShowBond, which fills the heads through
 * ShowHead. Rows are used again for other partners, so _heads remembers the head copies that
 * belong to each row.
 */
namespace Orrin.Client.Features.Partners;

/// <summary>The chosen partner's story and bonds.</summary>
[Layout("PartnerPanel/Root/PanelShow/Right/IntroducePanel")]
public sealed class SubPartnerLife : PartnerPanelLogic
{
    private const float BondsTop = 142;
    private const float BondsTopWithoutStory = 44;

    private readonly Dictionary<Node, NodeCopies> _heads = [];
    private NodeCopies _bonds = null!;

    /// <summary>Shows a partner of a bond, grey while the player doesn't have it.</summary>
    internal static void ShowHead(UIBase window, Node head, string partnerID)
    {
        bool isOwn = Companions.Owned.ContainsKey(partnerID);
        PartnerMainTpl? partner = TemplateManager.GetTemplateData<PartnerMainData>()?.Find(partnerID);
        UISprite picture = head.FindChild("RoleImageMask/RoleImage")!.GetComponent<UISprite>()!;
        picture.spriteName = partnerID;
        // The atlases' shader shows a picture with alpha 0 in grey.
        picture.Color = Color.White.WithAlpha(isOwn ? 1 : 0);
        // The colour text is numbered from 1 and quality from 0: quality 3 uses ColorLevel4, and a
        // partner that the player doesn't have uses ColorLevel1. Without a template the id takes
        // the place of the name.
        head.FindChild("RoleName")!.GetComponent<Text>()!.Content = UtilTools.FormatWith(
            TextManager.GetUIString($"ColorLevel{(isOwn ? PartnerTexts.QualityOf(partnerID) : 0) + 1}"),
            TextManager.GetNameString(partner?.partnerName ?? partnerID));
        window.BindImage(head.FindChild("BG")!.GetComponent<Image>(),
            PartnerTexts.GeneratePartnerFrameStrSquare(partner?.activeItemID ?? ""));
    }

    protected override void OnInit()
    {
        _bonds = new(Window.Node.FindChild("PoolItems/BondItem")!, Need("Bond/BondList/Viewport/Content"));
        BindButton(Need<Button>("ShengPingBtn"), FoldStory);
    }

    public override void Paint()
    {
        Need<Text>("Story").Content = TextManager.GetNameString("Desc" + Chosen.id);
        // A partner without bonds gives an empty list, and OfType drops bond ids that have no
        // template.
        _bonds.Show([.. (Row.bondArray ?? []).Select(static id => TemplateManager.GetTemplateData<PartnerBondData>()
            ?.GetBondInfoByBondID(id)).OfType<PartnerBondTpl>()], ShowBond);
    }

    /// <summary>Shows the story, or gives its space to the bonds.</summary>
    private void FoldStory()
    {
        // The story node's own Active flag holds the state. Paint doesn't touch it, so a folded
        // story stays folded when another partner is chosen.
        bool isShown = !Need("Story").Active;
        Need("Story").Active = isShown;
        Need<UISprite>("ShengPingBtn/Arrow").spriteName = isShown ? "arrow-up" : "arrow-down";
        Need("Bond").Area!.Stretch(top: isShown ? BondsTop : BondsTopWithoutStory);
    }

    private void ShowBond(Node row, PartnerBondTpl bond)
    {
        // Null when there is no role or no record of the bond. It then counts as not formed, at
        // level 0. When isFormed is true, state can't be null, which makes state! below valid.
        PartnerBondDataRecordItem? state = ObjectManager.mRole?.Get<Companions>().partnerBondRecordData.GetPartnerBondItem(bond.bondID);
        bool isFormed = state?.BondState == BondState.BOND_STATE_ACTIVED;
        row.FindChild("Name")!.GetComponent<Text>()!.Content = TextManager.GetNameString(bond.bondID);
        row.FindChild("Level")!.GetComponent<Text>()!.Content = isFormed
            ? TextManager.GetString("MountPanel_LevelHead") + state!.BondLevel
            : TextManager.GetString("RolePanel_BondState_0");
        row.FindChild("BondDesc")!.GetComponent<Text>()!.Content = PartnerTexts.ShowBondDesc(bond.bondID,
            state?.BondState ?? BondState.BOND_STATE_NONE, state?.BondLevel ?? 0);
        row.FindChild("ActivationBg")!.Active = isFormed;
        // The copies are made once per row and kept. Making them at every paint would add another
        // set of heads to the same row.
        if (!_heads.TryGetValue(row, out NodeCopies? heads))
            _heads[row] = heads = new(Window.Node.FindChild("PoolItems/RoleBondItem")!, row.FindChild("Partners")!);
        heads.Show(bond.bondPetArray, (head, partner) => ShowHead(this, head, partner));
    }
}

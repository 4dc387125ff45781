using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Equipment;

/// <summary>The tip of a piece of equipment. For a comparison, the tip of the worn piece is beside it.</summary>
public sealed class EquipTipPanel : PanelLogic
{
    private TipPanelObject? _worn;

    /// <summary>Decides what the tip shows.</summary>
    public enum OPENTYPE
    {
        /// <summary>The bag, with comparison and actions.</summary>
        PACKPANEL = 1,

        /// <summary>A worn piece, with the upgrades of its slot.</summary>
        CHARACTERPANEL = 2,
        MOUNT = 3,

        /// <summary>The bag beside the mounts, with comparison only.</summary>
        MOUNTBAG = 4,

        /// <summary>A link, or another player's equipment.</summary>
        CHAT = 5,
        NORMALTIP = 6,

        /// <summary>The auction, with comparison.</summary>
        AUCTION = 7,
        BORDERAUCTION = 8,

        /// <summary>A piece whose attributes aren't determined yet.</summary>
        UNKNOWNEQUIP = 9,
        NONE = 10,
    }

    /// <param name="compare">Also shows the worn piece, if the type allows it.</param>
    /// <param name="sex">The sex whose icon the piece shows; -1 is the player's.</param>
    [OpenWith]
    public void ShowEquip(PackDataViewBaseItem item, OPENTYPE openType, bool compare, int sex = -1)
    {
        Clear();
        if (compare)
            EquipmentComparison(item, openType);
        TipPanelObject tip = Need("AllPanel/TipObject").GetOrAddComponent<TipPanelObject>();
        if (openType == OPENTYPE.UNKNOWNEQUIP)
            tip.InitForUnKnownEquip(item, sex);
        else if (openType != OPENTYPE.NONE)
            tip.Init(item, openType is OPENTYPE.CHARACTERPANEL or OPENTYPE.MOUNT, sex);
        if (_worn != null)
            tip.CompareWithWorn();
        if (openType == OPENTYPE.PACKPANEL)
        {
            tip.ShowButtons();
            this.CloseWhenGone(item);
        }
        AlignTops();
    }

    /// <summary>Shows a worn piece, with its actions.</summary>
    [OpenWith]
    public void ShowWorn(PackDataViewEquipmentItem piece)
    {
        ShowEquip(piece, OPENTYPE.CHARACTERPANEL, compare: false);
        Need("AllPanel/TipObject").GetComponent<TipPanelObject>()!.ShowButtons("undress", "improve", "show");
    }

    /// <summary>Moves the tip to the left, beside another window that stays usable.</summary>
    public void SetLeftHideBG()
    {
        Need("Mask").Active = false;
        Need("AllPanel/TipObject").GetComponent<TipPanelObject>()!.MoveLeft();
        BindActive(_worn, false);
    }

    protected override void OnInit() => BindButton(Need<Button>("Mask"), HideSelf);

    protected override void OnClose(bool forceClose) => Clear();

    protected override Button? FindEscapeButton() => Need<Button>("Mask");

    private void EquipmentComparison(PackDataViewBaseItem item, OPENTYPE openType)
    {
        if (item.itemInfo is not EquipItemInfo piece || openType is not (OPENTYPE.PACKPANEL or OPENTYPE.AUCTION or OPENTYPE.MOUNTBAG))
            return;
        int slot = UtilsProp.GetEquipPosition(piece.strEquipType);
        if (slot == 0)
            LogSystem.Log("equip index is 0!");
        if (slot == 0 || RoleEquipmentInfo.GetEquipDataByIndex(slot) is not { } worn)
            return;
        Node copy = Need("AllPanel/TipObject").Copy(Need("AllPanel"));
        (copy.Name, copy.SiblingIndex) = ("Worn", 0);
        _worn = copy.GetOrAddComponent<TipPanelObject>();
        _worn.Init(worn, isOnBody: true);
        _worn.MarkAsWorn();
    }

    /// <summary>Aligns both tips at the top, so that their lines can be compared. The longer one is centred.</summary>
    private void AlignTops()
    {
        float height = Need("AllPanel/TipObject").GetComponent<TipPanelObject>()!.Height;
        if (_worn != null)
            height = Math.Max(height, _worn.Height);
        Need("AllPanel").Area!.AnchoredPosition = new(0, height / 2);
    }

    private void Clear()
    {
        if (Need("AllPanel/TipObject").GetComponent<TipPanelObject>() is { } shown)
            shown.Destory();
        if (_worn == null)
            return;
        _worn.Destory();
        _worn.Node.DestroyNow();
        _worn = null;
    }
}

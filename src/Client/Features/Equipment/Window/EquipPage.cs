using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Resources;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Equipment;

/// <summary>Base of the pages of <see cref="EquipPart"/>. If the slot has no suitable piece, the page says so.</summary>
public abstract class EquipPage : SubPanelLogic
{
    private readonly Dictionary<Node, NormalItem> _cells = [];

    protected int Slot { get; private set; } = 1;

    /// <summary>The worn piece in the slot, or null.</summary>
    protected PackDataViewEquipmentItem? Piece => RoleEquipmentInfo.GetEquipDataByIndex(Slot);

    /// <summary>The nodes for a piece that can be upgraded, and for none.</summary>
    protected abstract (Node Upgrade, Node None) Parts { get; }

    public void ShowSlot(int slot)
    {
        Slot = slot;
        Paint();
    }

    public override void Paint()
    {
        PackDataViewEquipmentItem? piece = Piece is { } worn && CanUpgrade(worn) ? worn : null;
        (Node upgrade, Node none) = Parts;
        (upgrade.Active, none.Active) = (piece is not null, piece is null);
        if (piece is not null)
            ShowPiece(piece);
    }

    /// <summary>Whether the player can leave the page. A page with an unsaved result returns false and asks what to do with it.</summary>
    public virtual bool OnBeforeChangeTab() => true;

    protected virtual bool CanUpgrade(PackDataViewEquipmentItem piece) => true;

    protected abstract void ShowPiece(PackDataViewEquipmentItem piece);

    protected override void OnHide()
    {
        foreach (Node parent in _cells.Keys.ToArray())
            RemoveCell(parent);
    }

    /// <summary>Shows the piece's name and level, and a cell that opens its tip.</summary>
    protected void ShowHeader(PackDataViewEquipmentItem piece, [NodeName] string cellNode, [NodeName(typeof(Text))] string name,
        [NodeName(typeof(Text))] string level)
    {
        ShowCell(Need(cellNode), new() { itemInfo = piece.itemInfo, showStar = true, btnAction = () => ShowEquipInfo(piece) });
        Need<Text>(name).Content = UtilsProp.GetColorName(piece.itemInfo!);
        BindTextFormat(Need<Text>(level), "ItemTipPanel_Level", piece.itemInfo!.iLimitLevel);
    }

    /// <summary>Shows an item in a node and reuses the node's cell.</summary>
    protected void ShowCell(Node parent, NormalItem.NormalItemParam shown)
    {
        if (!_cells.TryGetValue(parent, out NormalItem? cell))
        {
            cell = UIManager.LoadCommonUIs<NormalItem>(PoolManagerUtils.PoolKey.Prefab_NormalItem);
            if (cell == null)
                return;
            _cells.Add(parent, cell);
        }

        cell.Open(shown);
        cell.PutInto(parent);
    }

    protected void RemoveCell(Node parent)
    {
        if (_cells.Remove(parent, out NormalItem? cell))
            NormalItem.Recycle(ref cell);
    }

    /// <summary>
    /// Runs an action if the player has enough copper and items. If items are missing, it runs after a purchase in the quick shop, even of
    /// too few.
    /// </summary>
    protected static void RunIfAffordable(int copper, string item, int count, Action action)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        if (role.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_COPPER, copper, jumpTo: true, CheckItems, showTip: true))
            CheckItems();

        void CheckItems()
        {
            if (count == 0 || role.Get<Purse>().HaveEnoughItem(item, count, jumpTo: true, action))
                action();
        }
    }

    private static void ShowEquipInfo(PackDataViewEquipmentItem piece)
        => UIManager.CreatePanel<EquipTipPanel>(tip => tip.ShowEquip(piece, EquipTipPanel.OPENTYPE.CHARACTERPANEL, compare: false));
}

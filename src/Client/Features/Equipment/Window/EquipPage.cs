using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Resources;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Equipment;

/// <summary>
/// One way in which the piece in a slot gets better: a page of <see cref="EquipPart"/>. Nothing to do there is a part of the page, too.
/// </summary>
public abstract class EquipPage : SubPanelLogic
{
    private readonly Dictionary<Node, NormalItem> _cells = [];

    /// <summary>The slot that the page shows.</summary>
    protected int Slot { get; private set; } = 1;

    /// <summary>What the player wears there, or null.</summary>
    protected PackDataViewEquipmentItem? Piece => RoleEquipmentInfo.GetEquipDataByIndex(Slot);

    /// <summary>What shows for a piece that can be worked on, and what shows otherwise.</summary>
    protected abstract (Node Work, Node Nothing) Bodies { get; }

    /// <summary>Shows what can be done with a slot.</summary>
    public void ShowSlot(int slot)
    {
        Slot = slot;
        Paint();
    }

    /// <summary>Shows the slot anew, after something about it has changed.</summary>
    public override void Paint()
    {
        PackDataViewEquipmentItem? piece = Piece is { } worn && CanWorkOn(worn) ? worn : null;
        (Node work, Node nothing) = Bodies;
        (work.Active, nothing.Active) = (piece is not null, piece is null);
        if (piece is not null)
            ShowPiece(piece);
    }

    /// <summary>Whether the player may leave the page. One with an unsaved result asks him, and answers no.</summary>
    public virtual bool OnBeforeChangeTab() => true;

    protected virtual bool CanWorkOn(PackDataViewEquipmentItem piece) => true;

    protected abstract void ShowPiece(PackDataViewEquipmentItem piece);

    protected override void OnHide()
    {
        foreach (Node place in _cells.Keys.ToArray())
            TakeCell(place);
    }

    /// <summary>Names the piece, beside a cell that opens its tip.</summary>
    protected void ShowHead(PackDataViewEquipmentItem piece, [NodeName] string place, [NodeName(typeof(Text))] string name,
        [NodeName(typeof(Text))] string level)
    {
        ShowCell(Need(place), new() { itemInfo = piece.itemInfo, showStar = true, btnAction = () => ShowEquipInfo(piece) });
        Need<Text>(name).Content = UtilsProp.GetColorName(piece.itemInfo!);
        BindTextFormat(Need<Text>(level), "ItemTipPanel_Level", piece.itemInfo!.iLimitLevel);
    }

    /// <summary>Shows an item at a place; the cell that is there is used again.</summary>
    protected void ShowCell(Node place, NormalItem.NormalItemParam shown)
    {
        if (!_cells.TryGetValue(place, out NormalItem? cell))
        {
            cell = UIManager.LoadCommonUIs<NormalItem>(PoolManagerUtils.PoolKey.Prefab_NormalItem);
            if (cell == null)
                return;
            _cells.Add(place, cell);
        }

        cell.Open(shown);
        cell.PutInto(place);
    }

    protected void TakeCell(Node place)
    {
        if (_cells.Remove(place, out NormalItem? cell))
            NormalItem.GiveBack(ref cell);
    }

    /// <summary>
    /// Goes on if the player has enough copper and enough of an item. Who is short is led to more, and it goes on once he has that.
    /// </summary>
    protected static void Afford(int copper, string item, int count, Action goOn)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        if (role.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_COPPER, copper, jumpTo: true, CheckItems, showTip: true))
            CheckItems();

        void CheckItems()
        {
            if (count == 0 || role.Get<Purse>().HaveEnoughItem(item, count, jumpTo: true, goOn))
                goOn();
        }
    }

    private static void ShowEquipInfo(PackDataViewEquipmentItem piece)
        => UIManager.CreatePanel<EquipTipPanel>(tip => tip.ShowEquip(piece, EquipTipPanel.OPENTYPE.CHARACTERPANEL, compare: false));
}

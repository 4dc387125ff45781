/*
 * Shows a piece's extra attributes in rows, beside an unsaved result if the slot has one, and
 * swaps the start button for save and cancel while that result waits. A subclass must call
 * BindNodes before the page opens, because OnOpen and ShowPiece use the nodes stored there. Start
 * checks price and items and hands over to Send; the outcome arrives as a change of Result, and
 * OnResult repaints the page. Save passes the result on through SendSave and then clears it, while
 * cancel just clears it.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Equipment;

/// <summary>Base of the refining and recasting pages. A result only takes effect when the player saves it.</summary>
/// <typeparam name="TRow">The row for an attribute.</typeparam>
public abstract class ResultPage<TRow> : EquipPage where TRow : LockableProperty, new()
{
    private const float ButtonsBlockedSeconds = 0.5f;

    private readonly List<TRow> _rows = [];
    private PriceRow _price = null!;
    private Node _grid = null!;
    private Node _template = null!;

    /// <summary>Null if there is no price for the piece.</summary>
    protected abstract (CapitalType Currency, int Amount, string Items)? Price { get; }

    /// <summary>The text key of the question whether to save the result.</summary>
    protected abstract string Question { get; }

    protected abstract UnsavedResult Result { get; }

    /// <summary>
    /// A result counts only for the slot it was made for, so with another slot selected the page
    /// shows the start button.
    /// </summary>
    protected bool HasResult => Result.IsFor(Slot);

    protected abstract (Button Start, Button Save, Button Cancel) Buttons { get; }

    /// <summary>
    /// The message box answers later, so the tab change is refused while a result waits. Confirming
    /// saves the result but does not change the tab by itself.
    /// </summary>
    public override bool OnBeforeChangeTab()
    {
        if (!HasResult)
            return true;
        SystemPrompt.ShowMsgBox("", TextManager.GetUIString(Question), PromptType.Style.CANCEL_OK, _ => Save(),
            sureText: "RecastPanel_Keep",
            cancelText: "RecastPanel_LookAgain");
        return false;
    }

    protected void BindNodes(Node price, Node rows, Node template)
    {
        _price = price.GetOrAddComponent<PriceRow>();
        _price.Init();
        (_grid, _template) = (rows, template);
        BindButton(Buttons.Start, Start, coolTime: 0.5f);
        BindButton(Buttons.Save, Save);
        BindButton(Buttons.Cancel, () => Result.Clear());
    }

    protected override void OnOpen(params object?[] args)
    {
        _price.Open();
        Result.Changed.Add(this, OnResult);
    }

    protected override void OnHide()
    {
        base.OnHide();
        _price.Hide();
    }

    protected override void ShowPiece(PackDataViewEquipmentItem piece)
    {
        List<RefineData> current = UtilsProp.GetEquipExtraPropClient(piece.itemInfo);
        // Runs to the larger count so that surplus rows get hidden. With 3 attributes and 5 rows,
        // rows 0 to 2 are filled and 3 and 4 switched off; with 3 attributes and 2 rows, a row is
        // added at i = 2.
        for (int i = 0; i < Math.Max(current.Count, _rows.Count); i++)
        {
            if (i >= current.Count)
            {
                _rows[i].Node.Active = false;
                continue;
            }
            if (i == _rows.Count)
                AddRow();
            RefineData? result = HasResult ? Result.Properties.ElementAtOrDefault(i) : null;
            // The bar's maximum follows the new attribute if there is one, since its kind may
            // differ from the current one.
            _rows[i].Show(Slot, i, current[i], result, MaxOf((result ?? current[i]).refineClient));
        }
        var (work, save, cancel) = Buttons;
        (work.Node.Active, save.Node.Active, cancel.Node.Active) = (!HasResult, HasResult, HasResult);
        ShowPrice();
    }

    /// <summary>The amount at which the bar of an attribute is full.</summary>
    protected abstract int MaxOf(EquipAddPackTpl property);

    protected void ShowPrice()
    {
        _price.Node.Active = Price is not null;
        // The positional pattern does not match null, so without a price the row is only hidden.
        if (Price is var (currency, amount, items))
            _price.Show(currency, amount, items);
    }

    protected void ShowLocks() => _rows.ForEach(static row => row.ShowLock());

    protected abstract void Send(int slot);

    protected abstract void SendSave(int slot);

    private void AddRow()
    {
        TRow row = _template.Copy(_grid).GetOrAddComponent<TRow>();
        row.Init();
        _rows.Add(row);
    }

    private void OnResult(UnsavedResult result)
    {
        if (!IsOpened)
            return;
        // Repaints for a cleared result too, which brings the start button back.
        Paint();
        if (!HasResult)
            return;

        // A double click on the start button must not press the buttons that replace it.
        ButtonCoolTimerManager.Click(Buttons.Save, ButtonsBlockedSeconds);
        ButtonCoolTimerManager.Click(Buttons.Cancel, ButtonsBlockedSeconds);
    }

    private void Start()
    {
        // Without a price or a role nothing happens; too little money stops here as well, with a
        // tip from the purse.
        if (Price is not var (currency, amount, items) || ObjectManager.mRole is not { } role
            || !role.Get<Purse>().HaveEnoughMoney(currency, amount, showTip: true))
            return;
        // Find stops at the first item the player lacks, so the message names one item even if
        // several are missing.
        if (AwardManager.ConvertToList(items)
            .Find(item => !role.Get<Purse>().HaveEnoughItem(item.itemInfo!.strID, item.stackNumber)) is { } missing)
            SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString("RefinePanel_NeedItem"),
                UtilTools.GetItemColorNameById(missing.itemInfo!.strID)), isSystem: true);
        else
            Send(Slot);
    }

    /// <summary>The page shows the new attributes once the server has changed the piece.</summary>
    private void Save()
    {
        // Sent before the clearing, so that SendSave can still read the result.
        SendSave(Slot);
        Result.Clear();
    }
}

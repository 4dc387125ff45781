using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Equipment;

/// <summary>
/// A page whose work first shows what would come of it. The player keeps that or not, and doesn't leave the page before he has decided. A
/// result that comes while he looks at another slot waits there for him.
/// </summary>
/// <typeparam name="TRow">Shows an attribute of the piece.</typeparam>
public abstract class ResultPage<TRow> : EquipPage where TRow : LockableProperty, new()
{
    private const float Hesitation = 0.5f;

    private readonly List<TRow> _rows = [];
    private PriceRow _price = null!;
    private Node _grid = null!;
    private Node _template = null!;

    /// <summary>What the work costs now; null when it can't be done.</summary>
    protected abstract (CapitalType Currency, int Amount, string Items)? Price { get; }

    /// <summary>Asks whether to keep the result.</summary>
    protected abstract string Question { get; }

    protected abstract UnsavedResult Result { get; }

    protected bool HasResult => Result.IsFor(Slot);

    /// <summary>The buttons that do the work, keep the result, and drop it.</summary>
    protected abstract (Button Work, Button Save, Button Cancel) Buttons { get; }

    public override bool OnBeforeChangeTab()
    {
        if (!HasResult)
            return true;
        SystemPrompt.ShowMsgBox("", TextManager.GetUIString(Question), PromptType.Style.CANCEL_OK, _ => Save(),
            sureText: "RecastPanel_Keep",
            cancelText: "RecastPanel_LookAgain");
        return false;
    }

    /// <summary>Makes the rows, the price and the buttons ready.</summary>
    protected void Prepare(Node price, Node rows, Node template)
    {
        _price = price.GetOrAddComponent<PriceRow>();
        _price.Init();
        (_grid, _template) = (rows, template);
        BindButton(Buttons.Work, Work, coolTime: 0.5f);
        BindButton(Buttons.Save, Save);
        BindButton(Buttons.Cancel, () => Result.Settle());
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
        List<RefineData> now = UtilsProp.GetEquipExtraPropClient(piece.itemInfo);
        for (int i = 0; i < Math.Max(now.Count, _rows.Count); i++)
        {
            if (i >= now.Count)
            {
                _rows[i].Node.Active = false;
                continue;
            }
            if (i == _rows.Count)
                AddRow();
            RefineData? result = HasResult ? Result.Properties.ElementAtOrDefault(i) : null;
            _rows[i].Show(Slot, i, now[i], result, MostOf((result ?? now[i]).refineClient));
        }
        var (work, save, cancel) = Buttons;
        (work.Node.Active, save.Node.Active, cancel.Node.Active) = (!HasResult, HasResult, HasResult);
        ShowPrice();
    }

    /// <summary>How far an attribute can go.</summary>
    protected abstract int MostOf(EquipAddPackTpl property);

    protected void ShowPrice()
    {
        _price.Node.Active = Price is not null;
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

    /// <summary>The buttons that decide come where the one was that did the work: a second press on that must not decide.</summary>
    private void OnResult(UnsavedResult result)
    {
        if (!IsOpened)
            return;
        Paint();
        if (!HasResult)
            return;
        ButtonCoolTimerManager.Click(Buttons.Save, Hesitation);
        ButtonCoolTimerManager.Click(Buttons.Cancel, Hesitation);
    }

    private void Work()
    {
        if (Price is not var (currency, amount, items) || ObjectManager.mRole is not { } role
            || !role.Get<Purse>().HaveEnoughMoney(currency, amount, showTip: true))
            return;
        if (AwardManager.ConvertToList(items)
            .Find(thing => !role.Get<Purse>().HaveEnoughItem(thing.itemInfo!.strID, thing.stackNumber)) is { } missing)
            SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString("RefinePanel_NeedItem"),
                UtilTools.GetItemColorNameById(missing.itemInfo!.strID)), isSystem: true);
        else
            Send(Slot);
    }

    /// <summary>The page shows what was saved once the server has changed the piece.</summary>
    private void Save()
    {
        SendSave(Slot);
        Result.Settle();
    }
}

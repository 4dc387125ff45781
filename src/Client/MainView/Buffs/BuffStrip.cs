/*
 * Changes to the buffs, to the role's event buffs or to the server's time only set a flag, and the
 * next OnFrame rebuilds the whole strip from both sources of buffs. Each entry takes an icon and a
 * list row from pools, and its ShownBuff keeps both so that Clear can give them back. Between
 * refills, each frame rewrites the labels whose second has changed and updates the debuff's
 * picture. An entry that runs out requests a refill too, which then leaves it out.
 */
using Orrin.Client.Combat;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Shop;
using Orrin.Client.Resources;
using Orrin.Client.Role;

namespace Orrin.Client.MainView.Buffs;

/// <summary>
/// Icons for buffs with their remaining time, and the list that explains them. A refill removes all first, so that nothing remains of an
/// earlier buff, role or scene.
/// </summary>
public sealed class BuffStrip : MainBlock
{
    private const string IconPool = PoolManagerUtils.PoolKey.Prefab_BuffItem;
    private const string RowPool = PoolManagerUtils.PoolKey.Prefab_BuffPrefab;

    /// <summary>The item that removes the debuffs of former prisoners.</summary>
    private const string Soap = "Item8650002";

    private static readonly string[] s_prisonerBuffs = ["Buff_Prisoner_01", "Buff_Prisoner_02"];

    /// <summary>
    /// Event buffs come first, then the role's own, in the order in which Refill adds them. The
    /// list can't open while this is empty.
    /// </summary>
    private readonly List<ShownBuff> _buffs = [];
    private Node _list = null!;
    private Node _strip = null!;

    /// <summary>Shows the remaining time of a debuff.</summary>
    private Node _debuff = null!;
    private UISprite _debuffBackground = null!;
    private UISprite _debuffFill = null!;
    private bool _needsRefill;
    private bool _hasOfferedSoap;

    /// <summary>Whether the list that explains the buffs is open.</summary>
    internal bool IsListOpen => _list.Active;

    /// <summary>Opens the list that explains the buffs, if there are any, or closes it.</summary>
    public void ShowBuffContainer(bool flag) => Need("BuffList").Active = flag && _buffs.Count > 0;

    protected internal override void OnInit()
    {
        (_list, _strip, _debuff) = (Need("BuffList"), Need("BuffMainContainer"), Need("Center/BuffEffect"));
        (_debuffBackground, _debuffFill) = (Need<UISprite>("DebuffEffect"), Need<UISprite>("DeBuff"));
        UIManager.CreateUIPrefabPool<BuffItemInfo>(IconPool, Need("BuffItemInfo"));
        UIManager.CreateUIPrefabPool<BuffPrefabInfo>(RowPool, Need("BuffPrefabInfo"));
        // A click on any icon toggles the one list, whichever buff the icon belongs to.
        BuffItemInfo.ClickBuffCallBack.Add(this, _ => ShowBuffContainer(!_list.Active));
        var buffs = Instance.Get<BufferDataView>()!;
        buffs.mBuffAdd.Add(this, _ => RequestRefill());
        buffs.mBuffChange.Add(this, _ => RequestRefill());
        buffs.mBuffRemove.Add(this, _ => RequestRefill());
    }

    /// <summary>
    /// These listeners belong to the new role's data, so they are added here for each role and not
    /// in OnInit.
    /// </summary>
    protected internal override void OnReady(CRoleObject role)
    {
        role.Get<Welfare>().eventBuffData.Changed.Add(this, _ => RequestRefill());
        // Before the server's time is known, the remaining time of buffs can't be calculated.
        UtilTools.CorrectionTime.Add(this, _ => RequestRefill());
        RequestRefill();
        OfferSoap();
    }

    protected internal override void OnLeave() => Clear();

    protected internal override bool TryClose()
    {
        // Read before closing, since the result tells whether there was something to close; if
        // not, Escape passes on.
        bool isOpen = _list.Active;
        ShowBuffContainer(false);
        return isOpen;
    }

    protected override void OnFrame()
    {
        if (_needsRefill)
            Refill();
        // This follows the refill, so that new entries get their time and the debuff's picture in
        // the same frame.
        foreach (var buff in _buffs)
            UpdateTime(buff);
        ShowCurBuffEffect();
        // A press on the strip is left out because a click on an icon toggles the list itself. If
        // the press closed it first, the click would open it again.
        if (World.Input.PointerPressed && _list.Active && !IsUnderPointer(_list) && !IsUnderPointer(_strip))
            ShowBuffContainer(false);
    }

    protected override void OnDestroyed()
    {
        UIManager.DestroyPrefabPool(IconPool);
        UIManager.DestroyPrefabPool(RowPool);
    }

    /// <summary>
    /// Several changes before the next frame cost just one refill this way.
    /// </summary>
    private void RequestRefill() => _needsRefill = true;

    private void Refill()
    {
        // Clear closes the list, so its state is kept here and restored at the end. It stays
        // closed if no buff is left.
        bool isOpen = _list.Active;
        Clear();
        // The strip is already empty here and stays so. Without the server's time, the listener on
        // CorrectionTime requests the next try.
        if (!UtilTools.SynTimer || Role is not { } role)
            return;
        foreach (var buff in role.Get<Welfare>().eventBuffData.GetAllData().Values)
            if (buff.buffClient is { } row)
                Add(new(buff, row));
        foreach (var buff in Instance.Get<BufferDataView>()!.buffDataViewObjectItems.Values)
            Add(new(buff));
        ShowBuffContainer(isOpen);
    }

    private void Add(ShownBuff buff)
    {
        // Data can still hold a buff that has run out. Skipping it keeps a refill requested by
        // UpdateTime from bringing it back.
        if (buff.Seconds <= 0)
            return;
        _buffs.Add(buff);
        // If the pool gives nothing, the buff stays in the list of buffs without an icon or row,
        // which is why later code checks both for null.
        if (UIManager.PopPrefab<BuffItemInfo>(IconPool).OrNull() is { } icon)
        {
            icon.Node.AttachTo(Need(buff.IsDebuff ? "DeBufferContainer" : "BufferContainer"));
            icon.Open();
            icon.Show(buff);
            buff.Icon = icon;
        }

        if (UIManager.PopPrefab<BuffPrefabInfo>(RowPool).OrNull() is { } row)
        {
            row.Node.AttachTo(Need("BuffListContent"));
            row.Open();
            row.Show(buff);
            buff.ListRow = row;
        }
    }

    private void Clear()
    {
        // Reset before Refill adds anything, so that a request made during or after the refill
        // isn't lost.
        _needsRefill = false;
        foreach (var buff in _buffs)
        {
            UIManager.RecycleCommonUI<BuffItemInfo>(IconPool, buff.Icon.OrNull()?.Node);
            UIManager.RecycleCommonUI<BuffPrefabInfo>(RowPool, buff.ListRow.OrNull()?.Node);
        }

        _buffs.Clear();
        _list.Active = _debuff.Active = false;
    }

    /// <summary>
    /// Seconds are rounded up, so 4.9 and 4.2 both give 5, and the labels are written again only
    /// when 4 is reached.
    /// </summary>
    private void UpdateTime(ShownBuff buff)
    {
        int seconds = buff.Seconds;
        if (seconds == buff.ShownSeconds)
            return;
        buff.ShownSeconds = seconds;
        // This runs inside the loop over the buffs. Refilling at once would change that collection
        // during the loop and throw, so the request waits for the next frame.
        if (seconds <= 0)
            RequestRefill();
        buff.Icon.OrNull()?.BufferTimer(seconds);
        buff.ListRow.OrNull()?.BuffRemainTimeCountDown(seconds);
    }

    /// <summary>Shows a picture for the first debuff that has one. It empties with the remaining time.</summary>
    private void ShowCurBuffEffect()
    {
        ShownBuff? debuff = null;
        foreach (var buff in _buffs)
            if (buff.IsDebuff && buff.Row.EffectBg.Length > 0)
            {
                debuff = buff;
                break;
            }

        _debuff.Active = debuff != null;
        if (debuff == null)
            return;
        // With a duration of 20 seconds and 5 remaining, the fill is 0.25. Event buffs have no
        // known duration, so their picture stays full.
        _debuffBackground.spriteName = debuff.Row.EffectBg;
        (_debuffFill.spriteName, _debuffFill.FillAmount) = (debuff.Row.EffectFront, debuff.RemainingShare);
    }

    private bool IsUnderPointer(Node node)
    {
        // The rectangle is in the node's own coordinates, so the pointer's position is converted
        // before the test.
        var area = node.Area!;
        return area.Rect.Contains(area.ToLocal(World.Input.PointerPosition));
    }

    /// <summary>Offers to remove the debuffs of former prisoners, once while the main window exists.</summary>
    private void OfferSoap()
    {
        // The flag is set only once a prisoner debuff is found. Until then, each new role is
        // checked again.
        if (_hasOfferedSoap || !Array.Exists(s_prisonerBuffs, Instance.Get<BufferDataView>()!.IsContainerDebuff))
            return;
        _hasOfferedSoap = true;
        SystemPrompt.ShowMsgBox(strContent: TextManager.GetUIString("BuyItemClearDebuff"),
            style: PromptType.Style.CANCEL_OK, funOk: static _ => UseSoap());
    }

    private static void UseSoap()
    {
        // The bag is searched when the player agrees, not when the question appears. One item of
        // the first stack is used; without any, a second question leads to the shop.
        if (Instance.Get<PackageDataView>()!.GetListByItemId(Soap).FirstOrDefault() is { } soap)
            Bag.OnLogicUseItem(soap.uniqueId, 1);
        else
            SystemPrompt.ShowMsgBox(
                strContent: TextManager.GetUIString("ItemNotEnough"), style: PromptType.Style.CANCEL_OK,
                funOk: static _ => PayShoppingPanel.ShowGood(0, Soap));
    }
}

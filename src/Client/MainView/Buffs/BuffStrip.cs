using Orrin.Client.Combat;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Shop;
using Orrin.Client.Resources;
using Orrin.Client.Role;

namespace Orrin.Client.MainView.Buffs;

/// <summary>
/// Blessings and curses on the role, in rows that count down and go. A click on one opens the list that says what they do. Whatever
/// changes, the rows are filled anew in the next frame, so nothing of an earlier buff, role or scene stays.
/// </summary>
public sealed class BuffStrip : MainBlock
{
    private const string IconPool = PoolManagerUtils.PoolKey.Prefab_BuffItem;
    private const string LinePool = PoolManagerUtils.PoolKey.Prefab_BuffPrefab;

    /// <summary>Washes off what a prisoner bears.</summary>
    private const string Soap = "Item8650002";

    private static readonly string[] s_prisonerBuffs = ["Buff_Prisoner_01", "Buff_Prisoner_02"];

    private readonly List<ShownBuff> _buffs = [];
    private Node _list = null!;
    private Node _strip = null!;

    /// <summary>How the first curse runs out.</summary>
    private Node _curse = null!;
    private UISprite _curseBack = null!;
    private UISprite _curseLeft = null!;
    private bool _isStale;
    private bool _hasOffered;

    /// <summary>The player reads what his buffs do.</summary>
    internal bool IsOpen => _list.Active;

    /// <summary>Opens or closes the list that explains the buffs.</summary>
    public void ShowBuffContainer(bool flag) => Need("BuffList").Active = flag && _buffs.Count > 0;

    protected internal override void OnInit()
    {
        (_list, _strip, _curse) = (Need("BuffList"), Need("BuffMainContainer"), Need("Center/BuffEffect"));
        (_curseBack, _curseLeft) = (Need<UISprite>("DebuffEffect"), Need<UISprite>("DeBuff"));
        UIManager.CreateUIPrefabPool<BuffItemInfo>(IconPool, Need("BuffItemInfo"));
        UIManager.CreateUIPrefabPool<BuffPrefabInfo>(LinePool, Need("BuffPrefabInfo"));
        BuffItemInfo.ClickBuffCallBack.Add(this, _ => ShowBuffContainer(!_list.Active));
        var buffs = Instance.Get<BufferDataView>()!;
        buffs.mBuffAdd.Add(this, _ => Refill());
        buffs.mBuffChange.Add(this, _ => Refill());
        buffs.mBuffRemove.Add(this, _ => Refill());
    }

    protected internal override void OnReady(CRoleObject role)
    {
        role.Get<Welfare>().eventBuffData.Changed.Add(this, _ => Refill());
        // Before the server's time is known, nobody can say how much of a buff is left.
        UtilTools.CorrectionTime.Add(this, _ => Refill());
        Refill();
        OfferSoap();
    }

    protected internal override void OnLeave() => Clear();

    protected internal override bool TryClose()
    {
        bool isOpen = _list.Active;
        ShowBuffContainer(false);
        return isOpen;
    }

    protected override void OnFrame()
    {
        if (_isStale)
            Fill();
        foreach (var buff in _buffs)
            CountDown(buff);
        ShowCurBuffEffect();
        if (World.Input.PointerPressed && _list.Active && !IsBelowPointer(_list) && !IsBelowPointer(_strip))
            ShowBuffContainer(false);
    }

    protected override void OnDestroyed()
    {
        UIManager.DestroyPrefabPool(IconPool);
        UIManager.DestroyPrefabPool(LinePool);
    }

    private void Refill() => _isStale = true;

    private void Fill()
    {
        bool isOpen = _list.Active;
        Clear();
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
        if (buff.Seconds <= 0)
            return;
        _buffs.Add(buff);
        if (UIManager.PopPrefab<BuffItemInfo>(IconPool).OrNull() is { } icon)
        {
            icon.Node.AttachTo(Need(buff.IsCurse ? "DeBufferContainer" : "BufferContainer"));
            icon.Open();
            icon.Show(buff);
            buff.Icon = icon;
        }

        if (UIManager.PopPrefab<BuffPrefabInfo>(LinePool).OrNull() is { } line)
        {
            line.Node.AttachTo(Need("BuffListContent"));
            line.Open();
            line.Show(buff);
            buff.Line = line;
        }
    }

    private void Clear()
    {
        _isStale = false;
        foreach (var buff in _buffs)
        {
            UIManager.RecycleCommonUI<BuffItemInfo>(IconPool, buff.Icon.OrNull()?.Node);
            UIManager.RecycleCommonUI<BuffPrefabInfo>(LinePool, buff.Line.OrNull()?.Node);
        }

        _buffs.Clear();
        _list.Active = _curse.Active = false;
    }

    private void CountDown(ShownBuff buff)
    {
        int seconds = buff.Seconds;
        if (seconds == buff.Told)
            return;
        buff.Told = seconds;
        if (seconds <= 0)
            Refill();
        buff.Icon.OrNull()?.BufferTimer(seconds);
        buff.Line.OrNull()?.BuffRemainTimeCountDown(seconds);
    }

    /// <summary>The first curse that has a picture of its own shows how it runs out, beside the role.</summary>
    private void ShowCurBuffEffect()
    {
        ShownBuff? first = null;
        foreach (var buff in _buffs)
            if (buff.IsCurse && buff.Row.EffectBg.Length > 0)
            {
                first = buff;
                break;
            }

        _curse.Active = first != null;
        if (first == null)
            return;
        _curseBack.spriteName = first.Row.EffectBg;
        (_curseLeft.spriteName, _curseLeft.FillAmount) = (first.Row.EffectFront, first.Part);
    }

    private bool IsBelowPointer(Node node)
    {
        var area = node.Area!;
        return area.Rect.Contains(area.ToLocal(World.Input.PointerPosition));
    }

    /// <summary>Once after each login.</summary>
    private void OfferSoap()
    {
        if (_hasOffered || !Array.Exists(s_prisonerBuffs, Instance.Get<BufferDataView>()!.IsContainerDebuff))
            return;
        _hasOffered = true;
        SystemPrompt.ShowMsgBox(strContent: TextManager.GetUIString("BuyItemClearDebuff"),
            style: PromptType.Style.CANCEL_OK, funOk: static _ => Wash());
    }

    private static void Wash()
    {
        if (Instance.Get<PackageDataView>()!.GetListByItemId(Soap).FirstOrDefault() is { } soap)
            Bag.OnLogicUseItem(soap.uniqueId, 1);
        else
            SystemPrompt.ShowMsgBox(
                strContent: TextManager.GetUIString("ItemNotEnough"), style: PromptType.Style.CANCEL_OK,
                funOk: static _ => PayShoppingPanel.ShowGood(0, Soap));
    }
}

/*
 * Works through a queue of offers copied from the package data, always showing the first one.
 * Accepting or declining removes it from the queue and its source collections, then RefreshFastUse
 * shows the next or hides the panel when none is left. Visibility is left to an Interruptions
 * request, which calls Appear and Disappear. Automatic offers cover the world with a mask, can't
 * be closed and accept themselves after a countdown.
 */
using Orrin.Client.Features.Equipment;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Character;

/// <summary>Offers items for immediate use, one after another. Some gifts are used automatically.</summary>
public sealed class FastUsePanel : PanelLogic
{
    private const string Timer = "FastEquip";
    private const int CountdownSeconds = 5;
    private const int WearSound = 141;
    private const int UseSound = 140;

    private static readonly string[] s_starterEquipment = ["Equip10111001", "Equip10111002", "Equip10111003"];

    private readonly List<PackDataViewBaseItem> _offers = [];
    private NormalItem? _cell;
    private int? _sound;

    /// <summary>
    /// Kept across consecutive offers of one kind, so that they don't ask for attention again each
    /// time.
    /// </summary>
    private Interruptions.Request? _request;
    private Speech _kind;

    internal override bool CoversWorld => Need("Mask").Active;

    private static PackageDataView Items => Instance.Get<PackageDataView>()!;

    /// <summary>Shows the current offers.</summary>
    public void RefreshPackInfoDic()
    {
        // The order of the sources is the order of the offers. Items above the role's level or no
        // longer in the bag are left out, and without a role the list stays empty, which hides the
        // panel.
        _offers.Clear();
        _offers.AddRange(Items.mustUstItems.Concat(Items.fastEquipDic.Values)
            .Concat(Items.fastPackItems)
            .Concat(Items.fastEnchantDic.Values)
            .Where(item => ObjectManager.mRole?.mLevel >= item.itemInfo!.iLimitLevel && Items.GetPackItemByUID(item.uniqueId) is not null));
        RefreshFastUse();
    }

    protected override void OnInit() => BindButton(Need<Button>("Root/ClosedBtn"), Decline);

    protected override Button FindYesButton() => Need<Button>("Root/Button");

    protected override void OnOpen(params object?[] showParams) => RefreshPackInfoDic();

    protected override void OnClose(bool forceClose)
    {
        // Stops a running countdown, which would otherwise accept an offer after the panel has
        // closed.
        TimerManager.Destroy(Timer);
        NormalItem.Recycle(ref _cell);
        _request?.End();
        _request = null;
        Need("Root").Active = false;
        _offers.Clear();
        Items.fastEquipDic.Clear();
    }

    private void RefreshFastUse()
    {
        TimerManager.Destroy(Timer);
        NormalItem.Recycle(ref _cell);
        if (_offers.Count == 0)
        {
            HideSelf();
            return;
        }

        PackDataViewBaseItem item = _offers[0];
        Need<Text>("Root/Title").Content = UtilsProp.GetColorName(item.itemInfo!);
        // The cell shows how many the bag holds of this item id, while accepting uses only this
        // stack.
        _cell = UIManager.CreateNormalItem(item.itemInfo, Items.GetPackItemCountByItemId(item.itemInfo!.strID),
            battleAbility: item.battleAbility);
        if (_cell != null)
            _cell.PutInto(Need("Root/ItemPoint"));
        ShowOffer(item);
    }

    private void ShowOffer(PackDataViewBaseItem item)
    {
        bool isGift = FastUse.AutoUsedGifts.Contains(item.itemInfo!.strID), isStarter = s_starterEquipment.Contains(item.itemInfo.strID);
        (Need("Root/ClosedBtn").Active, Need("Mask").Active) = (!isGift && !isStarter, isGift || isStarter);
        // An automatic gift is used one at a time, any other ordinary item as a whole stack: a
        // stack of 5 passes 1 or 5.
        var (label, sound, use) = item.itemInfo switch
        {
            EquipItemInfo => ("FastUsePanel_EquipUse", WearSound, (Action)(() => DressEquip(item))),
            EnchantingInfo soul => ("FastUsePanel_ItemEnchant", UseSound,
                () => Forge.OnLogicEnchanting(item.index, UtilsProp.GetEquipPosition(soul.strEquipType))),
            _ => ("FastUsePanel_ItemUse", UseSound, () => Bag.OnLogicUseItem(item.uniqueId, isGift ? 1 : item.StackNumber)),
        };
        void Accept()
        {
            // Removed before use, so that the refresh below moves on to the next offer even if the
            // item is gone.
            RemoveOffer(item);
            // The item may have left the bag since, with another one in its slot.
            if (Items.GetPackItemByUID(item.uniqueId) is not null)
                use();
            RefreshFastUse();
        }

        // Items that are used automatically appear at once. Offers of the same kind share a request.
        var kind = isGift || isStarter ? Speech.Must : Speech.Offer;
        // A new request is needed if there is none, if the last one is over, or if the kind
        // changes. Two ordinary offers in a row share one; a gift after them gets its own.
        if (_request is not { IsOver: false } || _kind != kind)
        {
            _request?.End();
            _kind = kind;
            // Appear returns early while the root is active, so it must be hidden for the new
            // request to play its animation.
            Need("Root").Active = false;
            _request = Interruptions.Ask(kind, Appear, Disappear, own: this);
        }

        _request.Renew();
        BindText(Need<Text>("Root/Button/Text"), label);
        BindButton(Need<Button>("Root/Button"), Accept);
        _sound = isGift || isStarter ? null : sound;
        if (isGift || isStarter)
            CountDown(label, Accept);
        PlaySound();
    }

    private void Appear()
    {
        if (Need("Root").Active)
            return;
        Need("Root").Active = true;
        Need("Root").LocalScale = new(0);
        Need("Root").TweenScale(1, 0.5).WithEase(Ease.BackOut);
        PlaySound();
    }

    /// <summary>The player is busy, or the offers' time is up.</summary>
    private void Disappear()
    {
        // If the request is still running, the panel only hides and keeps its offers until Appear
        // is called again. If it is over, the panel closes and the offers are scheduled to return.
        Need("Root").Active = false;
        if (_request is { IsOver: false })
            return;
        HideSelf();
        FastUse.RepeatOffersLater();
    }

    /// <summary>No sound for an offer that isn't visible.</summary>
    private void PlaySound()
    {
        // Called both when the root appears and when an offer is set up, since a follow-up offer
        // can replace one that is already visible. Automatic offers have no sound.
        if (Need("Root").Active && _sound is { } sound)
            SoundControl.PlayUIAudio(sound);
    }

    /// <summary>
    /// Rewrites the button's label with the seconds left, and accepts at zero.
    /// </summary>
    private void CountDown(string label, Action accept) => TimerManager.AddTimerCount(Timer, CountdownSeconds, (secondsLeft, _) =>
    {
        if (secondsLeft <= 0)
            accept();
        else
            Need<Text>("Root/Button/Text").Content = TextManager.GetUIString(label)
                + UtilTools.FormatWith(TextManager.GetUIString("FastUsePanel_ItemTime"), secondsLeft);
    });

    private void Decline()
    {
        if (_offers.Count > 0)
        {
            FastUse.Decline(_offers[0]);
            RemoveOffer(_offers[0]);
        }
        RefreshFastUse();
    }

    private void RemoveOffer(PackDataViewBaseItem item)
    {
        _offers.Remove(item);
        // The sources must lose the item too, or the next RefreshPackInfoDic would offer it again.
        Items.mustUstItems.Remove(item);
        Items.fastPackItems.Remove(item);
        foreach (var offers in (Dictionary<int, PackDataViewBaseItem>[])[Items.fastEquipDic, Items.fastEnchantDic])
        {
            // The item is searched by value. If nothing matches, FirstOrDefault returns a pair
            // with a null value, which the pattern rejects.
            if (offers.FirstOrDefault(offer => offer.Value == item) is { Value: not null } offer)
                offers.Remove(offer.Key);
        }
    }

    private static void DressEquip(PackDataViewBaseItem item)
    {
        int slot = UtilsProp.GetEquipPosition(((EquipItemInfo)item.itemInfo!).strEquipType);
        void Dress() => Forge.OnLogicDressEquip(item, slot);
        // Orange equipment that isn't locked goes through a message box first. Its offer has
        // already left the queue by then.
        if (!item.bLock && item.itemInfo.iColorLevel == (int)ItemQuality.Orange)
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString("Tip_tip1"), PromptType.Style.CANCEL_OK, _ => Dress());
        else
            Dress();
    }
}

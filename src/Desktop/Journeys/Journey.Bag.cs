/*
 * Drives the bag, the item tips and the offers to use an item through clicks on their panels, and
 * judges success by the client's data, such as the worn weapon, the copper or an item count.
 * PutOnWeapon and SellTea work inside the panel that OpenBag opens, so they belong between it and
 * CloseBag. OpenGift and AwaitOffers need no open bag; both end in RefuseOffers, which clears away
 * the remaining offers. The short fixed waits between clicks give the panels time to settle.
 */
using System.Linq;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Money;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Framework.Tools;
using static Orrin.Desktop.Journeys.Autopilot;

namespace Orrin.Desktop.Journeys;

// The items of a new role.
public sealed partial class Journey
{
    private const string Tea = "Item1010001";
    private const string Gift = "Item6010001";

    private static PackageDataView Bag => Instance.Get<PackageDataView>()!;

    private IEnumerator<Wait?> OpenBag()
    {
        // The bag button may be out of view; the portrait is clicked only in that case.
        if (Shown<PlayerMainPanel>("bag") == null)
            yield return _pilot.Click<PlayerMainPanel>("headbg");
        yield return Wait.Seconds(1);
        yield return _pilot.Click<PlayerMainPanel>("bag");
        yield return Until(() => Shown<CharacterMainPanel>("Left/BG_Bottom/Capactity") != null, "the bag");
        yield return Wait.Seconds(1);
    }

    /// <summary>Puts on the better weapon. The tip compares it with the worn one.</summary>
    private IEnumerator<Wait?> PutOnWeapon()
    {
        // Takes the first piece of equipment that the bag yields and throws if there is none. It
        // has to be one that goes into slot 1, since the last wait looks there.
        ItemInfo weapon = Bag.mPackItems.Values.First(item => item.itemInfo is EquipItemInfo).itemInfo!;
        yield return _pilot.Click<CharacterMainPanel>("TabGrid/Equip");
        yield return Wait.Seconds(0.5);
        Hand.Click(CellOf(weapon.strID));
        // Waits for the part with the worn item, so a weapon must already be on for this to pass.
        yield return Until(() => Shown<EquipTipPanel>("AllPanel/Worn") != null, "the tip");
        yield return Wait.Seconds(0.5);
        // The button is found by its place in the grid, so a new order of the buttons would make
        // this click another one.
        Hand.Click(Shown<EquipTipPanel>("AllPanel/TipObject/MaskBG/Top/Grid")!.GetChild(0));
        // An empty slot gives null, which doesn't equal the id, so the wait goes on.
        yield return Until(
            () => RoleEquipmentInfo.GetEquipDataByIndex(1)?.itemInfo!.strID == weapon.strID, "the better weapon to be put on");
        yield return Wait.Seconds(1);
    }

    private IEnumerator<Wait?> SellTea()
    {
        // The sale is proved by the copper rising above this amount, not by the tea's count.
        long copper = Role.Get<Purse>().moneyData.MCopper;
        yield return _pilot.Click<CharacterMainPanel>("TabGrid/Other");
        yield return Wait.Seconds(0.5);
        Hand.Click(CellOf(Tea));
        yield return Until(() => Shown<ItemTipPanel>("TipBG/Tab/Grid") != null, "the tip");
        yield return Wait.Seconds(0.5);
        Hand.Click(Shown<ItemTipPanel>("TipBG/Tab/Grid")!.GetChild(2));
        yield return _pilot.Click<MUsePanel>("UseItemBg/MinusM");
        yield return Wait.Seconds(0.5);
        yield return _pilot.Click<MUsePanel>("UseItemBg/Confirm");
        yield return Wait.Seconds(0.5);
        yield return _pilot.Click<SystemPrompt>("sure");
        yield return Until(() => Role.Get<Purse>().moneyData.MCopper > copper, "the copper for the tea");
        yield return Wait.Seconds(0.5);
    }

    private IEnumerator<Wait?> CloseBag()
    {
        yield return _pilot.Click<CharacterMainPanel>("ClosedBtn");
        yield return Until(() => Shown<PlayerMainPanel>("headbg") != null, "the world again");
        yield return Wait.Seconds(1);
    }

    /// <summary>The role gets a gift box, is asked whether to use it, and opens it.</summary>
    private IEnumerator<Wait?> OpenGift()
    {
        // The namespace is needed because Bag alone means the client's property in this class.
        _server.Change(world => LocalServer.Features.Shared.Bag.Give(world.Players.Single(), Gift, 1));
        yield return Until(() => Shown<FastUsePanel>("Root/Button") != null, "the offer");
        yield return Wait.Seconds(1);
        // Counted while the offer is up, so the new box is included and opening it must lower the
        // number, for example from 1 to 0.
        int boxes = Bag.GetPackItemCountByItemId(Gift);
        yield return _pilot.Click<FastUsePanel>("Root/Button");
        yield return Until(() => Bag.GetPackItemCountByItemId(Gift) < boxes, "the box to be opened");
        yield return Until(() => Shown<TaskAwardPanel>("ConfirmBtn") != null, "what was in the box");
        yield return Wait.Seconds(0.5);
        yield return _pilot.Click<TaskAwardPanel>("ConfirmBtn");
        yield return StartRoutine(RefuseOffers());
    }

    /// <summary>Items that can be used at once aren't offered while a guide is open.</summary>
    private IEnumerator<Wait?> AwaitOffers()
    {
        yield return Until(() => Shown<GuidePanel>("LeaveButton") != null, "the first guide");
        // This has to be checked before the guide is left, since the offer is expected right after
        // that.
        Expect(Shown<FastUsePanel>("Root/Button") == null, "one thing at a time");
        yield return _pilot.Click<GuidePanel>("LeaveButton");
        yield return Until(() => Shown<FastUsePanel>("Root/Button") != null, "the first offer");
        yield return StartRoutine(RefuseOffers());
    }

    private IEnumerator<Wait?> RefuseOffers()
    {
        // Offers that are just about to open get time to do so; otherwise the loop might find no
        // panel and end early.
        yield return Wait.Seconds(1);
        while (UIManager.HasPanel<FastUsePanel>())
        {
            // Some offers come after a pause, and some items are used automatically.
            yield return Until(
                static () => !UIManager.HasPanel<FastUsePanel>() || Shown<FastUsePanel>("Root/ClosedBtn") != null, "the next offer");
            // The wait above also ends when the panel has gone, and then there is nothing to
            // click.
            if (Shown<FastUsePanel>("Root/ClosedBtn") != null)
                yield return _pilot.Click<FastUsePanel>("Root/ClosedBtn");
            yield return Wait.Seconds(0.7);
        }
    }

    /// <summary>
    /// The character panel must be open on the tab that holds the item. Cells without an item have
    /// no id and are passed over, the first match wins, and a missing item ends in a null reference
    /// exception.
    /// </summary>
    private static Node CellOf(string item)
    {
        var cells = new List<NormalItem>();
        UIManager.GetPanelScript<CharacterMainPanel>()!.Node.FindChild("BgPanel/ScrollView")!.GetComponentsBelow(cells);
        return cells.Find(cell => cell.param.itemInfo?.strID == item)!.Node;
    }
}

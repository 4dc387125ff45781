/*
 * Lets the player choose a wine and drink it over some seconds. ShowWines fills one cell per wine
 * and runs again when the items change. Choose remembers the wine and the position and starts the
 * bar, whose end runs Finish. OnFrame watches the role meanwhile and calls Stop if it moves away
 * or uses a skill. The wine is used up in Finish alone, so a cancelled drink costs nothing.
 */
using System.Numerics;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Guild;

/// <summary>The choice of a wine at the feast. Drinking takes some seconds; walking away cancels it and keeps the wine.</summary>
public sealed class GuildDrinkPanel : PanelLogic
{
    private const double DrinkSeconds = 5;
    private const float MaxMoveDistance = 0.5f;
    private const string WineIdPrefix = "Item21200";

    /// <summary>
    /// The unique id of the wine being drunk, or null while none is. OnFrame and Finish do nothing
    /// when it is null.
    /// </summary>
    private string? _wine;
    private Vector3 _startPosition;

    private static PackageDataView Items => Instance.Get<PackageDataView>()!;

    private static CRoleObject Role => ObjectManager.mRole!;

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        Items.Changed.Add(this, _ => ShowWines());
    }

    protected override void OnRole(CRoleObject role)
    {
        int left = role.Get<GuildLife>().GetSurplusDrinkTimes();
        BindTextFormat(Need<Text>("textDrinkTimesUI"), "GuildDrinkGuide", left, GameConfigManager.GetIntVal("GuildDineMaxStep"));
        // Hides the drink button while this window is open. OnClose brings it back.
        PlayerMainPanel.Get<NpcButtons>()?.UpdateNpcBtnsTemp("GuildDrink", false);
        ShowWines();
    }

    protected override void OnClose(bool forceClose) => PlayerMainPanel.Get<NpcButtons>()?.UpdateNpcBtnsTemp("GuildDrink", true);

    protected override void OnFrame()
    {
        // A role that has vanished also cancels. A step of 0.4 is tolerated, one of 0.6 isn't.
        if (_wine != null && (ObjectManager.mRole is not { } role || role.IsPlaySkill
            || Vector3.Distance(role.Position, _startPosition) > MaxMoveDistance))
            Stop();
    }

    private void ShowWines()
    {
        // The position in the list of wines is the index of the cell, so the parent needs a child
        // for each wine, in the same order.
        foreach (var (index, wine) in Messages.MessageDefine.WINEIDS.Index())
            ShowWine(Need("mWineItemParent").GetChild(index), wine);
    }

    private void ShowWine(Node cell, string wine)
    {
        int count = Items.GetPackItemCountByItemId(wine);
        Button In(string name) => cell.FindBelow(name)!.GetComponent<Button>()!;
        BindButton(cell.GetComponent<Button>(), () => Choose(wine), coolTime: 0.3f);
        BindImage(cell.FindBelow("Icon")!.GetComponent<Image>(), UtilsProp.GetItemIconPath(wine));
        cell.FindBelow("Name")!.GetComponent<Text>()!.Content = TextManager.GetNameString(wine) ?? "";
        BindTextFormat(In("Compose").Node.FindChild("Text")!.GetComponent<Text>(), "GuildDrinkHC", count);
        // One of the two buttons shows: composing needs at least one bottle, and the link tells
        // where to get the first.
        In("Compose").Node.Active = count > 0;
        In("Link").Node.Active = count == 0;
        BindButton(In("Compose"), () =>
        {
            // The list is read at the click, and an empty one opens nothing.
            if (Items.GetListByItemId(wine) is [var item, ..])
                UIManager.CreatePanel<ComposePanel>(window => window.ShowFirst(item));
        });
        BindButton(In("Link"), () =>
        {
            // This window could cover those to which the tip leads.
            HideSelf();
            UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(UtilsProp.GetItemInfo(wine, 0)!, withTip: true));
        });
    }

    /// <summary>
    /// Refuses an item without the prefix of the wines, or one the bag doesn't hold. The id found
    /// in the bag is kept, because using the item needs that and not the id of its kind.
    /// </summary>
    private void Choose(string wine)
    {
        if (!wine.StartsWith(WineIdPrefix, StringComparison.Ordinal) || Role.Get<Bag>().GetFirstUIDByItemId(wine) is not { } uid)
        {
            GuildLife.ShowNotice("GuildActivity_Err_DrinkNoWine");
            return;
        }
        // Dismounting and the gesture come before the start position is taken, from which OnFrame
        // measures.
        Role.Get<Mounts>().DownMount(false, false);
        Role.DoAction(ActionName.COLLECTION, 1);
        (_wine, _startPosition) = (uid, Role.Position);
        Need("mChooseWinePanel").Active = false;
        Need("Drinking").Active = true;
        var bar = Need<Slider>("mSlider");
        bar.Value = 0;
        // The bar is the timer as well: it stands at 0.5 after 2.5 seconds, and its end completes
        // the drink.
        bar.TweenValue(1, DrinkSeconds).OnEnd(Finish);
    }

    private void Finish()
    {
        // The bar may reach its end after a cancel. The wine is null by then, so nothing is used.
        if (_wine is not { } wine)
            return;
        Bag.OnLogicUseItem(wine, 1);
        GuildLife.OnLogicRecieveGuildDineReward();
        Stop();
    }

    /// <summary>
    /// Ends the drink for both outcomes. Clearing the wine first keeps OnFrame from cancelling
    /// again and a late Finish from using the item.
    /// </summary>
    private void Stop()
    {
        _wine = null;
        ObjectManager.mRole?.DoAction(ActionName.BreakCollection, 1);
        HideSelf();
    }
}

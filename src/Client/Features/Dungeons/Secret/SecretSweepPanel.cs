/*
 * Shows what a sweep brought and lets the player sweep the same dungeon again. SetInfo reads the
 * server's message from front to back, remembers the dungeon and fills in the money, experience
 * and merged items. The start button depends on the runs left in the dungeon's record, so it is
 * updated after SetInfo and again when the records change.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The awards of a swept dungeon.</summary>
public sealed class SecretSweepPanel : PanelLogic
{
    private int _dungeonId;

    /// <param name="args">The server's message, starting with the sub-message.</param>
    [OpenWith]
    public void SetInfo(ValueList args)
    {
        // Each read moves on by one value, so the order of these statements is the message's
        // format.
        var message = new MessageValues(args, start: 1);
        _dungeonId = message.Int();
        BindTextFormat(Need<Text>("Money"), "SecretSweepPanel_Gold", $"{message.Long():N0}");
        BindTextFormat(Need<Text>("Exp"), "SecretSweepPanel_Exp", $"{message.Long():N0}");
        // Two values are skipped before the item list. CombineAward copies the pairs with ToArray
        // because the reader only moves forward, while its query may be run more than once. Items
        // without item info are dropped.
        AwardCells.Show(Need("Items"), CombineAward(ReadItems(message.Skip().Skip())));
        UpdateSweepButton();
    }

    protected override void OnInit()
    {
        BindButton("MaskImg", HideSelf);
        BindButton("CloseBtn", HideSelf);
        BindButton("BtnStart", OnClickBtnStartHandler);
    }

    /// <summary>Enter closes the window, since another sweep would use up one of the day's runs.</summary>
    protected override Button? FindEnterButton() => Need<Button>("CloseBtn");

    protected override void OnRole(CRoleObject role) =>
        role.Get<SecretScenes>().cloneSceneRecordData.Changed.Add(this, _ => UpdateSweepButton());

    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("Items"));

    private static IEnumerable<(string Id, int Count)> ReadItems(MessageValues message)
    {
        // The message counts single values, so 6 means three pairs of id and number.
        for (int remaining = message.Int() / 2; remaining > 0; remaining--)
            yield return (message.Text(), message.Int());
    }

    /// <summary>Adds up the items of each kind, in the order in which they arrived.</summary>
    private static IEnumerable<PackDataViewBaseItem> CombineAward(IEnumerable<(string Id, int Count)> items) =>
        from item in items.ToArray()
        group item.Count by item.Id into kind
        let info = UtilsProp.GetItemInfo(kind.Key, kind.Sum())
        where info != null
        select new PackDataViewBaseItem { itemInfo = info, stackNumber = kind.Sum() };

    /// <summary>
    /// Without a role or a record the comparison is with null, which gives false and disables the
    /// button.
    /// </summary>
    private void UpdateSweepButton() => Need<Button>("BtnStart").Usable =
        ObjectManager.mRole?.Get<SecretScenes>().cloneSceneRecordData.QueryCloneSceneDataByID(_dungeonId)?.lastTimes > 0;

    private void OnClickBtnStartHandler()
    {
        if (TemplateManager.GetTemplateData<SecretItemData>()?.Find(_dungeonId) is not { } row)
            return;
        // These kinds are swept directly by SweepDaily. Other kinds go through OnClickSweepBtn,
        // which also gets this window.
        if (SecretScenes.GetSceneMode(row) is SceneMode.AwardSecret or SceneMode.MoneySecret or SceneMode.ItemSecret
            or SceneMode.Swordsman or SceneMode.Meridian)
            ObjectManager.mRole?.Get<SecretScenes>().SweepDaily(_dungeonId);
        else
            ObjectManager.mRole?.Get<SecretScenes>().OnClickSweepBtn(this, _dungeonId);
    }
}

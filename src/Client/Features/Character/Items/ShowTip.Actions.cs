/*
 * Carries out what a player does with an item from its tip: use, sell, equip or take off. The
 * methods check level, guild, nation or bag space here, then pass the item on to Bag, Forge, a
 * window or a server message, so no item or slot is changed in this code itself. Refuse and Ask
 * are the shared ways out: one shows why nothing happens, the other delays the action until the
 * player has answered. The role is read from ObjectManager at each call, and without one most
 * actions do nothing.
 */
using Orrin.Client.Features.Battles;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.Team.Zones;
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Character;

public static partial class ShowTip
{
    private const int UseSound = 140;
    private const int RefusedSound = 118;
    private const int AutoCombatItemType = 889;

    /// <summary>Makes a button for each action of the item.</summary>
    /// <param name="sourceBtn">The template of the buttons.</param>
    /// <param name="actions">Replaces the item's own actions.</param>
    public static void SetItemBtns(PackDataViewBaseItem itemInfo, Node sourceBtn, Node btnParent, params string[] actions)
    {
        // The loop relies on DestroyNow taking the child out of ChildCount at once. With a
        // destruction that waits for the end of the frame, it would never end.
        while (btnParent.ChildCount > 0)
            btnParent.GetChild(0).DestroyNow();
        // Without actions from the caller, the item's own are used, and then itemInfo.itemInfo
        // must not be null.
        foreach (string action in actions.Length > 0 ? actions : OwnActions(itemInfo.itemInfo!))
            sourceBtn.Copy(btnParent).GetOrAddComponent<ItemButton>().Open(action, itemInfo);
    }

    /// <summary>Uses one item of the stack. Some items ask first, or open a window instead.</summary>
    public static void UseItem(PackDataViewBaseItem bagItem)
    {
        if (ObjectManager.mRole is not { } role || bagItem.itemInfo is not { } item)
            return;
        // The order of the cases matters: a level that is too low refuses before any question or
        // window, and an item in the guild list reaches the later cases once the player has a
        // guild. The list is split at commas and compared by whole ids, so "12" doesn't match
        // "123".
        if (role.mLevel < item.iLimitLevel)
            Refuse("ItemTipPanel_UseTip");
        else if (!role.IsJionGuild() && GameConfigManager.GetStrVal("NightCitySelectItems").Split(',').Contains(item.strID))
            Ask("NightCitySelectItemPanel_GuildTip", () => UIManager.CreatePanel<GuildListPanel>());
        else if (item.strID == GameConfigManager.GetStrVal("ChangeCampItemID"))
            ChangeCamp(role);
        else if (item.strID == GameConfigManager.GetStrVal("NormalTeamZoneTickt"))
            UIManager.CreatePanel<TeamSecretSelectPanel>();
        else if (role.avoidPvp == 1 && item.iItemType == AutoCombatItemType)
        {
            // This case returns early, so the tip stays open behind the question. Use hides it if
            // the player agrees, and after another answer it is still there.
            Ask("HangUpItemUseTip", () => Use(bagItem));
            return;
        }
        else
            Use(bagItem);
        // All other cases close the tip, even after a refusal.
        role.HideTip(true);
    }

    /// <summary>Sells the item after a question. For a stack, the player enters the number.</summary>
    public static void SellItem(PackDataViewBaseItem bagItem)
    {
        ObjectManager.mRole?.HideTip(true);
        // A stack of one needs no number, so it skips the window for entering one.
        if (bagItem.StackNumber == 1)
            MUsePanel.StartSellItem(bagItem, 1);
        else
            UIManager.CreatePanel<MUsePanel>(window => window.SellItem(bagItem));
    }

    /// <summary>Equips a piece. An unbound piece of high quality becomes bound, so the player is asked first.</summary>
    public static void DressEquipment(PackDataViewBaseItem bagItem)
    {
        if (ObjectManager.mRole is not { } role || bagItem.itemInfo is not EquipItemInfo equip)
            return;
        if (role.mLevel < equip.iLimitLevel)
        {
            // Unlike a refusal in UseItem, this one leaves the tip open.
            Refuse("EquipTipPanel_tip1");
            return;
        }

        // The piece is looked up again by its unique id, because the tip may show one that has
        // since left the bag. In that case nothing is equipped and the tip just closes.
        if (role.Get<Bag>().GetItemByUID(bagItem.uniqueId) is { } bagged)
        {
            // A local function, so that the direct way and the way through the question equip the
            // same piece in the same slot.
            void Dress() => Forge.OnLogicDressEquip(bagged, UtilsProp.GetEquipPosition(equip.strEquipType));
            if (!bagged.bLock && equip.iColorLevel >= (int)ItemQuality.Orange)
                Ask("Tip_tip1", Dress);
            else
                Dress();
        }
        role.HideTip(true);
    }

    /// <summary>Moves a worn piece into the bag.</summary>
    public static void UndressEquipment(PackDataViewBaseItem bagItem)
    {
        if (bagItem.itemInfo is not EquipItemInfo equip)
            return;
        // Checked before the message is sent, since the piece needs a free slot to move to.
        if (Instance.Get<PackageDataView>()!.packageViewProp.FreePackBoxCount <= 0)
        {
            Refuse("ui_form_guild_17");
            return;
        }
        // This just sends the request. The source is the slot that belongs to the equipment's
        // type, not the index of bagItem.
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, (int)MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_MOVEITEM,
            DataViewRecordNameDefine.RoleEquipDataViewId, UtilsProp.GetEquipPosition(equip.strEquipType),
            DataViewRecordNameDefine.VIEWPORT_ITEM_BOX, 0);
        ObjectManager.mRole?.HideTip(true);
    }

    /// <summary>
    /// Turns ids such as "3,7" into the names of their actions. An id without a row gives an empty
    /// name instead of being left out, so the number of buttons still equals the number of ids.
    /// </summary>
    private static IEnumerable<string> OwnActions(ItemInfo item) => item.BtnList.Split(',', StringSplitOptions.RemoveEmptyEntries)
        .Select(id => TemplateManager.GetTemplateData<ItemBtnData>()?.Find(TemplateUtilTools.IntParse(id))?.iBtnName ?? "");

    private static void ChangeCamp(CRoleObject role)
    {
        if (role.Nation is 1 or 2)
            Ask("ItemTipPanel_ChangeCampTip", Camps.OnLogicChangeCampRequest);
        else
            Refuse("ItemTipPanel_NoCamp");
    }

    /// <summary>
    /// Reads the role anew instead of taking it as a parameter, because it can run from the
    /// callback of a question, some time after UseItem has returned.
    /// </summary>
    private static void Use(PackDataViewBaseItem bagItem)
    {
        SoundControl.PlayUIAudio(UseSound);
        Bag.OnLogicUseItem(bagItem.uniqueId, 1);
        ObjectManager.mRole?.HideTip(true);
    }

    /// <summary>
    /// The key is looked up with GetString, while Ask uses GetUIString, so a key can't be moved
    /// from one to the other without checking that it is found there.
    /// </summary>
    private static void Refuse(string key)
    {
        SoundControl.PlayUIAudio(RefusedSound);
        SystemText.ShowMsgTips(TextManager.GetString(key), PromptType.Style.FAILED);
    }

    private static void Ask(string key, Action yes) =>
        SystemPrompt.ShowMsgBox("", TextManager.GetUIString(key), PromptType.Style.CANCEL_OK, _ => yes());
}

/*
 * Paints three groups of cells, for the battle array, the helpers and the free partners, and turns
 * clicks on them into requests. The field _mode decides what a click does and which group stands
 * out; Edit changes it and paints again. Requests change nothing on the panel themselves: the
 * records they concern raise their change events, and these lead to Repaint. Paint therefore
 * builds the whole panel anew from the records of the role and from _mode.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Partners;

/// <summary>
/// The slots of the battle array, and those for helpers. While the player edits one of the two, a click on a free partner fills a free slot
/// there, and a click on a filled one clears it.
/// </summary>
public sealed class PartnerSlotPanel : PanelLogic
{
    private enum Mode
    {
        None,
        Array,
        Help,
    }

    private const float EditedScale = 1.08f;

    private NodeCopies _seats = null!;
    private NodeCopies _helpers = null!;
    private NodeCopies _free = null!;
    /// <summary>
    /// The click handlers read this at the click, not when the cell was painted. It must change
    /// through Edit while the panel is open, or the highlights no longer match what a click does.
    /// </summary>
    private Mode _mode;

    private static Companions? Companions => ObjectManager.mRole?.Get<Companions>();

    protected override void OnInit()
    {
        Node template = Need("SlotItem");
        // All three groups copy the same node, so a change to SlotItem affects seats, helpers and
        // free partners alike.
        _seats = new(template, Need("Root/Array/PartnerArraySlots"));
        _helpers = new(template, Need("Root/Help/PartnerHelpSlots"));
        _free = new(template, Need("Root/Free/PartnerItems"));
        BindButton(Need<Button>("Root/Array/ArrayBtn"), () => Edit(Mode.Array), ButtonAniType.none);
        BindButton(Need<Button>("Root/Help/HelpBtn"), () => Edit(Mode.Help), ButtonAniType.none);
        BindButton(Need<Button>("Root/CloseBtn"), HideSelf);
        BindButton(Need<Button>("Back"), HideSelf, ButtonAniType.none);
        BindButton(Need<Button>("Root/BtnHelp"), () =>
        {
            BindText(Need<Text>("CloseHelp/Image/TipText"), "PartnerHelpString1");
            Need("CloseHelp").Active = true;
        });
        BindButton(Need<Button>("CloseHelp"), () => Need("CloseHelp").Active = false, ButtonAniType.none);
        BindButton(Need<Button>("CloseHelp/Image/CloseBtn"), () => Need("CloseHelp").Active = false);
        // The request counts the other way round from the toggle: 0 stands for on and 1 for off.
        // Paint reads AutoWork by the same rule, with 0 as the fallback.
        BindToggle(Need<Toggle>("Root/Free/AutoArrayOn"), static isOn => Partners.Companions.OnLogicRequestSetAutoArrayOn(isOn ? 0 : 1));
    }

    /// <summary>
    /// Editing doesn't outlast the panel: after closing it in the middle of an edit, it opens with
    /// neither group chosen.
    /// </summary>
    protected override void OnOpen(params object?[] showParams) => _mode = Mode.None;

    protected override void OnRole(CRoleObject role)
    {
        var companions = role.Get<Companions>();
        companions.partnerArrayRecordData.Changed.Add(this, Repaint);
        companions.partnerHelpRecordData.Changed.Add(this, Repaint);
        companions.onPropertyChangeFunc.Add(this, Repaint);
        companions.partnerStateCD.Add(this, Repaint);
        companions.fightTimeFunc.Add(this, Repaint);
        role.Changes(ObjPropDefine.AutoWork).Add(this, Repaint);
        // The subscriptions report only later changes, so the present state has to be painted
        // here.
        Paint();
    }

    private void Edit(Mode mode)
    {
        // A second click on the same button ends the edit. A click on the other button switches at
        // once, from Array to Help without passing through None.
        _mode = _mode == mode ? Mode.None : mode;
        Paint();
    }

    public override void Paint()
    {
        // Without a role nothing is painted. Past this point there is one, which the use of mRole!
        // below relies on.
        if (Companions is not { } companions)
            return;
        // Silently, since the value comes from the server.
        Need<Toggle>("Root/Free/AutoArrayOn").SetSilently(ObjectManager.mRole!.IntOf(ObjPropDefine.AutoWork, 0) == 0);
        ShowMode(Need("Root/Array/PartnerArraySlots"), Need<Text>("Root/Array/ArrayBtn/Text"), Mode.Array);
        ShowMode(Need("Root/Help/PartnerHelpSlots"), Need<Text>("Root/Help/HelpBtn/Text"), Mode.Help);
        Need("Root/Help/HelpBtn/RedPoint").Active = PartnerHints.CanHelp(companions);

        List<string> seated = [.. companions.partnerArrayRecordData.GetData().Keys];
        // The larger number wins, so that a seated partner never lacks a cell. With a maximum of 3
        // and one seated, there are 3 cells and the last two get an empty id; with 4 seated there
        // are 4 cells.
        _seats.Show(Enumerable.Range(0, Math.Max(GameConfigManager.GetIntVal("PartnerArrayMaxCount"), seated.Count)).ToArray(),
            (node, index) => ShowSeat(CellOf(node), seated.ElementAtOrDefault(index) ?? ""));
        _helpers.Show(companions.partnerHelpRecordData.GetPartnerDataRecordList(), (node, slot) => ShowHelper(CellOf(node), slot));
        // Made into an array because it is used twice, for the cells and for the tip that no
        // partner is free.
        PartnerDataViewObjectItem[] free = [.. PartnerFightPanel.Free(companions)];
        _free.Show(free, (node, partner) => ShowFree(CellOf(node), partner));
        Need("Root/Free/NoPartnerTip").Active = free.Length == 0;

        string nothing = TextManager.GetUIString("PartnerNothingYet");
        PropPackNew help = companions.GetAllHelpPackageByPartnerInfo();
        Need<Text>("Root/PropPart/HelpProp/Lines").Content = help.GetPropsList().Count == 0 ? nothing
            : PartnerPanelLogic.AttributesOf(help);
        Need<Text>("Root/PropPart/FightProp/Lines").Content = companions.OnFightPartnerVo is { } fighter
            ? PartnerPanelLogic.AttributesOf(Partners.Companions.GetFightAddPackageByPartnerInfo(fighter))
            : nothing;
    }

    /// <summary>
    /// The edited group grows and its button offers to cancel, while the other group fades to 0.45.
    /// In mode None both have full opacity and normal size.
    /// </summary>
    private void ShowMode(Node slots, Text label, Mode mode)
    {
        label.Content = TextManager.GetUIString(_mode == mode ? "PartnerCancelSlotEdit" : "PartnerSlotEdit");
        slots.LocalScale = new(_mode == mode ? EditedScale : 1);
        slots.GetOrAddComponent<OpacityGroup>().Opacity = _mode == Mode.None || _mode == mode ? 1 : 0.45f;
    }

    private static PartnerSlotItem CellOf(Node node) => node.GetOrAddComponent<PartnerSlotItem>();

    private void ShowSeat(PartnerSlotItem cell, string partnerID)
    {
        cell.Show(partnerID,
            partnerID.Length == 0 ? TextManager.GetUIString("PartnerHelpStateEmpty") : PartnerTexts.GetPartnerColorNameStr(partnerID),
            isLocked: false, () =>
            {
                if (_mode == Mode.Array && partnerID.Length > 0)
                    Partners.Companions.OnLogicRequestPartnerArrayOff(partnerID);
            });
        cell.SetSelectState(_mode == Mode.Array && partnerID.Length > 0);
        // Has to come after Show, which hides the button and brings the text back. The button
        // appears only outside an edit, when a click on the seat itself does nothing, and only for
        // a partner found in Owned.
        if (_mode == Mode.None && Partners.Companions.Owned.GetValueOrDefault(partnerID) is { } partner)
            cell.ShowFightButton(partner);
    }

    private void ShowHelper(PartnerSlotItem cell, PartnerHelpRecordItem slot)
    {
        // A closed slot names the level it needs, an open one without a partner says that it is
        // empty, and a filled one names the partner. The check for IsOpen comes first, so a closed
        // slot never reads as empty.
        string note = !slot.IsOpen ? UtilTools.FormatWith(TextManager.GetUIString("PartnerSlotPanel_OpenLevel"), slot.limitLevel)
            : slot.IsFree ? TextManager.GetUIString("PartnerHelpStateEmpty") : PartnerTexts.GetPartnerColorNameStr(slot.id);
        cell.Show(slot.id, note, !slot.IsOpen, () =>
        {
            // A helper is removed by the index of the slot, whereas a seat is cleared by the id of
            // its partner.
            if (_mode == Mode.Help && slot.id.Length > 0)
                Partners.Companions.OnLogicRequestPartnerHelpOff(slot.index);
        });
        cell.SetSelectState(_mode == Mode.Help && slot.id.Length > 0);
    }

    private void ShowFree(PartnerSlotItem cell, PartnerDataViewObjectItem partner)
    {
        // Both numbers stand in the note of the cell, so that the player can compare what this
        // partner adds as a fighter and as a helper.
        int fight = UtilsProp.GetBattleAbility(Partners.Companions.GetFightAddPackageByPartnerInfo(partner), 1),
            help = UtilsProp.GetBattleAbility(Partners.Companions.GetHelpPackageByPartnerInfo(partner), 1);
        cell.Show(partner.partnerID, UtilTools.FormatWith(TextManager.GetUIString("PartnerSlotPanel_Eva"), fight, help),
            isLocked: false, () => SetSlot(partner.partnerID));
        cell.SetSelectState(false);
    }

    /// <summary>
    /// Sends a free partner to the group being edited. Without an edit the player is told to choose
    /// a group first, and when that group has no free slot, that there is no place.
    /// </summary>
    private void SetSlot(string partner)
    {
        if (Companions is not { } companions)
            return;
        // CheckHaveEmptySlot gives the number of the slot to fill, and only a number above 0
        // counts as a place. The array needs no such number, since its request names just the
        // partner.
        if (_mode == Mode.None)
            ShowTipText("PartnerNeedSelectMode");
        else if (_mode == Mode.Array && companions.partnerArrayRecordData.CheckHasEmptySlot())
            Partners.Companions.OnLogicRequestPartnerArrayOn(partner);
        else if (_mode == Mode.Help && companions.partnerHelpRecordData.CheckHaveEmptySlot() is > 0 and var slot)
            Partners.Companions.OnLogicRequestPartnerHelpOn(slot, partner);
        else
            ShowTipText("PartnerNoPlace");
    }
}

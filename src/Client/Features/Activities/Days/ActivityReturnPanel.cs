/*
 * Lists the missed activities that are marked in the role's redemption flags, with their awards
 * and a button to claim each. Show draws it all from two role properties, the flags and the number
 * of claims used, and runs again when either changes. A confirmed claim only sends a message, so
 * the list stays as it is until one of those properties changes.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>The activities that the player missed yesterday. A few of their awards can still be claimed.</summary>
public sealed class ActivityReturnPanel : PanelLogic
{
    private const int ClaimAward = 1;
    /// <summary>
    /// The flags are a long, so a type's bit number is taken modulo 64.
    /// </summary>
    private const int FlagBits = 64;

    private NodeCopies _missed = null!;

    protected override void OnInit()
    {
        _missed = new(Need("ActivityReturnItem"));
        BindButton(Need<Button>("closeBtn"), HideSelf);
        BindButton(Need<Button>("BgClick"), HideSelf, ButtonAniType.none);
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Changes(ObjPropDefine.PropRedemptionsFlags).Add(this, Show);
        role.Changes(ObjPropDefine.PropRedemptionsNum).Add(this, Show);
        Show(role);
    }

    protected override void OnClose(bool forceClose)
    {
        // Each copy of the item has its own award container, so the cells are given back one
        // container at a time.
        foreach (var item in _missed.All)
            AwardCells.Recycle(item.Find("awardContainer")!);
    }

    private void Show(CGameObject role)
    {
        long flags = role.LongOf(ObjPropDefine.PropRedemptionsFlags);
        // Claims left are the configured maximum minus those used: a maximum of 3 with 1 used
        // leaves 2. Below 1 the number turns red and the claim buttons are disabled.
        int remaining = GameConfigManager.GetIntVal("RedemptionsMaxNum") - role.IntOf(ObjPropDefine.PropRedemptionsNum, 0);
        BindTextFormat(Need<Text>("LeftNum"), "ActivityReturnPanel_LeftNum",
            remaining < 1 ? LabelTool.RedString($"{remaining}") : LabelTool.GreenString($"{remaining}"));
        // Keeps the rows whose bit is set. With only bit 9 set, type 9 is shown and type 10 isn't;
        // type 73 would share bit 9. The & 1 drops the higher bits, including copies of the sign
        // bit that the shift brings in.
        _missed.Show([.. (TemplateManager.GetTemplateData<RedemptionsData>()?.GetAll() ?? [])
            .Where(row => (flags >> (row.Type % FlagBits) & 1) != 0)], (node, row) =>
            {
                BindText(node.Find("title")!.GetComponent<Text>(), $"ActivityReturnItem_{row.Type}");
                AwardCells.Show(node.Find("awardContainer")!, AwardManager.ConvertToList(row.Items));
                node.Find("ReturnBtn")!.GetComponent<Button>()!.Usable = remaining > 0;
                BindButton(node.Find("ReturnBtn")!.GetComponent<Button>(),
                    () => SystemPrompt.ShowMsgBox("", TextManager.GetUIString("ActivityReturn"), PromptType.Style.CANCEL_OK,
                        _ => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_COMPENSATE_REWARD, ClaimAward, row.Type), owner: this));
            });
    }
}

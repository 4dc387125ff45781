/*
 * Lists the calls for help held in the static Bounties.wantedHelpList, one row each. A row's
 * button accepts its call and the clear button declines all of them, both through
 * Bounties.EndHelp. The list is drawn again whenever HelpCallsChanged fires, and the panel hides
 * itself once no call is left.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.Wanted;

/// <summary>Hunters who call for help. The player can join them.</summary>
public sealed class WantedHelpListPanel : PanelLogic
{
    protected override void OnInit()
    {
        CreateRowPool<WantedHelpRow>(Need("Row"));
        BindButton("CloseBtn", HideSelf);
        BindButton("ClearBtn", static () =>
        {
            // Walks over a copy, because EndHelp may change the list, and a list that changes
            // during a foreach makes the loop throw.
            foreach (var call in Bounties.wantedHelpList.ToArray())
                Bounties.EndHelp(call, accepts: false);
        });
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Bounties>().HelpCallsChanged.Add(this, _ => ShowWantedHelpList());
        ShowWantedHelpList();
    }

    private void ShowWantedHelpList()
    {
        var calls = Bounties.wantedHelpList;
        if (calls.Count == 0)
            HideSelf();
        else
            ShowRowsFromStart<WantedHelpRow>(Need<RecyclingList>("List"), calls.Count,
                (row, index) => row.Show(calls[index], static call => Bounties.EndHelp(call, accepts: true)));
    }
}

[Layout("WantedHelpListPanel/Row")]
public sealed class WantedHelpRow : SubPanelLogic
{
    public void Show(WantedHelpData call, Action<WantedHelpData> accept)
    {
        Open();
        BindTextFormat(Need<Text>("Desc"), call.type switch
        {
            CallTypeDefine.CALL_TYPE_GUILD_OFFICE => "WantedHelp_Guild",
            CallTypeDefine.CALL_TYPE_NATION_OFFICE => "WantedHelp_King",
            _ => "WantedHelp",
        }, Text.Escape(call.name));
        // Rows are pooled, so this button serves different calls in turn. Clearing drops the
        // earlier binding, which would otherwise accept the former call as well.
        BindButton(Need<Button>("GoBtn"), () => accept(call), isClear: true);
    }
}

using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;

namespace Orrin.Client.Features.Social;

/// <summary>What can be done with a player. Whoever opens it begins the list; buttons for teams and guilds follow when the server has told of him.</summary>
public sealed class SystemBtnList : PanelLogic
{
    private string _name = "";

    [OpenWith]
    public void Show(IEnumerable<SystemBtnItem> buttons, Information player)
    {
        _name = player.name;
        while (Need("Grid").ChildCount > 0)
            Need("Grid").Children[0].DestroyNow();
        GenerateButtons(buttons);
        UpdateRoleInfo(player);
        ObjectManager.mRole?.Get<Profiles>().PlayerInfo.Add(this, QueryPlayerInfoCallBack);
        Profiles.OnLogicQueryPlayerInfo(_name, ChatModule.args);
    }

    protected override void OnInit()
    {
        BindButton("Root", HideSelf);
        BindButton("btnClose", HideSelf);
    }

    protected override Button? FindEscapeButton() => Need<Button>("Root");

    private void GenerateButtons(IEnumerable<SystemBtnItem> buttons)
    {
        foreach (SystemBtnItem item in buttons)
        {
            Node button = Need("temp").Copy(Need("Grid"));
            button.Active = true;
            button.FindBelow("Text")!.GetComponent<Text>()!.Content = item.name;
            BindButton(button.GetComponent<Button>(), () =>
            {
                HideSelf();
                item.fun();
            });
        }
    }

    private void UpdateRoleInfo(Information player)
    {
        BindText("textRoleName", Engine.Windows.Text.Escape(player.name));
        BindText("textGuildName", Engine.Windows.Text.Escape(player.guild));
        Need("textGuildName").Active = Need("textGuildDesc").Active = player.guild.Length > 0;
        if (UtilTools.GetSpriteName(player.job, player.sex) is { Length: > 0 } head)
            Need<UISprite>("imageRoleHead").spriteName = head;
    }

    private void QueryPlayerInfoCallBack(PlayerQueryInfo info)
    {
        if (info.Name != _name || !info.Properties.ContainsKey(ChatModule.args[0]))
            return;
        ObjectManager.mRole?.Get<Profiles>().PlayerInfo.Remove(QueryPlayerInfoCallBack);
        GenerateButtons(PlayerMenu.ForGroups(info));
    }
}

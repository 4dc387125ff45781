/*
 * Shows a card about one player with a menu of actions. Show rebuilds the menu from the caller's
 * actions, fills in the texts, then subscribes to profile answers and asks for the player's data.
 * QueryPlayerInfoCallBack adds the entries of PlayerMenu.ForGroups after them once a fitting
 * answer arrives. The shown name in _name links an answer to the card.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;

namespace Orrin.Client.Features.Social;

/// <summary>A button about a player, in a menu or in a row of a list.</summary>
public sealed record SystemBtnItem(string Name, Action Fun)
{
    /// <param name="label">Text key of the name.</param>
    public static SystemBtnItem Of(string label, Action action) => new(TextManager.GetUIString(label), action);
}

/// <summary>What lists and menus show of a player.</summary>
public sealed record Information(string Name, int Level, string Guild, int Sex, int Job)
{
    public int Nation { get; init; }

    public int Vip { get; init; }

    public long Power { get; init; }
}

/// <summary>A player's card with a menu. Entries about teams and guilds follow when the server has sent the player's data.</summary>
public sealed class SystemBtnList : PanelLogic
{
    private readonly List<Node> _buttons = [];
    private string _name = "";

    [OpenWith]
    public void Show(List<SystemBtnItem> actions, Information player)
    {
        foreach (var old in _buttons)
            old.Destroy();
        _buttons.Clear();
        GenerateButtons(actions);
        UpdateRoleInfo(player);
        _name = player.Name;
        // The subscription comes before the query, so that the answer can't be missed.
        ObjectManager.mRole?.Get<Profiles>().PlayerInfo.Add(this, QueryPlayerInfoCallBack);
        Profiles.OnLogicQueryPlayerInfo(_name, ChatModule.args);
    }

    public void GenerateButtons(List<SystemBtnItem> actions)
    {
        foreach (var action in actions)
        {
            Node button = Need("Templates/temp").Copy(Need("Root/BG/Grid"));
            // Remembered so that the next Show can destroy it, which includes the buttons that the
            // server's answer adds later.
            _buttons.Add(button);
            button.Active = true;
            button.FindChild("Text")!.GetComponent<Text>()!.Content = action.Name;
            BindButton(button.GetComponent<Button>(), () =>
            {
                action.Fun();
                HideSelf();
            });
        }
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("btnClose"), HideSelf);
        BindButton(Need<Button>("Root"), HideSelf, ButtonAniType.none);
    }

    private void QueryPlayerInfoCallBack(PlayerQueryInfo info)
    {
        // Answers about other players may arrive here too, as may answers without the requested
        // property. Both leave the subscription in place.
        if (info.Name != _name || !info.Properties.ContainsKey(ChatModule.args[0]))
            return;
        // One answer is enough. A second one would append the same entries again.
        ObjectManager.mRole?.Get<Profiles>().PlayerInfo.Remove(QueryPlayerInfoCallBack);
        GenerateButtons([.. PlayerMenu.ForGroups(info)]);
    }

    private void UpdateRoleInfo(Information player)
    {
        Need<Text>("Root/BG/Head/Words/textRoleName").Content = Text.Escape(player.Name);
        Need<Text>("Root/BG/Head/Words/textLevel").Content = player.Level > 0
            ? UtilTools.FormatWith(TextManager.GetUIString("PlayerCard_Level"), player.Level)
            : "";
        Need("Root/BG/Guild").Active = player.Guild.Length > 0;
        Need<Text>("Root/BG/Guild/textGuildName").Content = Text.Escape(player.Guild);
        // Without a sprite for this job and sex, the head keeps the one it had.
        if (UtilTools.GetSpriteName(player.Job, player.Sex) is { Length: > 0 } head)
            Need<UISprite>("imageRoleHead").spriteName = head;
    }
}

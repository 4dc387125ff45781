/*
 * Carries out what a clicked chat link asks for, such as showing an item, joining a team or
 * walking to a place. Follow reads the type number before the first comma and passes the rest to
 * the handler in s_handlers, both split at commas and as one payload. Each handler checks the
 * number and range of its own values, and a link of the wrong shape is dropped without a message.
 * FormatEquipLink writes the form that ShowEquipment reads.
 */
using System.Globalization;
using System.Text.Json;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.RedPacket;
using Orrin.Client.Features.Team;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Chat;

/// <summary>
/// Handles clicks on chat links. Any player can write a link, so a handler must check its values, and must not harm the player who clicks.
/// </summary>
internal static class ChatLinks
{
    /// <summary>Longer than any name. Without this limit, a link could make the player who clicks it say anything.</summary>
    private const int MaxNameLength = 24;

    private const int MaxQuality = 5;
    private const int MaxStars = 20;
    /// <summary>
    /// For this scene JoinEscort offers a transfer instead of walking there.
    /// </summary>
    private const int EscortTransferScene = 401;
    private const float TransferSeconds = 2;

    /// <summary>
    /// In the split form, element 0 is the type number, so the values start at 1. Handlers whose
    /// value may itself contain commas, such as the JSON of a piece of equipment, take the payload.
    /// </summary>
    private static readonly Dictionary<UrlType, Action<CRoleObject, string[], string>> s_handlers = new()
    {
        [UrlType.Name] = static (_, parts, _) => GreetGuildMember(parts),
        [UrlType.Equip] = static (_, _, payload) => ShowEquipment(payload),
        [UrlType.Item] = static (_, parts, _) => ShowItem(parts),
        [UrlType.Team] = static (_, _, leader) => TeamPanel.AskToJoin(leader),
        [UrlType.Link] = static (role, _, target) => OpenWindow(role, target),
        [UrlType.GuildRedPacket] = static (role, _, guild) => OpenRedPackets(role, guild),
        [UrlType.BianStone] = static (_, parts, _) => ShowStone(parts),
        [UrlType.Escort] = static (role, parts, _) => JoinEscort(role, parts),
        [UrlType.FindRoad] = static (role, parts, _) => Walk(role, parts),
    };

    /// <summary>The windows that a link can open by name.</summary>
    private static readonly string[] s_windows =
        ["FirstPayPanel", "WantedPanel", "AuctionPanel", "FriendPanel", "PayShoppingPanel", "MarkerPanel", "MountPanel", "FashionPanel",
            "GuildPanel", "GuildListPanel", "ActivityPanel", "PrincessWishPanel"];

    /// <summary>
    /// Nothing removes names from it, so a name stays greeted even after a change of role.
    /// </summary>
    private static readonly HashSet<string> s_greetedNames = [];

    public static string FormatEquipLink(ChatUrlForEquip piece) => $"{(int)UrlType.Equip},{JsonSerializer.Serialize(piece)}";

    public static void Follow(string url)
    {
        // Must come before the search for the comma, so that type and values are read from the
        // unescaped text.
        url = ChatUrl.Unescape(url);
        int comma = url.IndexOf(',');
        // "7,12,30.5,40" gives type 7, the parts "7", "12", "30.5" and "40", and the payload
        // "12,30.5,40". NumberStyles.None refuses signs and spaces. Unknown types, and clicks
        // while there is no role, do nothing.
        if (comma > 0 && int.TryParse(url[..comma], NumberStyles.None, CultureInfo.InvariantCulture, out int type)
            && s_handlers.TryGetValue((UrlType)type, out var handle) && ObjectManager.mRole is { } role)
            handle(role, url.Split(','), url[(comma + 1)..]);
    }

    /// <summary>Greets a new guild member. The link holds the name and the VIP level; each name is greeted once.</summary>
    private static void GreetGuildMember(string[] parts)
    {
        // Add comes last because it records the name: a name that is empty or too long must not
        // enter the set. It returns false for a name already greeted.
        if (parts is not [_, { Length: > 0 and <= MaxNameLength } name, ..] || !s_greetedNames.Add(name))
            return;
        string greeting = UtilTools.FormatWith(
            TextManager.GetUIString("ChatPanelNotic_WelcomeFriend"),
            ChatModule.GenerateVipName(UtilTools.IntParse(parts.ElementAtOrDefault(2)), name));
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CHAT, ChatType.Guild,
            MessageDefine.ChatContentType.Text, WideStr.Make(greeting));
    }

    private static void ShowEquipment(string payload)
    {
        // Drops unreadable JSON, a link without an item id, and ids of items that aren't
        // equipment.
        if (ReadEquipLink(payload) is not { itemId: not null } link || UtilsProp.GetItemInfo(link.itemId, 0) is not EquipItemInfo piece)
            return;
        // The numbers come from the link's writer, so they are forced into range: quality 9
        // becomes 5, and a star level of -1 becomes 0.
        piece.iColorLevel = Math.Clamp(link.quality, 0, MaxQuality);
        piece.StarLevel = Math.Clamp(link.starLevel, 0, MaxStars);
        piece.AddPackageModify = link.extraProp ?? "";
        piece.SpecialPackage = link.specialProp ?? "";
        var item = new PackDataViewEquipmentItem { itemInfo = piece, battleAbility = Math.Max(0, link.power) };
        UIManager.CreatePanel<EquipTipPanel>(tip => tip.ShowEquip(item, EquipTipPanel.OPENTYPE.CHAT, compare: false));
    }

    /// <summary>
    /// Returns null for malformed JSON and for the JSON literal null, so the caller needs only one
    /// test.
    /// </summary>
    private static ChatUrlForEquip? ReadEquipLink(string payload)
    {
        try
        {
            return JsonSerializer.Deserialize<ChatUrlForEquip>(payload);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    private static void ShowItem(string[] parts)
    {
        // Equipment is refused here because it has its own link type, which carries quality and
        // stars.
        if (parts is [_, var id] && UtilsProp.GetItemInfo(id, 0) is { IsEquip: false } item)
            UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(item));
    }

    private static void ShowStone(string[] parts)
    {
        // Needs exactly six elements: the type, the stone's id, level and experience, and two
        // groups of attributes.
        if (parts is not [_, var id, var level, var experience, var first, var second]
            || TemplateManager.GetTemplateData<BianstoneData>()?.Find(id)?.Copy() is not { } info)
            return;
        var stone = new PackDataViewBaseItem
        {
            itemInfo = info,
            level = Math.Clamp(UtilTools.IntParse(level), 0, 100),
            bianStoneExp = UtilTools.IntParse(experience)
        };
        AddAttributes(stone, 0, first);
        AddAttributes(stone, 1, second);
        UIManager.CreatePanel<BianstoneTipPanel>(tip => tip.ShowStone(stone));
    }

    /// <summary>
    /// Numbers are separated by colons: "10:20::30" gives 10, 20 and 30. Only the first ten count,
    /// which bounds the list whatever the link's length, and an empty text leaves the group unset.
    /// </summary>
    private static void AddAttributes(PackDataViewBaseItem stone, int group, string numbers)
    {
        if (numbers.Length > 0)
            stone.packageDic[group] = [.. numbers.Split(':', StringSplitOptions.RemoveEmptyEntries).Take(10)
                .Select(static number => UtilTools.IntParse(number))];
    }

    /// <summary>
    /// The link holds the type, scene, two coordinates and the cart's id. In a border scene the
    /// cart's position is requested by id; otherwise the player is transferred or walks to the
    /// coordinates.
    /// </summary>
    private static void JoinEscort(CRoleObject role, string[] parts)
    {
        if (parts is not [_, var scene, _, _, var cart])
            return;
        if (GameSceneManager.GetSceneMode() == SceneMode.Border)
        {
            Escorts.RequestEscortPos(ObjectID.FromString(cart));
        }
        else if (UtilTools.IntParse(scene) == EscortTransferScene)
        {
            // The level is checked before the transfer bar starts. If the scene has no row in the
            // table, there is no check.
            if (TemplateManager.GetTemplateData<SceneClientData>()?.Find(EscortTransferScene) is { } row && role.mLevel < row.LowLevel)
            {
                SystemText.ShowNoneSystemText(
                    UtilTools.FormatWith(TextManager.GetUIString("MapPanel_Transfer"), row.LowLevel), isSystem: true);
                // Leaves the chat open, while the other branches go on to hide it.
                return;
            }

            PlayerMainPanel.Get<TransferBar>()?.ShowTransferSlider(
                static () => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_MAP, 1, EscortTransferScene),
                PlayerMainPanel.TransformIconType.TRANSFORM, TransferSeconds);
        }
        else
        {
            // Drops the cart's id, because Walk accepts exactly four elements.
            Walk(role, parts[..^1]);
        }

        UIManager.HidePanel<ChatPanel>();
    }

    private static void Walk(CRoleObject role, string[] parts)
    {
        // The scene must exist in the table and both coordinates must be readable, or nothing
        // happens. The level is compared only after that, as it needs the scene's row.
        if (parts is not [_, var number, var x, var z]
            || TemplateManager.GetTemplateData<SceneClientData>()?.Find(UtilTools.IntParse(number)) is not { } scene
            || !TryReadCoordinate(x, out float east) || !TryReadCoordinate(z, out float north))
            return;
        if (role.mLevel < scene.LowLevel)
            SystemText.ShowNoneSystemText(TextManager.GetUIString("TeamPanel_LimitLevel"), isSystem: true);
        else
            FindRoadTool.FindPath($"{scene.id}", new(east, 0, north), 2, null, null, 0, true);
    }

    /// <summary>
    /// The invariant culture reads "12.5" alike on every system. The comparison also refuses NaN
    /// and infinity, which TryParse accepts.
    /// </summary>
    private static bool TryReadCoordinate(string text, out float number) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out number) && Math.Abs(number) < 100_000;

    /// <summary>The target is the name of a window and, after colons, what to show in it.</summary>
    private static void OpenWindow(CRoleObject role, string target)
    {
        string[] parts = target.Split(':');
        // Checked before the chat is hidden, so a link to an unlisted window changes nothing on
        // screen.
        if (!s_windows.Contains(parts[0]))
            return;
        UIManager.HidePanel<ChatPanel>();
        // FriendPanel is opened only through FollowLink, with exactly one value. For other windows
        // the values are joined again: "GuildPanel:2:1" passes "GuildPanel" and "2:1".
        if (parts is [nameof(FriendPanel), var kind])
            SubMAPanel.FollowLink(UtilTools.IntParse(kind));
        else if (parts[0] != nameof(FriendPanel))
            role.GoToEvent(null, parts[0], "", string.Join(':', parts.Skip(1)));
    }

    /// <summary>
    /// A player without a guild gets the list of guilds, and a member of another guild gets a
    /// message. Only a matching guild name opens the packets.
    /// </summary>
    private static void OpenRedPackets(CRoleObject role, string guild)
    {
        if (!role.IsJionGuild())
            UIManager.CreatePanel<GuildListPanel>();
        else if (role.GuildName == guild)
            UIManager.CreatePanel<RedPacketPanel>(packets => packets.OpenTab(SendRPType.GUILD_RED_PACKET));
        else
            SystemText.ShowNoneSystemText(TextManager.GetUIString("RedPacketNotSameGuild"), isSystem: true);
    }
}
